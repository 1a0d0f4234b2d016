/*
 * Lays out a battle's twelve slots: the fleet's stacks, cut up while slots are free, then the
 * monsters of the level. A level without a row leaves the enemy's side empty.
 */
#include "common/battle/formationHelp.h"
#include "gen/tables/dungeon_dungeon.h"

#include <algorithm>

namespace formationHelp {

battle::Lineup testDataConstruct(const Formation& fleet, int level, int mostShips) {
  using battle::Stack;
  std::vector<Stack> stacks;
  for (auto& ships : fleet.vTroop) stacks.push_back({ships.nExlID, ships.nCount});
  const int unit = std::max(0, mostShips) / battle::slots;
  while (!stacks.empty() && stacks.size() < battle::slots) {
    auto largest = std::ranges::max_element(stacks, {}, &Stack::count);
    // With 180 ships at most a unit is 30, and a single stack of 100 becomes 10, 30, 30, 30.
    if (largest->count <= unit) break;
    largest->count -= unit;
    // Inserting makes `largest` invalid, so it is looked up anew each time round.
    stacks.insert(largest + 1, {largest->shipID, unit});
  }
  // Fills up with empty stacks, and drops those after the sixth.
  stacks.resize(battle::slots);

  battle::Lineup lineup;
  std::ranges::copy(stacks, lineup.begin());
  if (auto* row = tables::dungeon_dungeon.find(level)) {
    const Stack enemies[] = {{row->Monster_type1, row->Monster_num1}, {row->Monster_type2, row->Monster_num2},
                             {row->Monster_type3, row->Monster_num3}, {row->Monster_type4, row->Monster_num4},
                             {row->Monster_type5, row->Monster_num5}, {row->Monster_type6, row->Monster_num6}};
    std::ranges::transform(enemies, lineup.begin() + battle::slots,
                           [](auto& enemy) { return enemy.shipID > 0 ? enemy : Stack(); });
  }
  return lineup;
}

}  // namespace formationHelp
