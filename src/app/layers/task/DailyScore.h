#pragma once
#include <vector>

#include "engine/ui/Widget.h"

/// The points of the day on a bar, and the boxes that they open.
class DailyScore {
public:
  void bind(Widget& panel);
  void show(int filled);  // the points that the bar grows to
  void showTimeLeft();
  Vec2 end() const { return _bar->toWorld(_bar->size * Vec2{_bar->percent / 100, .5f}); }  // of what is filled

private:
  struct Box {
    int id;  // 0: where the bar begins
    Widget* panel;
  };
  void lookAtScore(Scroll& strip);
  Widget* _panel = nullptr;
  Bar* _bar = nullptr;
  std::vector<Box> _boxes;
};
