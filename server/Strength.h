#pragma once
#include "common/Strength.h"

namespace server {

using fleets::count;
bool isTrap(int ship);

struct Side {
  Ships ships;
  fleets::Bonuses bonus{};
  double works = 0;  // strength of a wall and its turrets
};
Side aliens(int row);                               // of map_monster_map_monster
double works(int64_t durability, int64_t turrets);  // turrets: the sum of their squares

double strength(const Side&, const Side& against);

/// The weaker side turns away when a tenth of its ships has fallen; a tie goes to the attacker.
struct Outcome {
  bool won = false;                   // by the attacker
  double attacker = 0, defender = 0;  // the part of each stack that falls
};
Outcome fight(double attacker, double defender);
/// What falls of a side; each stack loses the same part, rounded down, but at least one ship of those who are beaten.
Ships fallen(const Ships&, double part, bool beaten = false);
/// Of how many enemies each stack had the better, and the base itself: these stand at 0.
Ships kills(const Side&, int64_t enemies);

}  // namespace server
