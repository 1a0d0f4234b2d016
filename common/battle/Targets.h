#pragma once
#include <functional>
#include <vector>

#include "common/battle/Ship.h"

namespace battle {

/// The slots that a skill fires at, in the order of its shots. `alive` answers for the side that is fired at.
std::vector<int> range(const Skill&, Side attacker, int attackerSlot, const std::function<bool(int slot)>& alive);

}  // namespace battle
