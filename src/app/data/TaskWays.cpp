// Where quests and the missions of the day are done.
#include "common/Parameters.h"
#include "gen/tables/dailymission_dailymission.h"
#include "gen/tables/dungeon_dungeon.h"
#include "gen/tables/task_task.h"
#include "gen/Texts.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/data/Research.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/data/UnionMgr.h"
#include "src/app/data/Unlocks.h"
#include "src/app/HandOver.h"
#include "src/app/layers/alliance/Screens.h"
#include "src/app/layers/battle/Screens.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/modules/map/Sought.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/Toast.h"

namespace {

using Place = TaskMgr::Place;

/// Where it goes on with a building that shall grow, or come: there, at what it waits for, or where the robots work.
std::optional<Place> toGrow(const BuildingSlot* wanted) {
  if (!wanted) return {};
  auto& buildings = store()._buildMgr;
  auto* slot = &firstStep(*wanted);
  bool rests = slot->netData.nState == BUILIDSTATE_NULL;
  auto* busy = rests ? store()._cdMgr.getCDByID(robotsBusyWith()) : nullptr;
  if (busy && buildings.slot(busy->slot())) return Place{busy->slot(), 1, busy->slot() != wanted->npos};
  return Place{slot->npos, rests && !slot->netData.nLevel ? 2 : 1, slot != wanted};
}

/// Where ships are built, or something is studied, once that building has the level for it.
std::optional<Place> toMake(const BuildingSlot* maker, int level, int quest) {
  if (!maker || maker->netData.nLevel < std::max(1, level)) return toGrow(maker);
  return Place{maker->npos, quest};
}

/// It, or what has to be known before; 0: there is none.
int nextStudy(int technology) {
  auto& known = store().research->nTechData;
  for (bool open = false; !open;) {
    open = true;
    auto* row = tables::technology_index.find(technology);
    if (!row) return 0;
    for (int former : {row->former1, row->former2, row->former3, row->former4})
      if (former > 0 && !known.contains(former)) technology = former, open = false;
  }
  return technology;
}

std::optional<Place> toStudy(int wanted) {
  int technology = nextStudy(wanted);
  if (!technology) return {};
  auto& known = store().research->nTechData;
  auto level = known.find(technology);
  auto* next = tables::technology_data.find(technology * 100 + (level == known.end() ? 0 : level->second) + 1);
  return toMake(store()._buildMgr.highest(buildings::Academy), next ? next->DependLvevl : 1, 16);
}

bool hasShipsAtHome() {
  return std::ranges::any_of(store().fleets->getForceData(), [](auto& ships) { return ships.second > 0; });
}

/// The bag can help: there is too little energy for a fight.
bool lacksEnergy(int needed) {
  constexpr int energyCell = 62;
  return player().nTili < needed && !itemMgr->getItemListBytype(energyCell).empty();
}

}  // namespace

std::optional<TaskMgr::Place> TaskMgr::getRecommndTaskPos(int quest, bool closeFirst) const {
  auto* row = tables::task_task.find(quest);
  if (!row) return {};
  auto& buildings = store()._buildMgr;
  auto leave = [&] {
    if (closeFirst) utils::popLayer();
  };
  auto openMap = [&](std::optional<Sought> sought = {}, const MapEntry& entry = {}) -> std::optional<Place> {
    leave();
    soughtOnMap = sought;
    utils::pushLayer<LoadingLayer>(entry);
    return {};
  };
  /// With ships and energy. Who has all ships out is led to a fleet that can be called home.
  auto march = [&](int energy, const std::function<std::optional<Place>()>& go) -> std::optional<Place> {
    if (!hasShipsAtHome()) {
      auto& out = store().fleets->nTroopdata;
      if (out.empty()) return toMake(buildings.highest(buildings::InterceptorDock), 1, 3);
      auto works = std::ranges::find(out, TROOP_STATE_MINE, [](auto& fleet) { return fleet.second.nState; });
      if (works != out.end()) return openMap({}, {.mainPos = TilePos(works->second.nTargetPos), .clickPos = true});
      leave();
      utils::toast(texts::allShipsAreOut());
      return {};
    }
    if (!lacksEnergy(energy)) return go();
    leave();
    utils::createView1<PackageLayer>();
    utils::toast(texts::battleNoTiLi());
    return {};
  };
  auto toMap = [&](int energy, std::optional<Sought> sought) {
    return march(energy, [&] { return openMap(store().fleets->canChuZheng() ? sought : std::nullopt); });
  };
  const int fight = parameter(para::FightEnergy);
  switch (row->Type) {
    case 1: return toGrow(buildings.highest(row->X));
    case 2: return toGrow(buildings.slot(buildings.getNewBuildingPosByType(row->X)));
    case 3: {
      if (row->X <= 100) return toMake(buildings.highest(row->X), 1, 3);
      auto dock = buildings.shipUnlock(row->X);
      return toMake(buildings.highest(dock.unLockType), dock.unLockLevel, 3);
    }
    case 4: return toMap(fight, {});
    case 9: return toMap(fight, Sought{.aliens = row->X});
    case 14: return toMap(0, Sought{.resource = buildings::resourceOf(row->X)});
    case 15: return toGrow(buildings.slot(buildings.getBuildingSecondMaxLevelPos(row->X)));
    case 16: return toStudy(row->X);
    case 20: {
      int level = std::min(row->X, levelMgr->_curDunID), chapter = LevelMgr::chapterOf(level);  // that can be fought
      auto* about = tables::dungeon_dungeon.find(level);
      return march(about ? about->Energy_cost : 0, [&]() -> std::optional<Place> {
        leave();
        utils::pushLayer<ChapterSelectLayer>(chapter);
        utils::pushLayer<LevelSelectLayer>(chapter, level);
        return {};
      });
    }
  }
  return {};
}

void TaskMgr::explain(const Place& place) {
  auto* slot = place.comesFirst ? store()._buildMgr.slot(place.position) : nullptr;
  if (slot && slot->typeData) utils::toast(texts::firstThisBuilding(slot->typeData->building_name));
}

/// What the recommended quest is about if it is of that type, and not done.
static int sought(const std::optional<TaskMgr::Quest>& quest, int type) {
  if (!quest || quest->nTaskStatus == TaskMgr::complete) return 0;
  auto* row = tables::task_task.find(quest->nCurrentTaskId);
  return row && row->Type == type ? row->X : 0;
}

int TaskMgr::soughtTechnology() const {
  int technology = sought(getRecommondTask(), 16);
  return technology ? nextStudy(technology) : 0;
}

TaskMgr::Ships TaskMgr::soughtShips() const {
  auto quest = getRecommondTask();
  int ship = sought(quest, 3);
  return ship ? Ships{ship, quest->nEndValue - quest->nCurrentValue} : Ships{};
}

bool TaskMgr::isUnderWay(int quest) const {
  auto* row = tables::task_task.find(quest);
  bool inBase = row && (row->Type <= 3 || row->Type == 15 || row->Type == 16);
  auto place = inBase ? getRecommndTaskPos(quest) : std::nullopt;
  auto* slot = place ? store()._buildMgr.slot(place->position) : nullptr;
  if (!slot) return false;
  int state = slot->netData.nState;
  return state == BUILIDSTATE_UPING || state == BUILIDSTATE_PROD || state == BUILIDSTATE_REPAIR;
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
