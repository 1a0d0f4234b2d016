#include "server/Ways.h"

#include "common/battle/Battle.h"
#include "common/battle/formationHelp.h"
#include "common/Costs.h"
#include "common/Items.h"
#include "common/Studies.h"
#include "gen/tables/dungeon_dungeon.h"
#include "gen/tables/items_Item.h"
#include "gen/tables/ship_ship.h"
#include "gen/tables/technology_data.h"
#include "server/Alliances.h"
#include "server/Buildings.h"
#include "server/Fleets.h"
#include "server/Parameters.h"
#include "server/Strength.h"

namespace server {

static int stateAt(const Player& player, int pos) { return player.data.stData.stBuilding.vItem[size_t(pos)].nState; }

/// The places of a type, the highest building first.
static std::vector<int> placesOf(const Player& player, int type) {
  std::vector<int> places;
  for (auto& place : tables::building_data_building_order)
    if (place.building_type == type) places.push_back(place.id);
  std::ranges::stable_sort(places, std::greater(), [&](int pos) { return player.levelAt(pos); });
  return places;
}

static Way wayFor(const Player& player, const Amounts& costs) {
  for (int resource = 0; resource < GAME_RESOURCE_TYPE_RMB; resource++)
    if (player.has(resource) < costs[size_t(resource)]) return Way::TooDear;
  return Way::Open;
}

/// Where it goes on with a building that shall grow: there, or at what has to grow before. -1: nowhere.
static int nextStep(const Player& player, int pos) {
  constexpr int most = 10;  // should tables ever ask in a circle
  for (int steps = 0; steps < most; steps++) {
    if (stateAt(player, pos) == BUILIDSTATE_UPING) return pos;
    auto& place = *tables::building_data_building_order.find(pos);
    auto* next = buildings::row(place.building_type, player.levelAt(pos) + 1);
    if (!next) break;
    auto [type, needed] = buildingFor(place, *next);
    if (type <= 0 || player.bestLevel(type) >= needed) return pos;
    pos = placesOf(player, type).at(0);
  }
  return -1;
}

/// To a place where a robot shall begin.
static Way toGrow(const Player& player, int wanted) {
  auto& basic = player.basic();
  bool isRobotFree = !basic.stBuildPos1.nFunCD || (basic.stBuildPos2.nBaseCD && !basic.stBuildPos2.nFunCD);
  int pos = isRobotFree ? nextStep(player, wanted) : -1;
  if (pos < 0 || stateAt(player, pos) != BUILIDSTATE_NULL) return Way::Blocked;
  return wayFor(player, costsOf(*buildings::row(player.typeAt(pos), player.levelAt(pos) + 1)));
}

/// To a building that shall make something. Until it can, the line has other quests that let it grow.
static Way toMake(const Player& player, int type, int level, const Amounts& costs) {
  int pos = placesOf(player, type).at(0);
  if (player.levelAt(pos) < std::max(1, level)) return Way::Blocked;
  auto* work = player.countdown(Train, pos);
  bool isReady = work && work->over;  // and wants to be fetched
  return isReady ? Way::Open : stateAt(player, pos) == BUILIDSTATE_NULL ? wayFor(player, costs) : Way::Blocked;
}

int makerOf(int id) {
  auto* ship = tables::ship_ship.find(id);
  return !ship || isTrap(id) ? int(DefenseCenter) : InterceptorDock + ship->Job - 1;
}

static Way toProduce(const Player& player, int id) {
  auto* ship = tables::ship_ship.find(id);
  if (!ship) return Way::Blocked;
  int maker = makerOf(id);
  auto costs = costsOf(*ship);          // of a thousand
  for (auto& cost : costs) cost /= 20;  // he need not build all at once
  return toMake(player, maker, levelThatMakes(maker, id), costs);
}

/// To the station that takes in what is damaged.
static Way toRepair(const Player& player) {
  Amounts costs{};
  for (auto& force : player.data.stData.stForce.vForce)
    if (auto* ship = tables::ship_ship.find(force.nExlID)) {
      auto each = repairCostsOf(*ship);
      for (size_t i = 0; i < costs.size(); i++) costs[i] += each[i] * force.nInjured * player.basic().nRepairCosPara;
    }
  costs = whole(costs);
  for (auto& cost : costs) cost /= 20;  // nor all of them
  auto way = toMake(player, RepairStation, 1, costs);
  return way == Way::Open ? way : Way::Blocked;  // nobody saves for it
}

static std::map<int, int> knownTo(const Player& player) {  // levels by technology
  std::map<int, int> known;
  for (auto& technology : player.data.stData.stTech.vTech) known[technology.nUnit] = technology.nLevel;
  return known;
}

/// To what the Academy teaches, or what has to be known before.
static Way toStudy(const Player& player, int unit) {
  auto known = knownTo(player);
  int study = nextStudy(unit, known);
  auto* next = tables::technology_data.find(study * 100 + known[study] + 1);
  return next ? toMake(player, Academy, next->DependLvevl, costsOf(*next)) : Way::Blocked;
}

static bool canSetOut(const Player& player, int energy) {
  bool hasEnergy = player.basic().nTili >= energy || std::ranges::any_of(tables::items_Item, [&](auto& item) {
                     return item.item_paratype == items::Energy && player.items(item.id) > 0;
                   });
  return hasEnergy && !shipsAtHome(player).empty();
}

/// As the screen proposes it to him, in the order in which they stand in a battle.
static Formation bestFleet(const Player& player) {
  Formation fleet;
  for (auto [id, number] : fleets::best(shipsAtHome(player), player.basic().nFMUnitLimit, battle::slots))
    fleet.vTroop.push_back({id, number});
  return fleet;
}

static bool canBeatAliens(const Player& player, int level) {
  constexpr double clearly = 1.5;  // so that few ships come home damaged
  Side own, enemies = aliens(fleets::alienRow(level));
  for (auto& stack : bestFleet(player).vTroop) own.ships[stack.nExlID] = stack.nCount;
  return strength(own, enemies) > clearly * strength(enemies, own);
}

/// With the best that he has, or with those classes of ships alone that suit the enemy. Who has lost there all the same
/// gets other work until he has more than enough.
static bool canWin(const Player& player, int level) {
  auto fleet = bestFleet(player);
  int room = player.basic().nFMUnitLimit;
  if (player.own<LostLevel>().id == level) {
    for (auto& ships : fleet.vTroop) ships.nCount -= ships.nCount / 10;
    return battle::surelyWins(player.pid, fleet, level, room);
  }
  if (battle::surelyWins(player.pid, fleet, level, room)) return true;
  constexpr int classes = 4;
  for (int sent = 1; sent < (1 << classes) - 1; sent++) {
    auto part = fleet;
    std::erase_if(part.vTroop,
                  [&](auto& ships) { return !(sent >> (tables::ship_ship.find(ships.nExlID)->Job - 1) & 1); });
    if (!part.vTroop.empty() && battle::surelyWins(player.pid, part, level, room)) return true;
  }
  return false;
}

int dockToGrow(const Player& player, const tables::task_taskRow& quest) {
  constexpr int soon = 1800;
  if (quest.Type != quests::Upgrade || !isDock(quest.X)) return 0;
  int pos = placesOf(player, quest.X).at(0);
  if (nextStep(player, pos) != pos) return 0;
  return heldUpUntil(player, quest) - player.now() < soon ? quest.X : 0;
}

bool isWorn(const Player& player) {
  constexpr int part = 4;          // of what still flies
  int64_t flies = 0, damaged = 0;  // by power
  for (auto& force : player.data.stData.stForce.vForce)
    if (auto* ship = tables::ship_ship.find(force.nExlID))
      flies += int64_t(ship->Pow) * force.nAlive, damaged += int64_t(ship->Pow) * force.nInjured;
  return damaged * part > flies;
}

int64_t traps(const Player& player) {
  int64_t all = 0;
  for (auto& trap : player.data.stData.stTrap.vTrap) all += trap.nCnt;
  return all;
}

bool isLeft(const Player& player, Deed deed) {
  auto& all = player.data.stData;
  if (deed == Deed::Upgraded)
    return std::ranges::any_of(tables::building_data_building_order, [&](auto& place) {
      return buildings::row(place.building_type, player.levelAt(place.id) + 1);
    });
  if (deed == Deed::Researched) {
    auto known = knownTo(player);
    return std::ranges::any_of(tables::technology_index, [&](auto& unit) { return known[unit.id] < unit.MaxLevel; });
  }
  if (deed == Deed::Donated && all.stBasic.nGangID)
    return std::ranges::any_of(alliance(player.world, all.stBasic.nGangID).technologies, nextLevel);
  return deed != Deed::BuiltTraps || traps(player) < all.stBasic.nTrapCapicy;  // nobody takes one away again
}

Way wayTo(const Player& player, const tables::task_taskRow& quest) {
  auto& all = player.data.stData;
  auto wayIf = [](bool isOpen) { return isOpen ? Way::Open : Way::Blocked; };
  bool isFleetFree = int(all.stTroop.vTroop.size()) < all.stBasic.nTroopOutNum;
  switch (quest.Type) {
    case quests::Upgrade: return toGrow(player, placesOf(player, quest.X).at(0));
    case quests::UpgradeSecond: return toGrow(player, placesOf(player, quest.X).at(1));
    case quests::Build: {
      auto places = placesOf(player, quest.X);
      auto free = std::ranges::find(places, 0, [&](int pos) { return player.levelAt(pos); });
      return free == places.end() ? Way::Blocked : toGrow(player, *free);
    }
    case quests::Produce: return toProduce(player, quest.X);
    case quests::Research: return toStudy(player, quest.X);
    case quests::WinAttacks: return wayIf(isFleetFree && canSetOut(player, parameter(FightEnergy)));
    case quests::Hunt:
      return wayIf(isFleetFree && canSetOut(player, parameter(FightEnergy)) && canBeatAliens(player, quest.X));
    case quests::Gather: return wayIf(all.stTroop.vTroop.empty() && canSetOut(player, 0));  // else one is at it
    case quests::Repair: return toRepair(player);
    case quests::WinLevel: {
      auto* level = tables::dungeon_dungeon.find(all.stDun.nCurDunID);
      return wayIf(level && canSetOut(player, level->Energy_cost) && canWin(player, level->id));
    }
  }
  return Way::Open;
}

int64_t heldUpUntil(const Player& player, const tables::task_taskRow& quest) {
  constexpr int64_t never = INT64_MAX;
  auto endOf = [](const Countdown* work) { return work && !work->over ? work->end() : never; };
  auto workAt = [&](int pos) {
    int64_t first = never;
    for (auto kind : {Upgrade, Research, Repair}) first = std::min(first, endOf(player.countdown(kind, pos)));
    return first;
  };
  if (quests::groundOf(quest.Type) != quests::Ground::base) return never;
  int pos = -1;
  switch (quest.Type) {
    case quests::Upgrade: pos = nextStep(player, placesOf(player, quest.X).at(0)); break;
    case quests::UpgradeSecond: pos = nextStep(player, placesOf(player, quest.X).at(1)); break;
    case quests::Produce: return never;  // an order of ships is no news, and the next one follows
    case quests::Research: return workAt(placesOf(player, Academy).at(0));
    case quests::Repair: return workAt(placesOf(player, RepairStation).at(0));
  }
  if (pos >= 0 && stateAt(player, pos) != BUILIDSTATE_NULL) return workAt(pos);
  auto& basic = player.basic();
  auto end =
      std::min(endOf(player.countdown(basic.stBuildPos1.nFunCD)), endOf(player.countdown(basic.stBuildPos2.nFunCD)));
  return end == never ? never : end + 1;  // after the quest for that work itself
}

}  // namespace server
