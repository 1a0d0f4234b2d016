#pragma once
#include "src/app/modules/battle/baseShip.h"
#include "src/app/modules/battle/FormationMgr.h"

/// Both fleets on their field: they arrive, fight the turns that the rules have reckoned, and leave.
class BattleFleets {
public:
  BattleFleets(BattleField&, const FormationMgr&, std::function<void()> shipDead);
  void startMove(std::function<void()> allStand);
  void doAttack(const battle::Turn&);
  void EndMove();

private:
  baseShip& at(battle::Side side, int slot) { return *_ships[side == battle::Side::enemy][size_t(slot)]; }
  void select(baseShip*);
  BattleField& _field;
  const std::vector<FormationMgr::Flight> _flights;
  baseShip* _ships[2][battle::slots + 1] = {};
  baseShip* _attacker = nullptr;
  size_t _coming = 0;
};
