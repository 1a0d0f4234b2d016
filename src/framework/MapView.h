#pragma once
#include <map>

#include "engine/scene/Node.h"
#include "engine/ui/Widget.h"
#include "src/framework/display.h"

/// Shows a map that is larger than the stage, and moves and zooms it under the player's fingers: one pans and flings,
/// two pinch, and the camera can fly to a place. Points of the map are its node's own, from its lower left corner.
class MapView : public Node {
public:
  /// Where the map may stand: the point that the stage's lower left corner shall show, next to the one that is wanted.
  using Limit = std::function<Vec2(Vec2 corner, float zoom)>;
  static Limit inside(Rect land);  // nothing beside that part of the map shows
  struct Ways {
    Limit limit, pinchLimit = {};  // two fingers may look further; without one anywhere
    float flingTime = .5f;         // seconds
    bool flingGrows = true;        // with the zoom
    bool refuses = false;          // a drag or fling that would lead beyond the limit, instead of ending there
  };
  MapView(std::shared_ptr<Node> map, Ways);

  Node& map;
  bool canTouch = true, canMove = true;  // the second: by the player's fingers, who may still tap

  /// A tap: the finger neither dragged nor pinched.
  std::function<void(const Touch&)> tapped;
  /// Hears a single finger first. True as it begins: it drags something on the map, and the map stays.
  std::function<bool(TouchPhase, const Touch&)> carries;
  /// The map stands elsewhere, or has another zoom, than in the last frame.
  std::function<void()> moved;

  bool dragging() const { return _drags; }
  /// For what lies on the map, as a finger lifts.
  bool isTap() const { return !_drags && !_pinched && _fingers.size() < 2; }
  void release();  // forgets the fingers

  // Places. The zoom is that of the last flight, also while it is under way
  struct View {
    Vec2 place;  // of the map's node
    float zoom = 1;
  };
  float zoom() const { return _zoom; }
  View view() const { return {map.pos, _zoom}; }
  Vec2 seenAt(Vec2 point) const;  // on the stage
  Vec2 mapPoint(Vec2 onStage) const;
  View framed(Vec2 point, Vec2 onStage, float zoom) const;  // as near to it as the limit lets
  View framed(Vec2 point, Vec2 onStage = display::centre) const { return framed(point, onStage, _zoom); }
  View closeUp(Vec2 point, Vec2 onStage, float zoom) const;  // as near as a pinch may look

  void show(View);                           // at once
  void zoomAbout(Vec2 onStage, float zoom);  // as a pinch: the point of the map there stays

  struct Flight {
    float seconds = 1;
    Ease how = Ease::circOut;
    bool closesTouches = false;                  // for everybody, until it ends
    std::function<void(bool there)> ended = {};  // false: a finger or another flight came between
  };
  void fly(View, Flight);
  void halt();  // what moves the map

protected:
  void onExit() override;

private:
  Vec2 origin() const { return map.anchor * map.size; }
  View cornered(Vec2 corner, float zoom) const;
  void began(const std::vector<Touch>&);
  void fingersMoved(const std::vector<Touch>&);
  void ended(const Touch&, TouchPhase);
  void drag(const Touch&);
  void pinch();
  void springBack(float zoom);
  void fling();
  void step(float dt);
  const Ways _ways;
  float _zoom = 1;
  std::function<void(bool)> _ended;  // of the flight that is under way
  std::shared_ptr<void> _closed;     // as long as it closes touches
  struct Finger {
    Vec2 at;
    float still = 0;  // seconds that it has rested there
  };
  bool isPalm(const Finger&) const;
  std::map<int, Finger> _fingers;  // those that are down
  int _carrier = 0;                // the one that drags something else
  bool _carries = false, _drags = false, _pinched = false;
  Vec2 _moved, _speed;  // in this frame; points in a 60th of a second
  Vec2 _middle;         // of the pinch, as it began
  float _apart = 0;     // its two fingers, at its last step
  View _told;           // to `moved`
};
