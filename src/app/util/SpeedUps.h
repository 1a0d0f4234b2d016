#pragma once
#include "gen/protocol/player.h"
#include "src/app/config/paramsConfig.h"

struct BuildingSlot;

namespace utils {

/// What the player owns to shorten such a countdown, the shortest first. Of equals the last one helps everywhere.
std::vector<itemData> speedUpItems(SpeedUp);
/// What shortens the work in a building.
SpeedUp speedUpFor(const BuildingSlot&);
/// Whether to advise it: the player has some, and the work is not over, or free to end, soon anyway.
bool isSpeedUpWorthIt(const BuildingSlot&);
/// Offers them for a countdown, or says that there are none.
void createAccerateView(SpeedUp, int countdown);

}  // namespace utils
