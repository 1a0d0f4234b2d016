#pragma once
#include <map>

#include "engine/ui/Widget.h"

class ResMapLayer;
struct OwnTroop;

/// The player's own fleets at the edge of the star map: what each does, how long it still takes, and what can be done.
/// A tap leads there.
class MapMarchBars : public Node {
public:
  explicit MapMarchBars(ResMapLayer&);
  void update();

private:
  struct Shown {
    Widget* widget;
    int state = 0;
    bool placeKnown = false;  // a far place is told only when the map shows its region
  };
  void show(const OwnTroop&);
  void showState(Widget&, const OwnTroop&);
  bool showPlace(Widget&, const OwnTroop&);
  void showTime(Widget&, const OwnTroop&);
  void arrange();
  void go(int troop);
  void speedUp(int troop);
  ResMapLayer& _map;
  std::map<int, Shown> _bars;  // by troop
};
