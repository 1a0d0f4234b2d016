#pragma once
#include "src/framework/ScreenStack.h"

SCREEN(SettingAll);
SCREEN(AccountSetting);
enum class Account { bind, change };
SCREEN(AccountBinding, Account);
SCREEN(AccountServerSelection);
SCREEN(SettingNationFlag);
SCREEN(WarningView, std::string /*text*/, Callback<> /*confirmed*/, int /*server for a new game, 0: none*/);
SCREEN(RatingView);
