// Who finds his base again, and where. The files are those of a player from before each server had a key of its own.
#include "server/Accounts.h"
#include "src/app/data/GlobalMgr.h"
#include "src/app/data/SavedTable.h"
#include "src/app/layers/account/Screens.h"
#include "src/app/net/Dispatcher.h"
#include "tests/Play.h"

namespace fs = std::filesystem;

class Keys : public Play {
protected:
  enum Where { Home, HomeForFriends, Friend, FriendByName, FriendInCapitals, FriendBySix };
  ~Keys() override { Settings::visited.clear(); }

  /// A player of today: his last visit was at home, or at his friend's.
  void owns(const std::string& saved) {
    server.reset();
    fs::remove_all(phone), fs::remove_all(data / "friend");
    fs::create_directories(phone / "server"), fs::create_directories(data / "friend/server");
    const fs::path old = "tests/worlds/player";
    fs::copy(old / "device-id", phone / "device-id");
    fs::copy(old / saved, phone / "pyx.config");
    fs::copy(old / "home.sqlite", phone / "server/world.sqlite");
    fs::copy(old / "friend.sqlite", data / "friend/server/world.sqlite");
  }
  void opens(Where where) {
    server.reset();
    server = std::make_unique<LocalServer>(
        clock, LocalServer::Options{.data = where >= Friend ? data / "friend/server" : phone / "server",
                                    .port = where == Home ? 0 : _ports.first()});
    EXPECT_TRUE(server->port());
    Settings::visited = where == Home ? "" : server->address();
    auto port = ":" + std::to_string(server->port());
    if (where == FriendByName) Settings::visited = "localhost" + port;
    if (where == FriendInCapitals) Settings::visited = "LocalHost." + port;
    if (where == FriendBySix) Settings::visited = "[::1]" + port;
  }
  /// Who the first player of that world is, is he.
  bool findsHisBase() {
    start();
    return reaches("MainScene") && server->world.players().size() == 1;
  }
  std::string query() { return dispatcherQuery("host", GameData->userToken); }

private:
  /// Two ports that a friend's server has again and again. Whoever listens on the third one has them, also while nobody
  /// uses them; and no connection is given one of these by chance.
  class Ports {
  public:
    Ports() {
      auto log = std::exchange(logSink, nullptr);  // it says that others have theirs
      while (!(_claim = std::make_unique<TcpServer>(first() + 2))->port()) _number++;
      logSink = log;
    }
    int first() const { return 20000 + _number % 4000 * 3; }

  private:
    int _number = getpid();
    std::unique_ptr<TcpServer> _claim;
  };
  const Ports _ports;
};

TEST_F(Keys, openTheBasesThatPlayersHave) {
  phone = data / "phone";
  auto tokenOnly = [this] {
    server->world.turn([&] { return server->world.find(100001)->own<server::Account>().device.clear(), server::Fine; });
  };
  auto losesHisSave = [this] { fs::remove(phone / "pyx.config"); };
  auto isKilledBeforeItIsSaved = [this] {  // the server has given a new token, and the client has kept the old one
    auto saved = *readFile(phone / "pyx.config");
    ASSERT_TRUE(findsHisBase());
    writeFile(phone / "pyx.config", saved);
  };
  auto losesHisKey = [this] { fs::remove(phone / "device-key"), fs::remove(phone / "device-id"); };
  auto losesTime = [&] { losesHisSave(), clock.advance(-80 * 86400); };
  auto nothing = [] {};
  struct Case {
    const char *name, *saved;
    std::vector<std::pair<Where, std::function<void()>>> visits;  // and what happens before each
  };
  for (auto& [name, saved, visits] : std::vector<Case>{
           {"known by his device", "home.config", {{Home, nothing}, {Home, losesHisSave}}},
           {"who was at a friend's last", "away.config", {{Home, nothing}, {Friend, nothing}, {Home, losesHisSave}}},
           {"who goes to a friend first", "home.config", {{Friend, nothing}, {Home, nothing}, {Friend, losesHisSave}}},
           {"known by a token only", "home.config", {{Home, tokenOnly}, {Friend, nothing}, {Home, losesHisSave}}},
           {"who opens his world for friends", "home.config", {{HomeForFriends, nothing}, {Home, nothing}}},
           {"who does so after a visit", "away.config", {{HomeForFriends, nothing}, {Home, losesHisSave}}},
           {"who does so later", "home.config", {{Home, nothing}, {HomeForFriends, losesHisSave}, {Home, nothing}}},
           {"killed before a token was saved", "home.config", {{Home, isKilledBeforeItIsSaved}, {Home, nothing}}},
           {"who spells the address otherwise",
            "away.config",
            {{FriendByName, nothing}, {Friend, nothing}, {FriendBySix, nothing}, {FriendInCapitals, nothing}}},
           {"who does so without a token",
            "away.config",
            {{FriendByName, nothing},
             {Friend, losesHisSave},
             {FriendInCapitals, losesHisSave},
             {FriendBySix, losesHisSave}}},
           {"who loses first his key and then his save",
            "home.config",
            {{Home, nothing}, {Home, losesHisKey}, {Home, losesHisSave}}},
           {"whose clock stands behind", "home.config", {{Home, nothing}, {Home, losesTime}}},
           {"killed so at a friend's", "away.config", {{Friend, isKilledBeforeItIsSaved}, {Friend, nothing}}}}) {
    SCOPED_TRACE(name);
    owns(saved);
    for (auto& [where, happens] : visits) {
      SCOPED_TRACE(where);
      opens(where);
      happens();
      ASSERT_TRUE(findsHisBase());
      clock.advance(20 * 86400);  // his key is another one then
      play(.1f);
    }
  }
}

/// Nobody logs in with what he could not keep: the server would forget what he has.
TEST_F(Keys, areNotLostOnAFullDisk) {
  phone = data / "phone";
  owns("home.config");
  opens(Home);
  expected = "written";
  for (auto* file : {"device-key", "pyx.config"}) fs::create_directories(phone / (file + std::string(".new")) / "full");
  start();
  ASSERT_TRUE(shows("MessageBoxView"));
  for (auto* file : {"device-key", "pyx.config"}) fs::remove_all(phone / (file + std::string(".new")));
  ASSERT_TRUE(findsHisBase());
  fs::remove(phone / "pyx.config");
  EXPECT_TRUE(findsHisBase());
}

/// What one server hears is worth nothing at another, nor for long at the same one.
TEST_F(Keys, openOneServerOnly) {
  ASSERT_TRUE(reaches("MainScene"));
  auto home = query(), token = GameData->userToken;
  Settings::visited = "evil.example:7600";
  restart(), endFrame();
  auto there = query();
  EXPECT_EQ(there.find(token), there.npos);
  EXPECT_EQ(there.find(device().secret), there.npos);

  auto& world = server->world;
  int known = 0;
  auto tries = [&](const std::string& query) {
    auto value = [&](const std::string& name) {
      auto from = query.find(name + "=") + name.size() + 1;
      return query.substr(from, query.find('&', from) - from);
    };
    std::string given;
    auto key = value("devid");
    world.turn([&] { return tokenFor(world, {.token = value("token"), .key = key.substr(0, key.find('_'))}, given); });
    known = 0;
    for (auto& player : world.players()) {
      auto& all = player.own<server::Account>().given;
      known += int(std::ranges::count(all, given));
    }
    return known == 1;
  };
  EXPECT_FALSE(tries(there));
  EXPECT_TRUE(tries(home));

  // Whoever has copied that has nothing left once the player has come again, a week later.
  clock.advance(8 * 86400);
  Settings::visited.clear();
  start();
  ASSERT_TRUE(reaches("MainScene"));
  EXPECT_FALSE(tries(home));
}
