// Timers and bubbles: what hangs over the buildings follows from what goes on in them.
#include <cmath>

#include "engine/scene/Director.h"
#include "gen/protocol/allianceWork.h"
#include "gen/tables/ship_ship.h"
#include "gen/tables/technology_index.h"
#include "gen/Texts.h"
#include "src/app/config/uiBase.h"
#include "src/app/config/uiBuilding.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/layers/base/Dock.h"
#include "src/app/layers/base/MainCityMenu.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/layers/task/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Format.h"
#include "src/app/util/PoolManager.h"
#include "src/app/util/Prices.h"
#include "src/app/util/Toast.h"
#include "src/framework/DoubleTap.h"
#include "src/framework/GlobalTools.h"
#include "src/framework/Widgets.h"

using namespace buildings;

// What goes on

/// The server marks with 1 what the alliance may still be asked for.
static bool mayAskHelp(const Countdown& cd) { return playerDataMgr->isHaveUnion() && cd.nAskedHelp == 1; }

// Works out the countdown, the offers and the fill level that showTimer, wantedBubble and
// showOffer read, so it must run before them.
void SlotNode::lookAtWork() {
  constexpr double tooLate = 20;  // seconds: help would not come in time
  auto& model = buildMgr();
  int state = data.netData.nState;
  // While the scaffold stands, a repair counts as no work: it gets neither a timer nor a call for
  // help.
  cddata = state == BUILIDSTATE_REPAIR && _scaffold ? nullptr : model.work(data);
  canFreeSpeed = false;
  _askCDID = 0;
  if (cddata && state == BUILIDSTATE_UPING) {
    // Finishing for free goes before asking for help, and neither is offered until the guide
    // allows it. With 0 paid seconds left the building is free and `_askCDID` stays 0.
    canFreeSpeed = guideManager->GuideOverFree() && utils::paidSeconds(*cddata) <= 0;
    if (guideManager->GuideOverFree() && !canFreeSpeed && mayAskHelp(*cddata)) _askCDID = cddata->_id;
  } else if (cddata && (state == BUILIDSTATE_REPAIR || data.npos == AcademyPlace)) {
    if (cddata->nLeftTime > tooLate && mayAskHelp(*cddata)) _askCDID = cddata->_id;
  }
  // The flag is renewed on every call, but the message goes out only when it turns from false to
  // true.
  if (bool before = std::exchange(isMade, model.isMade(data)); isMade && !before)
    eventMgr->sendMessage(GUIDE_END, guideConfig::WaitTrainingEnd);

  auto* mine = model.mine(data.npos);
  auto* filling = mine ? cdMgr().getCDByID(mine->nPdCDID) : nullptr;
  // The countdown that was just harvested no longer counts, so the store shows as empty. The last
  // condition keeps the division below from a zero total.
  bool fills = filling && filling->_id != _harvested && filling->nAllTime > 0;
  // 30 of 120 seconds done give 0.25.
  fill = fills ? float(filling->done / filling->nAllTime) : 0;
}

static float roofOf(Node& place) {
  auto& touched = utils::find(place, "Panel_select");
  // The upper edge of the touch panel, measured from the place. At height 10, 100 tall and with
  // its anchor in the middle, it ends at 60.
  return touched.pos.y + touched.size.y * (1 - touched.anchor.y);
}

Overlay::Overlay(MainCityLayer& city, Node& place) : templatePos(place.pos), _city(city), _roof(roofOf(place)) {}

// Timers

bool Overlay::hangTimer(const char* layout) {
  // True only when a new bar was hung, which tells the caller to fill in what does not change with
  // time.
  if (cdbar) return false;
  cdbar = &poolManager->widget(_city.cdLayer, layout);
  cdbar->pos = templatePos;
  // No remaining time equals -1, so the first showTime writes its text even at 0 seconds.
  _leftTime = -1;
  return true;
}

/// Between the words of another place's ring it would only confuse.
void Overlay::giveWay(Widget& widget, Rect room) const {
  // `room` is measured from the widget's position, which must therefore be set before. The ring
  // around this very building does not hide its own widgets.
  auto& ring = _city.buildMenu;
  widget.visible =
      ring.shown() == this || !ring.covers({widget.pos.x + room.x, widget.pos.y + room.y, room.width, room.height});
}

void Overlay::showTime(double left) {
  // Comes before the early return, because a ring can open or close within the same second.
  giveWay(*cdbar, {-86, -107, 154, 60});  // with what is made there
  // The text changes once a second: 12.9 and 12.1 both show as 12.
  if (int(left) == _leftTime) return;
  _leftTime = int(left);
  utils::find<Text>(*cdbar, "Text_time").setText(GetTime(_leftTime));
}

static std::string timerIcon(const SlotNode& slot) {
  const char* icon = "";
  if (slot.data.netData.nState == BUILIDSTATE_PROD) icon = uiConfig::mainCityLayerProduceCDBarIcon(slot.data.bType);
  else if (slot.data.netData.nState == BUILIDSTATE_REPAIR) icon = "bulup_xtb06.png";
  else icon = uiConfig::mainCityLayerCDBarIcon(slot.data.bType);
  // An empty name from the tables falls back to a common picture.
  return *icon ? icon : "bulup_xtb03.png";
}

/// "Frigate 120", "Solar Sail I 2". Empty unless something is produced.
static std::string product(const SlotNode& slot) {
  auto* made = buildMgr().getShipData(slot.data.npos);
  if (slot.data.netData.nState != BUILIDSTATE_PROD || !made) return {};
  if (slot.data.npos == TeleportPlace) return texts::rescueOutSideText();
  auto count = " " + utils::toDiamondChar(made->nPdNum);
  if (slot.data.npos == AcademyPlace) {
    // The last two digits of the id are cut off to find the row: 1203 would look for 12.
    auto* technology = tables::technology_index.find(made->nPdExlID / 100);
    return technology ? technology->Name + count : "";
  }
  auto* ship = tables::ship_ship.find(made->nPdExlID);
  return ship ? ship->ship_name + count : "";
}

void SlotNode::showTimer() {
  // `_timed` is the id of the countdown that the bar was made for. Another one, or none, drops the
  // bar, as its icon and text are set only when it is hung.
  if (int work = cddata ? cddata->_id : 0; std::exchange(_timed, work) != work) drop(cdbar);
  if (!cddata) return;
  if (hangTimer("ui/Node/city_build_progressbar.xml")) {
    constexpr float below = 33;  // the level's plate, which lies lower on a large building
    // With a plate, its height replaces the one that hangTimer took from the place.
    if (_badge) cdbar->pos.y = _badge->pos.y + below;
    auto text = product(*this);
    auto& panel = utils::find(*cdbar, "Panel_building_progress");
    utils::find<Image>(panel, "build_progress_iconbg/Image_icon").setFrame(timerIcon(*this));
    utils::find(panel, "Panel_des").visible = !text.empty();
    utils::find<Text>(panel, "Panel_des/Text_des").setText(text);
  }
  utils::find<Bar>(*cdbar, "Panel_building_progress/Image_barbg/Image_bar").percent =
      float(100 * cddata->done / cddata->nAllTime);
  showTime(cddata->nLeftTime);
}

// Bubbles

namespace {
// The panel is the part that takes touches; `bobs` keeps the animation "ani" running in a loop.
struct BubbleLook {
  const char *layout, *panel;
  bool bobs;
};
const BubbleLook& lookOf(Bubble kind) {
  // at() throws for a kind without an entry, so each kind that showBubble is to show needs one
  // here. `none` has none, and showBubble returns before it would look.
  static const std::map<Bubble, BubbleLook> all{
      {Bubble::greed, {"ui/Node/city_build_res_status.xml", "Panel_resstatus", false}},
      {Bubble::free, {"ui/Node/city_build_freebutton.xml", "Panel_freebutton", true}},
      {Bubble::canHelp, {"ui/Node/city_build_alliancehelp_button.xml", "Panel_freebutton", true}},
      {Bubble::produce, {"ui/Node/city_build_collectfleet_button.xml", "Panel_freebutton", true}},
      {Bubble::wish, {"ui/Node/city_build_airsupply_button.xml", "Panel_freebutton", true}},
      {Bubble::rescue, {"ui/Node/city_build_teleport_button.xml", "Panel_freebutton", false}},
      {Bubble::dailyTask, {"ui/Node/city_build_dailyquest_button.xml", "Panel_dailybutton", false}},
      {Bubble::dailyReward, {"ui/Node/city_build_onlinerewards_button.xml", "Panel_freebutton", true}},
      {Bubble::canHelpAll, {"ui/Node/city_build_alliancehelpall_button.xml", "Panel_freebutton", true}}};
  return all.at(kind);
}
}  // namespace

// True only when a bubble of another kind has just been made. Called again with the same kind, it
// merely moves the one that is there.
bool Overlay::showBubble(Bubble kind) {
  bool changes = std::exchange(spTpye, kind) != kind;
  if (changes) drop(_bubble);
  if (kind == Bubble::none) return false;
  if (changes) {
    auto& look = lookOf(kind);
    _bubble = &poolManager->widget(_city.resStatusLayer, look.layout);
    if (look.bobs) _bubble->loop("ani");
    utils::find(*_bubble, look.panel).onPhase = [this](TouchPhase phase, const Touch& touch) {
      // Acts as soon as the finger comes down, so that a greed bubble can pass the same touch on
      // to the city's swipe.
      if (phase != TouchPhase::began) return;
      tapBubble();
      shield(_city);  // it goes, and there is a building behind it
      if (spTpye == Bubble::greed) director->handOver(touch.id, _city.swipe);
    };
  }
  placeBubble();
  // Taken from one shared node on every call, so these bubbles shake in step. The free one stays
  // as it is.
  if (kind != Bubble::free) utils::find(*_bubble, lookOf(kind).panel).rotation = _city.shakeNode.rotation;
  return changes;
}

/// On the roof, or higher where it would hide the timer of the building behind, or where the building has its name.
void Overlay::placeBubble() {
  static constexpr Vec2 behind{0, 175};
  constexpr float higher = 32;
  // Looks for a timer on the place 175 points higher. With this building at (400, 400) and the
  // other at (400, 575) the difference is 0, and the bubble goes up by 32. The tolerance of 1
  // spares an exact comparison of floats.
  bool hides = std::ranges::any_of(_city._buildWidgetArray, [this](auto& entry) {
    auto& other = entry.second;
    return other.cdbar && (other.templatePos - templatePos - behind).length() < 1;
  });
  _bubble->pos = templatePos + Vec2{0, _roof + (hides ? higher : 0)};
  constexpr Rect room{-36, 10, 72, 86};
  // The bubble's room begins 10 above its position, so with the ring's top at 300 it is raised to
  // at least 290 and just touches the name plate.
  if (_city.buildMenu.shown() == this) _bubble->pos.y = std::max(_bubble->pos.y, _city.buildMenu.top() - room.y);
  giveWay(*_bubble, room);
}

// The order is the priority. An offer that belongs to the place hides the general ones; if it does
// not apply, the switch is left and free finishing, help, finished production and harvest follow
// in turn.
Bubble SlotNode::wantedBubble() const {
  bool built = data.nbuildState == BuildState::builded, upgrading = data.netData.nState == BUILIDSTATE_UPING;
  switch (data.npos) {
    case AirdropPlace:
      if (playerDataMgr->isWishingFreeUseUp() && built && !upgrading) return Bubble::wish;
      break;
    case TeleportPlace:
      if (playerDataMgr->isHaveRescueAward()) return Bubble::rescue;
      break;
    case buildings::EventsPlace:
      if (taskMgr->isHaveDailyReward()) return Bubble::dailyTask;
      break;
    case buildings::EmbassyPlace:
      if (built && player().nNeedGangHelp > 0) return Bubble::canHelpAll;
      break;
  }
  if (canFreeSpeed) return Bubble::free;
  if (_askCDID) return Bubble::canHelp;
  if (isMade) return Bubble::produce;
  return ready() ? Bubble::greed : Bubble::none;
}

void SlotNode::showOffer() {
  bool isNew = showBubble(wantedBubble());
  if (isNew && spTpye == Bubble::produce) {
    // One layout serves traps and ships, so the picture is chosen once, when the bubble is new.
    auto& back = utils::find(*_bubble, "Panel_freebutton/Image_bg");
    utils::find(back, "Image_trap").visible = data.npos == buildings::DefensePlace;
    utils::find(back, "Image_fleet").visible = data.npos != buildings::DefensePlace;
  }
  // The elements below exist for the harvest bubble; its icon is set once, its fill level on every
  // call.
  if (spTpye != Bubble::greed) return;
  auto& back = utils::find(*_bubble, "Panel_resstatus/icon_bg");
  if (isNew) utils::find<Image>(back, "Image_resicon").setFrame(uiConfig::IconMap[data.bType]);
  // A quarter full gives an opacity of 63.75; from 1 on the picture for a full store is shown as
  // well.
  utils::find(back, "Image_bg_alpha").opacity = 255 * fill;
  utils::find(back, "Image_bg_full").visible = fill >= 1;
}

// Cases that break go on to close the ring of buttons, while those that return leave it alone.
void SlotNode::tapBubble() {
  switch (spTpye) {
    case Bubble::greed: return greedRes(true);
    case Bubble::free: eventMgr->sendMessage(GUIDE_END, guideConfig::clickFree); return speedBuilding();
    case Bubble::canHelp: return AskHelpBuilding();
    case Bubble::produce: collectProduction(); break;
    case Bubble::wish: utils::createView<WishingLayer>(); break;
    case Bubble::rescue: return utils::pushLayer<RescueStationLayer>();
    case Bubble::dailyTask: return utils::pushLayer<DailyTaskLayer>();
    case Bubble::canHelpAll:
      // If the request cannot be sent, there is no notice and the number of those in need, on
      // which the bubble depends, is not touched.
      if (!networkManager->send2Socket(CSGangCDDoHelpReq{.nCDID = 0})) return;  // all of them
      utils::toast(texts::unionCDHelpALLText());
      store().foretell(&PlayerBasicInfo::nNeedGangHelp, 0);
      return;
    default: return;
  }
  _city.buildMenu.close();
}

// The dock, where the cargo ship with the online reward lands

static double untilLanding() { return store()._playerData.stOnlineRI.nNextTime - serverNow(); }
static bool serves() { return buildMgr().levelOf(CommandCenter) >= 2; }

// There are three states: below level 2 nothing hangs here, before the landing the timer does, and
// after it the bubble. The timer is dropped in the first and the last.
void Dock::update() {
  bool landed = untilLanding() <= 0;
  showBubble(serves() && landed ? Bubble::dailyReward : Bubble::none);
  if (!serves() || landed) return drop(cdbar);
  hangTimer("ui/Node/city_build_onlinereward.xml");
  // showTime cuts off fractions, so 0.4 seconds would show as 0 before the ship is there; rounded
  // up they show as 1.
  showTime(std::ceil(untilLanding()));
}

void Dock::tap() {
  // The same two conditions as for the bubble, because the dock can be tapped without one.
  if (!serves() || untilLanding() > 0) return utils::toast(texts::LockDailyRewad(), "", NoticeKind::buildTips);
  utils::createView<DailyRewardConfirmLayer>();
  _city.buildMenu.close();
}
