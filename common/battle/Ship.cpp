/*
 * Makes the fighting Ship out of a Stack: the player's or the monsters' table gives the values of
 * one ship, buffs raise those of the player, and setLife multiplies the hit points by the count.
 * An id that the table lacks gives a ship without hit points, which is down from the start.
 */
#include "common/battle/Ship.h"
#include "common/Effects.h"
#include "gen/tables/monster_monster.h"
#include "gen/tables/ship_ship.h"

#include <algorithm>

namespace battle {

namespace {

/// Rows of Enhance_data that make the ships of a job stronger. Those of items count for all jobs.
struct Buffs {
  // Ids to look for in the buffs, not amounts.
  int attack, itemAttack, shield, itemShield, hp;
};
using namespace enhance;
// By job - 1, so playershipData must check that the job is 1 to 4 before it looks here.
constexpr Buffs battleBuff[] = {{ShipAttack, AttackByItem, ShipDefense, DefenseByItem, ShipLife},
                                {ShipAttack + 1, AttackByItem, ShipDefense + 1, DefenseByItem, ShipLife + 1},
                                {ShipAttack + 2, AttackByItem, ShipDefense + 2, DefenseByItem, ShipLife + 2},
                                {ShipAttack + 3, AttackByItem, ShipDefense + 3, DefenseByItem, ShipLife + 3}};

// Comes after the buffs, as they raise the hit points of one ship. A negative count is taken as
// none.
void setLife(Ship& ship, int64_t ofOne) { ship.hp = ship.maxhp = ofOne * std::max(0, ship.count); }

/// `row`: of the ships' or the monsters' table.
Ship shipOf(const Stack& stack, const auto& row, int64_t attack, int64_t shield, int skill) {
  return {.id = stack.shipID,
          .count = stack.count,
          .job = row.Job,
          .attack = attack,
          .shield = shield,
          .dodge = row.base_dog,
          .crit = row.base_cri,
          .skill = tables::actor_battle_skill.find(skill)};
}

}  // namespace

Ship playershipData(const Stack& stack, const BattleBuff& buffs) {
  auto* row = tables::ship_ship.find(stack.shipID);
  if (!row) return {.id = stack.shipID, .count = stack.count};
  Ship ship = shipOf(stack, *row, row->Atk, row->Shield, row->attackskillid);
  int64_t life = row->Hp;
  if (ship.job >= 1 && ship.job <= 4 && !buffs.vItem.empty()) {
    // Raises multiply: 5000 with 200 from the job and 100 from items becomes 6000, then 6600, not
    // 6500. If an id is there twice, its first entry counts.
    auto raise = [&](int64_t& value, int id) {
      auto buff = std::ranges::find(buffs.vItem, id, &BatBuffItm::id);
      if (buff != buffs.vItem.end()) value = value * (1000 + buff->iValue) / 1000;
    };
    auto& ids = battleBuff[ship.job - 1];
    raise(ship.attack, ids.attack), raise(ship.attack, ids.itemAttack);
    raise(ship.shield, ids.shield), raise(ship.shield, ids.itemShield);
    raise(life, ids.hp);
  }
  setLife(ship, life);
  return ship;
}

Ship enemyshipData(const Stack& stack) {
  auto* row = tables::monster_monster.find(stack.shipID);
  if (!row) return {.id = stack.shipID, .count = stack.count};
  // The monsters' skill follows from their job: job 3 fires with skill 301.
  Ship ship = shipOf(stack, *row, row->Atk_value, row->Pd, row->Job * 100 + 1);
  setLife(ship, row->Hp);
  return ship;
}

}  // namespace battle
