#pragma once
#include "gen/protocol/player.h"
#include "src/app/layers/map/Screens.h"

/// The way to a march, from wherever it begins on the star map.
namespace dispatch {

/// True, and the player is told, when no more fleets may set out.
bool allOut();
/// Asks first when that costs the player's Peace Shield.
void breakingShield(const Callback<>& then);
/// The type is of TroopOutType_...; `ruins`: how long they explore.
void send(int position, const Formation&, int type, int ruins = 0);
/// Lets the player choose the ships, and sends them.
void choose(int position, March, const MapTile&, int type, int ruins = 0);
void choose(int position, March, const MapTile&, const Callback<const Formation&>& send);

}  // namespace dispatch
