#pragma once
#include "engine/scene/Node.h"
#include "engine/scene/Typing.h"

/// The frame: what runs, what is shown, what was removed and lives until the frame ends.
class Director : public Owner {
public:
  Director();
  ~Director() override;

  Node* scene() const;                       // the real one, also during a fade
  void replaceScene(std::shared_ptr<Node>);  // and those that sleep below it
  void pushScene(std::shared_ptr<Node>);     // the lower one stays alive and sleeps
  void popScene();
  void fadeTo(std::shared_ptr<Node>, float seconds, Color through, bool push = false);  // the new one enters at once

  void step(float dt);                    // motion sees at most 0.1 s; then removed nodes go
  void draw(Canvas&);                     // the scene, then `overlay`
  Node& overlay() { return *_overlay; }   // above every scene
  std::function<void(float)> everyFrame;  // before the nodes' updates, with the true time
  bool live = false;                      // steps come as long as frames took, with a person watching

  void touchBegan(int id, Vec2 at);
  void touchMoved(const std::vector<std::pair<int, Vec2>>&);  // all fingers that moved in this frame
  void touchEnded(int id, Vec2 at);
  void touchCancelled(int id);
  void cancelOthers();                 // all but the one that is handled
  void handOver(int touch, Node& to);  // cancelled for those who have it; `to` hears the rest of it
  void tap(Vec2 at);                   // a whole touch
  void wheel(Vec2 at, float notches);
  Node* touched(Vec2 at) const;  // who would keep a touch there from all below, or none
  const Touch* handled() const;  // the touch whose handlers run just now, or none
  /// No touch reaches any node, and those under way are cancelled, while `by` is awake and somebody keeps what this
  /// returns. An action that keeps it opens them again when it ends, however that comes about:
  /// `run(seq({moveTo(1, there), call([closed = director->closeTouches(*this)] {})}))`
  [[nodiscard]] std::shared_ptr<void> closeTouches(const Owner& by);
  bool deaf() const;  // closed by somebody, or scenes are changing

  Typing* typing = nullptr;  // who is written into

  struct Counts {
    int nodes = 0, listeners = 0, draws = 0;
  };
  Counts counts() const;

private:
  friend class Node;
  struct Stage;
  std::unique_ptr<Stage> _stage;
  std::shared_ptr<Node> _overlay;
};
inline std::unique_ptr<Director> director;
