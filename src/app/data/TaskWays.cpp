// Where quests and the missions of the day are done.
#include "gen/tables/dailymission_dailymission.h"
#include "gen/tables/ship_ship.h"
#include "gen/tables/task_task.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/data/UnionMgr.h"
#include "src/app/HandOver.h"
#include "src/app/modules/map/Sought.h"
#include "src/app/util/Navigation.h"

std::optional<TaskMgr::Place> TaskMgr::getRecommndTaskPos(int quest, bool closeFirst) const {
  auto* row = tables::task_task.find(quest);
  if (!row) return {};
  auto& buildings = store()._buildMgr;
  auto at = [&](int position) { return position ? std::optional(Place{position, row->Type}) : std::nullopt; };
  auto highest = [&](int building) {
    auto* slot = buildings.highest(building);
    return at(slot ? slot->npos : 0);
  };
  auto openMap = [&](std::optional<Sought> sought = {}) -> std::optional<Place> {
    if (closeFirst) utils::popLayer();
    soughtOnMap = sought;
    utils::pushLayer<LoadingLayer>(MapEntry{});
    return {};
  };
  switch (row->Type) {
    case 1: return highest(row->X);
    case 2: return at(buildings.getNewBuildingPosByType(row->X));
    case 3: {
      if (row->X <= 100) return highest(row->X);
      auto* ship = tables::ship_ship.find(row->X);
      return ship && ship->Job >= 1 && ship->Job <= 4 ? highest(ship->Job + 7) : std::nullopt;  // the dock of its class
    }
    case 4: return openMap();
    case 9: return openMap(Sought{.aliens = row->X});
    case 14: return openMap(Sought{.resource = buildings::resourceOf(row->X)});
    case 15: return at(buildings.getBuildingSecondMaxLevelPos(row->X));
    case 16: return highest(buildings::Academy);  // research
    case 20: {
      int level = std::min(row->X, levelMgr->_curDunID), chapter = LevelMgr::chapterOf(level);  // that can be fought
      if (closeFirst) utils::popLayer();
      utils::pushLayer<ChapterSelectLayer>(chapter);
      utils::pushLayer<LevelSelectLayer>(chapter, level);
      return {};
    }
  }
  return {};
}

namespace {
enum class Way { none, help, building, secondBuilding, alliance, map, bag };
}

static Way wayTo(int mission) {
  bool allied = playerDataMgr->isHaveUnion();
  switch (mission) {
    case 1: return allied ? Way::help : Way::alliance;
    case 2:
    case 3:
    case 21:
    case 27: return Way::none;
    case 10: return Way::alliance;
    case 19:
    case 20: return allied ? Way::alliance : Way::none;
    case 11:
    case 12:
    case 13:
    case 14:
    case 16: return Way::map;
    case 22: return Way::bag;
    case 23:
    case 24:
    case 25:
    case 26: return Way::secondBuilding;
    default: return Way::building;
  }
}

bool TaskMgr::leadsToMission(int mission) const { return wayTo(mission) != Way::none; }

void TaskMgr::goToMission(int mission) const {
  auto* row = tables::dailymission_dailymission.find(mission);
  auto way = wayTo(mission);
  if (!row || way == Way::none) return;
  if (way == Way::help) return utils::createView1<UnionCDList>();
  auto& buildings = store()._buildMgr;
  auto* slot = buildings.highest(row->Unlock_needbuilding);
  if (way == Way::secondBuilding) {
    auto second = buildings.buildingMap.find(buildings.getBuildingSecondMaxLevelPos(row->Unlock_needbuilding));
    if (second != buildings.buildingMap.end() && second->second.netData.nLevel) slot = &second->second;
  }
  if (slot) handOver.mainCityBuildingPos = slot->npos;  // the base reads it as it comes back
  utils::popLayer();
  if (way == Way::map) {
    constexpr int gathers = 8;
    if (row->DailyTaskType == gathers) soughtOnMap = Sought{.resource = row->Param2};
    utils::pushLayer<LoadingLayer>(MapEntry{});
  }
  if (way == Way::bag) utils::createView1<PackageLayer>();
  if (way == Way::alliance) unionMgr->getMyUnion();
}
