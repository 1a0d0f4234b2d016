#pragma once
#include <map>
#include <memory>
#include <vector>

#include "gen/protocol/changes.h"
#include "gen/protocol/player.h"
#include "gen/protocol/session.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/Events.h"

class Fleets;
class Offers;
class Research;

/// The client's copy of what the server knows about the player. Screens read it and never write: the snapshot, the
/// change records and the tick do, and events tell of it. Features own their part, each with a header of its own.
class PlayerStore : public Owner {
public:
  PlayerStore();
  ~PlayerStore();

  PlayerData _playerData;  // without the lists that a feature has taken over: those are empty here
  CDMgr _cdMgr;
  BuildingMgr _buildMgr;
  const std::unique_ptr<Fleets> fleets;
  const std::unique_ptr<Research> research;
  const std::unique_ptr<Offers> offers;
  double _curTime = 0;           // the server's, in seconds
  std::map<int, int> nCityBuff;  // buff to the countdown that runs it
  ServerList serverList;

  bool loaded() const { return _loaded; }
  void initPlayerData(const SCUserData&);
  void sendRequestServer();  // asks for what no snapshot holds, as far as it has not come
  void update(double seconds);

  int resource(int type) const;  // how much of it
  const LevelupItem& getLevelInfo(int levelType) const;
  const ServerItem* myServer() const;
  double getRepairLeftTime() const;  // until the wall may be mended again
  double dailyFlushLeft() const;

private:
  void fill(PlayerData, const CDList&, const ItemInfo&, const ItemInfo& equipment);
  void listen();

  // Change records. True: what the top bar shows may have changed.
  void playerChange(const SCPlayerInfoChange&);
  bool levelChange(const LevelChangeItem&);
  bool itemChange(const ItemChangeItem&);
  bool basicChange(int type, int to);
  bool wishChange(const ItemChangeItem&);
  bool rescueChange(const ItemChangeItem&);
  void slotChanges(const std::vector<ItemChangeItem>&);

  bool _loaded = false;
  double _dailyFlushAt = 0;  // server time
};

PlayerStore& store();
inline PlayerBasicInfo& player() { return store()._playerData.stBasic; }
