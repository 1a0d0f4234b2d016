#pragma once
// What Node and Director share and nobody else needs.
#include <map>

#include "engine/scene/Director.h"

/// One run of an action on one node.
class Action::Run {
public:
  virtual ~Run() = default;
  bool stopped = false;
  /// What is left of `dt` when it has ended, else a negative number. `stopped` may turn true while it runs: then
  /// nothing more happens.
  virtual float step(Node&, const bool& stopped, float dt) = 0;
  /// Goes to a share of the whole, also backwards and beyond the end. False: it can only go forward, by steps.
  virtual bool jump(Node&, float /*share*/) { return false; }
  /// Somebody stops it before its end. Only what must not stay half done cares.
  virtual void abandon(Node&) {}
};

/// Runs a handler of `who`; what it throws is logged with the name, which costs something only then.
template <class F>
bool safely(const Owner& who, F&& run) {
  try {
    run();
    return true;
  } catch (const std::exception&) {
    return guarded(className(typeid(who)), [] { throw; });
  }
}

struct Node::Rare {
  struct Running {
    Action action;
    std::unique_ptr<Action::Run> run;  // made when the first frame reaches it
    int tag;
    bool stepped = false, ended = false;  // ended: goes with the next frame
  };
  std::vector<Running> actions;
  std::unique_ptr<std::function<void(float)>> update;
  std::unique_ptr<TouchListener> touch;
  std::unique_ptr<TouchesListener> touches;
  int actionSlot = -1, updateSlot = -1;  // in the stage's lists

  void step(Node&, float dt, bool live);
  void stop(Node&, size_t);
};

struct Director::Stage {
  /// Nodes on the stage that have something to do each frame. They may come and go while it is walked; whoever comes
  /// waits for the next frame.
  struct Roster {
    int Node::Rare::*slot;
    std::vector<Node*> nodes;
    bool gaps = false;
    void add(Node& n) {
      if ((*n._rare).*slot >= 0) return;
      (*n._rare).*slot = int(nodes.size());
      nodes.push_back(&n);
    }
    void drop(Node& n) {
      if ((*n._rare).*slot < 0) return;
      nodes[size_t(std::exchange((*n._rare).*slot, -1))] = nullptr;
      gaps = true;
    }
    template <class F>
    void each(F f) {
      const size_t end = nodes.size();
      auto ahead = [&](size_t i) { return i < end ? nodes[i] : nullptr; };
      for (size_t i = 0; i < end; i++) {  // with thousands of nodes a quarter of the time would be waiting for memory
        if (auto* n = ahead(i + 12)) __builtin_prefetch(&n->_rare);
        if (auto* n = ahead(i + 8)) __builtin_prefetch(n->_rare.get());
        if (auto* n = ahead(i + 4)) __builtin_prefetch(n->_rare->actions.data());
        if (nodes[i]) f(*nodes[i]);
      }
      if (!std::exchange(gaps, false)) return;
      size_t kept = 0;
      for (auto* n : nodes)
        if (n) nodes[size_t((*n->_rare).*slot = int(kept++))] = n;
      nodes.resize(kept);
    }
  };
  struct Finger {
    Touch touch;
    std::vector<Node*> owners, crowd;  // who claimed it; who hears it together with all others
  };
  struct Fade {
    std::shared_ptr<Node> old;
    bool clean;  // the old one is gone for good
    float seconds, time = 0;
    Color through;
  };

  struct Handling;

  std::vector<std::shared_ptr<Node>> scenes;  // the last one runs
  std::optional<Fade> fade;
  Roster updates{&Node::Rare::updateSlot, {}}, actions{&Node::Rare::actionSlot, {}};
  std::vector<std::shared_ptr<void>> trash;  // may still be running: lives until the frame ends
  std::map<int, std::shared_ptr<Finger>> fingers;
  std::vector<std::weak_ptr<std::weak_ptr<const Owner>>> closings;  // who has closed touches, while that is kept
  const Touch* handled = nullptr;
  int draws = 0, taps = 0;

  void enter(Node&);
  void exit(Node&);
  void leave(std::shared_ptr<Node>, bool clean);
  void endFade();
  void show(std::shared_ptr<Node>);
  void change(std::shared_ptr<Node>, bool push, float seconds, Color);
  void letGo(Node&);  // its touches are cancelled
  void cancel(int id);
  void cancelAll();
  void gather(Node&, Vec2 inParent, std::vector<Node*>&) const;
  std::vector<Node*> under(Vec2) const;  // who listens there, topmost first
  bool holdsFinger(const Node&) const;
};
