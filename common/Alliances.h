#pragma once
#include <array>

#include "common/Sums.h"
#include "gen/Tables.h"

namespace alliances {

/// What an alliance technology gives at that level. For some effects the table tells what each level adds, for the
/// others what all levels up to this one give together.
inline int effect(int technology, int level) {
  constexpr std::array addedUp{3001, 5001, 5003};  // building time, members, ships of a rally
  auto* row = tables::alliance_technology_data.find(technology * 100 + level);
  if (!row) return 0;
  if (!std::ranges::count(addedUp, row->BffType)) return row->BuffValue;
  int all = 0;
  for (; row; row = tables::alliance_technology_data.find(technology * 100 + --level)) addTo(all, row->BuffValue);
  return all;
}

}  // namespace alliances
