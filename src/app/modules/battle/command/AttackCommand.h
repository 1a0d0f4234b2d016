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
