// The local server's world with 300 players in it: what a login, a request and a look at the star
// map cost, and a month in which nobody plays.
#include <unistd.h>

#include "bench/Bench.h"
#include "engine/core/Files.h"
#include "gen/protocol/chat.h"
#include "gen/protocol/map.h"
#include "gen/protocol/session.h"
#include "server/Accounts.h"
#include "server/Rules.h"

using namespace server;

int main() {
  constexpr int players = 300, times = 100;
  files().setRoots({}, std::filesystem::current_path());
  auto folder = std::filesystem::temp_directory_path() / ("world" + std::to_string(getpid()));
  ManualClock clock;
  auto world = std::make_unique<World>(clock, folder / "world");
  std::vector<std::string> tokens;
  // Player i gets the number i as his token, "0" to "299", and the list keeps them in that order.
  for (int i = 0; i < players; i++)
    world->turn([&] {
      world->newPlayer().own<Account>().token = tokens.emplace_back(std::to_string(i));
      return Fine;
    });
  world->isHere = [](int) { return true; };

  // Each run is for another player, the first 100 of the 300. The token is passed as a reference
  // into the list, which the star map's request below relies on.
  auto timeOf = [&](auto run) {
    std::vector<double> all;
    for (int i = 0; i < times; i++) {
      double start = threadSeconds();
      run(tokens[size_t(i)]);
      all.push_back(threadSeconds() - start);
    }
    return quiet(all);
  };
  // Only for tokens from the list: the player is used without asking whether he was found.
  auto whose = [&](const std::string& token) -> Player& {
    Player* player = nullptr;
    playerOf(*world, token, "", player);
    return *player;
  };
  // The type of the request picks its rule through R::method. The rule gets the request's address
  // directly, so no encoding or decoding of the request is measured.
  auto ask = [&](const std::string& token, const auto& request) {
    using R = std::decay_t<decltype(request)>;
    return world->turn([&] { return RuleBook::all().answers.at(R::method)(whose(token), &request); });
  };
  // A login takes two turns: the first begins the player, runs what the rules do when he comes and
  // encodes his snapshot, the second answers the request that ends it.
  bool good = keeps("a login", timeOf([&](auto& token) {
                      world->turn([&] {
                        auto& player = whose(token);
                        world->begin(player);
                        for (auto& come : RuleBook::all().comes) come(player);
                        encode(player.snapshot());
                        return Fine;
                      });
                      ask(token, CSPlayerLoginEndReq());
                    }),
                    1.8);
  good &= keeps("a request", timeOf([&](auto& token) { ask(token, CSSetCountryReq{.country = "FR"}); }), .3);
  good &= keeps("a region of the star map", timeOf([&](auto& token) {
                  // The place of the token in the list gives the position, so no two runs ask for
                  // the same: 5000500 for the first, 5010501 for the second.
                  ask(token, CSLoadRMapReq{.nPos = 5000500 + 10001 * int(&token - tokens.data())});  // he scrolls
                }),
                .85);
  good &= keeps("a line that all hear", timeOf([&](auto& token) {
                  ask(token, CSSendChatReq{.nSendType = CHAT_TYPE_WORLD, .nChatID = -1, .strText = "Hello"});
                }),
                .4);
  // Has to come before the clock moves, so that the month passes with everybody away.
  world->isHere = [](int) { return false; };
  double start = threadSeconds();
  // 2,592,000 seconds in one leap, measured once and then shared out among the 300 players.
  clock.advance(30 * 86400);
  world->advance();
  good &= keeps("an idle month, for each player", (threadSeconds() - start) / players, 16);
  // The world goes before the folder that it was given a path in.
  world.reset();
  std::filesystem::remove_all(folder);
  return good ? 0 : 1;
}
