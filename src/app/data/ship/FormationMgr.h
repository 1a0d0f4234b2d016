#pragma once
#include "src/app/modules/battle/command/AttackCommand.h"

/// The battle that a scene shows. The rules reckon it turn by turn; this lets each turn last as long as it takes to be
/// seen, however long a frame is.
///
///   _formationMgr = std::make_unique<FormationMgr>(battle::campaign(pid, fleet, level, mostShips));
///   _formationMgr->doAttack = [this](const battle::Turn& turn) { … };  // the ship fires; see common/battle/Battle.h
///   _formationMgr->battleEnd = [this] { … };
///   for (auto& [side, slot, delay] : _formationMgr->flights()) …       // the fleets arrive, and later leave
///   setUpdate([this](float dt) { _formationMgr->update(dt); });        // when all have arrived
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
