/*
 * Declares the base screen through SCREEN, apart from the class's own header.
 */
#pragma once
#include "src/framework/ScreenStack.h"

SCREEN(MainCityLayer);
