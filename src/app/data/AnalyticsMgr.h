#pragma once
#include "engine/core/Core.h"

/// Reports missions and events.
class AnalyticsMgr : public Owner {};
