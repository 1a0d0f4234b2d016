#pragma once
#include "common/Buildings.h"
#include "gen/tables/building_data_building_order.h"
#include "server/Player.h"

namespace server {

using namespace buildings;
using BuildingRow = buildings::Row;

/// Every building that stands: (place, its row).
template <class F>
void eachBuilding(const Player& player, F visit) {
  for (auto& place : tables::building_data_building_order)
    if (int level = player.levelAt(place.id))
      if (auto* row = buildings::row(place.building_type, level)) visit(place.id, *row);
}
/// A value of all that stand of a type together.
inline int64_t sum(const Player& player, Type type, int BuildingRow::*value) {
  int64_t all = 0;
  eachBuilding(player, [&](int, auto& row) { all += row.building_type == type ? row.*value : 0; });
  return all;
}

/// What is in a mine's own store now, and what all mines of a resource have ever made (mines.cpp).
int64_t stored(const Player&, const ResBuItem& mine);
int64_t madeSoFar(const Player&, int resource);
Refusal rentRobot(Player&, int64_t seconds);  // upgrades.cpp

}  // namespace server
