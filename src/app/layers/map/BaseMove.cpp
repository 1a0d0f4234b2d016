/*
 * Shows the player's base as a hologram over four tiles, lets a finger drag it about the map and
 * sends the request to move there. displayMoveMC sets it up; from then on place() is the one spot
 * that sets the middle, the anchor tile, the tile colours and the teleport button. Drags reach it
 * from carry() and, at the stage's edge, from update(), both through MoveMC, which refuses to
 * leave the map. update() also judges the tiles again when the region's version has changed.
 * hideMC ends the display, whether by a button, a tap beside the base, a refused drag or
 * confirm().
 */
#include "src/app/layers/map/BaseMove.h"

#include "common/Parameters.h"
#include "engine/scene/Director.h"
#include "gen/protocol/map.h"
#include "src/app/config/mapConfig.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/Player.h"
#include "src/app/GlobalVar.h"
#include "src/app/layers/map/Painted.h"
#include "src/app/layers/map/ResMapLayer.h"
#include "src/app/modules/map/mapMath.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Format.h"
#include "src/app/util/ShaderMgr.h"
#include "src/framework/DoubleTap.h"
#include "src/framework/Widgets.h"

BaseMove::BaseMove(ResMapLayer& map)
    : _map(map),
      _shown(map.view.map.make<Node>(mapLayer::move)),
      _buttons(_shown.add(utils::loadWidget("ui/Node/node_teleport_base_ui.xml"), 2)) {
  _shown.name = "move";
  _buttons.name = "buttons";
  _shown.visible = false;
  auto light = [this](const char* frame, Color color) {
    auto& tile = _shown.make<Sprite>(0, frame);
    tile.size = mapMath::tile * .96f;
    tile.color = color;
    return &tile;
  };
  for (int i = 0; i < 4; i++)
    _tiles.push_back({light("wm_movebj01.png", {0x90, 0xFF, 0xB8}), light("wm_movebj02.png", {0xFF, 0x90, 0x98})});
  auto& hologram = _shown.make<Painted>(1, [this](Canvas& canvas) {
    if (!_base) return;
    for (auto& part : _base->parts) {
      canvas.picture(*part.picture, Rect::around(_middle + _base->at, part.picture->size * part.scale));
    }
  });
  hologram.shader = shaderMgr->getShaderGL(ShaderMgr::move_city);
  hologram.shader->set("SpriteOpacity", 1);
  utils::registerButtonCallBack(utils::find(_buttons, "Panel_teleport/Button_cancle"), [this] { hideMC(); });
  utils::registerButtonCallBack(utils::find(_buttons, "Panel_teleport/Button_teleport"), [this] { confirm(); });
}

void BaseMove::displayMoveMC(TilePos tile, std::optional<TilePos> leader) {
  auto& basic = player();
  if (leader) {
    _leader = leader;
    // The reach follows from how far the first tile lies from the leader, so it is worked out
    // before the tile is touched below.
    _reach = utils::leaderReach(std::hypot(leader->x - tile.x, leader->y - tile.y));
    _first = true;
  }
  _base.emplace(RMap_Ship{.nID = basic.pid, .nLevel = basic.nWaiguan, .nWaiguan = basic.nWaiguan}, Whose::own);
  _finger.reset();
  _shown.visible = true;
  pulse(0);
  // A start at x 0, y 10 becomes 1, 11; in the last row y stays at side - 1.
  if (!leader) tile = {std::max(tile.x, 1), std::min(tile.y + 1, TilePos::side - 1)};  // else the server has chosen
  place(mapMath::middleOfFour(tile));
  if (canMoveCity() == Payment::none) {  // the server says what is lacking
    auto& button = utils::find(_buttons, "Panel_teleport/Button_teleport");
    button.grey = button.touchable = true;
  }
  bringIntoView();
}

/// At first the tiles appear; where a finger has brought them they are seen at once.
void BaseMove::pulse(float pause) {
  for (auto& [free, blocked] : _tiles)
    for (auto* light : {free, blocked}) {
      // Old actions are stopped first, so that calls in a row do not pile up. As a drag calls
      // pulse(1) with each step, the tiles stay lit while it goes on and begin to blink a second
      // after the last step.
      light->stopActions();
      light->opacity = pause > 0 ? 255 : 0;
      light->run(seq({delay(pause), call([light, seen = pause > 0] {
                        light->run(forever(seen ? seq({fadeOut(1), fadeIn(1)}) : seq({fadeIn(1), fadeOut(1)})));
                      })}));
    }
}

void BaseMove::hideMC() {
  // Visibility has to be tested before it is cleared below.
  if (_shown.visible && director->handled()) shield(_map);
  _shown.visible = false;
  _finger.reset();
  // The first hiding after a leader was given keeps him, so the base can be shown near him once
  // more; the next hiding drops him.
  if (!std::exchange(_first, false)) _leader.reset();
}

bool BaseMove::isTooFar(TilePos tile) const {
  return _leader && std::hypot(_leader->x - tile.x, _leader->y - tile.y) > _reach;
}

void BaseMove::place(Vec2 middle) {
  _middle = middle;
  _version = _map.region.version;
  // MoveMC takes the same half tile off the middle. Change both together, or the tiles tested for
  // the map's edge are not the ones judged here.
  _anchor = mapMath::tileAt(middle - Vec2{0, mapMath::tile.y / 2});
  _buttons.pos = middle;
  size_t i = 0;
  bool allFree = true;
  for (TilePos tile : mapMath::covered(_anchor)) {
    auto& [free, blocked] = _tiles[i++];
    bool isFree = _map.region.isFree(tile);
    // Distance from the leader is left out of allFree: it turns a tile to the blocked colour but
    // does not disable the button.
    allFree &= isFree;
    free->visible = isFree && !isTooFar(tile);
    blocked->visible = !free->visible;
    free->pos = blocked->pos = mapMath::centreOf(tile);
  }
  auto payment = canMoveCity();
  auto& button = utils::find(_buttons, "Panel_teleport/Button_teleport");
  if (!allFree || payment != Payment::none) button.enable(allFree);
  utils::find(button, "Image_gold").visible = payment != Payment::free;
  utils::find(button, "Image_teleport").visible = payment == Payment::free;
  utils::find<Text>(button, "Image_gold/num_gold").setText(utils::toDiamondChar(GlobalVar->moveCityNeedDiamond));
}

// The four tiles are tested before anything changes, so a refused step leaves the base where it
// was; both callers then hide it.
bool BaseMove::MoveMC(Vec2 onMap) {
  Vec2 middle = _middle + onMap;
  for (TilePos tile : mapMath::covered(mapMath::tileAt(middle - Vec2{0, mapMath::tile.y / 2})))
    if (!tile.isOnMap()) return false;
  place(middle);
  pulse(1);
  return true;
}

BaseMove::Payment BaseMove::canMoveCity() const {
  // A leader or the item comes before credits. With a price of 100, exactly 100 is enough.
  if (_leader || itemMgr->hasMoveCityTool()) return Payment::free;
  return player().nRMB >= GlobalVar->moveCityNeedDiamond ? Payment::credits : Payment::none;
}

void BaseMove::confirm() {
  // Filled in before hideMC, which may reset _leader and with it bGang.
  CSMoveCityReq request{.nPos = _anchor.position(), .bGang = _leader.has_value()};  // as it was shown
  hideMC();
  networkManager->send2Socket(request);
}

// Fingers

bool BaseMove::carry(TouchPhase phase, const Touch& touch) {
  if (!_shown.visible) return false;
  if (phase == TouchPhase::began) {
    Vec2 half = mapConfig::city_camera_col_rect * .5f, from = _map.view.mapPoint(touch.at) - _middle;
    // Measured on the map from the middle of the base, so the rectangle that can be grabbed grows
    // and shrinks with the zoom. A finger outside it does not drag; it hides the base when it
    // lifts.
    _closes = std::abs(from.x) > half.x || std::abs(from.y) > half.y;
    if (!_closes) _finger = touch.at;
    return true;
  }
  if (phase == TouchPhase::moved && _finger) {
    _finger = touch.at;
    if (!MoveMC(touch.moved())) hideMC();
  } else if (phase != TouchPhase::moved) {
    _finger.reset();
    _closes ? hideMC() : bringIntoView();
  }
  return true;
}

/// At the stage's edge the map moves on below the finger.
void BaseMove::update(float dt) {
  float zoom = _map.view.map.scale.x;
  // The buttons hang in the scaled map: at zoom .5 a scale of 2 keeps their size on the stage.
  _buttons.scale = {1 / zoom, 1 / zoom};
  if (_shown.visible && _version != _map.region.version) place(_middle);
  if (!_finger) return;
  auto push = [](float at, float most, float edge) { return at < edge ? -1.f : at > most - edge ? 1.f : 0.f; };
  Vec2 way{push(_finger->x, display::width, mapConfig::screenTouchMoveSide),
           push(_finger->y, display::height, mapConfig::screenTouchMoveEnd)};
  if (way == Vec2{}) return;
  auto& view = _map.view;
  // The offset is per sixtieth of a second, so the speed does not depend on the frame rate.
  // Dividing by the zoom turns stage distance into map distance.
  Vec2 before = view.mapPoint({}), by = way * (mapConfig::city_camera_press_offset * 60 * dt / zoom);
  view.show(view.framed(before + by, {}));
  // The base moves by what the view has really moved, not by the step asked for, and so stays
  // under the finger if the view moves less.
  if (!MoveMC(view.mapPoint({}) - before)) hideMC();
}

void BaseMove::bringIntoView() {
  auto& view = _map.view;
  float zoom = view.zoom();
  constexpr float buttons = 230;  // their reach to each side: they do not shrink with the map
  Vec2 half = mapConfig::city_camera_col_rect * (.5f * zoom), at = view.seenAt(_middle);
  half.x = std::max(half.x, buttons);
  auto within = [](float at, float low, float high) {
    // When there is too little room, low exceeds high, which std::clamp does not allow; 300 and
    // 200 then give 250. Otherwise, with a width of 640 and half.x 230, a base at 500 is brought
    // to 410.
    return low > high ? (low + high) / 2 : std::clamp(at, low, high);
  };
  Vec2 wanted{within(at.x, half.x, display::width - half.x),
              within(at.y, half.y + mapConfig::screen_moveCity_Bottom_diff,
                     display::height - half.y - mapConfig::screen_moveCity_top_diff)};
  if (wanted != at) view.fly(view.framed(_middle, wanted), {.seconds = mapConfig::moveCityStartAnimTime});
}
