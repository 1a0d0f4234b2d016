/*
 * Shows six groups of technologies with their progress, and below them the research under way.
 * show() fills the title and the tiles, while showWork() runs on each update because the time left
 * keeps moving. A tap on a tile opens the group's own page, except for the groups that isToCome()
 * names, which open a notice instead.
 */
#include <climits>

#include "gen/tables/technology_data.h"
#include "gen/Texts.h"
#include "gen/texts/building.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/Research.h"
#include "src/app/layers/building/ResearchLayer.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/util/Labels.h"

/// The Academy's first page: the groups of technologies, and the research under way.
class ResearchInstituteLayer : public ResearchLayer {
public:
  ResearchInstituteLayer() {
    initUI("res/ui/Layer/city_build_tech_0.xml");
    onRelease("Panel_topbar/Button_back", [this] { close(); });
    for (int group = 1; group <= 6; group++) onRelease(tile(group), [this, group] { open(group); });
    onRelease("Panel_bottom_progress/Button_detail", [] {
      if (auto* unit = running()) utils::createView<ResearchTechInfoView>(unit->row->id);
    });
    listen(CHANGE_TECH_STATE, [this](const TechnologyChange& change) { celebrate(change); });
    follow(*this, [this] { show(); });
    setUpdate([this](float) { showWork(); });
  }

private:
  void onEnter() override {
    show();
    widget().play("open");
  }
  void show() {
    int level = buildMgr().levelOf(buildings::Academy);
    ui<Text>("Panel_topbar/Text_title").setText(utils::capitals(texts::ResearchDataNeedAcademyTips(level)));
    for (int id = 1; id <= 6; id++) showGroup(tile(id), ownResearch().groupTable[id]);
  }
  Panel& tile(int group) { return ui<Panel>("Panel_tech" + std::to_string(group)); }

  // Decides both what a tap does and which reason a locked tile gives, so the two agree.
  static bool isToCome(int group) { return group == 4 || group == 5; }
  void open(int group) {
    if (isToCome(group)) utils::createView<MerchantLock>(Locked::comingSoon);
    else utils::pushLayer<ResearchUnitLayer>(group);
  }

  // Gives the lowest Academy level at which some technology of the group can be started: first
  // levels that need 5, 3 and 8 give 3. The group must have its groupdata, which showGroup()
  // checks beforehand.
  static std::string whyLocked(const TechGroup& group) {
    if (isToCome(group.groupdata->id)) return texts::building::researchToCome();
    int level = INT_MAX;
    for (auto& unit : group.unitArray)
      if (auto* first = tables::technology_data.find(unit.row->id * 100 + 1))
        level = std::min(level, first->DependLvevl);
    return texts::groupNeedsAcademy(level);
  }
  void showGroup(Panel& panel, const TechGroup& group) {
    // Without groupdata there is no name or icon to show, and the tile is left as it is.
    if (!group.groupdata) return;
    bool open = !group.locked();
    for (auto* part : {"Image_topbg", "Image_bottombg", "Image_icon", "Text_talk_0", "Text_persent"})
      ui(panel, part).visible = open;
    for (auto* part : {"Image_lock", "Text_why"}) ui(panel, part).visible = !open;
    if (!open) return ui<Text>(panel, "Text_why").setText(whyLocked(group));
    ui<Text>(panel, "Text_talk_0").setText(group.groupdata->Name);
    // Whole percent, rounded down: 7 of 12 levels give 58. A group without levels shows 0 instead
    // of dividing by zero.
    ui<Text>(panel, "Text_persent")
        .setText(std::to_string(group.totalLv ? 100 * group.completeLv / group.totalLv : 0) + "%");
    ui<Image>(panel, "Image_icon").setFrame(group.groupdata->Tech_class_icon + ".png");
  }

  void showWork() {
    auto* research = work();
    auto* unit = running();
    // The countdown and the technology are looked up separately, so both must be there before
    // either is read.
    bool shown = research && unit;
    for (auto* part : {"Text_title", "Text_des", "Image_countingbar_bg", "Button_detail"})
      ui("Panel_bottom_progress/" + std::string(part)).visible = shown;
    ui("Panel_bottom_progress/Text_none").visible = !shown;
    if (!shown) return;
    utils::showTime(ui("Panel_bottom_progress/Image_countingbar_bg"), *research);
    ui<Text>("Panel_bottom_progress/Text_title").setText(unit->row->Name);
    ui<Text>("Panel_bottom_progress/Text_des").setText(unit->row->ThechInfo);
  }
};
OPENS(ResearchInstituteLayer);
