#pragma once
#include "engine/core/Core.h"

/// The 51 slots of the base and what stands on them.
class BuildingMgr : public Owner {};
