#include "common/battle/Ship.h"

#include <algorithm>

namespace battle {

namespace {

/// Rows of Enhance_data that make the ships of a job stronger. Those of items count for all jobs.
struct Buffs {
  int attack, itemAttack, shield, itemShield, hp;
};
constexpr Buffs battleBuff[] = {{1009, 9008, 1013, 9009, 1017},
                                {1010, 9008, 1014, 9009, 1018},
                                {1011, 9008, 1015, 9009, 1019},
                                {1012, 9008, 1016, 9009, 1020}};

void setLife(Ship& ship, int64_t ofOne) { ship.hp = ship.maxhp = ofOne * std::max(0, ship.count); }

}  // namespace

Ship playershipData(const Stack& stack, const BattleBuff& buffs) {
  Ship ship{.id = stack.shipID, .count = stack.count};
  auto* row = tables::ship_ship.find(stack.shipID);
  if (!row) return ship;
  ship.job = row->Job;
  ship.attack = row->Atk;
  ship.shield = row->Shield;
  ship.dodge = row->base_dog;
  ship.crit = row->base_cri;
  ship.skill = tables::actor_battle_skill.find(row->attackskillid);
  int64_t life = row->Hp;
  if (ship.job >= 1 && ship.job <= 4 && !buffs.vItem.empty()) {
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
  Ship ship{.id = stack.shipID, .count = stack.count};
  auto* row = tables::monster_monster.find(stack.shipID);
  if (!row) return ship;
  ship.job = row->Job;
  ship.attack = row->Atk_value;
  ship.shield = row->Pd;
  ship.dodge = row->base_dog;
  ship.crit = row->base_cri;
  ship.skill = tables::actor_battle_skill.find(row->Job * 100 + 1);
  setLife(ship, row->Hp);
  return ship;
}

}  // namespace battle
