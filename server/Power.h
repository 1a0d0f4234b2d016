#pragma once
#include "server/Player.h"

namespace server {

/// What makes a player mighty.
struct Power {
  int64_t commander = 0, ships = 0, buildings = 0, research = 0, traps = 0;
  int64_t all() const { return commander + ships + buildings + research + traps; }
};
Power power(const Player&);

}  // namespace server
