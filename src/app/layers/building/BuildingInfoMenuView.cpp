/*
 * Shows what one building yields now, in up to five rows with a basic value and a bonus. show
 * fills the whole panel on entry and when the slot's level changes; showMoney and showWork also
 * run by themselves for what changes in between. The ring menu's settings decide which rows exist,
 * showRow fills one of them, and valueText and bonusText supply its two columns. All of them read
 * the slot through _slot, which is taken once in the constructor.
 */
#include <cmath>

#include "gen/tables/ship_ship.h"
#include "gen/Texts.h"
#include "src/app/config/ringMenu.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/Events.h"
#include "src/app/layers/building/BuildingLayer.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"

using utils::toDiamondChar;

/// What a building gives at its level, with what the player's bonuses add.
class BuildingInfoMenuView : public BuildingLayer {
public:
  BuildingInfoMenuView(int position, const Callback<>& opened, const Callback<>& closed)
      : _slot(&slotAt(position)), _closed(closed) {
    noScaleAnim = true;
    mask.visible = false;
    // Runs before initUI, so the caller's reaction cannot count on this view's widgets.
    opened();
    initUI("res/ui/Layer/build_info_menu.xml");
    fadeMask();
    onRelease("Panel_info/Button_back", [this] {
      close();
      // The back button's handler makes this call, not close itself.
      _closed();
    });
    onRelease("Panel_info/Panel_bottom/Button_upgradenow",
              [this] { utils::createView<BuildingInfoView>(_slot->npos); });
    follow(*this, [this] { showMoney(); });
    every(1, [this] { showWork(); });
    listen(UP_LEVEL_CHANGE, [this](const SlotLevel& change) {
      if (change.id == _slot->npos) show();
    });
  }

private:
  void onEnter() override { show(); }

  void showMoney() {
    utils::fillTopBar(widget());
    utils::fillCredits(widget());
  }
  void show() {
    showMoney();
    int level = _slot->netData.nLevel;
    showBuilding(ui("Panel_info"), *_slot, level);
    ui<Text>("Panel_info/Text_level").setText(texts::BuldUpLevelTips() + std::to_string(level));
    ui<Text>("Panel_info/Text_building_function").setText(_slot->typeData ? _slot->typeData->building_Info : "");

    auto& menu = uiConfig::mapCityMenuArray(_slot->bType);
    auto& list = ui<Scroll>("Panel_info/ScrollView_info");
    auto& words = ui<Text>(list, "Text_infotext_list");
    words.visible = menu.infotext_list;
    words.setText(menu.infotext_list ? getText(menu.infotext_list) : "");
    if (menu.details_title && *menu.details_title)
      ui<Text>("Panel_info/Panel_requirement/Text_title").setText(utils::capitals(getText(menu.details_title)));
    bool helped = false;
    // Numbers start at 1, the entries of menu.info at 0. A row is hidden if the menu has no entry
    // for it, if a fixed text takes the place of the rows, or if buildingData is null, which
    // valueText and bonusText dereference.
    for (int number = 1; number <= 5; number++) {
      auto& row = ui(list, "Panel_build_info_res#" + std::to_string(number));
      bool told = _slot->buildingData && !menu.infotext_list && number <= int(menu.info.size());
      // What the player gets to know meanwhile is there when he opens it again.
      row.visible = row.visible && told && showRow(row, menu.info[size_t(number - 1)], number);
      helped |= row.visible && !ui<Text>(row, "Text_res_income_plus").text().empty();
    }
    // A second pass, because whether the bonus column is needed is known after the last row is
    // filled. With plus at 400 and 100 wide, a value 60 wide goes to 320 beside a bonus column, or
    // to 420 in its place.
    for (int number = 1; number <= 5; number++) {  // without the second column the first one ends the row
      auto& row = ui(list, "Panel_build_info_res#" + std::to_string(number));
      auto &value = ui(row, "Text_res_income_basic"), &plus = ui(row, "Text_res_income_plus");
      value.pos.x = plus.pos.x + (plus.size.x - value.size.x) / 2 - (helped ? plus.size.x : 0);
    }
    // showWork refits the rows when its line appears or vanishes; the call after it covers the
    // rows changed above.
    showWork();
    utils::fitRows(ui("Panel_info"), list);
  }

  /// What keeps it from growing now: its menu has no upgrade meanwhile.
  void showWork() {
    auto& list = ui<Scroll>("Panel_info/ScrollView_info");
    auto& words = ui<Text>(list, "Text_work");
    // During an upgrade the line stays empty, since it tells what the upgrade has to wait for.
    auto work = _slot->netData.nState == BUILIDSTATE_UPING ? "" : utils::workText(*_slot);
    words.setText(work.empty() ? "" : texts::upgradeAfterwards(work));
    // The old visibility equals work.empty() just when the line appears or vanishes: shown before
    // and empty now, or hidden before and filled now. The rows are refitted in those two cases.
    if (std::exchange(words.visible, !work.empty()) == work.empty()) utils::fitRows(ui("Panel_info"), list);
    bool tells = std::ranges::any_of(list.inner().children(), [](auto& row) { return row->visible; });
    ui("Panel_info/Panel_requirement").visible = tells;
    ui("Panel_info/Panel_bottom").pos.y = tells ? 56 : 80;  // in the middle of what is left
  }

  /// False when there is nothing to tell.
  bool showRow(Widget& row, const uiConfig::InfoRow& info, int number) {
    int type = _slot->bType;
    if (isUnknown(type, number)) return false;
    std::string title = getText(info.text), value = valueText(number);
    if (type == buildings::DefenseCenter || buildings::isDock(type)) {
      // These buildings announce the next ship they unlock instead of a value. With no further
      // unlock, or no row for the ship, the row is dropped.
      auto* unlock = buildings::nextUnlock(type, _slot->netData.nLevel);
      auto* ship = unlock ? tables::ship_ship.find(unlock->building_para1) : nullptr;
      if (!ship) return false;
      title = texts::mapCityMenuArrayText_19(ship->ship_name, unlock->building_lv);
      value.clear();
    }
    ui<Image>(row, "Image_icon").setFrame(info.icon);
    ui<Text>(row, "Text_res_Income").setText(title);
    ui<Text>(row, "Text_res_income_basic").setText(value);
    ui<Text>(row, "Text_res_income_plus").setText(bonusText(number));
    return true;
  }

  std::string valueText(int number) const {
    using namespace buildings;
    // The cases up to DockAddOn take their value from elsewhere than the parameter of the same
    // number: totals from buildMgr, or building_para6 for the fifth row. The rest comes from
    // valueOf, as a share or a plain number.
    int type = _slot->bType;
    if (type == RepairStation && number == 2) return toDiamondChar(buildMgr().getRepairCount());
    if (type == AirdropPlatform && number == 5) return toDiamondChar(_slot->buildingData->building_para6);
    if (type == DockAddOn && number == 3) return toDiamondChar(buildMgr().getProduceCountAdd().count);
    if (type == DockAddOn && number == 4) return utils::perMille(buildMgr().getProduceCountAdd().speed);
    int value = valueOf(*_slot->buildingData, number);
    return isShare(type, number) ? utils::perMille(value) : toDiamondChar(value);
  }

  std::string bonusText(int number) const {
    using namespace buildings;
    auto& me = player();
    // value is the raw parameter, not the hourly yield of a mine, which the mine's branch gets
    // through valueOf.
    int type = _slot->bType, value = para(*_slot->buildingData, number);
    auto plus = [](int64_t more) { return "+" + toDiamondChar(more); };
    // The bonus is the real yield less the basic one: 1200 against 1000 gives +200. A mine at 0
    // would give -1000, which is raised to +0.
    if (isMine(type) && number == 1)  // while it grows it makes nothing
      return plus(std::max(0, buildMgr().madeAnHour(*_slot, *_slot->buildingData) - valueOf(*_slot->buildingData, 1)));
    if (type == RepairStation && number == 2) return "(" + plus(me.nRepairNumCorPara) + ")";
    // nFMUnitLimit is the total, so the level's own share is taken off: 500 less 400 gives +100.
    if (type == SupplyDepot) return plus(int64_t(me.nFMUnitLimit) - value);
    // A percentage parameter of 1000 means no bonus. With a value of 5000, 1200 and a fixed 300,
    // the result is 5000 * 200 / 1000 + 300 = 1300.
    if (type == Depot)
      return plus(
          std::llround(std::ceil(double(value) * (me.nWarehousePercentPara - 1000) / 1000 + me.nWarehouseNumCorPara)));
    // An empty text, unlike +0, does not make show reserve the bonus column.
    return type == DockAddOn && number == 4 ? "+" + utils::perMille(speedOfOthers()) : "";
  }

  /// What speeds up the docks beside their add-ons, in whole percents. nPrdSpeed is a factor of time, and rounded down:
  /// what that adds is less than one.
  static int speedOfOthers() {
    constexpr int percent = 10;
    // A factor of 800 means 1,000,000 / 800 - 1000 = 250 thousandths more speed; less 100 from the
    // add-ons, 150 remain, or 15 percent. Factor 870 gives 149, then 49, cut to 40. The lower
    // bound of 1 prevents a division by zero.
    int addOns = buildMgr().getProduceCountAdd().speed, factor = std::max(1, player().nPrdSpeed);
    return (1'000'000 / factor - 1000 - addOns) / percent * percent;
  }

  const BuildingSlot* const _slot;
  const Callback<> _closed;
};
OPENS(BuildingInfoMenuView);
