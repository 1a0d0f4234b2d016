/*
 * Gives screens their layout, taps, closing and swipes. needSimpleGesture lays a node over the
 * screen whose touches go through swipeMoved and swipeEnded to the virtual operations that a
 * screen overrides. Taps set with onRelease stop working once the stack sets `leaving`.
 */
#include "src/framework/BasicLayer.h"

#include "engine/scene/Director.h"
#include "src/framework/BaseScene.h"
#include "src/framework/DoubleTap.h"

// `backdrop` is declared before `mask`, so it exists when the mask is made inside it. That order
// must stay.
BasicLayer::BasicLayer() : mask(add(backdrop, -1).make<ColorLayer>(0, Color{0, 0, 0, 125}, display::size)) {
  backdrop->cascade = true;
  mask.blurs = true;
  size = display::size;
  add(_widget);  // for screens without a layout
}

void BasicLayer::initUI(const std::string& path, std::optional<Vec2> size) {
  // The old root goes with its widgets: references taken with ui() before this call don't lead
  // into the new layout.
  _widget->remove();
  _path = path;
  _widget = utils::loadWidget(path, size);
  add(_widget);
}

void BasicLayer::onRelease(Widget& widget, std::function<void()> f, Click click) {
  auto once = [this, f = std::move(f)] {
    // Checked at the tap, not when registering, as the screen may have been closed since.
    if (!leaving) f();
  };
  utils::registerButtonCallBack(widget, std::move(once), click == Click::silent);
}

void BasicLayer::close(bool animated) {
  auto* scene = dynamic_cast<BaseScene*>(parent());
  // Without a scene as parent there is nothing to close, so a second call after removal does no
  // harm.
  if (!scene) return;
  if (scene->screens.layer() == this) scene->screens.popLayer();
  else scene->screens.popViewSelf(*this, animated);
}

void BasicLayer::reveal(Widget& part, bool open) {
  // Only a real change shields the screen; repeating the same state blocks no taps.
  if (std::exchange(part.visible, open) != open) shield(*this);
}

void BasicLayer::settle(float seconds) {
  // The empty call exists to own what closeTouches returned, for as long as the action lasts.
  run(seq({delay(seconds), call([closed = director->closeTouches(*this)] {})}));
}

void BasicLayer::needSimpleGesture() {
  auto& gesture = make<Node>(100000);
  gesture.size = display::size;
  gesture.onTouch({
      .began =
          [this](const Touch& touch) {
            srollFlag = false;
            if (!isCanTouchByPos(touch)) return false;
            onTouchBegan();
            return true;
          },
      .moved = [this](const Touch& touch) { swipeMoved(touch); },
      .ended = [this](const Touch& touch) { swipeEnded(touch); },
      .cancelled =
          [this](const Touch&) {
            onTouchCancel();
            srollFlag = false;
            moveCancel();
          },
      .swallow = false,
  });
}

// A move of 100 by 50 is sideways, as 60 > 50; one of 100 by 70 is not.
static bool sideways(Vec2 moved) { return std::abs(moved.x) * .6f > std::abs(moved.y); }

void BasicLayer::swipeMoved(const Touch& touch) {
  Vec2 moved = touch.at - touch.start;
  if (!sideways(moved) || std::abs(moved.x) <= 4) return;
  srollFlag = true;
  if (moved.x > 0) {
    // Ten points are taken off the distance: a drag of 30 reports 20, one of -30 reports -20.
    moveRighting(moved.x - 10);
    isMoving();
  } else {
    isMoving();
    moveLefting(moved.x + 10);
  }
}

void BasicLayer::swipeEnded(const Touch& touch) {
  Vec2 moved = touch.at - touch.start;
  if (sideways(moved)) {
    // A sideways move of up to 100 points ends here with moveCancel alone. moveEnd and
    // onTouchEnded don't follow, so a screen that tidies up there must do it in moveCancel too.
    if (std::abs(moved.x) <= 100) return moveCancel();
    // A quick swipe may end without a move reported before, so the flag is set here as well. It
    // stays until the next touch begins or one is cancelled.
    srollFlag = true;
    moved.x > 0 ? moveRight() : moveLeft();
  } else if (std::abs(moved.y) > 30) {
    isMoving();
    moved.y > 0 ? moveDown() : moveUp();
  }
  moveEnd();
  onTouchEnded();
}
