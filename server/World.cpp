#include "server/World.h"

#include "gen/texts/fleetCommand.h"
#include "server/Mail.h"
#include "server/Rules.h"
#include "server/Sky.h"

namespace server {

namespace {

struct Numbers {
  static constexpr auto name = "numbers";
  int id = 0, player = 100000;  // given out last
  int64_t time = 0;             // of the last turn
  int64_t clock = 0;            // what the device's clock showed then
  void fields(Fields& f) { f("id", id), f("player", player), f("time", time), f("clock", clock); }
};

struct Times {
  static constexpr auto name = "countdowns";
  std::vector<Countdown> all;
  void fields(Fields& f) { f("all", all); }
};

/// The features that have begun, for a player or for the world.
struct Begun {
  static constexpr auto name = "begun";
  std::set<std::string> features;
  void fields(Fields& f) { f("features", features); }
};
/// With these everybody had begun before that was written down.
const std::set<std::string> firstFeatures{"names",    "chat",   "daily", "shield", "mail",  "merchant",
                                          "presence", "rescue", "store", "time",   "robot", "wishes"};

/// Whose clients are there. Whoever still stands here when the file is opened was there when the program was killed.
struct There {
  static constexpr auto name = "there";
  std::set<int> players;
  void fields(Fields& f) { f("players", players); }
};

constexpr int64_t never = INT64_MAX;
constexpr int64_t year = 365 * day;
constexpr int64_t lastTime = INT32_MAX - year;  // what the wire can tell, and countdowns that begin then
constexpr int64_t longestStep = 5 * year;       // a clock that says more is wrong
constexpr double rest = 5;                      // seconds until what could not be written is tried again

int64_t firstEnd(const std::vector<Countdown>& all) {
  int64_t first = never;
  for (auto& countdown : all)
    if (!countdown.over) first = std::min(first, countdown.end());
  return first;
}

}  // namespace

RuleBook& RuleBook::all() {
  static RuleBook book;
  return book;
}

World::World(Clock& clock, const std::filesystem::path& file) : _clock(clock), _file(file) { open(); }

/// Also later, when another program has had the file before.
bool World::open() {
  if (_file.isOpen()) return true;
  // A disk may fail to read and do so the next moment: only what is damaged twice is given up.
  for (int tries = 2; tries > 0; tries--) {
    _fault = _file.open();
    if (_fault == Database::Open) _fault = load();
    if (_fault == Database::Open) break;
    _file.close();
    _players.clear(), _shared = {}, _stirred = {0};
    if (_fault != Database::Damaged && _fault != Database::Unreadable) return false;
  }
  if (_fault == Database::Damaged) aside = _file.putAside(), _fault = _file.open();
  if (_fault != Database::Open) return false;
  auto& numbers = std::as_const(*this).own<Numbers>();
  _now = _time = numbers.time;
  _shown = numbers.clock ? numbers.clock : numbers.time;
  if (!_now) _now = time();
  begin();
  if (!_file.lostLog().empty()) tellLoss();
  if (auto left = std::as_const(*this).own<There>().players; !left.empty())
    attempt([&] {
      for (int pid : left) go(pid);
      return Fine;
    });
  return true;
}

void World::tellLoss() {
  if (_players.empty()) return void(aside = _file.lostLog());
  attempt([&] {
    for (auto& [pid, player] : _players)
      sendLetter(*find(pid), EMAIL_TYPE_SYSTEM, texts::fleetCommand::momentsLostTitle(),
                 {.content = texts::fleetCommand::momentsLostLetter()});
    return Fine;
  });
}

void World::come(Player& player) {
  begin(player);
  own<There>().players.insert(player.pid);
  for (auto& come : RuleBook::all().comes) come(player);
}

void World::go(int pid) {
  own<There>().players.erase(pid);
  if (auto* player = find(pid))
    for (auto& go : RuleBook::all().goes) go(*player);
}

void World::begin() {
  auto& features = RuleBook::all().worldBegins;
  auto isNew = [&](auto& f) { return !std::as_const(*this).own<Begun>().features.contains(f.first); };
  if (std::ranges::none_of(features, isNew)) return;
  attempt([&] {
    for (auto& [feature, run] : features)
      if (own<Begun>().features.insert(feature).second) run(*this);
    return Fine;
  });
}

/// Damaged is also what lacks something: a player without his records is none.
Database::State World::load() {
  std::set<int> whole;
  auto state = _file.each([&](Database::Text text) {
    auto& [owner, name, words] = text;
    if (!owner) return _shared.load(name, std::move(words));
    auto& player = _players[owner];
    if (!player) player = std::make_unique<Player>(*this, owner);
    _stirred.insert(owner);
    if (name == "countdowns") Fields::read(words, player->countdowns);
    else if (name != "data") player->sections.load(name, std::move(words));
    else if (Fields::read(words, player->data)) whole.insert(owner);
  });
  return state != Database::Open || whole.size() == _players.size() ? state : Database::Damaged;
}

/// Goes on by as much as the device's clock does. Where somebody has set that back, it goes on from there; and a clock
/// that jumps by years has lost its time.
int64_t World::time() {
  constexpr int64_t someDay = 1'800'000'000;  // for a world that begins while the clock is wrong
  int64_t shown = _clock.unixTime(), step = shown - std::exchange(_shown, shown);
  if (!_time) _time = shown > 0 && shown < lastTime ? shown : someDay;
  else if (step > 0 && step < longestStep && _time + step < lastTime) _time += step;
  return _time;
}

int World::newId() { return ++own<Numbers>().id; }

const Player* World::find(int pid) const {
  auto found = _players.find(pid);
  return found == _players.end() ? nullptr : found->second.get();
}

Player* World::find(int pid) {
  auto found = _players.find(pid);
  if (found == _players.end()) return nullptr;
  touch(*found->second);
  return found->second.get();
}

Player& World::newPlayer() {
  int pid = ++own<Numbers>().player;
  auto& player = *(_players[pid] = std::make_unique<Player>(*this, pid));
  _made.insert(pid);
  touch(player);
  makeRecords(player);
  player.own<Begun>();
  begin(player);
  return player;
}

void World::begin(Player& player) {
  auto& begun = player.own<Begun>().features;
  if (begun.empty() && !_made.contains(player.pid)) begun = firstFeatures;
  for (auto& [feature, run] : RuleBook::all().begins)
    if (begun.insert(feature).second) run(player);
}

void World::touch(Player& player) {
  _before.try_emplace(player.pid, player);
  _stirred.insert(player.pid);
}

Countdown& World::start(CountdownKind kind, int what, int64_t seconds) {
  _stirred.insert(0);
  return own<Times>().all.emplace_back(Countdown{.id = newId(),
                                                 .kind = kind,
                                                 .pos = what,
                                                 .start = now(),
                                                 .seconds = int(std::clamp<int64_t>(seconds, 0, INT32_MAX))});
}

Countdown* World::countdown(CountdownKind kind, int what) {
  auto& all = std::as_const(*this).own<Times>().all;
  auto found = std::ranges::find_if(all, [&](auto& c) { return c.kind == kind && c.pos == what; });
  if (found == all.end()) return nullptr;
  _stirred.insert(0);
  return &own<Times>().all[size_t(found - all.begin())];
}

void World::stop(int id) {
  _stirred.insert(0);
  std::erase_if(own<Times>().all, [&](auto& c) { return c.id == id; });
}

void World::look(const Player& player, std::vector<int> regions) { _sights.look(player.pid, std::move(regions)); }

void World::advance() {
  if (!_file.isOpen()) return;
  int64_t now = time();
  schedule();
  if (_due.empty() || _due.begin()->first > now) {
    _now = now;
    return showSights();
  }
  if (_clock.seconds() < _restsUntil) return;  // time stands still for so long
  auto refusal = attempt([&] {
    while (runDue(now))
      ;
    _now = now;  // the client hears of all that now
    return Fine;
  });
  if (!refusal) return;
  if (_running) _broken.insert(_running);
  else _restsUntil = _clock.seconds() + rest;
}

Refusal World::turn(const std::function<Refusal()>& run) {
  if (!_file.isOpen()) {
    if (!open())
      return _fault == Database::Taken        ? PlayedElsewhere
             : _fault == Database::Barred     ? NotWritable
             : _fault == Database::Newer      ? NewerWorld
             : _fault == Database::Unreadable ? NotReadable
                                              : NotSaved;
    advance();
  }
  return attempt(run);
}

/// The one place that knows what has not happened: what is refused, what throws, and what cannot be written.
Refusal World::attempt(const std::function<Refusal()>& run) {
  int64_t since = _now;
  auto refusal = DataFailed;
  _running = 0;
  guarded("server", [&] {
    auto answer = run();
    refusal = answer ? answer : write();
  });
  if (refusal) {
    undo();
    _now = since;
  } else keep();
  return refusal;
}

/// Brings the order of what is due up to date.
void World::schedule() {
  for (int pid : std::exchange(_stirred, {})) {
    auto player = _players.find(pid);
    if (pid && player == _players.end()) continue;
    auto& due = pid ? player->second->_due : _worldDue;
    int64_t next = firstEnd(pid ? player->second->countdowns : std::as_const(*this).own<Times>().all);
    if (next == due) continue;
    _due.erase({due, pid});
    due = next;
    if (due != never) _due.insert({due, pid});
  }
}

/// Ends the countdown that was due first, of whomever it is.
bool World::runDue(int64_t until) {
  schedule();
  if (_due.empty() || _due.begin()->first > until) return false;
  int64_t time = _due.begin()->first;
  int pid = _due.begin()->second;
  _now = std::max(_now, time);
  auto* player = find(pid);
  _stirred.insert(pid);
  auto& all = player ? player->countdowns : own<Times>().all;
  auto& countdown = *std::ranges::find_if(all, [&](auto& c) { return !c.over && c.end() == time; });
  auto ended = countdown;
  countdown.over = ended.over = true;
  bool works = !_broken.contains(ended.id);
  _running = ended.id;
  auto& book = RuleBook::all();
  if (!player) {
    stop(ended.id);
    if (auto rule = book.happens.find(ended.kind); works && rule != book.happens.end()) rule->second(*this, ended);
  } else if (auto rule = book.ends.find(ended.kind); works && rule != book.ends.end()) rule->second(*player, ended);
  else player->stop(ended.id);
  _running = 0;
  if (player) derive(*player);  // at the time at which it follows
  return true;
}

void World::derive(Player& player) {
  if (_broken.contains(-player.pid)) return;
  _running = -player.pid;
  for (auto& derive : RuleBook::all().derives) derive(player);
  _running = 0;
  _stirred.insert(player.pid);
}

/// Ends the turn's work and puts all of it into the file.
Refusal World::write() {
  for (auto& [pid, before] : _before) derive(*_players[pid]);
  while (runDue(_now))
    ;  // what a speed-up has ended
  for (int pid : _told)
    for (auto* words : {&_players[pid]->_words.first, &_players[pid]->_words.said})
      for (auto& packet : *words)
        if (PacketBuffer::createPacket(*packet.type, packet.body.get()).empty()) return DataFailed;  // too long

  auto& numbers = own<Numbers>();
  numbers.time = _now, numbers.clock = _shown;
  std::vector<Database::Text> texts;
  auto put = [&](int owner) {
    return [&texts, owner](const std::string& name, const std::string& text) { texts.push_back({owner, name, text}); };
  };
  _shared.changed(put(0));
  for (auto& [pid, before] : _before) {
    auto& player = *_players[pid];
    if (player.data != before.data) put(pid)("data", toJson(player.data));
    if (player.countdowns != before.countdowns) put(pid)("countdowns", Fields::write(player.countdowns));
    player.sections.changed(put(pid));
  }
  return _file.write(texts) ? Fine : NotSaved;
}

/// It has happened: those who are there are told.
void World::keep() {
  _shared.keep();
  _made.clear();
  auto touched = std::exchange(_before, {});
  for (auto& [pid, before] : touched) {
    auto& player = *_players[pid];
    player.sections.keep();
    _told.insert(pid);
    if (player.data == before.data) continue;
    for (int base : {before.data.stData.stBasic.nBasePos, player.basic().nBasePos}) stir(Sky::blockOf(Tile(base)));
  }
  for (int pid : std::exchange(_told, {})) {
    auto& player = *_players[pid];
    auto words = std::exchange(player._words, {});
    auto before = touched.find(pid);
    auto packets = std::move(words.first);
    if (before != touched.end()) std::ranges::move(changes(before->second, player, _now), std::back_inserter(packets));
    std::ranges::move(words.said, std::back_inserter(packets));
    if (!packets.empty()) tell(player, packets);
  }
  showSights();
}

void World::showSights() {
  for (auto& [pid, packets] : _sights.changes(*this))
    if (auto* player = std::as_const(*this).find(pid)) tell(*player, packets);
}

void World::undo() {
  _shared.undo();
  _sights.undo();
  _stirred.insert(0);
  for (auto& [pid, before] : std::exchange(_before, {})) {
    auto& player = *_players[pid];
    static_cast<PlayerState&>(player) = std::move(before);
    player.sections.undo();
    _stirred.insert(pid);
  }
  for (int pid : std::exchange(_told, {})) _players[pid]->_words = {};
  for (int pid : std::exchange(_made, {})) {
    _due.erase({_players[pid]->_due, pid});
    _players.erase(pid);
  }
}

}  // namespace server
