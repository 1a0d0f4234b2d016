#include "src/app/config/uiBase.h"
#include "src/app/layers/base/MainCityMenu.h"
#include "src/app/util/ScreenStack.h"
#include "src/framework/audio.h"

void MainCityLayer::initBuilding() {
  auto& actors = ui(bgWIdget, "Panel_actor");
  for (auto& [position, data] : globalManager->playerinfoMgr->_buildMgr.buildingMap) {
    auto* node = actors.child(data.posData->Node_mark);
    if (!node) {
      warn("base", "the map has no place " + data.posData->Node_mark);
      continue;
    }
    auto& slot = _buildWidgetArray.emplace(position, SlotNode{data, *node, node->pos}).first->second;
    slot.buildingIcon = dynamic_cast<Image*>(node->child("building"));
    slot.buildingAni = dynamic_cast<Armature*>(node->child("building_ani"));
    slot.buildingAniBuff = dynamic_cast<Armature*>(node->child("building_ani_buff"));
    slot.baseIcon = node->child("Image_slots");
    slot.icon_bg = node->child("building_lv");
    if (slot.buildingAni) slot.movement = slot.buildingAni->playing();
    slot.clickPanel = &ui(*node, "Panel_select");
    onRelease(*slot.clickPanel, [this, &slot] {
      if (!sv.dragging()) tapSlot(slot);
    }, Click::silent);
    if (slot.icon_bg) {
      auto style = themeText("levelNumber");
      style.size = 16;
      slot.lvLabel = &slot.icon_bg->make<Label>(0, "", style);
      slot.lvLabel->anchor = {.5f, .5f};
      slot.lvLabel->pos = slot.icon_bg->size * .5f;
      slot.lvLabel->skew = {0, -29};                  // it lies on the plate's edge
    }
  }
}

/// What was built, unlocked, or has grown since.
void MainCityLayer::refreshBuildAnim() {
  for (auto& [position, slot] : _buildWidgetArray) {
    int level = slot.data.netData.nLevel, look = level >= 20 ? 3 : level >= 10 ? 2 : 1;
    auto state = slot.data.nbuildState;
    bool built = state == BuildState::builded;
    if (slot.icon_bg) slot.icon_bg->visible = level > 0;
    if (slot.lvLabel) slot.lvLabel->setText(std::to_string(level));
    if (slot.nbuildState == state && slot.look == look) continue;
    slot.nbuildState = state;
    slot.look = look;
    slot.clickPanel->visible = state != BuildState::canNotBuild;
    if (slot.baseIcon) slot.baseIcon->visible = state == BuildState::canNotBuild;
    if (slot.buildingAni) {
      slot.buildingAni->visible = built;
      auto grown = slot.movement + "_" + std::to_string(look);
      slot.buildingAni->play(look > 1 && slot.buildingAni->has(grown) ? grown : slot.movement);
    }
    if (slot.buildingIcon) {
      slot.buildingIcon->visible = state == BuildState::canBuild || (built && !slot.buildingAni);
      slot.buildingIcon->blend = built ? Blend::normal : Blend::additive;
    }
  }
}

void MainCityLayer::tapSlot(SlotNode& slot) {
  auto& data = slot.data;
  bool upgrading = data.netData.nState == BUILIDSTATE_UPING;
  if (data.nbuildState == BuildState::builded && data.netData.nLevel == 0) return utils::createView<MerchantLock>(Locked::comingSoon);
  if (data.nbuildState == BuildState::canBuild && !upgrading) {
    audio::playSound("sound/city_selectbuilding.wav");
    return openUpgrade(slot);
  }
  if (int buttons = buildMenu.popMenu(slot)) scrollForMenu(slot, buttons);
}

void MainCityLayer::openUpgrade(SlotNode& slot) {
  utils::createView<BuildingUpgradeMenuView>(slot.data.npos, own([this, &slot] { scaleBigBuilding(slot.templatePos); }),
                                             own([this] { scaleSmallBuilding(); }), Callback<int>(this, [this](int position) { goFromBuilding(position); }));
}
