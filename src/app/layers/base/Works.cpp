// Buildings at work: scaffolds and builders, ships' docks that rest, stations that mend, arrows over what can grow.
#include "src/app/config/uiBase.h"
#include "src/app/layers/base/MainCity.h"
#include "src/app/util/PoolManager.h"

/// Takes what is wanted and not there, gives back what is there and not wanted.
template <class T, class Take>
static void keep(T*& node, bool wanted, Take take) {
  if (wanted && !node) node = &take();
  if (!wanted) drop(node);
}

void MainCityLayer::showWork(SlotNode& slot) {
  auto& data = slot.data.netData;
  bool built = slot.data.nbuildState == BuildState::builded, idle = data.nState == BUILIDSTATE_NULL,
       upgrading = data.nState == BUILIDSTATE_UPING;
  const std::string scaffold = slot.data.typeData ? slot.data.typeData->building_anim : "-1";

  if (upgrading && scaffold != "-1") {
    auto part = [&](Armature*& figure, const char* name, Node& layer, int z) {
      keep(figure, true,
           [&]() -> Armature& { return poolManager->figure(layer, "city_res_collect", scaffold + name, z); });
    };
    part(slot.buildingDown, "_b", slot.node, -1);
    part(slot.buildingup, "_f", slot.node, 2);
    if (data.nCDID != 0 && !slot.buildingHammer) {
      bool second = player().stBuildPos2.nFunCD == data.nCDID;
      part(slot.buildingHammer, second ? "_buildingicon_2nd" : "_buildingicon_1st", LvLayer, 0);
      slot.buildingHammer->pos = slot.templatePos;
    }
    if (slot.buildingHammer) slot.buildingHammer->visible = slot.spTpye == Bubble::none;
  } else if (slot.buildingup && !slot.buildingDispear) {
    finishBuilding(slot);
  }

  keep(slot.sleepPar, built && idle && uiConfig::buildingNeedSleepAnim(slot.data.bType), [&]() -> Particles& {
    return poolManager->sparks(parLayer, "map/png/robot_idle_eff_par.plist", slot.templatePos, 10);
  });
  keep(slot.repairPar, built && idle && slot.data.bType == buildings::RepairStation && hasInjoury, [&]() -> Particles& {
    return poolManager->sparks(parLayer, "battle/plist/ui_par_repairstation.plist", slot.templatePos);
  });
  keep(slot.lvUpFlag, slot.data.canLevelUp && !upgrading && data.nState != BUILIDSTATE_REPAIR, [&]() -> Sprite& {
    auto& arrow = poolManager->getFromContainer<Sprite>(lvUpLayer, "bulup_upgrade_tip.png");
    arrow.anchor = {.5f, 0};
    arrow.pos = slot.templatePos;
    return arrow;
  });
  playBuilding(slot);
}

/// A mine stands still when its store is full, a dock or a repair station when it has nothing to do.
void MainCityLayer::playBuilding(SlotNode& slot) {
  auto& model = store()._buildMgr;
  int type = slot.data.bType, state = slot.data.netData.nState;
  bool works = true, boosted = false;
  if (auto mine = model.resBuildInfo.find(slot.data.npos); mine != model.resBuildInfo.end()) {
    works = slot.fill < 1;
    boosted = slot.data.nbuildState == BuildState::builded && store()._cdMgr.getCDByID(mine->second.nBoostCDID);
  } else if (uiConfig::buildingNeedProAnim(type)) {
    works = state == BUILIDSTATE_PROD;
  } else if (type == buildings::RepairStation) {
    works = state == BUILIDSTATE_REPAIR;
  }
  if (slot.buildingAni && works != slot.works) {
    if (!works) slot.buildingAni->play(slot.buildingAni->playing());  // on its first picture
    works ? slot.buildingAni->resume() : slot.buildingAni->pause();
    slot.works = works;
  }
  if (slot.buildingAniBuff) slot.buildingAniBuff->visible = boosted;
  keep(slot.speedPar, boosted, [&]() -> Particles& {
    return poolManager->sparks(parLayer, "res/ui/UI_anim/city_res_producebuff.plist", slot.templatePos + Vec2{-1, -16});
  });
}

/// The scaffold goes in a flash.
void MainCityLayer::finishBuilding(SlotNode& slot) {
  slot.buildingDispear =
      &poolManager->figure(LvLayer, "city_res_collect", slot.data.typeData->building_anim + "_upgradeeff");
  slot.buildingDispear->pos = slot.templatePos;
  slot.buildingDispear->onMovement = [this, &slot](Movement what, auto&) {
    if (what == Movement::start) return;
    for (auto* figure : {&slot.buildingDispear, &slot.buildingDown, &slot.buildingup, &slot.buildingHammer})
      drop(*figure);
  };
  float seconds = uiConfig::buildingAnimFadeInTime;
  for (auto* figure : {slot.buildingDown, slot.buildingup, slot.buildingHammer})
    if (figure) figure->run(ease(Ease::circOut, fadeOut(seconds)));
  if (slot.buildingHammer)
    slot.buildingHammer->run(ease(Ease::circOut, scaleTo(seconds, uiConfig::buildingAnimScaleSize)));
}
