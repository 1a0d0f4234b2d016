#pragma once
#include "src/app/Events.h"
#include "src/app/Services.h"

/// Carries what the managers tell the screens.
class EventMgr : public EventSource {};
