/*
 * Reckons how strong two sides are, who wins and what falls. A Side goes through strength once for
 * each direction, and fight turns the two numbers into the parts that fallen takes from every
 * stack. Nothing is kept between calls.
 */
#include "server/Strength.h"

#include "gen/tables/ship_ship.h"

namespace server {

static constexpr double givesUp = .1;

// An unknown id is no trap.
bool isTrap(int ship) {
  auto* row = tables::ship_ship.find(ship);
  return row && row->Job > 4;
}

Side aliens(int row) { return {.ships = fleets::aliens(row)}; }

double works(int64_t durability, int64_t turrets) { return double(durability * durability + turrets) / 4000; }

double strength(const Side& side, const Side& against) {
  return side.works + fleets::strength(side.ships, side.bonus, against.ships);
}

Outcome fight(double attacker, double defender) {
  // The winner's loss shrinks with the square of the ratio: 100 against 50 costs him .1 * .5 * .5
  // = .025, the loser .1. Equal sides both lose .1.
  double less = std::min(attacker, defender), more = std::max(attacker, defender);
  double light = more > 0 ? givesUp * (less / more) * (less / more) : 0;
  return attacker >= defender ? Outcome{true, light, givesUp} : Outcome{false, givesUp, light};
}

Ships fallen(const Ships& ships, double part, bool beaten) {
  Ships gone;
  // The tiny addend keeps a product like 28.999999999999996 from being cut to 28. Stacks that lose
  // nothing get no entry.
  for (auto& [id, number] : ships)
    if (int lost = std::max(int(number * part + 1e-9), int(beaten && number > 0))) gone[id] = lost;
  return gone;
}

Ships kills(const Side& side, int64_t enemies) {
  auto worth = [](const Ships& ships) { return fleets::strength(ships, {}, {}); };
  double all = side.works + worth(side.ships);
  Ships shares;
  if (side.works > 0) shares[0] = 0;
  int64_t left = enemies;
  for (auto& stack : side.ships)
    if (all > 0) left -= shares[stack.first] = int(double(enemies) * worth({stack}) / all);
  // Three equal stacks and 10 enemies: 3 each, and the first gets the one left over.
  if (!shares.empty()) shares.begin()->second += int(left);  // the base's, and what rounding left
  return shares;
}

}  // namespace server
