#pragma once
#include "engine/core/Core.h"

/// Quests and daily missions.
class TaskMgr : public Owner {};
