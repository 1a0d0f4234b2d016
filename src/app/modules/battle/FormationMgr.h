#pragma once
#include <functional>

#include "common/battle/Timing.h"

/// One attack on the screen, from when it begins until the next one may.
class AttackCommand {
public:
  enum class State { ready, update, over };

  explicit AttackCommand(battle::Turn turn) : _turn(std::move(turn)) {}

  void excute(const std::function<void(const battle::Turn&)>& show) {
    _left = battle::seconds(_turn);
    _state = State::update;
    if (show) show(_turn);
  }
  void update(float dt) {
    _left -= dt;
    if (_state == State::update && _left <= 0) _state = State::over;
  }
  State state() const { return _state; }

private:
  battle::Turn _turn;
  State _state = State::ready;
  float _left = 0;
};

/// The battle that a scene shows, turn by turn. The rules reckon it; this lets each turn last as long as it takes to be
/// seen, however long a frame is. Fleets arrive before, and leave after it: see `flights`.
class FormationMgr : public battle::Battle {
public:
  explicit FormationMgr(battle::Battle battle) : Battle(std::move(battle)) {}

  std::function<void(const battle::Turn&)> doAttack;
  std::function<void()> battleEnd;  // once

  void update(float dt);

  struct Flight {
    battle::Side side;
    int slot;
    float delay;
    bool operator==(const Flight&) const = default;
  };
  /// When each stack sets off. Those that are down keep their place in the order, so who leaves asks `isAlive`.
  std::vector<Flight> flights() const;

private:
  std::optional<AttackCommand> _attack;  // the one that runs, or ran last
  bool endAll = false;
};
