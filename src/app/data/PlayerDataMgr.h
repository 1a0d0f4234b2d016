#pragma once
#include "engine/core/Core.h"

/// Questions about the player that only read the store.
class PlayerDataMgr : public Owner {};
