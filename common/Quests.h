#pragma once
// What quests and the missions of the day ask for.

namespace quests {

/// `Type` of task_task, with its X and Y.
enum Type {
  Upgrade = 1,  // the best building of type X to level Y
  Build,        // Y buildings of type X
  Produce,      // Y ships or traps of kind X
  WinAttacks,   // Y, on bases
  Collect,      // Y from the base's own buildings of type X
  GrowBase,     // to level Y
  HoldBase,     // against Y attacks
  HuntAny,      // Y aliens
  Hunt,         // Y aliens of level X or above
  JoinAlliance,
  HelpAllies,     // Y times
  Donate,         // Y times
  Gather = 14,    // Y on the star map, of what buildings of type X yield
  UpgradeSecond,  // the second best building of type X to level Y
  Research,       // unit X to level Y
  WinLevel = 20,  // X of the campaign
  Repair,         // most of the damaged ships; it is asked for again and again
};

/// Where a quest of that type is done, as far as one can be led there.
enum class Ground { none, base, starMap, campaign };
constexpr Ground groundOf(int type) {
  if (type == WinLevel) return Ground::campaign;
  if (type == WinAttacks || type == Hunt || type == Gather) return Ground::starMap;
  bool inBase = type == Upgrade || type == Build || type == Produce || type == UpgradeSecond || type == Research ||
                type == Repair;
  return inBase ? Ground::base : Ground::none;
}

/// It is of the line that players see one at a time: those ids begin with 1.
constexpr bool isRecommended(int quest) {
  while (quest >= 10) quest /= 10;
  return quest == 1;
}

}  // namespace quests

/// What players do that quests and daily missions count. The first are the missions' kinds: `DailyTaskType` of
/// dailymission_dailymission. `what` tells them apart: a ship, a resource, a place or a level.
enum class Deed {
  HelpedAlly = 1,
  MetCargoShip,
  Wished,
  BuiltShips,  // of a type
  Upgraded,    // a building's place
  RepairedShips,
  Donated,
  Gathered,  // a resource on the star map
  Researched,
  BeatAliens,  // of a level
  Traded = 13,
  Reinforced,
  BoughtFromMerchant,
  UsedResources,  // a resource
  BoostedMine,    // a resource
  SignedIn,
  BuiltTraps,  // of a type
  Collected,   // a resource from the base's own buildings
  WonAttack,
  HeldBase,
  HeldPoint,  // a resource point
  LostAttack,
  LostDefense,
  LostShips,
  Scouted,
  Explored,  // a wormhole
  Rescued,   // somebody has been sent for
};
