#pragma once
#include "server/Alliances.h"

namespace server {

/// The alien siege. It is open for some hours every few days; in that time each alliance begins its own, and waves come
/// to the bases of all its members.
namespace siege {

constexpr int waves = 25, wavePause = 300;  // seconds
constexpr int64_t neighboursWait = hour;    // before those who are led by one begin

struct Calendar {
  static constexpr auto name = "siege";
  int64_t opens = 0;             // Unix time: of the one that is open, or opens next
  int64_t last = 0;              // of the one before; its figures are shown until the next one opens
  std::map<int, int64_t> begun;  // by alliance
  void fields(Fields& f) { f("opens", opens), f("last", last), f("begun", begun); }
};

/// How a player's base fares.
struct Stand {
  static constexpr auto name = "stand";
  int64_t round = 0;  // when that siege opened
  int alliance = 0;
  int wave = 0;                   // that came last
  int64_t damage = 0, faced = 0;  // aliens that fell, and all that came
  int64_t hurt = 0, power = 0;    // of the player: ships, and the power that went with them
  std::map<int, int> down;        // his own among these, by type
  void fields(Fields& f) {
    f("round", round), f("alliance", alliance), f("wave", wave), f("damage", damage), f("faced", faced);
    f("hurt", hurt), f("power", power), f("down", down);
  }
};

int64_t lasts();  // seconds
bool isOpen(const World&);
/// Since when an alliance is under siege in the round that is open or was last; 0 when it has not begun.
int64_t begunAt(const World&, const Alliance&);
int64_t damageOf(const Player&);  // in that round

/// What neighbours bring down by themselves, as long as one of these is kept: each level is played once.
class Neighbours {
public:
  int64_t damageOf(int level, int64_t seconds);  // after so long
private:
  std::map<int, std::vector<int64_t>> _byWave;
};
int64_t damageOf(const World&, const Alliance&, Neighbours&);

int tierOf(int64_t commander, int64_t alliance);  // of activity_Alien_Defense
void pay(World&);                                 // when it has closed (siegeRewards.cpp)

}  // namespace siege
}  // namespace server
