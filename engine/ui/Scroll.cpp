// What a finger moves: scroll, list and page views.
#include "engine/draw/Canvas.h"
#include "engine/ui/Widget.h"

// Shows part of a larger inner widget by moving that widget: its pos runs from lowest(), where the
// top and right edges show, up to 0, where the bottom and left ones do. Fingers, the wheel and
// scrollTo set the state; step carries the motion on with each update, then calls arrange and
// tells the events. A list uses arrange to keep only rows in sight and to use them again, while
// pages use it to lay out their children and end a drag at a whole page. Handlers run in the
// middle of this and may change the view.
static constexpr float slack = 15;                   // points that a finger may slip and still tap, 1.5 mm
static constexpr float friction = 2.2f, brake = 18;  // a second; the second one beyond an edge
static constexpr float slow = 20;                    // points a second that nobody sees

Scroll::Scroll() : _inner(std::make_shared<Widget>()) {
  touchable = true;
  _inner->name = "inner";
  // So pos is its lower left corner, which within and percent count on.
  _inner->anchor = {};
  add(_inner);
}

void Scroll::onEnter() {
  _inner->setUpdate([this](float dt) { step(dt); });
  arrange();
}

void Scroll::setInnerSize(Vec2 wanted) {
  _wanted = wanted;
  // Taken before the size changes, since lowest() follows the size. If lowest().y goes from -200
  // to -300 while pos.y is -150, 50 lie above the view, and keepAbove puts pos.y at -250.
  float above = _inner->pos.y - lowest().y;
  _inner->size = {std::max(wanted.x, size.x), std::max(wanted.y, size.y)};
  keepAbove(above);
}

/// So much of it lies above the view. Where it travels moves along.
void Scroll::keepAbove(float above) {
  Vec2 way{0, lowest().y + above - _inner->pos.y};
  _from = _from + way;
  _to = within(_to + way);
  // _seen moves along, so the next step does not take this for a motion.
  _inner->pos = _seen = within(_inner->pos + way);
}

void Scroll::resized(Vec2 before) {
  float above = _inner->pos.y + _inner->size.y - before.y;
  Vec2 least = _wanted.value_or(_inner->size), now{std::max(least.x, size.x), std::max(least.y, size.y)};
  // Children are placed from the lower edge: if the content grows from 120 to 150 they go up by 30
  // and keep their distance from the top.
  for (auto& child : _inner->children()) child->pos.y += now.y - _inner->size.y;
  _inner->size = now;
  keepAbove(above);
}

void Scroll::stack(float gap) {
  stack([gap](const Node&) { return gap; });
}
void Scroll::stack(const std::function<float(const Node&)>& gapBelow) {
  float height = 0, gap = 0;
  for (auto& child : _inner->children()) {
    if (!child->visible) continue;
    height += gap + child->size.y;
    // Added only when another child follows, so no gap is counted below the last one. Children of
    // 30 and 40 with a gap of 10 make 80; if the view is 100 high, their tops come to 100 and 60.
    gap = gapBelow(*child);
  }
  setInnerSize({_inner->size.x, height});
  float top = _inner->size.y;
  for (auto& child : _inner->children()) {
    if (!child->visible) continue;
    child->pos.y = top - (1 - child->anchor.y) * child->size.y;
    top -= child->size.y + gapBelow(*child);
  }
}

void Scroll::copyTo(Widget& to) const {
  auto& scroll = static_cast<Scroll&>(to);
  scroll.vertical = vertical;
  scroll.horizontal = horizontal;
  scroll.draggable = draggable;
  scroll.bounces = bounces;
  scroll._wanted = _wanted;
  scroll._inner->size = _inner->size;
  scroll._inner->pos = scroll._seen = _inner->pos;
  Widget::copyTo(to);
}

Vec2 Scroll::within(Vec2 place) const {
  return {std::clamp(place.x, std::min(lowest().x, 0.f), 0.f), std::clamp(place.y, std::min(lowest().y, 0.f), 0.f)};
}

Vec2 Scroll::percent() const {
  Vec2 far = lowest();
  return {far.x < 0 ? 100 * _inner->pos.x / far.x : 0, far.y < 0 ? 100 * (1 - _inner->pos.y / far.y) : 0};
}

void Scroll::scrollTo(Vec2 percent, float seconds) {
  Vec2 far = lowest();
  glideTo(within({far.x * percent.x / 100, far.y * (1 - percent.y / 100)}), seconds);
}

void Scroll::glideTo(Vec2 place, float seconds) {
  _from = _inner->pos;
  _to = place;
  _time = 0;
  _seconds = seconds;
  _wheeled = false;
  _state = travels;
  // So a travel has seconds above 0, by which step divides. Otherwise the content jumps, and
  // arrange fills the new place at once instead of at the next step.
  if (seconds > 0) return;
  _state = rests;
  _inner->pos = place;
  arrange();
}

void Scroll::stop() {
  _state = rests;
  _speed = {};
}

void Scroll::tell(ScrollEvent event) {
  // A copy is called, so a handler may replace onScroll while it runs.
  if (auto f = onScroll) f(event);
}

bool Scroll::wheel(float notches) {
  Vec2 step = vertical ? Vec2{0, -100 * notches} : Vec2{100 * notches, 0};
  // Counts from the goal of a travel under way, so that quick notches add up, 100 points each.
  Vec2 target = within((_state == travels ? _to : _inner->pos) + step);
  if (!draggable || target == _inner->pos) return false;
  glideTo(target, .15f);
  _wheeled = true;
  std::ranges::fill(_told, false);
  return true;
}

void Scroll::fingerInside() {
  // Before stop, which clears the speed. Above 200 points a second the finger has caught a moving
  // view, and wantsFinger then claims it without waiting for a slip.
  _caught = _state == glides && _speed.length() > 10 * slow;
  if (_state == glides) stop();
}

bool Scroll::wantsFinger(const Touch& touch) const {
  if (!draggable || !touchable) return false;
  if (_caught) return true;
  Vec2 way = touch.at - touch.start;
  bool upright = std::abs(way.y) >= std::abs(way.x);
  return way.length() > slack && ((vertical && upright) || (horizontal && (!upright || vertical)));
}

void Scroll::drag(TouchPhase phase, const Touch& touch) {
  if (phase == TouchPhase::began) {
    _state = dragged;
    _speed = {};
    std::ranges::fill(_told, false);
  }
  if (phase != TouchPhase::moved && phase != TouchPhase::began) {
    _state = rests;
    return released(phase == TouchPhase::ended ? _speed : Vec2{});
  }
  Vec2 way = toNode(touch.at) - toNode(touch.previous);
  if (!horizontal) way.x = 0;
  if (!vertical) way.y = 0;
  Vec2 next = _inner->pos + way, inside = within(next);
  // Beyond an edge the content follows at .4 of the way, each direction for itself: 10 points of
  // the finger move it 4.
  _inner->pos =
      bounces ? _inner->pos + Vec2{next.x == inside.x ? way.x : way.x * .4f, next.y == inside.y ? way.y : way.y * .4f}
              : inside;
  if (next != inside) watchEdges(next - inside);
}

void Scroll::released(Vec2 speed) {
  _speed = speed;
  Vec2 place = _inner->pos, inside = within(place);
  if (place != inside) {
    glideTo(inside, .25f);
    if (place.y < inside.y) tell(ScrollEvent::bounceTop);
    if (place.y > inside.y) tell(ScrollEvent::bounceBottom);
  } else if (speed.length() > slow) {
    _state = glides;
  } else {
    tell(ScrollEvent::settled);
  }
}

void Scroll::step(float dt) {
  auto alive = life();
  if (_state == glides) {
    Vec2 next = _inner->pos + _speed * dt, inside = within(next);
    _inner->pos = bounces ? next : inside;
    // Slows by time and not by number of steps: with friction a speed of 500 is about 55 after one
    // second. Beyond an edge the brake acts, the glide ends below 200 instead of 20, and released
    // sends the content back.
    _speed = _speed * std::exp(-dt * (next == inside ? friction : brake));
    if (_speed.length() < (next == inside ? slow : 10 * slow) || (!bounces && next != inside)) {
      _state = rests;
      released({});
    }
  } else if (_state == travels) {
    _time += dt;
    float share = std::min(_time / _seconds, 1.f);
    _inner->pos = mix(_from, _to, eased(Ease::sineOut, share));
    if (share >= 1) {
      _state = rests;
      tell(ScrollEvent::settled);
    }
  }
  // released and tell above may have run a handler that destroyed this view, and from here on its
  // members are used again.
  if (alive.expired()) return;
  Vec2 way = _inner->pos - std::exchange(_seen, _inner->pos);
  _hint = way == Vec2{} ? std::max(_hint - dt, 0.f) : .8f;
  // Half old and half new: 10 points in .02 seconds are 500, so from rest the speed becomes 250
  // and then 375. A finger that holds still before it lifts halves it with each step.
  if (_state == dragged && dt > 0) _speed = mix(_speed, way * (1 / dt), .5f);
  arrange();
  if (way == Vec2{}) return;
  if (_state == dragged || _state == glides || _wheeled) watchEdges(way);
  tell(ScrollEvent::scrolling);
}

void Scroll::watchEdges(Vec2 way) {
  Vec2 at = _inner->pos, far = lowest();
  bool come[4] = {way.y < 0 && at.y <= far.y + .5f, way.y > 0 && at.y >= -.5f, way.x > 0 && at.x >= -.5f,
                  way.x < 0 && at.x <= far.x + .5f};
  constexpr ScrollEvent events[4] = {ScrollEvent::toTop, ScrollEvent::toBottom, ScrollEvent::toLeft,
                                     ScrollEvent::toRight};
  for (int i = 0; i < 4; i++)
    if ((i < 2 ? vertical : horizontal) && come[i] && !std::exchange(_told[i], true)) tell(events[i]);
}

void Scroll::draw(Canvas& canvas) {
  Widget::draw(canvas);
  canvas.push({0, 0, size.x, size.y});
}
/// While it moves, a thin bar tells how much there is and where one is.
void Scroll::drawn(Canvas& canvas) {
  auto bar = [&](float view, float whole, float from, auto place) {
    // A view of 200 over a content of 800, with 200 passed, gives a bar of 50 at 50. As the bar is
    // never shorter than 24, its start is held back so that it does not run out of the view.
    float length = std::max(view * view / whole, 24.f),
          low = std::clamp(from / whole * view, 0.f, std::max(view - length, 0.f));
    if (_hint > 0 && whole > view + 1)
      canvas.fill(place(low + 3, length - 6), {63, 196, 255, uint8_t(150 * std::min(_hint * 3, 1.f))});
  };
  if (vertical)
    bar(size.y, _inner->size.y, -_inner->pos.y, [&](float low, float length) {
      return Rect{size.x - 5, low, 3, length};
    });
  if (horizontal)
    bar(size.x, _inner->size.x, -_inner->pos.x, [&](float low, float length) { return Rect{low, 2, length, 3}; });
  canvas.pop();
  Widget::drawn(canvas);
}

// List

struct List::Rows {
  std::shared_ptr<Widget> pattern;
  std::function<void(Widget&, size_t)> fill;
  std::vector<float> starts{0};  // where each row begins, from the first edge; one more than rows
  std::map<size_t, std::shared_ptr<Widget>> shown;
  std::vector<std::shared_ptr<Widget>> spare;
};

void List::setTemplate(std::shared_ptr<Widget> row) {
  // A pass of arrange or refresh under way holds the old Rows and sees by this pointer that they
  // were replaced. The new ones have no fill, so nothing shows until setRows.
  auto hidden = std::exchange(_rows, std::make_shared<Rows>());
  if (hidden)
    for (auto& [index, old] : hidden->shown) old->remove();
  _rows->pattern = std::move(row);
}

void List::setRows(size_t count, std::function<void(Widget&, size_t)> fill, std::function<float(size_t)> height) {
  if (!_rows || !_rows->pattern) return warn("ui", "list '" + name + "' has no template for its rows");
  bool across = !vertical;
  float usual = across ? _rows->pattern->size.x : _rows->pattern->size.y, end = margin;
  auto& starts = _rows->starts;
  starts.clear();
  for (size_t i = 0; i < count; i++) {
    starts.push_back(end);
    end += (height ? height(i) : usual) + gap;
  }
  starts.push_back(end);
  // The last gap is taken back: three rows of 40 with gap 10 and margin 5 start at 5, 55 and 105,
  // the closing entry is 155 and the length 150.
  end += margin - (count ? gap : 0);
  _rows->fill = std::move(fill);
  setInnerSize(across ? Vec2{end, size.y} : Vec2{size.x, end});
  for (auto& [index, row] : std::exchange(_rows->shown, {})) {
    row->remove(false);
    _rows->spare.push_back(row);
  }
  arrange();
}

/// They stay where they are, and so does a finger that is on one. `fill` may do anything here too.
void List::refresh() {
  auto rows = _rows;
  if (!rows || !rows->fill) return;
  auto fill = rows->fill;
  // Goes through a copy, as fill may change shown; each row is then looked up again, and skipped
  // if it has left its place.
  for (auto& [index, row] : std::map(rows->shown)) {
    auto still = rows->shown.find(index);
    if (_rows == rows && still != rows->shown.end() && still->second == row) fill(*row, index);
  }
}

/// `fill` may do anything, also call setRows: then this pass ends.
void List::arrange() {
  auto rows = _rows;
  if (!rows || !rows->fill) return;
  bool across = !vertical;
  float from = across ? -_inner->pos.x : _inner->pos.y - lowest().y, to = from + (across ? size.x : size.y);
  auto& starts = rows->starts;
  // The last row that starts at or before the edge. With starts of 5, 55, 105, 155 and from at 60,
  // upper_bound finds 105, so first is 1; from at 0 would give -1 and is held at 0.
  auto first = size_t(std::max<ptrdiff_t>(0, std::ranges::upper_bound(starts, from) - starts.begin() - 1));
  for (auto at = rows->shown.begin(); at != rows->shown.end();) {
    if (at->first >= first && at->first + 1 < starts.size() && starts[at->first] < to) {
      ++at;
      continue;
    }
    // Rows out of sight go to spare before new ones are needed, so the loop below can take them
    // instead of cloning the pattern.
    at->second->remove(false);
    rows->spare.push_back(at->second);
    at = rows->shown.erase(at);
  }
  for (size_t i = first; i + 1 < starts.size() && starts[i] < to; i++) {
    if (rows->shown.contains(i)) continue;
    auto row = rows->spare.empty() ? rows->pattern->clone() : rows->spare.back();
    if (!rows->spare.empty()) rows->spare.pop_back();
    float length = starts[i + 1] - starts[i] - gap;
    Vec2 wanted = across ? Vec2{length, row->size.y} : Vec2{row->size.x, length};
    if (wanted != row->size) row->resize(wanted);
    if (across) row->pos.x = starts[i] + row->anchor.x * length;
    else row->pos.y = _inner->size.y - starts[i] - (1 - row->anchor.y) * length;
    row->visible = row->contained = true;
    rows->shown[i] = row;
    _inner->add(row, int(i));  // in order, so that a path finds the nth of them
    auto fill = rows->fill;
    fill(*row, i);
    if (_rows != rows || !rows->shown.contains(i) || rows->shown[i] != row) return;
  }
}

void List::scrollToRow(size_t index, float seconds) {
  if (!_rows || index + 1 >= _rows->starts.size()) return;
  float start = _rows->starts[index] - margin;
  glideTo(within(vertical ? Vec2{_inner->pos.x, lowest().y + start} : Vec2{-start, _inner->pos.y}), seconds);
}

void List::copyTo(Widget& to) const {
  auto& list = static_cast<List&>(to);
  list.gap = gap;
  list.margin = margin;
  Scroll::copyTo(to);
  for (auto& row : std::vector(list._inner->children())) row->remove();  // they are made anew
  // The template is copied but fill is not, so a copied list stays empty until its own setRows.
  if (_rows && _rows->pattern) list.setTemplate(_rows->pattern->clone());
}

// Pages

Pages::Pages() {
  horizontal = true;
  vertical = false;
}

void Pages::arrange() {
  float width = float(std::max<size_t>(count(), 1)) * size.x;
  // turnTo below comes back here through glideTo; by then count and width agree, so it ends.
  if (std::exchange(_arranged, count()) == count() && _inner->size.x == width) return;
  _inner->size = {width, size.y};
  for (size_t i = 0; i < count(); i++) {
    auto& child = *_inner->children()[i];
    // The child's middle goes to the page's middle whatever its anchor: at index 1, with pages 300
    // wide, a child of 100 with its anchor at 0 gets 400 and not 450.
    child.pos = Vec2{(float(i) + .5f) * size.x, size.y / 2} + (child.anchor - Vec2{.5f, .5f}) * child.size;
  }
  turnTo(_page, 0);
}

size_t Pages::page() const { return std::min(_page, std::max<size_t>(count(), 1) - 1); }

void Pages::turnTo(size_t page, float seconds) {
  _page = std::min(page, std::max<size_t>(count(), 1) - 1);
  glideTo({-float(_page) * size.x, 0}, seconds);
}

void Pages::drag(TouchPhase phase, const Touch& touch) {
  // Set before Scroll::drag, which calls released when the finger lifts, and there this distance
  // decides. Above 0 the finger went left, towards the next page.
  _way = toNode(touch.start).x - toNode(touch.at).x;
  Scroll::drag(phase, touch);
}

void Pages::released(Vec2) {
  size_t next = page();
  if (_way > threshold) next = std::min(next + 1, std::max<size_t>(count(), 1) - 1);
  else if (_way < -threshold && next > 0) next--;
  swiped(next);
}

bool Pages::wheel(float notches) {
  size_t next = notches < 0 ? page() + 1 : page() - std::min<size_t>(page(), 1);
  if (next >= count() || next == page()) return false;
  swiped(next);
  return true;
}

void Pages::swiped(size_t to) {
  // Compared before turnTo changes _page. A drag that was too short comes here as well, to glide
  // back to the same page, and then onPage is not called.
  bool turned = to != _page;
  turnTo(to);
  if (auto f = onPage; f && turned) f(to);
}

void Pages::copyTo(Widget& to) const {
  static_cast<Pages&>(to).threshold = threshold;
  Scroll::copyTo(to);
}
