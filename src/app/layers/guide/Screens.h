#pragma once
#include "src/framework/ScreenStack.h"

SCREEN(GuideView, int /*guide*/, int /*step*/, Callback<> /*ended*/);
SCREEN(GuideLayer, Rect /*what stays bright*/);
SCREEN(GuideGirlLayer, int /*guide*/, int /*step*/, Callback<> /*ended*/);
SCREEN(TutorialStoryLayer, int /*story step*/);
SCREEN(TutorialStoryView, int /*story step*/);
