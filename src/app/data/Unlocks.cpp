/*
 * Answers what a building's levels open, what to work on first and which upgrade ends next. The
 * first two functions search the building table alone; the others read the player's slots and
 * countdowns as they stand. Nothing is kept between calls.
 */
#include "src/app/data/Unlocks.h"

#include <algorithm>

#include "gen/tables/building_data_building_data.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/Player.h"

const tables::building_data_building_dataRow* nextUnlock(int buildingType, int level) {
  for (;;) {
    // Row ids are type times 1000 plus level: type 12 at level 3 tries 12004, then 12005, until a
    // row opens something or is missing.
    auto* row = tables::building_data_building_data.find(buildingType * 1000 + ++level);
    if (!row || row->building_para1 > 0) return row;
  }
}

const tables::building_data_building_dataRow* unlockOf(int ship) {
  auto& levels = tables::building_data_building_data;
  auto row = std::ranges::find(levels, ship, &tables::building_data_building_dataRow::building_para1);
  return row == levels.end() ? nullptr : &*row;
}

const BuildingSlot& firstStep(const BuildingSlot& wanted) {
  auto& buildings = buildMgr();
  auto* slot = &wanted;
  constexpr int most = 10;  // should tables ever ask in a circle
  for (int steps = 0; steps < most && slot->netData.nState != BUILIDSTATE_UPING; steps++) {
    const BuildingSlot* first = nullptr;
    // What cannot be built yet waits for the building its place asks for; otherwise the unmet need
    // of the next level leads on.
    if (slot->nbuildState == BuildState::canNotBuild) first = buildings.highest(slot->posData->unlock_requestbuilding);
    else if (auto need = buildings.levelUpBuilding(*slot); !need.met) first = need.building;
    if (!first) break;
    slot = first;
  }
  return *slot;
}

int robotsBusyWith() {
  auto &first = player().stBuildPos1, &second = player().stBuildPos2;
  // A second place without nBaseCD does not count as a free robot.
  if (!first.nFunCD || (second.nBaseCD && !second.nFunCD)) return 0;
  auto left = [](int id) {
    auto* work = cdMgr().getCDByID(id);
    return work ? work->nLeftTime : 0;
  };
  // With 300 and 120 left the second is told; it also wins a tie. A countdown that is not found
  // has 0 left.
  return second.nBaseCD && left(second.nFunCD) <= left(first.nFunCD) ? second.nFunCD : first.nFunCD;
}
