#pragma once
#include <map>

#include "engine/scene/Node.h"

/// Shows a map that is larger than the stage, and moves and zooms it under the player's fingers: one pans and flings,
/// two pinch. The map's node is as large as the stage and anchored in its middle c: at zoom s and place P, map point m
/// is seen at P + s (m - c).
class UIScrollView : public Node {
public:
  /// `land`: the part of the map that may be seen, in its own points. `strip`: how far below it a pinch may look.
  UIScrollView(std::shared_ptr<Node> map, Rect land, float strip);

  Node& map;
  float scale = 1;  // the zoom; during a camera move already the one that it leads to
  bool canTouch = true;
  std::function<void()> topTouchFunc;  // a tap: the finger neither dragged nor pinched

  bool dragging() const { return _drags; }
  bool isTap() const {
    return !_drags && !_pinched && _fingers.size() < 2;
  }                   // for what lies on the map, as a finger lifts
  void release();     // forgets the fingers
  void move(Action);  // the map, until a finger comes or somebody halts it
  void halt();

  /// The map's place that shows point m at `on` of the stage, but nothing beyond the land, or `below` it.
  Vec2 framed(Vec2 m, Vec2 on, float zoom, float below = 0) const;
  Vec2 seenAt(Vec2 m) const;  // on the stage
  Vec2 mapPoint(Vec2 onStage) const;
  void zoomAbout(Vec2 onStage, float zoom);  // the point of the map there stays
  void scrollAutoXY(Vec2 by);                // a nudge, also beyond the edges

private:
  struct Span {
    Vec2 low, high;
  };
  Span places(float zoom, float below) const;
  Vec2 within(Vec2 place, float zoom, float below) const;
  void began(const Touch&);
  void moved(const std::vector<Touch>&);
  void ended(const Touch&, bool tapped);
  void drag(const Touch&);
  void pinch();
  void springBack(float zoom);
  void fling();
  void step(float dt);
  Rect _land;
  float _strip;
  std::map<int, Vec2> _fingers;  // those that are down
  bool _drags = false, _pinched = false;
  Vec2 _moved, _speed;  // in this frame; points in a 60th of a second
  float _still = 0;     // seconds that the finger has rested
  Vec2 _middle;         // of the pinch, as it began
  float _apart = 0;     // its two fingers, at its last step
};
