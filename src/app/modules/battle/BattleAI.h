#pragma once
#include <deque>

#include "src/app/modules/battle/FormationMgr.h"

/// The other way to show a battle: it is worked out whole, and its commands are then played one after another from the
/// back of the queue.
class BattleAI {
public:
  explicit BattleAI(battle::Battle battle) {
    while (auto turn = battle.next()) _commandQ.emplace_front(std::move(*turn));
  }

  std::function<void(const battle::Turn&)> doAttack;
  std::function<void()> battleEnd;  // once

  void updateCommand(float dt) {
    if (_ended) return;
    if (_now) _now->update(dt);
    if (_now && _now->state() != AttackCommand::State::over) return;
    if (_commandQ.empty()) {
      _ended = true;
      if (battleEnd) battleEnd();
      return;
    }
    _now = std::move(_commandQ.back());
    _commandQ.pop_back();
    _now->excute(doAttack);
  }

private:
  std::deque<AttackCommand> _commandQ;
  std::optional<AttackCommand> _now;
  bool _ended = false;
};
