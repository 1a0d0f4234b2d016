/*
 * Turns a line of the star map into a march whose place can be asked for at a given second. The
 * constructor unpacks the line's decimal flags and its legs; at() passes the time through flown()
 * and done() and mixes two end points by the resulting share. halt() gives the same spot for a
 * fleet's way out and for its way back, so the two join there. Fleets::getTroopPostion() uses none
 * of this and assumes even speed between tiles.
 */
#include "src/app/modules/map/MarchWay.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "src/app/config/mapConfig.h"
#include "src/app/data/BattleDataMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/Player.h"
#include "src/app/modules/map/mapMath.h"
#include "src/app/util/ShipMotion.h"

namespace {
constexpr float distanceOfFight = 220;  // from the target
constexpr double fadeTime = 1;          // seconds

// One decimal digit of a packed number; `place` is a power of ten. digit(1203, 100) is 1203 / 100
// = 12, then 12 % 10 = 2. A negative flag reads as 0.
int digit(int flag, int place) { return std::max(flag, 0) / place % 10; }

Vec2 middleOf(int position, int kind) {
  auto tile = TilePos(position);
  bool four = kind == RMAP_ITEM_TYPE_Ship || kind == LINE_ITEM_TYPE_Yiji;
  return four ? mapMath::middleOfFour(tile) : mapMath::centreOf(tile);
}
}  // namespace

// nPointType packs two kinds, the first times 10000: 30007 gives 3 for nPos1 and 7 for nPos2.
// `target` reads `out`, which therefore has to stay declared before it.
MarchWay::MarchWay(const RMap_Line& line)
    : out(digit(line.nTpFlag, LINE_TROOPFLAG_WAYOUT)),
      from(middleOf(line.nPos1, line.nPointType / 10000)),
      to(middleOf(line.nPos2, line.nPointType % 10000)),
      seconds(line.nAllTime),
      target(out ? line.nPos2 : line.nPos1) {
  auto ships = utils::jiexiMoveLineTroop(line.nTpFlag);
  if (ships[mapConfig::greedLine] == 1) kind = Kind::gatherer;
  if (ships[mapConfig::dectLine] == 1) kind = Kind::scout;
  aliens = ships[mapConfig::modelLine] > 0;
  fights = kind == Kind::fleet && digit(line.nTpFlag, LINE_TROOPFLAG_FIGHT);
  float length = (to - from).length();
  direction = length > 0 ? (to - from) * (1 / length) : Vec2{1, 0};
  for (auto& leg : line.moveLineInfo.vTroopMoveInfo)
    _legs.push_back({double(leg.nNeedTime), double(leg.nProportion) / DISTANCE_RATIO_MULTIPLIER});
  // The time of the way back includes the fight. It comes off the total and off the first leg
  // alike, because flown() counts only from the fight's end.
  if (!out && fights) {
    seconds = std::max(0., seconds - fight);
    if (!_legs.empty()) _legs[0].seconds = std::max(0., _legs[0].seconds - fight);
  }
}

// Adds the shares of finished legs and a part of the current one. Legs of 10 s for .25 and 30 s
// for .75 give, after 25 s without fading, .25 + 15 / 30 * .75 = .625. Negative time counts as 0.
double MarchWay::done(double passed, double fading) const {
  auto part = [](double time, double all) { return all > 0 ? std::max(0., time) / all : 1; };
  if (_legs.empty()) return part(passed, seconds - fading);
  double share = 0, before = 0;
  for (auto& leg : _legs) {
    bool isLast = &leg == &_legs.back();
    if (passed <= before + leg.seconds || isLast)
      return share + part(passed - before, leg.seconds - (isLast ? fading : 0)) * leg.share;
    share += leg.share;
    before += leg.seconds;
  }
  return share;
}

Vec2 MarchWay::halt() const {
  Vec2 place = out ? to : from;
  // On a short way the fleet stops nearer: with a length of 300 at 180, with 500 at the full 220.
  float apart = std::min(distanceOfFight, (to - from).length() * .6f);
  return place + direction * (out ? -apart : apart);
}

Vec2 MarchWay::at(double passed) const {
  bool isFleetOut = out && kind == Kind::fleet;  // it stays there, in full sight
  double time = std::min(flown(passed), seconds);
  float share = float(done(time, isFleetOut ? 0 : fadeTime));
  if (!fights && !isFleetOut) return mix(from, to, share);
  return out ? mix(from, halt(), share) : mix(halt(), to, share);
}

std::vector<MarchShip> shipsOf(int troopFlag) {
  constexpr float leadDepth = 65, depth = 40, apart = 30;
  auto counts = utils::jiexiMoveLineTroop(troopFlag);
  std::vector<MarchShip> ships;
  float behind = 0;
  int row = 0;
  for (int line = mapConfig::heroLine; line <= mapConfig::laserLine; line++) {
    int count = counts[size_t(line)];
    if (count == 0) continue;
    // Two ships stand at -15 and 15, three at -30, 0 and 30; four begin at 0 and reach 90.
    float left = count > 3 ? 0 : apart * float(count - 1) / 2;  // longer rows begin in the middle
    for (int i = 0; i < count; i++) ships.push_back({line, row, i, count, {float(i) * apart - left, -behind}});
    behind += line == mapConfig::heroLine ? leadDepth : depth;
    row++;
  }
  return ships;
}

void turnRows(std::vector<MarchShip>& ships) {
  auto second = std::ranges::find(ships, 1, &MarchShip::row);
  if (second == ships.end()) return;
  // Mirrors the rows behind the first: for -65, -105 and -145 the sum is -210, so -65 becomes -145
  // and -145 becomes -65. It must be taken before the loop overwrites both.
  float both = second->offset.y + ships.back().offset.y;
  for (; second != ships.end(); ++second) second->offset.y = both - second->offset.y;
}

int facing(Vec2 way) {
  float turned = std::atan2(-way.x, -way.y) * 4 / std::numbers::pi_v<float>;  // eighths of a circle from below
  // Left is 2 eighths and gives 3. Right is -2; the added 8 keeps the remainder from being
  // negative and gives 7.
  return (int(std::lround(turned)) + 8) % 8 + 1;
}

RMap_Line turnedBack(const RMap_Line& line, const BtResutInfo& result) {
  auto back = line;
  back.nPos1 = line.nPos2, back.nPos2 = line.nPos1;
  // The kinds change places together with the positions: 30007 becomes 70003.
  back.nPointType = line.nPointType % 10000 * 10000 + line.nPointType / 10000;
  back.nAllTime = result.nRetTime, back.nCurTime = 0;
  if (digit(line.nTpFlag, LINE_TROOPFLAG_WAYOUT)) back.nTpFlag -= LINE_TROOPFLAG_WAYOUT;
  back.vResult = {result};
  back.moveLineInfo = result.stMoveInfo;
  return back;
}

MarchLine lineOf(const OwnTroop& troop) {
  return {.troop = troop.nID, .line = troop.nLineID, .outbound = troop.nState == TROOP_STATE_MOVE};
}

static Fleets::Place between(int from, int to, double share) {
  Vec2 a = mapMath::centreOf(TilePos(from)), b = mapMath::centreOf(TilePos(to));
  Vec2 point = a + (b - a) * float(std::clamp(share, 0., 1.));
  return {point, mapMath::tileAt(point)};
}

Fleets::Place Fleets::getTroopPostion(const OwnTroop& troop) const {
  int home = player().nBasePos, target = troop.nTargetPos;
  double share = troop.nAllTime > 0 ? troop.done / troop.nAllTime : 1;
  switch (troop.nState) {
    case TROOP_STATE_BACK: return between(target, home, share);
    case TROOP_STATE_MOVE: {
      auto* rally = battleDataMgr->rallyWith(troop.nID);  // it begins at its leader's base
      return between(rally ? rally->stAttk.nPos : home, target, share);
    }
  }
  return between(target, target, 0);  // it stays there
}
