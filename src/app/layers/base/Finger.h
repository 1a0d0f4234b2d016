#pragma once
#include "src/app/layers/base/MainCity.h"

/// The finger that points at the quest when nobody has touched anything for a while, or at a building that was asked
/// for: at the button that is wanted there, when its ring is open.
class Finger {
public:
  explicit Finger(MainCityLayer&);
  void update(float dt);
  void pointAt(const SlotNode&);
  void leave();  // that building
  void release();
  bool rests = false;  // no hints now

private:
  MainCityLayer& _city;
  Node& _above;  // the bars
  Widget& _quest;
  Armature* _sprite = nullptr;
  float _wait = 0;  // seconds
};
