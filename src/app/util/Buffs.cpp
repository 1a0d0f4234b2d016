/*
 * Finds the countdown of a base buff, and uses it to decide whether the player is asked before an
 * item is used. Either `use` runs at once or it is handed to the message box.
 */
#include "src/app/util/Buffs.h"

#include "gen/tables/city_buff_sheet.h"
#include "gen/Texts.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/util/Navigation.h"

const Countdown* utils::runningBuff(int buff) {
  auto& all = store().nCityBuff;
  auto found = all.find(buff);
  // The map gives only the number of a countdown, so a second lookup follows.
  return found == all.end() ? nullptr : cdMgr().getCDByID(found->second);
}

void utils::beforeBuff(const tables::items_ItemRow& item, const Callback<>& use) {
  auto& all = tables::city_buff_sheet;
  // An item whose item_paratype is in no row gives no base buff, and is used without a question.
  auto buff = std::ranges::find(all, item.item_paratype, &tables::city_buff_sheetRow::item_type);
  if (buff != all.end() && runningBuff(buff->id)) createView<MessageBoxView>(texts::haveBuffTips(), use);
  else use();
}
