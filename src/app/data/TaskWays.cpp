// Where quests are done in the base, and how far that has come.
#include "common/Quests.h"
#include "common/Studies.h"
#include "gen/tables/task_task.h"
#include "gen/tables/technology_data.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/Research.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/data/Unlocks.h"

namespace {

using Place = TaskMgr::Place;

/// Where it goes on with a building that shall grow, or come: there, at what it waits for, or where the robots work.
std::optional<Place> toGrow(const BuildingSlot* wanted) {
  if (!wanted) return {};
  auto& buildings = buildMgr();
  auto* slot = &firstStep(*wanted);
  bool rests = slot->netData.nState == BUILIDSTATE_NULL;
  auto* busy = rests ? cdMgr().getCDByID(robotsBusyWith()) : nullptr;
  if (busy && buildings.slot(busy->slot())) return Place{busy->slot(), quests::Upgrade, busy->slot() != wanted->npos};
  return Place{slot->npos, rests && !slot->netData.nLevel ? quests::Build : quests::Upgrade, slot != wanted};
}

/// Where ships are built, or something is studied, once that building has the level for it.
std::optional<Place> toMake(const BuildingSlot* maker, int level, int quest) {
  if (!maker || maker->netData.nLevel < std::max(1, level)) return toGrow(maker);
  return Place{maker->npos, quest};
}

std::optional<Place> toStudy(int wanted) {
  auto& known = ownResearch().nTechData;
  int technology = nextStudy(wanted, known);
  if (!technology) return {};
  auto level = known.find(technology);
  auto* next = tables::technology_data.find(technology * 100 + (level == known.end() ? 0 : level->second) + 1);
  return toMake(buildMgr().highest(buildings::Academy), next ? next->DependLvevl : 1, quests::Research);
}

}  // namespace

std::optional<TaskMgr::Place> TaskMgr::placeInBase(int type, int x) const {
  auto& buildings = buildMgr();
  switch (type) {
    case quests::Upgrade: return toGrow(buildings.highest(x));
    case quests::Build: return toGrow(buildings.slot(buildings.getNewBuildingPosByType(x)));
    case quests::Produce: {
      if (x <= 100) return toMake(buildings.highest(x), 1, type);
      auto dock = buildings.shipUnlock(x);
      return toMake(buildings.highest(dock.unLockType), dock.unLockLevel, type);
    }
    case quests::UpgradeSecond: return toGrow(buildings.slot(buildings.getBuildingSecondMaxLevelPos(x)));
    case quests::Research: return toStudy(x);
    case quests::Repair: return toMake(buildings.highest(buildings::RepairStation), 1, type);
  }
  return {};
}

/// What the recommended quest is about if it is of that type, and not done.
static int sought(const std::optional<TaskMgr::Quest>& quest, int type) {
  if (!quest || quest->nTaskStatus == TaskMgr::complete) return 0;
  auto* row = tables::task_task.find(quest->nCurrentTaskId);
  return row && row->Type == type ? row->X : 0;
}

int TaskMgr::soughtTechnology() const {
  int technology = sought(getRecommondTask(), quests::Research);
  return technology ? nextStudy(technology, ownResearch().nTechData) : 0;
}

TaskMgr::Ships TaskMgr::soughtShips() const {
  auto quest = getRecommondTask();
  int ship = sought(quest, quests::Produce);
  return ship ? Ships{ship, quest->nEndValue - quest->nCurrentValue} : Ships{};
}

int TaskMgr::soughtOnStarMap(int resource) const {
  auto quest = getRecommondTask();
  int mine = sought(quest, quests::Gather);
  return mine && buildings::resourceOf(mine) == resource ? quest->nEndValue - quest->nCurrentValue : 0;
}

const BuildingSlot* TaskMgr::workFor(int quest) const {
  auto* row = tables::task_task.find(quest);
  auto place = row ? placeInBase(row->Type, row->X) : std::nullopt;
  auto* slot = place ? buildMgr().slot(place->position) : nullptr;
  bool works = slot && slot->netData.nState != BUILIDSTATE_NULL && !buildMgr().isMade(*slot);
  return works ? slot : nullptr;
}
