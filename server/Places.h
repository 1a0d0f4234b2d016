#pragma once
#include "server/Sky.h"
#include "server/World.h"

namespace server {

/// Where bases stand on the star map: positions are x * 10000 + y, and a base covers the tiles to x - 1 and y - 1.
int freePlace(World&);  // somewhere
bool isFree(const World&, int position);
/// The star map's regions are 40 by 40, of 25 by 25 tiles each.
constexpr int regionOf(int position) { return position % 10000 / 25 * 40 + position / 10000 / 25; }
Sky farSky(const World&, int zone);       // of another star zone
Sky skyInView(const Player&);             // of the one that he looks at
Refusal moveBase(Player&, int position);  // and tells the client

}  // namespace server
