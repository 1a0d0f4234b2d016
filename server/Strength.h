#pragma once
#include <array>
#include <cstdint>
#include <map>

namespace server {

/// How many of each row of ship_ship. Traps stand there too.
using Ships = std::map<int, int>;
int64_t count(const Ships&);
bool isTrap(int ship);

/// One number decides a fight on the star map: strength, counted in aliens of its lowest kind.
struct Side {
  Ships ships;
  std::array<int64_t, 9> bonus{};  // thousandths, by the ships' job; 5 to 8 are traps
  double works = 0;                // strength of a wall and its turrets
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
/// What falls of a side; each stack loses the same part, rounded down.
Ships fallen(const Ships&, double part);
/// Of how many enemies each stack had the better, and the base itself: these stand at 0.
Ships kills(const Side&, int64_t enemies);

}  // namespace server
