#pragma once
#include "src/framework/ScreenStack.h"

struct Formation;

SCENE(LoginScene);
SCENE(emptyScene, std::string /*next scene*/, bool /*without effect*/);  // black, while the next one is made
SCENE(MainScene);
SCENE(TutorialScene);
SCENE(BattleScene, Formation);
