/*
 * Builds a table of a building's levels and passes it to showLevels together with the current
 * level. The columns come from the ring menu's settings for the building's type, and cell turns
 * one field of a level's row into text. The view keeps the position and looks the slot up on
 * entry; without a slot or its type data the layout stays unfilled.
 */
#include "gen/tables/building_data_building_data.h"
#include "gen/tables/resData_res.h"
#include "gen/Texts.h"
#include "src/app/config/ringMenu.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/layers/building/BuildingLayer.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/util/Labels.h"
#include "src/app/util/LevelTable.h"

using Level = BuildingSlot::Level;

/// What every level of a building gives.
class BuildingInfoView : public BuildingLayer {
public:
  explicit BuildingInfoView(int position) : _position(position) {
    noScaleAnim = true;
    mask.opacity = 255;
    initUI("res/ui/Layer/build_info_details.xml");
    onRelease("Panel_property_bar/Button_back", [this] { close(); });
  }

private:
  void onEnter() override { show(); }

  void show() {
    auto* slot = buildMgr().slot(_position);
    if (!slot || !slot->typeData) return;
    auto& name = slot->typeData->building_name;
    ui<Text>("Panel_property_bar/Text_name")
        .setText(utils::capitals(name + texts::BuldInfoLvTips() + std::to_string(slot->netData.nLevel)));
    ui<Text>("Panel_info/Text_building_function").setText(slot->typeData->building_Info);
    ui<Text>("Panel_details/Text_title").setText(utils::capitals(texts::BuldInfoDetailLvTips(name)));

    auto& columns = uiConfig::mapCityMenuArray(slot->bType).details;
    // Starts with one row, which takes the column titles; the levels are appended after it.
    std::vector<std::vector<std::string>> rows(1);
    for (auto& column : columns) rows[0].push_back(getText(column.text));
    // The key joins type and level: type 24 at level 7 is 24007. Levels without a row are skipped,
    // so a building with fewer than 30 gets a shorter table.
    for (int level = 1; level <= 30; level++)
      if (auto* row = tables::building_data_building_data.find(slot->bType * 1000 + level)) {
        rows.emplace_back();
        for (auto& column : columns) rows.back().push_back(cell(*row, column));
      }
    utils::showLevels(ui("Panel_levels"), columns, rows, slot->netData.nLevel);
  }

  static std::string cell(const Level& row, const uiConfig::Column& column) {
    // The column names its field, whose type is found by trying: text first, then a number; a
    // field that is neither gives an empty cell.
    if (auto* text = tables::getCellValue<std::string>(&row, column.cType)) return *text;
    auto* value = tables::getCellValue<int>(&row, column.cType);
    if (!value) return "";
    // The command centre's values are what fleets lose of their gathering speed.
    int number = column.cType == "building_para1" ? 1 : column.cType == "building_para2" ? 2 : 0;
    // For the command centre the column number also serves as the key of the resource: a speed of
    // 1000 with a loss of 300 shows 700.
    auto* speed = row.building_type == buildings::CommandCenter ? tables::resData_res.find(number) : nullptr;
    // Through valueOf the first two parameters of a mine appear as hourly yield and store; columns
    // with number 0 show the field itself.
    int shown = speed ? speed->GetResSpeed - *value : number ? valueOf(row, number) : *value;
    return utils::cellText(column.cDisplayType, shown);
  }

  const int _position;
};
OPENS(BuildingInfoView);
