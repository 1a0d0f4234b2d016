#include "src/app/data/Unlocks.h"

#include <algorithm>

const tables::building_data_building_dataRow* nextUnlock(int buildingType, int level) {
  constexpr int radar = 13;
  if (buildingType == radar) level--;
  for (;;) {
    auto* row = tables::building_data_building_data.find(buildingType * 1000 + ++level);
    if (!row || row->building_para1 > 0) return row;
  }
}

const tables::building_data_building_dataRow* unlockOf(int ship) {
  auto& levels = tables::building_data_building_data;
  auto row = std::ranges::find(levels, ship, &tables::building_data_building_dataRow::building_para1);
  return row == levels.end() ? nullptr : &*row;
}
