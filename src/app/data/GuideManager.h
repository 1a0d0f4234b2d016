#pragma once
#include "engine/core/Core.h"

/// The steps of the guided tour.
class GuideManager : public Owner {};
