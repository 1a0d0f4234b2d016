#pragma once
#include <string>

#include "server/Sky.h"
#include "server/Strength.h"

namespace server {

constexpr int64_t neighboursSpeed = 8;  // seconds for each tile

/// Who neighbours are, and what they have. All of it follows from their place and the level of their base.

std::string nameOf(const Sky&, const Neighbour&);  // no two have the same at a time
int portraitOf(const Sky&, const Neighbour&);
std::string flagOf(const Sky&, const Neighbour&, const std::string& common);  // half of them have the common one

int64_t powerOf(const Neighbour&);
int64_t killsOf(const Neighbour&);
int64_t alienKillsOf(const Neighbour&);
inline int commanderLevelOf(const Neighbour& n) { return n.level + 5; }
double experienceOf(const Neighbour&);  // the part of what the next of these levels takes

// Each has mixed his ships and built his base in a way of his own. Without a `pid` these tell what is usual at that
// level: on average all are as strong and as rich.

/// The ships of so much of a full march, of the best kinds that the base builds.
Ships marchOf(int level, double part, int pid = 0);
/// What holds a base of that level: ships, six of ten traps, wall and turrets.
Side homeOf(int level, double march, int pid = 0);
int64_t wallOf(int level, int pid = 0);  // its durability
std::array<int, 2> turretsOf(int level, int pid = 0);
double atHome(const Neighbour&);      // the part of a march that is there now
constexpr double gatheringPart = .5;  // and that gathers

/// What the mines bring in an hour, by resource.
std::array<int64_t, 4> incomeOf(int level, int pid = 0);

}  // namespace server
