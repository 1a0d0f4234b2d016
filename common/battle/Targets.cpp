#include "common/battle/Targets.h"

#include <algorithm>

namespace battle {

namespace {

using Row = std::array<int, 3>;
/// From left to right on the screen, as the attacker sees them: the enemy's fleet stands turned by half a turn.
constexpr std::array<Row, 2> formationTarget(Side attacked) {
  if (attacked == Side::own) return {{{1, 2, 3}, {4, 5, 6}}};
  return {{{3, 2, 1}, {6, 5, 4}}};
}

}  // namespace

std::vector<int> range(const Skill& skill, Side attacker, int attackerSlot, const std::function<bool(int)>& alive) {
  std::vector<int> found;
  auto rows = formationTarget(other(attacker));
  auto firstOf = [&](std::initializer_list<int> places) {
    auto first = std::ranges::find_if(places, alive);
    if (first != places.end()) found.push_back(*first);
    return first != places.end();
  };
  switch (actor_att_range(skill.Range)) {
    case actor_att_range::one_row: firstOf({1, 2, 3, 4, 5, 6}); break;
    case actor_att_range::row:
      for (int column = 1; column <= 3; column++) firstOf({column, column + 3});
      break;
    case actor_att_range::col:
      for (auto [left, middle, right] : rows) {
        int column = columnOf(attackerSlot);
        if (column == 1) firstOf({left, middle, right});
        else if (column == 3) firstOf({right, middle, left});
        else if (!firstOf({middle, right}) && firstOf({left}))
          break;  // has turned aside so far that it misses the rest
      }
      break;
    case actor_att_range::all:
      for (auto& row : rows) std::ranges::copy_if(row, std::back_inserter(found), alive);
      break;
    case actor_att_range::one_col: break;
  }
  return found;
}

}  // namespace battle
