#pragma once
#include <array>
#include <optional>
#include <vector>

#include "engine/core/Geometry.h"
#include "src/app/modules/map/MapTile.h"

/// Where things lie on the star map, and what of it is seen. Points are the map's own, from its lower left corner.
namespace mapMath {

inline constexpr Vec2 tile{256, 128};               // of the box around one
inline constexpr Vec2 size = tile * TilePos::side;  // of the map

/// The tile at a point, as the server counts them: one further, from the tile's upper corner.
TilePos computeCoord(Vec2 onMap);
TilePos tileAt(Vec2 onMap);  // exactly that one
Vec2 centreOf(TilePos);

/// A base or a wormhole covers four tiles and is known by the first of these, with the largest x and y.
constexpr std::array<TilePos, 4> covered(TilePos anchor) {
  return {anchor, {anchor.x - 1, anchor.y}, {anchor.x, anchor.y - 1}, {anchor.x - 1, anchor.y - 1}};
}
Vec2 middleOfFour(TilePos anchor);

/// The nearest point to the wanted one that may lie in the stage's lower left corner. Each tile can stand in the
/// stage's middle, with room for its menu.
Vec2 cameraCorner(Vec2 wanted);

/// The map's edge: on which tiles in view it lies, and how the picture of the lower left one is turned there.
struct Border {
  TilePos tile;
  Vec2 mirror;
};
std::vector<Border> borderIn(Rect view);

/// Points at the player's base from the edge of the stage.
struct Arrow {
  Vec2 pos;
  float rotation = 0;       // degrees clockwise; 0 points to the right
  bool upsideDown = false;  // its text is to be turned back
};
/// `base`: from the middle of the stage. None: it is in view.
std::optional<Arrow> arrowTo(Vec2 base);

}  // namespace mapMath
