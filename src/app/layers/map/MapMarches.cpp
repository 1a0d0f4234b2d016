/*
 * Keeps a March beside each flying line of the region, runs its clock from frame to frame and lets
 * its fight begin, sound and end. When the region's version has changed, update first takes over
 * the lines, then moves the marches; fights settled without word and fleets that are home are
 * dealt with after that loop, since it walks the map that they change. Sparks, menu and camera
 * follow. see comes last: it reads the view that lead may have moved and keeps pointers to
 * marches, which the drawing uses until the next update.
 */
#include "src/app/layers/map/MapMarches.h"

#include <cmath>

#include "engine/scene/Armature.h"
#include "src/app/config/mapConfig.h"
#include "src/app/config/uiMap.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/layers/map/MapMenu.h"
#include "src/app/layers/map/Painted.h"
#include "src/app/layers/map/ResMapLayer.h"
#include "src/app/modules/map/mapMath.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/PoolManager.h"
#include "src/app/util/ShipMotion.h"
#include "src/framework/audio.h"

using namespace mapConfig;

MapMarches::MapMarches(ResMapLayer& map)
    : _map(map),
      _glow(pictures::find("fx_glow.png")),
      _streak(pictures::find("fx_streak.png")),
      _dot(pictures::find("fx_dot.png")),
      _ring(pictures::find("fx_ring.png")),
      _beam(pictures::find("fx_beam.png")) {
  constexpr const char* names[] = {
      "", "", "gathership", "lead", "gunship", "tropedoship", "missileship", "lasership", "scoutship"};
  for (int heading = 0; heading < 8; heading++) {
    // Files count headings from 1 and the arrays from 0: heading 0 takes the picture that ends in
    // _1. drawFleets subtracts the same 1.
    auto picture = [&](const std::string& name) {
      return pictures::find("mapship_" + name + "_" + std::to_string(heading + 1) + ".png");
    };
    for (int line = greedLine; line <= dectLine; line++) _figures[line][heading] = picture(names[line]);
    _aliens[heading] = picture("alienship");
  }
  for (int i = 0; i < 7; i++) _blasts[i] = pictures::find("fx_blast" + std::to_string(i + 1) + ".png");
  constexpr const char* courses[] = {"", "_ally", "_enemy", "_others"};  // by Whose
  for (int i = 0; i < 4; i++) _courses[i] = pictures::find("map/png/flight_course" + std::string(courses[i]) + ".png");
  map.view.map.make<Painted>(mapLayer::courses, [this](Canvas& canvas) { drawCourses(canvas); });
  map.view.map.make<Painted>(mapLayer::fleets, [this](Canvas& canvas) { drawFleets(canvas); });

  auto on = [this](auto event, auto f) { eventMgr->addEventListener(event, this, f); };
  on(onSCLoadRMapResp, [this](const SCLoadRMapResp& r) {
    // nCurTime holds for the moment of this answer, so lines that haven't changed get a new stamp
    // too; passed() counts on from it.
    for (auto& line : r.stInfo.vLine) _told[line.nID] = serverNow();
  });
  on(onSCPushBatRelt, [this](const SCPushBatRelt& r) { fought(r.stInfo); });
  on(onSCLineDetailResp, [this](const SCLineDetailResp& r) {
    if (_map.region.lines.contains(r.nLnID)) _asked = r.nLnID;
  });
}

// What there is

MapMarches::March::March(const RMap_Line& line) : line(line), way(line), ships(shipsOf(line.nTpFlag)) {
  // A fleet on its way out, or one back without a result, has the ships it set out with. After a
  // fight the first result tells who is left, and if nobody is, the march is lost: no course is
  // drawn for it and no tap finds it.
  if (way.out || line.vResult.empty()) return;
  ships = shipsOf(line.vResult[0].nTpFlag);
  lost = ships.empty();
}

double MapMarches::passed(const RMap_Line& line) const {
  // Told with nCurTime 20 at server time 1000, a line stands at 27 when it is 1007. The max keeps
  // a clock that was set back from taking time away; a line without a stamp stays at nCurTime.
  auto told = _told.find(line.nID);
  return line.nCurTime + (told == _told.end() ? 0 : std::max(0., serverNow() - told->second));
}

/// In an alliance a march is its alliance's, else the base's that it has left.
Whose MapMarches::whose(const RMap_Line& line) const {
  auto& me = player();
  if (!isOwnZone()) return Whose::nobody;
  MarchWay way(line);
  // Without an alliance the base's position decides: a fleet on its way out left it as nPos1, one
  // on its way home heads for it as nPos2.
  bool mine = me.nGangID ? line.nSrcGang == me.nGangID : (way.out ? line.nPos1 : line.nPos2) == me.nBasePos;
  if (mine) return line.sName == me.strName ? Whose::own : Whose::ally;
  bool atMe = me.nGangID ? line.nDestGang == me.nGangID : way.target == me.nBasePos;
  return atMe ? Whose::enemy : Whose::nobody;
}

/// The same line is told again and again; it only counts when it has turned or hurries.
static bool isSameFlight(const RMap_Line& a, const RMap_Line& b) {
  // nCurTime differs from telling to telling and isn't compared: it would turn a mere repetition
  // into a new flight, and followRegion would replace the March and lose its fight.
  return a.nPos1 == b.nPos1 && a.nPos2 == b.nPos2 && a.nAllTime == b.nAllTime && a.nTpFlag == b.nTpFlag;
}

void MapMarches::followRegion() {
  auto& lines = _map.region.lines;
  std::erase_if(_marches, [&](auto& march) { return !lines.contains(march.first); });
  std::erase_if(_told, [&](auto& told) { return !lines.contains(told.first); });
  for (auto& [id, line] : lines) {
    auto found = _marches.find(id);
    if (found == _marches.end() || !isSameFlight(found->second.line, line)) {
      found = _marches.insert_or_assign(id, March(line)).first;
      found->second.passed = passed(line);
    } else {
      found->second.line = line;
    }
    found->second.whose = whose(line);
  }
  _version = _map.region.version;
}

/// The server has settled a fight. The line now is that of the way home, and begins with the show.
void MapMarches::fought(const BtResutInfo& result) {
  auto line = _map.region.lines.find(result.nLnID);
  // A second word finds the line already turned and is dropped. That also covers a result that
  // comes after update has turned the fleet by itself.
  if (line == _map.region.lines.end() || !MarchWay(line->second).out) return;
  line->second = turnedBack(line->second, result);
  _told[result.nLnID] = serverNow();
  auto shown = _marches.find(result.nLnID);
  if (shown == _marches.end()) return;
  March back(line->second);
  back.whose = shown->second.whose;
  // With a flight of 60 seconds and 62.5 passed, the way home starts at 2.5, and its stamp is put
  // back by as much, so that passed() counts from the same beginning. A result before the arrival
  // starts it at 0.
  back.passed = std::max(0., shown->second.fightTime());  // it may have begun already
  _told[result.nLnID] -= back.passed;
  back.fight = std::move(shown->second.fight);
  if (back.fight) {
    turnRows(back.ships);
    back.fight->end(utils::jiexiMoveLineTroop(result.nTpFlag), result.nWin == 1, back.passed);
  }
  shown->second = std::move(back);
}

void MapMarches::update(float dt) {
  constexpr double drift = 1.5;  // seconds; the server's clock comes in whole ones
  _time += dt;
  _flow = std::fmod(_flow + lineSpeed, 1.f);
  if (_version != _map.region.version) followRegion();
  std::vector<int> home, unsettled;
  for (auto& [id, march] : _marches) {
    // At 1 second apart the march keeps its own smooth clock; at 30 it jumps. Sounds and
    // explosions in the time jumped over are left out, since move starts from the new value.
    double told = passed(march.line);
    if (std::abs(told - march.passed) > drift) march.passed = told;  // the screen has slept
    move(march, dt);
    double flown = march.way.flown(march.passed);
    bool leaderless = march.fight && march.fight->leadFalls() && flown >= 0;
    if (!march.way.out && (leaderless || flown >= march.way.seconds)) home.push_back(id);
    if (march.way.out && march.way.fights && march.fightTime() >= MarchWay::fight) unsettled.push_back(id);
  }
  for (int id : unsettled) {  // no word of the outcome: they come back as they are
    auto& line = _marches.at(id).line;
    fought({.nLnID = id, .nTpFlag = line.nTpFlag, .nRetTime = line.nAllTime + int(MarchWay::fight)});
  }
  for (int id : home) {
    if (_map.menu->nLineID == id) _map.menu->closeMenu();
    _map.region.lines.erase(id);
    _marches.erase(id);
  }
  sparkle();
  if (_asked >= 0) open(std::exchange(_asked, -1));
  lead();
  see();
}

void MapMarches::move(March& march, float dt) {
  double before = march.passed;
  march.passed += dt;
  march.at = march.way.at(march.passed);
  if (march.way.fights) fight(march, before);
}

// Fights

std::set<int> MapMarches::battlefields() const {
  std::set<int> all;
  for (auto& [id, march] : _marches)
    if (march.isFighting()) all.insert(march.way.target);
  return all;
}

void MapMarches::fight(March& march, double before) {
  // Both ends of this frame on the fight's clock: for a flight of 60 seconds, a step from 59.9 to
  // 60.1 gives -0.1 and 0.1. What lies between them happens now, once.
  double now = march.fightTime(), began = march.way.out ? before - march.way.seconds : before;
  if (!march.fight && march.isFighting()) begin(march);
  if (!march.fight) return;
  // Asked in each frame, because another fleet may destroy the target while this one still fights.
  if (!shootsBack(march.way.target)) march.fight->holdFire(now);
  playHits(march, began, now);
  if (began < MarchFight::shooting && now >= MarchFight::shooting && march.fight->won()) explode(march);
  if (now > MarchFight::homewardUntil) march.fight.reset();
}

void MapMarches::begin(March& march) {
  double now = march.fightTime();
  // An age below 1 may be mere rounding and is passed on as 0: 0.6 becomes 0, while 3.2 stays as
  // it is.
  march.fight = std::make_unique<MarchFight>(march.target(), march.way.halt(), shipsOf(march.line.nTpFlag),
                                             now < 1 ? 0 : float(now));  // the server counts whole seconds
  if (!march.way.out) turnRows(march.ships);
  for (auto& result : march.line.vResult)
    march.fight->end(utils::jiexiMoveLineTroop(result.nTpFlag), result.nWin == 1, now);
  if (_map.menu->nLineID == march.line.nID) _map.menu->closeMenu();
  constexpr double hintTime = 1.5;
  auto isHinted = [&](auto& other) {
    auto& fight = other.second;
    // A fleet that arrives 1 second after another at the same target gives no new hint and no
    // alarm; one that comes 2 seconds later gives a hint again. The march itself must be left out,
    // since its fight exists by now.
    return &fight != &march && fight.fight && fight.way.target == march.way.target && fight.fightTime() < hintTime;
  };
  if (!shootsBack(march.way.target) || std::ranges::any_of(_marches, isHinted)) return;
  auto& hint = poolManager->figure(_map.objects->effects(), "map_ship", "mapship_enemy_engagehint");
  hint.pos = march.target();
  hint.removeAtEnd();
  if (march.whose == Whose::own) audio::playSound("sound/map_alarm.mp3");
}

bool MapMarches::shootsBack(int target) const {
  return _map.region.monsters.contains(target) || _map.region.base(target);
}

/// What the target does to the lead ship. The fleet's own fire is one sound, when its first small ships are there.
void MapMarches::playHits(const March& march, double from, double to) {
  // The start is left out and the end counts, so a moment that falls on the border of two frames
  // is heard once.
  auto now = [=](float time) { return from < time && time <= to; };
  float there = MarchFight::never;
  for (auto& ship : march.fight->ships())
    if (ship.line == gunLine || ship.line == tropedoLine) there = std::min(there, ship.there);
  if (now(there)) audio::playSound("sound/map_battle.mp3");
  bool shielded = false;
  for (auto& shot : march.fight->shots()) {
    if (shot.line) continue;
    if (!std::exchange(shielded, true) && now(shot.fired)) audio::playSound("sound/self_gun/attack_cast.wav");
    if (now(shot.hits)) audio::playSound("sound/self_gun/attack_hit.wav");
  }
  for (auto& ship : march.fight->ships())
    if (ship.line == mapConfig::heroLine && now(ship.falls)) audio::playSound("sound/self_gun/dead.wav");
}

void MapMarches::explode(March& march) {
  audio::playSound("sound/self_gun/dead.wav");
  if (!guideManager->GuideOver()) _map.shake();
  if (_map.region.monsters.erase(march.way.target)) _map.region.version++;  // the server's word comes a little later
}

/// As long as anybody shoots at something that shoots back.
void MapMarches::sparkle() {
  std::map<int, Vec2> targets;
  for (auto& [id, march] : _marches) {
    double time = march.fight ? march.fightTime() : 0;
    int target = march.way.target;
    if (shootsBack(target) && time > MarchFight::firstDefence && time < MarchFight::shooting)
      targets[target] = march.target();
  }
  std::erase_if(_sparks, [&](auto& sparks) {
    bool over = !targets.contains(sparks.first);
    if (over) sparks.second->remove();
    return over;
  });
  for (auto& [position, at] : targets)
    if (auto& sparks = _sparks[position]; !sparks)
      sparks = poolManager->sparks(_map.objects->effects(), "map/png/map_battle_eff.plist", at).hold();
}

// The menu and the camera go with a fleet

bool MapMarches::tap(Vec2 onMap) {
  _asked = -1;
  // An area 80 wide is hit within 40 to either side, and within 20 where something stands on the
  // tile.
  Vec2 reach = uiConfig::shipClickArea * .5f;
  bool free = _map.region.isFree(mapMath::tileAt(onMap));
  if (!free) reach = reach * .5f;  // what stands there is meant, but for a tap right on the fleet
  int nearest = -1;
  float least = 1e9f;
  for (auto& [id, march] : _marches) {
    Vec2 off = march.at - onMap;
    bool hit = std::abs(off.x) <= reach.x && std::abs(off.y) <= reach.y && !march.lost && !march.isFighting();
    if (hit && off.length() < least) nearest = id, least = off.length();
  }
  if (nearest < 0) return false;
  audio::playSound(audio::clickSound);  // the menu waits for an answer
  networkManager->send2Socket(CSLineDetailReq{.nLnID = nearest, .nTpID = -1});
  return true;
}

void MapMarches::open(int line) {
  auto found = _marches.find(line);
  if (found == _marches.end()) return;
  auto& march = found->second;
  if (!march.isFighting()) _map.menu->popMenu(march.line, march.way.at(march.passed));
}

void MapMarches::lead() {
  auto found = _marches.find(_map.menu->nLineID);
  if (found == _marches.end()) {
    // The id outlives its march when the region has dropped the line; -1 means that no fleet's
    // menu is open.
    if (_map.menu->nLineID >= 0) _map.menu->closeMenu();
    return;
  }
  auto& march = found->second;
  if (march.way.out && march.passed >= march.way.seconds) return _map.menu->closeMenu();
  _map.menu->follow(march.line, march.at);
  _map.view.show(_map.view.framed(march.at));
}
