#pragma once
#include "server/Sky.h"
#include "server/World.h"

namespace server {

/// Where bases stand on the star map: positions are x * 10000 + y, and a base covers the tiles to x - 1 and y - 1.
int freePlace(World&);  // somewhere
bool isFree(const World&, int position);
Sky farSky(const World&, int zone);       // of another star zone
Sky skyInView(const Player&);             // of the one that he looks at
Refusal moveBase(Player&, int position);  // and tells the client

}  // namespace server
