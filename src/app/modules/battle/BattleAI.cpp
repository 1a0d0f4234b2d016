/*
 * Reckons a battle to its end in the constructor, then plays the turns back frame by frame. The
 * two sides fire alternately: `attack` records a turn with its hits and puts the same shots into
 * `_hurtList`, while `pass` moves time on, takes hit points and writes the outcome into the
 * recorded hits. Shots refer to ships and hits in place, so neither may move meanwhile. Playback
 * takes turns out of the queue and so has to come after the last `pass`.
 */
#include "src/app/modules/battle/BattleAI.h"

#include <algorithm>

#include "common/battle/Targets.h"

using battle::Side, battle::slots;

BattleAI::BattleAI(const battle::Lineup& lineup, battle::Dice dice) : _dice(dice) {
  for (int slot = 1; slot <= slots; slot++) {
    auto &own = lineup[size_t(slot - 1)], &enemy = lineup[size_t(slot - 1 + slots)];
    if (own.shipID) ship(Side::own, slot) = battle::playershipData(own, {});
    if (enemy.shipID) ship(Side::enemy, slot) = battle::enemyshipData(enemy);
  }
  computeCommandQ();
}

/// The first living stack from there on, and round to the first slots again; 0: there is none.
int BattleAI::getAliveActor(Side side, int from) {
  for (int i = 0; i < slots; i++)
    if (int slot = (from - 1 + i) % slots + 1; ship(side, slot).isAlive()) return slot;
  return 0;
}

void BattleAI::computeCommandQ() {
  constexpr float between = .5f, coolTime = 1;
  constexpr size_t most = 1000;  // so that ships which cannot hurt each other come to an end
  int next[] = {1, 1};
  while (_commandQ.size() < most) {
    pass(between);
    for (auto side : {Side::own, Side::enemy}) {
      auto& from = next[side == Side::enemy];
      if (int slot = getAliveActor(side, from)) {
        attack(side, slot);
        from = slot % slots + 1;
      }
      pass(coolTime);
      prune();
      if (!getAliveActor(other(side), 1)) return;
    }
  }
}

void BattleAI::attack(Side side, int slot) {
  auto& attacker = ship(side, slot);
  // Adding at the front of a deque leaves references to older turns valid. A ship that can't fire
  // still gets a turn without hits, which counts towards `most`.
  auto& turn = _commandQ.emplace_front(battle::Turn{.side = side, .slot = slot, .skill = attacker.skill});
  if (!turn.skill || attacker.attack <= 0) return;
  constexpr int64_t least = 1000;
  int shots = std::max(1, turn.skill->BulletCnt);
  auto targets = range(*turn.skill, side, slot, [&](int at) { return ship(other(side), at).isAlive(); });
  turn.hits.reserve(targets.size() * size_t(shots));  // shots under way know their hits
  for (int at : targets) {
    auto& target = ship(other(side), at);
    auto& strike = _hurtList.emplace_back();
    float timeNeed = .5f;
    for (int shot = 0; shot < shots; shot++) {
      auto& hit = turn.hits.emplace_back(battle::Hit{at, gb_num_type::dodge, 0, target.hp, target.ships()});
      if (_dice.roll() >= target.dodge) {
        bool critical = _dice.roll() < attacker.crit;
        hit.kind = critical ? gb_num_type::cri : gb_num_type::reduce;
        // Attack 500 with 10 ships against shield 100 with 8: 5000 - 800 = 4200, or 9200 when
        // critical.
        hit.damage = attacker.attack * attacker.count * (critical ? 2 : 1) - target.shield * target.count;
        hit.damage = std::max(hit.damage, least);
      }
      strike.push_back({target, hit, timeNeed});
      // With 3 shots, `Param` 200 and `Param2` 1400 the waits are .5, .9 and 1.3 s. A pass of 1 s
      // lands the first two and leaves .3 s of the third.
      timeNeed += float(turn.skill->Param2 - turn.skill->Param) / 1000 / float(shots);
    }
  }
}

/// Of each strike the shots hit one after another: the time of the next one runs once the one before has hit.
void BattleAI::pass(float seconds) {
  for (auto& strike : _hurtList)
    for (auto& [target, hit, timeNeed] : strike) {
      if (timeNeed <= 0) continue;
      timeNeed -= seconds;
      if (timeNeed > 0) break;
      target.hp = std::max<int64_t>(0, target.hp - hit.damage);
      hit.hp = target.hp, hit.ships = target.ships();
    }
}

void BattleAI::prune() {
  // Shots of a strike land in order and there is at least one, so the last tells whether the
  // strike is done.
  std::erase_if(_hurtList, [](auto& strike) { return strike.back().timeNeed <= 0; });
}

void BattleAI::updateCommand(float dt) {
  if (_ended) return;
  if (_now) _now->update(dt);
  if (_now && _now->state() != AttackCommand::State::over) return;
  if (_commandQ.empty()) {
    _ended = true;
    if (battleEnd) battleEnd();
    return;
  }
  _now.emplace(std::move(_commandQ.back())).excute(doAttack);
  _commandQ.pop_back();
}
