#pragma once
#include <map>
#include <memory>
#include <vector>

#include "gen/protocol/changes.h"
#include "gen/protocol/player.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"

class BuildingMgr;
class CDMgr;
class Fleets;
class Offers;
class Research;

/// The client's copy of what the server knows about the player. Screens only read it: the snapshot, the change records,
/// answers and the tick write, and events tell of it. Features own their part, each with a header of its own, which
/// also has the way to it: `buildMgr()` is the one here.
class PlayerStore : public Owner {
public:
  PlayerStore();
  ~PlayerStore();

  const PlayerData& _playerData = _data;  // without the lists that a feature has taken over: those are empty here
  const std::unique_ptr<CDMgr> _cdMgr;
  const std::unique_ptr<BuildingMgr> _buildMgr;
  const std::unique_ptr<Fleets> fleets;
  const std::unique_ptr<Research> research;
  const std::unique_ptr<Offers> offers;
  double _curTime = 0;           // the server's, in seconds: see serverNow
  std::map<int, int> nCityBuff;  // buff to the countdown that runs it
  ServerList serverList;

  bool loaded() const { return _loaded; }
  void initPlayerData(const SCUserData&);
  void sendRequestServer();  // asks for what no snapshot holds, as far as it has not come
  void update(double seconds);
  /// What the server's clock showed at some moment of the last `late` seconds. While a computer sleeps, no frame
  /// counts.
  void serverTime(double told, double late);

  /// What the player has just decided counts at once, also before the server has heard of it: story and tour go on.
  template <class T>
  void foretell(T PlayerBasicInfo::*what, std::type_identity_t<T> to) {
    _data.stBasic.*what = std::move(to);
  }

  int resource(int type) const;  // see stockOf
  const LevelupItem& getLevelInfo(int levelType) const;
  const ServerItem* myServer() const;
  double getRepairLeftTime() const;  // until the wall may be mended again
  double dailyFlushLeft() const;

  void seekMine();  // the server keeps one for an hour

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

  PlayerData _data;
  bool _loaded = false;
  double _dailyFlushAt = 0;  // server time
};

PlayerStore& store();
