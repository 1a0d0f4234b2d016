/*
 * Lists the effect and power of each level of one technology in a table, with the present level
 * passed along to showLevels(). The table is filled once, in the constructor, and does not follow
 * later changes.
 */
#include "gen/tables/technology_data.h"
#include "gen/Texts.h"
#include "src/app/layers/building/ResearchLayer.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/app/util/LevelTable.h"

/// What every level of a technology brings.
class ResearchTechInfoView : public ResearchLayer {
public:
  explicit ResearchTechInfoView(int technology) {
    noScaleAnim = true;
    initUI("res/ui/Layer/city_build_tech_info_details.xml");
    onRelease("Panel_dialog/Button_close", [this] { close(); });
    ui("Image_bg").onRelease = [this] { close(); };
    auto* unit = unitOf(technology);
    // The ways to close are set before this, so the view can be left even when the technology is
    // unknown.
    if (!unit) return;
    ui<Text>("Panel_dialog/Panel_title/Text_title")
        .setText(utils::capitals(unit->row->Name + texts::BuldInfoLvTips() + std::to_string(unit->nowLevel)));
    ui<Text>("Panel_dialog/Text_des").setText(unit->row->ThechInfo);
    // The first row is the heading. Ten levels found make eleven rows, and room is made for ten.
    std::vector<std::vector<std::string>> rows{
        {texts::mapCityMenuArrayText_1(), unit->row->ThechInfo, texts::mapCityMenuArrayText_4()}};
    for (int level = 1; level <= unit->row->MaxLevel; level++)
      if (auto* row = tables::technology_data.find(technology * 100 + level))
        rows.push_back(
            {std::to_string(row->Level), utils::toDiamondChar(row->BuffValue), utils::toDiamondChar(row->Power)});
    auto& table = ui("Panel_dialog/Panel_levels");
    utils::makeRoom(ui("Panel_dialog"), ui(table, "ScrollView_details"), float(rows.size() - 1) * utils::levelStep);
    utils::showLevels(table, uiConfig::ResearchDetails, rows, unit->nowLevel);
  }
};
OPENS(ResearchTechInfoView);
