/*
 * Holds the merchant's goods and the real-money offers, and tells listeners what to redraw when
 * they change. The server sends seconds left; they are stored as end times on the server's clock,
 * from which merchantFlushLeft and packageLeft work out the rest at each call. init replaces
 * everything, while merchantChange and change bring single updates into what is there.
 */
#include "src/app/data/Offers.h"

#include "common/Merchant.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"

void Offers::init(SMShop merchant, const RmbShop& money) {
  pkgRmbList.clear(), itemRmbList.clear(), _packageEnds.clear();
  // The old goods are set aside to be compared with the new ones at the end.
  auto before = std::exchange(nSmShopData, {});
  auto specialBefore = stSmShop.vSupverItem;
  double now = serverNow();
  for (auto& offer : merchant.vItem) nSmShopData[offer.nID] = offer;
  // The goods now live in nSmShopData by place; clearing the list keeps stSmShop from holding a
  // second copy that would go stale.
  merchant.vItem.clear();
  _merchantFlushAt = now + merchant.nFlushTime;
  stSmShop = std::move(merchant);
  for (auto& sale : money.vSell) itemRmbList[sale.nExlID] = sale;
  for (auto& package : money.vPkg) {
    pkgRmbList[package.nExlID] = package;
    _packageEnds[package.nExlID] = now + package.nLeftTime;
  }
  nTuijian = money.nTuijian;

  ShopSlots changed;  // while the line was broken
  for (auto& [slot, offer] : nSmShopData)
    if (before[slot] != offer) changed.idArray.push_back(slot);
  if (stSmShop.vSupverItem != specialBefore) changed.idArray.push_back(specialOffer);
  if (!changed.idArray.empty()) eventMgr->sendMessage(CHANGE_SM_COMMON_ITEM, changed);
}

void Offers::merchantChange(const SMShop& shop) {
  // An empty list means that the special offer stays as it was, not that it is gone.
  if (!shop.vSupverItem.empty()) stSmShop.vSupverItem = {shop.vSupverItem[0]};
  _merchantFlushAt = serverNow() + shop.nFlushTime;
  if (std::exchange(stSmShop.nFlushCost, shop.nFlushCost) != shop.nFlushCost)
    eventMgr->sendMessage(CHANGE_SM_FLUSH_COST);
  ShopSlots changed;
  for (auto& offer : shop.vItem) {
    nSmShopData[offer.nID] = offer;
    changed.idArray.push_back(offer.nID);
  }
  if (!shop.vSupverItem.empty()) changed.idArray.push_back(specialOffer);
  // A single changed place is announced as a purchase, any other number as a change of goods.
  if (changed.idArray.size() == 1) eventMgr->sendMessage(BUY_SM_ITEM, {changed.idArray[0]});
  else eventMgr->sendMessage(CHANGE_SM_COMMON_ITEM, changed);
}

bool Offers::change(const ItemChangeItem& change) {
  int id = change.nID, to = change.nChangeTo;
  auto rename = [&](auto& list) {
    // Moves the entry to its new key and keeps the id inside it in step. An unknown id does
    // nothing; if the new id is already listed, the entry there stays.
    if (auto item = list.extract(id)) {
      item.key() = item.mapped().nExlID = to;
      list.insert(std::move(item));
    }
  };
  switch (change.nType) {
    case RMBSHOP_PKG_EXLID:
      rename(pkgRmbList);
      // The end time is kept under the same id and has to move along, or packageLeft would give 0
      // for the renamed bundle.
      if (auto end = _packageEnds.extract(id)) _packageEnds[to] = end.mapped();
      break;
    case RMBSHOP_PKG_CDTIME: _packageEnds[id] = serverNow() + to; break;
    case RMBSHOP_PKG_LEFTCANBUY:
      if (auto package = pkgRmbList.find(id); package != pkgRmbList.end()) package->second.nCanBuyCnt = to;
      break;
    case RMBSHOP_SELL_EXLID: rename(itemRmbList); return eventMgr->sendMessage(REFESH_ITEMS), true;
    case RMBSHOP_SELL_nBuyed:
      if (auto item = itemRmbList.find(id); item != itemRmbList.end()) item->second.nBuyed = to;
      return eventMgr->sendMessage(REFESH_ITEMS), true;
    case RMBSHOP_PKG_DEL: pkgRmbList.erase(id); return eventMgr->sendMessage(RMBSHOP_PKG_DEL_EVENT, {id}), true;
    case RMBSHOP_TUIJIANID: nTuijian = to; return eventMgr->sendMessage(RMBSHOP_TUIJIANID_EVENT), true;
    default: return false;
  }
  // Reached only by the package cases that break; the others have sent their own message and
  // returned.
  eventMgr->sendMessage(REFESH_PACKAGE);
  return true;
}

double Offers::merchantFlushLeft() const { return std::max(0., _merchantFlushAt - serverNow()); }

double Offers::packageLeft(int id) const {
  auto found = _packageEnds.find(id);
  return found == _packageEnds.end() ? 0 : std::max(0., found->second - serverNow());
}
