// Pushes and replies that concern the player wherever he is: the store takes them in and opens what they ask for.
#include "gen/Texts.h"
#include "src/app/data/EquipMgr.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/Events.h"
#include "src/app/GlobalVar.h"
#include "src/app/HandOver.h"
#include "src/app/MyApp.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Toast.h"

// `on` fixes the owner and the tag, so each entry below is just an event and what to do with it.
void PlayerStore::listen() {
  auto on = [this](auto event, auto handle) { eventMgr->addEventListener(event, this, handle, "playerinfoMgr"); };
  on(onSCPlayerInfoChange, [this](const SCPlayerInfoChange& push) { playerChange(push); });
  on(onSCErrorMsg, [this](const SCErrorMsg&) { _buildMgr.upgradeRefused(); });
  on(onNotifyCloseClient, [] { gApp->GotoScene<LoginScene>(); });
  on(onSCWeakLoginData, [this](const SCWeakLoginData& r) {
    // With another version nothing of the reply is taken in: the store stays as it was and the
    // player goes back to the login scene.
    if (r.ver != GlobalVar->Version) return gApp->GotoScene<LoginScene>();
    // `fill` replaces all of the basic data, the guide step too, so the step is set aside and put
    // back. At step 7 here and 5 on the server, it stays 7.
    int guide = _playerData.stBasic.nGuideID2;  // the tour never goes back
    fill(r.stData, r.stCD, r.stItem, r.stEquip);
    _playerData.stBasic.nGuideID2 = guide;
  });
  on(onSCCDData, [this](const SCCDData& r) {
    // Type 0 brings the full list, so the old countdowns go first; with any other type the new
    // ones join those already there.
    if (r.nDataType == 0) _cdMgr.clear();
    _cdMgr.add(r.stCD);
  });
  on(onSCPkgData, [](const SCPkgData& r) {
    itemMgr->initData(r.stItem.vItems);
    equipMgr->initData(r.stEquip.vItems);
  });
  on(onSCPushAddTroop, [this](const SCPushAddTroop& r) {
    eventMgr->sendMessage(ADD_TROOP, r.stTroop);
    addTroop(r.stTroop);
    // Outside the star map, the map is loaded around the player's own base, not around the new
    // troop.
    if (!handOver.isInResMap)
      utils::pushLayer<LoadingLayer>(MapEntry{.mainPos = TilePos::of(_playerData.stBasic.nBasePos)});
  });
  on(onSCOtherCommanderInfoResp, [this](const SCOtherCommanderInfoResp& r) {
    // One reply serves both views: the pid decides whether it is somebody else's card or the
    // player's own.
    if (r.pid != _playerData.stBasic.pid) return utils::pushLayer<CommanderOtherLayer>(r);
    utils::createView1<CommanderInfoLayer>(r);
  });
  on(onSCUseItemResp, [](const SCUseItemResp& r) {
    // The check for an empty list also guards the access to `vItems[0]` below. Two or more entries
    // open a layer, exactly one gives a toast.
    if (r.nType != REWARD_TYPE_ITEM || r.vItems.empty()) return;
    if (r.vItems.size() > 1) return utils::createView<UseSuccessLayer>(r.vItems);
    utils::gainToast(r.vItems[0]);
  });
  on(onSCMoveCityResp, [this](const SCMoveCityResp& r) { _playerData.stBasic.nBasePos = r.nPos; });
  on(onSCServerListResp, [this](const SCServerListResp& r) {
    serverList = r.stList;
    GlobalVar->ConnectServerID = r.stList.nMyID;
  });
  on(onSCFlushSMShop, [this](const SCFlushSMShop& r) { merchantChange(r.stShop); });
  on(onSCChangeNameResp, [this](const SCChangeNameResp& r) {
    if (r.nOK != 1) return;
    _playerData.stBasic.strName = r.strName;
    eventMgr->sendMessage(REFRESH_NICKNAME);
  });
  on(onSCRescueFlashResp, [this](const SCRescueFlashResp& r) {
    if (r.nOk != 1) return;
    _playerData.stRescue = r.rescue;
    eventMgr->sendMessage(REFRESH_RESCUE_ALL);
  });
  on(onSCSevenDayRewardResp, [this](const SCSevenDayRewardResp& r) {
    if (r.nOk != 1) return;
    _playerData.stSevenDR = r.sevenDayRewardInfo;
    eventMgr->sendMessage(REFRESH_DAILY_REWARD);
  });
  on(onSCOnlineRewardGetResp, [this](const SCOnlineRewardGetResp& r) {
    if (r.nOk == 1) _playerData.stOnlineRI = r.onlineRewardInfo;
  });
  on(onCSGangCDNotify, [this](const CSGangCDNotify& r) { helped(r.info); });
  on(onSCGangBossPosResp, [this](const SCGangBossPosResp& r) { moveNearLeader(r); });
}

void PlayerStore::merchantChange(const SMShop& shop) {
  auto& mine = _playerData.stSmShop;
  // An empty list here means that nothing is new, not that the offer is gone: the old one stays
  // and no event is sent.
  if (!shop.vSupverItem.empty()) {
    if (mine.vSupverItem.empty()) mine.vSupverItem.emplace_back();
    mine.vSupverItem[0] = shop.vSupverItem[0];
    eventMgr->sendMessage(CHANGE_SM_SUPER_ITEM);
  }
  // The server tells the seconds left, which become a moment on its clock: 600 left at 1000 gives
  // 1600.
  _merchantFlushAt = _curTime + shop.nFlushTime;
  // The exchange stores the new cost and returns the old one, so the event goes out only when they
  // differ.
  if (std::exchange(mine.nFlushCost, shop.nFlushCost) != shop.nFlushCost) eventMgr->sendMessage(CHANGE_SM_FLUSH_COST);
  ShopSlots changed;
  for (auto& offer : shop.vItem) {
    // Offers are merged by their ID; those that the push does not name stay as they are.
    nSmShopData[offer.nID] = offer;
    changed.idArray.push_back(offer.nID);
  }
  // A single changed slot is announced as a purchase, none or several as a change of the shelf.
  if (changed.idArray.size() == 1) eventMgr->sendMessage(BUY_SM_ITEM, {changed.idArray[0]});
  else eventMgr->sendMessage(CHANGE_SM_COMMON_ITEM, changed);
}

/// An alliance member has shortened one of the player's countdowns.
void PlayerStore::helped(const GangCDNotify& help) {
  // It stays empty for a kind not handled below and when a table lacks the row; the end then warns
  // instead of showing an empty notice.
  std::string text;
  if (help.nCDType == CDFUN_TYPE_REPAIR) text = texts::unionCDHelpedRepairText(help.strName);
  if (help.nCDType == CDFUN_TYPE_BLDLVUP)
    if (auto* level = tables::building_data_building_data.find(help.nPos))
      if (auto* type = tables::building_data_building_index.find(level->building_type))
        text = texts::unionCDHelpedBuildingText(help.strName, type->building_name, level->building_lv);
  // `nPos` is here the key of a level row, and without its last two digits that of the technology:
  // 10203 belongs to technology 102.
  if (help.nCDType == CDFUN_TYPE_TECH)
    if (auto* level = tables::technology_data.find(help.nPos); level)
      if (auto* unit = tables::technology_index.find(help.nPos / 100))
        text = texts::unionCDHelpedTechText(help.strName, unit->Name, level->Level);
  if (help.nCDType == CDFUN_TYPE_TRAIN)
    if (auto* ship = tables::ship_ship.find(help.nPos))
      text = texts::unionCDHelpedProduceText(help.strName, ship->ship_name);
  if (text.empty())
    return warn("player", "help of an unknown kind " + std::to_string(help.nCDType) + ", " + std::to_string(help.nPos));
  utils::toast(text, "", NoticeKind::helpedTips);
}

/// The star map offers a place beside the alliance's leader.
void PlayerStore::moveNearLeader(const SCGangBossPosResp& r) {
  // All four values are set before the map is opened or told, so that they are in place by then.
  handOver.isUnionMoveCity = true;
  handOver.UnionCommanderPos = r.nBossPos;
  handOver.reCommndPos = r.nPos;
  handOver.isFirstEnterResMap = true;
  if (!handOver.isInResMap) return utils::pushLayer<LoadingLayer>(MapEntry{.mainPos = TilePos::of(r.nPos)});
  utils::clearViews();
  eventMgr->sendMessage(SHOW_BASE_MOVE);
}
