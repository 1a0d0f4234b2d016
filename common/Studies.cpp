/*
 * Finds what a base can study next, by ids in technology_data that are a technology times 100 plus
 * the level.
 */
#include "common/Studies.h"

#include <algorithm>

const tables::technology_dataRow* nextLevelOf(const BaseView& base, int technology) {
  // Technology 12 known to level 3 looks for row 1204.
  return tables::technology_data.find(technology * 100 + base.knownLevel(technology) + 1);
}

std::vector<int> formersOf(const tables::technology_indexRow& technology) {
  std::vector formers{technology.former1, technology.former2, technology.former3, technology.former4};
  std::erase_if(formers, [](int former) { return former <= 0; });
  return formers;
}

bool isTaught(const BaseView& base, const tables::technology_dataRow& level) {
  auto* technology = tables::technology_index.find(level.id / 100);
  int academy = bestLevel(base, buildings::Academy);
  // An Academy has to stand even if the level asks for 0, and of each former any level above 0 is
  // enough.
  return technology && academy && academy >= level.DependLvevl &&
         std::ranges::all_of(formersOf(*technology), [&](int former) { return base.knownLevel(former); });
}

int nextStudy(const BaseView& base, int technology) {
  // No way without a circle has more steps than there are technologies, so running out of them
  // gives 0.
  for (size_t steps = tables::technology_index.size(); steps > 0; steps--) {  // tables may ask in a circle
    auto* row = tables::technology_index.find(technology);
    if (!row) break;
    int before = 0;
    for (int former : formersOf(*row))
      if (!base.knownLevel(former)) before = former;
    if (!before) return technology;
    technology = before;
  }
  return 0;
}
