// The places of the buildings: how they look, and what a tap on one does.
#include "src/app/config/uiBase.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/layers/base/MainCityMenu.h"
#include "src/app/util/ScreenStack.h"
#include "src/framework/audio.h"
#include "src/framework/Widgets.h"

using namespace buildings;

void MainCityLayer::initBuilding() {
  auto& actors = ui(bgWIdget, "Panel_actor");
  for (auto& [position, data] : store()._buildMgr.buildingMap) {
    auto* node = actors.child(data.posData->Node_mark);
    if (!node) {
      warn("base", "the map has no place " + data.posData->Node_mark);
      continue;
    }
    auto& slot = _buildWidgetArray.try_emplace(position, data, *node).first->second;
    slot.buildingIcon = dynamic_cast<Image*>(node->child("building"));
    slot.buildingAni = dynamic_cast<Armature*>(node->child("building_ani"));
    slot.buildingAniBuff = dynamic_cast<Armature*>(node->child("building_ani_buff"));
    slot.baseIcon = node->child("Image_slots");
    slot.icon_bg = node->child("building_lv");
    if (slot.buildingAni) slot.movement = slot.buildingAni->playing();
    if (slot.icon_bg) {  // over all buildings: readable, and drawn together
      auto badge = slot.icon_bg->hold();
      badge->remove(false);
      LvLayer.add(badge).pos += slot.templatePos;
      slot.lvLabel = &slot.icon_bg->make<Label>(0, "", TextStyle{.font = "battle/font/building_lv.fnt", .size = 18});
      slot.lvLabel->anchor = {.5f, .5f};
      slot.lvLabel->pos = slot.icon_bg->size * .5f;
      slot.lvLabel->skew = {0, -29};  // it lies on the plate's edge
    }
    slot.clickPanel = &ui(*node, "Panel_select");
    auto tapped = [this, &slot] {
      if (!sv.dragging()) tapSlot(slot);
    };
    onRelease(*slot.clickPanel, tapped, Click::silent);
    if (position == WallPlace) onRelease(ui(*node, "building_broken"), tapped, Click::silent);
  }
}

void MainCityLayer::refreshBuildAnim(SlotNode& slot) {
  int level = slot.data.netData.nLevel, look = buildings::look(level);
  auto state = slot.data.nbuildState;
  if (state == BuildState::canBuild && slot.buildingIcon) slot.buildingIcon->opacity = 255 * glow();
  if (slot.nbuildState == state && slot.level == level) return;
  bool sameLook = slot.nbuildState == state && slot.look == look, built = state == BuildState::builded;
  slot.nbuildState = state;
  slot.level = level;
  slot.look = look;
  if (slot.icon_bg) slot.icon_bg->visible = level > 0;
  if (slot.lvLabel) slot.lvLabel->setText(std::to_string(level));
  if (sameLook) return;
  slot.clickPanel->visible = state != BuildState::canNotBuild;
  if (slot.baseIcon) slot.baseIcon->visible = state == BuildState::canNotBuild;
  if (slot.buildingAni) {
    slot.buildingAni->visible = built;
    auto grown = slot.movement + "_" + std::to_string(look);
    slot.buildingAni->play(look > 1 && slot.buildingAni->has(grown) ? grown : slot.movement);
    slot.works = true;
  }
  if (slot.buildingIcon) {
    slot.buildingIcon->visible = state == BuildState::canBuild || (built && !slot.buildingAni);
    slot.buildingIcon->blend = built ? Blend::normal : Blend::additive;
    if (!slot.buildingAni)
      slot.buildingIcon->setFrame("building_" + std::to_string(slot.data.bType) + "_" + std::to_string(look) + ".png");
    if (built) slot.buildingIcon->opacity = 255;
  }
}

/// What can be built shines, up and down.
float MainCityLayer::glow() const {
  using namespace uiConfig;
  float way = std::fmod(_glow / canBuild_Opcacity_time, 2.f);
  return canBuild_Opcacity_min + (canBuild_Opcacity_max - canBuild_Opcacity_min) * (way < 1 ? way : 2 - way);
}

// Taps

void MainCityLayer::tapSlot(SlotNode& slot) {
  auto& data = slot.data;
  bool upgrading = data.netData.nState == BUILIDSTATE_UPING;
  int position = data.npos;
  auto& ends = guideConfig::of(guideConfig::clickBuildingEnd, position);
  releaseFinger();
  noNeedFinger = false;
  if (data.nbuildState == BuildState::builded && data.netData.nLevel == 0)
    return utils::createView<MerchantLock>(Locked::comingSoon);
  if (data.nbuildState == BuildState::canBuild && !upgrading) {
    audio::playSound("sound/city_selectbuilding.wav");
    eventMgr->sendMessage(GUIDE_END, ends);
    return openUpgrade(slot);
  }
  if (data.netData.nState == produceOver) {
    collectProduction(slot);
    return buildMenu.close();
  }
  if (slot.canFreeSpeed) return speedBuilding(slot);
  if (position == AirdropPlace && playerDataMgr->isWishingFreeUseUp() && !upgrading) {
    utils::createView<WishingLayer>();
    return buildMenu.close();
  }
  if (position == TeleportPlace && playerDataMgr->isHaveRescueAward()) {
    utils::pushLayer<RescueStationLayer>();
    return buildMenu.close();
  }
  if (ready(slot)) return greedRes(slot, false);
  if (position == TeleportPlace && !playerDataMgr->isTelePortUnlock()) return utils::createView<TelePortLockLayer>();
  if (int buttons = buildMenu.popMenu(slot)) scrollForMenu(slot, buttons);
  eventMgr->sendMessage(GUIDE_END, ends);
}

void MainCityLayer::openUpgrade(SlotNode& slot) {
  utils::createView<BuildingUpgradeMenuView>(slot.data.npos, own([this, &slot] { scaleBigBuilding(slot.templatePos); }),
                                             own([this] { scaleSmallBuilding(); }),
                                             Callback<int>(this, [this](int position) { goFromBuilding(position); }));
}

// The wall: its generator and ten segments beside the base

void MainCityLayer::jiexiWall() {
  for (int i = 1; i <= 10; i++) {
    auto& segment = ui(bgWIdget, "Panel_actor_above/wall_small" + std::to_string(i) + "/Panel_select");
    onRelease(
        segment,
        [this] {
          if (sv.dragging()) return;
          audio::playSound(audio::clickSound);
          scroll2Pos(WallPlace, Goal::wall);
        },
        Click::silent);
    samllWallArray.push_back(&segment);
  }
}

std::vector<Node*> MainCityLayer::looks(const SlotNode& slot) const {
  std::vector<Node*> found;
  if (slot.buildingIcon) found.push_back(slot.buildingIcon);
  if (slot.buildingAni) found.push_back(slot.buildingAni);
  if (slot.data.npos == WallPlace) found.insert(found.end(), samllWallArray.begin(), samllWallArray.end());
  return found;
}

void MainCityLayer::refreshWall() {
  auto& wall = store()._playerData.stWallStatusInfo;
  constexpr int whole = int(uiConfig::wallDamdage.size());
  int stage =
      wall.nMaxDefValue > 0 ? std::clamp(int(int64_t(wall.nDefValue) * whole / wall.nMaxDefValue), 0, whole) : whole;
  static const char* looks[] = {"building", "damaged1", "damaged2", "damaged3"};
  for (size_t i = 0; i < samllWallArray.size(); i++)
    for (int look = 0; look < 4; look++)
      ui(*samllWallArray[i], looks[look]).visible =
          look + 1 == (stage == whole ? 1 : uiConfig::wallDamdage[size_t(stage)][i]);
  auto* generator = slot(WallPlace);
  if (!generator) return;
  auto &broken = ui<Image>(generator->node, "building_broken"), &safe = ui<Image>(generator->node, "building_safe");
  broken.visible = stage < whole;
  safe.visible = stage == whole;
}

/// It is hoisted in the course of the guided tour.
void MainCityLayer::refreshFlag() {
  auto& flag = ui<Image>(bgWIdget, "Panel_actor/ProjectNode_commandcenter/Panel_flag/Image_flag");
  auto& basic = player();
  flag.visible = basic.nGuideID2 > guideConfig::back2CityGuide1;
  if (auto* nation = tables::nation_flags.find(basic.country)) flag.setFrame(nation->res + ".png");
}
