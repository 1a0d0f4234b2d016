/*
 * Keeps the bag as a map from item id to record, answers questions about it, and reads the item
 * table for the shop. A login fills the map through initData; later changes come one at a time
 * through actionChange, which also tells the listeners. The purchases here only send a request and
 * leave the map as it is, so a bought item shows up once the server reports the change.
 */
#include "src/app/data/ItemMgr.h"

#include <algorithm>

#include "common/Items.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/items.h"
#include "src/app/Events.h"
#include "src/app/net/NetworkManager.h"

const std::string& ItemMgr::colorFrame(int quality) {
  static const std::array<std::string, 6> frames{"items_bjk06a.png", "items_bjk06b.png", "items_bjk06c.png",
                                                 "items_bjk06d.png", "items_bjk06f.png", "items_bjk06e.png"};
  // Below 1 counts as 1 and above 6 as 6, so the index stays inside the array. Quality 5 picks
  // index 4, the picture ending in f: the last two names are not in alphabetical order.
  return frames[std::clamp(quality, 1, 6) - 1];
}

bool ItemMgr::hasMoveCityTool() const { return getItemCountByID(items::BaseRelocation) > 0; }

void ItemMgr::initData(const std::vector<itemData>& items) {
  for (auto& item : items) _containers[item.nItemID] = item;
}

void ItemMgr::actionChange(const ItemChangeItem& change) {
  int id = change.nID;
  // A count creates the record if there is none, and fills in the id that a fresh record lacks.
  // Any type other than these two is taken as an update time and touches only an item already in
  // the map.
  if (change.nType == ITEM_CHANGE_DEL) _containers.erase(id);
  else if (change.nType == ITEM_CHANGE_COUNT) _containers[id].nItemID = id, _containers[id].nCnt = change.nChangeTo;
  else if (auto item = _containers.find(id); item != _containers.end()) item->second.nUpdateTime = change.nChangeTo;
  eventMgr->sendMessage(CHECK_BAG_INFO, {id, change.nType});
}

std::vector<itemData> ItemMgr::getItemList() const {
  // A record whose count fell to 0 stays in the map but is not listed.
  std::vector<itemData> all;
  for (auto& [id, item] : _containers)
    if (item.nCnt > 0) all.push_back(item);
  return all;
}

std::vector<itemData> ItemMgr::getItemListBytype(int item_paratype) const {
  auto all = getItemList();
  std::erase_if(all, [&](auto& item) {
    // An item that the table does not know is dropped, whatever kind was asked for.
    auto* row = tables::items_Item.find(item.nItemID);
    return !row || row->item_paratype != item_paratype;
  });
  return all;
}

int ItemMgr::getItemCountByID(int id) const {
  auto found = _containers.find(id);
  return found == _containers.end() ? 0 : found->second.nCnt;
}

const ItemMgr::Row* ItemMgr::getItemBytype(int item_paratype) {
  const Row* first = nullptr;
  for (auto& row : tables::items_Item)
    if (row.item_paratype == item_paratype && (!first || row.id < first->id)) first = &row;
  return first;
}

std::map<int, std::vector<const ItemMgr::Row*>> ItemMgr::getShopItemList() {
  std::map<int, std::vector<const Row*>> tabs;
  for (auto& row : tables::items_Item)
    if (row.item_lable != -1) tabs[row.item_lable].push_back(&row);
  for (auto& [tab, rows] : tabs) std::ranges::sort(rows, {}, &Row::id);
  return tabs;
}

std::array<std::vector<const ItemMgr::Row*>, 4> ItemMgr::getUseResList() {
  std::array<std::vector<const Row*>, 4> groups;
  for (auto& row : tables::items_Item)
    if (int resource = items::resourceIn(row.item_paratype); row.item_lable != -1 && resource >= 0)
      groups[size_t(resource)].push_back(&row);
  return groups;
}

void ItemMgr::buyItem(int id, int count) {
  networkManager->send2Socket(CSShoppingReq{.nExcelId = id, .nCount = count, .nSpType = 0});
}

void ItemMgr::buyAndUseBuffItem(int slot) { networkManager->send2Socket(CSResBoostReq{.nBldPos = slot}); }

void ItemMgr::wishingBuy(int type) { networkManager->send2Socket(CSWishingWellReq{.nType = type}); }
