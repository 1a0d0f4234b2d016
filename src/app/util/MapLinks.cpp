#include "src/app/util/MapLinks.h"

#include <cmath>

#include "src/app/Events.h"
#include "src/app/util/Navigation.h"
#include "src/framework/Widgets.h"

namespace utils {

TilePos computeCoord(Vec2 onMap) {
  float x = onMap.x / 256 - 500, y = 1000 - onMap.y / 128;  // the map is 1000 tiles wide, and 0 0 lies at its top
  return {int(std::ceil(y + x)), int(std::ceil(y - x))};
}

TilePos tileAt(Vec2 onMap) { return computeCoord(onMap + Vec2{0, 128}); }
Vec2 centreOf(TilePos tile) { return {128.f * float(1000 + tile.x - tile.y), 64.f * float(1999 - tile.x - tile.y)}; }

void gotoTile(TilePos tile) {
  clearViews();
  auto* layer = screens().layer();
  bool open = layer && className(typeid(*layer)) == ScreenOf<ResMapLayer>::name;
  if (open || gotoLayer<ResMapLayer>()) return eventMgr->sendMessage(GOTO_TILE, tile);
  gotoLayer<MainCityLayer>();  // there the map leads back to, whatever was open
  pushLayer<LoadingLayer>(MapEntry{.mainPos = tile, .clickPos = true});
}

void loadStarMap() {
  for (auto* picture : {"map/png/starmap.png", "map/png/map_ship0.png", "ui/Texture/world_map.png",
                        "map/png/starmap_bg.png", "battle/scene/battle_bg_star.png"})
    pictures::load(picture);
}

void addPosListenr(Text& label, TilePos tile, std::function<void()> before) {
  label.setText("X: " + std::to_string(tile.x) + " Y: " + std::to_string(tile.y));
  registerButtonCallBack(label, [tile, before = std::move(before)] {
    if (before) before();
    gotoTile(tile);
  });
}

}  // namespace utils
