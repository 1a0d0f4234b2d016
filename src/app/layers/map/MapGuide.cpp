/*
 * Plays the steps of the guided tour that take place on the star map. When nothing has been open
 * for a second, update() calls gudieStep(), which fetches a step from guideManager and either
 * flies to a tile or stages marches, then hands back with popCb(). guideCounter bars the player
 * from moving the map while overlays are open; _tile marks the tile in question, and _awaited is
 * set while a step waits for the server to tell what stands there.
 */
#include "src/app/layers/map/MapGuide.h"

#include "engine/scene/Director.h"
#include "src/app/config/mapConfig.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/Events.h"
#include "src/app/GlobalVar.h"
#include "src/app/layers/map/MapMenu.h"
#include "src/app/modules/map/mapMath.h"
#include "src/app/util/Guide.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/Waiting.h"

MapGuide::MapGuide(ResMapLayer& map) : _map(map), _tile(map.view.map.make<Widget>(mapLayer::marker)) {
  _tile.name = "tile";
  _tile.size = {256, 128};
  _tile.touchable = _tile.passTouches = true;
  _tile.visible = false;
}

void MapGuide::enter() {
  // Left over from an earlier visit, a count above 0 would make leads() true and stop update()
  // from starting a step.
  guideCounter = 0, _idle = 0, _awaited.reset();
  if (player().nGuideID2 == guideConfig::MapGuide) store().seekMine();  // the last one may have gone meanwhile
  auto& staged = GlobalVar->guideTrigerData;
  if (staged && player().nGuideID2 == guideConfig::MapGuide1) tell(staged->line_Mons);  // they are on their way already
}

void MapGuide::gudieStep(const GuideTriggers& triggers) {
  auto before = [this] {
    _map.view.canMove = false;
    inGuide = true;
    guideCounter++;
  };
  auto ended = [this] {
    // Overlays can overlap: with two open, the first to end leaves 1 and the map stays locked
    // until the second ends.
    if (--guideCounter > 0) return;
    _map.view.canMove = true;
    _tile.visible = inGuide = false;
  };
  auto* step = guideManager->judgeGuideManager(triggers, {.before = _map.own(before), .ended = _map.own(ended)});
  if (!step) {
    inGuide = false;
    return utils::hideMaskSprite();
  }
  if (step->guideViewRes == "guide_back") _map.menu->closeMenu();
  // look() calls popCb() itself, at once or after the flight, so these steps must not reach the
  // call at the end.
  if (!step->targetType.empty()) return look(*step);
  if (auto& staged = GlobalVar->guideTrigerData; staged && step->jumpTo == "mosterMoveLineMap")
    stage(staged->line_Mons);
  else if (staged && step->jumpTo == "attackMonster") stage(staged->line_Troop, {staged->stMos});
  guideManager->popCb();
}

// _tile's visibility doubles as the flag that a tile is asked for.
std::optional<TilePos> MapGuide::asked() const {
  return _tile.visible ? std::optional(mapMath::tileAt(_tile.pos)) : std::nullopt;
}

void MapGuide::look(const guideConfig::Step& step) {
  auto& points = GlobalVar->guideMapObject;
  auto point = points.find(RMAP_ITEM_TYPE_Resource);
  bool home = step.targetType == "mc";
  if (!home && point == points.end()) {  // the server knows none
    guideManager->popCb();
    return guideManager->giveUp();
  }
  auto tile = TilePos(home ? player().nBasePos : point->second);
  _tile.pos = mapMath::centreOf(tile);
  // For the player's own base the marker stays hidden, so asked() returns nothing.
  _tile.visible = !home;
  if (step.scrollImmediately) guideManager->popCb();
  // Built after the popCb() above, so `overlay` is whatever lies on top by then. The wait below
  // ends when something else does, when the map is gone or when _awaited is cleared.
  auto ended = [this, waits = step.scrollImmediately, overlay = utils::screens().top()](bool) {
    if (!_map.awake()) return;
    if (!waits) return guideManager->popCb();
    _awaited = mapMath::tileAt(_tile.pos);
    utils::createLoadingLayer([this, alive = _map.life(), overlay] {
      return alive.expired() || !_awaited || utils::screens().top() != overlay;
    });
  };
  fly(ended);
}

void MapGuide::fly(const std::function<void(bool)>& ended) {
  _map.view.fly(_map.view.framed(_tile.pos),
                {.seconds = mapConfig::scrollSpeedTime, .closesTouches = true, .ended = ended});
}

/// The mine that it led to has gone while his computer slept: the server has named another one.
void MapGuide::followMine() {
  auto& points = GlobalVar->guideMapObject;
  auto point = points.find(RMAP_ITEM_TYPE_Resource);
  if (!_tile.visible || point == points.end() || asked() == TilePos(point->second)) return;
  _tile.pos = mapMath::centreOf(TilePos(point->second));
  // A wait in progress moves along; otherwise update() would go on watching the old tile.
  if (_awaited) _awaited = asked();
  fly([](bool) {});
}

/// Fleets are chosen above the map, and the tour goes on when that is done.
void MapGuide::update(float dt) {
  constexpr float pause = 1;
  bool rests = guideManager->GuideOver() || leads() || director->deaf() || !utils::isBare(_map);
  _idle = rests ? 0 : _idle + dt;
  if (_idle >= pause) _idle = 0, gudieStep();
  followMine();
  if (!_awaited || _map.region.isFree(*_awaited)) return;
  // Cleared first, which also ends the loading layer's wait and keeps this from running again in
  // the next frame.
  _awaited.reset();
  utils::endGuide();
}

void MapGuide::stage(const RMap_Line& line, const std::vector<RMap_Monster>& monsters) {
  tell(line, monsters);
  eventMgr->sendMessage(onSCLineDetailResp, {.nLnID = line.nID});  // the camera goes with it
}

/// As the server tells of what there is, but it stays until the map is left.
void MapGuide::tell(const RMap_Line& line, const std::vector<RMap_Monster>& monsters) {
  // Marked as staged before the message brings them onto the map.
  _map.region.staged.insert(line.nID);
  for (auto& monster : monsters) _map.region.staged.insert(monster.nPos);
  eventMgr->sendMessage(onSCLoadRMapResp, {.nDataType = 1, .stInfo = {.vMons = monsters, .vLine = {line}}});
}
