/*
 * Works out how shots lie and fly: the rotation from one point to another, a beam stretched
 * between two, and randomly bent curves. The curves are offsets from the start of the flight, not
 * places.
 */
#include "src/app/modules/battle/battleMath.h"

#include <numbers>

#include "engine/core/Clock.h"

namespace battleMath {

static float positive(float degrees) { return degrees < 0 ? degrees + 360 : degrees; }
static float heading(Vec2 way) { return std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>; }

float getJiaodu(Vec2 from, Vec2 to, bool mirrored) {
  auto way = to - from;
  if (way == Vec2{}) return 90;
  if (mirrored && way.x != 0 && way.y != 0) way.x = -way.x;
  // Rotation runs against the angle of atan2: a way along positive y is 90 there and 270 here.
  return positive(-heading(way));
}

void setNode2RotateLine(Node& node, Vec2 from, Vec2 to) {
  node.rotation = getJiaodu(from, to);
  // The node's size has to be set before: 200 by 0 across 400 points gives a scale of 2.
  node.scale.x = (to - from).length() / Vec2{node.size.x, node.size.y / 2}.length();
  node.pos = mix(from, to, .5f);
}

static float draw(int from, int to) { return float(gameRandom().whole(from, to)); }

utils::Curve computeBeizerMissle(Vec2 from, Vec2 to, bool right) {
  auto end = to - from;
  if (right) return {{draw(100, 200), draw(25, 100)}, {end.x + 50, -draw(25, 100)}, end};
  return {{draw(-200, -100), -draw(25, 100)}, {end.x - 50, -draw(25, 100)}, end};
}

utils::Curve computeBeizer(Vec2 from, Vec2 to, bool right, bool enemy) {
  Vec2 side{right ? 1.f : -1.f, enemy ? -1.f : 1.f};
  return {Vec2{50, draw(25, 50)} * side, Vec2{100, draw(50, 100)} * side, to - from};
}

}  // namespace battleMath
