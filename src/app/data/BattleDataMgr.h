#pragma once
#include "engine/core/Core.h"

/// Attacks, rallies and reinforcements that concern the player.
class BattleDataMgr : public Owner {
public:
  bool isBeAttacking() const { return false; }  // until it hears of attacks
};
