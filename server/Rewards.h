#pragma once
#include "gen/protocol/player.h"
#include "server/World.h"

namespace server {

/// What somebody gets: items and resources by their numbers, and `rewards`.
using Gains = std::vector<itemData>;

Gains rewardList(int id);     // of reward_reward
Gains filled(Gains columns);  // without the columns that hold nothing
Gains summed(const Gains&);   // each item once
Gains draw(World&, int id);   // of drop_data: one entry by weight, or all of a list without weights
size_t draw(World&, const std::vector<int>& weights);  // the place of one
void give(Player&, const Gains&);
/// Gives it, and lets the client show it. `kind` is a REWARD_TYPE.
void give(Player&, const Gains&, int kind);
void addExperience(Player&, int64_t);

}  // namespace server
