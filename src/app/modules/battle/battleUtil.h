#pragma once
#include "src/app/modules/battle/BattleField.h"

class Armature;

/// What flies between the fleets, flashes and is heard.
namespace battleUtil {

struct Shot {
  Vec2 from, to;
  float seconds;          // of the flight
  battle::Side attacker;  // whose shot it is
  bool misses = false;    // it flies on
  bool right = true;      // the side that its path bends to
};
/// As the skill says: a bullet, a missile, a torpedo, or a beam that stands as long as it hits.
void fire(BattleField&, const battle::Skill&, Shot);

/// A figure and its movement as the skills name them, "common_effect^gun_bullet". Null where they have none.
Armature* getArmByEffArray(Node& on, const std::string& cell, Vec2 at, int z = 0);
/// The same for one that goes when it has ended.
void playAnimAndDir(Node& on, const std::string& cell, Vec2 at, int z = 0);
void playSFX(const std::string& file);  // tables write -1 for none

}  // namespace battleUtil
