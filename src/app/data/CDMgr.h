#pragma once
#include <map>

#include "gen/protocol/changes.h"
#include "gen/protocol/player.h"

/// A timer that the server owns: an upgrade, a training, a buff. The client moves it on between two messages.
struct Countdown : CDItem {
  double done = 0;       // seconds run, with their fraction
  double nLeftTime = 0;  // 0: run out; it stays until the server takes it away
  bool skipped = false;
  int function() const { return nFunPos / 10000; }
  int slot() const { return nFunPos % 10000; }
};

/// The player's countdowns by id.
class CDMgr {
public:
  std::map<int, Countdown> cdList;
  const Countdown* getCDByID(int id) const;  // null: nothing runs

  void clear() { cdList.clear(); }
  void add(const CDList&);  // new ones, and newer versions of those known
  /// True when the server has ended a training by it.
  bool infoChange(const CDChangeItem&);
  /// For the player it is over, until the server has confirmed that; or it runs on, refused.
  void skip(int id, bool over);
  void update(double seconds);
};
CDMgr& cdMgr();  // the player's
