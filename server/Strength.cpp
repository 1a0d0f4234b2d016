#include "server/Strength.h"

#include "common/Parameters.h"
#include "gen/tables/map_monster_map_monster.h"
#include "gen/tables/ship_ship.h"

namespace server {

static constexpr int sparrowhawk = 90000001;  // as strong as an alien
static constexpr double givesUp = .1;

/// Attack and hit points both grow with a ship's power: squared it stands for the two.
static double worth(const tables::ship_shipRow& ship) { return ship.Pow / 1000. * ship.Pow / 1000; }

int64_t count(const Ships& ships) {
  int64_t all = 0;
  for (auto& [id, number] : ships) all += number;
  return all;
}

bool isTrap(int ship) {
  auto* row = tables::ship_ship.find(ship);
  return row && row->Job > 4;
}

Side aliens(int row) {
  auto* found = tables::map_monster_map_monster.find(row);
  return {.ships = {{sparrowhawk, found ? found->map_monsterNum : 0}}};
}

double works(int64_t durability, int64_t turrets) { return double(durability * durability + turrets) / 4000; }

double strength(const Side& side, const Side& against) {
  std::array<double, 5> enemies{};  // by job
  double all = 0;
  for (auto& [id, number] : against.ships)
    if (auto* ship = tables::ship_ship.find(id); ship && ship->Job < 5)
      enemies[ship->Job] += number * worth(*ship), all += number * worth(*ship);

  double sum = side.works;
  for (auto& [id, number] : side.ships) {
    auto* ship = tables::ship_ship.find(id);
    if (!ship || ship->Job > 8) continue;
    double match = all > 0 ? 0 : 1;
    auto& against = utils::getParaList(para::JobMatch + ship->Job - 1);
    for (size_t job = 1; all > 0 && job <= against.size() && job < enemies.size(); job++)
      match += against[job - 1] / 1000. * enemies[job] / all;
    sum += number * worth(*ship) * (1 + double(side.bonus[ship->Job]) / 1000) * match;
  }
  return sum;
}

Outcome fight(double attacker, double defender) {
  double less = std::min(attacker, defender), more = std::max(attacker, defender);
  double light = more > 0 ? givesUp * (less / more) * (less / more) : 0;
  return attacker >= defender ? Outcome{true, light, givesUp} : Outcome{false, givesUp, light};
}

Ships fallen(const Ships& ships, double part) {
  Ships gone;
  for (auto& [id, number] : ships)
    if (int lost = int(number * part + 1e-9)) gone[id] = lost;
  return gone;
}

Ships kills(const Side& side, int64_t enemies) {
  double all = side.works;
  for (auto& [id, number] : side.ships)
    if (auto* ship = tables::ship_ship.find(id)) all += number * worth(*ship);
  Ships shares;
  if (side.works > 0) shares[0] = 0;
  int64_t left = enemies;
  for (auto& [id, number] : side.ships)
    if (auto* ship = tables::ship_ship.find(id); ship && all > 0) {
      shares[id] = int(double(enemies) * number * worth(*ship) / all);
      left -= shares[id];
    }
  if (!shares.empty()) shares.begin()->second += int(left);  // the base's, and what rounding left
  return shares;
}

}  // namespace server
