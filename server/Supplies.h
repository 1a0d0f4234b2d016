#pragma once
#include "server/Rewards.h"

namespace server {

/// From that level of the Base on, most gifts are such crates: see tools/balance/gifts.py.
constexpr int quartermasterCrate = 31003, firstCrateLevel = 9;

/// Gains with what such crates in them hold for this player now: nobody has to look for them in his bag. Each brings a
/// part of what is missing of one thing: of that which his Base lacks most for its next Command Center, be it a
/// resource or time. So nothing piles up, however somebody plays.
Gains unpacked(const Player&, const Gains&);

}  // namespace server
