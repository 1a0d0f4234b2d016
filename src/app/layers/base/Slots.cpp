// The places of the buildings: how they look, and what a tap on one does.
#include "gen/ProtocolConst.h"
#include "src/app/config/guideConfig.h"
#include "src/app/config/uiBase.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/layers/base/Finger.h"
#include "src/app/layers/base/MainCityMenu.h"
#include "src/app/layers/base/Wall.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/util/Navigation.h"
#include "src/framework/audio.h"
#include "src/framework/DoubleTap.h"
#include "src/framework/Widgets.h"

using namespace buildings;

// A child that this place lacks, or that has another type, leaves its pointer null, and the
// methods below test for that. movement is read here, before any look is applied, because the
// names of the later looks are built from it.
SlotNode::SlotNode(MainCityLayer& city, BuildingSlot& d, Node& n)
    : Overlay(city, n),
      data(d),
      node(n),
      buildingAni(dynamic_cast<Armature*>(n.child("building_ani"))),
      movement(buildingAni ? buildingAni->playing() : ""),
      _icon(dynamic_cast<Image*>(n.child("building"))),
      _boosted(dynamic_cast<Armature*>(n.child("building_ani_buff"))),
      _touch(utils::find(n, "Panel_select")),
      _closed(n.child("Image_slots")),
      _badge(n.child("building_lv")) {
  if (_badge) {  // over all buildings: readable, and drawn together
    // Held, because taking it off its parent could otherwise destroy it before it is added again.
    // Its position was relative to the place, hence the shift by templatePos.
    auto badge = _badge->hold();
    badge->remove(false);
    _city.LvLayer.add(badge).pos += templatePos;
    _level = &_badge->make<Label>(0, "", TextStyle{.font = "battle/font/building_lv.fnt", .size = 18});
    _level->anchor = {.5f, .5f};
    _level->pos = _badge->size * .5f;
    _level->skew = {0, -29};  // it lies on the plate's edge
  }
  auto tapped = [this] {
    if (_city.sv.isTap()) tapSlot();
  };
  utils::registerButtonCallBack(_touch, tapped, true);
  if (data.npos == WallPlace) utils::registerButtonCallBack(utils::find(node, "building_broken"), tapped, true);
}

// The look comes first: it may start another movement and set _works, before showWork() has its
// turn.
void SlotNode::update() {
  refreshBuildAnim();
  lookAtWork();
  showTimer();
  showOffer();
  showWork();
}

// The pointers stay owned by the scene. For the wall's place _city.wall must already exist.
std::vector<Node*> SlotNode::looks() const {
  std::vector<Node*> found;
  if (_icon) found.push_back(_icon);
  if (buildingAni) found.push_back(buildingAni);
  if (data.npos == WallPlace) {  // all of the wall
    for (auto* gate : {"building_safe", "building_broken"}) found.push_back(&utils::find(node, gate));
    found.insert(found.end(), _city.wall->segments.begin(), _city.wall->segments.end());
  }
  return found;
}

void SlotNode::refreshBuildAnim() {
  int level = data.netData.nLevel, look = buildings::look(level);
  auto state = data.nbuildState;
  // The glow changes from frame to frame, so it has to come before the return for an unchanged
  // state.
  if (state == BuildState::canBuild && _icon) _icon->opacity = 255 * _city.glow();
  // _shownState is empty at first, so the first call always goes on and builds the look.
  if (_shownState == state && _shownLevel == level) return;
  int before = std::exchange(_look, look);
  bool sameState = _shownState == state, built = state == BuildState::builded;
  _shownState = state;
  _shownLevel = level;
  if (_badge) _badge->visible = level > 0;
  if (_level) _level->setText(std::to_string(level));
  // A level gained within the same look changes the plate's number and nothing else.
  if (sameState && before == look) return;
  _touch.visible = state != BuildState::canNotBuild;
  if (_closed) _closed->visible = state == BuildState::canNotBuild;
  if (buildingAni) {
    // With movement "m", look 2 gives "m_2" if the armature has it, and "m" if not. Look 1 is
    // always "m".
    auto moves = [this](int look) {
      auto grown = movement + "_" + std::to_string(look);
      return look > 1 && buildingAni->has(grown) ? grown : movement;
    };
    buildingAni->visible = built;
    // The names are compared, not the looks: from look 2 to 3 without a movement for either, both
    // are "m" and it plays on.
    if (!sameState || moves(look) != moves(before)) {  // else it goes on: the teleport's gate may stand open
      buildingAni->play(moves(look));
      _works = true;
    }
  }
  if (_icon) {
    _icon->visible = state == BuildState::canBuild || (built && !buildingAni);
    _icon->blend = built ? Blend::normal : Blend::additive;
    // Type 7 at look 2 takes building_7_2.png.
    if (!buildingAni) _icon->setFrame("building_" + std::to_string(data.bType) + "_" + std::to_string(look) + ".png");
    // The glow may have stopped at any opacity, and it no longer runs once the place is built.
    if (built) _icon->opacity = 255;
  }
}

// One tap does one thing: the first case that fits returns, and the menu opens when none does. The
// order is therefore the priority, and a new case must be put where it should win. The guide's end
// is sent here just for the upgrade view and the menu.
void SlotNode::tapSlot() {
  bool upgrading = data.netData.nState == BUILIDSTATE_UPING;
  int position = data.npos;
  auto& ends = guideConfig::of(guideConfig::clickBuildingEnd, position);
  _city.finger->release();
  _city.finger->rests = false;
  shield(_city);  // what was brought in leaves the building, and its buttons may come under the finger
  // Something that stands at level 0 cannot be used yet, and no later case may be reached for it.
  if (data.nbuildState == BuildState::builded && data.netData.nLevel == 0)
    return utils::createView<MerchantLock>(Locked::comingSoon);
  if (data.nbuildState == BuildState::canBuild && !upgrading) {
    audio::playSound("sound/city_selectbuilding.wav");
    eventMgr->sendMessage(GUIDE_END, ends);
    return openUpgrade();
  }
  // Finished ships or traps go before speeding up, and the menu closes because it may still be
  // open from an earlier tap.
  if (isMade) {
    collectProduction();
    return _city.buildMenu.close();
  }
  if (canFreeSpeed) return speedBuilding();
  if (position == AirdropPlace && playerDataMgr->isWishingFreeUseUp() && !upgrading) {
    utils::createView<WishingLayer>();
    return _city.buildMenu.close();
  }
  // This is asked before the lock below, so a waiting award can be reached while the teleport is
  // locked.
  if (position == TeleportPlace && playerDataMgr->isHaveRescueAward()) {
    utils::pushLayer<RescueStationLayer>();
    return _city.buildMenu.close();
  }
  if (ready()) return greedRes(false);
  if (position == TeleportPlace && !playerDataMgr->isTelePortUnlock()) return utils::createView1<TelePortLockLayer>();
  _city.buildMenu.popMenu(*this);
  eventMgr->sendMessage(GUIDE_END, ends);
}

// The view knows no slot: it gets the position and three callbacks, and the first of them carries
// this place along for the zoom.
void SlotNode::openUpgrade() {
  utils::createView<BuildingUpgradeMenuView>(data.npos, _city.own([this] { _city.scaleBigBuilding(templatePos); }),
                                             _city.own([this] { _city.scaleSmallBuilding(); }),
                                             _city.own([this](int position) { _city.goFromBuilding(position); }));
}
