#pragma once
#include "src/app/layers/base/MainCity.h"

/// The finger that points at the quest when nobody has touched anything for a while, or at a building that was asked
/// for, or at what to tap in its ring.
class Finger {
public:
  explicit Finger(MainCityLayer&);
  void update(float dt);
  void pointAt(const SlotNode&, const uiConfig::Menu& wanted);
  bool pointsInto(Rect onMap) const { return rests && _sprite && onMap.contains(_sprite->pos); }
  void release();
  bool rests = false;  // no hints now

private:
  MainCityLayer& _city;
  Node& _above;  // the bars
  Widget &_quest, &_claim;
  Armature* _sprite = nullptr;
  bool _inRing = false;
  float _wait = 0;  // seconds
};
