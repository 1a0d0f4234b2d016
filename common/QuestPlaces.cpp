/*
 * Leads a player to the building in his base where a quest goes on. kindOf gives each type of
 * quest its ground, what its X names and, for those done in the base, a function that placeInBase
 * calls. These functions go through toGrow or toMake. toMake names the building that does the work
 * once its level is high enough, and otherwise hands over to toGrow, which names what has to be
 * built or upgraded first.
 */
#include "common/QuestPlaces.h"

#include "common/Quests.h"
#include "common/Studies.h"

namespace quests {

using namespace buildings;

/// Where it goes on with a building that shall grow, or come: there, at what it waits for, or where the robots work.
static std::optional<Place> toGrow(const BaseView& base, int wanted) {
  // Position 0 stands for no building, and then there is no place to lead to.
  if (!wanted) return {};
  int first = firstStep(base, wanted);
  bool rests = base.stateAt(first) == BUILIDSTATE_NULL;
  // Robots at work elsewhere matter only while the first step itself rests; then their place is
  // shown instead of it.
  if (int busy = rests ? robotsBusyWith(base).place : 0) return Place{busy, Upgrade, busy != wanted};
  // If building 7 waits for building 1, which rests at level 3, this gives position 1, Upgrade,
  // and comesFirst set. Build is only for one that rests at level 0.
  return Place{first, rests && !base.levelAt(first) ? Build : Upgrade, first != wanted};
}

/// Where ships are built, or something is studied, once that building has the level for it.
static std::optional<Place> toMake(const BaseView& base, int maker, int level, int quest) {
  int place = highest(base, maker);
  // Even where level 0 is asked for, the building has to stand, hence at least 1.
  if (!place || base.levelAt(place) < std::max(1, level)) return toGrow(base, place);
  return Place{place, quest};
}

static std::optional<Place> toStudy(const BaseView& base, int wanted) {
  int technology = nextStudy(base, wanted);
  if (!technology) return {};
  auto* next = nextLevelOf(base, technology);
  // A technology known to its end has no next level; any Academy that stands will do then.
  return toMake(base, Academy, next ? next->DependLvevl : 1, Research);
}

static std::optional<Place> toBuildShips(const BaseView& base, int ship) {
  // Up to 100 the X is itself the type of the building, not a row of ship_ship.
  if (ship <= 100) return toMake(base, ship, 1, Produce);  // any of that dock
  auto* unlock = unlockOf(ship);
  return unlock ? toMake(base, unlock->building_type, unlock->building_lv, Produce) : std::nullopt;
}

Kind kindOf(int type) {
  using enum Ground;
  using enum About;
  switch (Type(type)) {
    case Upgrade: return {base, building, [](auto& base, int x) { return toGrow(base, highest(base, x)); }};
    case UpgradeSecond: return {base, building, [](auto& base, int x) { return toGrow(base, secondHighest(base, x)); }};
    case Build: return {base, building, [](auto& base, int x) { return toGrow(base, firstVacant(base, x)); }};
    case Produce: return {base, ship, toBuildShips};
    case Research: return {base, study, toStudy};
    case Repair: return {base, nothing, [](auto& base, int) { return toMake(base, RepairStation, 1, Repair); }};
    case WinAttacks: return {starMap};
    case Hunt: return {starMap, aliens};
    case Gather: return {starMap, building};
    case WinLevel: return {campaign, level};
    case Collect:
    case GrowBase: return {none, building};
    case HoldBase:
    case HuntAny:
    case JoinAlliance:
    case HelpAllies:
    case Donate: return {};
  }
  // Reached by a number that is not in the enum: such a quest has no ground and no place.
  return {};
}

std::optional<Place> placeInBase(const BaseView& base, int type, int x) {
  auto* place = kindOf(type).place;
  return place ? place(base, x) : std::nullopt;
}

}  // namespace quests
