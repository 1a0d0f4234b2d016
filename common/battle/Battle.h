#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "common/battle/Dice.h"
#include "common/battle/Ship.h"
#include "common/Strength.h"
#include "gen/protocol/battle.h"
#include "gen/protocol/player.h"

/// The battles of the campaign, turn by turn. The rules know no picture, and take their chance from outside: the scene
/// that shows a battle, the server that pays for it and the tests all fight the same one. The scene does it like this:
///
///   auto battle = battle::campaign(pid, fleet, level, mostShips);  // both sides draw from what both know
///   while (auto turn = battle.next()) {                            // one stack has fired
///     turn->side, turn->slot                                       // who: its attack movement begins
///     turn->skill                                                  // how that looks and sounds
///     for (size_t i = 0; i < turn->hits.size(); i++)               // whom: the number, the flash, the bar of each hit
///       turn->hits[i], battle::landsAt(*turn, i);                  // and when, in seconds from the turn's beginning
///     battle::seconds(*turn)                                       // later the next turn begins
///   }
///   battle.isWin(battle::Side::enemy)                              // the player has won
///
/// What a ship in `battle` looks like is how it stands after the turn; what is to be shown until a hit has landed
/// stands in the hits. Whoever skips a battle calls `playOut`. `FormationMgr` has the loop by frames.
namespace battle {

/// One shot, and what it has left of whom it was aimed at.
struct Hit {
  int slot = 0;                            // of the other side
  gb_num_type kind = gb_num_type::reduce;  // or cri, or dodge
  int64_t damage = 0;                      // thousandths of a hit point
  int64_t hp = 0;                          // of the stack, in thousandths; at 0 it goes down
  int ships = 0;                           // that still fly
  bool operator==(const Hit&) const = default;
};

struct Turn {
  Side side = Side::own;
  int slot = 0;
  const Skill* skill = nullptr;
  std::vector<Hit> hits;  // in the order of the stacks that are aimed at, and in which they land on each
  bool operator==(const Turn&) const = default;
};

class Battle {
public:
  Battle(const Lineup&, Dice, const BattleBuff& = {});

  /// The next stack fires. Nothing when a side is beaten.
  std::optional<Turn> next();
  void playOut();

  /// The stack in a slot from 1 to 6, also when it is down; null where there has been none.
  const Ship* findTargetByPos(Side, int slot) const;
  /// Whether that side has nobody left. The player wins when it is the enemy's, also when both are empty.
  bool isWin(Side beaten) const;

private:
  Ship* getAliveActor(Side, int& from);  // and where to go on from; -1 after the last
  Ship* pick();
  void attack(const Ship&, Ship& target, std::vector<Hit>&);

  std::array<Ship, 2 * slots> _ships;  // the player's, then the enemy's
  Dice _dice;
  int64_t _shieldWeight;                     // millionths
  bool turnOwn = true;                       // whose turn the next pick tries first
  int ownTrunIndex = 1, enemyTrunIndex = 1;  // first slot still to act in this round; -1: none
  int _turns = 0;
};

/// A level of the campaign against a player's fleet of which `mostShips` may fly at once. The same for whoever asks.
Battle campaign(int pid, const Formation& fleet, int level, int mostShips, const BattleBuff& = {});

/// Whether that fleet wins it, and would whatever chance brings.
bool surelyWins(int pid, const Formation& fleet, int level, int mostShips);
/// Classes without which the others surely win, as few as can be, as the bits of a number; 0 when it is not so.
int classesInTheWay(int pid, const Formation& fleet, int level, int mostShips);
/// How many times the enemy may be as large until that is over: below 1 the fleet is too weak.
double odds(const Lineup&);

/// What it has cost the player, and what is left of the enemy. Most ships that fall are patched up on the way home.
struct Losses {
  Ships fallen, damaged;  // these go to the Repair Station
  int enemiesLeft = 0;
};
Losses losses(const Battle&);

}  // namespace battle
