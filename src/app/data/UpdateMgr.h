#pragma once
#include "engine/core/Core.h"

/// Downloads newer data.
class UpdateMgr : public Owner {};
