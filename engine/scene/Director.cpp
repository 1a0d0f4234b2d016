/*
 * Keeps the stack of scenes with an overlay above it, runs the frame and brings touches to the
 * nodes. A step moves a fade on, then runs updates, then actions, and last empties the trash,
 * where scenes that have left wait so that loops still holding pointers to their nodes can finish.
 * Touches are offered from the top down; a finger remembers its owners, who claimed it, and its
 * crowd, who just listen along. Handlers and hooks may change scenes, nodes and fingers at nearly
 * every call, so lists are copied or emptied before the calls and the state is looked at again
 * after them.
 */
#include "engine/scene/Director.h"

#include "engine/draw/Canvas.h"
#include "engine/scene/Stage.h"

Director::Director() : _stage(std::make_unique<Stage>()), _overlay(std::make_shared<Node>()) {
  _overlay->name = "overlay";
  // The overlay is in no scene and gets no enter here, so it is marked as on the stage by hand.
  _overlay->_onStage = true;
}

/// Whoever is still on the stage leaves it quietly: hooks may need what is gone by now.
Director::~Director() {
  auto quiet = [](auto& self, Node& n) -> void {
    n._onStage = false;
    if (n._rare) n._rare->actionSlot = n._rare->updateSlot = -1;
    for (auto& c : n._children) self(self, *c);
  };
  for (auto& s : _stage->scenes) quiet(quiet, *s);
  quiet(quiet, *_overlay);
}

// Scenes

Node* Director::scene() const { return _stage->scenes.empty() ? nullptr : _stage->scenes.back().get(); }
void Director::replaceScene(std::shared_ptr<Node> next) { _stage->change(std::move(next), false, 0, {}); }
void Director::pushScene(std::shared_ptr<Node> next) { _stage->change(std::move(next), true, 0, {}); }
void Director::fadeTo(std::shared_ptr<Node> next, float seconds, Color through, bool push) {
  _stage->change(std::move(next), push, seconds, through);
}
void Director::popScene() {
  _stage->endFade();
  if (_stage->scenes.empty()) return;
  auto old = std::move(_stage->scenes.back());
  _stage->scenes.pop_back();
  _stage->leave(std::move(old), true);
  if (!_stage->scenes.empty()) _stage->show(_stage->scenes.back());
}

// The stack is changed before the old scene leaves, so its hooks already find the new one on top.
// With A and B on the stack, replacing by C cleans up A, then B, and leaves C; pushing C keeps
// both, and B exits without cleanup, since it may come back.
void Director::Stage::change(std::shared_ptr<Node> next, bool push, float seconds, Color through) {
  endFade();
  if (!next) {  // the end: all of them go
    // Asked anew each time round, since a hook may put another scene on the stack.
    while (!scenes.empty()) {
      auto old = std::move(scenes.back());
      scenes.pop_back();
      leave(std::move(old), true);
    }
    return;
  }
  if (std::ranges::find(scenes, next) != scenes.end())
    return warn("scene", className(typeid(*next)) + " is on the stage already");
  auto old = scenes.empty() ? nullptr : scenes.back();
  if (old && !push) scenes.pop_back();
  if (!push)  // whoever slept below it has nobody to come back from
    for (auto& below : std::exchange(scenes, {})) leave(std::move(below), true);
  scenes.push_back(next);
  if (seconds > 0) {
    if (old) old->exit();
    if (scenes.back() != next) return leave(old, !push);  // a hook has changed the scene again
    // The old scene has exited but is held here, so that draw can paint it for the first half.
    // onShown of the new one waits for endFade.
    fade = Fade{old, !push, seconds, 0, through};
    next->enter();
  } else {
    if (old) leave(std::move(old), !push);
    if (!scenes.empty() && scenes.back() == next) show(next);
  }
}
// The hooks of enter may already have sent the scene away; then it isn't told that it was shown.
void Director::Stage::show(std::shared_ptr<Node> scene) {
  scene->enter();
  if (scene->_onStage) safely(*scene, [&] { scene->onShown(); });
}
void Director::Stage::leave(std::shared_ptr<Node> old, bool clean) {
  if (!old) return;
  old->exit();
  if (clean) old->cleanup();
  trash.push_back(std::move(old));
}
// The fade is taken out before hooks run: a hook that changes the scene finds none to end, and in
// onShown touches are no longer refused because of it. `old` is null if step let it go at the
// halfway point.
void Director::Stage::endFade() {
  if (!fade) return;
  auto done = *std::exchange(fade, std::nullopt);
  leave(done.old, done.clean);
  if (auto now = scenes.empty() ? nullptr : scenes.back(); now && now->_onStage) safely(*now, [&] { now->onShown(); });
}

// The frame

void Director::step(float dt) {
  dt = std::max(dt, 0.f);
  if (auto f = everyFrame) safely(*this, [&] { f(dt); });
  if (deaf()) _stage->cancelAll();
  // After a halt of 3 seconds everyFrame hears of all 3, but fades, updates and actions move on by
  // .1, so nothing leaps to its end.
  float motion = std::min(dt, .1f);
  if (auto& fade = _stage->fade) {
    fade->time += motion;
    if (fade->old && fade->time >= fade->seconds / 2) {
      auto old = std::move(fade->old);
      _stage->leave(std::move(old), fade->clean);
    }
    // Asked again, because a hook of the leaving scene may have ended this fade or begun another.
    if (fade && fade->time >= fade->seconds) _stage->endFade();
  }
  _stage->updates.each([motion](Node& n) {
    auto& update = *n._rare->update;
    safely(n, [&] { update(motion); });
  });
  _stage->actions.each([this, motion](Node& n) {
    n._rare->step(n, motion, live);
    if (n._rare->actions.empty()) _stage->actions.drop(n);
  });
  while (!_stage->trash.empty()) std::exchange(_stage->trash, {}).clear();
}

void Director::Stage::enter(Node& n) {
  if (!n._rare) return;
  if (!n._rare->actions.empty()) actions.add(n);
  if (n._rare->update) updates.add(n);
}
void Director::Stage::exit(Node& n) {
  if (!n._rare) return;
  actions.drop(n);
  updates.drop(n);
  letGo(n);
}

/// Opaque, and over the whole stage: the way from the node up to the scene, else nothing.
static std::vector<const Node*> hidesAll(const Node* n) {
  std::vector<const Node*> way;
  Affine place;
  // Without rotation and skew, two opposite corners are enough to know the whole area. An
  // ancestor's opacity counts just where it cascades down to the node.
  Vec2 size = n->size;
  for (auto* at = n; at; at = at->parent()) {
    bool counts = at == n || at->cascade;
    if (!at->visible || at->rotation != 0 || at->skew != Vec2{} || (counts && at->opacity < 255)) return {};
    place = at->toParent() * place;
    way.push_back(at);
  }
  Vec2 low = place({}), high = place(size);
  constexpr float slack = .5f;
  bool whole = low.x <= slack && low.y <= slack && high.x >= design.width - slack && high.y >= design.height - slack;
  return whole ? way : std::vector<const Node*>{};
}

void Director::draw(Canvas& canvas) {
  _stage->draws = canvas.draws();
  auto& fade = _stage->fade;
  auto shown = fade && fade->old ? fade->old.get() : scene();
  canvas.place = {};
  canvas._way.clear();
  if (auto cover = canvas._cover.lock()) canvas._way = hidesAll(static_cast<const Node*>(cover.get()));
  // A cover counts if its way ends in the scene painted now; one in another scene or in the
  // overlay hides nothing here.
  if (canvas._way.empty() || canvas._way.back() != shown) canvas._way.clear();
  canvas._cover.reset();
  if (shown) safely(*shown, [&] { shown->paint(canvas); });
  canvas.place = {};
  if (fade) {
    // Rises to 1 at the halfway point and falls again: in a fade of 1 second, .25 and .75 both
    // give .5. With no old scene the first half stays covered, as 2 - .1 / .5 = 1.8 is cut to 1.
    float half = fade->seconds / 2, hidden = fade->old ? fade->time / half : 2 - fade->time / half;
    canvas.tint = {255, 255, 255, uint8_t(255 * std::clamp(hidden, 0.f, 1.f))};
    canvas.blend = Blend::normal;
    canvas.shader = nullptr;
    canvas.fill(design, fade->through);
  }
  safely(*_overlay, [&] { _overlay->paint(canvas); });
}

Director::Counts Director::counts() const {
  Counts c{0, 0, _stage->draws};
  auto count = [&](auto& self, const Node& n) -> void {
    c.nodes++;
    if (n._rare) c.listeners += (n._rare->touch && n.hearsTouches()) + bool(n._rare->touches);
    for (auto& child : n._children) self(self, *child);
  };
  if (auto* s = scene()) count(count, *s);
  count(count, *_overlay);
  return c;
}

// Touch

std::shared_ptr<void> Director::closeTouches(const Owner& by) {
  auto closing = std::make_shared<std::weak_ptr<const Owner>>(by.life());
  std::erase_if(_stage->closings, [](auto& c) { return c.expired(); });
  _stage->closings.push_back(closing);
  return closing;
}
bool Director::deaf() const {
  return _stage->fade || std::ranges::any_of(_stage->closings, [](auto& c) {
           auto closing = c.lock();
           auto by = closing ? closing->lock() : nullptr;
           return by && by->awake();
         });
}

// Topmost first: later children before earlier ones, and a node after its children. The point is
// carried into each node's own coordinates on the way down. Clipping keeps the point from the
// children, while the node itself goes by its touchArea.
void Director::Stage::gather(Node& n, Vec2 inParent, std::vector<Node*>& found) const {
  if (!n.visible) return;
  Affine m = n.toParent();
  if (std::abs(m.a * m.d - m.b * m.c) < 1e-9f) return;  // flat: nothing to touch
  Vec2 p = m.inverse()(inParent);
  if (!n.clipsTouches() || Rect{0, 0, n.size.x, n.size.y}.contains(p))
    for (size_t i = n._children.size(); i-- > 0;) gather(*n._children[i], p, found);
  if (n._rare && (n._rare->touches || (n._rare->touch && n.hearsTouches())) && n.touchArea().contains(p))
    found.push_back(&n);
}
std::vector<Node*> Director::Stage::under(Vec2 at) const {
  std::vector<Node*> found;
  gather(*director->_overlay, at, found);
  if (!scenes.empty()) gather(*scenes.back(), at, found);
  return found;
}
bool Director::Stage::holdsFinger(const Node& n) const {
  return std::ranges::any_of(
      fingers, [&](auto& f) { return std::ranges::find(f.second->owners, &n) != f.second->owners.end(); });
}

/// While it lives, that touch is the one that is handled. A handler may tap too.
struct Director::Stage::Handling {
  Handling(Stage& stage, const Touch& touch) : stage(stage), before(std::exchange(stage.handled, &touch)) {}
  ~Handling() { stage.handled = before; }
  Stage& stage;
  const Touch* const before;
};
const Touch* Director::handled() const { return _stage->handled; }

void Director::touchBegan(int id, Vec2 at) {
  touchCancelled(id);
  if (deaf() || !design.contains(at)) return;
  // Shared, because a handler may cancel this touch and so erase it from the map while the loop
  // still uses it.
  auto finger = _stage->fingers[id] = std::make_shared<Stage::Finger>(Stage::Finger{{id, at, at, at}, {}, {}});
  Stage::Handling handling(*_stage, finger->touch);
  for (auto* n : _stage->under(at)) {  // removed ones live until the frame ends
    if (!n->seen()) continue;
    if (auto* l = n->_rare->touch.get(); l && l->began && n->hearsTouches()) {
      // A node owns one finger at a time. While it is busy it isn't asked about a second one, but
      // still keeps it from those below if it swallows.
      bool mine = false, busy = _stage->holdsFinger(*n);
      if (!busy) safely(*n, [&] { mine = l->began(finger->touch); });
      if (mine && n->_onStage) finger->owners.push_back(n);
      else if (mine && l->cancelled) safely(*n, [&] { l->cancelled(finger->touch); });  // it has left the stage by that
      if ((mine || busy) && l->swallow && !n->passesTouches()) return;
      // The finger is compared and not just its id, since a new touch may have begun under the
      // same id.
      if (auto now = _stage->fingers.find(id); now == _stage->fingers.end() || now->second != finger)
        return;  // cancelled by a handler
    }
    if (auto* l = n->_rare->touches.get(); l && n->_onStage) {
      finger->crowd.push_back(n);
      if (l->began) safely(*n, [&] { l->began({finger->touch}); });
    }
  }
}

void Director::touchMoved(const std::vector<std::pair<int, Vec2>>& moves) {
  if (deaf()) return _stage->cancelAll();
  // First all positions are set, then handlers are called, so that one that follows two fingers
  // finds both where they are now.
  std::vector<std::shared_ptr<Stage::Finger>> moved;
  for (auto& [id, at] : moves) {
    auto found = _stage->fingers.find(id);
    if (found == _stage->fingers.end()) continue;
    auto& touch = found->second->touch;
    touch.previous = std::exchange(touch.at, at);
    moved.push_back(found->second);
  }
  std::vector<Node*> crowd;
  for (auto& finger : moved) {
    for (auto* n : std::vector(finger->owners)) {
      if (std::ranges::find(finger->owners, n) == finger->owners.end()) continue;  // it let go meanwhile
      if (!n->seen()) _stage->letGo(*n);
      else if (auto* l = n->_rare->touch.get(); l && l->moved) safely(*n, [&] { l->moved(finger->touch); });
    }
    for (auto* n : finger->crowd)
      if (std::ranges::find(crowd, n) == crowd.end()) crowd.push_back(n);
  }
  for (auto* n : crowd) {
    // One call with the moved fingers that this node still follows, as zooming with two of them
    // needs. Empty if it let go during an earlier call.
    std::vector<Touch> all;
    for (auto& finger : moved)
      if (std::ranges::find(finger->crowd, n) != finger->crowd.end()) all.push_back(finger->touch);
    if (all.empty()) continue;
    if (!n->seen()) _stage->letGo(*n);
    else if (auto* l = n->_rare->touches.get(); l && l->moved) safely(*n, [&] { l->moved(all); });
  }
}

void Director::touchEnded(int id, Vec2 at) {
  if (deaf()) return _stage->cancelAll();
  auto found = _stage->fingers.find(id);
  if (found == _stage->fingers.end()) return;
  auto finger = found->second;
  finger->touch.previous = std::exchange(finger->touch.at, at);
  Stage::Handling handling(*_stage, finger->touch);
  // An owner is taken off the list before it is told, so it can't also get a cancel for this
  // finger. The list is read anew each time, as a handler may hand the touch over.
  while (!finger->owners.empty()) {
    auto* n = finger->owners.front();
    if (!n->seen()) {
      _stage->letGo(*n);
      continue;
    }
    finger->owners.erase(finger->owners.begin());
    if (auto* l = n->_rare->touch.get(); l && l->ended) safely(*n, [&] { l->ended(finger->touch); });
  }
  while (!finger->crowd.empty()) {
    auto* n = finger->crowd.front();
    finger->crowd.erase(finger->crowd.begin());
    if (auto* l = n->_rare->touches.get(); l && l->ended) safely(*n, [&] { l->ended({finger->touch}); });
  }
  if (auto now = _stage->fingers.find(id); now != _stage->fingers.end() && now->second == finger)
    _stage->fingers.erase(now);
}

void Director::touchCancelled(int id) { _stage->cancel(id); }

void Director::cancelOthers() {
  // Goes through a copy, as cancel erases from the map. Without a touch being handled, all are
  // cancelled.
  for (auto& [id, finger] : std::map(_stage->fingers))
    if (&finger->touch != _stage->handled) _stage->cancel(id);
}

// The new owner gets no began, just what follows; the former ones hear that it was cancelled. The
// crowd stays as it is.
void Director::handOver(int touch, Node& to) {
  auto found = _stage->fingers.find(touch);
  if (found == _stage->fingers.end()) return;
  auto finger = found->second;
  auto before = std::exchange(finger->owners, {&to});
  for (auto* n : before)
    if (auto* l = n->_rare->touch.get(); n != &to && l && l->cancelled)
      safely(*n, [&] { l->cancelled(finger->touch); });
}

void Director::tap(Vec2 at) {
  int id = --_stage->taps;  // its own: a handler may tap too
  touchBegan(id, at);
  touchEnded(id, at);
}

// Finger and lists are emptied before the calls, so a handler that cancels the same id again finds
// nothing.
void Director::Stage::cancel(int id) {
  auto found = fingers.find(id);
  if (found == fingers.end()) return;
  auto finger = std::move(found->second);
  fingers.erase(found);
  for (auto* n : std::exchange(finger->owners, {}))
    if (auto* l = n->_rare->touch.get(); l && l->cancelled) safely(*n, [&] { l->cancelled(finger->touch); });
  for (auto* n : std::exchange(finger->crowd, {}))
    if (auto* l = n->_rare->touches.get(); l && l->cancelled) safely(*n, [&] { l->cancelled({finger->touch}); });
}
void Director::Stage::cancelAll() {
  while (!fingers.empty()) cancel(fingers.begin()->first);
}
// Ends the node's part in the touches and tells it so; the fingers go on for their other
// listeners.
void Director::Stage::letGo(Node& n) {
  for (auto& [id, finger] : std::map(fingers)) {
    if (std::erase(finger->owners, &n))
      if (auto* l = n._rare->touch.get(); l && l->cancelled) safely(n, [&] { l->cancelled(finger->touch); });
    if (std::erase(finger->crowd, &n))
      if (auto* l = n._rare->touches.get(); l && l->cancelled) safely(n, [&] { l->cancelled({finger->touch}); });
  }
}

/// What keeps touches from `below` also keeps the wheel from it, unless it lies on it.
void Director::wheel(Vec2 at, float notches) {
  if (deaf() || !design.contains(at)) return;
  std::vector<Node*> above;
  for (auto* n : _stage->under(at)) {
    auto* single = n->hearsTouches() ? n->_rare->touch.get() : nullptr;
    // Walks up from each swallowing node met so far. If that leads to `n`, the node lies on it and
    // doesn't block: a button on a list lets the list have the wheel, a panel beside it in the
    // tree does not.
    bool blocked = std::ranges::any_of(above, [n](const Node* a) {
      while (a && a != n) a = a->parent();
      return !a;
    });
    if (blocked) continue;
    bool mine = false;
    if (single && single->wheel) safely(*n, [&] { mine = single->wheel(notches); });
    if (mine) return;
    if (auto* l = n->_rare->touches.get(); l && n->_onStage) {
      // Two fingers, 200 points apart, around the pointer.
      float half = 100, wider = half * std::pow(1.1f, notches);
      Touch a{-1, at - Vec2{0, half}, at - Vec2{0, half}, at - Vec2{0, half}},
          b{-2, at + Vec2{0, half}, at + Vec2{0, half}, at + Vec2{0, half}};
      auto tell = [&](auto& what) {
        if (what && n->_onStage) safely(*n, [&] { what({a, b}); });
      };
      tell(l->began);
      a.at = at - Vec2{0, wider};
      b.at = at + Vec2{0, wider};
      tell(l->moved);
      // The fingers rest at the end, so that the last call doesn't bring the same movement again.
      a.previous = a.at;
      b.previous = b.at;
      tell(l->ended);
      return;
    }
    if (single && single->began && single->swallow && !n->passesTouches()) above.push_back(n);
  }
}

// Who could keep a touch at this point from those below. Its began isn't called, so it may still
// decline a real one.
Node* Director::touched(Vec2 at) const {
  if (deaf() || !design.contains(at)) return nullptr;
  for (auto* n : _stage->under(at))
    if (auto* l = n->_rare->touch.get(); l && l->began && l->swallow && n->hearsTouches() && !n->passesTouches())
      return n;
  return nullptr;
}
