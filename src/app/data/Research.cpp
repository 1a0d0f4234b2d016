/*
 * Joins the player's known levels, the technology tables and the state of his buildings into
 * groups of technologies, rebuilt as a whole each time.
 */
#include "src/app/data/Research.h"

#include "common/Studies.h"
#include "src/app/data/BuildingMgr.h"

void Research::init(const TechInfo& info) {
  nTechData.clear();
  for (auto& technology : info.vTech) nTechData[technology.nUnit] = technology.nLevel;
  nCurUnit = info.nCurUnit;
  initTechData();
}

void Research::initTechData() {
  groupTable.clear();
  for (auto& row : tables::technology_group) groupTable[row.id].groupdata = &row;
  for (auto& row : tables::technology_index) {
    // The ids nest: technology 102 belongs to group 1, and its level 3 is row 10203.
    auto& group = groupTable[row.id / 100];
    auto& unit = group.unitArray.emplace_back(TechUnit{.row = &row, .formerArray = formersOf(row)});
    auto* first = tables::technology_data.find(row.id * 100 + 1);
    bool open = first && isTaught(buildMgr(), *first);
    unit.unlockFlag = !open;
    // One technology that is taught opens the whole group.
    if (open) group.unlockFlag = false;
    group.totalLv += row.MaxLevel;
    if (auto known = nTechData.find(row.id); known != nTechData.end()) {
      unit.nowLevel = known->second;
      unit.tech = tables::technology_data.find(row.id * 100 + unit.nowLevel);
      group.completeLv += unit.nowLevel;
    }
  }
}
