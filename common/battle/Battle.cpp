/*
 * Plays battles between two sides of six slots in whole numbers, and judges fleets by playing them
 * out. For a turn, next lets pick choose a living stack, range name the slots it fires at and
 * attack take their hit points, until a side is beaten or the turns run out. Lineup, buffs and the
 * state of the dice decide the outcome, so the same input replays the same battle. campaign makes
 * such a battle of a fleet and a level; surelyWins, classesInTheWay and odds compare many of them.
 */
#include "common/battle/Battle.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "common/battle/formationHelp.h"
#include "common/battle/Targets.h"
#include "common/Parameters.h"
#include "gen/tables/ship_ship.h"

namespace battle {

Battle::Battle(const Lineup& lineup, Dice dice, const BattleBuff& buffs) : _dice(dice) {
  for (int i = 0; i < 2 * slots; i++) {
    auto& stack = lineup[size_t(i)];
    // An empty slot keeps a default Ship: its id of 0 makes findTargetByPos give null, and its 0
    // hit points count as down in isWin.
    if (stack.shipID) _ships[size_t(i)] = i < slots ? playershipData(stack, buffs) : enemyshipData(stack);
  }
  _shieldWeight = int64_t(utils::getParaValue(para::ShieldWeight)) * utils::getParaValue(para::ShieldWeight + 1);
}

const Ship* Battle::findTargetByPos(Side side, int slot) const {
  if (slot < 1 || slot > slots) return nullptr;
  auto& ship = _ships[size_t(slot - 1 + (side == Side::own ? 0 : slots))];
  return ship.id ? &ship : nullptr;
}

bool Battle::isWin(Side beaten) const {
  auto* first = _ships.data() + (beaten == Side::own ? 0 : slots);
  return std::none_of(first, first + slots, [](auto& ship) { return ship.isAlive(); });
}

// A stack that falls before its slot comes up loses its turn in this round. Finding slot 6 sets
// `from` to -1 at once; if only fallen stacks follow the one found, the next call notices and
// returns null. `from` must be at least 1 on entry.
Ship* Battle::getAliveActor(Side side, int& from) {
  for (int slot = from; slot <= slots; slot++) {
    auto& ship = _ships[size_t(slot - 1 + (side == Side::own ? 0 : slots))];
    if (!ship.isAlive()) continue;
    from = slot < slots ? slot + 1 : -1;
    return &ship;
  }
  from = -1;
  return nullptr;
}

/// The sides take turns; whoever is through with a round lets the other finish it.
Ship* Battle::pick() {
  // Ends only if somebody is alive, which next makes sure of beforehand. With three stacks against
  // one, a round in which nobody falls goes own 1, enemy 1, own 2, own 3.
  Ship* attacker = nullptr;
  while (!attacker) {
    if (turnOwn && ownTrunIndex > 0) attacker = getAliveActor(Side::own, ownTrunIndex);
    if (!attacker) {
      turnOwn = enemyTrunIndex < 0;
      if (!turnOwn) attacker = getAliveActor(Side::enemy, enemyTrunIndex);
    }
    if (ownTrunIndex < 0 && enemyTrunIndex < 0) ownTrunIndex = enemyTrunIndex = 1;
  }
  turnOwn = !turnOwn;
  return attacker;
}

std::optional<Turn> Battle::next() {
  constexpr int most = 1000;  // so that ships which cannot hurt each other come to an end
  // At the limit neither side is beaten, so isWin is false for both and the player has not won.
  if (isWin(Side::enemy) || isWin(Side::own) || _turns == most) return {};
  _turns++;
  auto* attacker = pick();
  // The place in _ships tells side and slot: place 8 is the enemy's slot 3.
  auto place = int(attacker - _ships.data());
  Turn turn{.side = place < slots ? Side::own : Side::enemy, .slot = place % slots + 1, .skill = attacker->skill};
  // A stack without a skill uses up its turn and hits nobody; range and attack both need the
  // skill.
  if (!turn.skill) return turn;
  auto* attacked = _ships.data() + (turn.side == Side::own ? slots : 0);
  // The list is complete before the first shot, so what falls in this turn does not change who is
  // aimed at.
  for (int slot : range(*turn.skill, turn.side, turn.slot, [&](int slot) { return attacked[slot - 1].isAlive(); })) {
    auto first = turn.hits.size();
    attack(*attacker, attacked[slot - 1], turn.hits);
    for (auto hit = first; hit < turn.hits.size(); hit++) turn.hits[hit].slot = slot;
  }
  return turn;
}

void Battle::attack(const Ship& attacker, Ship& target, std::vector<Hit>& hits) {
  constexpr int64_t whole = 1'000'000'000, least = 1'000'000, skill_param_cri = 2;
  if (attacker.attack <= 0) return;
  int shots = std::max(1, attacker.skill->BulletCnt);
  auto& factors = utils::getParaList(para::JobMatch - 1 + attacker.job);  // of the attacker's job against each other
  // A job of 0 wraps to a huge index here and gets 1000, which is neither advantage nor drawback.
  int64_t factor = size_t(target.job - 1) < factors.size() ? factors[size_t(target.job - 1)] : 1000;
  // What one ship does, in millionths of a hit point. Whole numbers, for every machine must come to the same result.
  int64_t base = attacker.attack * factor * whole / (whole + _shieldWeight * target.shield);
  // Shots left over when the target falls are lost, so there may be fewer hits than BulletCnt.
  for (int shot = 0; shot < shots && target.isAlive(); shot++) {
    Hit hit{.kind = gb_num_type::dodge};
    // A dodged shot draws one number, one that hits draws two. Another roll, or another order,
    // would change the rest of the battle for everybody who replays it.
    if (_dice.roll() >= target.dodge) {
      bool critical = _dice.roll() < attacker.crit;
      hit.kind = critical ? gb_num_type::cri : gb_num_type::reduce;
      // Each ship does at least one hit point, shared out among the shots. Ten ships with an
      // attack of 50000, factor 1000, no shield and 5 shots: base is 50,000,000, so a plain shot
      // takes 100,000 thousandths, which is 100 hit points.
      hit.damage = std::max(base * (critical ? skill_param_cri : 1), least) * attacker.ships() / 1000 / shots;
      target.hp = std::max<int64_t>(0, target.hp - hit.damage);
    }
    hit.hp = target.hp;
    hit.ships = target.ships();
    hits.push_back(hit);
  }
}

void Battle::playOut() {
  while (next()) {}
}

// Ships, counts and their order all go into the dice, so a fleet set up differently meets other
// chances, while trying the same one again changes nothing.
Battle campaign(int pid, const Formation& fleet, int level, int mostShips, const BattleBuff& buffs) {
  Dice dice;
  dice.mix(uint64_t(pid));
  dice.mix(uint64_t(level));
  for (auto& ships : fleet.vTroop) {
    dice.mix(uint64_t(ships.nExlID));
    dice.mix(uint64_t(ships.nCount));
  }
  return {formationHelp::testDataConstruct(fleet, level, mostShips), dice, buffs};
}

// Five fixed seeds stand for chance, which keeps the answer repeatable. One battle lost or
// undecided is enough for a no.
static bool surelyWins(const Lineup& lineup) {
  constexpr int draws = 5;
  for (int draw = 1; draw <= draws; draw++) {
    Battle battle(lineup, Dice(uint64_t(draw)));
    battle.playOut();
    if (!battle.isWin(Side::enemy)) return false;
  }
  return true;
}

bool surelyWins(int pid, const Formation& fleet, int level, int mostShips) {
  auto own = campaign(pid, fleet, level, mostShips);
  own.playOut();
  return own.isWin(Side::enemy) && surelyWins(formationHelp::testDataConstruct(fleet, level, mostShips));
}

// Bit Job - 1 stands for a class: 5 leaves out jobs 1 and 3. A set is tried only if it is smaller
// than the best so far, so among equals the lowest number stays. Whether the whole fleet would win
// too is not asked here.
int classesInTheWay(int pid, const Formation& fleet, int level, int mostShips) {
  constexpr int all = 0b1111;
  int fewest = 0;
  for (int classes = 1; classes < all; classes++) {
    if (fewest && std::popcount(unsigned(classes)) >= std::popcount(unsigned(fewest))) continue;
    auto others = fleet;
    std::erase_if(others.vTroop,
                  [&](auto& ships) { return classes >> (tables::ship_ship.find(ships.nExlID)->Job - 1) & 1; });
    // Leaving out classes that the fleet does not have, or all that it has, tells nothing.
    bool isPart = !others.vTroop.empty() && others.vTroop.size() < fleet.vTroop.size();
    if (isPart && surelyWins(pid, others, level, mostShips)) fewest = classes;
  }
  return fewest;
}

// Halves the range by its geometric mean, as sizes are ratios: the first try is 1, and 13 tries
// bring the bounds within .2 percent. A fleet that loses at each size tried gets .01.
double odds(const Lineup& lineup) {
  double low = .01, high = 100;
  constexpr double exact = 1.002;
  while (high / low > exact) {
    double size = std::sqrt(low * high);
    auto enemies = lineup;
    // At least one ship stays in a stack: 30 at a size of .01 would round to 0 and be down from
    // the start.
    for (auto* enemy = enemies.data() + slots; enemy != enemies.data() + enemies.size(); enemy++)
      if (enemy->count > 0) enemy->count = std::max(1, int(enemy->count * size + .5));
    (surelyWins(enemies) ? low : high) = size;
  }
  return low;
}

Losses losses(const Battle& battle) {
  constexpr int damaged = 15;  // of 1000 that fall
  Losses losses;
  for (int slot = 1; slot <= slots; slot++) {
    // Added up by id, for testDataConstruct may have spread one kind of ship over several slots.
    if (auto* ship = battle.findTargetByPos(Side::own, slot)) losses.fallen[ship->id] += ship->count - ship->ships();
    if (auto* enemy = battle.findTargetByPos(Side::enemy, slot)) losses.enemiesLeft += enemy->ships();
  }
  // Rounded to the nearest: of 33 fallen ships none is damaged, of 34 one is.
  for (auto& [id, count] : losses.fallen) losses.damaged[id] = int((int64_t(count) * damaged + 500) / 1000);
  return losses;
}

}  // namespace battle
