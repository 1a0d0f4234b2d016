#include "src/app/modules/map/mapMath.h"

#include <numbers>

#include "src/app/config/mapConfig.h"
#include "src/app/util/MapLinks.h"

namespace mapMath {

Vec2 middleOfFour(TilePos anchor) { return utils::centreOf(anchor) + Vec2{0, tile.y / 2}; }

Vec2 cameraCorner(Vec2 wanted) {
  constexpr float first = 4.01f, last = 1005;  // the tile in that corner, counted from the map's upper corner
  float across = wanted.x / tile.x, up = wanted.y / tile.y;
  float x = std::clamp(500 + across - up, first, last), y = std::clamp(1500 - across - up, first, last);
  return {std::max(0.f, tile.x * (x - y + 1000) / 2), std::max(0.f, tile.y * (2000 - x - y) / 2)};
}

std::vector<Border> borderIn(Rect view) {
  std::vector<Border> all;
  // Along each edge tiles lie half a tile apart, so that only as many come into question as the view is wide.
  auto edge = [&](auto tileAt, Vec2 mirror) {
    int steps = int(view.width / (tile.x / 2)) + 3, left = int(std::floor(view.x / (tile.x / 2)));
    for (int i = left - 2; i < left + steps; i++) {
      TilePos t = tileAt(i);
      Vec2 corner = utils::centreOf(t) - tile * .5f;
      if (isOnMap(t) && view.meets({corner.x, corner.y, tile.x, tile.y})) all.push_back({t, mirror});
    }
  };
  edge([](int i) { return TilePos{0, side - 1 - i}; }, {1, -1});             // upper left
  edge([](int i) { return TilePos{i - side + 1, 0}; }, {-1, -1});            // upper right
  edge([](int i) { return TilePos{i, side - 1}; }, {1, 1});                  // lower left
  edge([](int i) { return TilePos{side - 1, 2 * side - 2 - i}; }, {-1, 1});  // lower right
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
