// What each change record of the server does to the player store. Managers of their own (mail, alliance, tasks,
// campaign, war) take theirs from the same push.
#include <set>

#include "gen/Texts.h"
#include "src/app/config/guideConfig.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/Events.h"
#include "src/app/HandOver.h"
#include "src/app/util/Toast.h"

void PlayerStore::playerChange(const SCPlayerInfoChange& push) {
  bool shown = false;
  for (auto& change : push.vOnlines) shown |= onlineChange(change);
  for (auto& change : push.vLevelDatas) shown |= levelChange(change);
  for (auto& change : push.vItems) shown |= itemChange(change);
  if (shown) {
    eventMgr->sendMessage(REFRESH_MAINCITY_INFO);
    eventMgr->sendMessage(UPDATE_RES);
    _buildMgr.checkBuildCanLvUp();
  }
  for (auto& change : push.vCDs)
    if (_cdMgr.infoChange(change)) eventMgr->sendMessage(PRODUCE_END, guideConfig::clickBuildMenuEnd);
  slotChanges(push.vItems);
  forceChanges(push.vForce);
  troopChanges(push.vTroop);
}

bool PlayerStore::onlineChange(const OnlineChangeItem& change) {
  auto& daily = _playerData.stDaily;
  auto& online = _playerData.stOnlineRI;
  auto& wall = _playerData.stWallStatusInfo;
  int to = change.nChangeTo;
  switch (change.nType) {
    case DAILY_TASK_FLASH_TIME_CHANGE: _dailyFlushAt = _curTime + to; return true;
    case DAILY_TASK_SCORE_CHANGE:
      daily.nScore = to;
      eventMgr->sendMessage(REFRESH_DAILY_TASK);
      return true;
    case ONLINE_REWARD_INFO_COUNT_CHANGE: online.nCounts = to; return true;
    case ONLINE_REWARD_INFO_NEXT_TIME_CHANGE: online.nNextTime = to; return true;
    case STATE_WALL_DEFENCE_VALUE_CHANGED:
      wall.nDefValue = to;
      eventMgr->sendMessage(REFRESH_WALL_LAYER);
      return true;
    case STATE_WALL_DEFENCE_MAX_VALUE_CHANGED:
      wall.nMaxDefValue = to;
      eventMgr->sendMessage(REFRESH_WALL_LAYER);
      return true;
    case STATE_WALL_REPAIR_TIME_CHANGED:
      wall.nPreRepairTimes = to;
      eventMgr->sendMessage(REFRESH_WALL_LAYER);
      return true;
    case STATE_WALL_CDID_CHANGED:
      wall.nCDID = to;
      eventMgr->sendMessage(REFRESH_WALL_LAYER);
      return true;
  }
  return itemChange({.nType = change.nType, .nChangeTo = to});
}

bool PlayerStore::levelChange(const LevelChangeItem& change) {
  auto& levels = _playerData.stLevelup.vItem;
  if (change.nLevelType < 0 || size_t(change.nLevelType) >= levels.size()) return true;
  auto& level = levels[change.nLevelType];
  switch (change.nType) {
    case LEVEL_CHANGE_LEVEL:
      level.nLevel = change.nChangeTo;
      if (change.nLevelType != LEVEUP_TYPE_LEVEL) break;  // only the commander's rise is celebrated
      handOver.curCommanderLevelUpValue = level.nLevel;
      eventMgr->sendMessage(COMMANDER_LEVELUP);
      break;
    case LEVEL_CHANGE_VALUE: level.nValue = change.nChangeTo; break;
    case LEVEL_CHANGE_MAX: level.nMax = change.nChangeTo; break;
  }
  return true;
}

/// The values of the basic section that only need to be kept.
static int32_t* basicField(PlayerBasicInfo& basic, int type) {
  static const std::map<int, int32_t PlayerBasicInfo::*> fields{
      {CHANGE_nResTax, &PlayerBasicInfo::nResTax},
      {CHANGE_nResGiveMax, &PlayerBasicInfo::nResGiveMax},
      {PlayInfoChange_TILI, &PlayerBasicInfo::nTili},
      {PlayInfoChange_FP, &PlayerBasicInfo::nFP},
      {PlayInfoChange_FMUnitLimit, &PlayerBasicInfo::nFMUnitLimit},
      {PlayInfoChange_nWaiguan, &PlayerBasicInfo::nWaiguan},
      {CHANGE_nTroopOutNum, &PlayerBasicInfo::nTroopOutNum},
      {CHANGE_nTrapCapicy, &PlayerBasicInfo::nTrapCapicy},
      {CHANGE_nRallyShipMax, &PlayerBasicInfo::nRallyShipMax},
      {Change_nMineSpeed_RMB, &PlayerBasicInfo::nMineSpeed_RMB},
      {Change_nMineSpeed_Gas, &PlayerBasicInfo::nMineSpeed_Gas},
      {Change_nMineSpeed_Elec, &PlayerBasicInfo::nMineSpeed_Elec},
      {Change_nMineSpeed_Crystal, &PlayerBasicInfo::nMineSpeed_Crystal},
      {Change_nMineSpeed_AM, &PlayerBasicInfo::nMineSpeed_AM},
      {Change_nMineSpeed_Item_Gas, &PlayerBasicInfo::nMineSpeed_Item_Gas},
      {Change_nMineSpeed_Item_Elec, &PlayerBasicInfo::nMineSpeed_Item_Elec},
      {Change_nMineSpeed_Item_Crystal, &PlayerBasicInfo::nMineSpeed_Item_Crystal},
      {Change_nMineSpeed_Item_AM, &PlayerBasicInfo::nMineSpeed_Item_AM},
      {REINFORCEMENT_CONTENTS_CHANGED, &PlayerBasicInfo::nYuanjunMax},
      {JOINE_STATUS_CHANGED, &PlayerBasicInfo::nJoinedGang},
      {GANGID_CHANGE, &PlayerBasicInfo::nGangID},
      {PLAYER_ICON_CHANGED, &PlayerBasicInfo::nIconID},
      {PlayInfoChange_RMB, &PlayerBasicInfo::nRMB},
      {PlayInfoChange_nShipStatus, &PlayerBasicInfo::nShipStatus},
      {CHANGE_nBuyDiamondSum, &PlayerBasicInfo::nBuyDiamondSum},
      {CHANGE_nMulativePurchaseBoxOpened, &PlayerBasicInfo::nMulativePurchaseBoxOpened},
      {CHANGE_nNeedGangHelp, &PlayerBasicInfo::nNeedGangHelp},
      // Factors
      {FIND_FORCES_CONSUMPTION_PARA_CHANGED, &PlayerBasicInfo::nElecConsumption},
      {FORCES_RES_WEIGHT_PARA_CHANGED, &PlayerBasicInfo::nResWeightPara},
      {REPAIR_RES_PARA_CHANGED, &PlayerBasicInfo::nRepairCosPara},
      {REPAIR_NUM_PARA_CHANGED, &PlayerBasicInfo::nRepairNumCorPara},
      {WAREHOUSE_NUM_PARA_CHANGED, &PlayerBasicInfo::nWarehouseNumCorPara},
      {WAREHOUSE_PERCENT_CHANGED, &PlayerBasicInfo::nWarehousePercentPara},
      {BUILD_TROOP_FORCES_RES_PARA_CHANGED, &PlayerBasicInfo::nBuildForcesCorPara},
      {BUILD_TROOP_FORCES_SPEED_CHANGED, &PlayerBasicInfo::nPrdSpeed},
      {Change_nTrapPduSpeed, &PlayerBasicInfo::nTrapPduSpeed},
      {BUILD_SPEED_CHANGED, &PlayerBasicInfo::nBldSpeed},
      {CHANGE_nResearchSpeedCorPara, &PlayerBasicInfo::nResearchSpeedCorPara},
      {CHANGE_nRepairSpeedCorPara, &PlayerBasicInfo::nRepairSpeedCorPara},
  };
  auto found = fields.find(type);
  return found == fields.end() ? nullptr : &(basic.*found->second);
}

bool PlayerStore::basicChange(int type, int to) {
  auto* field = basicField(_playerData.stBasic, type);
  if (!field) return false;
  *field = to;
  switch (type) {
    case PlayInfoChange_RMB: eventMgr->sendMessage(REFRESH_DIAMOND); break;
    case PLAYER_ICON_CHANGED: eventMgr->sendMessage(REFRESH_PLAYER_ICON); break;
    case CHANGE_nBuyDiamondSum: eventMgr->sendMessage(CHANGE_BUY_DIAMOND); break;
    case CHANGE_nMulativePurchaseBoxOpened: eventMgr->sendMessage(CHANGE_BUY_PACKAGE); break;
    case CHANGE_nNeedGangHelp: eventMgr->sendMessage(CHANGE_NEED_HELP); break;
    case Change_nMineSpeed_Item_Gas:
    case Change_nMineSpeed_Item_Elec:
    case Change_nMineSpeed_Item_Crystal:
    case Change_nMineSpeed_Item_AM: eventMgr->sendMessage(CHANGE_MINRATE_E); break;
    case PlayInfoChange_nShipStatus:  // tens: a shield
      if (to >= 10) utils::toast(texts::openShieldSuccessTips());
      break;
  }
  return true;
}

/// The stock, or the production an hour, that a change is about.
static int32_t* resourceField(SResource& all, int type) {
  struct Target {
    int resource;
    int32_t ResItem::*field;
  };
  static const std::map<int, Target> targets{
      {Online_ResItem_CRYSTAL, {GAME_RESOURCE_TYPE_CRYSTAL, &ResItem::nValue}},
      {Online_ResItem_ELEC, {GAME_RESOURCE_TYPE_ELEC, &ResItem::nValue}},
      {Online_ResItem_GAS, {GAME_RESOURCE_TYPE_GAS, &ResItem::nValue}},
      {Online_ResItem_ANTIMASTER, {GAME_RESOURCE_TYPE_ANTIMASTER, &ResItem::nValue}},
      {Online_BasePdu_CRYSTAL, {GAME_RESOURCE_TYPE_CRYSTAL, &ResItem::nBasePdu}},
      {Online_BasePdu_ELEC, {GAME_RESOURCE_TYPE_ELEC, &ResItem::nBasePdu}},
      {Online_BasePdu_GAS, {GAME_RESOURCE_TYPE_GAS, &ResItem::nBasePdu}},
      {Online_BasePdu_ANTIMASTER, {GAME_RESOURCE_TYPE_ANTIMASTER, &ResItem::nBasePdu}},
  };
  auto found = targets.find(type);
  if (found == targets.end() || size_t(found->second.resource) >= all.vRes.size()) return nullptr;
  return &(all.vRes[found->second.resource].*found->second.field);
}

bool PlayerStore::itemChange(const ItemChangeItem& change) {
  int type = change.nType, id = change.nID, to = change.nChangeTo;
  if (isEmailChange(type) || type == DAILY_TASK_TASK_NUMS_CHANGE || type == DAILY_TASK_REWARD_STATE_CHANGE)
    return false;
  if (isItemChange(type)) return itemMgr->actionChange(change), false;
  if (isWishChange(type)) {
    auto& well = _playerData.stWishingWellIInfo;
    auto* reward =
        id >= 0 && size_t(id) < well.vWishingWellItemBaseInfo.size() ? &well.vWishingWellItemBaseInfo[id] : nullptr;
    if (type == WISH_FREE_NUMS_CHANGED) well.wishingWellUseInfo.nFreeWishNums = to;
    if (type == WISH_SHOPING_NUMS_CHANGED) well.wishingWellUseInfo.nShopingWishNums = to;
    if (type == WISH_REWARD_BASE_VALUE_CHANGED && reward) reward->nBaseRewardValue = to;
    if (type == WISH_SHOPING_PRECIE_CHANGED && reward) reward->nShoppingNedRmb = to;
    eventMgr->sendMessage(REFRESH_WISHING);
    return false;
  }
  if (isShopChange(type)) return shopChange(change), false;
  if (shopChange(change) || basicChange(type, to)) return true;
  if (auto* stock = resourceField(_playerData.stResouce, type)) {
    *stock = to;
    eventMgr->sendMessage(REFRESH_DIAMOND);
    return true;
  }

  auto& rescue = _playerData.stRescue;
  switch (type) {
    case CUR_TECH_UNIT_ID:
      _playerData.stTech.nCurUnit = to;
      eventMgr->sendMessage(STUDY_TECH_UNIT, {to});
      break;
    case RESCUE_MISSION_STATE_CHANGED:
      for (auto& mission : rescue.vRescure)
        if (mission.nPos == id) mission.nState = to;
      if (to == 3)
        std::erase_if(rescue.vRescure, [id](auto& mission) { return mission.nPos == id; });  // done and collected
      eventMgr->sendMessage(REFRESH_RESCUE);
      break;
    case RESCUE_MISSION_FREE_NUMS_CHANGED:
      rescue.nFreeNums = to;
      eventMgr->sendMessage(REFRESH_RESCUE);
      break;
    case RESCUE_MISSION_ENABLE_DO_NUMS_CHANGED:
      rescue.nEnableDoNums = to;
      eventMgr->sendMessage(REFRESH_RESCUE);
      break;
    case CHANGE_ResBldnBoostCDID:
      if (auto found = _buildMgr.resBuildInfo.find(id); found != _buildMgr.resBuildInfo.end()) {
        found->second.nBoostCDID = to;
        eventMgr->sendMessage(RES_BUILDING_CHANGE, {id});
      }
      break;
    case CHANGE_ResBldnPrdBonus:
      if (auto found = _buildMgr.resBuildInfo.find(id); found != _buildMgr.resBuildInfo.end())
        found->second.nResBnsSpeed = to;
      break;
  }
  return true;
}

/// True when the record was about the real-money store.
bool PlayerStore::shopChange(const ItemChangeItem& change) {
  int id = change.nID, to = change.nChangeTo;
  auto rename = [&](auto& list) {
    if (auto item = list.extract(id)) {
      item.key() = item.mapped().nExlID = to;
      list.insert(std::move(item));
    }
  };
  auto package = pkgRmbList.find(id);
  switch (change.nType) {
    case RMBSHOP_PKG_EXLID:
      rename(pkgRmbList);
      _packageEnds[to] = _packageEnds[id];
      break;
    case RMBSHOP_PKG_CDTIME: _packageEnds[id] = _curTime + to; break;
    case RMBSHOP_PKG_LEFTCANBUY:
      if (package != pkgRmbList.end()) package->second.nCanBuyCnt = to;
      break;
    case RMBSHOP_SELL_EXLID: rename(itemRmbList); return eventMgr->sendMessage(REFESH_ITEMS), true;
    case RMBSHOP_SELL_nBuyed:
      if (auto item = itemRmbList.find(id); item != itemRmbList.end()) item->second.nBuyed = to;
      return eventMgr->sendMessage(REFESH_ITEMS), true;
    case RMBSHOP_PKG_DEL: pkgRmbList.erase(id); return eventMgr->sendMessage(RMBSHOP_PKG_DEL_EVENT, {id}), true;
    case RMBSHOP_TUIJIANID:
      _playerData.stShop.nTuijian = to;
      return eventMgr->sendMessage(RMBSHOP_TUIJIANID_EVENT), true;
    default: return false;
  }
  eventMgr->sendMessage(REFESH_PACKAGE);
  return true;
}

/// Buildings, build queues, technologies and buffs: after the countdowns that they name.
void PlayerStore::slotChanges(const std::vector<ItemChangeItem>& changes) {
  SlotsChange levels;
  std::vector<std::pair<Event<SlotChange>, int>> moved;
  std::optional<int> technology;
  bool canBuildMore = false;
  for (auto& change : changes) {
    int id = change.nID, to = change.nChangeTo;
    if (isBuildingChange(change.nType)) {
      canBuildMore |= change.nType == BUILDING_CGN_LEVEL || change.nType == BUILDING_CGN_STATE;
      auto slot = _buildMgr.infoChange(change);
      if (!slot) continue;
      if (change.nType == BUILDING_CGN_LEVEL) levels.id.push_back(*slot);
      else
        moved.emplace_back(change.nType == BUILDING_RES_PdCDID     ? RES_BUILDING_CHANGE
                           : change.nType == BUILDING_PRODU_PdCDID ? PRO_BUILDING_CHANGE
                                                                   : REPAIR_CD_CHANGE,
                           *slot);
      continue;
    }
    auto& queue = id == 1 ? _playerData.stBasic.stBuildPos1 : _playerData.stBasic.stBuildPos2;
    switch (change.nType) {
      case BUILDPOS_BASECD_ID:
        queue.nBaseCD = to;
        if (id != 1) eventMgr->sendMessage(BUILDPOS_BASECD_ID_CHANGE, {to});
        break;
      case BUILDPOS_FUNCD_ID: queue.nFunCD = to; break;
      case TECH_LEVEL_CHANGE:
        nTechData[id] = to;
        technology = id;
        break;
      case CITYBUF_ADD: nCityBuff[id] = to; break;
      case CITYBUF_DEL: nCityBuff.erase(id); break;
    }
  }
  if (technology) {
    initTechData();
    eventMgr->sendMessage(CHANGE_TECH_STATE, {*technology});
  }
  if (!levels.id.empty()) {
    _buildMgr.refreshbuildState();
    eventMgr->sendMessage(BUILDING_LEVEL_CHANGE, levels);
  }
  for (auto& [event, slot] : moved) eventMgr->sendMessage(event, {slot});
  if (canBuildMore) _buildMgr.checkBuildCanLvUp();
}

void PlayerStore::forceChanges(const std::vector<ForceChangeItem>& changes) {
  bool injured = false;
  for (auto& change : changes) {
    int type = change.nExlID;
    if (change.nType == TRAP_CNT_CHANGE) {
      nTrapData[type].nID = type;
      nTrapData[type].nCnt = change.nChangeTo;
      continue;
    }
    auto& force = nForceData[type];
    force.nExlID = type;
    if (change.nType == FORCE_CHANGE_ALIVE) force.nAlive = change.nChangeTo;
    if (change.nType == FORCE_CHANGE_INJURYED) force.nInjured = change.nChangeTo, injured = true;
  }
  if (injured) eventMgr->sendMessage(INJURY_CHANGE);
}

void PlayerStore::troopChanges(const std::vector<TroopChangeItem>& changes) {
  std::set<int> changed;
  for (auto& change : changes) {
    auto found = nTroopdata.find(change.nID);
    if (found == nTroopdata.end()) continue;
    auto& troop = found->second;
    int to = change.nChangeTo;
    switch (change.nType) {
      case TROOP_CHANGE_STATE:
        troop.nState = to;
        changed.insert(change.nID);
        if (to == TROOP_STATE_MINE || to == TROOP_STATE_RallyWaiting || to == TROOP_STATE_GangGivenOver)
          utils::toast(texts::armyDaoDa(), uiConfig::armyDaoDaIcon, NoticeKind::armyDaoda, 4);
        break;
      case TROOP_CHANGE_COUNT:
        if (change.nIndex < 1 || size_t(change.nIndex) > troop.stFM.vTroop.size()) break;
        troop.stFM.vTroop[change.nIndex - 1].nCount = to;
        computeTroop(troop);
        break;
      case TROOP_CHANGE_DEL:
        nTroopdata.erase(found);
        changed.erase(change.nID);
        eventMgr->sendMessage(DEL_TROOP, {change.nID});
        utils::toast(texts::armyGoHome(), uiConfig::armyGoHomeIcon, NoticeKind::armyDaoda, 4);
        break;
      case TROOP_CHANGE_AllTime:
        troop.nAllTime = to;
        changed.insert(change.nID);
        break;
      case TROOP_CHANGE_LineID: troop.nLineID = to; break;
      case TROOP_CHANGE_CurTime:
        troop.done = troop.nCurTime = to;
        changed.insert(change.nID);
        break;
    }
  }
  for (int id : changed) eventMgr->sendMessage(UPDATE_TROOP_STATE, {id});
}
