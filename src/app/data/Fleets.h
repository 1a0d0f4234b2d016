#pragma once
#include <map>
#include <vector>

#include "common/Tile.h"
#include "engine/core/Geometry.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/player.h"

/// One of the player's fleets out on the star map.
struct OwnTroop : Troop {
  double done = 0, leftTime = 0;      // seconds of this leg
  int greedTotal = 0, moveSpeed = 0;  // what it can carry; the sum of its ships' speeds
  bool updateFlag = false;            // the seconds shown have changed since it set out
};

/// The player's ships and traps, and what is out on marches. The player store feeds it.
class Fleets {
public:
  std::map<int, ForceUnit> nForceData;  // ships by type; nAlive counts those on marches too
  std::map<int, TrapItem> nTrapData;
  std::map<int, OwnTroop> nTroopdata;

  void init(const Forces&, const TrapInfo&, const TroopInfo&);
  void add(const Troop&);
  void change(const std::vector<ForceChangeItem>&);
  void change(const std::vector<TroopChangeItem>&);
  void update(double seconds);

  std::map<int, int> getForceData() const;  // ships at home by type
  int getForceCount(int ship) const;
  int getMineCount(int trap) const;
  int getAllMineCount() const;
  struct Forces {
    int alive = 0, injured = 0, traps = 0;
    std::map<int, int> free, hurt, marching;
  };
  Forces getForceTotalData() const;
  const OwnTroop* troop(int id) const;     // null when it is home
  int findTroopByPos(int position) const;  // the one that works there before those on their way; -1: none
  int findTrapByLineID(int line) const;    // the march on that line, -1: none
  bool canChuZheng() const;                // one more may set out

  /// Where on the star map something is: in the map's own units, and the tile below it.
  struct Place {
    Vec2 point;
    TilePos tile;
  };
  Place getTroopPostion(const OwnTroop&) const;  // in modules/map/MarchWay.cpp

private:
  static void computeTroop(OwnTroop&);
};
Fleets& ownFleets();  // the player's
