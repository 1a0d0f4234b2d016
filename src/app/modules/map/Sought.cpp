/*
 * Searches a region's aliens and resource points for the closest tile that fits what is sought.
 */
#include "src/app/modules/map/Sought.h"

#include <cmath>

#include "gen/tables/map_monster_map_monster.h"
#include "gen/tables/map_resource_data.h"
#include "src/app/modules/map/MapRegion.h"

std::optional<TilePos> nearest(const MapRegion& region, const Sought& sought, TilePos from) {
  std::optional<TilePos> best;
  auto away = [from](TilePos tile) { return std::hypot(tile.x - from.x, tile.y - from.y); };
  auto offer = [&](int position) {
    auto tile = TilePos(position);
    // Distance is counted in tiles, not in points of the map. Of two equally near tiles the first
    // one offered stays; without a match the result is empty.
    if (!best || away(tile) < away(*best)) best = tile;
  };
  for (auto& [position, alien] : region.monsters) {
    auto* row = tables::map_monster_map_monster.find(alien.nID);
    if (row && row->map_monsterlv == sought.aliens) offer(position);
  }
  for (auto& [position, point] : region.points) {
    auto* row = tables::map_resource_data.find(point.nID);
    if (row && row->mapres_type == sought.resource && point.sName.empty()) offer(position);
  }
  return best;
}
