#pragma once
#include "src/framework/ScreenStack.h"

struct DunResultInfo;
namespace battle {
struct Losses;
}

SCREEN(ChapterSelectLayer, int /*chapter to show, 0: the current one*/);
SCREEN(LevelSelectLayer, int /*chapter*/, int /*level to show*/);
SCREEN(LevelInfoLayer, int /*level*/);
SCREEN(BattleResultLayer, DunResultInfo, battle::Losses);
