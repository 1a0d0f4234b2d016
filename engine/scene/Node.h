#pragma once
#include "engine/core/Core.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Touch.h"

class Canvas;
class ShaderState;

/// A place in the scene: draws, moves, hears touches, and owns its children.
class Node : public Owner {
public:
  Node();
  ~Node() override;

  std::string name;
  std::shared_ptr<ShaderState> shader;  // none: the plain textured one
  int tag = 0;
  Vec2 pos;                                    // where the anchor lies, from the parent's lower left corner
  Vec2 size, anchor{0, 0}, scale{1, 1}, skew;  // skew: degrees
  float rotation = 0;                          // degrees clockwise
  float opacity = 255;                         // 0 to 255
  Color color;                                 // tints what the node draws
  bool visible = true;
  bool cascade = false;    // opacity and colour reach the children too
  bool covers = false;     // opaque: where it fills the stage, nothing below it is drawn
  bool contained = false;  // nothing on it reaches beyond its size: out of view it costs nothing

  template <std::derived_from<Node> T>
  T& add(std::shared_ptr<T> child, int z = 0) {
    insert(child, z);
    return *child;
  }
  template <std::derived_from<Node> T, class... A>
  T& make(int z, A&&... args) {
    return add(std::make_shared<T>(std::forward<A>(args)...), z);
  }
  void remove(bool cleanup = true);  // false: detached for a while, actions and timers rest
  void removeChildren();
  const std::vector<std::shared_ptr<Node>>& children() const { return _children; }  // in drawing order
  Node* child(std::string_view name) const;                                         // a direct one, or none
  Node* childByTag(int) const;
  Node* parent() const { return _parent; }
  std::shared_ptr<Node> hold() const;  // the parent's share, to keep a node that gets detached
  int z() const { return _z; }
  void setZ(int);  // among equals, the one added last is on top
  bool awake() const override { return _onStage; }

  Affine toParent() const;
  Vec2 toWorld(Vec2 inside) const;  // inside: from the node's own lower left corner
  Vec2 toNode(Vec2 world) const;
  Rect box() const;       // in the parent
  Rect worldBox() const;  // with all descendants
  bool seen() const;      // on the stage, and it and all above it visible
  void paint(Canvas&);    // itself and what lies on it

  void run(Action, int tag = 0);
  void stopActions();  // at once, also for the sequence that calls it
  void stopActions(int tag);
  bool running(int tag) const;
  void after(float seconds, std::function<void()> f) { run(seq({delay(seconds), call(std::move(f))})); }
  void every(float seconds, std::function<void()> f) { run(forever(seq({delay(seconds), call(std::move(f))}))); }
  void setUpdate(std::function<void(float dt)>);  // every frame while on the stage; empty ends it
  template <class F>
  auto own(F f) const {
    return typename CallbackOf<decltype(std::function{f})>::type(this, std::move(f));
  }

  virtual void onTouch(TouchListener);  // lies under the node's children; an empty one ends it
  void onTouches(TouchesListener);

protected:
  virtual void onEnter() {}  // each time the node comes on the stage
  virtual void onExit() {}
  virtual void onCleanup() {}                           // removed for good
  virtual void draw(Canvas&) {}                         // below the children
  virtual void drawn(Canvas&) {}                        // after them, for clips and targets
  virtual Rect touchArea() const;                       // its size; a plain node without one hears touches everywhere
  virtual bool hearsTouches() const { return true; }    // false: the one of onTouch sleeps
  virtual bool passesTouches() const { return false; }  // true: those below hear of a touch too, also when it swallows
  virtual bool clipsTouches() const { return false; }   // true: its children hear only those inside its size
  virtual void onShown() {}                             // a scene's: entered, and the fade that brought it is over

private:
  friend class Director;
  void insert(std::shared_ptr<Node>, int z);
  void enter();
  void exit();
  void cleanup();
  void paint(Canvas&, const Affine& outer, Color from);
  bool _onStage = false;  // this and `_rare` lie beside what actions change, so that a step reads no more of the node
  struct Rare;            // actions, listeners: most nodes have none
  std::unique_ptr<Rare> _rare;
  std::vector<std::shared_ptr<Node>> _children;
  Node* _parent = nullptr;
  int _z = 0;
};
