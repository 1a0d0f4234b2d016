#pragma once
#include "common/battle/Ship.h"
#include "gen/protocol/player.h"

namespace formationHelp {

/// Puts a fleet and the enemies of a level into their slots. Large stacks are cut until all six slots are taken, or
/// none holds more than a sixth of the most ships that may fly at once.
battle::Lineup testDataConstruct(const Formation& fleet, int level, int mostShips);

}  // namespace formationHelp
