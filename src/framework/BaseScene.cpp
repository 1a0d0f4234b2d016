/*
 * Keeps `current` pointing at the scene made or entered last.
 */
#include "src/framework/BaseScene.h"

BaseScene::BaseScene(std::string sceneName) {
  name = std::move(sceneName);
  size = display::size;
  current = this;
}

BaseScene::~BaseScene() {
  // A newer scene may have taken over already and must not be cleared.
  if (current == this) current = nullptr;
}
