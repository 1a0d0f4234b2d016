/*
 * Drives a network session against a server end in the same process, through connecting, waiting
 * for answers, heartbeats, time limits, lost connections and handlers that misbehave. Records come
 * to the session either over the loopback, which needs steps until they arrive, or straight
 * through receive(), which takes effect at once. What the session wants from the game goes through
 * hooks that the fixture records in its fields. Time passes only where a test advances the clock,
 * so limits are checked to the second without waiting for them.
 */
#include "gen/protocol/session.h"
#include "engine/core/Files.h"
#include "gen/protocol/alliance.h"
#include "gen/protocol/battle.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/items.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "src/framework/EventMgr.h"
#include "tests/protocol/Peer.h"

/// A session with a peer on the loopback. The clock only moves by hand.
class Session : public testing::Test, public Owner {
protected:
  Session() {
    files().setRoots({}, ".");
    setGameClock(clock);
    eventMgr = std::make_unique<EventMgr>();
    session->hooks = {.facts = [this] { return facts; },
                      .showWaiting =
                          [this](bool on) {
                            // The hook may be called only when the state changes; being told the
                            // same twice fails the test.
                            EXPECT_NE(waiting, on);
                            waiting = on;
                          },
                      .connectionLost = [this] { messages++; },
                      .serverTime = [this](int32_t time, double late) { serverTime = time, beatLate = late; },
                      .missionFailed = [this] { missionsFailed++; }};
    // The hook hands out these facts anew at each call, so a test can change them while the
    // session runs.
    facts = {.serverIp = "127.0.0.1",
             .GamePort = peer.port(),
             .userToken = "token",
             .hasSnapshot = true,
             .needReconncet = true};
  }
  ~Session() override {
    // The session goes first, while the event manager it reports to still exists. The manager is
    // global and would otherwise keep listeners that refer to this test.
    session.reset();
    eventMgr.reset();
  }
  void step() {
    // A handler may destroy the session, and the steps go on for the peer.
    if (session) session->update();
    peer.poll();
  }
  template <class Condition>
  void until(const Condition& condition) {
    ASSERT_TRUE(soon(condition, [this] { step(); }));
  }
  void connect() {
    // Counts from the present number, so that a second call waits for a new connection and not for
    // the one that is there. Both ends must be ready before a test may speak through the peer.
    int before = peer.connections;
    session->onSocketConnectClicked("127.0.0.1", peer.port(), Callback<>(this, [this] { opened++; }));
    until([&] { return peer.connections > before && session->isConnected(); });
  }

  Warnings warnings;
  ManualClock clock;
  Peer peer;
  std::unique_ptr<NetworkManager> session = std::make_unique<NetworkManager>();
  SessionHooks::Facts facts;
  bool waiting = false;
  int opened = 0, messages = 0, serverTime = 0, missionsFailed = 0;
  double beatLate = 0;
};

TEST_F(Session, bringsRecordsToThoseWhoListen) {
  connect();
  EXPECT_EQ(opened, 1);
  int country = 0, beats = 0;
  eventMgr->addEventListener(
      onSCSetCountryResp, this, [&](const SCSetCountryResp& r) { country += r.country == "US"; }, "Screen");
  eventMgr->addEventListener(onSC_HEARTBEAT, this, [&] { beats++; });
  peer.say(SCSetCountryResp{.country = "US"});
  peer.say(SC_HEARTBEAT{.nTimeStamp = 99});
  // The heartbeat was sent last, so once its time has come through, the country has been delivered
  // too.
  until([&] { return serverTime == 99; });
  EXPECT_EQ(country, 1);
  EXPECT_EQ(beats, 0);  // the session's own
  eventMgr->removeEventListenersByTag("Screen");
  session->receive(SCSetCountryResp{.country = "US"});
  EXPECT_EQ(country, 1);
}

TEST_F(Session, coversTheScreenUntilTheAwaitedAnswer) {
  connect();
  std::string order;
  eventMgr->addEventListener(onSCOnBuildingLeveup, this,
                             [&] { order += waiting ? "push under the overlay, " : "push, "; });
  eventMgr->addEventListener(onSCShoppingResp, this,
                             [&] { order += waiting ? "answer under the overlay, " : "answer, "; });
  EXPECT_TRUE(session->send2Socket(CSShoppingReq{}));
  session->receive(SCOnBuildingLeveup{});
  session->receive(SCShoppingResp{});
  session->receive(SCOnBuildingLeveup{});
  // The overlay lifts before the listeners of the awaited answer run, so they may raise it again.
  // A record that answers nothing leaves it up.
  EXPECT_EQ(order, "push under the overlay, answer, push, ");

  session->send2Socket(CSShoppingReq{});
  session->send2Socket(CSJoinGangReq{});  // takes the wait over
  // The overlay waits for the latest request that raised it, so the answer to the earlier one
  // changes nothing.
  session->receive(SCShoppingResp{});
  EXPECT_TRUE(waiting);
  session->receive(SCJoinGangResp{});
  EXPECT_FALSE(waiting);

  session->send2Socket(CSJoinGangReq{});
  session->receive(SCErrorMsg{.sError = "no"});
  EXPECT_FALSE(waiting);

  session->send2Socket(CSJoinGangReq{});
  session->receive(Packet(SCJoinGangResp::type, nullptr));  // an answer that could not be read
  EXPECT_FALSE(waiting);
  // This request runs without the overlay, though it too has an answer.
  session->send2Socket(CSBudLevelUpReq{});
  EXPECT_FALSE(waiting);
}

/// On a slow line the beats are late too. What a server writes into them is its own affair.
TEST_F(Session, givesUpWhatABeatHasOvertaken) {
  connect();
  std::vector<std::string> refusals;
  eventMgr->addEventListener(onSCErrorMsg, this, [&](const SCErrorMsg& e) {
    EXPECT_EQ(e.nErrorCode, NetworkManager::noAnswer);
    refusals.push_back(session->refused<CSHavestResReq>() ? "harvest" : e.sError);
    EXPECT_TRUE(session->refused<CSHavestResReq>() == nullptr || e.sError.empty());  // nobody waits for it
  });
  until([&] { return peer.count<CS_HEARTBEAT>() == 1; });
  // Answers are matched to beats by their order. The number in this one is far from anything the
  // session sent and must not matter.
  auto beat = [this] { session->receive(SC_HEARTBEAT{.m_iHeartBeat = 2'000'000'000}); };
  session->send2Socket(CSJoinGangReq{});
  session->send2Socket(CSHavestResReq{.nPos = 1});
  for (int beats = 2; beats <= 4; beats++) {  // after 5, 10 and 15 seconds
    clock.advance(5);
    until([&] { return peer.count<CS_HEARTBEAT>() == beats; });
  }
  // The beats left at 0, 5, 10 and 15 seconds, so the third answer belongs to the one of second 10
  // and is 5 seconds late. It does not yet give up the requests, which were sent just after the
  // first beat; the answer to the beat of second 15 does.
  for (int answer = 1; answer <= 3; answer++) beat();
  EXPECT_EQ(beatLate, 5);
  EXPECT_TRUE(waiting);
  // The same request is refused while its answer is outstanding, and accepted again once it has
  // been given up.
  EXPECT_FALSE(session->send2Socket(CSHavestResReq{.nPos = 1}));
  beat();
  EXPECT_FALSE(waiting);
  EXPECT_EQ(refusals, (std::vector<std::string>{"The server has not answered.", "harvest"}));
  // Giving up is logged, and taking the warning here keeps the guard from failing the test.
  EXPECT_NE(warnings.take().find("no answer to CSJoinGangReq"), std::string::npos);
  EXPECT_TRUE(session->send2Socket(CSHavestResReq{.nPos = 1}));
}

TEST_F(Session, refusesTheOrderWhoseTurnItIs) {
  connect();
  std::vector<int> places;
  eventMgr->addEventListener(onSCErrorMsg, this, [&] {
    auto* upgrade = session->refused<CSBudLevelUpReq>();
    places.push_back(upgrade ? upgrade->nPos : 0);
  });
  for (int place : {1, 2}) session->send2Socket(CSBudLevelUpReq{.nPos = place});
  session->send2Socket(CSJoinGangReq{});
  // An answer settles the oldest request of its kind, place 1. The error then falls to the oldest
  // one left, place 2, and not to the join request that was sent last.
  session->receive(SCBudLevelUpResp{});
  session->receive(SCErrorMsg{.sError = "no"});
  EXPECT_FALSE(waiting);  // whichever was refused
  EXPECT_FALSE(session->send2Socket(CSJoinGangReq{}));
  // The first of these falls to the join request and the second finds nothing outstanding. The
  // listener notes 0 both times.
  for (int more = 0; more < 2; more++) session->receive(SCErrorMsg{.sError = "no"});
  EXPECT_EQ(places, (std::vector{2, 0, 0}));
}

/// Whoever changes his mind twice wants what he wanted first. Whoever taps three things wants each of them once.
TEST_F(Session, sendsAgainWhatCountsAgain) {
  connect();
  // True only if all three were sent, as the chain stops at the first refusal.
  auto asks = [this](auto a, auto b) {
    return session->send2Socket(a) && session->send2Socket(b) && session->send2Socket(a);
  };
  // A question is compared with the last one asked, so Iron may follow Moon but not Iron. An order
  // such as a purchase is compared with all that are outstanding, so 1, 2, 1 is refused.
  EXPECT_TRUE(asks(CSSearchGangReq{.sName = "Iron"}, CSSearchGangReq{.sName = "Moon"}));
  EXPECT_FALSE(session->send2Socket(CSSearchGangReq{.sName = "Iron"}));
  EXPECT_TRUE(asks(CSModifyGangJoinConReq{.bTurnOnJoinCond = 1}, CSModifyGangJoinConReq{}));
  EXPECT_TRUE(asks(CSLoadRMapReq{.nPos = 1}, CSLoadRMapReq{.nPos = 2}));  // or the map would show what is elsewhere
  EXPECT_FALSE(asks(CSShoppingItemReq{.nItemId = 1}, CSShoppingItemReq{.nItemId = 2}));
  EXPECT_FALSE(asks(CSBldDirectLevelupReq{.nPos = 1}, CSBldDirectLevelupReq{.nPos = 2}));

  int lists = 0, changes = 0;
  eventMgr->addEventListener(onSCSearchGangResp, this, [&] { lists++; });
  eventMgr->addEventListener(onSCModifyGangJoinConResp, this, [&] { changes++; });
  // Three questions and three changes are outstanding. Answers to questions that a later one has
  // replaced are swallowed, so the lists reach the listener once, while each change is reported.
  for (int answer = 0; answer < 3; answer++) {
    EXPECT_EQ(lists, 0);  // the last question's answer is still to come
    session->receive(SCSearchGangResp{});
    session->receive(SCModifyGangJoinConResp{});
  }
  EXPECT_EQ(lists, 1);
  EXPECT_EQ(changes, 3);
}

/// The game's own server answers sooner than a finger taps again.
TEST_F(Session, nobodyPaysForADoubleTapHoweverQuickTheAnswer) {
  connect();
  auto use = [this] { return session->send2Socket(CSUseItemReq{.nItemID = 31001, .nCnt = 1}); };
  EXPECT_TRUE(use());
  session->receive(SCUseItemResp{});
  // The answer has come, yet the same order stays barred for a moment: still at 0.15 seconds, no
  // longer at 0.3. The request for details below costs nothing and is free at once.
  clock.advance(.15);
  EXPECT_FALSE(use());
  clock.advance(.15);
  EXPECT_TRUE(use());

  EXPECT_TRUE(session->send2Socket(CSRMapResDetailReq{.nPos = 1}));
  session->receive(SCRMapResDetailResp{});
  EXPECT_TRUE(session->send2Socket(CSRMapResDetailReq{.nPos = 1}));
}

TEST_F(Session, beatsEveryFiveSecondsWhateverElseTravels) {
  connect();
  for (int second = 0; second < 12; second++) {
    session->send2Socket(CSLeaveRMap{.nOk = 1});
    until([&] { return peer.count<CSLeaveRMap>() == second + 1; });
    // The first beat goes out on connecting, and the next are due at seconds 5 and 10, which makes
    // 1, 2 and 3. The requests in between must not put them off.
    EXPECT_EQ(peer.count<CS_HEARTBEAT>(), 1 + second / 5);
    clock.advance(1);
  }
  EXPECT_EQ(peer.received.at(0).as<CS_HEARTBEAT>()->m_iHeartBeat, 1'700'000'000);
}

TEST_F(Session, mendsACutSilentlyWithTheShortLoginAndTheHeldRequest) {
  connect();
  session->needSendMsg = CSDunResultReq{.nDunID = 7};
  session->send2Socket(CSJoinGangReq{});
  until([&] { return peer.count<CSJoinGangReq>() == 1; });
  // Leaves only what comes over the new connection, so that the indices below show its order.
  peer.received.clear();
  peer.cut();
  // The held request follows right behind the short login, before the server has answered that,
  // and is then forgotten.
  until([&] { return peer.count<CSDunResultReq>() == 1; });
  EXPECT_EQ(peer.received.at(0).as<CSWeakLoginReq>()->sToken, "token");
  EXPECT_EQ(peer.received.at(0).as<CSWeakLoginReq>()->nProtoVer, 1001);
  EXPECT_EQ(peer.received.at(1).as<CSDunResultReq>()->nDunID, 7);
  EXPECT_FALSE(session->needSendMsg);
  EXPECT_TRUE(waiting);  // for the short login
  peer.say(SCWeakLoginData{});
  until([&] { return !waiting; });
  EXPECT_EQ(messages, 0);
  EXPECT_EQ(missionsFailed, 1);
}

TEST_F(Session, losesAServerThatHasSaidNothingForTwentySeconds) {
  connect();
  session->send2Socket(CSJoinGangReq{});
  clock.advance(600);  // the program was frozen, and not the server
  // The jump of 600 seconds must not count as silence. The last step in this loop comes 19 seconds
  // after it and the one below 21, so the limit is passed between them.
  for (int second = 0; second < 20; second++, clock.advance(1)) step();
  EXPECT_TRUE(waiting);
  clock.advance(1);
  step();
  EXPECT_FALSE(waiting);
  until([&] { return peer.count<CSWeakLoginReq>() == 1; });
  EXPECT_EQ(peer.connections, 2);
}

TEST_F(Session, tellsThePlayerAfterTheThirdLossInARow) {
  connect();
  int tries = 0;
  // Stands in for the way the session opens sockets, to count its attempts.
  session->connect = [&](auto& host, int port) {
    tries++;
    return std::make_unique<TcpSocket>(host, port);
  };
  peer.refuse();
  auto told = [&](int times) {
    until([&] {
      // The condition runs after each step, so the clock moves on by a tenth of a second per
      // frame.
      clock.advance(.1);
      return messages == times;
    });
  };
  double before = clock.seconds();
  told(1);
  EXPECT_GT(clock.seconds() - before, 4);  // a network that changes needs a moment
  // The cut is the first loss, and two failed attempts make three.
  EXPECT_EQ(tries, 2);
  EXPECT_FALSE(session->send2Socket(CSLeaveRMap{}));  // one more try for whoever goes on playing
  EXPECT_EQ(tries, 3);
  // From here on a request starts no further attempt; the one already under way ends in the second
  // message.
  facts.interrupted = true;
  told(2);
  EXPECT_FALSE(session->send2Socket(CSLeaveRMap{}));
  EXPECT_EQ(messages, 2);  // a scene may be changing: he is told in the next frame
  step();
  EXPECT_EQ(messages, 3);
  EXPECT_EQ(tries, 3);
}

TEST_F(Session, givesUpOnAServerThatOpensAndClosesAtOnce) {
  connect();
  peer.cut();
  until([&] {
    // Cuts each new connection as soon as it is accepted. Merely opening must not reset the count
    // of losses, or the session would try for ever.
    peer.cut();
    return messages == 1;
  });
  EXPECT_LE(peer.connections, 3);
}

TEST_F(Session, tellsThePlayerAtOnceWhileTheLoginIsShown) {
  connect();
  // With this fact off there is no second attempt, and the message comes without the clock moving.
  facts.needReconncet = false;
  peer.cut();
  until([&] { return messages == 1; });
  EXPECT_EQ(peer.connections, 1);
}

TEST_F(Session, dropsRequestsWhileItConnectsAndAfterItsOwnClose) {
  session->send2Socket(CSLeaveRMap{});
  session->onSocketConnectClicked("localhost", peer.port());
  // A refused request must not raise the overlay either, since no answer would come to lift it.
  EXPECT_FALSE(session->send2Socket(CSJoinGangReq{}));
  EXPECT_FALSE(waiting);
  until([&] { return session->isConnected(); });
  session->close();
  EXPECT_FALSE(session->send2Socket(CSLeaveRMap{}));
  // A hundred seconds are enough to bring out a delayed attempt or a time limit. A close of one's
  // own must lead to neither, nor to a message.
  for (int i = 0; i < 100; i++, clock.advance(1)) step();
  EXPECT_EQ(messages + peer.count<CSLeaveRMap>() + peer.count<CSJoinGangReq>(), 0);
  EXPECT_EQ(peer.connections, 1);
}

TEST_F(Session, reconnectsForWhoeverCannotWait) {
  connect();
  bool back = false;
  Callback<> then(this, [&] { back = true; });
  session->reconnect(then);  // connected: nothing to do
  facts.needReconncet = false;
  peer.cut();
  until([&] { return messages == 1; });
  // The first call found a connection and did nothing, so its callback has not run.
  EXPECT_FALSE(back);
  // An explicit call connects even though the facts forbid it after a loss, and sends the short
  // login.
  session->reconnect(then);
  until([&] { return peer.count<CSWeakLoginReq>() == 1; });
  EXPECT_TRUE(back);
}

TEST_F(Session, survivesWhatHandlersDo) {
  connect();
  int after = 0;
  eventMgr->addEventListener(onSCJoinGangResp, this, [&] { after++; });

  eventMgr->addEventListener(onNotifyCloseClient, this, [&] { throw std::runtime_error("oops"); });
  // Both packets go out in one piece, so the second may already be parsed when the first one's
  // handler throws. It must still arrive.
  peer.say(PacketBuffer::createPacket(NotifyCloseClient{}) + PacketBuffer::createPacket(SCJoinGangResp{}));
  until([&] { return after == 1; });
  EXPECT_NE(warnings.take().find("oops"), std::string::npos);

  // Connecting from inside a handler updates the session again while it is still delivering. The
  // join answer behind it belongs to the old connection and must not reach its listener, so the
  // count stays at 1.
  eventMgr->addEventListener(onSCEnterServerResp, this, [&] { connect(); });  // what the old server said next is void
  peer.say(PacketBuffer::createPacket(SCEnterServerResp{}) + PacketBuffer::createPacket(SCJoinGangResp{}));
  until([&] { return opened == 2; });
  peer.say(SCQuitGangResp{});
  EXPECT_EQ(after, 1);

  // The session is destroyed while it delivers a packet, and must not touch itself or the packets
  // behind it afterwards.
  eventMgr->addEventListener(onSCQuitGangResp, this, [&] { session.reset(); });
  peer.say(PacketBuffer::createPacket(SCQuitGangResp{}) + PacketBuffer::createPacket(SCJoinGangResp{}));
  until([&] { return !session; });
  EXPECT_EQ(after, 1);
}
