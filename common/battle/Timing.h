#pragma once
#include "common/battle/Battle.h"
#include "engine/core/Geometry.h"

/// How long a battle lasts on the screen. The scene goes by it, and so does whoever weighs the levels.
namespace battle {

/// Where a stack stands, from the middle of the screen. The enemy's fleet is the player's, turned by half a turn.
constexpr Vec2 home(Side side, int slot) {
  constexpr Vec2 places[slots] = {{-200, -240}, {0, -190}, {200, -240}, {-180, -405}, {0, -355}, {180, -405}};
  auto place = places[slot - 1];
  return side == Side::own ? place : Vec2{-place.x, -place.y};
}

inline constexpr float attackSeconds = .7f, shotAt = .22f;  // an attack movement, and when its shot leaves
inline constexpr float arrival = 3, end = 2;                // until all ships stand; from the last turn to the result

/// From the beginning of the turn: when a shot is fired, and when it hits.
float leavesAt(const Turn&, size_t hit);
float landsAt(const Turn&, size_t hit);
/// Until the next turn begins: all shots have landed, and what they did can be seen.
float seconds(const Turn&);

}  // namespace battle
