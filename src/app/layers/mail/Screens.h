/*
 * Names the mail screens with the types of the arguments they are opened with, if any;
 * ReportLists.cpp defines EmailResMonsterLayer and EmailAlienInfoLayer and ends each with its
 * OPENS.
 */
#pragma once
#include "src/framework/ScreenStack.h"

struct CFightResultInfo;

SCREEN(EmailLayer);
SCREEN(EmailUsrListLayer);
SCREEN(EmailUnionListLayer);
SCREEN(EmailEventListLayer);
SCREEN(EmailSystemListLayer);
SCREEN(EmailStudioLayer);
SCREEN(EmailSystemInfoLayer, int /*mail*/);
SCREEN(EmailUpdateInfoLayer, int /*mail*/);
SCREEN(EmailInviteLayer, int /*mail*/);
SCREEN(EmailBattleLayer);
SCREEN(EmailBattleInfoLayer, int /*mail*/);
SCREEN(EmailBattleDetailView, CFightResultInfo);
SCREEN(EmailScoutLayer, int /*mail*/);
SCREEN(EmailResMonsterLayer, int /*category*/);
SCREEN(EmailAlienInfoLayer);
