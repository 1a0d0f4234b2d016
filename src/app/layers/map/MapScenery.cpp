/*
 * Paints what lies behind and around the star map: two tiled skies whose pictures are shifted on
 * every update, and a light picture centred on each border tile in view.
 */
#include "src/app/layers/map/MapScenery.h"

#include "engine/device/Device.h"
#include "src/app/layers/map/Painted.h"
#include "src/app/modules/map/mapMath.h"

Backdrop::Backdrop(const MapView* carrier) : _carrier(carrier) {
  auto add = [this](const char* file, Vec2 drift, float opacity) {
    auto& sky = make<TiledSprite>(0, file);
    sky.size = display::size;
    sky.pos = display::centre;
    sky.opacity = opacity;
    _skies.push_back({&sky, drift});
  };
  add("battle/scene/battle_bg_star.png", {-4, 2.7f}, 255);
  bool calm = device().android();  // such phones may have little power to spare
  add("map/png/starmap_bg.png", calm ? Vec2() : Vec2{-16, 10.7f}, 175);
  setUpdate([this](float dt) { update(dt); });
  update(0);
}

void Backdrop::update(float dt) {
  _time += dt;
  for (auto& sky : _skies) {
    // With a carrier, drift and time are ignored and both skies take the negated map point of the
    // stage's origin. fmod keeps the shift within one picture: 100 seconds at -4 give -400, which
    // on a picture 256 wide becomes -144.
    Vec2 shift = _carrier ? _carrier->mapPoint({}) * -1 : sky.drift * _time, size = sky.picture->frame()->size;
    sky.picture->shift = {std::fmod(shift.x, size.x), std::fmod(shift.y, size.y)};
  }
}

std::shared_ptr<Node> makeBorder() {
  return std::make_shared<Painted>([light = pictures::find("starmap_bordereff.png")](Canvas& canvas) {
    Vec2 size = light->size;
    for (auto& [tile, mirror] : mapMath::borderIn(canvas.view())) {
      Vec2 at = mapMath::centreOf(tile) - size * .5f;
      canvas.picture(*light, {at.x, at.y, size.x, size.y}, mirror.x < 0, mirror.y < 0);
    }
  });
}
