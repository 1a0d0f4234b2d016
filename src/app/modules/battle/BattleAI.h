#pragma once
#include <deque>

#include "src/app/modules/battle/FormationMgr.h"

/// The other way to show a battle: it is reckoned whole, by simpler rules, and its commands are then played one after
/// another from the back of the queue. No scene shows it so.
class BattleAI {
public:
  BattleAI(const battle::Lineup&, battle::Dice);

  std::function<void(const battle::Turn&)> doAttack;
  std::function<void()> battleEnd;  // once

  void updateCommand(float dt);

private:
  struct Shot {
    battle::Ship& target;
    battle::Hit& hit;
    float timeNeed;  // until it hits; below 0 it has
  };
  using Strike = std::vector<Shot>;  // at one stack

  battle::Ship& ship(battle::Side side, int slot) { return _ships[side == battle::Side::enemy][slot]; }
  int getAliveActor(battle::Side, int from);
  void computeCommandQ();
  void attack(battle::Side, int slot);
  void pass(float seconds);
  void prune();

  battle::Ship _ships[2][battle::slots + 1];  // by side and slot
  battle::Dice _dice;
  std::deque<battle::Turn> _commandQ;
  std::vector<Strike> _hurtList;  // under way
  std::optional<AttackCommand> _now;
  bool _ended = false;
};
