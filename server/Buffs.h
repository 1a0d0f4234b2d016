#pragma once
#include "server/Player.h"

namespace server {

/// A shield over the base, against scouts and attacks (items.cpp).
void shield(Player&, int64_t seconds);
void dropShield(Player&);

}  // namespace server
