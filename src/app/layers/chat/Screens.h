#pragma once
#include "src/framework/ScreenStack.h"

SCREEN(ChatMainLayer);
SCREEN(ChatUserLayer, int /*the other player*/, std::string /*title*/);
SCREEN(MaillAllLayer, std::string /*alliance*/);
