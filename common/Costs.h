#pragma once
#include "common/Amounts.h"
#include "gen/tables/building_data_building_data.h"
#include "gen/tables/ship_ship.h"
#include "gen/tables/technology_data.h"

/// What a row of a table asks for: an upgrade, a research, or a thousand ships or traps.
inline Amounts costsOf(const tables::building_data_building_dataRow& level) {
  return amounts(level.build_crystalcost, level.build_elecost, level.build_gascost, level.build_anticost);
}
inline Amounts costsOf(const tables::technology_dataRow& level) {
  return amounts(level.Crys, level.Solar, level.Gas, level.Am);
}
inline Amounts costsOf(const tables::ship_shipRow& ship) {
  return amounts(ship.crystal_cost, ship.elec_cost, ship.gas_cost, ship.am_cost);
}
inline Amounts repairCostsOf(const tables::ship_shipRow& ship) {
  return amounts(ship.crystal_recost, ship.elec_recost, ship.gas_recost, ship.am_recost);
}
