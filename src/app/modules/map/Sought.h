#pragma once
#include <optional>

#include "src/app/modules/map/MapTile.h"

class MapRegion;

/// What a quest asks for: aliens of a level, or a resource that lies free.
struct Sought {
  int aliens = 0, resource = -1;
};
/// For whoever opens the star map: the nearest one is shown, with what can be done there.
inline std::optional<Sought> soughtOnMap;

std::optional<TilePos> nearest(const MapRegion&, const Sought&, TilePos from);
