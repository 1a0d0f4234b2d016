#pragma once
#include "src/app/layers/base/MainCity.h"

/// The recommended quest: it leads to what it asks for, and gives its reward. Whoever has nothing more to order reads
/// below it what comes next.
class QuestBar {
public:
  explicit QuestBar(MainCityLayer&);
  void refresh();
  void update();

private:
  void tap();
  void tell(const std::string& line);
  MainCityLayer& _city;
  Widget& _panel;
  Text &_title, &_next;
  const float _middle;
  int _seconds = 0;  // for which it has told what comes next
};
