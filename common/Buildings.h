#pragma once
#include <algorithm>

#include "gen/ProtocolConst.h"
#include "gen/tables/building_data_building_data.h"
#include "gen/tables/building_data_building_order.h"

/// The kinds of building, and the places of those that there is one of.
namespace buildings {

enum Type {
  CrystalMine = 1,
  SolarPlant,
  GasRefinery,
  AntimatterCollector,
  RepairStation,
  CommandCenter,
  Depot,
  InterceptorDock,
  FrigateDock,
  CruiserDock,
  DestroyerDock,
  SupplyDepot,
  RadarStation,
  DefenseTurret,
  Market,
  HallOfWar,
  Embassy = 18,
  DefenseCenter,
  Academy,
  EnergyShield = 22,
  AirdropPlatform,
  TeleportSite = 26,
  DockAddOn,
  ActivityCenter,
};
enum Place {
  FirstMinePlace = 1,
  FirstPlantPlace = 6,
  SecondPlantPlace,
  FirstRepairPlace = 21,
  CentrePlace = 26,
  DepotPlace,
  InterceptorDockPlace,
  FrigateDockPlace,
  SupplyDepotPlace = 32,
  RadarPlace,
  FirstTurretPlace,
  EmbassyPlace = 39,
  DefensePlace,
  AcademyPlace,
  WallPlace = 43,
  AirdropPlace,
  EventsPlace = 46,
  TeleportPlace,
};

/// Items that some levels need beside resources.
enum Material { TurretMaterial = 14009, HallMaterial };

using Row = tables::building_data_building_dataRow;
inline const Row* row(int type, int level) { return tables::building_data_building_data.find(type * 1000 + level); }
/// The same for what it gives: nothing when it does not stand yet.
inline const Row& valuesOf(int type, int level) { return tables::building_data_building_data[type * 1000 + level]; }

/// The building that has to stand before a place opens: its type, and its level; none for some.
inline tables::Pair buildingFor(const tables::building_data_building_orderRow& place) {
  return {place.unlock_requestbuilding, place.unlock_requestbuilding_lv};
}
/// The same, before it gets its next level.
inline tables::Pair buildingFor(const tables::building_data_building_orderRow& place, const Row& next) {
  if (next.building_lv == 1) return buildingFor(place);
  return {next.upgrade_requestbuilding, next.upgrade_requestbuildinglv};
}

/// The item that a level needs, and how many; none for most.
inline tables::Pair materialOf(const Row& level) {
  if (level.building_type == DefenseTurret) return {TurretMaterial, level.building_para3};
  if (level.building_type == HallOfWar) return {HallMaterial, level.building_para2};
  return {};
}

/// The building level that opens a ship or trap; null when none does.
const Row* unlockOf(int ship);
inline int makerOf(int ship) {  // the type of that building; 0 when nothing makes it
  auto* unlock = unlockOf(ship);
  return unlock ? unlock->building_type : 0;
}
/// The nearest level above this one that opens something, as its row tells: a ship or trap (`building_para1`) at the
/// docks and the Defense Center, a function (`building_des1`) at the Radar Station. Null when nothing is left.
const Row* nextUnlock(int type, int level);

/// What a mine makes in an hour, without what helps it.
inline int64_t madeAnHour(const Row& mine) { return int64_t(mine.building_para2) * 20 / (9 + mine.building_lv); }
/// What finds room in its store: of an hour at first, of two hours at level 10, of four at the last.
inline int64_t storeOf(const Row& mine) { return 2 * int64_t(mine.building_para2); }

constexpr bool isMine(int type) { return type >= CrystalMine && type <= AntimatterCollector; }
constexpr bool isDock(int type) { return type >= InterceptorDock && type <= DestroyerDock; }
/// What mines yield, in the order of their types. In this order resources are listed everywhere.
inline constexpr int resources[] = {GAME_RESOURCE_TYPE_CRYSTAL, GAME_RESOURCE_TYPE_ELEC, GAME_RESOURCE_TYPE_GAS,
                                    GAME_RESOURCE_TYPE_ANTIMASTER};
constexpr int resourceOf(int type) { return resources[type - CrystalMine]; }

}  // namespace buildings
