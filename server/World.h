#pragma once
#include <memory>
#include <set>

#include "engine/core/Clock.h"
#include "server/Database.h"
#include "server/Player.h"

namespace server {

void makeRecords(Player&);  // a new player's, which the rules then change

/// All players and what they share, in one file. Whatever changes them does so in a turn: it is written and told whole,
/// or not at all.
class World {
public:
  World(Clock&, const std::filesystem::path& file);

  /// Runs everything that has come due, in order, each at its own time.
  void advance();
  /// What somebody asks. Refused, it leaves no trace.
  Refusal turn(const std::function<Refusal()>&);

  int64_t now() const { return _now; }  // Unix time; while something due runs, the time at which it was due
  int newId();                          // for a countdown or anything else that the client tells apart by number
  Random& random() { return _random; }
  template <class T>
  T& own() {
    return _shared.get<T>(true);
  }  // belongs to no player: to be changed in a turn

  Player* find(int pid);  // to be changed in this turn; null when there is none
  const std::map<int, std::unique_ptr<Player>>& players() const { return _players; }  // to look at
  Player& newPlayer();                                                                // as the rules begin him

  bool givesProducts = false;                                       // a test may have what the store sells for money
  std::function<bool(int pid)> isHere = [](int) { return false; };  // a client is there
  std::function<void(Player&, const std::vector<Packet>&)> tell = [](auto&, auto&) {
  };  // to the client, if one is there

private:
  void touch(Player&);
  bool runDue(int64_t until);
  void derive(Player&);
  Refusal finish();
  int64_t time();
  void undo();
  Clock& _clock;
  Database _file;
  int64_t _now = 0;
  int64_t _ahead = 0;    // of the clock
  int64_t _nextDue = 0;  // when the next countdown of anybody ends
  Random _random;
  Sections _shared;
  std::map<int, std::unique_ptr<Player>> _players;
  std::map<int, PlayerState> _before;  // those that this turn touches, as they were
  std::set<int> _made;                 // in this turn
};

}  // namespace server
