#pragma once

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
  Credits = 60,
  Experience,
  Energy,
  Honor,
  Crate,
};

}  // namespace items
