/*
 * Checks who is let in, who is recognized and who is turned away. The tests of Game run a server
 * and talk to it through one or more Guests. Those of Accounts do without connections: comes()
 * asks tokenFor() for a token and then playsBy() asks playerOf() whose it is, so one call goes the
 * whole way of a login. Both leave their answer in refusal, and the newest token stays in the
 * fixture, so a test that needs an older one has to copy it first.
 */
#include <sys/resource.h>

#include <csignal>

#include "common/Keys.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/commander.h"
#include "gen/protocol/mail.h"
#include "gen/protocol/player.h"
#include "gen/protocol/session.h"
#include "gen/protocol/tasks.h"
#include "server/Accounts.h"
#include "tests/server/Guest.h"
#include "tests/server/Play.h"

TEST_F(Game, letsANewPlayerIn) {
  Guest guest(*this);
  guest.login();
  auto& all = guest.data.stData;
  EXPECT_EQ(all.stBasic.nTimeStamp, clock.unixTime());
  EXPECT_EQ(all.stBuilding.vItem.size(), 52u);
  EXPECT_EQ(all.stBuilding.vItem[26].nLevel, 1);
  guest.send(CS_HEARTBEAT{.m_iHeartBeat = 7});
  EXPECT_EQ(guest.answer<SC_HEARTBEAT>()->m_iHeartBeat, 7);
}

TEST_F(Game, bringsAPlayerBackAfterARestart) {
  Guest guest(*this);
  guest.login();
  int pid = guest.data.stData.stBasic.pid;
  guest.send(CSChangeNameReq{.strName = "Nova"});
  ASSERT_TRUE(guest.answer<SCChangeNameResp>());
  // Begins the server anew, so the two guests below can only find what was stored before.
  start();
  Guest back(*this), stranger(*this);
  back.login(guest.token);
  EXPECT_EQ(back.data.stData.stBasic.pid, pid);
  EXPECT_EQ(back.data.stData.stBasic.strName, "Nova");
  stranger.login();
  EXPECT_NE(stranger.data.stData.stBasic.pid, pid);

  // A lost connection: the short login knows by the version whether the client may go on.
  back.connect(back.token);
  back.send(CSWeakLoginReq{.nProtoVer = SERVER_PROTO_VERSION, .sToken = back.token});
  auto again = back.answer<SCWeakLoginData>();
  ASSERT_TRUE(again);
  EXPECT_EQ(again->stData.stBasic.pid, pid);
  EXPECT_EQ(again->ver, "0.5.0.45");
  stranger.login(guest.token);  // whoever has copied the first one comes too late
  EXPECT_NE(stranger.data.stData.stBasic.pid, pid);
}

TEST_F(Game, hasAPlayerOnOneClientOnly) {
  Guest first(*this), second(*this);
  first.login();
  second.login(first.token);
  EXPECT_EQ(first.answer<SCErrorMsg>()->nErrorCode, LoggedInElsewhere);
  EXPECT_TRUE(first.answer<NotifyCloseClient>());
  // The client that was sent away still tries to write. Its name must not reach the player, who
  // now belongs to the second one.
  first.send(CSChangeNameReq{.strName = "Ghost"});
  EXPECT_EQ(first.answer<SCErrorMsg>()->nErrorCode, LoggedInElsewhere);
  second.send(CSChangeNameReq{.strName = "Nova"});
  EXPECT_EQ(second.answer<SCChangeNameResp>()->strName, "Nova");
}

TEST_F(Game, tellsAllAnewWhenItsTimeHasStoodStill) {
  expected = "server: ";
  // By default this signal ends the process when a file grows past its limit. Ignored, it lets the
  // write fail with an error that the server can handle.
  std::signal(SIGXFSZ, SIG_IGN);
  Guest guest(*this);
  guest.login();
  server->world.turn([&] {
    // These 5 seconds run out within the 90 below, so something happens in the world while nothing
    // can be written.
    server->world.find(guest.data.stData.stBasic.pid)->start(Upgrade, 2, 5);
    return Fine;
  });
  rlimit free{}, full{};
  getrlimit(RLIMIT_FSIZE, &free);
  // Only the soft limit drops to 0. The hard one stays as it was, since without special rights a
  // process could not raise it again afterwards.
  full.rlim_max = free.rlim_max;
  setrlimit(RLIMIT_FSIZE, &full);  // the disk
  for (int second = 0; second < 90; second++) {
    clock.advance(1);
    guest.send(CS_HEARTBEAT{});
    guest.poll();
  }
  setrlimit(RLIMIT_FSIZE, &free);
  clock.advance(5);
  // The guest has sent only heartbeats since its login, so the server sends this by itself once it
  // can write again.
  auto again = guest.answer<SCWeakLoginData>();
  ASSERT_TRUE(again);
  EXPECT_EQ(again->stData.stBasic.nTimeStamp, clock.unixTime());
}

TEST_F(Game, turnsAwayWhatItDoesNotKnow) {
  Guest guest(*this);
  guest.connect();
  guest.send(CSHavestResReq{.nPos = 1});  // before any login
  EXPECT_EQ(guest.answer<SCErrorMsg>()->nErrorCode, LoggedInElsewhere);
  guest.send(CSAccountLoginReq{.nProtoVer = SERVER_PROTO_VERSION + 1, .sToken = guest.token});
  EXPECT_EQ(guest.answer<SCErrorMsg>()->nErrorCode, OtherVersion);
  guest.send(CSAccountLoginReq{.nProtoVer = SERVER_PROTO_VERSION, .sToken = "' OR 1"});
  EXPECT_EQ(guest.answer<SCErrorMsg>()->nErrorCode, UnknownUser);
  EXPECT_TRUE(guest.answer<NotifyCloseClient>());
  // None of the refused attempts above has left a player behind.
  EXPECT_TRUE(server->world.players().empty());
  EXPECT_TRUE(ask("/update/../world.sqlite").is_discarded());
}

TEST_F(Game, bearsWhatIsNoText) {
  // The byte FF occurs in no valid UTF-8 text. The answer must still be readable and hold a token
  // that works for a login.
  auto answer = ask("/cgi-bin/dispatcher?devid=%FF" + std::string(5000, 'x'));
  ASSERT_FALSE(answer["UserToken"].empty());
  Guest guest(*this);
  guest.login(answer["UserToken"]);
}

TEST_F(Game, answersEverybodyWhileSomebodyFloods) {
  Guest flood(*this), guest(*this);
  flood.login(), guest.login();
  for (int i = 0; i < 5000; i++) flood.send(CSGetRanksInfoReq{.nRankType = COMMANDER_POWER_RANKINGS});
  // Sent last, after the 5000 others, so its answer shows that the flood was worked through to the
  // end. The guest has to be answered within a few frames, long before it would be the turn of a
  // single common queue.
  flood.send(CSLockEmailReq());
  server->poll();
  guest.send(CS_HEARTBEAT{.m_iHeartBeat = 7});
  for (int frame = 0; frame < 3; frame++) server->poll();
  EXPECT_TRUE(guest.answer<SC_HEARTBEAT>());
  EXPECT_EQ(flood.answer<SCErrorMsg>()->nErrorCode, BadRequest);  // its turn comes too, also without rules for it
}

TEST_F(Game, doesNotBeginWhenAPortIsTaken) {
  expected = "cannot listen on port";
  TcpServer taken;
  // The server also needs the port after the one it is given, and that is the one already taken.
  LocalServer second(clock, {.data = folder / "second", .port = taken.port() - 1});
  EXPECT_EQ(second.port(), 0);
}

class Accounts : public PlayTest<> {
protected:
  /// Who he is then, and the token that he has; 0 when he is refused.
  int comes(const server::Caller& caller) {
    // tokenFor() writes to token, which replaces the one from the last call. When it refuses,
    // playsBy() is not asked and its reason stays in refusal.
    refusal = world->turn([&] { return tokenFor(*world, caller, token); });
    return refusal ? 0 : playsBy(token, caller.from);
  }
  /// Without asking the dispatcher first.
  int playsBy(const std::string& token, const std::string& from = "") {
    Player* player = nullptr;
    // playerOf() fills in the pointer, which is read only if the turn was not refused.
    refusal = world->turn([&] { return playerOf(*world, token, from, player); });
    return refusal ? 0 : player->pid;
  }
  Refusal wantsANewGame(int who) { return ask(who, CSDelDeviceIDReq{.nServerID = 1}); }
  std::string token;
  Refusal refusal = Fine;
};

TEST_F(Accounts, areFoundByADeviceWhoseClockWasAhead) {
  constexpr int64_t now = 1'800'000'000, month = 30 * 86400;
  auto at = [](int64_t clock) { return keys::keyFor("secret", "here", clock); };
  // The first key is made for a time 30 days ahead, the later ones for earlier times. They must
  // lead to the same player, with the token or without it.
  int who = comes({.key = at(now + month)});
  EXPECT_EQ(comes({.token = token, .key = at(now)}), who);
  EXPECT_EQ(comes({.key = at(now + 86400)}), who);
}

TEST_F(Accounts, areLeftByTheirOwnersOnly) {
  int who = comes({.key = "owner"});
  auto copied = token;
  pass(1);
  ASSERT_EQ(wantsANewGame(who), Fine);  // a thief does, who has copied the token
  EXPECT_NE(comes({.key = "thief"}), who);
  EXPECT_EQ(comes({.token = copied, .key = "thief"}), who);
  wantsANewGame(who);
  // After the wish for a new game the token alone no longer leads to the old one. Together with
  // the owner's key it does, as the next line shows.
  EXPECT_NE(playsBy(copied), who);
  EXPECT_EQ(comes({.token = copied, .key = "owner"}), who);
  EXPECT_NE(comes({.token = copied, .key = "thief"}), who);
  EXPECT_EQ(comes({.key = "owner"}), who);  // what was wanted before is over

  // This time the owner was the last to come before the wish. He gets his new game, and the wish
  // outlasts the closing and opening of the world.
  ASSERT_EQ(wantsANewGame(who), Fine);
  copied = token;
  world.reset(), open();
  int next = comes({.key = "owner"});
  EXPECT_NE(next, who);
  EXPECT_EQ(comes({.token = token, .key = "owner"}), next);
  EXPECT_EQ(comes({.key = "owner"}), next);
  EXPECT_NE(comes({.token = copied, .key = "thief"}), who);  // nobody's
}

TEST_F(Accounts, stayWhereThereIsNoRoomForANewGame) {
  int who = comes({.key = "owner"});
  ASSERT_EQ(wantsANewGame(who), Fine);
  // The wish was granted while there was room, and now there is none. He must get his old game
  // back and not be refused, while a stranger is.
  world->mostPlayers = int(world->players().size());  // somebody was faster
  EXPECT_EQ(comes({.key = "owner"}), who);
  EXPECT_EQ(wantsANewGame(who), ServerFull);
  EXPECT_EQ(comes({.key = "owner"}), who);
  EXPECT_EQ(comes({.key = "another"}), 0);
  EXPECT_EQ(refusal, ServerFull);
}

TEST_F(Accounts, thatWereLeftTakeNobodysPlace) {
  int first = comes({.key = "owner"});
  // Room for one more, yet two get in: with 2 players the limit is 3, the owner's new game is the
  // third, and the friend takes the place of the game that was left. The next one finds no room.
  world->mostPlayers = int(world->players().size()) + 1;
  ASSERT_EQ(wantsANewGame(first), Fine);
  EXPECT_NE(comes({.key = "owner"}), first);
  EXPECT_GT(comes({.key = "friend"}), 0);
  EXPECT_EQ(comes({.key = "another"}), 0);
}

TEST_F(Accounts, ofOneAddressLeaveRoomForOthers) {
  world->mostPlayers = 60;
  // Asks for a thousand tokens without playing. They must not use up the places that are counted
  // below.
  for (int i = 0; i < 1000; i++) world->turn([&] { return tokenFor(*world, {.from = "greedy"}, token); });
  int begun = 0;
  for (int i = 0; i < 100; i++) {
    begun += comes({.key = std::to_string(i), .from = "greedy"}) > 0;
    // The first twenty rounds share one moment, and the next try is refused. From then on a minute
    // passes after each round, so more may begin later.
    EXPECT_TRUE(i != 20 || refusal == TooManyNewcomers);
    clock.advance(i < 20 ? 0 : 60), world->advance();
  }
  // Half of the 60 places, although a hundred have tried and 80 minutes have passed.
  EXPECT_EQ(begun, 30);
  EXPECT_GT(comes({.key = "friend", .from = "elsewhere"}), 0);
}
