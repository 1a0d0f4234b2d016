#include "src/app/modules/map/mapMath.h"

#include <numbers>

#include "src/app/config/mapConfig.h"

namespace mapMath {

TilePos computeCoord(Vec2 onMap) {
  float x = onMap.x / 256 - 500, y = 1000 - onMap.y / 128;  // the map is 1000 tiles wide, and 0 0 lies at its top
  return {int(std::ceil(y + x)), int(std::ceil(y - x))};
}

TilePos tileAt(Vec2 onMap) { return computeCoord(onMap + Vec2{0, 128}); }
Vec2 centreOf(TilePos tile) {
  return {128 * (1000 + float(tile.x) - float(tile.y)), 64 * (1999 - float(tile.x) - float(tile.y))};
}

Vec2 middleOfFour(TilePos anchor) { return centreOf(anchor) + Vec2{0, tile.y / 2}; }

Vec2 cameraCorner(Vec2 wanted) {
  constexpr float first = 4.01f, last = 1005;  // the tile in that corner, counted from the map's upper corner
  float across = wanted.x / tile.x, up = wanted.y / tile.y;
  float x = std::clamp(500 + across - up, first, last), y = std::clamp(1500 - across - up, first, last);
  return {tile.x * (x - y + 1000) / 2, tile.y * (2000 - x - y) / 2};
}

std::vector<Border> borderIn(Rect view) {
  std::vector<Border> all;
  // Along each edge tiles lie half a tile apart, so that only as many come into question as the view is wide.
  constexpr int last = TilePos::side - 1;
  auto edge = [&](auto tileAt, Vec2 mirror) {
    int steps = int(view.width / (tile.x / 2)) + 3, left = int(std::floor(view.x / (tile.x / 2)));
    for (int i = left - 2; i < left + steps; i++) {
      TilePos t = tileAt(i);
      Vec2 corner = centreOf(t) - tile * .5f;
      if (t.isOnMap() && view.meets({corner.x, corner.y, tile.x, tile.y})) all.push_back({t, mirror});
    }
  };
  edge([](int i) { return TilePos{0, last - i}; }, {1, -1});         // upper left
  edge([](int i) { return TilePos{i - last, 0}; }, {-1, -1});        // upper right
  edge([](int i) { return TilePos{i, last}; }, {1, 1});              // lower left
  edge([](int i) { return TilePos{last, 2 * last - i}; }, {-1, 1});  // lower right
  return all;
}

std::optional<Arrow> arrowTo(Vec2 base) {
  constexpr float bars = 150, middle = 50;  // what lies above and below hides the map; the free part's middle
  constexpr Vec2 half{
      display::width / 2,
      (display::height - bars - mapConfig::screen_arrow_Bottom_diff - mapConfig::screen_arrow_top_diff) / 2};
  if (std::abs(base.x) <= half.x && std::abs(base.y - middle) <= half.y) return {};
  Vec2 way = base * (1 / base.length());
  float toSide = way.x == 0 ? 1e9f : half.x / std::abs(way.x), toEnd = way.y == 0 ? 1e9f : half.y / std::abs(way.y);
  float degrees = std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>;
  return Arrow{display::centre + way * std::min(toSide, toEnd), -degrees, std::abs(degrees) > 90};
}

}  // namespace mapMath
