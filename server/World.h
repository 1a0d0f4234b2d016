#pragma once
#include <memory>
#include <ranges>
#include <set>

#include "engine/core/Clock.h"
#include "server/Database.h"
#include "server/Player.h"
#include "server/Sights.h"

namespace server {

void makeRecords(Player&);  // a new player's, which the rules then change

/// All players and what they share, in one file. Whatever changes them does so in a turn: it is written and told whole,
/// or it has not happened.
class World {
public:
  World(Clock&, const std::filesystem::path& file);

  /// Runs everything that has come due, in order, each at its own time.
  void advance();
  /// What somebody asks. Refused, thrown out of or not written, it leaves no trace.
  Refusal turn(const std::function<Refusal()>&);
  /// Between turns, once a frame: the disk catches up.
  void settle() { _file.settle(_clock.seconds()); }

  int64_t now() const { return _now; }  // Unix time; while something due runs, the time at which it was due
  /// What the device's clock shows then: somebody may have set it back, and the world has gone on.
  int64_t onClock(int64_t time) const { return time - _time + _shown; }
  int newId();  // for a countdown or anything else that the client tells apart by number
  Random& random() { return _random; }

  /// What belongs to no player, to be changed in a turn. What is large stands in parts by number, a region of the star
  /// map or an alliance each: only those that are asked for are written anew.
  template <class T>
  T& own(int number = Sections::none) {
    return _shared.get<T>(true, number);
  }
  template <class T>
  const T& own(int number = Sections::none) const {  // to look at: std::as_const(world).own<T>()
    return _shared.get<T>(false, number);
  }

  Player* find(int pid);              // to be changed in this turn; null when there is none
  const Player* find(int pid) const;  // to look at
  auto players() const {              // to look at
    return _players | std::views::transform([](auto& entry) -> const Player& { return *entry.second; });
  }
  Player& newPlayer();  // as the rules begin him
  void begin(Player&);  // what is new to him: features that came after his last login
  void come(Player&);   // his client is there now
  void go(int pid);     // it has gone

  /// Countdowns that belong to nobody; `happens` in Rules.h says what they do. What has happened is gone.
  Countdown& start(CountdownKind, int what, int64_t seconds);
  Countdown* countdown(CountdownKind, int what);
  void stop(int id);

  /// He looks at these regions of the star map from now on, and is told what changes there.
  void look(const Player&, std::vector<int> regions);
  /// Something is another there. For bases nobody needs to say so.
  void stir(int region) { _sights.stir(region); }

  int mostPlayers = 200;                                            // who come by themselves
  std::filesystem::path aside;                                      // where a damaged world was put when this one began
  bool givesProducts = false;                                       // a test may have what the store sells for money
  std::function<bool(int pid)> isHere = [](int) { return false; };  // a client is there
  /// To the client, if one is there.
  std::function<void(const Player&, const std::vector<Packet>&)> tell = [](auto&, auto&) {};

private:
  friend class Player;
  bool open();
  Database::State load();
  void tellLoss();  // of what stood in a damaged log
  void begin();     // what is new to the world
  int64_t time();
  Refusal attempt(const std::function<Refusal()>&);
  Refusal write();
  void keep();
  void undo();
  void showSights();
  void touch(Player&);
  void hears(const Player& player) { _told.insert(player.pid); }
  void schedule();
  bool runDue(int64_t until);
  void derive(Player&);

  Clock& _clock;
  Database _file;
  Database::State _fault = Database::Closed;
  Random _random;
  mutable Sections _shared;
  std::map<int, std::unique_ptr<Player>> _players;
  Sights _sights;

  int64_t _now = 0;
  int64_t _time = 0, _shown = 0;           // where the world's time stands, and what the device's clock showed then
  std::set<std::pair<int64_t, int>> _due;  // when the next countdown of each player ends; 0 is the world itself
  int64_t _worldDue = INT64_MAX;
  int _running = 0;        // the countdown whose rule runs, or the player for whom rules derive, below 0
  std::set<int> _broken;   // of these, what threw when its time had come: it is left out from then on
  double _restsUntil = 0;  // of the steady clock, when what was due could not be written

  // Of this turn.
  std::map<int, PlayerState> _before;  // those that it touches, as they were
  std::set<int> _stirred{0};           // whose countdowns may have changed since `schedule`
  std::set<int> _made, _told;
};

}  // namespace server
