#pragma once
#include <functional>
#include <vector>

#include "engine/core/Geometry.h"

/// A finger, or the mouse. All points are the stage's.
struct Touch {
  int id = 0;
  Vec2 start, previous, at;
  Vec2 moved() const { return at - previous; }
};

/// One finger after the other. Whoever claims a touch gets the rest of it: it ends or is cancelled, also when the node
/// vanishes.
struct TouchListener {
  std::function<bool(const Touch&)> began;  // true: mine
  std::function<void(const Touch&)> moved, ended, cancelled;
  bool swallow = true;                       // once claimed, what lies below never hears of it
  std::function<bool(float notches)> wheel;  // a desktop's, up is positive; true: mine. Else it pinches what lies below
};

/// All fingers at once, those that nobody above has swallowed. The wheel of a desktop arrives as two fingers that
/// pinch.
struct TouchesListener {
  std::function<void(const std::vector<Touch>&)> began, moved, ended, cancelled;
};
