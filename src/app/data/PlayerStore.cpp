/*
 * Keeps the client's copy of the player in step with the server. A full snapshot goes through
 * `fill`, which hands its lists to the managers and keeps the rest in `_data`; the handlers
 * registered by the constructor then patch single parts. `_curTime` is shared by all of it: a
 * snapshot sets it, `update` moves it on, `serverTime` corrects it, and the deadlines here are
 * measured against it. The free functions at the end give screens their way to the store and its
 * managers.
 */
#include "src/app/data/PlayerStore.h"

#include "common/Parameters.h"
#include "gen/protocol/alliance.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/commander.h"
#include "gen/protocol/items.h"
#include "gen/protocol/map.h"
#include "gen/protocol/session.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/nation_flags.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/ChatMgr.h"
#include "src/app/data/EmailMgr.h"
#include "src/app/data/EquipMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/data/Offers.h"
#include "src/app/data/Research.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/GlobalVar.h"
#include "src/app/net/NetworkManager.h"

PlayerStore::PlayerStore()
    : _cdMgr(std::make_unique<CDMgr>()),
      _buildMgr(std::make_unique<BuildingMgr>()),
      fleets(std::make_unique<Fleets>()),
      research(std::make_unique<Research>()),
      offers(std::make_unique<Offers>()) {
  // Comes last, because the handlers use the managers made above.
  listen();
}
// Defaulted here because the header only declares the managers' types, and a `unique_ptr` needs
// the whole type to delete its object.
PlayerStore::~PlayerStore() = default;

// A full login also forgets the server list and the places found for the tour, which a reconnect
// keeps; `sendRequestServer` then finds them absent and asks again.
void PlayerStore::initPlayerData(const SCUserData& data) {
  serverList = {};
  GlobalVar->guideMapObject.clear();
  fill(data.stData, data.stCD, data.stItem, data.stEquip);
}

// `data` is a copy, so its lists can be moved out below while the message stays whole for other
// listeners.
void PlayerStore::fill(PlayerData data, const CDList& countdowns, const ItemInfo& bag, const ItemInfo& equipment) {
  _loaded = true;
  taskMgr->forget(), emailMgr->forget(), chatMgr->forget();  // the server now tells all of that anew
  if (!tables::nation_flags.find(data.stBasic.country)) data.stBasic.country = "US";
  // The clock must be set before the deadline that is built on it: a time stamp of 5000 with 300
  // seconds left gives 5300.
  _curTime = data.stBasic.nTimeStamp;
  _dailyFlushAt = _curTime + data.stDaily.nFlushTime;
  nCityBuff.clear();
  for (auto& buff : data.stCityBuf.vBuf) nCityBuff[buff.nID] = buff.nCdID;

  // A snapshot is complete: what another account had must not stay.
  _cdMgr->clear();
  _cdMgr->add(countdowns);
  itemMgr->clear();
  itemMgr->initData(bag.vItems);
  equipMgr->clear();
  equipMgr->initData(equipment.vItems);

  // Whoever takes a list over is the only one to have it: nobody can read an old one.
  auto take = [](auto& part) { return std::exchange(part, {}); };
  // The lists are taken out before `data` moves into `_data`, which is why they are empty in
  // `_playerData`.
  auto building = take(data.stBuilding);
  auto info = take(data.stBuInfo);
  auto forces = take(data.stForce);
  auto traps = take(data.stTrap);
  auto troops = take(data.stTroop);
  auto technologies = take(data.stTech);
  auto merchant = take(data.stSmShop);
  auto shop = take(data.stShop);
  auto campaign = take(data.stDun);
  // Must run before the task parts of `stDaily` are emptied in the next lines, since it reads them
  // from there.
  taskMgr->initDailyData(data.stDaily);
  data.stDaily.taskInfo = {};
  data.stDaily.taskRewardInfo = {};
  data.stCityBuf = {};
  // From here on `player()` and `resource()` answer from the new snapshot, so the managers started
  // below already see it.
  _data = std::move(data);
  fleets->init(forces, traps, troops);
  offers->init(std::move(merchant), shop);
  levelMgr->initNetWorkData(campaign);
  // Must stand before the research: that asks the buildings which technologies are taught, and
  // would otherwise judge by the old ones.
  _buildMgr->init(building, info);
  research->init(technologies);
}

// Asks only for what is absent, so a repeated call sends nothing once both answers are in.
void PlayerStore::sendRequestServer() {
  if (serverList.vItem.empty()) networkManager->send2Socket(CSServerListReq{.nOK = 1});
  if (!GlobalVar->guideMapObject.contains(RMAP_ITEM_TYPE_Resource)) seekMine();
}

/// The tour leads there, long before its last guide.
void PlayerStore::seekMine() {
  // The step must also lie inside the guide table: with 40 entries, step 39 still asks and step 40
  // does not.
  if (!guideManager->GuideOver() && player().nGuideID2 < int(guideConfig::guideArray.size()))
    networkManager->send2Socket(CSNearMapItemReq{.nMapType = RMAP_ITEM_TYPE_Resource});
}

// Fleets and countdowns move on in any case, the clock only once a snapshot has set it.
// `serverTime` may pass a negative number to turn all three back.
void PlayerStore::update(double seconds) {
  fleets->update(seconds);
  _cdMgr->update(seconds);
  if (_loaded) _curTime += seconds;
}

/// It tells whole seconds, so that our clock may be up to one behind. What has begun since is counted right all the
/// same, and must not be over here before it is there.
void PlayerStore::serverTime(double told, double late) {
  if (!_loaded) return void(_curTime = told);
  // The true time lies between `told` and `told + 1 + late`. With 100 told and 0.5 late, a clock
  // at 100.7 is left alone, one at 99.8 lacks 0.2, one at 90 lacks 10, and one at 103 is 1.5
  // ahead.
  double behind = std::clamp(_curTime, told, told + 1 + late) - _curTime;
  // A small lag moves the clock alone and leaves fleets and countdowns as they are. A larger one,
  // or a clock that runs ahead, goes through `update` and shifts them too.
  if (behind > 0 && behind <= 1 + late) _curTime += behind;
  else if (behind != 0) update(behind);
}

// The premium currency stands in the basic data, the others in a list indexed by type. A type
// outside that list, negative ones included, counts as 0.
int PlayerStore::resource(int type) const {
  if (type == GAME_RESOURCE_TYPE_RMB) return _data.stBasic.nRMB;
  auto& all = _data.stResouce.vRes;
  return type >= 0 && size_t(type) < all.size() ? all[type].nValue : 0;
}

const LevelupItem& PlayerStore::getLevelInfo(int levelType) const {
  // Static, because a reference to it is returned and must outlive the call.
  static const LevelupItem none;
  auto& all = _data.stLevelup.vItem;
  return levelType >= 0 && size_t(levelType) < all.size() ? all[levelType] : none;
}

// Null until the list has come, and also when the own ID is not in it.
const ServerItem* PlayerStore::myServer() const {
  for (auto& server : serverList.vItem)
    if (server.ID == serverList.nMyID) return &server;
  return nullptr;
}

// Falls below 0 once the pause is over: with a pause of 1800, it gives 1700 after 100 seconds and
// -200 after 2000.
double PlayerStore::getRepairLeftTime() const {
  return utils::getParaValue(para::WallRepairPause) - (_curTime - _data.stWallStatusInfo.nPreRepairTimes);
}
double PlayerStore::dailyFlushLeft() const { return std::max(0., _dailyFlushAt - _curTime); }

void PlayerStore::listen() {
  auto on = [this](auto event, auto handle) { eventMgr->addEventListener(event, this, handle, "playerinfoMgr"); };
  on(onSCPlayerInfoChange, [this](const SCPlayerInfoChange& push) { playerChange(push); });
  on(onSCErrorMsg, [this](const SCErrorMsg& error) {
    int place = 0;
    // The building is released even when no answer came, while the guide hears only of a real
    // refusal, further down.
    if (auto* upgrade = networkManager->refused<CSBudLevelUpReq>()) place = upgrade->nPos, _buildMgr->refused(place);
    if (auto* ships = networkManager->refused<CSBdProduceReq>()) place = ships->nPos;
    bool answers = error.nErrorCode != NetworkManager::noAnswer;  // else it may have been done
    if (place && answers) guideManager->refused(place);
    if (auto* ships = networkManager->refused<CSBdRejoinReq>()) _buildMgr->refused(ships->nPos);
    if (auto* skip = networkManager->refused<CSUseGoldspeedToolReq>()) _cdMgr->skip(skip->nCDID, false);
    constexpr double justNow = 30;
    // Counts from the latest snapshot, a reconnect included: with a time stamp of 1000, a request
    // lost at 1020 still leads to asking again, one at 1030 no longer.
    bool atLogin = _curTime - _data.stBasic.nTimeStamp < justNow;
    if (!answers && atLogin) sendRequestServer();
  });
  on(onSCWeakLoginData, [this](const SCWeakLoginData& r) {
    if (r.ver != GlobalVar->Version) return;  // the client logs in anew
    // `fill` overwrites the step with the server's, so it is put back afterwards: 7 here and 5
    // there stays 7.
    int guide = _data.stBasic.nGuideID2;      // the tour never goes back
    fill(r.stData, r.stCD, r.stItem, r.stEquip);
    _data.stBasic.nGuideID2 = guide;
    sendRequestServer();  // the line may have broken before it had brought these
    seekMine();           // his computer may have slept for longer than the last one was kept for him
    // Events follow only after `fill`, so that whoever redraws on them reads the new snapshot.
    eventMgr->sendMessage(CHECK_BAG_INFO);
    for (auto event :  // all of it may have changed while the line was broken
         {INJURY_CHANGE, REFRESH_WALL_LAYER, REFRESH_RESCUE, CHANGE_NEED_HELP, REFRESH_DAILY_REWARD, CHANGE_MINRATE_E,
          REFESH_PACKAGE, REFESH_ITEMS, RMBSHOP_TUIJIANID_EVENT, REFRESH_MAINCITY_INFO, UPDATE_RES})
      eventMgr->sendMessage(event);
  });
  on(onSCCDData, [this](const SCCDData& r) {
    // Type 0 is the full list and replaces the old one; other types add to it.
    if (r.nDataType == 0) _cdMgr->clear();
    _cdMgr->add(r.stCD);
  });
  on(onSCPkgData, [](const SCPkgData& r) {
    itemMgr->initData(r.stItem.vItems);
    equipMgr->initData(r.stEquip.vItems);
  });
  on(onSCPushAddTroop, [this](const SCPushAddTroop& r) {
    guideManager->endLevelGuideManagerTroopout();
    // The fleet is added before the event, so that a listener already finds it in `ownFleets()`.
    fleets->add(r.stTroop);
    eventMgr->sendMessage(ADD_TROOP, r.stTroop);
  });
  on(onSCMoveCityResp, [this](const SCMoveCityResp& r) { _data.stBasic.nBasePos = r.nPos; });
  on(onSCServerListResp, [this](const SCServerListResp& r) {
    serverList = r.stList;
    GlobalVar->ConnectServerID = r.stList.nMyID;
  });
  on(onSCFlushSMShop, [this](const SCFlushSMShop& r) { offers->merchantChange(r.stShop); });
  on(onSCChangeNameResp, [this](const SCChangeNameResp& r) {
    // A refusal leaves the name as it is and sends no event.
    if (r.nOK != 1) return;
    _data.stBasic.strName = r.strName;
    eventMgr->sendMessage(REFRESH_NICKNAME);
  });
  on(onSCGangMgrTtransferResp, [this](const SCGangMgrTtransferResp& r) {
    if (r.nOk == 1) _data.stBasic.nGangRLevel = 1;
  });
  on(onSCSetCountryResp, [this](const SCSetCountryResp& r) { _data.stBasic.country = r.country; });
  on(onSCRescueFlashResp, [this](const SCRescueFlashResp& r) {
    if (r.nOk != 1) return;
    _data.stRescue = r.rescue;
    eventMgr->sendMessage(REFRESH_RESCUE_ALL);
  });
  on(onSCSevenDayRewardResp, [this](const SCSevenDayRewardResp& r) {
    if (r.nOk != 1) return;
    _data.stSevenDR = r.sevenDayRewardInfo;
    eventMgr->sendMessage(REFRESH_DAILY_REWARD);
  });
  on(onSCOnlineRewardGetResp, [this](const SCOnlineRewardGetResp& r) {
    if (r.nOk == 1) _data.stOnlineRI = r.onlineRewardInfo;
  });
  // For the guided tour
  on(onSCNearMapItemResp, [](const SCNearMapItemResp& r) { GlobalVar->guideMapObject[r.nMapType] = r.nPos; });
  on(onPushGuideKillMos,
     [](const PushGuideKillMos& r) { GlobalVar->guideTrigerData = std::make_shared<PushGuideKillMos>(r); });
}

// What screens need of it

const PlayerBasicInfo& player() { return store()._playerData.stBasic; }
int stockOf(int resource) { return store().resource(resource); }
double serverNow() { return store()._curTime; }
// A reference from here stays good as long as the store lives: a new snapshot refills the managers
// and never replaces them.
BuildingMgr& buildMgr() { return *store()._buildMgr; }
CDMgr& cdMgr() { return *store()._cdMgr; }
Fleets& ownFleets() { return *store().fleets; }
Research& ownResearch() { return *store().research; }
Offers& ownOffers() { return *store().offers; }

// `show` runs on change records and after a reconnect, but not now: the screen has to draw itself
// the first time.
void follow(Owner& screen, const std::function<void()>& show) {
  eventMgr->addEventListener(onSCPlayerInfoChange, &screen, show);
  eventMgr->addEventListener(onSCWeakLoginData, &screen, show);
}
