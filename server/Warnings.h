#pragma once
#include "server/Fleets.h"

namespace server {

/// What players hear of fleets that set out to fight.

/// From which level on a Radar Station tells what. Players read the same in tools/balance/buildings.py.
namespace radar {
enum { Warns = 1, Who = 3, HowMany = 12, WhichShips = 18 };  // of those who come to attack
enum { Resources = 2, Fleets = 4, Wall = 9, Reinforcements = 21, Facilities = 25, Disguised = 30 };  // by scouts
}  // namespace radar

/// A player hears of a fleet on its way to his base, as far as his Radar Station sees it. So do his allies.
void warn(const Player& target, const Flight&, int attacker, const Ships&, const Player* onlyTo = nullptr);
void warn(const Player& attacker, const March&);
void warnNoMore(const World&, int attacker, int target, const Flight&);
/// Somebody has begun to gather at a point, or is about to leave it: whoever flies there to attack is after him, or
/// not.
void warnAtPoint(const Player& holder, int slot, bool stays);
/// His base has moved: whoever flies to the old place attacks nobody.
void warnNoMore(const Player& moved);
/// He has another name or portrait: whoever sees his fleets, or those after him, hears so.
void warnAnew(const Player& changed);
/// All fights under way that concern him: those of his allies, and those against them.
void tellFights(const Player&);

/// Whose base a fleet is after, helps or scouts, or whose fleet that gathers. 0: nobody's.
int targetOf(const Player& owner, const March&);
/// On its way to a base, or to a fleet that gathers.
bool isAttack(const Player& owner, const March&);
bool isAimedAt(const World&, int target, const Flight&);

void warnOfRaid(const Player& target, const Player* onlyTo = nullptr);  // these two: raids.cpp
void warnNoMoreOfRaid(const Player&);
void tellRallies(const Player&);  // these two: ralliesShown.cpp
void warnNoMoreOfRallies(const Player&);

}  // namespace server
