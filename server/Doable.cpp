#include "server/Doable.h"

#include "common/battle/Battle.h"
#include "common/battle/formationHelp.h"
#include "common/Costs.h"
#include "common/Deeds.h"
#include "common/Items.h"
#include "common/QuestPlaces.h"
#include "common/Quests.h"
#include "common/Studies.h"
#include "gen/tables/dungeon_dungeon.h"
#include "gen/tables/items_Item.h"
#include "gen/tables/ship_ship.h"
#include "server/Alliances.h"
#include "server/Buildings.h"
#include "server/Fleets.h"
#include "server/Rules.h"
#include "server/Strength.h"

namespace server {

static Way wayFor(const Player& player, const Amounts& costs) {
  for (int resource = 0; resource < GAME_RESOURCE_TYPE_RMB; resource++)
    if (player.has(resource) < costs[size_t(resource)]) return Way::TooDear;
  return Way::Open;
}

/// To a place where a robot shall begin.
static Way toGrow(const Player& player, int pos) {
  auto* next = buildings::row(player.typeAt(pos), player.levelAt(pos) + 1);
  return next && player.stateAt(pos) == BUILIDSTATE_NULL ? wayFor(player, costsOf(*next)) : Way::Blocked;
}

/// To a building that shall make something.
static Way toMake(const Player& player, int pos, const Amounts& costs) {
  auto* work = player.countdown(Train, pos);
  bool isReady = work && work->over;  // and wants to be fetched
  return isReady ? Way::Open : player.stateAt(pos) == BUILIDSTATE_NULL ? wayFor(player, costs) : Way::Blocked;
}

static Amounts repairCosts(const Player& player) {
  Amounts costs{};
  for (auto& force : player.data.stData.stForce.vForce)
    if (auto* ship = tables::ship_ship.find(force.nExlID)) {
      auto each = repairCostsOf(*ship);
      for (size_t i = 0; i < costs.size(); i++) costs[i] += each[i] * force.nInjured * player.basic().nRepairCosPara;
    }
  return whole(costs);
}

/// What somebody pays who begins with that.
static Amounts costsToBegin(const Player& player, const tables::task_taskRow& quest) {
  if (quest.Type == quests::Research) {
    auto* next = nextLevelOf(player, nextStudy(player, quest.X));
    return next ? costsOf(*next) : Amounts();
  }
  auto* ship = tables::ship_ship.find(quest.X);
  auto costs = ship ? costsOf(*ship) : repairCosts(player);  // of a thousand, or of all that is damaged
  for (auto& cost : costs) cost /= 20;                       // he need not do all at once
  return costs;
}

static Way wayInBase(const Player& player, const tables::task_taskRow& quest) {
  auto place = quests::placeInBase(player, quest.Type, quest.X);
  if (!place) return Way::Blocked;
  bool makes = quest.Type == quests::Produce || quest.Type == quests::Research || quest.Type == quests::Repair;
  if (!makes) return toGrow(player, place->position);
  if (place->type != quest.Type) return Way::Blocked;  // until its building can, the line has others that let it grow
  return toMake(player, place->position, costsToBegin(player, quest));
}

/// What a fleet needs that sets out for a quest.
static int energyFor(const Player& player, int quest) {
  if (quest == quests::Gather) return 0;
  if (quest != quests::WinLevel) return parameter(FightEnergy);
  return tables::dungeon_dungeon[player.data.stData.stDun.nCurDunID].Energy_cost;
}

static bool canSetOut(const Player& player, const tables::task_taskRow& quest) {
  int energy = energyFor(player, quest.Type);
  bool hasEnergy = player.basic().nTili >= energy || std::ranges::any_of(tables::items_Item, [&](auto& item) {
                     return item.item_paratype == items::Energy && player.items(item.id) > 0;
                   });
  return hasEnergy && !shipsAtHome(player).empty();
}

/// The strongest that he can send, in the order in which they stand in a battle.
static Formation bestFleet(const Player& player, const Ships& home) {
  Formation fleet;
  for (auto [id, number] : fleets::best(home, player.basic().nFMUnitLimit, battle::slots))
    fleet.vTroop.push_back({id, number});
  return fleet;
}

static bool canBeatAliens(const Player& player, int level) {
  constexpr double clearly = 1.5;  // so that few ships come home damaged
  Side own, enemies = aliens(fleets::alienRow(level));
  for (auto& stack : bestFleet(player, shipsAtHome(player)).vTroop) own.ships[stack.nExlID] = stack.nCount;
  return strength(own, enemies) > clearly * strength(enemies, own);
}

/// With the best that he has, or with those classes of ships alone that suit the enemy. Who has lost there all the same
/// gets other work until he has more than enough of them.
static bool canWin(const Player& player, int level, const Ships& home) {
  auto fleet = bestFleet(player, home);
  int room = player.basic().nFMUnitLimit;
  if (player.own<LostLevel>().id == level)
    for (auto& ships : fleet.vTroop) ships.nCount -= ships.nCount / 10;
  return battle::surelyWins(player.pid, fleet, level, room) || battle::classesInTheWay(player.pid, fleet, level, room);
}

int dockToGrow(const Player& player, const tables::task_taskRow& quest) {
  constexpr int soon = 1800;
  if (quest.Type != quests::Upgrade || !isDock(quest.X)) return 0;
  int pos = highest(player, quest.X);
  if (firstStep(player, pos) != pos) return 0;
  return heldUpUntil(player, quest) - player.now() < soon ? quest.X : 0;
}

/// Whether the next battle of the campaign is lost without the damaged ships, and won with them.
static bool missesDamaged(const Player& player) {
  auto home = shipsAtHome(player), whole = home;
  for (auto& force : player.data.stData.stForce.vForce)
    if (force.nInjured) whole[force.nExlID] += force.nInjured;
  int level = player.data.stData.stDun.nCurDunID;
  return whole != home && !canWin(player, level, home) && canWin(player, level, whole);
}

bool isWorn(const Player& player) {
  int part = deeds(player, Deed::RepairedShips) ? 4 : 16;  // of what still flies; the first time comes early
  int64_t flies = 0, damaged = 0;                          // by power
  for (auto& force : player.data.stData.stForce.vForce)
    if (auto* ship = tables::ship_ship.find(force.nExlID))
      flies += int64_t(ship->Pow) * force.nAlive, damaged += int64_t(ship->Pow) * force.nInjured;
  return damaged * part > flies || missesDamaged(player);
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
  if (deed == Deed::Researched)
    return std::ranges::any_of(tables::technology_index,
                               [&](auto& unit) { return player.knownLevel(unit.id) < unit.MaxLevel; });
  if (deed == Deed::Donated && all.stBasic.nGangID)
    return std::ranges::any_of(alliance(player.world, all.stBasic.nGangID).technologies, nextLevel);
  return deed != Deed::BuiltTraps || traps(player) < all.stBasic.nTrapCapicy;  // nobody takes one away again
}

Way wayTo(const Player& player, const tables::task_taskRow& quest) {
  auto& all = player.data.stData;
  auto wayIf = [](bool isOpen) { return isOpen ? Way::Open : Way::Blocked; };
  if (quest.Type == quests::Repair) return wayIf(wayInBase(player, quest) == Way::Open);  // nobody saves for it
  if (quests::groundOf(quest.Type) == quests::Ground::base) return wayInBase(player, quest);
  if (quests::groundOf(quest.Type) == quests::Ground::none) return Way::Open;
  if (!canSetOut(player, quest)) return Way::Blocked;
  bool isFleetFree = int(all.stTroop.vTroop.size()) < all.stBasic.nTroopOutNum;
  switch (quest.Type) {
    case quests::Hunt: return wayIf(isFleetFree && canBeatAliens(player, quest.X));
    case quests::Gather: return wayIf(all.stTroop.vTroop.empty());  // else one is at it
    case quests::WinLevel:
      return wayIf(tables::dungeon_dungeon.find(all.stDun.nCurDunID) &&
                   canWin(player, all.stDun.nCurDunID, shipsAtHome(player)));
  }
  return wayIf(isFleetFree);
}

int64_t heldUpUntil(const Player& player, const tables::task_taskRow& quest) {
  constexpr int64_t never = INT64_MAX;
  if (quest.Type == quests::Produce) return never;  // an order of ships is no news, and the next one follows
  auto place = quests::placeInBase(player, quest.Type, quest.X);
  if (!place) return never;
  int64_t first = never;
  for (auto kind : {Upgrade, Research, Repair})
    if (auto* work = player.countdown(kind, place->position); work && !work->over) first = std::min(first, work->end());
  return first == never ? never : first + place->comesFirst;  // after the quest for that work itself
}

}  // namespace server
