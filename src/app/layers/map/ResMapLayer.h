#pragma once
#include "src/app/layers/map/MapObjects.h"
#include "src/framework/BasicLayer.h"
#include "src/framework/MapView.h"

class BaseMove;
class MapGuide;
class MapMarchBars;
class MapMarches;
class MapMenu;

inline constexpr Event<TilePos> SHOW_TILE{"SHOW_TILE"};  // to the open star map, which opens no menu there

/// The star map, which all players share, and the bars around it. Each part owns what it shows.
class ResMapLayer : public BasicLayer {
public:
  explicit ResMapLayer(const MapEntry&);
  ~ResMapLayer() override;

  MapRegion region;  // what the server has told of it
  MapView& view;     // the camera; `view.map` holds the layers of mapLayer
  std::unique_ptr<MapObjects> objects;
  std::unique_ptr<MapMarches> marches;
  std::unique_ptr<MapMenu> menu;       // what can be done on a tile
  std::unique_ptr<BaseMove> baseMove;  // the player's base, as it would stand elsewhere
  std::unique_ptr<MapGuide> guide;

  TilePos middle() const;  // the tile in the middle of the stage
  void gotoTile(TilePos, bool opensMenu = false);
  /// Flies there.
  void scroll2Pos(TilePos, std::function<void()> done = {});
  void showOwnZone();  // the player's, before what stands there is shown
  void goHome();       // to the player's base itself
  void shake();
  std::vector<Rect> over();  // where fleets and buttons stand over the sky, between the bars

private:
  void onEnter() override;
  void onExit() override;
  void onCleanup() override;
  void bind();
  void update(float dt);
  void pointHome();
  void clearNames();
  void follow();
  TilePos home() const;

  MapEntry _entry;  // what still waits to be shown
  std::optional<TilePos> _middle;
  int _distance = -1;
  MapMarchBars* _bars = nullptr;
};
