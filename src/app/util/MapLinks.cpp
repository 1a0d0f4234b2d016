/*
 * Leads from coordinates in the interface to a tile on the star map. A label prepared by
 * addPosListenr calls gotoTile when tapped, which closes the popups and then either tells an open
 * map about the tile or opens one through the loading layer.
 */
#include "src/app/util/MapLinks.h"

#include <cmath>

#include "src/app/Events.h"
#include "src/app/layers/base/Screens.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/util/Navigation.h"
#include "src/framework/Widgets.h"

namespace utils {

void gotoTile(TilePos tile) {
  clearViews();
  auto* layer = screens().layer();
  bool open = layer && className(typeid(*layer)) == ScreenOf<ResMapLayer>::name;
  // A message is enough when the map is on top or gotoLayer has reached it. Otherwise the tile
  // travels in the MapEntry.
  if (open || gotoLayer<ResMapLayer>()) return eventMgr->sendMessage(GOTO_TILE, tile);
  gotoLayer<MainCityLayer>();  // there the map leads back to, whatever was open
  pushLayer<LoadingLayer>(MapEntry{.mainPos = tile, .clickPos = true});
}

void loadStarMap() {
  for (auto* picture : {"map/png/starmap.png", "map/png/map_ship0.png", "ui/Texture/world_map.png",
                        "map/png/starmap_bg.png", "battle/scene/battle_bg_star.png"})
    pictures::load(picture);
}

std::string coordinates(TilePos tile) { return "X: " + std::to_string(tile.x) + " Y: " + std::to_string(tile.y); }

void addPosListenr(Text& label, TilePos tile, std::function<void()> before) {
  label.visible = tile != TilePos();  // nobody knows where an unknown fleet comes from
  label.setText(coordinates(tile));
  registerButtonCallBack(label, [tile, before = std::move(before)] {
    // Comes first, while the views and the layer are still as they were at the tap.
    if (before) before();
    gotoTile(tile);
  });
}

}  // namespace utils
