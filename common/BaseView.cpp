/*
 * Works out where a base can build and which robot is free first, from the table of places and the
 * levels, states and countdowns that a BaseView answers. Nothing is kept between calls. The search
 * for the highest place of a type carries most of it: bestLevel(), stands() and firstStep() build
 * on one another through it.
 */
#include "common/BaseView.h"

namespace buildings {

/// The highest building of a type that stands elsewhere.
static int highestBut(const BaseView& base, int type, int elsewhere) {
  // The first place of the type is taken even at level 0, so a result may be unbuilt. After that
  // only a higher level replaces it: of 3, 5, 5 the second wins.
  int best = 0;
  for (auto& place : tables::building_data_building_order)
    if (place.building_type == type && place.id != elsewhere && (!best || base.levelAt(place.id) > base.levelAt(best)))
      best = place.id;
  return best;
}

int highest(const BaseView& base, int type) { return highestBut(base, type, 0); }
int secondHighest(const BaseView& base, int type) { return highestBut(base, type, highest(base, type)); }

int firstVacant(const BaseView& base, int type) {
  for (auto& place : tables::building_data_building_order)
    if (place.building_type == type && !base.levelAt(place.id)) return place.id;
  return 0;
}

int bestLevel(const BaseView& base, int type) {
  int place = highest(base, type);
  return place ? base.levelAt(place) : 0;
}

bool stands(const BaseView& base, tables::Pair needed) {
  return needed.id <= 0 || bestLevel(base, needed.id) >= needed.count;
}

int firstStep(const BaseView& base, int place) {
  constexpr int most = 10;  // should tables ever ask in a circle
  for (int steps = 0; steps < most && base.stateAt(place) != BUILIDSTATE_UPING; steps++) {
    auto& row = *tables::building_data_building_order.find(place);
    auto* next = buildings::row(row.building_type, base.levelAt(place) + 1);
    auto needed = next ? buildingFor(row, *next) : tables::Pair();
    // An unbuilt place may come out here too, and the walk goes on from there. It ends at 0, when
    // nothing is lacking or no such place exists.
    int first = stands(base, needed) ? 0 : highest(base, needed.id);
    if (!first) break;
    place = first;
  }
  return place;
}

BaseView::Work robotsBusyWith(const BaseView& base) {
  auto &own = base.basic().stBuildPos1, &rented = base.basic().stBuildPos2;
  // A robot without nFunCD is free, and the rented one counts only while nBaseCD is set.
  if (!own.nFunCD || (rented.nBaseCD && !rented.nFunCD)) return {};
  auto first = base.workOf(own.nFunCD);
  if (!rented.nBaseCD) return first;
  auto second = base.workOf(rented.nFunCD);
  return second.left <= first.left ? second : first;
}

}  // namespace buildings
