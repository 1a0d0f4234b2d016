/*
 * Pans, flings and pinches a map node that is larger than the stage and keeps it over its land.
 * Fingers are kept by id from began to ended; moved leads to drag or pinch, and the lift of the
 * last finger decides between spring back, fling and tap. Meanwhile step turns the drag's travel
 * into a speed each frame, which fling uses. Moves of the map share one tag, so that halt stops
 * them together.
 */
#include "src/app/layers/base/UIScrollView.h"

#include "src/app/config/uiBase.h"
#include "src/framework/display.h"

namespace {
constexpr float smallest = .6f, largest = 2;                 // that a pinch reaches
constexpr float small = .65f, large = 1.9f, springTime = 1;  // where it comes to rest
constexpr float flingLength = 15, flingTime = .5f, leastFling = 2;
constexpr float slip = 12;    // a finger that has gone this far drags, however slowly
constexpr int moving = 1;     // tag: the map's timelines go on
constexpr float rest = .06f;  // seconds after which a finger that stays flings no more
}  // namespace

UIScrollView::UIScrollView(std::shared_ptr<Node> m, Rect land, float strip) : map(add(m)), _land(land), _strip(strip) {
  size = {display::width, display::height - uiConfig::mainCity_top_height};
  auto each = [this](auto what) {
    return [this, what](const std::vector<Touch>& touches) {
      for (auto& touch : touches) what(touch);
    };
  };
  onTouches({.began = each([this](const Touch& t) { began(t); }),
             .moved = [this](const std::vector<Touch>& all) { moved(all); },
             .ended = each([this](const Touch& t) { ended(t, true); }),
             .cancelled = each([this](const Touch& t) { ended(t, false); })});
  setUpdate([this](float dt) { step(dt); });
}

// Places

UIScrollView::Span UIScrollView::places(float zoom, float below) const {
  // From seen = P + zoom (m - c): low brings the land's upper right corner to the stage's, high
  // brings its lower left corner, lowered by below, to the stage's zero. With a stage 1000 wide,
  // c.x 500 and land from -500 to 1500, P.x at zoom 1 runs from 0 to 1000.
  Vec2 c = display::centre, top{_land.x + _land.width, _land.y + _land.height};
  return {display::size - (top - c) * zoom, (c - Vec2{_land.x, _land.y - below}) * zoom};
}

Vec2 UIScrollView::within(Vec2 place, float zoom, float below) const {
  auto [low, high] = places(zoom, below);
  // If the land is smaller than the stage, low exceeds high and low wins; std::clamp would not
  // allow such bounds.
  return {std::max(std::min(place.x, high.x), low.x), std::max(std::min(place.y, high.y), low.y)};
}

// Solves the same equation for P so that m comes to lie at on; near an edge the limit wins and m
// is seen elsewhere.
Vec2 UIScrollView::framed(Vec2 m, Vec2 on, float zoom, float below) const {
  return within(on + (display::centre - m) * zoom, zoom, below);
}
Vec2 UIScrollView::seenAt(Vec2 m) const { return map.pos + (m - display::centre) * map.scale.x; }
Vec2 UIScrollView::mapPoint(Vec2 onStage) const { return display::centre + (onStage - map.pos) * (1 / map.scale.x); }

void UIScrollView::zoomAbout(Vec2 onStage, float zoom) {
  // Must be read before scale and place change, since mapPoint reckons with both.
  Vec2 m = mapPoint(onStage);
  map.scale = {zoom, zoom};
  map.pos = framed(m, onStage, zoom, _strip);
  scale = zoom;
}

void UIScrollView::scrollAutoXY(Vec2 by) { move(ease(Ease::circOut, moveBy(uiConfig::menuMoveSrocllTime, by))); }

void UIScrollView::move(Action way) { map.run(std::move(way), moving); }
void UIScrollView::halt() { map.stopActions(moving); }

// Fingers

void UIScrollView::release() {
  _fingers.clear();
  _drags = _pinched = false;
}

void UIScrollView::began(const Touch& touch) {
  if (!canTouch) return;
  if (_fingers.empty()) {
    release();
    halt();
    scale = map.scale.x;  // a move may have been under way
    _speed = _moved = {};
  }
  _fingers[touch.id] = touch.at;
  // A second finger ends the drag, so step measures no more speed.
  if (_fingers.size() > 1) _drags = false;
}

void UIScrollView::moved(const std::vector<Touch>& touches) {
  if (!canTouch || _fingers.empty()) return;
  // _pinched stays set until the last finger lifts, so the finger left over from a pinch does not
  // pan.
  if (_fingers.size() == 1 && !_pinched) {
    drag(touches.front());
  } else if (_fingers.size() > 1 && !std::exchange(_pinched, true)) {  // from where the fingers were until now
    Vec2 a = _fingers.begin()->second, b = std::next(_fingers.begin())->second;
    _middle = mix(a, b, .5f);
    _apart = (a - b).length();
    halt();
  }
  for (auto& touch : touches)
    if (auto finger = _fingers.find(touch.id); finger != _fingers.end()) finger->second = touch.at;
  if (_pinched && _fingers.size() > 1) pinch();
}

void UIScrollView::drag(const Touch& touch) {
  Vec2 by = touch.moved();
  bool far = std::max(std::abs(by.x), std::abs(by.y)) >= uiConfig::clickDiffActionX ||
             (touch.at - touch.start).length() >= slip;
  if (!_drags && !far) return;
  _drags = true;
  // The strip below the land is for pinches alone, so a drag reckons with 0.
  auto [low, high] = places(scale, 0);
  Vec2 at = map.pos;  // may lie outside after a pinch, and then only come back
  // The bounds stretch to where the map is now, so it does not jump: with high.y 100 and the map
  // at 130, a pull of 10 up leaves it at 130, one down brings 120.
  map.pos = {std::clamp(at.x + by.x, std::min(low.x, at.x), std::max(high.x, at.x)),
             std::clamp(at.y + by.y, std::min(low.y, at.y), std::max(high.y, at.y))};
  _moved += by;
}

void UIScrollView::pinch() {
  float apart = (_fingers.begin()->second - std::next(_fingers.begin())->second).length();
  // Zoom grows as the fingers part: from 200 to 220 points, zoom 1 becomes 1.1. Fingers at most a
  // point apart are left out, as the quotient would leap.
  if (_apart > 1) zoomAbout(_middle, std::clamp(map.scale.x * apart / _apart, smallest, largest));
  _apart = apart;
}

void UIScrollView::ended(const Touch& touch, bool tapped) {
  // Unknown fingers, such as those forgotten by release, end nothing.
  if (!_fingers.erase(touch.id) || !_fingers.empty()) return;
  bool pinched = std::exchange(_pinched, false), dragged = std::exchange(_drags, false);
  if (pinched) {
    if (scale > large) springBack(large);
    if (scale < small) springBack(small);
  } else if (dragged) {
    fling();
  } else if (tapped && canTouch && topTouchFunc) {
    topTouchFunc();
  }
}

void UIScrollView::springBack(float zoom) {
  // The starting zoom is copied, because zoomAbout overwrites scale in each frame. Time is capped,
  // so the last frame lands on the wanted zoom itself.
  move(eachFrame([this, zoom, from = scale, time = 0.f](float dt) mutable {
    time = std::min(time + dt, springTime);
    zoomAbout(_middle, from + (zoom - from) * eased(Ease::sineOut, time / springTime));
    return time < springTime;
  }));
}

void UIScrollView::step(float dt) {
  if (!_drags || dt <= 0) return;
  _still = _moved == Vec2{} ? _still + dt : 0;
  // Ten points in a frame of a 30th of a second make a speed of 5. A frame without travel keeps
  // the old speed until the finger has rested too long.
  if (_moved != Vec2{}) _speed = _moved * (1 / (60 * dt));
  if (_still > rest) _speed = {};
  _moved = {};
}

/// Goes on as the finger went, slower and slower, up to the edge.
void UIScrollView::fling() {
  if (_moved != Vec2{}) _speed = _moved;  // it lifted in the frame of its last move
  if (std::abs(_speed.x) < leastFling && std::abs(_speed.y) < leastFling) return;
  Vec2 wanted = _speed * (flingLength * scale), to = within(map.pos + wanted, scale, 0) - map.pos;
  auto go = [&](float wanted, float kept, Vec2 by) {
    // The time shrinks with the way: if the edge leaves 30 of 60 points, it takes half of
    // flingTime. The sign test skips an axis that has no way to go, and so also a division by
    // zero.
    if (kept * wanted > 0) move(ease(Ease::circOut, moveBy(flingTime * kept / wanted, by)));
  };
  // Each axis has its own move, so one may stop at its edge while the other runs on.
  go(wanted.x, to.x, {to.x, 0});
  go(wanted.y, to.y, {0, to.y});
}
