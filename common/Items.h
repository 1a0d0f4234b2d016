#pragma once
#include "gen/ProtocolConst.h"

namespace items {

/// What an item does: `item_paratype` of items_Item. How much of it stands in `para_changenum`.
enum Kind {
  Electricity = 1,
  Gas = 3,
  Crystal,
  Antimatter,
  AnySpeedUp = 21,
  BuildingSpeedUp,
  RepairSpeedUp,
  ResearchSpeedUp,
  ShipSpeedUp,
  TrapSpeedUp,
  MarchSpeedUp,
  ElectricityBoost = 31,  // of a mine
  GasBoost = 33,
  CrystalBoost,
  AntimatterBoost,
  PeaceShield = 38,  // and other buffs of the base up to 45
  Recall = 51,       // of a fleet
  RobotRent,
  RandomRelocation,
  NameChange = 57,
  PortraitChange,
  Credits = 60,
  Experience,
  Energy,
  Honor,
  Crate,
  Supplies,  // opened when they are given
};

/// Items that screens and rules ask for by number.
enum Item { BaseRelocation = 14001, AllianceRelocation = 14003, NewName, NewPortrait = 14007 };

/// The resource that an item of this kind holds; -1 for other items.
constexpr int resourceIn(int kind) {
  switch (kind) {
    case Electricity: return GAME_RESOURCE_TYPE_ELEC;
    case Gas: return GAME_RESOURCE_TYPE_GAS;
    case Crystal: return GAME_RESOURCE_TYPE_CRYSTAL;
    case Antimatter: return GAME_RESOURCE_TYPE_ANTIMASTER;
    default: return -1;
  }
}

}  // namespace items

/// What players get beside items and resources, which come under numbers of their own.
namespace rewards {
enum Code { Honor = 5, Credits = 100, OldExperience = 102, Experience = 104 };
}
