// Plays the levels of the campaign by the game's own rules, with the fleet that the line of quests has led to by then.
//
//   levels        what each costs him and how long it lasts. Fails when one stays too hard for who goes on with the
//                 quests, when three in a row leave nothing to decide, when they do not get harder steadily, when one
//                 calls for less power than the one before, or when the ships that its text names do not win there.
//   levels fit    how strong an enemy has to be. Reads lines of a number of ships and six pairs of type and weight;
//                 prints how many enemies for each unit of weight those ships can just beat.
//   levels need   what to bring. Reads lines of a tier and six pairs of type and number; prints the ship of that tier
//                 that does best there, and how many are enough: of them alone, or of all classes.
//
// tools/balance/campaign.py asks the latter two.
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
constexpr double sure = .9;
constexpr int inWork = 32;    // quests whose ships are still being made
constexpr int further = -25;  // quests: whoever has lost goes on with them
constexpr float shortest = 10, longest = 60, longestOfEquals = 70;
constexpr int lastGiven = 110105;  // the first levels are as they are
constexpr int firstHours = 110512;
constexpr int allClasses = 0b1111;  // of ships, a bit each
constexpr int firstShip = 90000001, typesInTier = 10;

struct Fleet {
  Formation ships;
  int most = 0;  // that may fly at once
};

/// The recommended quests, in their order.
std::vector<const tables::task_taskRow*> recommended() {
  std::vector<const tables::task_taskRow*> line;
  for (auto& quest : tables::task_task)
    if (quests::isInLine(quest)) line.push_back(&quest);
  std::ranges::stable_sort(line, {}, &tables::task_taskRow::Propity);
  return line;
}

struct Owner {
  std::map<int, int> first, built;  // quests count what is built
  int depot = 1;

  Owner() {
    for (auto& ships : para::parameterList(para::FirstShips)) first[ships.id] = ships.count;
  }
  void does(const tables::task_taskRow& quest) {
    if (quest.Type == quests::Upgrade && quest.X == buildings::SupplyDepot) depot = quest.Y;
    if (quest.Type == quests::Produce && tables::ship_ship.find(quest.X)->Job < 5)
      built[quest.X] = std::max(built[quest.X], quest.Y);
  }
  /// What he sends when he leaves the choice to the game: the strongest types.
  Fleet fleet(double part) const {
    auto ships = first;
    for (auto& [id, count] : built) ships[id] += count;
    for (auto& [id, count] : ships) count = int(count * part);
    Fleet fleet{.most = buildings::row(buildings::SupplyDepot, depot)->building_para1};
    for (auto& [id, count] : fleets::best(ships, fleet.most, battle::slots)) fleet.ships.vTroop.push_back({id, count});
    return fleet;
  }
};

/// Who does nothing but the recommended quests and has come to the one for this level, with so much of his ships left.
/// What the last ones have asked for is still being built.
Fleet follower(int level, double left = 1, int underWay = inWork) {
  auto line = recommended();
  auto here =
      std::ranges::find_if(line, [&](auto* quest) { return quest->Type == quests::WinLevel && quest->X >= level; });
  line.resize(size_t(std::clamp<ptrdiff_t>(here - line.begin() - underWay, 0, ssize(line))));
  Owner owner;
  for (auto* quest : line) owner.does(*quest);
  return owner.fleet(left);
}

/// As many ships, a part of each class.
Fleet measure(double ships) {
  constexpr int tier = 4, classes = 4;
  Fleet fleet{.most = int(ships)};
  for (int job = 1; job <= classes; job++)
    fleet.ships.vTroop.push_back({firstShip + typesInTier * (tier - 1) + job - 1, int(ships / classes)});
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

/// Whether it depends on who comes rather than on how many.
bool isAmbush(const battle::Lineup& enemies) {
  constexpr int firstSniper = 101;  // of each job in monster_monster: nearly nothing but guns
  return std::ranges::any_of(enemies,
                             [](auto& stack) { return stack.shipID < 10000 && stack.shipID % 1000 >= firstSniper; });
}

Fleet only(int classes, Fleet fleet) {  // as the bits of a number
  std::erase_if(fleet.ships.vTroop,
                [&](auto& ships) { return !(classes >> (tables::ship_ship.find(ships.nExlID)->Job - 1) & 1); });
  return fleet;
}

int shipsIn(const Fleet& fleet) {
  int ships = 0;
  for (auto& part : fleet.ships.vTroop) ships += part.nCount;
  return ships;
}
/// As many as these, in the same parts.
Fleet some(double ships, Fleet fleet) {
  double share = ships / std::max(1, shipsIn(fleet));
  for (auto& part : fleet.ships.vTroop) part.nCount = int(part.nCount * share + .5);
  return fleet;
}
/// The ships that everybody begins with, or their like of another tier.
Fleet first(int tier) {
  Fleet fleet;
  for (auto& ships : para::parameterList(para::FirstShips))
    fleet.ships.vTroop.push_back({ships.id + typesInTier * (tier - 1), ships.count});
  return fleet;
}

/// The classes that a text asks for, as the bits of a number. What it wants to stay at home is not meant.
int askedFor(const std::string& text) {
  constexpr std::pair<const char*, int> words[] = {
      {"nterceptors", 1}, {"Sparrowhawks", 1}, {"rigates", 2},   {"orpedo", 2}, {"Pikes", 2}, {"ruisers", 4},
      {"issiles", 4},     {"Slingers", 4},     {"estroyers", 8}, {"lasers", 8}, {"Embers", 8}};
  int classes = 0;
  for (auto [word, bit] : words)
    if (text.find(word) != text.npos) classes |= bit;
  return classes && text.find("at home") != text.npos ? allClasses & ~classes : classes;
}

double oddsAt(int level, const Fleet& fleet) {
  return battle::odds(formationHelp::testDataConstruct(fleet.ships, level, fleet.most));
}
/// Where others are in the way: those alone win and do far better than all, however many there are.
bool isGoodOrder(int level, int classes) {
  for (int underWay : {inWork - 6, inWork})
    for (double part : {.7, .85, 1., 1.2}) {
      auto sent = follower(level, part, underWay);
      double odds = oddsAt(level, only(classes, sent));
      if (odds < std::max(1., 1.4 * oddsAt(level, sent))) return false;
    }
  return true;
}

/// What a text tells to bring.
struct Advice {
  int ships = 0, classes = allClasses;
  const tables::ship_shipRow* type = nullptr;  // none: whatever there is

  explicit Advice(std::string text) {
    if (int named = askedFor(text)) classes = named;
    for (auto& ship : tables::ship_ship)
      if (text.find(ship.ship_name + "s or others as good") != text.npos) type = &ship;
    std::erase(text, ',');
    if (auto digits = text.find_first_of("0123456789"); digits != text.npos) ships = std::stoi(text.substr(digits));
  }
  Fleet among(Fleet fleet) const {
    std::erase_if(fleet.ships.vTroop, [&](auto& ships) {
      return type && tables::ship_ship.find(ships.nExlID)->ship_tier < type->ship_tier;
    });
    return only(classes, std::move(fleet));
  }
};
/// Whether these ships win, and whoever goes on with the quests has as many.
bool isGoodAdvice(int level, const Advice& advice) {
  std::vector<Fleet> fleets{only(advice.classes, first(advice.type ? advice.type->ship_tier : 1))};
  if (advice.type) fleets.push_back({{{{advice.type->id, 1}}}});
  for (int job = 0; job < 4; job++)  // who has lost most of one class
    if (advice.classes != allClasses && advice.classes >> job & 1) fleets.push_back(only(1 << job, first(1)));
  for (int underWay : {inWork, 0, further})
    for (auto& fleet : fleets) {
      int most = follower(level, 1, underWay).most;
      auto lineup = formationHelp::testDataConstruct(some(advice.ships, fleet).ships, level, most);
      if (most >= advice.ships && play(lineup).wins < sure * draws) return false;
    }
  return advice.ships > 0 && advice.ships <= shipsIn(advice.among(follower(level, 1, further)));
}

/// What flies in the slots of a level that is only planned: types and their weights.
struct Enemies {
  std::pair<int, double> slots[battle::slots];

  explicit Enemies(std::istream& in) {
    for (auto& [type, weight] : slots) in >> type >> weight;
  }
  int winsOf(const Fleet& fleet, double unit = 1) const {
    auto lineup = formationHelp::testDataConstruct(fleet.ships, 0, fleet.most);
    for (size_t i = 0; i < battle::slots; i++)
      if (auto [type, weight] = slots[i]; type > 0) lineup[battle::slots + i] = {type, int(unit * weight + .5)};
    return play(lineup).wins;
  }
};
int fit() {
  double ships;
  while (std::cin >> ships) {
    Enemies enemies(std::cin);
    auto fleet = measure(ships);
    std::cout << turningPoint(1, 1'000'000, [&](double unit) { return enemies.winsOf(fleet, unit) <= draws / 2; })
              << "\n";
  }
  return 0;
}

/// Whatever the Supply Depot: its level says how ships spread over the slots.
bool areEnough(Fleet fleet, const Enemies& enemies) {
  for (int depot = 1; auto* row = buildings::row(buildings::SupplyDepot, depot); depot++) {
    fleet.most = row->building_para1;
    if (fleet.most >= shipsIn(fleet) && enemies.winsOf(fleet) < sure * draws) return false;
  }
  return true;
}
int need() {
  int tier;
  while (std::cin >> tier) {
    Enemies enemies(std::cin);
    auto of = [&](const Fleet& fleet) {
      return turningPoint(20, 1'000'000, [&](double ships) { return areEnough(some(ships, fleet), enemies); });
    };
    std::pair<double, int> best{1e9, 0};
    for (auto& ship : first(tier).ships.vTroop) best = std::min(best, {of({.ships = {.vTroop = {ship}}}), ship.nExlID});
    std::cout << best.second << " " << std::max(best.first, of(first(tier))) << "\n";
  }
  return 0;
}

/// With all ships, or better with some classes alone: which, as the bits of a number.
std::pair<Result, int> playWell(const Fleet& fleet, int level) {
  std::pair<Result, int> best;
  for (int sent = allClasses; sent > 0; sent--) {
    auto part = only(sent, fleet).ships;
    if (part.vTroop.empty()) continue;
    auto result = play(formationHelp::testDataConstruct(part, level, fleet.most));
    if (sent == allClasses || std::pair(-result.wins, result.lost) < std::pair(-best.first.wins, best.first.lost))
      best = {result, sent};
  }
  return best;
}

}  // namespace

int main(int count, char** arguments) {
  files().setRoots({}, ".");
  if (count > 1 && std::string_view(arguments[1]) == "fit") return fit();
  if (count > 1 && std::string_view(arguments[1]) == "need") return need();

  int faults = 0, called = 0, idle = 0;
  std::map<int, double> hardest;  // of those at the same place before a planet
  std::puts("level      all ships: won lost seconds   best: won lost seconds  classes   ships needed");
  for (auto& level : tables::dungeon_dungeon) {
    int id = level.id;
    auto enemies = formationHelp::testDataConstruct({}, id, 0);
    auto fleet = follower(id);
    auto all = play(formationHelp::testDataConstruct(fleet.ships, id, fleet.most));
    auto [best, classes] = playWell(fleet, id);
    double need = turningPoint(20, 1'000'000, [&](double ships) { return wins(id, ships) > draws / 2; });
    std::printf("%d  %13d%% %3.0f%%  %5.1f  %8d%% %3.0f%%  %5.1f  %c%c%c%c %14.0f", id, 100 * all.wins / draws,
                100 * all.lost, all.seconds, 100 * best.wins / draws, 100 * best.lost, best.seconds,
                classes & 1 ? 'I' : '-', classes & 2 ? 'F' : '-', classes & 4 ? 'C' : '-', classes & 8 ? 'D' : '-',
                need);
    auto fault = [&](bool is, const char* what) {
      if (is) std::printf("  %s", what), faults++;
    };
    constexpr double tooMany = 4;  // times the ships that win
    fault(id > lastGiven && oddsAt(id, fleet) > tooMany, "LEFT BEHIND BY THE SHIPS");
    constexpr double unrepaired = .85;
    auto later = playWell(follower(id, unrepaired, further), id).first;
    fault(later.wins < draws, "TOO HARD FOR WHO ONLY FOLLOWS");
    int named = askedFor(level.Des);
    fault((named || isAmbush(enemies)) && !isGoodOrder(id, named), "ASKS FOR OTHER SHIPS THAN HELP");
    fault(id > lastGiven && !isGoodAdvice(id, Advice(level.Des)),
          "TELLS TO BRING TOO FEW SHIPS, OR MORE THAN THERE ARE");
    bool decides = isAmbush(enemies) || all.wins < draws || all.lost > .4;
    if (level.Starshow) idle = 0;
    else if (!decides) idle++;
    fault(id > lastGiven && id <= firstHours && idle > 2, "NOTHING TO DECIDE");
    fault(!isAmbush(enemies) && (wins(id, need * .75) > 0 || wins(id, need * 1.25) < draws), "DECIDED BY CHANCE");
    fault(id > lastGiven && !isAmbush(enemies) && best.seconds < shortest, "TOO SHORT");
    fault(std::max(all.seconds, later.seconds) > longest, "TOO LONG");
    auto equals = measure(need * 1.2);
    double close = play(formationHelp::testDataConstruct(equals.ships, id, equals.most)).seconds;
    fault(id > lastGiven && close > longestOfEquals, "TOO LONG FOR WHO JUST WINS");
    fault(level.level_cp <= called || (id > lastGiven && level.level_cp > 1.15 * called),
          "CALLS FOR POWER OUT OF TURN");
    called = level.level_cp;
    double& before = hardest[id % 4];
    fault(id > lastGiven && !isAmbush(enemies) && need < before * .9, "EASIER THAN BEFORE");
    if (!isAmbush(enemies)) before = std::max(before, need);
    std::puts("");
  }
  return faults > 0;
}
