/*
 * Keeps a local copy of the star map around the camera. look asks the server for the surroundings
 * of a tile, loaded and deleted merge the news into maps, and version goes up with each merge. at,
 * base and whose answer from what is stored and send nothing. look also advances the clock by
 * which a leaving base expires, so that clock stands still while look is not called.
 */
#include "src/app/modules/map/MapRegion.h"

#include "gen/tables/map_resource_data.h"
#include "src/app/config/mapConfig.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/GlobalVar.h"
#include "src/app/HandOver.h"
#include "src/app/modules/map/mapMath.h"
#include "src/app/net/NetworkManager.h"

bool isOwnZone() { return handOver.nowServerID == GlobalVar->ConnectServerID; }

MapTile::Detail countedOn(const RMap_ResDetail& told, double seconds) {
  double left = std::max(0., told.nTimeLeft - seconds);
  // Mining is taken as even over time: with nResLeft 1000, nAllLeft 400 and 100 seconds to go,
  // after 25 seconds 150 of the 600 are mined and 850 remain. When the time is up the count rests
  // at nAllLeft.
  double mined = told.nTimeLeft > 0 ? (told.nResLeft - told.nAllLeft) * (1 - left / told.nTimeLeft) : 0;
  return {.resCount = left > 0 ? told.nResLeft - mined : told.nAllLeft,
          .timeLeft = left,
          .nAllLeft = double(told.nAllLeft),
          .nResBegin = double(told.nResBegin),
          .nResMined = told.nResMined + mined,
          .nYijiLeft = std::max(0., told.nYijiLeft - seconds)};
}

MapRegion::MapRegion() {
  auto on = [this](auto event, auto f) { eventMgr->addEventListener(event, this, f); };
  on(onSCLoadRMapResp, [this](const SCLoadRMapResp& r) { loaded(r); });
  on(onSCRMapDelete, [this](const SCRMapDelete& r) { deleted(r); });
  on(onSCRMapResDetailResp, [this](const SCRMapResDetailResp& r) {
    _details[r.stInfo.nPos] = {r.stInfo, serverNow()};
  });
}

void MapRegion::look(TilePos middle, float dt) {
  constexpr float patience = 3;  // seconds, when an answer does not come
  _time += dt;
  _pause += dt;
  bool wanted = _asked != middle || (!_answered && _pause >= patience);
  if (!wanted || !middle.isOnMap()) return;
  _asked = middle;
  _pause = 0;
  _answered = false;
  TilePos asked{std::min(middle.x + 1, TilePos::side - 1), middle.y};  // as the server counts them
  networkManager->send2Socket(CSLoadRMapReq{.nPos = asked.position()});
}

// A middle off the map counts as known, since look never asks for it and waiting would not end.
bool MapRegion::knows(TilePos middle) const { return !middle.isOnMap() || (_answered && _asked == middle); }

void MapRegion::clear() {
  bases.clear(), points.clear(), monsters.clear(), lines.clear(), _details.clear(), _changed.clear(), _leaving.clear();
  // knows is false from here on, and the next look on the map asks at once.
  _asked.reset();
  version++;
}

/// What is known stays as it was first told, until the server says that it has changed.
template <class Record>
void MapRegion::take(std::map<int, Record>& known, const std::vector<Record>& told, int type) {
  if (type == all) {
    auto there = staged;
    for (auto& record : told) there.insert(record.nPos);
    std::erase_if(known, [&](auto& entry) { return !there.contains(entry.first); });
  }
  // emplace leaves a known record as it is; only news of type changed overwrites it and marks its
  // position, by which at tells a newAlly. A record new to the map starts unmarked.
  for (auto& record : told)
    if (known.emplace(record.nPos, record).second) {
      _changed.erase(record.nPos);
    } else if (type == changed) {
      known[record.nPos] = record;
      _changed.insert(record.nPos);
    }
}

void MapRegion::loaded(const SCLoadRMapResp& r) {
  auto& info = r.stInfo;
  if (r.nDataType == all) {
    std::erase_if(lines, [this](auto& line) { return !staged.contains(line.first); });
    // After lookAgain the old records have to go first, or take would keep them in place of the
    // fresh ones.
    if (std::exchange(_missed, false)) bases.clear(), points.clear();
    _answered = true;
  }
  // This comes before take, which would otherwise add the base itself and leave no arrival to
  // announce.
  if (r.nDataType == teleported)
    for (auto base : info.vShip) {
      base.nStatus = 0;  // no fire and no shield until the server tells of it again
      if (bases.emplace(base.nPos, base).second && baseArrives) baseArrives(base);
    }
  take(bases, info.vShip, r.nDataType);
  take(points, info.vRes, r.nDataType);
  take(monsters, info.vMons, r.nDataType);
  for (auto& line : info.vLine) lines[line.nID] = line;
  version++;
}

void MapRegion::deleted(const SCRMapDelete& r) {
  for (auto& gone : r.vMon) {
    // The ids are positions here. Monsters and points just vanish, while a base moves to _leaving,
    // where it can still be found until its departure has been shown.
    if (monsters.erase(gone.nDelID) || points.erase(gone.nDelID)) continue;
    auto base = bases.extract(gone.nDelID);
    if (!base) continue;
    _leaving[gone.nDelID] = {base.mapped(), _time + mapConfig::leaving.moves + mapConfig::leaving.fadeTime};
    if (baseLeaves) baseLeaves(base.mapped());
  }
  for (auto& gone : r.vLine) lines.erase(gone.nDelID);
  version++;
}

const RMap_Ship* MapRegion::base(int position) const {
  if (auto found = bases.find(position); found != bases.end()) return &found->second;
  auto leaving = _leaving.find(position);
  return leaving == _leaving.end() || leaving->second.until < _time ? nullptr : &leaving->second.base;
}

// 0 is no alliance; without this test two players who have none would be allies.
static bool isAlly(int alliance) { return alliance && alliance == player().nGangID; }

Whose MapRegion::whose(const RMap_Ship& base) const {
  if (isOwnZone() && base.nID == player().pid) return Whose::own;
  if (isAlly(base.nGangID)) return Whose::ally;
  return base.nGangID ? Whose::enemy : Whose::nobody;
}

Whose MapRegion::whose(const RMap_Res& point) const {
  if (point.sName.empty()) return Whose::nobody;
  if (isOwnZone() && point.sName == player().strName) return Whose::own;
  // A gatherer without an alliance is an enemy here, while a base without one is nobody's.
  return isAlly(point.nGangID) ? Whose::ally : Whose::enemy;
}

MapTile MapRegion::at(TilePos tile) const {
  using Kind = MapTile::Kind;
  MapTile found;
  if (!tile.isOnMap()) return found;
  auto point = [&](const RMap_Res& record, bool asOneOfFour) {
    auto* row = tables::map_resource_data.find(record.nID);
    bool wormhole = row && row->mapres_type == wormholeType;
    // A resource is found only on its own tile, a wormhole on all four.
    if (!row || (asOneOfFour && !wormhole)) return false;
    constexpr MapTile::Occupant occupants[] = {MapTile::Occupant::self, MapTile::Occupant::ally,
                                               MapTile::Occupant::other};
    found = {.resType = wormhole ? Kind::wormhole : Kind::resource,
             .nPos = record.nPos,
             .resPng = row->mapres_type,
             .localData = row->id};
    // The index follows the order of Whose: own 0, ally 1, enemy 2. nobody would be past the end,
    // but a point with a name never yields it.
    if (!record.sName.empty()) found.tileType = occupants[int(whose(record))];
    if (found.tileType == MapTile::Occupant::ally && _changed.contains(record.nPos))
      found.tileType = MapTile::Occupant::newAlly;
    if (auto told = _details.find(record.nPos); told != _details.end())
      found.detail = countedOn(told->second.detail, serverNow() - told->second.time);
    return true;
  };
  if (monsters.contains(tile.position())) return {.resType = Kind::monster, .nPos = tile.position()};
  // What covers four tiles is known by the one with the largest x and y.
  for (TilePos anchor : {tile, TilePos{tile.x + 1, tile.y}, {tile.x, tile.y + 1}, {tile.x + 1, tile.y + 1}}) {
    // From (10, 10) an object anchored at (11, 11) is found by the last try; tries beyond the
    // map's edge are skipped.
    if (!anchor.isOnMap()) continue;
    int position = anchor.position();
    // A leaving base counts too, so its tile is not free before it has gone.
    if (base(position)) return {.resType = Kind::base, .nPos = position};
    if (auto it = points.find(position); it != points.end() && point(it->second, anchor != tile)) return found;
  }
  return found;
}
