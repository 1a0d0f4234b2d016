/*
 * Draws the game servers as a grid of star zones in a view that can be dragged, with lines between
 * neighbours. The grid fixes the size of the map, and placeOf() gives the position that the zones,
 * the lines and the opening camera all use. A tap notes the chosen zone in both _asked and
 * handOver.nowServerID and asks the server to enter it. When the answer comes and the two still
 * agree, this screen and the one below it go away.
 */
#include "gen/protocol/session.h"
#include "gen/Texts.h"
#include "src/app/config/mapConfig.h"
#include "src/app/config/uiMap.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/GlobalVar.h"
#include "src/app/HandOver.h"
#include "src/app/layers/map/MapScenery.h"
#include "src/app/layers/map/MapThing.h"
#include "src/app/layers/map/Painted.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/layers/map/Zones.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/ServerGrid.h"

namespace {
using namespace uiConfig;
constexpr Vec2 cell{worldMapWidth, worldMapHeight}, margin{jiangeWidth, jiangeHeight};

// A single zone fills just the stage. Otherwise it is one cell per zone each way plus a margin on
// both sides, so a side of 3 gives 3 cells and 2 margins.
Vec2 sizeOf(const ServerGrid& grid) { return grid.side == 1 ? display::size : cell * float(grid.side) + margin * 2; }
}  // namespace

/// All game servers as a grid of star zones. A tap shows that zone on the star map.
class WorldMapLayer : public BasicLayer {
public:
  WorldMapLayer()
      : _grid(utils::getServerList(store().serverList.vItem)), _view(make<MapView>(-1, makeMap(_grid), ways(_grid))) {
    noScaleAnim = true;
    isFull = true;
    mask.visible = false;
    make<Backdrop>(-2, &_view).covers = true;
    initUI("ui/Layer/servermap_minimap.xml");
    onRelease("Button_back", [this] { close(); });
    fill();
    auto [row, col] = utils::getRowAndCol(_grid, GlobalVar->ConnectServerID);
    // A negative row means the player's server isn't in the grid, and the camera then starts in
    // the middle of the map.
    _view.show(_view.framed(row < 0 ? _view.map.size * .5f : placeOf(row, col)));

    listen(onSCEnterServerResp, [this] {
      if (handOver.nowServerID != _asked) return;  // somebody else has asked
      close();
      utils::popLayer();  // the minimap of the last zone
    });
  }

private:
  static std::shared_ptr<Node> makeMap(const ServerGrid& grid) {
    auto map = std::make_shared<Node>();
    map->size = sizeOf(grid);
    return map;
  }
  static MapView::Ways ways(const ServerGrid& grid) {
    Vec2 size = sizeOf(grid);
    return {
        .limit = MapView::inside({0, 0, size.x, size.y}), .flingTime = mapConfig::scrollSpeedTime, .flingGrows = false};
  }
  Vec2 placeOf(int row, int col) const {
    if (_grid.side == 1) return display::centre;
    // Gives the centre of a cell. Rows and columns count from 1, with row 1 at the top while y
    // grows upwards: on a side of 3, row 1 and column 1 lie 0.5 cells across and 2.5 up, and row 3
    // lies 0.5 up.
    return margin + cell * Vec2{float(col) - .5f, float(_grid.side - row) + .5f};
  }

  void fill() {
    auto& form = ui("server_node");
    // The node from the layout serves only as a pattern. It stays hidden, and each copy has to be
    // made visible again.
    form.visible = false;
    // The lines go on layer 0 and the zones on layer 1, so the lines pass beneath the stars.
    _view.map.make<Painted>(0, [this](Canvas& canvas) { drawLinks(canvas); });
    for (int row = 1; row <= _grid.side; row++)
      for (int col = 1; col <= _grid.side; col++) {
        auto* zone = _grid.find(row, col);
        // The grid may have gaps, and these stay empty.
        if (!zone) continue;
        auto& shown = _view.map.add(form.clone(), 1);
        shown.visible = shown.contained = true;
        shown.pos = placeOf(row, col);
        auto& star = ui<Image>(shown, "Image_starzone");
        star.setFrame(planet(unsigned(zone->ID)) + ".png");
        star.touchable = star.passTouches = true;  // the grid is dragged by it, too
        star.onRelease = [this, id = zone->ID] {
          // The star also gets the release that ends a drag, which must not change the zone.
          if (!_view.isTap()) return;
          handOver.nowServerID = _asked = id;  // at once: the answer may find him on the map
          networkManager->send2Socket(CSEnterServerReq{.nID = id});
        };
        zones::showFlag(ui<Image>(shown, "Image_flag"), *zone);
        ui<Text>(shown, "Text_server").setText(zone->sGang + "#" + zone->sName);
        ui<Text>(shown, "Text_king").setText(texts::LordNoneTips());
        ui(shown, "Image_here").visible = zone->ID == handOver.nowServerID;
      }
  }

  void drawLinks(Canvas& canvas) {
    for (int row = 1; row <= _grid.side; row++)
      for (int col = 1; col <= _grid.side; col++) {
        // Each zone looks only to the row before and the column after, so a pair of neighbours is
        // joined once. Drawn twice, the half-transparent line would look denser. Both ends must
        // exist.
        auto link = [&](int toRow, int toCol) {
          if (_grid.find(row, col) && _grid.find(toRow, toCol))
            canvas.line(placeOf(row, col), placeOf(toRow, toCol), 4, {0x5C, 0xC8, 0xFF, 110});
        };
        link(row - 1, col);
        link(row, col + 1);
      }
  }

  const ServerGrid _grid;
  MapView& _view;
  int _asked = 0;
};
OPENS(WorldMapLayer);
