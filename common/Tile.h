#pragma once

/// A tile of the star map; on the wire it is x * 10000 + y. What covers four tiles is known by the one with the largest
/// x and y.
struct TilePos {
  static constexpr int side = 1000;  // tiles of the map
  int x = 0, y = 0;
  constexpr TilePos() = default;
  constexpr TilePos(int x, int y) : x(x), y(y) {}
  constexpr explicit TilePos(int position) : x(position / 10000), y(position % 10000) {}
  constexpr int position() const { return x * 10000 + y; }
  constexpr bool isOnMap() const { return x >= 0 && y >= 0 && x < side && y < side; }
  constexpr bool coversAsFour(TilePos t) const { return t.x >= x - 1 && t.x <= x && t.y >= y - 1 && t.y <= y; }
  bool operator==(const TilePos&) const = default;
};
