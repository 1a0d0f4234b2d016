#pragma once
#include <span>

#include "src/app/modules/map/MapRegion.h"

/// Which parts of the tile menu show.
namespace menuSets {
using Names = std::span<const char* const>;

struct Viewer {
  bool ownZone = true;  // else he only looks
  bool inAlliance = false;
};
Names ofTile(const MapTile&, Whose base, Viewer);  // the second counts for bases

enum class Fleet { out, back, others };
Names ofMarch(Fleet, bool scouts, Viewer);
}  // namespace menuSets
