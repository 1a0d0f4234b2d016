// What players can do to one another, and to the server, when they do it often or badly.
#include "gen/protocol/alliance.h"
#include "gen/protocol/chat.h"
#include "gen/protocol/commander.h"
#include "gen/protocol/session.h"
#include "server/Alliances.h"
#include "server/Mail.h"
#include "tests/server/Guest.h"
#include "tests/server/Play.h"

class Crowd : public PlayTest<> {
protected:
  // Tells how many of the requests were answered with Fine. The "!" works because Fine is the zero
  // among the refusals.
  template <class R>
  int accepted(int who, const R& request, int times) {
    int count = 0;
    while (times-- > 0) count += !ask(who, request);
    return count;
  }
  // Gets the name by the same request that players use, so a name that is refused fails right
  // here.
  int newcomer(const std::string& name) {
    int who = another().pid;
    EXPECT_EQ(ask(who, CSChangeNameReq{.strName = name}), Fine);
    return who;
  }
  /// The kinds of what lies in his box, and how much of each.
  std::map<int, int> box(int who) {
    std::map<int, int> kinds;
    ask(who, CSPlayerLoginEndReq());
    for (auto& mail : mails(who)) kinds[mail.nType]++;
    return kinds;
  }
};

TEST_F(Crowd, takesNothingFromAnybodyByDoingThingsOften) {
  int leader = newcomer("Deneb"), visitor = newcomer("Vega");
  change(leader, [](Player& player) { player.gain(GAME_RESOURCE_TYPE_RMB, 10000); });
  ASSERT_EQ(ask(leader, CSCreateGangReq{.sName = "Together"}), Fine);
  int alliance = world->find(leader)->basic().nGangID;

  // Of 205 invitations from one alliance to the same player, the first is enough: the others are
  // refused and leave no letters.
  EXPECT_EQ(accepted(leader, CSGangInvitedToToinReq{.nPid = pid}, 205), 1);
  change([](Player& player) {
    for (int i = 0; i < 300; i++) sendMail(player, {.nType = EMAIL_TYPE_FIGHT, .title = "scouted"});
  });
  // Of 300 reports 32 are kept, while the system's letter and the invitation are still there. The
  // limit holds for each kind, so a flood of one kind can't push out another.
  EXPECT_EQ(box(pid), (std::map<int, int>{{EMAIL_TYPE_SYSTEM, 1}, {EMAIL_TYPE_UNION, 1}, {EMAIL_TYPE_FIGHT, 32}}));

  ASSERT_EQ(ask(leader, CSSetGangLeavContentReq{.text = "Meeting tonight", .nGangId = alliance}), Fine);
  const CSSetGangLeavContentReq spam{.text = "a\nb\nc\nd\ne\nf\ng", .nGangId = alliance};
  // The visitor is no member of the alliance, and all hundred requests come at the same moment of
  // the world's clock.
  EXPECT_LE(accepted(visitor, spam, 100), 5);
  EXPECT_EQ(ask(visitor, CSSendChatReq{.nSendType = CHAT_TYPE_WORLD, .strText = "Hello"}), NotNow);  // one mouth
  for (int i = 0; i < 100; i++) pass(3), ask(visitor, spam);
  auto& board = server::alliance(*world, alliance).board;
  // nGangMember is 0 for notes by people from outside. Twenty of them stay, however many are
  // accepted over the 300 seconds above.
  EXPECT_EQ(std::ranges::count(board, 0, &GangLeaveTextItem::nGangMember), 20);
  // The leader's note is older than all of the visitor's, yet it keeps its place: notes from
  // outside don't push out those of members.
  EXPECT_EQ(board[0].text, "Meeting tonight");
  // Six line breaks were sent and one is left, so a note can't fill the board with empty lines.
  EXPECT_EQ(std::ranges::count(board[1].text, '\n'), 1);
}

TEST_F(Crowd, hasNamesThatNobodyElseSeemsToHave) {
  newcomer("Rigel");
  for (auto* free : {"Altair", "李白", "Åsa", "Rigel_2", "Rigel❤️"}) {
    SCOPED_TRACE(free);
    EXPECT_EQ(ask(CSChangeNameReq{.strName = free}), Fine);
    // Renaming costs, so the purse is filled again before the next name.
    change([](Player& player) { player.gain(GAME_RESOURCE_TYPE_RMB, 10000); });
  }
  // Gives the two names in other scripts below something to be mistaken for.
  newcomer("カガロ");
  // Each looks like a name that somebody has, or like one kept for the game: by other case, digits
  // for letters, marks, full width signs, similar characters of another script, or signs put
  // around it.
  for (auto* taken : {"Rigel", "rigel", "R1GEL", "RigeI", "Rigẹl", "Rigeı", "Ｒigel", "Rigel’", "力ガ口",
                      "カカ\u3099ロ", "FleetCommand", "fleet_command", "⭐FleetCommand⭐", "System"}) {
    SCOPED_TRACE(taken);
    EXPECT_EQ(ask(CSChangeNameReq{.strName = taken}), NameTaken);
  }
  // The sign at the end has no width and can't be seen, so this is refused as a bad name, not as a
  // taken one.
  EXPECT_EQ(ask(CSChangeNameReq{.strName = "Rigel\u200B"}), BadName);
  // The face of the official sender is refused just as its name is.
  EXPECT_EQ(ask(CSRepairIconReq{.nIcon = headOfFleetCommand}), BadInput);
  for (auto& [taken, isTag] : {std::pair{"FleetCommand", 0}, {"Quiet_Riot", 0}, {"0RB", 1}}) {
    ask(CSGangCheckDunNameReq{.nType = isTag, .strName = taken});
    EXPECT_EQ(heard<SCGangCheckDunNameResp>()->nOK, 2) << taken;
  }
  ask(CSSearchPlayerReq{.strName = "RIG", .nSearchCnt = 5});
  auto& found = heard<SCSearchPlayerResp>()->list.vResult;
  EXPECT_TRUE(std::ranges::count(found, "Rigel", &PlayerSearchInfo::strName));
}

TEST_F(Game, letsNewPlayersInAFewAtATime) {
  auto ask = [this] { return this->ask("/cgi-bin/dispatcher?fun=getserip&token="); };
  // Asking alone uses up no place: after 300 questions, the ten logins below still get in.
  for (int i = 0; i < 300; i++) ASSERT_TRUE(ask().contains("UserToken"));  // who only asks takes nobody's place
  for (int i = 0; i < 10; i++) Guest(*this).login();
  EXPECT_TRUE(std::string(ask()["msg"]).find("in a minute") != std::string::npos);
  clock.advance(200);
  Guest(*this).login();
  // Ten logins and one more after the wait make 11 players, so the world is exactly full, and the
  // answer differs from the one that asks for patience.
  server->world.mostPlayers = 11;
  EXPECT_TRUE(std::string(ask()["msg"]).find("no new players") != std::string::npos);
}

TEST_F(Game, keepsTheDoorOpenWhileStrangersStandInIt) {
  auto port = int(ask("/cgi-bin/dispatcher?token=")["ServerPort"]);
  std::vector<std::unique_ptr<TcpSocket>> silent;
  // Each round adds one silent connection to each of the two ports, 400 in the end, and polls
  // between them, so the server has to deal with them as they come.
  for (int i = 0; i < 200; i++) {
    for (int to : {port, server->port()}) silent.push_back(std::make_unique<TcpSocket>("127.0.0.1", to));
    std::string nothing;
    for (auto& socket : silent) socket->poll(nothing);
    server->poll();
  }
  Guest guest(*this);
  guest.login();
  EXPECT_TRUE(guest.data.stData.stBasic.pid);
  expected = "nobody knows command";
  Guest mad(*this);
  mad.connect();
  std::string junk;
  // The length is given because the bytes hold zeros: without it the string would end at the first
  // one and be empty.
  for (int i = 0; i < 1000; i++) junk += std::string("\0\x0A\0\0\x27\x0F\0\0\0\0", 10);
  mad.sendBytes(junk);
  for (int i = 0; i < 5; i++) mad.poll();
  EXPECT_TRUE(mad.isClosed());
}

/// Notes when players go.
class Door : public Game {
protected:
  // The rules are shared by the whole program and hold a pointer to this object, so the destructor
  // has to take them out again.
  Door() {
    RuleBook::all().goes.push_back([this](Player& player) { went[player.pid] = player.now(); });
    RuleBook::all().days.push_back([this](Player& player) { playsAtMidnight |= player.world.isHere(player.pid); });
  }
  ~Door() override {
    // The server goes first: its end can still call the rules above, which write into members of
    // this object.
    server.reset();
    RuleBook::all() = before;
  }
  // Copied before the constructor's body runs, so it holds the rules without the two that are
  // added there.
  const RuleBook before = RuleBook::all();
  std::map<int, int64_t> went;
  bool playsAtMidnight = false;
};

/// One connection that logs a second player in: the first one has gone.
TEST_F(Door, knowsWhoHasLeftForAnother) {
  Guest first(*this), second(*this);
  first.login(), second.login();
  int pid = first.data.stData.stBasic.pid;
  first.send(CSAccountLoginReq{.nProtoVer = SERVER_PROTO_VERSION, .sToken = second.token});
  ASSERT_TRUE(first.answer<SCUserData>());
  EXPECT_FALSE(server->world.isHere(pid));
  EXPECT_TRUE(went.contains(pid));
}

/// The program is killed, and the machine sleeps: in both cases the player had gone, and that is when he went.
TEST_F(Door, knowsWhoHasGoneWithoutAWord) {
  Guest guest(*this);
  guest.login();
  int pid = guest.data.stData.stBasic.pid;
  int64_t then = server->world.now();
  auto left = folder.string() + "-left";
  // The copy is the folder as a killed program would leave it. The orderly end below may write
  // more, so the copy takes the folder's place afterwards.
  std::filesystem::copy(folder, left, std::filesystem::copy_options::recursive);
  server.reset();
  // The orderly end may have noted him as gone, which would hide whether the new start does.
  went.clear();
  std::filesystem::remove_all(folder);
  std::filesystem::rename(left, folder);
  clock.advance(5 * 86400);
  start();
  // The time of his leaving is the last moment that the old server knew, not that of the start
  // five days later.
  EXPECT_EQ(went[pid], then);

  guest.login(guest.token);
  EXPECT_TRUE(server->world.isHere(pid));
  then = server->world.now();
  clock.advance(14 * 86400);
  server->poll();
  EXPECT_EQ(went[pid], then);
  // Fourteen midnights pass in one poll, and he must count as gone before the first of them,
  // though his connection is still open.
  EXPECT_FALSE(playsAtMidnight);
  EXPECT_TRUE(server->world.isHere(pid));       // until his client turns out to be silent
  auto told = guest.answer<SCWeakLoginData>();  // his clock stood still
  ASSERT_TRUE(told);
  EXPECT_EQ(told->stData.stBasic.nTimeStamp, server->world.now());
}
