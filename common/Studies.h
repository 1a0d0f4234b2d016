#pragma once
#include <map>

#include "gen/tables/technology_index.h"

/// What leads to a technology: itself, or one that has to be known before. 0: nothing does. `known` has levels by
/// technology.
inline int nextStudy(int technology, const std::map<int, int>& known) {
  for (size_t steps = tables::technology_index.size(); steps > 0; steps--) {  // tables may ask in a circle
    auto* row = tables::technology_index.find(technology);
    if (!row) break;
    int before = 0;
    for (int former : {row->former1, row->former2, row->former3, row->former4})
      if (former > 0 && !known.contains(former)) before = former;
    if (!before) return technology;
    technology = before;
  }
  return 0;
}
