#include <cmath>

#include "gen/tables/ship_ship.h"
#include "server/Fights.h"

namespace server {

/// What a fight teaches, in a line of its report: why it ended so, and what would have helped.

static int64_t fleetOf(const Side& side) {
  int64_t all = 0;
  for (auto& [id, number] : side.ships)
    if (auto* ship = tables::ship_ship.find(id); ship && ship->Job < 5) all += number;
  return all;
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

static std::string asStrong(const char* who, double times) {
  char text[64];
  if (times < 1.1) std::snprintf(text, sizeof text, "%s were a little stronger. ", who);
  else std::snprintf(text, sizeof text, "%s were %.*f times as strong. ", who, times < 10, times);
  return text;
}

std::string lessonOf(const Side& mine, const Side& theirs, bool defends, bool won) {
  int64_t ships = fleetOf(mine);
  double times = ratio(mine, theirs);
  if (won) {
    if (times < .01) return "They had next to nothing to fight with.";
    return asStrong("You", 1 / times) + (times > .6 ? "With more ships, fewer of them would have fallen." : "");
  }
  if (!ships) return "No ship of yours was there. Leave some at home, or switch on a shield.";
  auto why = asStrong("They", times);
  static constexpr const char* classes[] = {"interceptors", "frigates", "cruisers", "destroyers"};
  for (int job = 1; job <= 4; job++)
    if (ratio(allOf(job, mine), theirs) < 1) return why + "As many " + classes[job - 1] + " would have won.";
  if (times < 4) {
    auto missing = std::to_string(roundedUp(double(ships) * (times - 1) + 1));
    return why + missing +
           (defends ? " more such ships at home would have held them off." : " more such ships would have won.");
  }
  return why + (defends ? "A shield keeps such fleets off." : "Scout first, and begin with somebody smaller.");
}

}  // namespace server
