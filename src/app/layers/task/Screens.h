/*
 * Names the screens of this folder, with the arguments that two of them take, for callers that
 * open them without seeing their classes.
 */
#pragma once
#include "src/framework/ScreenStack.h"

struct GActivtyItem;
struct SCAliensInvadeInfoResp;

SCREEN(TaskLayer);
SCREEN(DailyTaskLayer);
SCREEN(DailyRewardLayer);
SCREEN(DailyRewardConfirmLayer);
SCREEN(ActivityCenterLayer);
SCREEN(ActivityCenterHelpInfoLayer);
SCREEN(ActivityRewardHelpInfoLayer);
SCREEN(ActivityCenterAlienSiegeLayer, GActivtyItem);
SCREEN(ActivityCenterAlienSiegeRewardLayer, GActivtyItem, SCAliensInvadeInfoResp);
