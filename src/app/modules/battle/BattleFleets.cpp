/*
 * Keeps a ship node for each stack and turns a reckoned turn into timed pictures. The flights are
 * taken once, so a stack leaves with the same delay it arrived with. `startMove` counts arrivals
 * down to report when both fleets stand; `doAttack` then schedules shots and hits on the field,
 * and the ships take their hit points from those hits.
 */
#include "src/app/modules/battle/BattleFleets.h"

#include "src/app/modules/battle/battleUtil.h"

BattleFleets::BattleFleets(BattleField& field, const FormationMgr& battle, std::function<void()> shipDead)
    : _field(field), _flights(battle.flights()) {
  for (auto& [side, slot, delay] : _flights) {
    auto& ship = field.actorLayer.make<baseShip>(0, field, side, slot, *battle.findTargetByPos(side, slot));
    ship.killed = shipDead;
    _ships[side == battle::Side::enemy][size_t(slot)] = &ship;
  }
}

void BattleFleets::startMove(std::function<void()> allStand) {
  _coming = _flights.size();
  if (!_coming) return allStand();
  for (auto& [side, slot, delay] : _flights)
    at(side, slot).startMove(delay, [this, allStand] {
      if (--_coming == 0) allStand();
    });
}

void BattleFleets::select(baseShip* ship) {
  if (_attacker) _attacker->showSelect(false);
  _attacker = ship;
  if (ship) ship->showSelect(true);
}

void BattleFleets::doAttack(const battle::Turn& turn) {
  auto& ship = at(turn.side, turn.slot);
  select(&ship);
  if (!turn.skill) return;  // it has no weapon
  auto& skill = *turn.skill;
  ship.attack(skill);
  bool laser = actor_bull_path(skill.BulletPath) == actor_bull_path::lineWithLaser, right = true;
  for (size_t i = 0; i < turn.hits.size(); i++) {
    auto& hit = turn.hits[i];
    auto& target = at(battle::other(turn.side), hit.slot);
    float leaves = battle::leavesAt(turn, i), lands = battle::landsAt(turn, i);
    // Holds the hit and the skill by reference, so the turn must stay in place until its last shot
    // has landed.
    _field.after(lands, [&target, hit, &skill] { target.hurt(hit, skill); });
    // Hits at slots 1, 1, 2 give three hurts but two shots, with `right` true, then false.
    if (i > 0 && turn.hits[i - 1].slot == hit.slot) continue;  // the same shot, or beam, hits more than once
    battleUtil::Shot shot{.seconds = laser ? float(skill.Param2) / 1000 : lands - leaves,
                          .attacker = turn.side,
                          .misses = hit.kind == gb_num_type::dodge,
                          .right = std::exchange(right, !right)};
    _field.after(leaves, [this, &ship, &target, &skill, shot]() mutable {
      // Both places are read when the shot leaves, since ships drift in the meantime.
      shot.from = ship.muzzle();
      shot.to = target.pos;
      battleUtil::fire(_field, skill, shot);
    });
  }
}

void BattleFleets::EndMove() {
  select(nullptr);
  for (auto& [side, slot, delay] : _flights)
    if (at(side, slot).isAlive()) at(side, slot).endMove(delay);
}
