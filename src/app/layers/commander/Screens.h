/*
 * Names the commander and ranking screens and the types of the arguments each is opened with. The
 * response struct is only forward-declared, so code that passes one needs its full definition.
 */
#pragma once
#include "src/framework/ScreenStack.h"

struct SCOtherCommanderInfoResp;

SCREEN(CommanderLayer);
SCREEN(CommanderInfoLayer, SCOtherCommanderInfoResp);
SCREEN(CommanderOtherLayer, SCOtherCommanderInfoResp);
SCREEN(CommanderOtherInfoLayer, SCOtherCommanderInfoResp);
SCREEN(CommanderRenameView);
SCREEN(ChangeCommanderIconLayer);
SCREEN(CommanderLevelUpView, int /*level*/);
SCREEN(RankMainLayer);
SCREEN(RankDetailLayer, int /*rank type*/, std::string /*title*/, std::string /*caption of the value*/);
