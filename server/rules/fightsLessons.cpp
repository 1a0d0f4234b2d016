#include <cmath>

#include "gen/tables/ship_ship.h"
#include "gen/texts/fights.h"
#include "server/Fights.h"

namespace server {

namespace words = texts::fights;

/// What a fight teaches, in a line of its report: why it ended so, and what would have helped.

/// Without traps, a wall and its turrets.
static Side fleetOf(const Side& side) {
  Side fleet{.bonus = side.bonus};
  for (auto& [id, number] : side.ships)
    if (!isTrap(id)) fleet.ships[id] = number;
  return fleet;
}

/// As many ships of the same tiers, but all of one class.
static Side allOf(int job, const Side& side) {
  Side other = side;
  other.ships.clear();
  for (auto& [id, number] : side.ships) {
    auto* ship = tables::ship_ship.find(id);
    bool turns = ship && !isTrap(id);
    auto same = std::ranges::find_if(tables::ship_ship, [&](const tables::ship_shipRow& row) {
      return turns && row.Job == job && row.ship_tier == ship->ship_tier;
    });
    other.ships[same == tables::ship_ship.end() ? id : same->id] += number;
  }
  return other;
}

static double ratio(const Side& mine, const Side& theirs) {
  return strength(theirs, mine) / std::max(1e-9, strength(mine, theirs));
}

/// 1234 as 1300: what is a little more is safe to say.
static int64_t roundedUp(double number) {
  double unit = std::pow(10, std::max(0., std::floor(std::log10(std::max(1., number))) - 1));
  return int64_t(std::ceil(number / unit) * unit);
}

/// How much stronger the winner was. His ships alone may not have been.
std::string verdictOf(const Side& mine, const Side& theirs, bool won) {
  double own = strength(mine, theirs), other = strength(theirs, mine);
  double times = std::max(own, other) / std::max(1e-9, std::min(own, other));
  if (won && times > 100) return words::hardlyAnyEnemy();
  bool byWall = won ? own - mine.works < other : other - theirs.works < own;
  if (times < 1.1 && won) return byWall ? words::youLittleStrongerByWall() : words::youLittleStronger();
  if (times < 1.1) return byWall ? words::theyLittleStrongerByWall() : words::theyLittleStronger();
  char number[64];
  std::snprintf(number, sizeof number, "%.*f", times < 10, times);
  if (won) return byWall ? words::youStrongerByWall(number) : words::youStronger(number);
  return byWall ? words::theyStrongerByWall(number) : words::theyStronger(number);
}

std::string lessonOf(const Side& mine, const Side& theirs, bool defends, bool won, bool atHome) {
  auto fleet = fleetOf(mine);
  int64_t ships = count(fleet.ships);
  double times = ratio(mine, theirs);
  auto why = verdictOf(mine, theirs, won);
  if (won) return times > .6 ? why + " " + words::moreLoseLess() : why;
  if (!ships) return words::noShipThere();
  static constexpr std::string (*asMany[])() = {words::interceptorsWouldWin, words::frigatesWouldWin,
                                                words::cruisersWouldWin, words::destroyersWouldWin};
  for (int job = 1; job <= 4; job++)
    if (ratio(allOf(job, mine), theirs) < 1) return why + " " + asMany[job - 1]();
  if (times < 4) {
    double lacks = strength(theirs, mine) - strength(mine, theirs);
    int64_t more = roundedUp(double(ships) * lacks / strength(fleet, theirs) + 1);
    return why + " " +
           (!defends ? words::moreWouldWin(more)
            : atHome ? words::moreAtHomeWouldHold(more)
                     : words::moreWouldHold(more));
  }
  return why + " " + (!defends ? words::scoutFirst() : atHome ? words::shieldHelps() : words::callHome());
}

}  // namespace server
