#pragma once
#include "engine/core/Core.h"

/// The bag.
class ItemMgr : public Owner {};
