#pragma once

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
  LostToAliens,
  WonBattle,  // of the campaign
  LostBattle,
};
