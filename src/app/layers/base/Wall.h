#pragma once
#include "src/app/layers/base/MainCity.h"

/// The wall's ten segments beside the base, and the look of its generator. They break in stages.
class Wall {
public:
  explicit Wall(MainCityLayer&);
  void refresh();
  std::vector<Widget*> segments;

private:
  MainCityLayer& _city;
};
