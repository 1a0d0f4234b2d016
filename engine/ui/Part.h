#pragma once
// What the files of this folder know of a widget beside its public fields.
#include "engine/ui/Timeline.h"
#include "engine/ui/Widget.h"

struct Widget::Part {
  struct {
    bool left = false, right = false, top = false, bottom = false;
  } pin;
  std::map<std::string, std::shared_ptr<const Timeline>> timelines;
  std::map<std::string, std::weak_ptr<TimelineRun>> running;
  Vec2 moved;                     // how far timelines have carried it from its own place
  std::optional<int> finger;      // the one that is on it
  bool drags = false;             // a scroll view: the finger moves its content
  std::optional<Vec2> unpressed;  // its scale before the finger made it grow
  bool greyed = false;            // in this drawing
  bool joined = false;            // a text: see joinPicture

  static Part& of(Widget& w) { return *w._part; }
};

inline std::shared_ptr<const Frame> frameNamed(const std::string& name) {
  return name.empty() ? nullptr : pictures::find(name);
}
/// The text and the picture before it stand in their parent's middle together.
void joinPicture(Text&);
void fillBar(Canvas&, const Frame&, Rect all, float share);  // 0 to 1, from the left
