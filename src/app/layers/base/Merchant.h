#pragma once
#include "src/app/layers/base/MainCity.h"

/// The merchant's stall, from where he calls every now and then once he is open.
class Merchant {
public:
  explicit Merchant(MainCityLayer&);
  void call();
  void update();  // he is silent where a building's buttons have their words
  void tap();

private:
  bool open() const;
  MainCityLayer& _city;
  Widget& _bubble;
};
