#pragma once
#include "common/battle/Timing.h"
#include "engine/scene/Label.h"
#include "engine/scene/Sprite.h"

/// Before a stack of ships: how many still fly, and a bar of their hit points, seen for a while after each hit. What
/// the last hits have taken drains away.
class ShipBars : public Node {
public:
  ShipBars(battle::Side, int count);  // hidden
  void fadein();
  void refreshBarHP(int count, float share);  // of the hit points, 0 to 1

private:
  struct Value {
    float shown, target, speed = 0;  // a second
    void aim(float);
    void step(float dt);
  };
  void show();
  Label& _numCountSp;
  Node& _bar;
  Sprite *_centerBar, *_smallBar;
  Value _count, _share{1, 1};
};
