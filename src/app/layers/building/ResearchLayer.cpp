/*
 * Finds technologies and the Academy's research in the stores, and fills the head that the dialogs
 * share. The lookups keep nothing and return pointers into the stores, so the pages ask again at
 * each update and hand on ids instead of pointers.
 */
#include "src/app/layers/building/ResearchLayer.h"

#include "gen/Texts.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/data/Research.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Toast.h"
#include "src/app/util/WorkTexts.h"
#include "src/framework/audio.h"

const TechUnit* ResearchLayer::unitOf(int technology) {
  auto& groups = ownResearch().groupTable;
  // The hundreds of a technology's id are its group: 203 is looked for in group 2.
  auto group = groups.find(technology / 100);
  if (group == groups.end()) return nullptr;
  auto unit = std::ranges::find(group->second.unitArray, technology, [](auto& unit) { return unit.row->id; });
  return unit == group->second.unitArray.end() ? nullptr : &*unit;
}

const TechUnit* ResearchLayer::running() {
  auto* academy = buildMgr().getShipData(buildings::AcademyPlace);
  // The Academy's record holds the id of a level, such as 20305, and dividing by 100 leaves
  // technology 203.
  return academy ? unitOf(academy->nPdExlID / 100) : nullptr;
}

const Countdown* ResearchLayer::work() { return playerDataMgr->productionCountdown(buildings::AcademyPlace); }

void ResearchLayer::showHead(const TechUnit& unit, const tables::technology_dataRow* next) {
  auto& head = ui("Panel_dialog/Panel_head");
  auto* now = unit.tech;
  ui<Text>(head, "Panel_title/Text_Title").setText(utils::capitals(unit.row->Name));
  ui<Image>(head, "Panel_icon/Image_icon").setFrame(unit.row->icon + ".png");
  ui<Text>(head, "Text_level")
      .setText(texts::BuldUpLevelTips() + std::to_string(unit.nowLevel) + "/" + std::to_string(unit.row->MaxLevel));
  ui<Text>(head, "Text_des").setText(unit.row->ThechInfo);
  // Before the first level there is no present row, so the next one lends its kind of effect and
  // the value is told as 0.
  auto* known = now ? now : next;
  ui<Text>(head, "Panel_effect/Image_current")
      .setText(known ? utils::tellEffect(known->BffType, now ? now->BuffValue : 0) : "");
  // With nothing to compare to, the present effect moves to the middle of the panel.
  if (!next) ui(head, "Panel_effect/Image_current").pos.x = ui(head, "Panel_effect").size.x / 2;
  ui(head, "Panel_effect/Image_arrow").visible = ui(head, "Panel_effect/Image_next").visible = next;
  if (next) ui<Text>(head, "Panel_effect/Image_next").setText(utils::tellEffect(next->BffType, next->BuffValue));
  int power = now ? now->Power : 0;
  ui<Text>(head, "Panel_power/Text_power")
      .setText(texts::ResearchDataLayerPowerTips(utils::toDiamondChar(next ? next->Power - power : power)));
  onRelease(ui(head, "Button_info"), [id = unit.row->id] { utils::createView<ResearchTechInfoView>(id); });
}

// Needs a layout that has both Panel_states and Panel_dialog/Button_close.
void ResearchLayer::closesAside() {
  callback = [this] { close(); };
  ui("Panel_states").onRelease = [this] { close(); };
  onRelease("Panel_dialog/Button_close", [this] { close(); });
}

void ResearchLayer::celebrate(const TechnologyChange& change) {
  audio::playSound("sound/city_researchcomplete_v.wav");
  if (auto* unit = unitOf(change.id)) utils::toast(texts::techCompelteStr(unit->row->Name), "", NoticeKind::buildTips);
}
