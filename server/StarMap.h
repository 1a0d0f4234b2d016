#pragma once
#include "gen/protocol/map.h"
#include "server/Flight.h"
#include "server/Neighbours.h"
#include "server/World.h"

namespace server {

constexpr int ownZone = 1;  // the other star zones are there to look at

/// The world's star map, with its players on it.
const Sky& sky(const World&);
const Player* playerAt(const World&, Tile);  // whose base covers it

/// What players make of a thing: the record of its slot, with that thing in it.
Spot& touchSpot(World&, const Thing&);
/// It goes, so many seconds from now. Something new comes after a pause.
void clearSpot(World&, const Thing&, int64_t seconds, int64_t pause);

/// Where a neighbour's fleet is today, when it is not at his base.
struct Outing {
  Thing target;
  int64_t arrives = 0, leaves = 0;  // Unix time
  Flight flight;                    // of the way there or back
  bool flies = false;               // now
  bool isThere(int64_t now) const { return now >= arrives && now < leaves; }
};
std::optional<Outing> outingOf(const World&, const Neighbour&);
std::optional<Neighbour> gathererAt(const World&, const Thing&);  // none when no neighbour does

/// Nobody scouts or attacks them.
bool isShielded(const World&, const Neighbour&);
bool isShielded(const Player&);
bool isBeginner(const Player&);  // left alone without any shield, as long as he leaves other players alone

/// The guided tour leads another player there soon.
bool isKept(const World&, const Thing&, const Player& from);

/// As the map shows it. Whoever it is after is an enemy's target.
RMap_Line lineOf(const World&, const Flight&, int owner, int target = 0);
/// Fleets of neighbours that concern players.
void addRaids(const World&, int block, std::vector<RMap_Line>&);     // raids.cpp
void addRallies(const World&, int block, std::vector<RMap_Line>&);   // ralliesShown.cpp
void addVisitors(const World&, int block, std::vector<RMap_Line>&);  // reinforcements.cpp
/// Those who look at any part of the way are told what is new there.
void stirWay(World&, const Flight&);
void stirFleets(const Player&);  // all that are out: they show his name and alliance

}  // namespace server
