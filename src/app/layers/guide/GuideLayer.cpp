/*
 * Surrounds a rectangle with up to four dark strips that claim the touches beginning on them. The
 * layer itself swallows none, so the rectangle stays open to what lies below.
 */
#include "engine/scene/Sprite.h"
#include "src/app/layers/guide/Screens.h"

/// Dims all but a rectangle of the stage, and keeps the touches beside it.
class GuideLayer : public BasicLayer {
public:
  explicit GuideLayer(Rect bright) {
    layerOrder = 1005;
    noScaleAnim = true;
    swallowTouch = false;
    mask.visible = false;
    float right = bright.x + bright.width, top = bright.y + bright.height;
    // The side strips take the full height and the other two only the rectangle's width, so none
    // overlap and darken a corner twice.
    dim({0, 0, bright.x, display::height});
    dim({bright.x, top, bright.width, display::height - top});
    dim({right, 0, display::width - right, display::height});
    dim({bright.x, 0, bright.width, bright.y});
    auto& frame = make<Sprite>(0, "map/png/bulup_zz01.png");
    frame.pos = {bright.x + bright.width / 2, bright.y + bright.height / 2};
    frame.scale = {bright.width / frame.size.x, bright.height / frame.size.y};
  }

private:
  void dim(Rect area) {
    // A side where the rectangle reaches the edge of the stage needs no strip.
    if (area.width <= 0 || area.height <= 0) return;
    auto& strip = make<ColorLayer>(-1, Color{0, 0, 0, 150}, Vec2{area.width, area.height});
    strip.pos = {area.x, area.y};
    strip.onTouch({.began = [](const Touch&) { return true; }});
  }
};
OPENS(GuideLayer);
