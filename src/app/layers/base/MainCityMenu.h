#pragma once
#include "src/app/layers/base/MainCity.h"

/// The ring of buttons around a building.
class MainCityMenu : public Node {
public:
  explicit MainCityMenu(MainCityLayer&);
  /// Opens around the building, with some of its buttons pulsing. How many it has; 0 when it stays as it is.
  int popMenu(SlotNode&, const uiConfig::Menu& highlighted = {});
  void close();
  void update(float dt);                              // prices and times run
  const SlotNode* shown() const { return _shown; }    // null when it is closed

private:
  MainCityLayer& _city;
  SlotNode* _shown = nullptr;
};
