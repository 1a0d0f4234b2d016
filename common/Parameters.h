#pragma once
#include <algorithm>

#include "gen/tables/para_client_client.h"
#include "gen/tables/para_para.h"

/// The numbers by which the game runs, and no other home for them: whoever balances the tables changes both sides.
namespace para {

/// Rows of para_para.
enum Parameter {
  WallRepairShare = 2,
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
  ZoneName,
  ChatLinesKept,
  MailsKept,
  MailSeconds,
  FirstShips = 71,
  FirstItems,
  NamePrice,
  FirstRobotSeconds = 75,
  NextOnlineRoundSeconds = 77,
  ShortAbsence,
  WelcomeGift,
};

/// Rows of para_client_client, by `getParaValue` and `getParaList`.
enum ClientParameter {
  WallRepairPause = 1,
  WallFirePrice,
  WallRepairPrice,
  CrystalLevel,  // of the command centre, from which on a resource can be had
  ElectricityLevel,
  GasLevel,
  AntimatterLevel,
  WishesADay,
  MerchantLevel,
  RescuePrice = 13,
  TimePrices,
  ResourcePrices,  // and of gas and antimatter; three rows on for how much of it
  RelocationPrice = 28,
  ShieldWeight = 44,  // times the next row
  JobMatch = 46,      // how well a job does against jobs 1 to 4; a row for each job
  AllianceNamePrice = 59,
  AllianceBadgePrice,
  AllianceTagPrice,
  FreeAllianceLevel = 63,
  AlliancePrice,
  TurretMaterialPrices = 67,  // by the dozen, and in the next row how much each is
  HallMaterialPrices = 69,
  MaterialPacks = 71,
  RescueLevel,
  LeaderDistance,  // tiles
  FreighterSpeed,
  RatingLevel,
  RankingLevel,
};

constexpr int fightSeconds = 11;  // for so long a fight is shown before the fleet turns back. No table has it

/// So many ships bring all that is to be found in a wormhole, fewer of them a part.
constexpr int explorers(int fullMarch) { return std::max(1, fullMarch / 2); }

inline int parameter(Parameter id) { return tables::para_para[id].Value; }
inline const std::vector<tables::Pair>& parameterList(Parameter id) { return tables::para_para[id].Vector; }
inline const std::string& parameterText(Parameter id) { return tables::para_para[id].String; }

}  // namespace para

namespace utils {

inline int getParaValue(int row) { return tables::para_client_client[row].Value; }
inline const std::vector<int>& getParaList(int row) { return tables::para_client_client[row].Vector; }

/// How far from his leader a member may move his Base, in tiles, if the nearest free place is so far from him.
inline double leaderReach(double nearest) { return std::max<double>(getParaValue(para::LeaderDistance), 2 * nearest); }

}  // namespace utils
