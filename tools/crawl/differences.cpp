// What the client holds of the player, and what the server does.
#include "tools/crawl/differences.h"

#include <nlohmann/json.hpp>

#include "gen/protocol/player.h"
#include "server/LocalServer.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/data/Offers.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/data/Research.h"
#include "src/app/data/TaskMgr.h"

namespace {

/// The client keeps its lists by id: here they stand in the server's order, and what only the client has at the end.
void fill(auto& mine, const auto& theirs, auto id, auto known) {
  mine.clear();
  // One entry goes in for each server record, so both lists keep the same index for the same id.
  // An id that the client lacks gets an empty record. With server ids 5, 2, 9 and client ids 2, 5,
  // 7 the result is 5, 2, empty, 7.
  for (auto& record : theirs)
    if (auto found = known.find(record.*id); found == known.end()) mine.push_back({});
    else mine.push_back(found->second), known.erase(found);
  // The loop above has erased from this by-value copy what it matched, so only the client's extras
  // remain.
  for (auto& [key, record] : known) mine.push_back(record);
}

// Puts the client's state into the shape of the server's snapshot, so that both flatten to the
// same paths.
SCUserData held(const SCUserData& by) {
  SCUserData all = by;  // what is not compared is the same
  auto& here = store();
  // Only mine is a reference, and writes into the result; lists is a copy of the server's data,
  // read for its order.
  auto &mine = all.stData, lists = by.stData;
  // This replaces all of stData, so it has to come before the lines that fill in single parts.
  mine = here._playerData;
  mine.stBasic.nTimeStamp = lists.stBasic.nTimeStamp;
  // Starts from the server's buildings and overwrites the places in the client's map; a place
  // missing there therefore counts as equal.
  mine.stBuilding = lists.stBuilding;
  for (auto& [place, slot] : here._buildMgr->buildingMap) mine.stBuilding.vItem[size_t(place)] = slot.netData;
  fill(mine.stBuInfo.stRes.vItem, lists.stBuInfo.stRes.vItem, &ResBuItem::nPos, here._buildMgr->resBuildInfo);
  fill(mine.stBuInfo.stProd.vItem, lists.stBuInfo.stProd.vItem, &ProductBuItem::nPos, here._buildMgr->proBuildInfo);
  fill(mine.stBuInfo.stRepair.vItem, lists.stBuInfo.stRepair.vItem, &RepairBuItem::nPos,
       here._buildMgr->repairBuildInfo);
  fill(mine.stForce.vForce, lists.stForce.vForce, &ForceUnit::nExlID, here.fleets->nForceData);
  fill(mine.stTrap.vTrap, lists.stTrap.vTrap, &TrapItem::nID, here.fleets->nTrapData);
  // A copy, since the loop writes the time into each record and the client's own must stay as it
  // is.
  auto troops = here.fleets->nTroopdata;
  for (auto& [id, troop] : troops) troop.nCurTime = int(troop.done);
  fill(mine.stTroop.vTroop, lists.stTroop.vTroop, &Troop::nID, troops);
  // The client keeps just a level for each id, so whole records are built here for fill to match.
  std::map<int, TechItem> technologies;
  for (auto& [id, level] : here.research->nTechData) technologies[id] = {.nUnit = id, .nLevel = level};
  fill(mine.stTech.vTech, lists.stTech.vTech, &TechItem::nUnit, technologies);
  mine.stTech.nCurUnit = here.research->nCurUnit;
  std::map<int, CityBuffItem> buffs;
  for (auto& [id, countdown] : here.nCityBuff) buffs[id] = {.nID = id, .nCdID = countdown};
  fill(mine.stCityBuf.vBuf, lists.stCityBuf.vBuf, &CityBuffItem::nID, buffs);
  auto& offers = *here.offers;
  // The whole struct first: the flush time and the item list set below would otherwise be
  // overwritten.
  mine.stSmShop = offers.stSmShop;
  mine.stSmShop.nFlushTime = int(offers.merchantFlushLeft());
  fill(mine.stSmShop.vItem, lists.stSmShop.vItem, &SMShopItem::nID, offers.nSmShopData);
  mine.stShop.nTuijian = offers.nTuijian;
  auto packages = offers.pkgRmbList;
  for (auto& [id, package] : packages) package.nLeftTime = int(offers.packageLeft(id));
  fill(mine.stShop.vPkg, lists.stShop.vPkg, &RMBShopPkgItem::nExlID, packages);
  fill(mine.stShop.vSell, lists.stShop.vSell, &RMBShopSellItem::nExlID, offers.itemRmbList);
  mine.stDaily.nFlushTime = int(here.dailyFlushLeft());
  std::map<int, DailyTaskItem> missions;
  // The server's missions go in first and the client's replace them by id, so one that the client
  // lacks shows no difference.
  for (auto& mission : lists.stDaily.taskInfo.vTask) missions[mission.nExlID] = mission;  // some are for nobody yet
  for (auto& [id, mission] : taskMgr->_dailyContainers) missions[id] = mission;
  fill(mine.stDaily.taskInfo.vTask, lists.stDaily.taskInfo.vTask, &DailyTaskItem::nExlID, missions);
  fill(mine.stDaily.taskRewardInfo.vRewardState, lists.stDaily.taskRewardInfo.vRewardState,
       &DailyTaskRewardItem::nExlID, taskMgr->_dailyAwardBoxs);
  mine.stDun.nCurDunID = levelMgr->_curDunID;
  auto countdowns = here._cdMgr->cdList;
  for (auto& [id, countdown] : countdowns) countdown.nCurFinTime = int(countdown.done);
  fill(all.stCD.vCDs, by.stCD.vCDs, &CDItem::_id, countdowns);
  // Keyed by item id for fill; if an id occurs twice, the last one stays.
  std::map<int, itemData> items;
  for (auto& item : itemMgr->getItemList()) items[item.nItemID] = item;
  fill(all.stItem.vItems, by.stItem.vItems, &itemData::nItemID, items);
  return all;
}

}  // namespace

/// Field by field: the first one that differs, and all with the client's value and the server's.
std::pair<std::string, std::string> differences(const server::World& world) {
  auto* player = world.find(::player().pid);
  if (!player) return {};
  auto theirs = player->snapshot();
  // Flattening gives one object from path to plain value. An empty list becomes null at its own
  // path.
  auto flat = [](const SCUserData& data) { return nlohmann::json::parse(toJson(data)).flatten(); };
  auto client = flat(held(theirs)), server = flat(theirs);
  std::pair<std::string, std::string> differ;
  // The server's fields come first, then those that only the client has; the last condition of the
  // skip below keeps shared ones from being reported twice. Paths are sorted as text, so index 10
  // comes before 2.
  for (auto* fields : {&server, &client})
    for (auto& [field, value] : fields->items()) {
      // A missing field reads as null, which equals an empty list on the other side.
      auto mine = client.value(field, nlohmann::json()), right = server.value(field, nlohmann::json());
      // Applies to any path with Time in it: 1000 against 1030 passes, 1031 does not, and a number
      // against null is still reported.
      bool passes = field.find("Time") != field.npos && mine.is_number() && right.is_number() &&
                    std::abs(mine.get<int64_t>() - right.get<int64_t>()) <= 30;     // it may have come late
      bool unread = field.ends_with("/nItmExl") || field.ends_with("/nKillEnemy");  // by the client
      if (mine == right || passes || unread || (fields == &client && server.contains(field))) continue;
      if (differ.first.empty()) differ.first = field;
      differ.second += "\n  - `" + field + "`: " + mine.dump() + ", the server " + right.dump();
    }
  return differ;
}
