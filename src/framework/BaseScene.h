#pragma once
#include "src/framework/ScreenStack.h"

/// The root of what is on the stage, with its screens.
class BaseScene : public Node {
public:
  explicit BaseScene(std::string name = "unknown scene");
  ~BaseScene() override;
  ScreenStack screens{*this};
  /// Gets the popups: the scene made or entered last, also while it is still being built under a fade.
  static inline BaseScene* current = nullptr;

protected:
  void onEnter() override { current = this; }
};
