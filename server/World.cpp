#include "server/World.h"

#include "server/Rules.h"

namespace server {

namespace {

struct Numbers {
  static constexpr auto name = "numbers";
  int id = 0, player = 100000;  // given out last
  int64_t time = 0;             // of the last turn
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Numbers, id, player, time)
};

constexpr int64_t never = INT64_MAX;

}  // namespace

RuleBook& RuleBook::all() {
  static RuleBook book;
  return book;
}

World::World(Clock& clock, const std::filesystem::path& file) : _clock(clock), _file(file) {
  _file.each([this](int owner, const std::string& name, std::string text) {
    if (!owner) return _shared.load(name, std::move(text));
    auto& player = _players[owner];
    if (!player) player = std::make_unique<Player>(*this, owner);
    if (name == "data") {
      if (auto data = fromJson<SCUserData>(text)) player->data = std::move(*data);
    } else if (name == "countdowns") {
      if (auto json = nlohmann::json::parse(text, nullptr, false); json.is_array()) json.get_to(player->countdowns);
    } else player->sections.load(name, std::move(text));
  });
  _now = _shared.get<Numbers>(false).time;
  _now = time();
}

/// Goes on from where it was when somebody has set the clock back.
int64_t World::time() {
  int64_t time = _clock.unixTime() + _ahead;
  if (time < _now) _ahead += _now - time;
  return std::max(time, _now);
}

int World::newId() { return ++own<Numbers>().id; }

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
  _before.try_emplace(pid);
  makeRecords(player);
  for (auto& begin : RuleBook::all().begins) begin(player);
  return player;
}

void World::touch(Player& player) { _before.try_emplace(player.pid, player); }

void World::advance() {
  int64_t now = time();
  bool due = now >= _nextDue;
  while (due && runDue(now))
    ;
  _now = now;  // the client hears of all that now
  if (due) finish();
}

Refusal World::turn(const std::function<Refusal()>& run) {
  auto refusal = run();
  if (refusal) undo();
  else refusal = finish();
  return refusal;
}

/// Ends the countdown that was due first, of whomever it is.
bool World::runDue(int64_t until) {
  Player* first = nullptr;
  for (auto& [pid, player] : _players) {
    if (_before.contains(pid) || !player->_due) {
      player->_due = never;
      for (auto& countdown : player->countdowns)
        if (!countdown.over) player->_due = std::min(player->_due, countdown.end());
    }
    if (!first || player->_due < first->_due) first = player.get();
  }
  _nextDue = first ? first->_due : never;
  if (_nextDue > until) return false;
  touch(*first);
  auto& countdown = *std::ranges::find_if(first->countdowns, [&](auto& c) { return !c.over && c.end() == _nextDue; });
  countdown.over = true;
  _now = std::max(_now, _nextDue);
  auto& ends = RuleBook::all().ends;
  if (auto end = ends.find(countdown.kind); end != ends.end()) end->second(*first, countdown);
  else first->stop(countdown.id);
  derive(*first);  // at the time at which it follows
  return true;
}

void World::derive(Player& player) {
  for (auto& derive : RuleBook::all().derives) derive(player);
}

/// Writes the turn, then tells those who are there.
Refusal World::finish() {
  for (auto& [pid, before] : _before) derive(*_players[pid]);
  while (runDue(_now))
    ;  // what a speed-up has ended

  own<Numbers>().time = _now;
  _file.begin();
  _shared.save([this](auto& name, auto& text) { _file.write(0, name, text); });
  for (auto& [pid, before] : _before) {
    auto& player = *_players[pid];
    if (player.data != before.data) _file.write(pid, "data", toJson(player.data));
    if (player.countdowns != before.countdowns)
      _file.write(pid, "countdowns", nlohmann::json(player.countdowns).dump());
    player.sections.save([&](auto& name, auto& text) { _file.write(pid, name, text); });
  }
  if (!_file.commit()) {
    undo();
    return DataFailed;
  }
  _made.clear();
  for (auto& [pid, before] : std::exchange(_before, {})) {
    auto& player = *_players[pid];
    auto packets = std::exchange(player._saidFirst, {});
    std::ranges::move(changes(before, player, _now, std::exchange(player._notes, {})), std::back_inserter(packets));
    std::ranges::move(std::exchange(player._said, {}), std::back_inserter(packets));
    if (!packets.empty()) tell(player, packets);
  }
  return Fine;
}

void World::undo() {
  _shared.undo();
  for (auto& [pid, before] : std::exchange(_before, {})) {
    auto& player = *_players[pid];
    static_cast<PlayerState&>(player) = std::move(before);
    player.sections.undo();
    player._said.clear(), player._saidFirst.clear(), player._notes.clear();
    player._due = 0;
  }
  for (int pid : std::exchange(_made, {})) _players.erase(pid);
}

}  // namespace server
