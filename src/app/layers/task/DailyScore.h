#pragma once
#include <vector>

#include "engine/ui/Widget.h"

/// The points of the day on a bar, and the boxes that they open.
class DailyScore {
public:
  void bind(Widget& panel);
  void show(int filled);  // the points that the bar grows to
  void showTimeLeft();
  Vec2 target() const { return _bar->toWorld(_bar->size * Vec2{_first / 200, .5f}); }  // of points that fly in

private:
  struct Box {
    int id;  // 0: where the bar begins
    Widget* panel;
  };
  Widget* _panel = nullptr;
  Bar* _bar = nullptr;
  float _first = 0;  // percent that were filled at the beginning
  std::vector<Box> _boxes;
};
