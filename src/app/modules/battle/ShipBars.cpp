/*
 * Draws a stack's count and hit points, and lets losses drain away over time. `refreshBarHP` gives
 * both values a new target, then an action steps them and redraws in each frame until neither has
 * speed left. The small bar jumps to the target while the centre bar follows the value shown, so
 * the gap between them is the loss.
 */
#include "src/app/modules/battle/ShipBars.h"

#include <cmath>

#include "engine/core/Numbers.h"
#include "src/app/config/battleConfig.h"

using namespace battleConfig;

static constexpr int hideTag = 90125, drainTag = 10001;

ShipBars::ShipBars(battle::Side side, int count)
    : _numCountSp(make<Label>(1, "", TextStyle{.font = shipCountFont, .size = 19})),
      _bar(make<Node>(0)),
      _count{float(count), float(count)} {
  bool own = side == battle::Side::own;
  std::string whose = own ? "self" : "enemy";
  visible = false;
  cascade = _bar.cascade = true;
  _bar.pos = BarOffset * (own ? 1 : -1);
  _numCountSp.anchor = {0, .5f};
  _numCountSp.pos = own ? shipCountFontPos : enemyCountFontPos;
  auto part = [this](const std::string& frame, float margin) {
    auto& bar = _bar.make<Sprite>(0, frame);
    bar.size = barSize - Vec2{margin, margin} * 2;
    bar.anchor = {0, .5f};
    bar.pos = {-bar.size.x / 2, 0};
    return &bar;
  };
  part("battle_hpbarbg_" + whose + ".png", 0);
  _centerBar = part("battle_hpbar_change.png", 2);
  _smallBar = part("battle_hpbar_" + whose + ".png", 2);
  show();
}

void ShipBars::fadein() {
  visible = true;
  opacity = 0;
  run(fadeIn(shipCountFadeInTime));
  refreshBarHP(int(_count.target), _share.target);
}

void ShipBars::refreshBarHP(int count, float share) {
  _count.aim(float(count));
  _share.aim(std::clamp(share, 0.f, 1.f));
  _bar.visible = true;
  _bar.stopActions(hideTag);
  _bar.run(seq({delay(dt_blood_bar), hide()}), hideTag);
  // Two drains at once would step the values twice a frame.
  stopActions(drainTag);
  run(eachFrame([this](float dt) {
        _count.step(dt);
        _share.step(dt);
        show();
        return _count.speed > 0 || _share.speed > 0;
      }),
      drainTag);
}

void ShipBars::show() {
  auto fill = [](Sprite& bar, float share) {
    // The 4 is the margin of 2 on both sides that `part` left.
    bar.size.x = (barSize.x - 4) * share;
    bar.visible = share > 0;
  };
  fill(*_centerBar, _share.shown);
  fill(*_smallBar, _share.target);
  // Rounded up while it drains: 3.2 shows as 4.
  _numCountSp.setText(grouped(std::llround(std::ceil(_count.shown))));
}

void ShipBars::Value::aim(float value) {
  target = value;
  // With `dt_blood_change` 2, 10 aimed at 6 drains 2 a second; if 8 is shown when the target
  // becomes 4, that adds 2 more.
  speed += std::max(0.f, shown - target) / dt_blood_change;  // on top of what still drains
  if (shown <= target) shown = target, speed = 0;            // more than before shows at once
}

void ShipBars::Value::step(float dt) {
  shown -= speed * dt;
  // A step too far ends exactly on the target, and speed 0 lets the action end.
  if (shown > target) return;
  shown = target;
  speed = 0;
}
