#pragma once
#include "engine/core/Core.h"

/// Carries all that there is to hear: what managers and screens tell each other, and what the server sends.
class EventMgr : public EventSource {};
extern std::unique_ptr<EventMgr> eventMgr;
