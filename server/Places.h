#pragma once
#include "server/World.h"

namespace server {

/// Where bases stand on the star map: positions are x * 10000 + y, and a base covers the tiles to x - 1 and y - 1.
int freePlace(World&);  // for a new base, with room around it
bool isFree(const World&, int position);
Refusal moveBase(Player&, int position);  // and tells the client

}  // namespace server
