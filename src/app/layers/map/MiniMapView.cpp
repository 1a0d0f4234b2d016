/*
 * Shows the whole zone as one small picture of the star map, on which a tap chooses where to go.
 * It opens close up at the spot where the star map's camera looks, and onEnter flies out to the
 * whole; touches count only after that flight. A tap on a tile or on the player's base ends in
 * leaveFor, which moves the star map, zooms in and closes. Points pass between the two maps by the
 * ratio of _mapSize to the picture's size.
 */
#include "gen/tables/rmap_create_algorithm_data.h"
#include "gen/Texts.h"
#include "src/app/config/uiMap.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/HandOver.h"
#include "src/app/layers/map/MapScenery.h"
#include "src/app/layers/map/Painted.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/layers/map/Zones.h"
#include "src/app/modules/map/mapMath.h"
#include "src/app/modules/map/MapRegion.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/ServerGrid.h"

/// The whole star zone at a glance. A tap leads there.
class MiniMapView : public BasicLayer {
public:
  MiniMapView(Vec2 place, Vec2 mapSize, Vec2 base, Callback<TilePos> go)
      : _picture(utils::loadWidget("ui/Node/minimap.xml")),
        _view(make<MapView>(-1, _picture, ways(_picture->size))),
        _mapSize(mapSize),
        _go(std::move(go)) {
    make<Backdrop>(-2).covers = true;
    mask.visible = false;
    initUI("ui/Layer/starzone_minimap.xml");
    bind();
    drawResourceZones();
    showZone();

    auto& own = utils::find(*_picture, "Panel_mark/starmap_minimap_hint");
    auto& camera = own.parent()->add(own.clone());
    // Both marks come from the same widget, so each hides the hint that belongs to the other.
    utils::find(camera, "Panel_Click/self_hint").visible = utils::find(own, "Panel_Click/select_hint").visible = false;
    utils::find(camera, "Panel_Click").touchable = false;
    own.visible = isOwnZone();
    own.pos = onPicture(base);
    // The star map lies at place on the stage, so the difference is the map point that is now at
    // the stage's centre.
    camera.pos = onPicture(display::centre - place);
    auto [seconds, size] = uiConfig::BigMapScale;
    camera.run(forever(seq({easeIn(.5f, scaleTo(seconds, size)), easeIn(.5f, scaleTo(seconds, 1))})));

    _view.canTouch = false;
    _view.show(_view.closeUp(camera.pos, display::centre, uiConfig::OrginScaleSize));
    _there = camera.pos;
  }

private:
  static MapView::Ways ways(Vec2 size) {
    return {.limit = MapView::inside({0, 0, size.x, size.y}), .flingTime = 1.5f, .flingGrows = false};
  }
  // With a map 10000 wide and a picture 1000 wide, x 5000 becomes 500. The tap handler does the
  // reverse.
  Vec2 onPicture(Vec2 onMap) const {
    return onMap * Vec2{_picture->size.x / _mapSize.x, _picture->size.y / _mapSize.y};
  }

  void onEnter() override {
    // On the way out, another flight to the whole would turn touches on again when it ends.
    if (_leaves) return;
    _view.release();
    _view.fly(_view.framed(_there, display::centre, 1),
              {.seconds = uiConfig::OrginScaleTime, .ended = [this](bool) { _view.canTouch = true; }});
  }

  void bind() {
    onRelease("Button_back", [this] { close(); });
    onRelease("Button_servermap", [] { utils::createView<WorldMapLayer>(); });
    ui("Panel_filter").visible = false;
    onRelease("Button_visiable", [this] { reveal(ui("Panel_filter"), !ui("Panel_filter").visible); });
    onRelease("Panel_filter/Button_res", [this] { showResources(!_resources); });
    showResources(false);
    _view.tapped = [this](const Touch& touch) {
      Vec2 at = _view.mapPoint(touch.at);
      auto tile = mapMath::tileAt(at * Vec2{_mapSize.x / _picture->size.x, _mapSize.y / _picture->size.y});
      // Around the diamond of tiles the picture has corners that belong to no tile; a tap there
      // does nothing.
      if (tile.isOnMap()) leaveFor(tile, touch.at);
    };
    auto& base = utils::find(*_picture, "Panel_mark/starmap_minimap_hint/Panel_Click");
    base.onRelease = [this, &base] {
      // The mark has a handler of its own, so it must ask canTouch itself to stay quiet during a
      // flight.
      if (_view.canTouch) leaveFor(TilePos(player().nBasePos), base.toWorld({}));
    };
  }

  /// The camera is there before the picture has gone.
  void leaveFor(TilePos tile, Vec2 onStage) {
    // Both flags are set before anything moves, so that neither a second tap nor onEnter starts
    // something new while the picture leaves.
    _view.canTouch = false;
    _leaves = true;
    _go(tile);
    // Zooms in around the point that was tapped, which keeps its place on the stage.
    _view.fly(_view.closeUp(_view.mapPoint(onStage), onStage, uiConfig::EndScaleSize),
              {.seconds = uiConfig::EndScaleTime, .how = Ease::sineIn});
    after(uiConfig::GotoBigMap, [this] { close(); });
  }

  void showResources(bool on) {
    _resources = on;
    utils::find(*_picture, "Panel_res_zone").visible = on;
    ui("Panel_filter/Button_res/Image_off").visible = !on;
  }

  /// The further from the rim, the richer: one diamond in another.
  void drawResourceZones() {
    auto& panel = utils::find(*_picture, "Panel_res_zone");
    Vec2 middle = _picture->size * .5f;
    std::vector<float> rims;  // shares of the whole
    float depth = 0;
    for (auto& band : tables::rmap_create_algorithm_data) {
      // The rim is taken before the band's own width is added. On a side of 1000, widths of 100
      // and 150 give rims of 1 and .8, and a third band begins at .5.
      rims.push_back(1 - 2 * depth / float(TilePos::side));
      depth += float(band.Width);
    }
    auto style = themeText("label");
    for (size_t i = 0; i < rims.size(); i++) {
      auto& level = panel.make<Label>(1, texts::AttkLevelTips() + std::to_string(i + 1), style);
      // The label sits halfway between its rim and the next: rims of 1 and .8 put it at .9 of the
      // way from the middle. The innermost band has no next rim and takes 0, the middle itself.
      level.pos = middle - Vec2{0, middle.y * (rims[i] + (i + 1 < rims.size() ? rims[i + 1] : 0)) / 2};
    }
    panel.make<Painted>(0, [rims, middle](Canvas& canvas) {
      // Each diamond is filled whole and not as a ring, so the thin colour adds up and grows
      // denser towards the middle.
      for (float rim : rims) {
        Vec2 half = middle * rim;
        // These go around the diamond in order, so that each corner and the next, and the last
        // with the first, make an edge.
        Vec2 corners[] = {{0, half.y}, {half.x, 0}, {0, -half.y}, {-half.x, 0}};
        std::vector<Canvas::Corner> area;
        for (Vec2 corner : corners) area.push_back({middle + corner, {}, {0xA4, 0x5C, 0xFF, 26}});
        canvas.quads(nullptr, area);
        for (int k = 0; k < 4; k++)
          canvas.line(middle + corners[k], middle + corners[(k + 1) % 4], 2, {0xC8, 0x9C, 0xFF, 150});
      }
    });
  }

  /// The zone, and those that lie around it.
  void showZone() {
    auto grid = utils::getServerList(store().serverList.vItem);
    auto [row, col] = utils::getRowAndCol(grid, handOver.nowServerID);
    // A row below 0 means that the zone is not in the grid; then the top panel and all four arrows
    // are hidden.
    auto* here = row < 0 ? nullptr : grid.find(row, col);
    ui("Panel_top").visible = here;
    if (here) {
      ui<Text>("Panel_top/Text_serverid").setText(utils::capitals(zones::nameOf(*here)));
      zones::showFlag(ui<Image>("Panel_top/Image_flag"), *here);
      ui<Text>("Panel_top/Text_ruler").setText(texts::MiniMapsTips());
    }
    struct {
      const char* arrow;
      int row, col;
    } ways[] = {{"Image_tl", -1, 0}, {"Image_bl", 0, -1}, {"Image_br", 1, 0}, {"Image_tr", 0, 1}};
    for (auto& way : ways) {
      auto& arrow = utils::find(*_picture, "Panel_arrow/" + std::string(way.arrow));
      auto* zone = here ? grid.find(row + way.row, col + way.col) : nullptr;
      arrow.visible = zone;
      if (!zone) continue;
      utils::find<Text>(arrow, "Image_bg/Text_serverid").setText(zones::nameOf(*zone));
      zones::showFlag(utils::find<Image>(arrow, "Image_bg/Image_flag"), *zone);
    }
  }

  // Must be declared before _view, whose initialiser already uses it.
  const std::shared_ptr<Widget> _picture;
  MapView& _view;
  const Vec2 _mapSize;
  const Callback<TilePos> _go;
  Vec2 _there;  // where the star map's camera looks
  bool _resources = false, _leaves = false;
};
OPENS(MiniMapView);
