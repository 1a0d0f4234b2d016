/*
 * Searches the building table for what levels open: through all rows for one ship, or upward from
 * one level of a type.
 */
#include "common/Buildings.h"

namespace buildings {

const Row* unlockOf(int ship) {
  auto& levels = tables::building_data_building_data;
  auto row = std::ranges::find(levels, ship, &Row::building_para1);
  return row == levels.end() ? nullptr : &*row;
}

const Row* nextUnlock(int type, int level) {
  for (;;) {
    auto* next = row(type, ++level);
    if (!next || next->building_para1 > 0) return next;
  }
}

}  // namespace buildings
