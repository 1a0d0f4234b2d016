#pragma once
#include "server/Fleets.h"

namespace server {

/// Members of an alliance who gather their fleets at one base, and attack another together.
struct Rally {
  struct Unit {
    int id = 0, pid = 0;  // a player's march has the same number
    Ships ships;          // of a neighbour
    int64_t begun = 0, arrives = 0;
    void fields(Fields& f) { f("id", id), f("pid", pid), f("ships", ships), f("begun", begun), f("arrives", arrives); }
  };
  int id = 0, alliance = 0, leader = 0, target = 0;
  int64_t begun = 0, leaves = 0;
  Flight flight;            // of all of them, when they have left
  std::vector<Unit> units;  // the leader's comes first
  void fields(Fields& f) {
    f("id", id), f("alliance", alliance), f("leader", leader), f("target", target), f("begun", begun);
    f("leaves", leaves), f("flight", flight), f("units", units);
  }
  bool isOut() const { return flight.id; }
  const Unit* unit(int id) const {
    auto found = std::ranges::find(units, id, &Unit::id);
    return found == units.end() ? nullptr : &*found;
  }
};
struct Rallies {
  static constexpr auto name = "rallies";
  std::vector<Rally> all;
  void fields(Fields& f) { f("all", all); }
};

Rally* findRally(World&, int id);  // null when it is over
Ships shipsOf(const World&, const Rally::Unit&);
int64_t shipsIn(const World&, const Rally&);
int64_t roomOf(const World&, const Rally&);                       // for ships
int placesOf(const World&, const Rally&);                         // for members beside the leader
Flight flightOf(const World&, const Rally&, const Rally::Unit&);  // of a neighbour who comes to it

void leaveRally(World&, int rally, int unit);  // that fleet flies home
void callOff(World&, int rally);               // and so do all
void tellCalledOff(World&, const Rally&);      // to its members

/// They fly off in one line, and attack where it ends (ralliesAttack.cpp).
void setOut(World&, int rally);
void attack(World&, int rally);

/// What members and the one under attack hear (ralliesShown.cpp).
enum class UnitChange { Added = 1, Left, Changed };
void show(const World&, const Rally&);
void show(const World&, const Rally&, UnitChange, const Rally::Unit&);
void showFlight(const World&, const Rally&);
void forget(World&, int rally);  // it is over
void showGuest(const Player& host, UnitChange, int guest);

/// The fleets of allies that stand by a player, whoever attacks him (reinforcements.cpp).
std::vector<Rally::Unit> guestsOf(const Player& host);
Refusal sendGuestHome(Player&, int host, int guest);  // as its owner wants it, or the host

}  // namespace server
