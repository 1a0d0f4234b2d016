#include "src/app/data/PlayerStore.h"

#include <cmath>

#include "common/Parameters.h"
#include "src/app/data/ChatMgr.h"
#include "src/app/data/EmailMgr.h"
#include "src/app/data/EquipMgr.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/Services.h"

PlayerStore::PlayerStore() { listen(); }

void PlayerStore::initPlayerData(const SCUserData& data) { fill(data.stData, data.stCD, data.stItem, data.stEquip); }

void PlayerStore::fill(const PlayerData& data, const CDList& countdowns, const ItemInfo& bag,
                       const ItemInfo& equipment) {
  _loaded = true;
  if (data.stBasic.pid != _playerData.stBasic.pid) taskMgr->forget(), emailMgr->forget(), chatMgr->forget();
  taskMgr->initDailyData(data.stDaily);
  _playerData = data;
  auto byId = [](auto& map, const auto& list, auto id) {
    map.clear();
    for (auto& item : list) map[item.*id] = item;
  };
  byId(nForceData, data.stForce.vForce, &ForceUnit::nExlID);
  byId(nTrapData, data.stTrap.vTrap, &TrapItem::nID);
  byId(nSmShopData, data.stSmShop.vItem, &SMShopItem::nID);
  byId(pkgRmbList, data.stShop.vPkg, &RMBShopPkgItem::nExlID);
  byId(itemRmbList, data.stShop.vSell, &RMBShopSellItem::nExlID);
  nTechData.clear(), nCityBuff.clear(), nTroopdata.clear();
  for (auto& tech : data.stTech.vTech) nTechData[tech.nUnit] = tech.nLevel;
  for (auto& buff : data.stCityBuf.vBuf) nCityBuff[buff.nID] = buff.nCdID;
  for (auto& troop : data.stTroop.vTroop) addTroop(troop);
  _curTime = data.stBasic.nTimeStamp;
  _merchantFlushAt = _curTime + data.stSmShop.nFlushTime;
  _dailyFlushAt = _curTime + data.stDaily.nFlushTime;
  _packageEnds.clear();
  for (auto& package : data.stShop.vPkg) _packageEnds[package.nExlID] = _curTime + package.nLeftTime;
  if (!tables::nation_flags.find(data.stBasic.country)) _playerData.stBasic.country = "US";

  // A snapshot is complete: what another account had must not stay.
  _cdMgr.clear();
  _cdMgr.add(countdowns);
  itemMgr->clear();
  itemMgr->initData(bag.vItems);
  equipMgr->clear();
  equipMgr->initData(equipment.vItems);
  _buildMgr.init(data.stBuilding, data.stBuInfo);
  initTechData();
}

void PlayerStore::initTechData() {
  groupTable.clear();
  for (auto& row : tables::technology_group) groupTable[row.id].groupdata = &row;
  int academy = _buildMgr.getBuildingMaxLevelPos(buildings::Academy);
  for (auto& row : tables::technology_index) {
    auto& group = groupTable[row.id / 100];
    auto& unit = group.unitArray.emplace_back(TechUnit{.row = &row});
    for (int former : {row.former1, row.former2, row.former3, row.former4})
      if (former != -1) unit.formerArray.push_back(former);
    auto* first = tables::technology_data.find(row.id * 100 + 1);
    bool open = first && academy >= first->DependLvevl;
    for (int former : unit.formerArray) open = open && nTechData.contains(former);
    unit.unlockFlag = !open;
    if (open) group.unlockFlag = false;
    group.totalLv += row.MaxLevel;
    if (auto known = nTechData.find(row.id); known != nTechData.end()) {
      unit.nowLevel = known->second;
      unit.tech = tables::technology_data.find(row.id * 100 + unit.nowLevel);
      group.completeLv += unit.nowLevel;
    }
  }
}

void PlayerStore::sendRequestServer() { networkManager->send2Socket(CSServerListReq{.nOK = 1}); }

void PlayerStore::addTroop(const Troop& troop) {
  auto& own = nTroopdata[troop.nID] = OwnTroop{troop};
  own.done = troop.nCurTime;
  own.leftTime = troop.nAllTime - own.done;
  computeTroop(own);
}

void PlayerStore::computeTroop(OwnTroop& troop) const {
  troop.greedTotal = troop.moveSpeed = 0;
  for (auto& part : troop.stFM.vTroop)
    if (auto* ship = tables::ship_ship.find(part.nExlID)) {
      troop.greedTotal += ship->ResWeight * part.nCount;
      troop.moveSpeed += ship->MoveSpeed * part.nCount;
    }
}

void PlayerStore::update(double seconds) {
  updateTroopTime(seconds);
  _cdMgr.update(seconds);
  if (!_loaded) return;
  _curTime += seconds;
}

void PlayerStore::updateTroopTime(double seconds) {
  for (auto& [id, troop] : nTroopdata) {
    double before = std::ceil(troop.leftTime);
    troop.done = std::min<double>(troop.done + seconds, troop.nAllTime);
    troop.leftTime = troop.nAllTime - troop.done;
    if (std::ceil(troop.leftTime) != before) troop.updateFlag = true;
  }
}

int PlayerStore::resource(int type) const {
  auto& all = _playerData.stResouce.vRes;
  return type >= 0 && size_t(type) < all.size() ? all[type].nValue : 0;
}

const LevelupItem& PlayerStore::getLevelInfo(int levelType) const {
  static const LevelupItem none;
  auto& all = _playerData.stLevelup.vItem;
  return levelType >= 0 && size_t(levelType) < all.size() ? all[levelType] : none;
}

const ServerItem* PlayerStore::myServer() const {
  for (auto& server : serverList.vItem)
    if (server.ID == serverList.nMyID) return &server;
  return nullptr;
}

std::map<int, int> PlayerStore::getForceData() const {
  std::map<int, int> home;
  for (auto& [type, force] : nForceData) home[type] = force.nAlive;
  for (auto& [id, troop] : nTroopdata)
    for (auto& part : troop.stFM.vTroop) home[part.nExlID] -= part.nCount;
  return home;
}

int PlayerStore::getForceCount(int ship) const {
  auto found = nForceData.find(ship);
  return found == nForceData.end() ? 0 : found->second.nAlive;
}

int PlayerStore::getMineCount(int trap) const {
  auto found = nTrapData.find(trap);
  return found == nTrapData.end() ? 0 : found->second.nCnt;
}

int PlayerStore::getAllMineCount() const {
  int all = 0;
  for (auto& [type, trap] : nTrapData) all += trap.nCnt;
  return all;
}

PlayerStore::Forces PlayerStore::getForceTotalData() const {
  Forces all;
  all.free = getForceData();
  std::erase_if(all.free, [](auto& ships) { return ships.second <= 0; });
  for (auto& [type, force] : nForceData) {
    all.alive += force.nAlive;
    all.injured += force.nInjured;
    if (force.nInjured) all.hurt[type] = force.nInjured;
  }
  for (auto& [id, troop] : nTroopdata)
    for (auto& part : troop.stFM.vTroop) all.marching[part.nExlID] += part.nCount;
  all.traps = getAllMineCount();
  return all;
}

int PlayerStore::findTroopByPos(int position) const {
  for (auto& [id, troop] : nTroopdata)
    if (troop.nTargetPos == position) return id;
  return -1;
}

int PlayerStore::findTrapByLineID(int line) const {
  for (auto& [id, troop] : nTroopdata)
    if (troop.nLineID == line) return id;
  return -1;
}

double PlayerStore::getRepairLeftTime() const {
  return utils::getParaValue(1) - (_curTime - _playerData.stWallStatusInfo.nPreRepairTimes);
}

double PlayerStore::packageLeft(int id) const {
  auto found = _packageEnds.find(id);
  return found == _packageEnds.end() ? 0 : std::max(0., found->second - _curTime);
}
