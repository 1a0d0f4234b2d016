// What each change record of the server does to the player store. Managers of their own (mail, alliance, tasks,
// campaign, war) take theirs from the same push.
#include "common/Changes.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/player.h"
#include "src/app/config/guideConfig.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/Offers.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/data/Research.h"
#include "src/app/HandOver.h"

void PlayerStore::playerChange(const SCPlayerInfoChange& push) {
  bool shown = false;
  // The call stands to the right of |=, so it runs for each record; with || the first true would
  // skip the rest. These records carry no id, so nID keeps its default.
  for (auto& change : push.vOnlines) shown |= itemChange({.nType = change.nType, .nChangeTo = change.nChangeTo});
  for (auto& change : push.vLevelDatas) shown |= levelChange(change);
  for (auto& change : push.vItems) shown |= itemChange(change);
  for (auto& change : push.vCDs)
    if (_cdMgr->infoChange(change)) eventMgr->sendMessage(PRODUCE_END, guideConfig::clickBuildMenuEnd);
  // Second pass over the same list: itemChange has had its turn, and the countdowns from vCDs are
  // in place by now.
  slotChanges(push.vItems);
  fleets->change(push.vForce);
  fleets->change(push.vTroop);
  _buildMgr->checkBuildCanLvUp();  // also for what the bag has got
  // False when the records went only to those with messages of their own, such as the bag or the
  // mails; then the main city is not redrawn.
  if (!shown) return;
  eventMgr->sendMessage(REFRESH_MAINCITY_INFO);  // last: whoever looks now sees all of the push
  eventMgr->sendMessage(UPDATE_RES);
}

bool PlayerStore::levelChange(const LevelChangeItem& change) {
  auto& levels = _data.stLevelup.vItem;
  // A level type outside the list changes nothing but still counts as shown.
  if (change.nLevelType < 0 || size_t(change.nLevelType) >= levels.size()) return true;
  changes::apply(changes::levelValues, levels[size_t(change.nLevelType)], change.nType, change.nChangeTo);
  if (change.nType == LEVEL_CHANGE_LEVEL && change.nLevelType == LEVEUP_TYPE_LEVEL) {  // only his rise is celebrated
    // Added before the message, so that a listener finds it. It is a list because one push may
    // hold several rises.
    handOver.curCommanderLevelUpValue.push_back(change.nChangeTo);
    eventMgr->sendMessage(COMMANDER_LEVELUP);
  }
  return true;
}

bool PlayerStore::basicChange(int type, int to) {
  constexpr int shield = 10;  // of nShipStatus; 1 more while the base burns
  // Taken before apply overwrites it, or the crossing could not be seen: 1 to 11 announces the
  // shield, 10 to 11 does not, since it was already up.
  int status = _data.stBasic.nShipStatus;
  // False means that the type is no basic value, and itemChange goes on to try the next owner.
  if (!changes::apply(changes::basicValues, _data.stBasic, type, to)) return false;
  switch (type) {
    case PlayInfoChange_RMB: eventMgr->sendMessage(REFRESH_DIAMOND); break;
    case PlayInfoChange_nShipStatus:
      if (status < shield && to >= shield) eventMgr->sendMessage(SHIELD_UP);
      break;
    case PLAYER_ICON_CHANGED: eventMgr->sendMessage(REFRESH_PLAYER_ICON); break;
    case CHANGE_nBuyDiamondSum: eventMgr->sendMessage(CHANGE_BUY_DIAMOND); break;
    case CHANGE_nMulativePurchaseBoxOpened: eventMgr->sendMessage(CHANGE_BUY_PACKAGE); break;
    case CHANGE_nNeedGangHelp: eventMgr->sendMessage(CHANGE_NEED_HELP); break;
    case Change_nMineSpeed_Item_Gas:
    case Change_nMineSpeed_Item_Elec:
    case Change_nMineSpeed_Item_Crystal:
    case Change_nMineSpeed_Item_AM: eventMgr->sendMessage(CHANGE_MINRATE_E); break;
  }
  return true;
}

// Offers the record to one owner after another; the first that knows its type ends the search. The
// result says whether the main city has to be refreshed, not whether the record was understood.
bool PlayerStore::itemChange(const ItemChangeItem& change) {
  int type = change.nType, to = change.nChangeTo;
  if (isEmailChange(type) || type == DAILY_TASK_TASK_NUMS_CHANGE || type == DAILY_TASK_REWARD_STATE_CHANGE)
    return false;
  // actionChange sends its own message, so the bag asks for no refresh.
  if (isItemChange(type)) return itemMgr->actionChange(change), false;
  if (isWishChange(type)) return wishChange(change);
  // offers has already stored the record and told its listeners; isShopChange only decides whether
  // the main city is refreshed too.
  if (offers->change(change)) return !isShopChange(type);
  if (basicChange(type, to) || rescueChange(change)) return true;
  if (changes::apply(changes::giftValues, _data.stOnlineRI, type, to)) return true;
  if (changes::apply(changes::wallValues, _data.stWallStatusInfo, type, to)) {
    eventMgr->sendMessage(REFRESH_WALL_LAYER);
    return true;
  }
  auto& stocks = _data.stResouce.vRes;
  // Stops at the shorter of the two lists, so a stock that the server did not send is never
  // touched.
  for (size_t kind = 0; kind < std::min(std::size(changes::resourceValues), stocks.size()); kind++)
    if (changes::apply(changes::resourceValues[kind], stocks[kind], type, to)) {
      eventMgr->sendMessage(REFRESH_DIAMOND);
      return true;
    }
  switch (type) {
    // The record gives seconds from now; what is stored is the moment itself.
    case DAILY_TASK_FLASH_TIME_CHANGE: _dailyFlushAt = _curTime + to; break;
    case DAILY_TASK_SCORE_CHANGE:
      _data.stDaily.nScore = to;
      eventMgr->sendMessage(REFRESH_DAILY_TASK);
      break;
    case CUR_TECH_UNIT_ID: research->nCurUnit = to; break;
  }
  // Types that no step above knows count as shown as well.
  return true;
}

bool PlayerStore::wishChange(const ItemChangeItem& change) {
  auto& well = _data.stWishingWellIInfo;
  auto& rewards = well.vWishingWellItemBaseInfo;
  // The well's own values are tried first. Only if the type is none of them is nID taken as an
  // index into the rewards, and one outside the list is ignored.
  if (!changes::apply(changes::wishValues, well.wishingWellUseInfo, change.nType, change.nChangeTo) &&
      change.nID >= 0 && size_t(change.nID) < rewards.size())
    changes::apply(changes::wishRewardValues, rewards[size_t(change.nID)], change.nType, change.nChangeTo);
  return false;
}

bool PlayerStore::rescueChange(const ItemChangeItem& change) {
  auto& rescue = _data.stRescue;
  if (change.nType == RESCUE_MISSION_STATE_CHANGED) {
    auto& missions = rescue.vRescure;
    // Looked up by nPos and not by index, because collected missions are erased and the others
    // move up.
    auto mission = std::ranges::find(missions, change.nID, &RescuemissionItem::nPos);
    if (mission != missions.end()) mission->nState = change.nChangeTo;
    if (mission != missions.end() && change.nChangeTo == changes::rescueCollected) missions.erase(mission);
  } else if (!changes::apply(changes::rescueValues, rescue, change.nType, change.nChangeTo)) return false;
  eventMgr->sendMessage(REFRESH_RESCUE);
  return true;
}

/// Buildings, build queues, technologies and buffs: after the countdowns that they name.
void PlayerStore::slotChanges(const std::vector<ItemChangeItem>& list) {
  // The loop stores everything and only collects what changed. Messages go out after it, so a
  // listener never sees half of the list applied.
  SlotsChange levels;
  std::vector<int> mines;
  std::optional<int> technology;
  for (auto& change : list) {
    int id = change.nID, to = change.nChangeTo;
    if (_buildMgr->infoChange(change)) {
      if (change.nType == BUILDING_CGN_LEVEL) levels.id.push_back(id);
      if (change.nType == BUILDING_RES_PdCDID || change.nType == CHANGE_ResBldnBoostCDID) mines.push_back(id);
    }
    auto& basic = _data.stBasic;
    // Queue 1 is the first; any other id stands for the second. This runs for each record, and
    // queueValues decides whether the type concerns a queue at all.
    changes::apply(changes::queueValues, id == 1 ? basic.stBuildPos1 : basic.stBuildPos2, change.nType, to);
    if (change.nType == CITYBUF_ADD) nCityBuff[id] = to;
    if (change.nType == CITYBUF_DEL) nCityBuff.erase(id);
    if (change.nType == TECH_LEVEL_CHANGE) {
      research->nTechData[id] = to;
      // Each level is stored, but with several in one push only the last is named in the message.
      technology = id;
    }
  }
  // A new level of the academy also calls for this, even if no technology changed. It comes before
  // the message so that listeners find the data renewed.
  if (technology || std::ranges::count(levels.id, int(buildings::AcademyPlace))) research->initTechData();
  if (technology) eventMgr->sendMessage(CHANGE_TECH_STATE, {*technology});
  if (!levels.id.empty()) {
    // Has to come before the message, whose listeners may read the building states.
    _buildMgr->refreshbuildState();
    eventMgr->sendMessage(BUILDING_LEVEL_CHANGE, levels);
  }
  for (int mine : mines) eventMgr->sendMessage(RES_BUILDING_CHANGE, {mine});
}
