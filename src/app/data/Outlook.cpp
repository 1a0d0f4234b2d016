#include "src/app/data/Outlook.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "gen/tables/items_Item.h"
#include "gen/tables/sevendayreward_Sheet1.h"
#include "gen/tables/ship_ship.h"
#include "gen/tables/technology_index.h"
#include "gen/texts/base.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/data/Player.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/data/TaskMgr.h"
#include "src/framework/GlobalTools.h"

using namespace buildings;
using namespace texts::base;

/// The player has one, or could have built it at a lower level of the Command Center.
static bool isKnown(int type, int level) {
  return buildMgr().levelOf(type) || std::ranges::any_of(tables::building_data_building_order, [&](auto& place) {
           auto needed = buildingFor(place);
           return place.building_type == type && needed.id == CommandCenter && needed.count < level;
         });
}

/// Kinds of building that are new, and ships; more of the same only when there is nothing else.
static std::string roomAt(int level) {
  std::string fresh, again;
  auto add = [](std::string& all, const std::string& name) {
    if (all.find(name) == all.npos) all += (all.empty() ? "" : ", ") + name;
  };
  for (auto& place : tables::building_data_building_order) {
    bool opens = buildingFor(place) == tables::Pair{CommandCenter, level};
    if (!opens || !row(place.building_type, 1)) continue;  // nobody can build that yet
    auto& name = tables::building_data_building_index.find(place.building_type)->building_name;
    if (isKnown(place.building_type, level)) add(again, anotherBuilding(name));
    else add(fresh, name);
  }
  auto* dock = row(InterceptorDock, level);  // none outgrows the Command Center
  if (level > 1 && dock && dock->building_para1) add(fresh, newShips());
  return fresh.empty() ? again : fresh;
}

namespace {
/// The next level of the Command Center above this one that makes room for something, and for what: "Gas Refinery,
/// Defense Turret". Empty when there is none.
struct Room {
  int level = 0;
  std::string what;
};
}  // namespace

static Room nextRoom(int level) {
  while (row(CommandCenter, ++level))
    if (auto what = roomAt(level); !what.empty()) return {level, what};
  return {};
}

static const tables::ship_shipRow* shipAt(int type, int level) {
  auto* next = isDock(type) || type == DefenseCenter ? row(type, level) : nullptr;
  return next ? tables::ship_ship.find(next->building_para1) : nullptr;
}

namespace {
struct Coming {
  double seconds;
  std::string line;
};
}  // namespace

/// What a building that grows will bring; empty when that is nothing new.
static std::string newWith(const BuildingSlot& slot, const std::string& time) {
  int level = slot.netData.nLevel + 1;
  auto room = slot.bType == CommandCenter ? roomAt(level) : "";
  if (!room.empty()) return nextIn(room, time);
  auto* ship = shipAt(slot.bType, level);
  if (!ship) return "";
  return isDock(slot.bType) ? nextShipIn(ship->ship_name, time) : nextTrapIn(ship->ship_name, time);
}

constexpr double day = 86400;

/// What the next sign-in brings, from midnight on. Today's comes first.
static std::optional<Coming> nextSignIn() {
  enum { waiting, ready };
  auto& week = store()._playerData.stSevenDR.vRewards;
  if (week.empty() || std::ranges::count(week, int(ready), &SevenDayRewardItem::nState)) return {};
  auto next = std::ranges::find(week, int(waiting), &SevenDayRewardItem::nState);
  auto* reward = tables::sevendayreward_Sheet1.find(next == week.end() ? week[0].nId : next->nId);  // a new week
  auto* item = reward ? tables::items_Item.find(reward->itemid) : nullptr;
  if (!item) return {};
  double left = day - std::fmod(serverNow(), day);
  return Coming{left, nextGift(item->name, reward->quantity, GetTime(left))};
}

static std::vector<Coming> coming() {
  std::vector<Coming> all;
  for (auto& [position, slot] : buildMgr().buildingMap) {
    auto* work = buildMgr().work(slot);
    if (!work) continue;
    auto time = GetTime(work->nLeftTime);
    auto* study = position == AcademyPlace ? buildMgr().getShipData(position) : nullptr;
    std::string line;
    if (slot.netData.nState == BUILIDSTATE_UPING) line = newWith(slot, time);
    else if (study && study->nPdExlID % 100 == 1)  // the first level
      if (auto* technology = tables::technology_index.find(study->nPdExlID / 100))
        line = nextIn(technology->Name, time);
    if (!line.empty()) all.push_back({work->nLeftTime, line});
  }
  if (auto gift = nextSignIn()) all.push_back(*gift);
  for (auto& event : taskMgr->events)
    if (double left = event.nNextTime - serverNow(); event.nState == 0 && left > 0 && left < day)
      all.push_back({left, nextSiege(GetTime(left))});
  std::ranges::stable_sort(all, {}, &Coming::seconds);
  return all;
}

/// With the work that is under way there.
static int levelSoon(const BuildingSlot& slot) {
  return slot.netData.nLevel + (slot.netData.nState == BUILIDSTATE_UPING);
}

/// At the dock that is nearest to one.
static std::string nextShip() {
  const tables::building_data_building_dataRow* nearest = nullptr;
  int fewest = INT_MAX;
  for (int type = InterceptorDock; type <= DestroyerDock; type++) {
    auto* dock = buildMgr().highest(type);
    if (!dock || !dock->netData.nLevel) continue;
    int level = levelSoon(*dock);
    auto* next = nextUnlock(type, level);
    if (next && next->building_lv - level < fewest) nearest = next, fewest = next->building_lv - level;
  }
  auto* ship = nearest ? shipAt(nearest->building_type, nearest->building_lv) : nullptr;
  if (!ship) return "";
  auto& dock = tables::building_data_building_index.find(nearest->building_type)->building_name;
  return nextShipAt(ship->ship_name, dock, nearest->building_lv);
}

static std::string nextBuilding() {
  auto* centre = buildMgr().highest(CommandCenter);
  auto next = centre ? nextRoom(levelSoon(*centre)) : Room();
  return next.level ? nextAt(next.what, next.level) : "";
}

static std::string nextNebula() {
  int level = levelMgr->_curDunID, left = LevelMgr::levelsInChapter + 1 - LevelMgr::placeOf(level);
  auto* nebula = tables::chapter_Sheet1.find(LevelMgr::chapterOf(level) + 1);
  return nebula && left > 0 ? texts::base::nextNebula(nebula->Des, left) : "";
}

std::vector<std::string> outlook() {
  std::vector<std::string> lines;
  for (auto& next : coming()) lines.push_back(next.line);
  for (auto& aim : {nextBuilding(), nextShip(), nextNebula()})
    if (!aim.empty()) lines.push_back(aim);
  return lines;
}
