// Buildings at work: scaffolds and builders, ships' docks that rest, stations that mend, arrows over what can grow.
#include "gen/ProtocolConst.h"
#include "src/app/config/uiBase.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/Player.h"
#include "src/app/layers/base/MainCity.h"
#include "src/app/util/PoolManager.h"

/// Takes what is wanted and not there, gives back what is there and not wanted.
template <class T, class Take>
static void keep(T*& node, bool wanted, Take take) {
  // A node already held is left as it is, so callers can repeat this at each refresh without
  // taking a second one.
  if (wanted && !node) node = &take();
  if (!wanted) drop(node);
}

// Brings the slot's extras in line with its present state and may be called again at any time. A
// building without type data, or with -1 as its scaffold, gets neither scaffold nor builder.
void SlotNode::showWork() {
  auto& now = data.netData;
  bool built = data.nbuildState == BuildState::builded, idle = now.nState == BUILIDSTATE_NULL,
       upgrading = now.nState == BUILIDSTATE_UPING;
  const std::string scaffold = data.typeData ? data.typeData->building_anim : "-1";

  if (upgrading && scaffold != "-1") {
    // Only takes, never gives back: the figures stay until finishBuilding or rest removes them.
    auto part = [&](Armature*& figure, const char* name, Node& layer, int z) {
      keep(figure, true,
           [&]() -> Armature& { return poolManager->figure(layer, "city_res_collect", scaffold + name, z); });
    };
    part(_scaffoldBehind, "_b", node, -1);
    part(_scaffold, "_f", node, 2);
    // Waits until the work has a countdown. The builder is picked once, by whether that countdown
    // is the one of the second building place.
    if (now.nCDID != 0 && !_builder) {
      bool second = player().stBuildPos2.nFunCD == now.nCDID;
      part(_builder, second ? "_buildingicon_2nd" : "_buildingicon_1st", _city.LvLayer, 0);
      _builder->pos = templatePos;
    }
    // A scaffold without an upgrade means that the work has just ended. While the flash plays,
    // further refreshes must not start it again.
    if (_builder) _builder->visible = !canFreeSpeed && !_askCDID;
  } else if (_scaffold && !_flash) {
    finishBuilding();
  }

  keep(_sleeps, built && idle && uiConfig::buildingNeedSleepAnim(data.bType), [&]() -> Particles& {
    return poolManager->sparks(_city.parLayer, "map/png/robot_idle_eff_par.plist", templatePos, 10);
  });
  keep(_mends, built && idle && data.bType == buildings::RepairStation && _city.hasInjoury, [&]() -> Particles& {
    return poolManager->sparks(_city.parLayer, "battle/plist/ui_par_repairstation.plist", templatePos);
  });
  keep(_arrow, data.canLevelUp && !upgrading && now.nState != BUILIDSTATE_REPAIR, [&]() -> Sprite& {
    auto& arrow = poolManager->getFromContainer<Sprite>(_city.lvUpLayer, "bulup_upgrade_tip.png");
    arrow.anchor = {.5f, 0};
    arrow.pos = templatePos;
    return arrow;
  });
  playBuilding();
}

/// A mine stands still when its store is full, a dock or a repair station when it has nothing to do.
void SlotNode::playBuilding() {
  int type = data.bType, state = data.netData.nState;
  // Buildings that none of the cases below covers keep moving.
  bool works = true, boosted = false;
  if (auto* mine = buildMgr().mine(data.npos)) {
    works = fill < 1;
    boosted = data.nbuildState == BuildState::builded && cdMgr().getCDByID(mine->nBoostCDID);
  } else if (uiConfig::buildingNeedProAnim(type)) {
    works = state == BUILIDSTATE_PROD && !isMade;
  } else if (type == buildings::RepairStation) {
    works = state == BUILIDSTATE_REPAIR;
  }
  // Acts on a change alone, since playing anew at every refresh would throw the animation back to
  // its start. The change is noted only if there is a figure to show it.
  if (buildingAni && works != _works) {
    if (!works) buildingAni->play(buildingAni->playing());  // on its first picture
    works ? buildingAni->resume() : buildingAni->pause();
    _works = works;
  }
  if (_boosted) _boosted->visible = boosted;
  keep(_glitters, boosted, [&]() -> Particles& {
    return poolManager->sparks(_city.parLayer, "res/ui/UI_anim/city_res_producebuff.plist",
                               templatePos + Vec2{-1, -16});
  });
}

void SlotNode::rest() {
  // Lists the addresses of the members, so that drop gets the members themselves and not copies.
  for (auto* figure : {&_flash, &_scaffoldBehind, &_scaffold, &_builder}) drop(*figure);
}

/// The scaffold goes in a flash.
void SlotNode::finishBuilding() {
  _flash = &poolManager->figure(_city.LvLayer, "city_res_collect", data.typeData->building_anim + "_upgradeeff");
  _flash->pos = templatePos;
  // The first event after the start clears all four figures, the flash among them; until then the
  // others fade beneath it.
  _flash->onMovement = [this](Movement what, auto&) {
    if (what == Movement::start) return;
    rest();
  };
  float seconds = uiConfig::buildingAnimFadeInTime;
  for (auto* figure : {_scaffoldBehind, _scaffold, _builder})
    if (figure) figure->run(ease(Ease::circOut, fadeOut(seconds)));
  // Runs beside the fade and for the same time, so the builder changes size as it vanishes.
  if (_builder) _builder->run(ease(Ease::circOut, scaleTo(seconds, uiConfig::buildingAnimScaleSize)));
}
