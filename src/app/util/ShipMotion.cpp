/*
 * Builds flight curves relative to their start and unpacks how many ships a fleet shows per row.
 * computeRes and computeBeizerMissle draw their control points at random, so two equal calls
 * differ; computeBeizer is fixed.
 */
#include "src/app/util/ShipMotion.h"

#include "engine/core/Clock.h"
#include "src/app/config/mapConfig.h"

namespace utils {
namespace {
float draw(uiConfig::Range range) { return float(gameRandom().whole(range.from, range.to)); }

Curve curve(const uiConfig::FlightCurve& by, Vec2 end, bool flip) {
  // Only x is mirrored, and only for the control points: the flight ends at the same place either
  // way.
  Vec2 side{flip ? -1.f : 1.f, 1};
  return {Vec2{draw(by.x1), draw(by.y1)} * side, Vec2{draw(by.x2), draw(by.y2)} * side, end};
}

}  // namespace

Curve computeRes(Vec2 from, Vec2 to, bool flip) { return curve(uiConfig::MapResBerizer, to - from, flip); }

Curve computeBeizerMissle(Vec2 from, Vec2 to, bool flip) {
  // The end is scattered as well, so shots at one target don't all land on the same point.
  Vec2 miss{draw(mapConfig::bullet_attack_range), draw(mapConfig::bullet_attack_range)};
  return curve(mapConfig::MapBattleMissleBerizer, to - from + miss, flip);
}

std::array<Curve, 4> computeBeizer(Vec2 from, Vec2 to, bool flip) {
  // `y` also sets the direction: -1 flies along `way`, 1 against it. For a way of (100, 0) the
  // four legs, one after another, reach x = 100, 200, 100 and 0.
  auto leg = [way = to - from, side = flip ? -1.f : 1.f](float x, float y) {
    Vec2 bend{side * x, y};
    return Curve{mapConfig::battleBerizer1 * bend, mapConfig::battleBerizer2 * bend, way * -y};
  };
  return {leg(1, -1), leg(-1, -1), leg(1, 1), leg(-1, 1)};
}

std::array<int, 9> jiexiMoveLineTroop(int troopFlag) {
  std::array<int, 9> ships{};
  for (int line = mapConfig::modelLine; line <= mapConfig::dectLine; line++, troopFlag /= 10)
    ships[size_t(line)] = troopFlag % 10;
  return ships;
}

}  // namespace utils
