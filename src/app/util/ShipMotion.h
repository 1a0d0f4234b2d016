#pragma once
#include <array>

#include "engine/core/Geometry.h"
// How ships, shots and what was collected fly.
namespace utils {

/// A flight relative to where it begins: bezierBy(seconds, c.c1, c.c2, c.end). `flip` bends it to the other side.
struct Curve {
  Vec2 c1, c2, end;
};
Curve computeRes(Vec2 from, Vec2 to, bool flip);  // what was collected rises to its counter
Curve computeBeizerMissle(Vec2 from, Vec2 to, bool flip);
std::array<Curve, 4> computeBeizer(Vec2 from, Vec2 to,
                                   bool flip);  // through the target, as far beyond it, and back again

/// How many ships a marching fleet shows in each row, by mapConfig::Line.
std::array<int, 9> jiexiMoveLineTroop(int troopFlag);

}  // namespace utils
