#pragma once
#include "src/app/layers/base/MainCity.h"

/// The dock, where the cargo ship with the online reward lands.
class Dock : public Overlay {
public:
  using Overlay::Overlay;
  void update();
  void tap();

private:
  void tapBubble() override { tap(); }
};
