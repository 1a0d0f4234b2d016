#pragma once
#include "common/Tile.h"
#include "engine/ui/Widget.h"

namespace utils {

/// Shows that tile and its menu on the star map, which is opened if need be. All popups close.
void gotoTile(TilePos);
/// A worker reads its pictures, so that it opens at once.
void loadStarMap();
std::string coordinates(TilePos);  // "X: 12 Y: 34"
/// The label shows the coordinates, and a tap leads there. `before`: mostly the screen closes itself.
void addPosListenr(Text& label, TilePos, std::function<void()> before = {});

}  // namespace utils
