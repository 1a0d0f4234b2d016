/*
 * Measures fleets and picks the ships to send. best fills the room with the highest types and
 * drops the weakest kinds until few enough are left. bonuses gathers effects into one figure for
 * each job, and strength multiplies these with the worth of the ships and how well their jobs
 * match the enemy's. Ships without a row in ship_ship add nothing to power or strength, but count
 * includes them.
 */
#include "common/Strength.h"

#include <algorithm>
#include <vector>

#include "common/Effects.h"
#include "common/Parameters.h"
#include "gen/tables/map_monster_map_monster.h"
#include "gen/tables/ship_ship.h"

namespace fleets {

static constexpr int sparrowhawk = 90000001;  // as strong as an alien

int64_t count(const Ships& ships) {
  int64_t all = 0;
  for (auto& [id, number] : ships) all += number;
  return all;
}

int64_t power(const Ships& ships) {
  int64_t power = 0;
  for (auto& [id, number] : ships)
    if (auto* ship = tables::ship_ship.find(id)) power += int64_t(ship->Pow) * number;
  // Divided once at the end, so that small ships are not rounded away: three with a Pow of 500
  // make 1, where each alone would make 0.
  return power / 1000;
}

using Types = std::vector<const tables::ship_shipRow*>;

static Types bestFirst(const Ships& home) {
  Types types;
  for (auto& [id, number] : home)
    if (auto* ship = tables::ship_ship.find(id); ship && number > 0) types.push_back(ship);
  // The higher tier goes first, and within a tier the higher id.
  std::ranges::sort(types, std::greater(), [](auto* ship) { return std::pair(ship->ship_tier, ship->id); });
  return types;
}

// Takes types in their order until the room is used up. Each type must be in `home`, or `at`
// throws; a type for which no room is left does not appear in the result.
static Ships filled(const Types& types, const Ships& home, int64_t room) {
  Ships sent;
  for (auto* ship : types)
    if (int number = int(std::min<int64_t>(home.at(ship->id), room)); number > 0)
      sent[ship->id] = number, room -= number;
  return sent;
}

// Each round strikes out the sent type with the least power and fills anew, so its room goes to
// the others. With room for 100, two kinds and 60, 10 and 50 ships at home, the first round sends
// 60, 10 and 30; if the 10 count least, the next sends 60 and 40. The list of types shrinks each
// round, so the loop ends.
Ships best(const Ships& home, int64_t room, size_t kinds) {
  auto types = bestFirst(home);
  while (true) {
    auto sent = filled(types, home, room);
    if (sent.size() <= kinds) return sent;
    auto least = std::ranges::min_element(sent, {}, [](auto& ships) {
                   return power({{ships.first, ships.second}});
                 })->first;
    std::erase_if(types, [&](auto* ship) { return ship->id == least; });
  }
}

/// Attack, defense and hit points count alike.
Bonuses bonuses(Against against, const std::function<int64_t(int)>& sumOf) {
  using namespace enhance;
  auto sum = [&](std::initializer_list<int> effects) {
    int64_t all = 0;
    for (int id : effects) all += sumOf(id);
    return all;
  };
  // These count for ships of all four jobs, whoever the enemy is; the switch adds what holds
  // against this one.
  int64_t common = sum({AttackByItem, DefenseByItem});
  switch (against) {
    case Against::Aliens: common += sum({AttackOnAliens}); break;
    case Against::Base: common += sum({AttackOnBases, AttackersAttack, AttackersDefense}); break;
    case Against::Point: common += sum({AttackOnPoints, DefenseOnPoints}); break;
    case Against::Attackers: common += sum({DefendersAttack, DefendersDefense}); break;
  }
  Bonuses bonuses{};
  // Needs the effects of the four jobs to have ids in a row. With 50 by item, 100 on aliens and 30
  // from ShipAttack, job 1 has 180 thousandths.
  for (int job = 0; job < 4; job++)
    bonuses[job + 1] = common + sum({ShipAttack + job, ShipDefense + job, ShipLife + job, ShipDamage + job});
  // Traps get nothing of the common sum, only their own effects.
  for (int job = 0; job < 4; job++) bonuses[job + 5] = sum({TrapAttack, OneTrapsAttack + job});
  return bonuses;
}

/// Attack and hit points both grow with a ship's power: squared it stands for the two.
static double worth(const tables::ship_shipRow& ship) { return ship.Pow / 1000. * ship.Pow / 1000; }

double strength(const Ships& ships, const Bonuses& bonuses, const Ships& against) {
  std::array<double, 5> enemies{};  // by job
  double all = 0;
  for (auto& [id, number] : against)
    if (auto* ship = tables::ship_ship.find(id); ship && ship->Job < 5)
      enemies[ship->Job] += number * worth(*ship), all += number * worth(*ship);

  double sum = 0;
  for (auto& [id, number] : ships) {
    auto* ship = tables::ship_ship.find(id);
    if (!ship || ship->Job > 8) continue;
    // Without enemies to compare with, the match is 1, and nothing is divided by zero.
    double match = all > 0 ? 0 : 1;
    // Job 1 has row 46 and job 8 row 53. The match is the mean of the row, weighted by each enemy
    // job's share of worth: 1000 and 1500 against two equal halves give 1.25.
    auto& fits = utils::getParaList(para::JobMatch + ship->Job - 1);
    for (size_t job = 1; all > 0 && job <= fits.size() && job < enemies.size(); job++)
      match += fits[job - 1] / 1000. * enemies[job] / all;
    sum += number * worth(*ship) * (1 + double(bonuses[ship->Job]) / 1000) * match;
  }
  return sum;
}

Ships aliens(int row) { return {{sparrowhawk, tables::map_monster_map_monster[row].map_monsterNum}}; }

}  // namespace fleets
