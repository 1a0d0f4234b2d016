#include "src/app/layers/base/MainCityMenu.h"

MainCityMenu::MainCityMenu(MainCityLayer& city) : _city(city) {}

int MainCityMenu::popMenu(SlotNode& slot, const uiConfig::Menu&) {
  _shown = &slot;
  return int(uiConfig::mapCityMenuArray(slot.data.bType).menu.size());
}
void MainCityMenu::close() { _shown = nullptr; }
void MainCityMenu::update(float) {}
