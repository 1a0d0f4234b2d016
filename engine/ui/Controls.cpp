// Check box and slider.
#include "engine/draw/Canvas.h"
#include "engine/ui/Part.h"

void CheckBox::setFaces(const std::string& box, const std::string& mark) {
  _box = frameNamed(box);
  _mark = frameNamed(mark);
  // Only a size still at zero is taken from the box, so one set earlier stays.
  if (_box && size == Vec2{}) size = _box->size;
}

void CheckBox::copyTo(Widget& to) const {
  Widget::copyTo(to);
  auto& twin = static_cast<CheckBox&>(to);
  twin.checked = checked;
  twin._box = _box;
  twin._mark = _mark;
}

void CheckBox::finger(TouchPhase phase, const Touch&) {
  if (phase != TouchPhase::ended) return;
  checked = !checked;
  // A copy is called, so a handler may replace onChange while it runs.
  if (auto f = onChange) f(checked);
}

void CheckBox::draw(Canvas& canvas) {
  Widget::draw(canvas);
  if (_box) canvas.picture(*_box, {0, 0, size.x, size.y});
  if (_mark && checked) canvas.picture(*_mark, {0, 0, size.x, size.y});
}

void Slider::setPercent(float percent) { _percent = std::clamp(percent, 0.f, 100.f); }

void Slider::setFaces(const std::string& track, const std::string& fill, const std::string& thumb) {
  _track = frameNamed(track);
  _fill = frameNamed(fill);
  _thumb = frameNamed(thumb);
  if (_track && size == Vec2{}) size = _track->size;
}

void Slider::copyTo(Widget& to) const {
  Widget::copyTo(to);
  auto& twin = static_cast<Slider&>(to);
  twin._percent = _percent;
  twin._track = _track;
  twin._fill = _fill;
  twin._thumb = _thumb;
}

/// A finger that goes up or down may still belong to the list around the slider: nothing changes before that is clear.
void Slider::finger(TouchPhase phase, const Touch& touch) {
  Vec2 way = touch.at - touch.start;
  if (phase == TouchPhase::began) _held = false;
  // Six across and three down takes hold, six across and eight down does not. Once held, it stays
  // so until the next touch begins.
  if (phase == TouchPhase::moved && std::abs(way.x) > 4 && std::abs(way.x) > std::abs(way.y)) _held = true;
  // A finger lifted without a hold still sets the value, so a tap jumps there. A cancelled touch
  // keeps what a drag has already set.
  if (size.x <= 0 || !(_held || phase == TouchPhase::ended) || phase == TouchPhase::cancelled) return;
  float before = _percent;
  // On a slider 200 wide, x = 50 gives 25, and x = 230 gives 115, which setPercent cuts to 100.
  setPercent(100 * toNode(touch.at).x / size.x);
  if (auto f = onChange; f && _percent != before) f(_percent);
}

Rect Slider::touchArea() const {
  if (hitArea) return *hitArea;
  // A thumb 30 wide adds 15 at either end, where half of it hangs over; a height of 20 gets 14
  // above and below, which makes 48.
  float side = _thumb ? _thumb->size.x / 2 : 0, more = std::max(0.f, 48 - size.y) / 2;  // no finger hits a thin line
  return {-side, -more, size.x + 2 * side, size.y + 2 * more};
}

void Slider::draw(Canvas& canvas) {
  Widget::draw(canvas);
  float at = size.x * _percent / 100;
  if (_track) canvas.picture(*_track, {0, 0, size.x, size.y});
  if (_fill && at > 0) fillBar(canvas, *_fill, {2, 2, size.x - 4, size.y - 4}, _percent / 100);
  if (_thumb)
    canvas.picture(*_thumb, {at - _thumb->size.x / 2, (size.y - _thumb->size.y) / 2, _thumb->size.x, _thumb->size.y});
}
