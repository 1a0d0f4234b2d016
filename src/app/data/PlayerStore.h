#pragma once
#include "src/app/Events.h"

/// What the server has told about the player, and the events that tell of its changes.
class PlayerStore : public Owner, public EventSource {
public:
  void update(float /*seconds*/) {}
  double _curTime = 0;                                // the server's, in seconds
};
