#pragma once
#include "src/app/layers/base/MainCity.h"

/// The recommended quest: it leads to what it asks for, and gives its reward.
class QuestBar {
public:
  explicit QuestBar(MainCityLayer&);
  void refresh();

private:
  void tap();
  MainCityLayer& _city;
  Widget& _panel;
};
