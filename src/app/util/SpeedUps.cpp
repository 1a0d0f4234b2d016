/*
 * Collects the items that can shorten a countdown and decides whether to offer them.
 * isSpeedUpWorthIt and createAccerateView both ask speedUpItems: an empty list means no advice in
 * the one and a message box in the other.
 */
#include "src/app/util/SpeedUps.h"

#include <algorithm>

#include "gen/tables/items_Item.h"
#include "gen/Texts.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/util/Navigation.h"
#include "src/app/util/Prices.h"

std::vector<itemData> utils::speedUpItems(SpeedUp kind) {
  std::vector<itemData> items;
  for (int type : paramsConfig::accerateType(kind))
    if (type)
      for (auto& item : itemMgr->getItemListBytype(type)) items.push_back(item);
  // False sorts before true, so among equal values the common item comes last: common 300, special
  // 300 and common 60 become common 60, special 300, common 300. Every item needs its row in
  // items_Item, as the result of find is used unchecked.
  std::ranges::stable_sort(items, {}, [](auto& item) {
    auto& row = *tables::items_Item.find(item.nItemID);
    return std::pair(row.para_changenum, row.item_paratype == paramsConfig::common_speedup);
  });
  return items;
}

SpeedUp utils::speedUpFor(const BuildingSlot& slot) {
  // The state goes before the place: an academy that is being upgraded takes building items, not
  // research ones.
  int state = slot.netData.nState;
  if (state == BUILIDSTATE_UPING) return SpeedUp::build;
  if (state == BUILIDSTATE_REPAIR) return SpeedUp::repair;
  return slot.npos == buildings::AcademyPlace ? SpeedUp::research : SpeedUp::training;
}

bool utils::isSpeedUpWorthIt(const BuildingSlot& slot) {
  constexpr double soon = 60;  // seconds
  auto* work = buildMgr().work(slot);
  // Exactly 60 seconds is still too soon. The items are gathered last, only if there is work that
  // lasts long enough.
  return work && paidSeconds(*work) > soon && !speedUpItems(speedUpFor(slot)).empty();
}

void utils::createAccerateView(SpeedUp kind, int countdown) {
  if (speedUpItems(kind).empty()) createView<MessageBoxView>(texts::noCDItem());
  else createView<AccerateView>(kind, countdown);
}
