/*
 * Keeps a tree of nodes and takes it through entering and leaving the stage, actions, touch
 * listeners and drawing. Children lie in a list sorted by z, which painting walks between a node's
 * own draw and its drawn. A node, action, update or listener that is taken out goes to the stage's
 * trash, since it may be the very thing that is running. Hooks and action steps may change the
 * tree, so the loops around them use copies or indices and check the state again. Places are
 * chained through toParent.
 */
#include "engine/scene/Node.h"

#include <limits>
#include <numbers>

#include "engine/draw/Canvas.h"
#include "engine/scene/Stage.h"

Node::Node() = default;
Node::~Node() {
  for (auto& c : _children) c->_parent = nullptr;  // somebody may hold them
}

// The tree

void Node::insert(std::shared_ptr<Node> child, int z) {
  // Starts at this node and climbs, so neither the node itself nor one of its ancestors can become
  // its child; such a ring would keep itself alive and never end a walk to the root.
  for (auto* n = this; n; n = n->_parent)
    if (n == child.get()) return warn("scene", className(typeid(*this)) + " '" + name + "' can't lie on itself");
  // Takes it from its former parent with actions and update kept; without a parent this does
  // nothing.
  child->remove(false);
  child->_parent = this;
  child->_z = z;
  // Behind those with an equal z, which keeps the list sorted and puts the newest on top.
  _children.insert(std::ranges::upper_bound(_children, z, {}, &Node::_z), child);
  if (_onStage) child->enter();
}

std::shared_ptr<Node> Node::hold() const {
  if (!_parent) return nullptr;
  auto at = std::ranges::find(_parent->_children, this, &std::shared_ptr<Node>::get);
  return at == _parent->_children.end() ? nullptr : *at;
}

// Holds a share before anything else, because the exit hooks may drop the others. The node leaves
// the stage while it still has its parent, is then unlinked, and the trash takes over the share. A
// node without a parent is left as it is, also without cleanup.
void Node::remove(bool clean) {
  auto self = hold();
  if (!self) return;
  exit();
  if (clean) cleanup();
  if (_parent) std::erase(_parent->_children, self);  // a hook may have been quicker
  _parent = nullptr;
  if (director) director->_stage->trash.push_back(std::move(self));
}

void Node::removeChildren() {
  // A copy, as each removal erases from the real list.
  for (auto& c : std::vector(_children)) c->remove();
}

Node* Node::child(std::string_view wanted) const {
  auto at = std::ranges::find(_children, wanted, [](auto& c) { return std::string_view(c->name); });
  return at == _children.end() ? nullptr : at->get();
}
Node* Node::childByTag(int wanted) const {
  auto at = std::ranges::find(_children, wanted, [](auto& c) { return c->tag; });
  return at == _children.end() ? nullptr : at->get();
}

// With an unchanged z the node keeps its place among equals; with a new one it goes behind those
// that already have it.
void Node::setZ(int z) {
  if (z == _z) return;
  _z = z;
  auto self = hold();
  if (!self) return;
  auto& list = _parent->_children;
  std::erase(list, self);
  list.insert(std::ranges::upper_bound(list, z, {}, &Node::_z), self);
}

// On and off the stage. A hook may do anything, also undo what called it.

void Node::enter() {
  if (_onStage) return;
  // Set before the children enter: a child that a hook inserts here enters through insert, and a
  // second enter returns at once.
  _onStage = true;
  director->_stage->enter(*this);
  for (auto& c : std::vector(_children))
    if (_onStage && c->_parent == this) c->enter();
  // The children have entered by now, so onEnter finds them on the stage; leaving goes the other
  // way round, the node's own onExit first.
  if (_onStage) safely(*this, [this] { onEnter(); });
}

void Node::exit() {
  if (!_onStage) return;
  _onStage = false;
  if (director) director->_stage->exit(*this);
  safely(*this, [this] { onExit(); });
  for (auto& c : std::vector(_children))
    if (!_onStage) c->exit();
}

void Node::cleanup() {
  stopActions();
  setUpdate({});
  safely(*this, [this] { onCleanup(); });
  for (auto& c : std::vector(_children)) c->cleanup();
}

// Places

/// Cosine and sine, exact at right angles, so that what is turned by them stays sharp; and three times as quick as the
/// library's.
static Vec2 direction(float degrees) {
  // The nearest quarter turn, which leaves at most 45 degrees for the series. 100 degrees give
  // quarter 1 and a rest of 10: sine .174 and cosine .985 are swapped, and the cosine gets its
  // minus, so the result is -.174 and .985.
  auto quarter = int64_t(degrees * (1 / 90.f) + (degrees < 0 ? -.5f : .5f));
  float x = (degrees - float(quarter) * 90) * (std::numbers::pi_v<float> / 180), q = x * x, qq = q * q;
  float s = x * (1 - q * (1 / 6.f) + qq * (1 / 120.f - q * (1 / 5040.f)));
  float c = 1 - q * .5f + qq * (1 / 24.f - q * (1 / 720.f) + qq * (1 / 40320.f));
  if (quarter & 1) std::swap(s, c);
  return {(quarter + 1) & 2 ? -c : c, quarter & 2 ? -s : s};
}

Affine Node::toParent() const {
  Affine m{scale.x, 0, 0, scale.y, pos.x, pos.y};
  if (rotation != 0) {
    auto [c, s] = direction(rotation);
    m = {c * scale.x, -s * scale.x, s * scale.y, c * scale.y, pos.x, pos.y};
  }
  if (skew.x != 0 || skew.y != 0) {
    auto slope = [](float degrees) { return std::tan(degrees * (std::numbers::pi_v<float> / 180)); };
    m = m * Affine{1, slope(skew.y), slope(skew.x), 1, 0, 0};
  }
  // Moves the origin so that the anchor lands on `pos`. With size 100 x 40, anchor .5 and .5,
  // scale 2 and pos 300, 200 the corner lies at 200, 160.
  float x = anchor.x * size.x, y = anchor.y * size.y;
  m.tx -= m.a * x + m.c * y;
  m.ty -= m.b * x + m.d * y;
  return m;
}
Vec2 Node::toWorld(Vec2 p) const {
  for (auto* n = this; n; n = n->_parent) p = n->toParent()(p);
  return p;
}
Vec2 Node::toNode(Vec2 p) const {
  // The outermost place is undone first, the reverse of toWorld.
  if (_parent) p = _parent->toNode(p);
  return toParent().inverse()(p);
}

Rect Node::box() const { return bounds(toParent(), {0, 0, size.x, size.y}); }

Rect Node::worldBox() const {
  Affine place;
  for (auto* n = _parent; n; n = n->_parent) place = n->toParent() * place;
  // Inside out at first, so that the first box replaces both corners; if they are still crossed at
  // the end, nothing had a size, and an empty box at the node's origin is returned.
  Vec2 low{std::numeric_limits<float>::max(), std::numeric_limits<float>::max()}, high = low * -1.f;
  auto join = [&](auto& self, const Node& n, const Affine& outer) -> void {
    Affine m = outer * n.toParent();
    if (n.size.x > 0 || n.size.y > 0) {
      Rect r = bounds(m, {0, 0, n.size.x, n.size.y});
      low = {std::min(low.x, r.x), std::min(low.y, r.y)};
      high = {std::max(high.x, r.x + r.width), std::max(high.y, r.y + r.height)};
    }
    for (auto& c : n._children)
      if (c->visible) self(self, *c, m);
  };
  join(join, *this, place);
  if (low.x > high.x) return {toWorld({}).x, toWorld({}).y, 0, 0};
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

bool Node::seen() const {
  if (!_onStage) return false;
  for (auto* n = this; n; n = n->_parent)
    if (!n->visible) return false;
  return true;
}

// Time

void Node::run(Action action, int actionTag) {
  if (!_rare) _rare = std::make_unique<Rare>();
  // Only stored here: it starts in the next step, so what it reads of the node is read then.
  _rare->actions.push_back({std::move(action), nullptr, actionTag});
  if (_onStage) director->_stage->actions.add(*this);
}

/// What runs may be what stops it: it lives until the frame ends.
void Node::Rare::stop(Node& node, size_t i) {
  auto& r = actions[i];
  // The entry stays in the list, marked as ended, so that indices hold during a step; Rare::step
  // erases it afterwards.
  if (std::exchange(r.ended, true)) return;
  if (r.run) {
    r.run->stopped = true;
    r.run->abandon(node);
  }
  if (director) director->_stage->trash.push_back(std::make_shared<Running>(std::move(r)));
}
void Node::stopActions() {
  for (size_t i = 0; _rare && i < _rare->actions.size(); i++) _rare->stop(*this, i);
}
void Node::stopActions(int wanted) {
  for (size_t i = 0; _rare && i < _rare->actions.size(); i++)
    if (_rare->actions[i].tag == wanted) _rare->stop(*this, i);
}
bool Node::running(int wanted) const {
  return _rare && std::ranges::any_of(_rare->actions, [wanted](auto& r) { return !r.ended && r.tag == wanted; });
}

void Node::Rare::step(Node& node, float dt, bool live) {
  for (auto& r : actions)  // those that begin together all see the node as it stands now
    if (!r.run && !r.ended) r.run = r.action.plan().start(node);
  bool ended = false;
  // The count is taken beforehand, so an action that a step adds waits for the next round. Indices
  // are used because adding may move the list.
  for (size_t i = 0, end = actions.size(); i < end && node._onStage; i++) {
    if (!actions[i].ended) {
      auto* run = actions[i].run.get();
      // What a long frame has loaded doesn't miss its own beginning.
      float mine = std::exchange(actions[i].stepped, true) || !live ? dt : std::min(dt, .05f), left = 0;
      // A result below zero means that it goes on; zero or more ends it, and so does a failure.
      bool good = safely(node, [&] { left = run->step(node, run->stopped, mine); });
      if (!good || left >= 0) stop(node, i);
    }
    ended = ended || actions[i].ended;
  }
  if (ended) std::erase_if(actions, [](auto& r) { return r.ended; });
}

void Node::setUpdate(std::function<void(float)> f) {
  if (!_rare) {
    if (!f) return;
    _rare = std::make_unique<Rare>();
  }
  // The old function may be the one that calls this, so it is handed to the trash before its place
  // is filled.
  if (_rare->update && director) director->_stage->trash.push_back(std::shared_ptr<void>(std::move(_rare->update)));
  _rare->update = f ? std::make_unique<std::function<void(float)>>(std::move(f)) : nullptr;
  if (!_onStage) return;
  if (_rare->update) director->_stage->updates.add(*this);
  else director->_stage->updates.drop(*this);
}

// Touch

void Node::onTouch(TouchListener listener) {
  if (!_rare) _rare = std::make_unique<Rare>();
  if (_rare->touch && director) director->_stage->trash.push_back(std::shared_ptr<void>(std::move(_rare->touch)));
  // Without `began` or `wheel` the listener counts as empty, even if it has other handlers.
  _rare->touch = listener.began || listener.wheel ? std::make_unique<TouchListener>(std::move(listener)) : nullptr;
}
void Node::onTouches(TouchesListener listener) {
  if (!_rare) _rare = std::make_unique<Rare>();
  if (_rare->touches && director) director->_stage->trash.push_back(std::shared_ptr<void>(std::move(_rare->touches)));
  bool any = listener.began || listener.moved || listener.ended || listener.cancelled;
  _rare->touches = any ? std::make_unique<TouchesListener>(std::move(listener)) : nullptr;
}
Rect Node::touchArea() const {
  constexpr float far = 1e6f;
  return size == Vec2{} ? Rect{-far, -far, 2 * far, 2 * far} : Rect{0, 0, size.x, size.y};
}

// Drawing

static uint8_t times(uint8_t a, uint8_t b) { return uint8_t((a * b + 127) / 255); }

void Node::paint(Canvas& canvas) {
  const Affine outer = canvas.place;
  paint(canvas, outer, {});
  canvas.place = outer;
}

/// The first child that no opaque one hides. `way` leads down to the one that does.
static size_t firstSeen(const Node& n, std::vector<const Node*>& way) {
  // `way` is a stack with the next node to be painted at its back. Each node on it takes itself
  // off and looks up the child that follows: if that is the third, painting starts at index 2. The
  // last one on the way, and nodes beside it, paint all their children.
  if (way.empty() || way.back() != &n) return 0;
  way.pop_back();
  if (way.empty()) return 0;
  auto at = std::ranges::find(n.children(), way.back(), &std::shared_ptr<Node>::get);
  return at == n.children().end() ? 0 : size_t(at - n.children().begin());
}

/// `outer`: the parent's place; `from`: what it passes on of its colour and opacity.
void Node::paint(Canvas& canvas, const Affine& outer, Color from) {
  if (!visible) return;
  Color tint = color;
  // Rounded to the nearest step. An opacity of 128 under a cascading parent of 128 becomes 64.
  tint.a = opacity == 255 ? 255 : uint8_t(std::clamp(opacity, 0.f, 255.f) + .5f);
  if (!from.plain())
    tint = {times(tint.r, from.r), times(tint.g, from.g), times(tint.b, from.b), times(tint.a, from.a)};
  // Without cascade the children don't inherit the opacity and have to be painted even if the node
  // itself is transparent.
  if (cascade && tint.a == 0) return;
  const Affine mine = outer * toParent();
  canvas.place = mine;
  if (contained && !canvas.sees({0, 0, size.x, size.y})) return;
  if (covers) canvas._cover = life();
  canvas.tint = tint;
  canvas.blend = Blend::normal;
  canvas.shader = shader.get();
  draw(canvas);
  if (!_children.empty()) {
    for (size_t i = firstSeen(*this, canvas._way); i < _children.size(); i++)
      _children[i]->paint(canvas, mine, cascade ? tint : Color{});
    // The children have left their own place and tint on the canvas; `drawn` needs the node's.
    canvas.place = mine;
    canvas.tint = tint;
  }
  drawn(canvas);
}
