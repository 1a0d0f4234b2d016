#pragma once
#include <map>
#include <optional>
#include <vector>

#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/Events.h"

/// One of the player's fleets out on the star map.
struct OwnTroop : Troop {
  double done = 0, leftTime = 0;      // seconds of this leg
  int greedTotal = 0, moveSpeed = 0;  // what it can carry; the sum of its ships' speeds
  bool updateFlag = false;            // the seconds shown have changed; the star map clears it
};

/// A technology as the player has it.
struct TechUnit {
  const tables::technology_indexRow* row = nullptr;
  const tables::technology_dataRow* tech = nullptr;  // of the level reached; null at 0
  int nowLevel = 0;
  bool unlockFlag = true;  // true while it is locked
  bool locked() const { return unlockFlag; }
  std::vector<int> formerArray;  // what must be known before
};
struct TechGroup {
  const tables::technology_groupRow* groupdata = nullptr;
  int completeLv = 0, totalLv = 0;
  bool unlockFlag = true;  // true while all of it is locked
  bool locked() const { return unlockFlag; }
  std::vector<TechUnit> unitArray;
};

/// The client's copy of what the server knows about the player, and the events that tell of its changes.
/// Screens read it and never write: the snapshot, the change records and the tick do.
class PlayerStore : public Owner {
public:
  PlayerStore();

  PlayerData _playerData;
  CDMgr _cdMgr;
  BuildingMgr _buildMgr;
  double _curTime = 0;                  // the server's, in seconds
  std::map<int, ForceUnit> nForceData;  // ships by type; nAlive counts those on marches too
  std::map<int, TrapItem> nTrapData;
  std::map<int, int> nTechData;           // technology to level
  std::map<int, SMShopItem> nSmShopData;  // the merchant's offers by place
  std::map<int, OwnTroop> nTroopdata;
  std::map<int, int> nCityBuff;  // buff to the countdown that runs it
  std::map<int, RMBShopPkgItem> pkgRmbList;
  std::map<int, RMBShopSellItem> itemRmbList;
  std::map<int, TechGroup> groupTable;
  ServerList serverList;

  bool loaded() const { return _loaded; }
  void initPlayerData(const SCUserData&);
  void initTechData();
  void sendRequestServer();
  void update(double seconds);

  int resource(int type) const;  // how much of it
  int maincityPosx() const { return _playerData.stBasic.nBasePos / 10000; }
  int maincityPosy() const { return _playerData.stBasic.nBasePos % 10000; }
  const LevelupItem& getLevelInfo(int levelType) const;
  const ServerItem* myServer() const;

  std::map<int, int> getForceData() const;  // ships at home by type
  int getForceCount(int ship) const;
  int getMineCount(int trap) const;
  int getAllMineCount() const;
  struct Forces {
    int alive = 0, injured = 0, traps = 0;
    std::map<int, int> free, hurt, marching;
  };
  Forces getForceTotalData() const;
  int findTroopByPos(int position) const;  // -1: none
  int findTrapByLineID(int line) const;    // the march on that line, -1: none
  bool canChuZheng() const { return int(nTroopdata.size()) < _playerData.stBasic.nTroopOutNum; }
  double getRepairLeftTime() const;  // until the wall may be mended again
  double merchantFlushLeft() const { return std::max(0., _merchantFlushAt - _curTime); }
  double dailyFlushLeft() const { return std::max(0., _dailyFlushAt - _curTime); }
  double packageLeft(int id) const;  // until that offer of the store ends

private:
  void fill(const PlayerData&, const CDList&, const ItemInfo&, const ItemInfo& equipment);
  void addTroop(const Troop&);
  void computeTroop(OwnTroop&) const;
  void updateTroopTime(double seconds);

  // Change records. True: what the top bar shows may have changed.
  void playerChange(const SCPlayerInfoChange&);
  bool onlineChange(const OnlineChangeItem&);
  bool levelChange(const LevelChangeItem&);
  bool itemChange(const ItemChangeItem&);
  bool basicChange(int type, int to);
  bool shopChange(const ItemChangeItem&);
  void slotChanges(const std::vector<ItemChangeItem>&);
  void forceChanges(const std::vector<ForceChangeItem>&);
  void troopChanges(const std::vector<TroopChangeItem>&);

  // Pushes and replies that no screen answers for
  void listen();
  void merchantChange(const SMShop&);
  void helped(const GangCDNotify&);
  void moveNearLeader(const SCGangBossPosResp&);

  bool _loaded = false;
  double _merchantFlushAt = 0, _dailyFlushAt = 0;  // server time
  std::map<int, double> _packageEnds;
};

PlayerStore& store();
inline PlayerBasicInfo& player() { return store()._playerData.stBasic; }
