#pragma once
#include <set>

#include "engine/core/Core.h"
#include "src/app/Services.h"

struct Countdown;

/// Questions about the player whose answer takes a rule of the game. What only needs reading stands in the player
/// store.
class PlayerDataMgr : public Owner {
public:
  bool isHaveUnion() const;
  std::set<int> getResUnlockList(int commandCentreLevel = 0) const;  // resource types; 0: the player's own level
  bool isWishingFreeUseUp() const;                                   // true while free wishes are left
  bool isCanGetSevenDayReward() const;
  bool isHaveRescueAward() const { return getRescueState() == 2; }
  int getRescueState() const;  // 2 a reward waits, 1 one is under way, 0 neither
  bool isTelePortUnlock() const;
  int getUpKeepNum() const;                              // electricity that the fleet takes an hour
  const Countdown* productionCountdown(int slot) const;  // null when nothing is being made there
};
