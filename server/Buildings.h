#pragma once
#include "gen/Tables.h"
#include "server/Player.h"

namespace server {

enum BuildingType {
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
};
/// Places of the buildings that there is one of.
enum Place { AcademyPlace = 41, AirdropPlace = 44, TeleportPlace = 47 };

using BuildingRow = tables::building_data_building_dataRow;

inline const BuildingRow* buildingRow(int type, int level) { return tables::building_data_building_data.find(type * 1000 + level); }
inline bool isMine(int type) { return type >= CrystalMine && type <= AntimatterCollector; }
inline bool isDock(int type) { return type >= InterceptorDock && type <= DestroyerDock; }
/// What a mine of this type yields.
inline int resourceOf(int type) {
  constexpr int resources[] = {GAME_RESOURCE_TYPE_CRYSTAL, GAME_RESOURCE_TYPE_ELEC, GAME_RESOURCE_TYPE_GAS, GAME_RESOURCE_TYPE_ANTIMASTER};
  return resources[type - CrystalMine];
}
inline Amounts amounts(int64_t crystal, int64_t electricity, int64_t gas, int64_t antimatter) {
  return {antimatter, crystal, electricity, gas, 0};
}

/// Every building that stands: (place, its row).
template <class F>
void eachBuilding(const Player& player, F visit) {
  for (auto& place : tables::building_data_building_order)
    if (int level = player.levelAt(place.id))
      if (auto* row = buildingRow(place.building_type, level)) visit(place.id, *row);
}
/// A value of all that stand of a type together.
inline int64_t sum(const Player& player, BuildingType type, int BuildingRow::*value) {
  int64_t all = 0;
  eachBuilding(player, [&](int, auto& row) { all += row.building_type == type ? row.*value : 0; });
  return all;
}

}  // namespace server
