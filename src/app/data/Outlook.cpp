#include "src/app/data/Outlook.h"

#include <algorithm>

#include "gen/tables/ship_ship.h"
#include "gen/tables/technology_index.h"
#include "gen/Texts.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/data/Player.h"
#include "src/app/data/TaskMgr.h"
#include "src/framework/GlobalTools.h"

using namespace buildings;

static std::string roomAt(int level) {
  std::string all;
  for (auto& place : tables::building_data_building_order) {
    bool opens = buildingFor(place) == tables::Pair{CommandCenter, level};
    if (!opens || !row(place.building_type, 1)) continue;  // nobody can build that yet
    auto& name = tables::building_data_building_index.find(place.building_type)->building_name;
    if (all.find(name) == all.npos) all += (all.empty() ? "" : ", ") + name;
  }
  bool hasShips = level > 1 && row(InterceptorDock, level) && row(InterceptorDock, level)->building_para1;
  if (hasShips) all += (all.empty() ? "" : ", ") + texts::outlookShips();  // no dock outgrows it
  return all;
}

Room nextRoom(int level) {
  while (row(CommandCenter, ++level))
    if (auto what = roomAt(level); !what.empty()) return {level, what};
  return {};
}

/// A ship, a trap, or room for buildings.
static std::string newAt(int type, int level) {
  if (type == CommandCenter) return roomAt(level);
  auto* next = isDock(type) || type == DefenseCenter ? row(type, level) : nullptr;
  auto* ship = next ? tables::ship_ship.find(next->building_para1) : nullptr;
  if (!ship) return "";
  return isDock(type) ? texts::outlookShip(ship->ship_name) : texts::outlookTrap(ship->ship_name);
}

namespace {
struct Coming {
  double seconds;
  std::string line;
};
}  // namespace

static std::vector<Coming> coming() {
  std::vector<Coming> all;
  auto add = [&](const BuildingSlot& slot, const std::string& what) {
    auto* work = what.empty() ? nullptr : buildMgr().work(slot);
    if (work) all.push_back({work->nLeftTime, texts::outlookWork(what, GetTime(work->nLeftTime))});
  };
  for (auto& [position, slot] : buildMgr().buildingMap)
    if (slot.netData.nState == BUILIDSTATE_UPING) add(slot, newAt(slot.bType, slot.netData.nLevel + 1));
  auto* academy = buildMgr().slot(AcademyPlace);
  auto* study = buildMgr().getShipData(AcademyPlace);
  if (academy && study && academy->netData.nState == BUILIDSTATE_PROD && study->nPdExlID % 100 == 1)
    if (auto* technology = tables::technology_index.find(study->nPdExlID / 100)) add(*academy, technology->Name);
  constexpr double day = 86400;
  for (auto& event : taskMgr->events)
    if (double left = event.nNextTime - serverNow(); event.nState == 0 && left > 0 && left < day)
      all.push_back({left, texts::outlookSiege(GetTime(left))});
  std::ranges::stable_sort(all, {}, &Coming::seconds);
  return all;
}

/// The dock whose next kind of ship is nearest.
static std::string nextShip() {
  const tables::building_data_building_dataRow* nearest = nullptr;
  int fewest = INT_MAX;
  for (int type = InterceptorDock; type <= DestroyerDock; type++) {
    auto* dock = buildMgr().highest(type);
    if (!dock || !dock->netData.nLevel) continue;
    int level = dock->netData.nLevel + (dock->netData.nState == BUILIDSTATE_UPING);
    auto* next = nextUnlock(type, level);
    if (next && next->building_lv - level < fewest) nearest = next, fewest = next->building_lv - level;
  }
  if (!nearest) return "";
  auto& dock = tables::building_data_building_index.find(nearest->building_type)->building_name;
  return texts::outlookLevel(newAt(nearest->building_type, nearest->building_lv), dock, nearest->building_lv);
}

static std::string nextBuilding() {
  auto* centre = buildMgr().highest(CommandCenter);
  if (!centre) return "";
  auto next = nextRoom(centre->netData.nLevel + (centre->netData.nState == BUILIDSTATE_UPING));
  return next.level ? texts::outlookLevel(next.what, centre->typeData->building_name, next.level) : "";
}

static std::string nextNebula() {
  int level = levelMgr->_curDunID, left = LevelMgr::levelsInChapter + 1 - LevelMgr::placeOf(level);
  auto* nebula = tables::chapter_Sheet1.find(LevelMgr::chapterOf(level) + 1);
  return nebula && left > 0 ? texts::outlookNebula(nebula->Des, left) : "";
}

std::vector<std::string> outlook() {
  std::vector<std::string> lines;
  for (auto& next : coming()) lines.push_back(next.line);
  for (auto& aim : {nextBuilding(), nextShip(), nextNebula()})
    if (!aim.empty()) lines.push_back(aim);
  return lines;
}
