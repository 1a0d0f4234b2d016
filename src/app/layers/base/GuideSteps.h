#pragma once
#include "src/app/config/guideConfig.h"
#include "src/app/data/GuideManager.h"
#include "src/app/layers/base/MainCity.h"

/// The base's side of the guided tour: it looks where the next step is, then the step's overlay opens.
class GuideSteps {
public:
  explicit GuideSteps(MainCityLayer&);
  void enter() { guideCounter = 0, _idle = 0; }
  void lookAtStart();  // of the very first step
  void arrive();       // the player is here, and can be asked
  void update(float dt);
  bool leads() const { return guideCounter > 0; }
  bool waits() const;  // something else comes first
  /// True when the camera went to a building for it.
  bool gudieStep(const GuideTriggers& = guideConfig::mainCityLayerArray);

private:
  GuideManager::Host host();
  void begin(const guideConfig::Step&);
  void scale(const guideConfig::Step&, Vec2);
  void follow(const guideConfig::Step&);
  Vec2 place(int position) const;
  void open();
  void free();  // nothing is asked of the player
  MainCityLayer& _city;
  Node& touchCheckLayer;     // keeps every touch while it is seen
  Node& _stage;              // what the tour has put on the map
  Widget* _waves = nullptr;  // over the map as the tour begins
  bool NotTouch = false;
  int guideCounter = 0;  // overlays that are open
  float _idle = 0;       // seconds without any
};
