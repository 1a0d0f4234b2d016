#pragma once
#include "engine/core/Core.h"

/// The player's countdowns: buildings, ships, research, marches, buffs.
class CDMgr : public Owner {};
