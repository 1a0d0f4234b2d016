#pragma once
#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/core/Files.h"
#include "gen/protocol/mail.h"
#include "gen/protocol/player.h"
#include "server/Alliances.h"
#include "server/Buildings.h"
#include "server/Rules.h"

using namespace server;

/// A world without a network: requests go straight to the rules, and the test moves the time.
class ServerPlay {
public:
  ServerPlay() {
    files().setRoots({}, ".");
    std::filesystem::remove_all(folder);
    open();
    pid = another().pid;
  }
  ~ServerPlay() {
    world.reset();
    std::filesystem::remove_all(folder);
  }

  void open(const std::string& name = "world") {
    world = std::make_unique<World>(clock, folder / name);
    world->random().reseed(1);
    world->tell = [this](const Player& player, const std::vector<Packet>& packets) {
      auto& all = player.pid == pid ? told : othersTold[player.pid];
      all.insert(all.end(), packets.begin(), packets.end());
    };
  }
  const Player& player() const { return player(pid); }
  const Player& player(int who) const { return *std::as_const(*world).find(who); }
  const PlayerData& data() const { return player().data.stData; }
  /// Somebody else, who begins to play now.
  const Player& another() {
    const Player* made = nullptr;
    auto refusal = world->turn([&] {
      made = &world->newPlayer();
      return Fine;
    });
    if (refusal) throw std::runtime_error("nobody can begin here: " + std::to_string(refusal));
    return *made;
  }

  template <class R>
  Refusal ask(const R& request) {
    return ask(pid, request);
  }
  template <class R>
  Refusal ask(int who, const R& request) {
    told.clear(), othersTold.clear();
    auto refusal = world->turn([&] { return RuleBook::all().answers.at(R::method)(*world->find(who), &request); });
    if (!refusal) accepted.insert(R::type.name);
    return refusal;
  }
  /// What stands in no table of the game: ships that came back damaged, a full treasury.
  void change(const std::function<void(Player&)>& how) { change(pid, how); }
  void change(int who, const std::function<void(Player&)>& how) {
    world->turn([&] {
      how(*world->find(who));
      return Fine;
    });
  }
  void changeAlliance(int id, const std::function<void(Alliance&)>& how) {
    change([&](Player&) { server::change(*world, id, how); });
  }
  void pass(double seconds) {
    clock.advance(seconds);
    world->advance();
  }
  /// What the player was told, or somebody else.
  template <class R>
  const R* heard(int who = 0) {
    for (auto& packet : who&& who != pid ? othersTold[who] : told)
      if (auto* record = packet.template as<R>()) return record;
    return nullptr;
  }
  /// The letters and reports among it.
  std::vector<EMail> mails(int who = 0) {
    std::vector<EMail> all;
    for (auto& packet : who&& who != pid ? othersTold[who] : told)
      if (auto* list = packet.template as<SCGetEmailListResp>())
        std::ranges::copy(list->stList.vEmail, std::back_inserter(all));
    return all;
  }
  void rich() {
    change([](Player& player) {
      for (int resource = 0; resource < 5; resource++) player.gain(resource, 100'000'000);
    });
  }
  void build(int pos, int level) {
    change([&](Player& player) { player.building(pos)->nLevel = level; });
  }

  ManualClock clock;
  std::filesystem::path folder = std::filesystem::temp_directory_path() / ("play" + std::to_string(getpid()));
  std::unique_ptr<World> world;
  int pid = 0;
  std::vector<Packet> told;
  std::map<int, std::vector<Packet>> othersTold;
  std::set<std::string> accepted;  // the requests that were not refused, by name
};

/// The same as a fixture of its own. A warning fails the test.
template <class P = ServerPlay>
class PlayTest : public testing::Test, public P {
protected:
  PlayTest() {
    logSink = [](bool warning, const std::string& line) { EXPECT_FALSE(warning) << line; };
  }
  ~PlayTest() override { logSink = nullptr; }
};
