#pragma once
#include "engine/core/Core.h"

/// Outside services: store billing, social login, reviews, help desk, crash reports.
class SdkMgr : public Owner {};
