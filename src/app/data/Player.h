#pragma once
#include <functional>

#include "gen/protocol/player.h"
// What most screens ask about the player. What he has built, flies, studies and is offered stands in a header for each;
// PlayerStore.h holds the rest.

class Owner;

const PlayerBasicInfo& player();
int stockOf(int resource);  // how much of it he has: GAME_RESOURCE_TYPE_..., credits too
double serverNow();         // in seconds
/// How a screen hears of changes: `show` runs whenever the server has changed something of the player's, or the line
/// was broken meanwhile. What runs by itself, as countdowns do, is shown by `every(1, …)` besides.
void follow(Owner& screen, const std::function<void()>& show);
