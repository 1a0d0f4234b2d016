/*
 * Gives every widget its touches, its press zoom, its resizing, its copying and its timelines.
 * Touches come in through the listener set in the constructor; `finger` in Part names the one
 * touch followed, and `drags` says that it now moves a scroll view instead of pressing. Resizing
 * and cloning go down the tree through inside(), where a widget's children lie. A timeline is
 * played by an action on the widget, and Part keeps only weak pointers to the runs, by name.
 */
#include "engine/ui/Widget.h"

#include "engine/draw/Canvas.h"
#include "engine/scene/Armature.h"
#include "engine/scene/Director.h"
#include "engine/ui/Part.h"

static constexpr int zoomTag = -1001;
static constexpr float tapReach = 16;  // points that a finger may slip on what passes touches on, or fills the stage

Widget::Widget() : _part(std::make_unique<Part>()) {
  anchor = {.5f, .5f};
  cascade = true;
  // Node's own version, because Widget::onTouch would make every widget touchable.
  Node::onTouch({.began = [this](const Touch& t) { return touchBegan(t); },
                 .moved = [this](const Touch& t) { touchMoved(t); },
                 .ended = [this](const Touch& t) { touchEnded(t, false); },
                 .cancelled = [this](const Touch& t) { touchEnded(t, true); },
                 .wheel = [this](float notches) { return wheel(notches); }});
}
// Defined here because the unique_ptr needs the whole of Part to delete it.
Widget::~Widget() = default;

void Widget::onTouch(TouchListener listener) {
  // A listener without `began` turns touches off. Read before the move empties the listener.
  touchable = bool(listener.began);
  Node::onTouch(std::move(listener));
}

Rect Widget::touchArea() const { return hitArea.value_or(Rect{0, 0, size.x, size.y}); }

void Widget::draw(Canvas& canvas) {
  // Remembers what was counted, so that drawn takes back the same even if `grey` changes in
  // between.
  if ((_part->greyed = grey)) canvas.grey++;
}

void Widget::drawn(Canvas& canvas) {
  if (_part->greyed) canvas.grey--;
}

// Touches

bool Widget::touchBegan(const Touch& touch) {
  if (_part->finger) return true;  // a second one: kept from what lies below, and ignored
  _part->finger = touch.id;
  for (Node* n = this; n; n = n->parent())
    if (auto* widget = dynamic_cast<Widget*>(n)) widget->fingerInside();
  press(true);
  finger(TouchPhase::began, touch);
  // Called through a copy, so that the callback may replace onPhase while it runs.
  if (auto f = onPhase) f(TouchPhase::began, touch);
  return true;
}

/// The scroll view around it, or itself, that a finger has begun to move.
Widget* Widget::taker(const Touch& touch) {
  if (passTouches || keepsFinger()) return nullptr;  // the scroll view hears of the touch by itself, or shall not
  // The nearest willing view wins. One that already follows another finger is passed over.
  for (Node* n = this; n; n = n->parent())
    if (auto* w = dynamic_cast<Widget*>(n);
        w && w->wantsFinger(touch) && w->_part->finger.value_or(touch.id) == touch.id)
      return w;
  return nullptr;
}

void Widget::touchMoved(const Touch& touch) {
  if (_part->finger != touch.id) return;
  if (_part->drags) return drag(TouchPhase::moved, touch);
  if (auto* view = taker(touch)) {
    // When the widget itself scrolls, its press is first cancelled. That clears `finger`, so it is
    // set again below before the drag begins.
    if (view == this) touchEnded(touch, true);
    else director->handOver(touch.id, *view);
    view->_part->finger = touch.id;
    view->_part->drags = true;
    return view->drag(TouchPhase::began, touch);
  }
  finger(TouchPhase::moved, touch);
  if (auto f = onPhase) f(TouchPhase::moved, touch);
}

void Widget::touchEnded(const Touch& touch, bool cancelled) {
  if (_part->finger != touch.id) return;
  _part->finger.reset();
  // A drag ends here, without release or tap; the press was over when the drag began.
  if (std::exchange(_part->drags, false)) return drag(cancelled ? TouchPhase::cancelled : TouchPhase::ended, touch);
  press(false);
  // taker is asked again, for a swipe may end before any move was handled; then it is no tap
  // either.
  bool inside = !cancelled && touchable && touchArea().contains(toNode(touch.at)) && !taker(touch);
  bool wide = size.x >= design.width && size.y >= design.height;  // it lies behind something: a swipe there is no tap
  // A button needs only to be left inside. One that passes touches on, or is wide, also needs a
  // short way: 10 points make a tap, 16 do not.
  bool tap = inside && ((!passTouches && !wide) || (touch.at - touch.start).length() < tapReach);
  auto phase = inside ? TouchPhase::ended : TouchPhase::cancelled;
  finger(phase, touch);
  if (auto f = onPhase) f(phase, touch);
  if (auto f = onRelease; f && tap) f();
}

void Widget::press(bool down) {
  if (down && pressZoom) {
    // Kept from the first press on. A second press while it still shrinks would otherwise take a
    // half-grown scale for the resting one.
    if (!_part->unpressed) _part->unpressed = scale;
    stopActions(zoomTag);
    run(scaleTo(.06f, *_part->unpressed * 1.06f), zoomTag);
  } else if (!down && _part->unpressed) {
    stopActions(zoomTag);
    // Forgotten only when the shrinking is done; a new press stops this action, and the resting
    // scale stays known.
    run(seq({scaleTo(.1f, *_part->unpressed), call([this] { _part->unpressed.reset(); })}), zoomTag);
  }
}

void Widget::onExit() {
  if (!_part->unpressed) return;
  stopActions(zoomTag);
  // Back to the resting scale at once, as the shrinking has just been stopped.
  scale = *std::exchange(_part->unpressed, std::nullopt);
}

// Places and copies

void Widget::resize(Vec2 now) {
  Vec2 before = std::exchange(size, now);
  resized(before);
  // One axis. Take a parent growing from 100 to 200 and a centred child of length 20 at 50: pinned
  // low it stays at 50, pinned high it goes to 150, pinned on both sides it is 120 long at 100,
  // and unpinned its middle scales to 100. With a `before` of 0 an unpinned child stays, which
  // avoids the division.
  auto follow = [](float& pos, float& length, float anchor, float before, float now, bool low, bool high) {
    float grown = low && high ? std::max(0.f, length + now - before) : length;
    float start = pos - anchor * length, middle = start + length / 2;
    if (!low && high) start += now - before;
    if (!low && !high && before > 0) start = middle * now / before - length / 2;
    length = grown;
    pos = start + anchor * length;
  };
  // Children that lie on another widget are not measured against this size.
  if (&inside() != this) return;
  for (auto& child : children()) {
    auto* widget = dynamic_cast<Widget*>(child.get());
    auto pin = widget ? widget->_part->pin : decltype(Part::pin){};
    Vec2 length = child->size;
    follow(child->pos.x, length.x, child->anchor.x, before.x, now.x, pin.left, pin.right);
    follow(child->pos.y, length.y, child->anchor.y, before.y, now.y, pin.bottom, pin.top);
    // The child still has its old size here, which its own resize needs for its children.
    if (widget && length != child->size) widget->resize(length);
  }
}

static void copyNode(const Node& from, Node& to) {
  to.name = from.name;
  to.tag = from.tag;
  to.pos = from.pos;
  to.size = from.size;
  to.anchor = from.anchor;
  to.scale = from.scale;
  to.skew = from.skew;
  to.rotation = from.rotation;
  to.opacity = from.opacity;
  to.color = from.color;
  to.visible = from.visible;
  to.cascade = from.cascade;
  to.covers = from.covers;
  to.contained = from.contained;
  to.shader = from.shader;
}

// Kinds other than widgets, particles and armatures give null, and copyTo leaves them out.
static std::shared_ptr<Node> copyOf(const Node& node) {
  if (auto* widget = dynamic_cast<const Widget*>(&node)) return widget->clone();
  std::shared_ptr<Node> twin;
  if (auto* particles = dynamic_cast<const Particles*>(&node)) twin = particles->clone();
  if (auto* armature = dynamic_cast<const Armature*>(&node)) twin = armature->clone();
  if (twin) copyNode(node, *twin);
  return twin;
}

std::shared_ptr<Widget> Widget::clone() const {
  auto twin = blank();
  // blank and copyTo are virtual, so the twin is of the same kind, with that kind's own fields.
  copyTo(*twin);
  return twin;
}

void Widget::copyTo(Widget& to) const {
  copyNode(*this, to);
  // The copy is not pressed, so it gets the resting scale rather than the grown one.
  if (_part->unpressed) to.scale = *_part->unpressed;
  to.touchable = touchable;
  to.passTouches = passTouches;
  to.grey = grey;
  to.pressZoom = pressZoom;
  to.hitArea = hitArea;
  to.data = data;
  to._part->pin = _part->pin;
  to._part->timelines = _part->timelines;
  // Goes with pos, which already contains it; otherwise a `move` on the copy would count that
  // distance twice.
  to._part->moved = _part->moved;
  to._part->joined = _part->joined;
  for (auto& child : const_cast<Widget*>(this)->inside().children())
    if (auto twin = copyOf(*child)) to.inside().add(twin, child->z());
}

Node* findByPath(Node& from, std::string_view path) {
  Node* at = &from;
  while (at && !path.empty()) {
    auto step = path.substr(0, path.find('/'));
    path.remove_prefix(std::min(path.size(), step.size() + 1));
    int nth = 1;
    // Only digits after the last # make a number; otherwise it belongs to the name. #0 finds
    // nothing.
    if (auto hash = step.rfind('#'); hash != step.npos && step.find_first_not_of("0123456789", hash + 1) == step.npos) {
      nth = std::atoi(std::string(step.substr(hash + 1)).c_str());
      step = step.substr(0, hash);
    }
    auto* widget = dynamic_cast<Widget*>(at);
    auto& children = widget ? widget->inside().children() : at->children();
    // Counts down only where the name fits: for row#3, the third row brings nth to 0.
    auto found = std::ranges::find_if(children, [&](auto& c) { return c->name == step && --nth == 0; });
    at = found == children.end() ? nullptr : found->get();
  }
  return at;
}

// Timelines

void Widget::play(const std::string& timeline, std::function<void()> atEnd) {
  start(timeline, false, std::move(atEnd));
}
void Widget::loop(const std::string& timeline) { start(timeline, true, {}); }

void Widget::start(const std::string& timeline, bool loop, std::function<void()> atEnd) {
  // A run of the same name is stopped, and its atEnd is never called; other timelines go on.
  stopTimeline(timeline);
  auto known = _part->timelines.find(timeline);
  if (known == _part->timelines.end()) {
    warn("ui", "'" + name + "' has no timeline " + timeline);
    if (atEnd) after(0, std::move(atEnd));  // whoever waits for the end must not wait for ever
    return;
  }
  auto tell = [this](const Timeline::Event& e) {
    if (auto f = onFrameEvent) f(e.name, e.value);
  };
  auto work = std::make_shared<TimelineRun>(known->second, *this, loop || known->second->loops, tell);
  _part->running[timeline] = work;
  // The action owns the run. `stopped` is set before atEnd is called, so atEnd may play the same
  // timeline again without stopping a live run.
  run(seq({eachFrame([work](float dt) { return work->advance(dt); }), call([work, atEnd = std::move(atEnd)] {
             if (!std::exchange(work->stopped, true) && atEnd) atEnd();
           })}));
}

// Null if it was never started, its action is gone or it was stopped. A paused run still counts as
// playing.
static std::shared_ptr<TimelineRun> runOf(const std::map<std::string, std::weak_ptr<TimelineRun>>& all,
                                          const std::string& name) {
  auto found = all.find(name);
  auto run = found == all.end() ? nullptr : found->second.lock();
  return run && !run->stopped ? run : nullptr;
}

void Widget::stopTimeline(const std::string& timeline) {
  // Only sets the flag; the action ends when advance next returns false.
  if (auto run = runOf(_part->running, timeline)) run->stopped = true;
}
void Widget::pauseTimeline(const std::string& timeline) {
  if (auto run = runOf(_part->running, timeline)) run->paused = true;
}
void Widget::resumeTimeline(const std::string& timeline) {
  if (auto run = runOf(_part->running, timeline)) run->paused = false;
}
bool Widget::playing(const std::string& timeline) const { return runOf(_part->running, timeline) != nullptr; }
bool Widget::hasTimeline(const std::string& timeline) const { return _part->timelines.contains(timeline); }
