#pragma once
#include "gen/protocol/mail.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "server/Rewards.h"
#include "server/StarMap.h"

namespace server {

/// What a fleet has left for.
enum class Task { Gather, Explore, FightAliens, FightBase, Scout, Reinforce, Trade, Rally };

/// A fleet that is out. Its ships stand in the player's troop of the same number.
struct March {
  Flight flight;
  Task task = Task::Gather;
  int slot = -1;   // of the star map, for what stands there
  int target = 0;  // whose base it is after, or helps
  int rally = 0;   // that it has joined
  int energy = 0;  // that comes back when the target has gone
  int stay = 0;    // how it explores, 1 to 4
  int amount = 0;  // that it gathers
  int level = 0;   // of the point where it did
  Gains load;
  void fields(Fields& f) {
    f("flight", flight), f("task", task), f("slot", slot), f("target", target), f("rally", rally);
    f("energy", energy), f("stay", stay);
    f("amount", amount), f("level", level), f("load", load);
  }
};

/// What a fight has brought. The player hears of it when clients have shown the fight.
struct News {
  int id = 0;
  EMail mail;
  Gains gains;
  int aliens = 0;  // the level of those who were beaten
  void fields(Fields& f) { f("id", id), f("mail", mail), f("gains", gains), f("aliens", aliens); }
};

struct Fleets {
  static constexpr auto name = "fleets";
  std::vector<March> marches;
  std::vector<News> news;
  std::map<int, int> wins;  // over aliens, by their level
  void fields(Fields& f) { f("marches", marches), f("news", news), f("wins", wins); }
  int winsFrom(int level) const {  // and above
    int all = 0;
    for (auto win = wins.lower_bound(level); win != wins.end(); ++win) all += win->second;
    return all;
  }
  /// By how many levels some aliens around his base are stronger.
  int shift() const { return wins.empty() ? 0 : std::clamp(wins.rbegin()->first - 9, 0, 20); }
};

Ships shipsAtHome(const Player&);  // sound ones
Ships shipsOf(const Troop&);
March* findMarch(Player&, int id);  // null when it is home
const March* findMarch(const Player&, int id);
Troop& troopOf(Player&, const March&);
const Troop& troopOf(const Player&, const March&);
Refusal readFleet(const Player&, const Formation&, Ships&);  // ships that may leave together

void setOut(Player&, March, const Ships&);
void enter(Player&, March&, int state, int64_t seconds);   // of the troop, where it is
void turnBack(Player&, March&, int fight = Flight::None);  // after a fight clients show that first
/// There is nothing to do for it, and its player reads why.
void turnAway(Player&, March&, const std::string& title, const std::string& obstacle);
void restoreEnergy(Player&, March&);  // it has met nobody
void turnAround(Player&, March&);     // on its way out
void comeHome(Player&, March&);
void rest(Player&, March&, int state, int64_t seconds = 0);  // where it is; without a time until somebody calls it
int64_t secondsFor(const Player&, Tile from, Tile to, Task, const Ships&);
/// With an item of the payer's.
Refusal hurry(Player& payer, Player& owner, March&, int item);
Refusal hurry(Player& payer, Flight&, int item);  // its countdown is the caller's

/// What a place holds for a march: refused when there is nothing to do.
Refusal aimAtPoint(const Player&, Tile, int stay, March&);  // marchesPoints.cpp
Refusal aimAtAliens(const Player&, Tile, March&);           // fights.cpp
Refusal aimAtBase(const Player&, Tile, March&);             // fightsForBases.cpp

Refusal aimAtAlly(const Player&, Tile, March&);  // reinforcements.cpp

void reachPoint(Player&, March&);
void beginWork(Player&, March&);
void endWork(Player&, March&);
void unload(Player&, const March&);
void reachAliens(Player&, March&);
void reachBase(Player&, March&);
void reachToScout(Player&, March&);  // marchesScouts.cpp
void reachAlly(Player&, March&);
void leaveAlly(Player&, March&);
void reachRally(Player&, March&);  // rallies.cpp

/// Rallies under way, and fleets on their way to one (ralliesAttack.cpp).
void hurried(World&, const March&);
Refusal hurryRally(Player&, const CSTroopSpeedToolReq&);
Refusal recallRally(Player&, int line);

}  // namespace server
