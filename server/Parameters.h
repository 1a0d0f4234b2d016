#pragma once
#include "gen/tables/para_para.h"

namespace server {

/// The numbers by which the game runs: rows of para_para.
enum Parameter {
  WallRepairPause = 1,
  WallRepairShare,
  WallFireSeconds,
  WallFireShare,
  FreeSeconds,
  FirstCrystal,
  FirstElectricity,
  FirstCredits,
  MostEnergy,
  EnergySeconds,
  FirstShieldSeconds,
  FirstFleets,
  FirstFleetSize,
  TrainingOrder,
  TrapOrder,
  FirstTrapRoom,
  RobotPrice,
  RobotLeastDays,
  RescuesADay,
  PaidWishesADay,
  FirstWishPrice,
  WishPriceStep,
  MerchantFlushPrice,
  MerchantSeconds,
  DamagedAway,
  DamagedAtHome,
  LootShare,
  SecondsPerTile = 29,
  ScoutSpeed,
  FightEnergy,
  AliensPause,
  PointPause,
  AllianceMembers = 36,
  DonationsInARow = 38,
  DonationPause,
  ChatLinesKept = 41,
  MailsKept,
  MailSeconds,
  AllianceNamePrice = 59,
  AllianceBadgePrice,
  AllianceTagPrice,
  FirstShips = 71,
  FirstItems,
  NamePrice,
  FirstRobotSeconds = 75,
  NextOnlineRoundSeconds = 77,
  ShortAbsence,
  WelcomeGift,
};

inline int parameter(Parameter id) {
  auto* row = tables::para_para.find(id);
  return row ? row->Value : 0;
}
inline std::vector<tables::Pair> parameterList(Parameter id) {
  auto* row = tables::para_para.find(id);
  return row ? row->Vector : std::vector<tables::Pair>();
}

}  // namespace server
