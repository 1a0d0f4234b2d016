#pragma once

/// What technologies, items and buffs raise: rows of Enhance_data. Per job means one row for each of the four jobs, the
/// first of them named.
namespace enhance {

enum Effect {
  MarchSize = 1001,
  Marches,
  TrainingOrderSize,
  TrainingSpeed,
  TrainingCost,
  MarchingSpeed,
  ScoutingSpeed,
  ShipAttack = 1009,   // per job
  ShipDefense = 1013,  // per job
  ShipLife = 1017,     // per job
  AttackOnBases = 1021,
  Plunder,
  AttackersAttack,
  AttackersDefense,
  AttackOnPoints = 1028,
  DefenseOnPoints,
  BaseDefense = 2001,
  TrapAttack,
  TrapSpeed,
  TrapRoom,
  OneTrapsAttack = 2006,  // per job, of traps
  DefendersAttack = 2010,
  DefendersDefense,
  Reinforcements = 2018,
  TurretAttack = 2020,
  TurretSpeed,
  FirstAid,
  BuildingSpeed = 3001,
  ResearchSpeed,
  UpkeepSaved = 3004,
  Cargo,
  RepairRoom,
  RepairRoomShare,
  RepairSpeed,
  RepairCost,
  SpeedToAliens,
  AttackOnAliens,
  EnergyRecovery,
  CrystalIncome = 4001,
  CrystalGathering,
  ElectricityIncome,
  ElectricityGathering,
  GasIncome,
  GasGathering,
  AntimatterIncome,
  AntimatterGathering,
  CreditsGathering,
  DepotRoom,
  DepotRoomShare,
  // Of an alliance's technologies
  AllianceMembership = 5001,
  RalliedFleets,
  RalliedNumber,
  TrapsSaved,
  HelpingTime,
  ShipDamage,  // per job
  AllianceResearchSpeed = 5010,
  RallySpeed,
  AllianceDepotRoom,
  TradeLoad,
  TradeSpeed,
  AllianceReinforcements,
  HelpingTimes,
  AllianceTrapSpeed = 5018,
  DoubleDonation,
  MoreForDonations,
  ReinforcedDefense,
  ReinforcementSpeed,
  UnitedAttack,
  // Of items
  CrystalByItem = 9001,
  ElectricityByItem,
  GasByItem,
  AntimatterByItem,
  GatheringByItem = 9006,
  UpkeepByItem,
  AttackByItem,
  DefenseByItem,
  MarchSizeByItem,
};

}  // namespace enhance
