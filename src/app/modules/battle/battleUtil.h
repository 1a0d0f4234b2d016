#pragma once
#include "src/app/modules/battle/BattleField.h"

/// What flies between the fleets.
namespace battleUtil {

struct Shot {
  Vec2 from, to;
  float seconds;          // of the flight
  battle::Side attacker;  // whose shot it is
  bool misses = false;    // it flies on
  bool right = true;      // the side that its path bends to
};
/// As the skill says: a bullet, a missile, a torpedo, or a beam that stands as long as it hits.
void fire(BattleField&, const battle::Skill&, const Shot&);

}  // namespace battleUtil
