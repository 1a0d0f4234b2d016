/*
 * Shows what the next level of a building brings and needs, and starts it over time or at once for
 * credits. open() aims the view at a slot and stores the callbacks, and show() fills the panels on
 * entering; replaceInit() does the former again for a view that is already built. Costs, times and
 * gains are read through next(). showNeeds() lists the queue, the prerequisite and the costs, and
 * decides from them which buttons work. watchWork() keeps the queue's row up to date and rebuilds
 * the needs when another countdown takes its place or none is left.
 */
#include <cmath>

#include "common/Costs.h"
#include "common/Parameters.h"
#include "gen/protocol/buildings.h"
#include "gen/tables/items_Item.h"
#include "gen/tables/ship_ship.h"
#include "gen/Texts.h"
#include "gen/texts/building.h"
#include "src/app/config/guideConfig.h"
#include "src/app/config/ringMenu.h"
#include "src/app/config/uiBuilding.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/layers/building/BuildingLayer.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Prices.h"
#include "src/framework/audio.h"
#include "src/framework/GlobalTools.h"

using Level = BuildingSlot::Level;
using utils::formatnumberCharE;

namespace {
/// The row of the material that a level needs beside resources.
constexpr std::pair<buildings::Material, const char*> materialRows[] = {
    {buildings::TurretMaterial, "Panel_res_need_upgradecannon"},
    {buildings::HallMaterial, "Panel_res_need_upgradewarhall"}};
}  // namespace

/// A new building, or the next level of one: what it brings, what it needs, and the two ways to have it.
class BuildingUpgradeMenuView : public BuildingLayer {
public:
  BuildingUpgradeMenuView(int slot, const Callback<>& opened, const Callback<>& closed, const Callback<int>& goTo) {
    // This view can be aimed at another slot later, so the handlers below read _slot, _needed and
    // _busyWith at the tap and don't capture the constructor's arguments.
    cached = noScaleAnim = true;
    mask.visible = false;
    initUI("res/ui/Layer/build_upgrade_menu.xml");
    onRelease("Panel_upgrade/Button_back", [this] { leave(); });
    onRelease("Panel_upgrade/Button_upgrade", [this] { upgrade(); });
    onRelease("Panel_upgrade/Button_upgradenow", [this] { upgradeNow(); });
    onRelease(ui(needs(), "Panel_build_undone/Button_speedup"),
              [this] { utils::createView<BuyConfirmCDCreditLayer>(_busyWith); });
    // Uses close() and not leave(): _closed isn't called, since _goTo takes the player on to
    // another building.
    onRelease(ui(needs(), "Panel_build_need/Button_goto"), [this] {
      close();
      _goTo(_needed);
    });
    for (auto& [item, row] : materialRows)
      onRelease(ui(needs(), row + std::string("/Button_getmore")), [this] {
        auto material = buildings::materialOf(next());
        utils::pushLayer<UpgradeMaterialBuyLayer>(material.id, material.count);
      });
    follow(*this, [this] { showMoney(); });
    setUpdate([this](float) { watchWork(); });
    // Sets _slot, which watchWork(), showMoney() and show() use without a check, so it must run
    // before any of them.
    open(slot, opened, closed, goTo);
  }

  // The tuple in args must have exactly the type Args, or any_cast throws std::bad_any_cast.
  void replaceInit(const std::any& args) override {
    std::apply([this](const auto&... a) { open(a...); }, std::any_cast<ScreenOf<BuildingUpgradeMenuView>::Args>(args));
  }

private:
  // The fields are set before opened() runs. Nothing is drawn here; that waits for onEnter().
  void open(int position, const Callback<>& opened, const Callback<>& closed, const Callback<int>& goTo) {
    _slot = &slotAt(position);
    _closed = closed;
    _goTo = goTo;
    opened();
    fadeMask();
  }

  void onEnter() override { show(); }
  void show() {
    showMoney();
    showHeader();
    showGains();
    showNeeds();
  }
  // follow() runs this too, so the price for finishing at once is worked out anew together with
  // the balances.
  void showMoney() {
    utils::fillTopBar(widget());
    utils::fillCredits(widget());
    ui<Text>("Panel_upgrade/Button_upgradenow/Text_upgradenow_pricenum")
        .setText(utils::toDiamondChar(utils::computeCostTime(next())));
  }

  // The way out for the back button and for both kinds of upgrade, so that _closed hears of each.
  void leave() {
    close();
    _closed();
  }

  /// Empty at the highest level, which has nothing to buy.
  const Level& next() const {
    // One lasting empty level, so the reference stays valid and callers needn't check for null.
    // The address of the result also stands for the level: upgradeNow() compares it with the
    // slot's pointer.
    static const Level none;
    return _slot->nextLvbuildingData ? *_slot->nextLvbuildingData : none;
  }

  void showHeader() {
    int level = _slot->netData.nLevel;
    bool more = _slot->nextLvbuildingData;
    for (auto* part : {"Panel_unlockinfo", "Panel_requirement", "Button_upgrade", "Button_upgradenow"})
      ui("Panel_upgrade/" + std::string(part)).visible = more;
    ui("Panel_upgrade/Text_highest").visible = !more;
    // Adds 1 only when there is a next level: level 4 shows the building as it will be at 5, the
    // highest level shows it as it is.
    showBuilding(ui("Panel_upgrade"), *_slot, level + more);
    ui<Text>("Panel_upgrade/Text_level").setText(texts::BuldUpLevelTips() + std::to_string(level));
    // A default that showGains() replaces when the building has something to unlock, which is why
    // show() calls the header first.
    title().setText(texts::BuldUpNextLevelTips() + std::to_string(level + 1));
    for (auto* button : {"Panel_upgrade/Button_upgrade", "Panel_upgrade/Button_upgradenow"}) {
      ui(ui(button), "Text_upgrade").visible = level > 0;
      ui(ui(button), "Text_build").visible = level == 0;
    }
    ui<Text>("Panel_upgrade/Button_upgrade/Text_timeleft").setText(GetTime(utils::buildSeconds(next())));
  }
  Text& title() { return ui<Text>("Panel_upgrade/Panel_unlockinfo/Text_title"); }

  // What the next level brings: values, a ship, or some words.

  void showGains() {
    auto& menu = uiConfig::mapCityMenuArray(_slot->bType);
    // Such a building gets words and no values. This also guards showGain(), which uses
    // buildingData unchecked and is reached only when described is false.
    bool described = !_slot->buildingData || _slot->bType == buildings::CommandCenter;
    int level = _slot->netData.nLevel + (_slot->bType != buildings::RadarStation);  // docks tell what comes after it
    auto* unlock = described || !menu.upInfoText_title ? nullptr : buildings::nextUnlock(_slot->bType, level);
    // An unlock whose building_para1 is no known ship is told by its own description. Without an
    // unlock, the menu's text or the type's general info is used, and info stays empty if none of
    // them applies.
    auto* ship = unlock ? tables::ship_ship.find(unlock->building_para1) : nullptr;
    std::string info;
    if (ship) {
      title().setText(texts::mapCityMenuArrayText_19(ship->ship_name, unlock->building_lv));
      ui<Text>("Panel_upgrade/Panel_unlockitem1/Text_shipname").setText(ship->ship_name);
      ui<Image>("Panel_upgrade/Panel_unlockitem1/Image_ship").setFrame(ship->img_resource + ".png");
    } else if (unlock) {
      title().setText(texts::mapCityMenuArrayText_24(unlock->building_lv));
      info = unlock->building_des1;
    } else if (menu.upInfoText && !described) {
      info = getText(menu.upInfoText);
    } else if (_slot->typeData && (described || menu.upInfoText_title)) {
      info = _slot->typeData->building_Info;
    }
    ui("Panel_upgrade/Panel_unlockitem1").visible = ship;
    ui<Text>("Panel_upgrade/Text_building_info").setText(info);
    constexpr float step = 42, lowest = -93;  // from the middle of the picture beside them
    float y = ui("Panel_upgrade/Panel_building").pos.y + lowest;
    // Goes from the last value to the first and moves up by one step per visible row, so hidden
    // rows leave no gap. With two values, the second lies at -93 and the first at -51.
    for (int row = 4; row > 0; row--) {
      auto& panel = ui("Panel_upgrade/Panel_info" + std::to_string(row));
      panel.visible = !described && row <= int(menu.upInfo.size()) && !isUnknown(_slot->bType, row);
      if (!panel.visible) continue;
      showGain(panel, menu.upInfo[size_t(row - 1)], row);
      panel.pos.y = y;
      y += step;
    }
  }
  // The value is counted from 1, as in valueOf(). The gain is the difference between the levels:
  // 50 now and 60 next shows +10, and at the highest level the text is empty.
  void showGain(Widget& panel, const char* title, int value) {
    int now = valueOf(*_slot->buildingData, value);
    int gain = _slot->nextLvbuildingData ? valueOf(next(), value) - now : 0;
    auto text = [&](int number) {
      return isShare(_slot->bType, value) ? utils::perMille(number) : formatnumberCharE(number);
    };
    ui<Text>(panel, "Text_infotitle").setText(getText(title));
    ui<Text>(panel, "Text_infonow").setText(text(now));
    // This value goes down as the level goes up, so its gain is negative and must not get a plus
    // in front.
    bool falls = _slot->bType == buildings::Market && value == 2;
    ui<Text>(panel, "Text_infoplus").setText(_slot->nextLvbuildingData ? (falls ? "" : "+") + text(gain) : "");
  }

  // What it needs.

  Scroll& needs() { return ui<Scroll>("Panel_upgrade/ScrollView_requirement"); }
  void showNeeds() {
    for (auto& row : needs().inner().children()) row->visible = false;
    // All three are called before their results are combined. Each one also shows its rows, and a
    // short-circuit in the condition would leave the later rows hidden.
    bool free = showQueue(), allowed = showPrerequisite(), paid = showCosts();
    auto &upgrade = ui("Panel_upgrade/Button_upgrade"), &now = ui("Panel_upgrade/Button_upgradenow");
    // An upgrade over time needs all three. Finishing at once needs only the prerequisite, so a
    // busy robot or lacking resources don't block it.
    upgrade.enable(free && allowed && paid);
    // Keeps the button open to taps while it is disabled, so that upgrade() can get to
    // offerRobot().
    upgrade.touchable |= !free;  // to hire a second robot
    now.enable(allowed);
    utils::fitRows(ui("Panel_upgrade"), needs());
  }

  // Stores the countdown it found, which the speed-up button, queueText() and watchWork() then
  // use.
  bool showQueue() {
    _busyWith = busyWith();
    if (_busyWith)
      utils::showNeed(needs(), {"Panel_build_undone", "ic_clock.png", queueText(), "", false, "Button_speedup"});
    return !_busyWith;
  }
  // At the highest level nothing can be queued, so no robot counts as busy.
  int busyWith() const { return _slot->nextLvbuildingData ? buildings::robotsBusyWith(buildMgr()).countdown : 0; }
  std::string queueText() const {
    auto* work = countdown(_busyWith);
    auto* slot = work ? buildMgr().slot(work->slot()) : nullptr;
    // The countdown may have ended since it was noted: then the name is empty and the time 0. A
    // running one is rounded up, so 0.4 seconds still shows as 1.
    return texts::ResearchDataLayerTips(slot && slot->typeData ? slot->typeData->building_name : "",
                                        GetTime(work ? std::ceil(work->nLeftTime) : 0));
  }
  // Another countdown, or none, can change the buttons too, so the needs are rebuilt. Otherwise
  // only the text with the time is renewed.
  void watchWork() {
    if (_busyWith != busyWith()) showNeeds();
    else if (_busyWith) ui<Text>(needs(), "Panel_build_undone/Text_name").setText(queueText());
  }

  bool showPrerequisite() {
    auto need = buildMgr().levelUpBuilding(*_slot);
    // Without a building to point at there is no row, and the answer is passed on as it is.
    // _needed therefore changes only together with the row whose button uses it.
    if (need.level <= 0 || !need.building) return need.met;
    _needed = need.building->npos;
    return utils::showNeed(needs(), {"Panel_build_need", picture(need.building->bType, need.level),
                                     texts::ResearchDataNeedLVTips(need.building->typeData->building_name, need.level),
                                     "", need.met, "Button_goto"});
  }

  bool showCosts() {
    bool all = utils::showCosts(needs(), costsOf(next()));
    auto material = buildings::materialOf(next());
    for (auto& [id, row] : materialRows)
      if (material.id == id && material.count > 0) {
        auto* item = tables::items_Item.find(id);
        int owned = itemMgr->getItemCountByID(id);
        // With &= the call is made even if all is already false, so the material's row appears
        // when resources are lacking as well.
        all &= utils::showNeed(needs(), {row, item ? item->item_icon + ".png" : "", item ? item->name : "",
                                         utils::toDiamondChar(owned) + "/" + utils::toDiamondChar(material.count),
                                         owned >= material.count, "Button_getmore"});
      }
    return all;
  }

  // The two ways.

  void upgrade() {
    // The robot comes first: while one is offered, no upgrade is tried. If upgrade() returns
    // false, the view stays open.
    if (offerRobot() || !buildMgr().upgrade(_slot->npos)) return;
    leave();
    audio::playSound("sound/city_buildcomplete.wav");
    eventMgr->sendMessage(GUIDE_END, guideConfig::clickBuildMenuEnd);
  }

  /// For how many more days a second robot has to be hired: the first is busy, and the second leaves too early. Else 0.
  static int daysToHire(const Level& next) {
    auto& second = player().stBuildPos2;
    auto* rent = countdown(second.nBaseCD);
    double seconds = utils::buildSeconds(next), left = rent ? rent->nLeftTime : 0;
    if (!player().stBuildPos1.nFunCD || (second.nBaseCD && (!rent || left > seconds))) return 0;
    // Only the time that the rent doesn't cover is counted: an upgrade of 3.5 days with 1 day of
    // rent left needs 2.5, rounded up to 3, or RobotLeastDays if that is more. A second robot
    // without a running countdown counts as staying.
    return std::max(parameter(para::RobotLeastDays), int(std::ceil((seconds - left) / uiConfig::Day2Mills)));
  }
  bool offerRobot() {
    int days = daysToHire(next());
    if (!days) return false;
    auto hire = own([days] {
      if (networkManager->send2Socket(CSBuyBldPosReq{.nDay = days})) audio::playSound("sound/buy_second_robot.wav");
    });
    // The rent runs on while the dialogs are open. Once another number of days is needed, these
    // terms are withdrawn, so the price always belongs to the days that are ordered.
    auto offer = [days, level = &next()]() -> std::optional<Terms> {
      if (daysToHire(*level) != days) return {};
      return Terms{days * parameter(para::RobotPrice)};
    };
    // Two dialogs in a row: the first tells why the robot is needed, the second asks for the
    // price. The hours are for the text, so 3 days read as 72.
    utils::createView<MessageBoxView>(
        player().stBuildPos2.nBaseCD ? texts::SecondBuildToolNoEnoughTime() : texts::NoSecondBuildToolTips(),
        own([hire, offer, days] {
          utils::createView1<BuyConfirmSwishingView>(hire, offer, texts::buy2CDForBUilding(days * 24));
        }));
    return true;
  }

  void upgradeNow() {
    auto finish = own([this] {
      networkManager->send2Socket(CSBldDirectLevelupReq{.nPos = _slot->npos});
      leave();
    });
    auto offer = [slot = _slot, level = &next()]() -> std::optional<Terms> {
      // The offer ends when the slot has moved to another level or is already being upgraded, so
      // the same level isn't paid for twice.
      if (slot->nextLvbuildingData != level || slot->netData.nState == BUILIDSTATE_UPING) return {};
      return Terms{utils::computeCostTime(*level), int(utils::buildSeconds(*level))};
    };
    utils::createView<BuyConfirmCDCreditLayer>(0, finish, offer, isFree() ? texts::building::upgradeIsFree() : "");
  }
  /// The robots do the last minutes of an upgrade for nothing: one that takes no more needs no credits.
  bool isFree() {
    // The button's grey stands for the result of showNeeds(): an upgrade that lacks a robot, a
    // prerequisite or resources isn't announced as free. Neither is a new building, at level 0.
    return _slot->netData.nLevel > 0 && utils::buildSeconds(next()) <= parameter(para::FreeSeconds) &&
           !ui("Panel_upgrade/Button_upgrade").grey;
  }

  const BuildingSlot* _slot = nullptr;
  Callback<> _closed;
  Callback<int> _goTo;
  int _needed = 0;    // where the building stands that is asked for
  int _busyWith = 0;  // the countdown that ends first, while no robot is free
};
OPENS(BuildingUpgradeMenuView);
