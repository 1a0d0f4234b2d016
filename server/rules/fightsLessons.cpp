#include <cmath>

#include "engine/core/Numbers.h"
#include "gen/tables/ship_ship.h"
#include "server/Fights.h"

namespace server {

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
    bool turns = ship && ship->Job < 5;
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
  if (won && times > 100) return "They had next to nothing to fight with.";
  char text[64];
  if (times < 1.1) std::snprintf(text, sizeof text, "%s were a little stronger", won ? "You" : "They");
  else std::snprintf(text, sizeof text, "%s were %.*f times as strong", won ? "You" : "They", times < 10, times);
  bool byWorks = won ? own - mine.works < other : other - theirs.works < own;
  return text + std::string(!byWorks ? "."
                            : won    ? ", thanks to your wall and turrets."
                                     : ", thanks to their wall and turrets.");
}

std::string lessonOf(const Side& mine, const Side& theirs, bool defends, bool won, bool atHome) {
  auto fleet = fleetOf(mine);
  int64_t ships = count(fleet.ships);
  double times = ratio(mine, theirs);
  auto why = verdictOf(mine, theirs, won);
  if (won) return why + (times > .6 ? " With more ships, fewer would have fallen." : "");
  if (!ships) return "No ship of yours was there. Leave some at home, or switch on a shield.";
  static constexpr const char* classes[] = {"interceptors", "frigates", "cruisers", "destroyers"};
  for (int job = 1; job <= 4; job++)
    if (ratio(allOf(job, mine), theirs) < 1) return why + " As many " + classes[job - 1] + " would have won.";
  struct {
    const char *more, *other;
  } advice{" more such ships would have won.", " Scout first, and begin with somebody smaller."};
  if (defends && atHome)
    advice = {" more such ships at home would have held them off.", " A shield keeps such fleets off."};
  else if (defends)
    advice = {" more such ships would have held them off.", " Call a fleet home while such ones are on their way."};
  if (times < 4) {
    double lacks = strength(theirs, mine) - strength(mine, theirs);
    return why + " " + grouped(roundedUp(double(ships) * lacks / strength(fleet, theirs) + 1)) + advice.more;
  }
  return why + advice.other;
}

}  // namespace server
