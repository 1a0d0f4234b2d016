#pragma once
#include <array>
#include <cstdint>

#include "gen/protocol/battle.h"
#include "gen/tables/actor_battle_skill.h"

/// What floats over a ship: the kinds of number.
enum class gb_num_type { add = 1, reduce, addShield, cri, dodge, cri_addShield, zhiji, mianyi, atkup };
/// Whom a skill hits, seen from the side that is fired at: the first stack, the first of each column or row, or all.
enum class actor_att_range { one_row = 1, one_col, row, col, all };
/// How a shot travels.
enum class actor_bull_path {
  none = 1,
  centerAll,
  centerOne,
  lineWithoutRotate,
  fromOwnSide,
  sword_rain,
  lineWithRotate,
  lineWithMissile,
  lineWithTorpedo,
  lineWithLaser
};

namespace battle {

enum class Side { own, enemy };
constexpr Side other(Side side) { return side == Side::own ? Side::enemy : Side::own; }

/// Slots 1 to 3 of a side are its front row, 4 to 6 stand behind them.
constexpr int slots = 6;
constexpr int columnOf(int slot) { return (slot - 1) % 3 + 1; }

struct Stack {
  int shipID = 0;  // of ship_ship, or monster_monster for the enemy; 0: nobody
  int count = 0;
  bool operator==(const Stack&) const = default;
};
/// The player's slots 1 to 6, then the enemy's.
using Lineup = std::array<Stack, 2 * slots>;

using Skill = tables::actor_battle_skillRow;

/// One stack. Values are thousandths, as in the tables; attack, shield and hit points are those of one ship.
struct Ship {
  int id = 0, count = 0, job = 0;
  int64_t attack = 0, shield = 0;
  int dodge = 0, crit = 0;       // of 1001 cases
  int64_t hp = 0, maxhp = 0;     // of the whole stack
  const Skill* skill = nullptr;  // without one it finds no targets

  bool isAlive() const { return hp > 0; }
  /// How many still fly: as many as it takes to hold the hit points that are left.
  int ships() const { return maxhp > 0 ? int((hp * count + maxhp - 1) / maxhp) : 0; }
};
Ship playershipData(const Stack&, const BattleBuff&);
Ship enemyshipData(const Stack&);

}  // namespace battle
