// Plays the levels of the campaign by the game's own rules, with the fleet that a player has who follows the quests.
//
//   levels        what each costs him and how long it lasts. Fails when one cannot be won for certain, when they do not
//                 get harder steadily, or when one calls for another power than it takes.
//   levels fit    how strong an enemy has to be. Reads lines of a number of ships and six pairs of type and weight;
//                 prints how many enemies for each unit of weight those ships can just beat.
//   levels power  what to call for. Reads lines of six pairs of type and number; prints the power that surely wins.
//
// tools/balance/campaign.py asks the last two.
#include <algorithm>
#include <cmath>
#include <functional>
#include <iostream>
#include <map>

#include "common/battle/formationHelp.h"
#include "common/battle/Timing.h"
#include "common/Buildings.h"
#include "common/Parameters.h"
#include "common/Quests.h"
#include "common/Strength.h"
#include "engine/core/Files.h"
#include "gen/protocol/player.h"
#include "gen/tables/dungeon_dungeon.h"
#include "gen/tables/ship_ship.h"
#include "gen/tables/task_task.h"

namespace {

constexpr int draws = 25;  // battles that differ in nothing but chance
constexpr float shortest = 20, longest = 60;
constexpr int lastGiven = 110105;  // the first levels are as they are

struct Fleet {
  Formation ships;
  int most = 0;  // that may fly at once
};

constexpr int opensByLevel = 20000;  // and a level of the base: the quest that opens others then

/// The recommended quests, in their order.
std::vector<const tables::task_taskRow*> recommended() {
  std::vector<const tables::task_taskRow*> line;
  for (auto& quest : tables::task_task)
    if (quests::isRecommended(quest.id)) line.push_back(&quest);
  std::ranges::sort(line, {}, &tables::task_taskRow::Propity);
  return line;
}

struct Owner {
  std::map<int, int> ships;
  int depot = 1;

  Owner() {
    for (auto& first : para::parameterList(para::FirstShips)) ships[first.id] = first.count;
  }
  void does(const tables::task_taskRow& quest) {
    if (quest.Type == quests::Upgrade && quest.X == buildings::SupplyDepot) depot = quest.Y;
    if (quest.Type == quests::Produce && tables::ship_ship.find(quest.X)->Job < 5)
      ships[quest.X] = std::max(ships[quest.X], quest.Y);
  }
  /// What he sends when he leaves the choice to the game.
  Fleet fleet() const {
    Fleet fleet{.most = buildings::row(buildings::SupplyDepot, depot)->building_para1};
    std::vector<const tables::ship_shipRow*> best;
    for (auto& [id, count] : ships) best.push_back(tables::ship_ship.find(id));
    std::ranges::sort(best, std::greater(), [](auto* ship) { return std::pair(ship->ship_tier, ship->id); });
    best.resize(std::min<size_t>(best.size(), battle::slots));
    int left = fleet.most;
    for (auto* ship : best) {
      int count = std::min(left, ships.at(ship->id));
      if (count) fleet.ships.vTroop.push_back({ship->id, count});
      left -= count;
    }
    std::ranges::sort(fleet.ships.vTroop, {}, &FMItem::nExlID);
    return fleet;
  }
};

/// Who has done all quests up to a level of the base.
Fleet follower(int base) {
  Owner owner;
  for (auto& quest : tables::task_task)
    if (!quests::isRecommended(quest.id) && quest.Type == quests::Produce && quest.UnlockTask1 < opensByLevel + base)
      owner.does(quest);
  for (auto* quest : recommended()) {
    if (quest->Type == quests::Upgrade && quest->X == buildings::CommandCenter && quest->Y > base) break;
    owner.does(*quest);
  }
  return owner.fleet();
}

/// Who does nothing but the recommended quests and has come to the one for this level. He repairs nothing.
Fleet careless(int level) {
  constexpr double left = .6;  // of his ships
  Owner owner;
  for (auto* quest : recommended()) {
    if (quest->Type == quests::WinLevel && quest->X >= level) break;
    owner.does(*quest);
  }
  for (auto& [id, count] : owner.ships) count = int(count * left);
  return owner.fleet();
}

/// As many ships, a part of each class.
Fleet measure(double ships, int tier = 4, int classes = 4) {
  constexpr int firstShip = 90000000, typesInTier = 10;
  Fleet fleet{.most = int(ships)};
  for (int job = 1; job <= classes; job++)
    fleet.ships.vTroop.push_back({firstShip + typesInTier * (tier - 1) + job, int(ships / classes)});
  return fleet;
}

struct Result {
  int wins = 0;
  double lost = 0, seconds = 0;  // on average
};
Result play(const battle::Lineup& lineup) {
  Result all;
  for (int draw = 1; draw <= draws; draw++) {
    battle::Battle battle(lineup, battle::Dice(uint64_t(draw)));
    double seconds = battle::arrival + battle::end;
    while (auto turn = battle.next()) seconds += battle::seconds(*turn);
    double sent = 0, left = 0;
    for (int slot = 1; slot <= battle::slots; slot++)
      if (auto* ship = battle.findTargetByPos(battle::Side::own, slot)) sent += ship->count, left += ship->ships();
    all.wins += battle.isWin(battle::Side::enemy);
    all.lost += (1 - left / std::max(1., sent)) / draws;
    all.seconds += seconds / draws;
  }
  return all;
}

/// Where the answer turns from no to yes.
double turningPoint(double low, double high, const std::function<bool(double)>& enough) {
  while (high / low > 1.002) (enough(std::sqrt(low * high)) ? high : low) = std::sqrt(low * high);
  return high;
}
int wins(int level, double ships) {
  auto fleet = measure(ships);
  return play(formationHelp::testDataConstruct(fleet.ships, level, fleet.most)).wins;
}

/// The power with which these enemies are surely beaten, whether by the two classes that everybody builds first or by
/// all four.
double powerFor(const battle::Lineup& enemies) {
  int64_t most = 0;
  for (int classes : {2, 4}) {
    double count = turningPoint(20, 1'000'000, [&](double ships) {
      auto fleet = measure(ships, 2, classes);
      auto lineup = formationHelp::testDataConstruct(fleet.ships, 0, fleet.most);
      std::copy(enemies.begin() + battle::slots, enemies.end(), lineup.begin() + battle::slots);
      return play(lineup).wins == draws;
    });
    Ships ships;
    for (auto& part : measure(count, 2, classes).ships.vTroop) ships[part.nExlID] = part.nCount;
    most = std::max(most, fleets::power(ships));
  }
  return double(most);
}

int power() {
  battle::Lineup enemies;
  for (size_t slot = battle::slots; std::cin >> enemies[slot].shipID >> enemies[slot].count;)
    if (++slot == enemies.size()) {
      std::cout << powerFor(enemies) << "\n";
      slot = battle::slots;
    }
  return 0;
}

int fit() {
  double ships;
  while (std::cin >> ships) {
    std::pair<int, double> enemies[battle::slots];
    for (auto& [type, weight] : enemies) std::cin >> type >> weight;
    auto fleet = measure(ships);
    auto lineup = formationHelp::testDataConstruct(fleet.ships, 0, fleet.most);
    std::cout << turningPoint(1, 1'000'000, [&](double unit) {
      for (size_t i = 0; i < battle::slots; i++)
        if (auto [type, weight] = enemies[i]; type > 0) lineup[battle::slots + i] = {type, int(unit * weight + .5)};
      return play(lineup).wins <= draws / 2;
    }) << "\n";
  }
  return 0;
}

/// The base's level at which each level of the campaign is reached: that of the quest for it, or for the next one that
/// has a quest, but never before a level that it stands behind.
std::map<int, int> arrivals() {
  std::map<int, int> asked, all;
  int base = 1;
  for (auto* quest : recommended()) {
    if (quest->Type == quests::Upgrade && quest->X == buildings::CommandCenter) base = quest->Y;
    if (quest->Type == quests::WinLevel) asked[quest->X] = base;
  }
  base = 1;
  for (auto& level : tables::dungeon_dungeon)
    all[level.id] = base = std::max(base, asked.lower_bound(level.id)->second);
  return all;
}

}  // namespace

int main(int count, char** arguments) {
  files().setRoots({}, ".");
  if (count > 1 && std::string_view(arguments[1]) == "fit") return fit();
  if (count > 1 && std::string_view(arguments[1]) == "power") return power();

  int faults = 0;
  std::map<bool, double> hardest, called;  // of the planets and of the levels between them
  std::puts("level   base   won   lost  seconds  ships needed");
  for (auto [id, base] : arrivals()) {
    auto& level = *tables::dungeon_dungeon.find(id);
    auto fleet = follower(base);
    auto result = play(formationHelp::testDataConstruct(fleet.ships, id, fleet.most));
    double need = turningPoint(20, 1'000'000, [&](double ships) { return wins(id, ships) > draws / 2; });
    std::printf("%d %4d  %3d%%  %4.1f%%  %7.1f  %8.0f", id, base, 100 * result.wins / draws, 100 * result.lost,
                result.seconds, need);
    auto fault = [&](bool is, const char* what) {
      if (is) std::printf("  %s", what), faults++;
    };
    fault(result.wins < draws, "NOT WON FOR CERTAIN");
    auto few = careless(id);
    int won = play(formationHelp::testDataConstruct(few.ships, id, few.most)).wins;
    fault(won < draws, "TOO HARD FOR WHO ONLY FOLLOWS");
    fault(wins(id, need * .8) > 0 || wins(id, need * 1.2) < draws, "DECIDED BY CHANCE");
    fault(result.seconds < shortest, "TOO SHORT");
    fault(result.seconds > longest, "TOO LONG");
    double& power = called[level.Starshow];
    power = std::max(power, powerFor(formationHelp::testDataConstruct({}, id, 0)));
    fault(level.level_cp < power || level.level_cp > 1.2 * power, "CALLS FOR ANOTHER POWER");
    double& before = hardest[level.Starshow];
    fault(id > lastGiven && need < before * .94, "EASIER THAN BEFORE");
    before = std::max(before, need);
    std::puts("");
  }
  return faults > 0;
}
