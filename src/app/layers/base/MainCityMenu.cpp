/*
 * Shows a ring of buttons around a chosen building and does what the tapped one stands for.
 * popMenu chooses the buttons by the building's state, places them, measures them with fit and
 * plays the opening; update then refreshes prices and times and closes the ring when work or a
 * boost has ended. close plays a motion that ends in gone, while gone clears everything at once.
 * `_moves` is set during both motions and holds off closing, highlighting and refitting, and
 * `_room` keeps the ring's area in map coordinates for the camera and for covers.
 */
#include "src/app/layers/base/MainCityMenu.h"

#include <cmath>
#include <numbers>

#include "common/Texts.h"
#include "gen/protocol/buildings.h"
#include "gen/Texts.h"
#include "src/app/config/guideConfig.h"
#include "src/app/config/paramsConfig.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/layers/base/Finger.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/layers/task/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/Prices.h"
#include "src/app/util/SpeedUps.h"
#include "src/framework/audio.h"
#include "src/framework/DoubleTap.h"
#include "src/framework/GlobalTools.h"
#include "src/framework/Widgets.h"

using namespace uiConfig;
using namespace uiConfig::mapCityMenuButtonTemplate;

static constexpr int selection = 71;  // tag of the pulse of a chosen building

// Counts only the first entry of the item list, and an empty list as 0.
static int boostsOwned(int buildingType) {
  auto owned = itemMgr->getItemListBytype(buildingSpeedTool(buildingType));
  return owned.empty() ? 0 : owned.front().nCnt;
}
// Null when there is no mine at the position or no countdown for its boost; most callers just take
// it as yes or no.
static const Countdown* boostOf(int position) {
  auto* mine = buildMgr().mine(position);
  return mine ? cdMgr().getCDByID(mine->nBoostCDID) : nullptr;
}

static int workIn(const SlotNode& slot) { return slot.cddata ? slot.cddata->_id : 0; }

MainCityMenu::MainCityMenu(MainCityLayer& city)
    : _city(city), _ring(utils::loadWidget("ui/Node/city_build_menu.xml")), _template(utils::find(*_ring, "Button")) {
  name = "ring";
  visible = false;
  add(_ring);
  _ring->name = "buttons";
  _ring->pos = {};
  // Kept because fit shifts the title again and again: starting from its current place, it would
  // drift.
  _titlePos = utils::find(*_ring, "Panel_pos").pos;
}

// Work under way decides first. Finished production leaves the switch and counts as idle. After
// that the boost matters, for types that have one: a running boost gives speedUpmenu, two boosts
// in the bag give the plain menu, and none gives noSpeedItemmenu.
Menu MainCityMenu::menuFor(const SlotNode& slot) const {
  auto& menus = mapCityMenuArray(slot.data.bType);
  switch (slot.data.netData.nState) {
    case BUILIDSTATE_UPING: return menus.upmenu.empty() ? commonUpMenu() : menus.upmenu;
    case BUILIDSTATE_PROD:
      if (slot.isMade) break;
      return slot.data.bType == buildings::TeleportSite ? menus.upmenu : menus.trainingUpmenu;
    case BUILIDSTATE_REPAIR: return menus.repairMenu;
  }
  if (!buildingSpeedTool(slot.data.bType)) return menus.menu;
  if (boostOf(slot.data.npos)) return menus.speedUpmenu;
  return boostsOwned(slot.data.bType) ? menus.menu : menus.noSpeedItemmenu;
}

void MainCityMenu::popMenu(SlotNode& slot, const Menu& highlighted) {
  if (shown() == &slot && _moves) return;
  // Calling again for the same building without buttons keeps the earlier highlight; another
  // building always replaces it, even with nothing.
  if (shown() != &slot || !highlighted.empty()) _highlighted = highlighted;
  // gone rather than close, which would refuse during a motion and otherwise clear the ring only
  // later, when the new one is already up.
  gone();
  _shown = &slot;
  if (slot.data.nbuildState == BuildState::builded) {
    audio::playSound("sound/city_selectbuilding.wav");
    for (Node* look : slot.looks()) {
      look->cascade = true;
      constexpr Color dim{uint8_t(build_select_R * 255), uint8_t(build_select_G * 255), uint8_t(build_select_B * 255)};
      look->run(forever(seq({tintTo(build_anim_time, dim), tintTo(build_anim_time, colors::white)})), selection);
      _selected.push_back(look);
    }
  }
  // Remembered so that update can tell when the work or the boost ends.
  _work = workIn(slot);
  _boosted = boostOf(slot.data.npos);
  // On an arc below the building, so that the thumb doesn't hide it
  constexpr float apart = 35 * std::numbers::pi_v<float> / 180;
  auto menu = menuFor(slot);
  float wide = menu.size() > 4 ? 225 : 205;  // room for a caption beside the next one's price
  for (size_t i = 0; i < menu.size(); ++i) {
    // The angles spread evenly around straight down: three buttons stand at -35, 0 and 35 degrees,
    // two at -17.5 and 17.5. With three, the middle one lies at (0, -163) and the right one at
    // about (118, -130).
    float angle = (float(i) - float(menu.size() - 1) / 2) * apart;
    addButton(*menu[i], {wide * std::sin(angle), 22 - 185 * std::cos(angle)});
  }
  utils::find<Text>(*_ring, "Panel_pos/Text_pos").setText(slot.data.typeData ? slot.data.typeData->building_name : "");
  visible = true;
  _moves = true;
  // A closing motion of the previous ring may still be running and would work against the opening.
  _ring->stopTimeline("close");
  _ring->play("open", [this] {
    _moves = false;
    highlight(_highlighted);
  });
  // fit fills `_room`, which makeRoom needs to move the map far enough.
  fit();
  _city.makeRoom(_room);
  update();
}

void MainCityMenu::highlight(const Menu& buttons) {
  _highlighted = buttons;
  // Stopping the buttons' actions now would leave them halfway to their places; popMenu highlights
  // once the opening is over.
  if (_moves) return;  // it does so by itself
  using namespace paramsConfig;
  for (auto& [what, button, place, number] : _entries) {
    // Buttons are matched by the address of their template, so the caller has to pass the same
    // template objects the menu uses.
    if (!std::ranges::count(buttons, what)) continue;
    // Keeps a second call from running two pulses on one button.
    button->stopActions();
    button->run(forever(seq({::scaleTo(taskMenuAnimTime, taskMenuScaleSize), ::scaleTo(taskMenuAnimTime, 1)})));
    button->run(forever(seq({tintTo(taskMenuAnimTime, taskMenuColor), tintTo(taskMenuAnimTime, colors::white)})));
  }
}

// The result is in map coordinates, like the ring's own position. It uses the button's final
// place, so it holds even while the buttons still fly out. Without a wanted button the finger
// falls back on the building.
std::optional<Vec2> MainCityMenu::wantedAt() const {
  auto wanted =
      std::ranges::find_if(_entries, [this](auto& entry) { return std::ranges::count(_highlighted, entry.what) > 0; });
  if (wanted == _entries.end()) return {};
  return pos + wanted->place * scale.x;
}

/// Readable from afar, and not beyond the stage from near by. Its buttons stay below the building's timer.
void MainCityMenu::fit() {
  _zoom = _city.sv.zoom();
  // The scale undoes the map's zoom beyond the limits. At zoom .5 it is .9 / .5 = 1.8, so the ring
  // looks .9 times its size on screen; at zoom 2 it is 1.25 / 2 = .625.
  scale = Vec2{1, 1} * (std::clamp(_zoom, .9f, 1.25f) / _zoom);
  constexpr float timer = 92;
  // Only a shrunken ring moves down: at scale .625 by 92 * .375 = 34.5, so that its buttons don't
  // slide up towards the building.
  float lower = timer * std::max(0.f, 1 - scale.y);
  pos = _shown->templatePos - Vec2{0, lower};
  constexpr Rect button{-66, -66, 132, 124};  // from its middle, with its caption and number
  _room.clear();
  // Turns an area given around a place in the ring into map units. At scale 1 a button at (0,
  // -163) takes the heights from -229 to -105 relative to the ring's position.
  auto take = [&](Vec2 at, Rect r) {
    Vec2 corner = pos + (at + Vec2{r.x, r.y}) * scale.x;
    _room.push_back({corner.x, corner.y, r.width * scale.x, r.height * scale.x});
  };
  auto& title = utils::find(*_ring, "Panel_pos");
  // Dividing by the scale undoes the ring's shift for the title: 34.5 / .625 = 55.2 in the ring is
  // 34.5 on the map again, so the title stays above the building.
  title.pos = _titlePos + Vec2{0, mapCityMenuArray(_shown->data.bType).title_diff + lower / scale.y};
  take(title.pos, Rect::around({}, title.size));
  for (auto& entry : _entries) take(entry.place, button);
  constexpr float foot = -100;
  take({0, foot}, {-60, 0, 120, title.pos.y - foot});  // what hangs over the building would seem to be its own
}

// Gives false as soon as the ring starts to close, since close empties `_room` before its motion.
bool MainCityMenu::covers(const Rect& onMap) const {
  return std::ranges::any_of(_room, [&](auto& part) { return part.meets(onMap); });
}

void MainCityMenu::addButton(const ButtonTemplate& what, Vec2 place) {
  auto copy = _template.clone();
  auto& button = *copy;
  _ring->add(copy);
  button.visible = true;
  button.name = what.textType;
  utils::find<Image>(button, "bm_icon").setFrame(what.icon);
  utils::find<Text>(button, "Text_button").setText(utils::capitals(getText(what.text)));
  if (what.act == Act::boost) {  // how many the bag holds
    utils::find(button, "Image_topbg").visible = true;
    utils::find(button, "Image_topbg/Image_credit").visible = false;
    utils::find<Text>(button, "Image_topbg/credit_num")
        .setText(texts::MainCityMenuHaveTips(boostsOwned(_shown->data.bType)));
  }
  utils::find(button, "Text_function").visible = what.act == Act::boostForCredits;
  button.pos = {};
  // Starts small and unseen in the middle, from where the motion below carries it to its place;
  // close sends it the same way back.
  button.scale = {.3f, .3f};
  button.opacity = 0;
  button.run(together({fadeIn(.12f), ease(Ease::backOut, together({moveTo(.2f, place), ::scaleTo(.2f, 1)}))}));
  // The template is kept by address here and in `_entries`, so it has to outlive the ring.
  utils::registerButtonCallBack(button, [this, &what] { tap(what); });
  _entries.push_back({&what, &button, place});
}

void MainCityMenu::update() {
  if (!_shown) return;
  if (!_moves) {
    // Not read during a motion, so an end that falls into the opening is noticed on the first
    // frame after it. Only an end closes the ring: work going from id 7 to 0 does, from 0 to 7 or
    // from 7 to 9 doesn't.
    bool worked = std::exchange(_work, workIn(*_shown)), boosted = std::exchange(_boosted, boostOf(_shown->data.npos));
    if ((worked && !_work) || (boosted && !_boosted)) close();  // other buttons belong there now
  }
  if (!_moves && _zoom != _city.sv.zoom()) fit();
  for (auto& [what, button, place, number] : _entries) {
    auto show = [&](int now, const std::string& text, const char* panel, const char* label) {
      // `number` holds what was shown last, so the widgets are touched only when the value
      // changes. At 0 the panel is hidden.
      if (std::exchange(number, now) == now) return;
      utils::find(*button, panel).visible = now > 0;
      utils::find<Text>(*button, label).setText(text);
    };
    if (what->act == Act::finishForCredits) {
      // `_selected` is empty for a place that isn't built yet, and no price is shown there.
      int price = _shown->cddata && !_selected.empty() ? utils::priceToEnd(*_shown->cddata) : 0;
      show(price, utils::toDiamondChar(price), "Image_topbg", "Image_topbg/credit_num");
    } else if (what->act == Act::boosted) {
      auto* boost = boostOf(_shown->data.npos);
      // Rounded up, so 12.3 and 12.1 seconds both show 13, and 0 appears only when the time is
      // over.
      int left = boost ? int(std::ceil(boost->nLeftTime)) : 0;
      show(left, GetTime(left), "Text_time", "Text_time");
    }
  }
}

void MainCityMenu::unselect() {
  for (auto* look : std::exchange(_selected, {})) {
    look->stopActions(selection);
    // The pulse may be stopped halfway to the dim colour, which would otherwise stay.
    look->color = colors::white;
  }
}

void MainCityMenu::close() {
  if (_moves || !_shown) return;
  _city.finger->leave();
  unselect();
  for (auto& entry : _entries) {
    entry.button->stopActions();
    // The buttons live on until the motion ends, and a second tap on them must not act again.
    entry.button->touchable = false;
    entry.button->run(ease(Ease::sineIn, together({fadeOut(.12f), moveTo(.12f, {}), ::scaleTo(.12f, .3f)})));
  }
  _room.clear();
  _moves = _closes = true;
  _ring->play("close", [this] { gone(); });
}

// Works at any moment, also without a ring or in the middle of a motion, which is why popMenu and
// onExit use it.
void MainCityMenu::gone() {
  visible = _moves = _closes = false;
  unselect();
  for (auto& entry : std::exchange(_entries, {})) entry.button->remove();
  _room.clear();
  _shown = nullptr;
}

/// The base looks elsewhere when it comes back.
void MainCityMenu::onExit() {
  // Stops the motions before clearing, so that neither goes on playing on a ring that is already
  // gone.
  for (auto* motion : {"open", "close"}) _ring->stopTimeline(motion);
  gone();
}

// What the buttons do

void MainCityMenu::boostForCredits() {
  auto* item = ItemMgr::getItemBytype(buildingSpeedTool(_shown->data.bType));
  if (!item) return;
  // Copied, because the ring closes right after the tap and `_shown` is null long before the
  // player answers.
  int position = _shown->data.npos;
  auto offer = [position, price = item->item_baseprice]() -> std::optional<Terms> {
    // Once a boost runs at this place there is nothing left to offer.
    if (boostOf(position)) return {};
    return Terms{price};
  };
  auto boost = own([position, item, type = _shown->data.bType] {
    // With two in the bag one is bought first and one used, 2 to 3 to 2, so the player's own stock
    // stays as it was.
    if (boostsOwned(type)) itemMgr->buyItem(item->id, 1);  // else one of his own would be used
    itemMgr->buyAndUseBuffItem(position);
  });
  utils::createView<BuyConfirmCDCreditLayer>(0, boost, offer, item->Desc);
}

void MainCityMenu::tap(const ButtonTemplate& what) {
  auto& slot = *_shown;
  int position = slot.data.npos;
  auto& menus = mapCityMenuArray(slot.data.bType);
  // The slot belongs to the base and not to the ring, so the reference stays valid after the ring
  // has closed.
  auto comeClose = own([this, &slot] { _city.scaleBigBuilding(slot.templatePos); });
  auto goBack = own([this] { _city.scaleSmallBuilding(); });
  auto speedUp = [](SpeedUp kind, const Countdown* countdown) {
    // The work may have ended by the time of the tap; then no window opens.
    if (countdown) utils::createAccerateView(kind, countdown->_id);
  };
  eventMgr->sendMessage(GUIDE_END, guideConfig::clickBuildMenuEnd);

  switch (what.act) {
    case Act::upgrade:
      utils::createView<BuildingUpgradeMenuView>(
          position, comeClose, goBack, Callback<int>(this, [this](int other) { _city.goFromBuilding(other); }));
      break;
    case Act::details: utils::createView<BuildingInfoMenuView>(position, comeClose, goBack); break;
    case Act::train: utils::createView<BuildTraining>(menus.job, position); break;
    case Act::traps: utils::createView<TrapProduceLayer>(position); break;
    case Act::repair: utils::createView1<BuildingRepairLayer>(position); break;
    case Act::research: utils::pushLayer<ResearchInstituteLayer>(); break;
    case Act::speedUp: speedUp(utils::speedUpFor(slot.data), slot.cddata); break;
    case Act::speedUpRescue:
      speedUp(SpeedUp::build, playerDataMgr->productionCountdown(buildings::TeleportPlace));
      break;
    case Act::finishForCredits:
      if (slot.cddata) utils::createView<BuyConfirmCDCreditLayer>(slot.cddata->_id);
      break;
    case Act::boost:  // one of his own: the server would sell him another when those under way have taken the last
      // With two in the bag and one request under way another may go out; with two under way none
      // does.
      if (boostsOwned(slot.data.bType) > networkManager->ordered<CSResBoostReq>()) itemMgr->buyAndUseBuffItem(position);
      break;
    case Act::boostForCredits: boostForCredits(); break;
    case Act::boosted: break;
    case Act::collect: slot.greedRes(false); break;
    case Act::wall: utils::createView<WallLayer>(); break;
    case Act::radar: utils::pushLayer<BeAttackingListLayer>(); break;
    case Act::wishes: utils::createView<WishingLayer>(); break;
    case Act::dailyMissions: utils::pushLayer<DailyTaskLayer>(); break;
    case Act::signIn: utils::createView<DailyRewardLayer>(); break;
    case Act::rescue: utils::pushLayer<RescueStationLayer>(); break;
    case Act::buffs: utils::pushLayer<CityBuffLayer>(); break;
    case Act::baseInfo: utils::pushLayer<CommandcenterBaseinfo>(); break;
  }
  close();
  shield(_city);  // another building may stand below the button
}
