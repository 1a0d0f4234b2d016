#pragma once
#include "engine/core/Core.h"

/// The commander's equipment.
class EquipMgr : public Owner {};
