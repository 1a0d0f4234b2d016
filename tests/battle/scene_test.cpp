/*
 * Plays battles in their scene while the test takes the part of the server. open() starts a battle
 * on a clean connection, the test hands in an answer early, late, twice or not at all, and the
 * helpers wait in play time for the end and the result. told() then shows what the client
 * reported, and leave() checks the way home. Two verdicts meet here: the client's own battle, and
 * the outcome from the server, which decides when a battle is skipped and what it brings.
 */
#include "gen/protocol/alliance.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/battle.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/commander.h"
#include "gen/protocol/items.h"
#include "gen/protocol/map.h"
#include "gen/protocol/session.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/GlobalVar.h"
#include "src/app/HandOver.h"
#include "tests/Client.h"
#include "tests/FullBase.h"

/// Battles as a player goes through them, whatever the server and the connection do.
class BattleScenes : public Client {
protected:
  static constexpr int level = 110101;
  // The first fleet wins the level when it is played out, the second loses it.
  const std::map<int, int> strong{{90000041, 150}, {90000043, 150}}, weak{{90000001, 1}};

  BattleScenes() {
    store().initPlayerData(fullBase());
    GlobalVar->needReconncet = true;
    // With the flag off, the button to skip stays hidden, and most tests here need it.
    GlobalVar->checkGuideFlag = true;
    sent.clear();
  }
  // Its loss and rewards are fixed, so a test can tell what a screen takes from here and what from
  // the battle that was played.
  static DunResultInfo outcome(bool won = true) {
    return {.nDunID = level, .stReword = {.vReward = {{1, 400}, {4, 3}}}, .nLoss = 6, .nEnemyNum = 330, .nSrvWin = won};
  }
  void open(const std::map<int, int>& fleet, int where = level) {
    reconnect();  // nothing is under way any more
    // Clears what the reconnect has sent, so that told() and the counts begin with this battle.
    sent.clear();
    levelMgr->openDun(where, fleet);
  }
  static bool fighting() { return director->scene()->name == "BattleScene"; }
  // Finds the button also while it is hidden, since callers ask whether it is visible. Call it
  // only during a battle: elsewhere it throws.
  static Node& skipButton() {
    for (auto& part : director->scene()->children())
      if (auto* button = part->child("Button_skip")) return *button;
    throw std::runtime_error("no skip button");
  }
  // Plays in steps of .1 s and asks before each one, so a condition that already holds costs no
  // time. The seconds are those of the game.
  bool until(const std::function<bool()>& done, float seconds = 90) {
    for (; seconds > 0 && !done(); seconds -= .1f) play(.1f);
    return done();
  }
  bool result() {
    return until([this] { return top() == "BattleResultLayer"; }, 5);
  }
  // The button to skip goes away when the battle is over. The time after that lets the result come
  // up if the outcome is known; the return value only says that the battle ended.
  bool playedOut() {
    bool over = until([] { return !skipButton().visible; });
    play(2.5f);
    return over;
  }
  // One entry for each report, so Wins{1} means both a victory and a single report.
  std::vector<int> told() {
    std::vector<int> wins;
    for (auto& packet : sent)
      if (auto* report = packet.as<CSReportDunResultReq>()) wins.push_back(report->bWin);
    return wins;
  }
  void leave() {
    play(2);
    tap("Panel_next");
    EXPECT_FALSE(fighting());
    EXPECT_TRUE(handOver.isBattleBack);
  }
};
using Wins = std::vector<int>;

TEST_F(BattleScenes, areToldOnceWheneverTheOutcomeComes) {
  for (bool late : {false, true}) {
    open(strong);
    if (!late) networkManager->receive(SCOpenDungeonResp{outcome()});
    EXPECT_TRUE(playedOut());
    // Without the server's outcome the result has to wait, even though the battle is over.
    EXPECT_EQ(top() == "BattleResultLayer", !late);
    networkManager->receive(SCDunResultResp{outcome()});
    EXPECT_TRUE(result());
    // A repeated outcome must not lead to a second report.
    networkManager->receive(SCDunResultResp{outcome()});
    play(2);
    EXPECT_EQ(told(), Wins{1});
    EXPECT_FALSE(networkManager->needSendMsg);  // a reconnect would fight it again
    EXPECT_EQ(text("Panel_result/Image_res/Panel_property_bar/num_crystal"), "400");
    // Both stacks of 150 together.
    EXPECT_EQ(text("Panel_result/Panel_info/Image_self_fleet/fleet_num"), "300");
    leave();
  }
}

TEST_F(BattleScenes, areSkippedAtAnyMoment) {
  // The taps come .7, 1.7 and 9.7 s after the start. The first two are remembered until the fleets
  // are there, and only the last shows the result within .3 s.
  for (float moment : {0.f, 1.f, 9.f})
    for (bool won : {true, false}) {
      open(strong);
      play(.7f + moment);
      networkManager->receive(SCOpenDungeonResp{outcome(won)});
      tap(skipButton());
      play(.3f);
      EXPECT_EQ(top() == "BattleResultLayer", moment > 3) << "the fleets arrive first";
      EXPECT_TRUE(result());
      // The strong fleet would win if played out. A skipped battle reports what the server said
      // instead.
      EXPECT_EQ(told(), Wins{won});
      EXPECT_EQ(at("Panel_result/Panel_win_nostar").visible, won);
      EXPECT_EQ(at("Panel_result/Panel_getitems").visible, won);
      leave();
    }
}

TEST_F(BattleScenes, openNoLevelThatTheServerKeepsClosed) {
  levelMgr->_curDunID = level;
  for (bool counts : {false, true}) {
    open(strong);
    networkManager->receive(SCOpenDungeonResp{outcome(counts)});
    EXPECT_TRUE(playedOut());
    EXPECT_TRUE(result());
    EXPECT_EQ(told(), Wins{1});
    // The battle is won and reported as such both times, but the next level opens only if the
    // server counts it: 110101 stays or becomes 110102.
    EXPECT_EQ(levelMgr->_curDunID, level + counts);
    leave();
  }
}

TEST_F(BattleScenes, endWithWhatTheyHaveBroughtAndCost) {
  for (bool won : {true, false}) {
    open(strong);
    auto told = outcome(won);
    told.stReword.vReward.push_back({GAME_RESOURCE_TYPE_ANTIMASTER, 50});
    networkManager->receive(SCOpenDungeonResp{told});
    play(1);
    tap(skipButton());
    EXPECT_TRUE(result());
    const std::string bar = "Panel_result/Image_res/Panel_property_bar/";
    // A defeat brings nothing, even if the outcome lists rewards.
    EXPECT_EQ(text(bar + "num_crystal"), won ? "400" : "0");
    EXPECT_EQ(text(bar + "num_elec"), "0");
    EXPECT_FALSE(at(bar + "num_antimatter").visible) << "the base cannot use it yet";
    EXPECT_EQ(text("Panel_result/Panel_info/Image_circle/Text_loss_num"), "-6%");
    play(2);
    shot(won ? "result_won" : "result_lost");
    leave();
  }
}

TEST_F(BattleScenes, tellTheLossesInWords) {
  struct {
    std::map<int, int> fleet;
    bool skipped;
    std::string words;
  } cases[] = {
      {{{90000074, 400}}, false, "3 ships fell. All of them were patched up on the way home."},
      {weak, true, "1 ship fell. It was patched up on the way home."},
      {{{90000001, 100}}, true, "100 ships fell. 98 were patched up on the way home, 2 need repair."},
  };
  for (auto& [fleet, skipped, words] : cases) {
    open(fleet);
    // Only the first fleet wins. All three outcomes carry a loss of 6, so the 3, 1 and 100 in the
    // words must come from the battle itself.
    networkManager->receive(SCOpenDungeonResp{outcome(fleet.contains(90000074))});
    if (skipped) play(1), tap(skipButton());
    else EXPECT_TRUE(playedOut());
    EXPECT_TRUE(result());
    EXPECT_EQ(text("Panel_result/Panel_info/Text_losses"), words);
    leave();
  }
}

TEST_F(BattleScenes, tellWhyTheyAreLost) {
  constexpr int quietHound = 110110, pike = 90000002, ember = 90000004;
  for (auto& [fleet, words] : std::map<std::map<int, int>, std::string>{
           {{{pike, 10}, {ember, 10}}, " enemies were left. It takes more ships, or better ones."},
           {{{pike, 500}, {ember, 10}}, "Your destroyers were in the way."}}) {
    open(fleet, quietHound);
    // No victory is set, so this outcome is a defeat.
    networkManager->receive(SCOpenDungeonResp{{.nDunID = quietHound}});
    play(4), tap(skipButton());
    EXPECT_TRUE(result());
    // The first text begins with a number of enemies that is left open here, so only its end is
    // compared.
    EXPECT_TRUE(text("Panel_result/Text_why").ends_with(words)) << text("Panel_result/Text_why");
    shot("result_why");
    leave();
  }
}

TEST_F(BattleScenes, areSkippedOnceTheConnectionIsBack) {
  open(strong);
  play(4);
  networkManager->close();
  director->tap(skipButton().worldBox().centre());
  director->tap(skipButton().worldBox().centre());
  play(1);
  EXPECT_EQ(sentOf<CSDunResultReq>(), 2);  // it was asked for again
  EXPECT_FALSE(skipButton().visible);
  networkManager->receive(SCDunResultResp{outcome()});
  EXPECT_TRUE(result());
  EXPECT_EQ(told(), Wins{1});
}

TEST_F(BattleScenes, leadHomeWithoutAnOutcome) {
  open(strong);
  EXPECT_TRUE(playedOut());
  // The battle is over, but the scene still waits for the outcome. Only after a while does it give
  // up and go home, with a notice and without a report.
  EXPECT_TRUE(fighting());
  EXPECT_TRUE(until([] { return !fighting(); }, 20));
  EXPECT_EQ(top(), "NoticeLayer");
  EXPECT_FALSE(networkManager->needSendMsg);
  EXPECT_EQ(told(), Wins{});
}

TEST_F(BattleScenes, leadHomeWhenTheServerRefuses) {
  open(strong);
  play(1);
  networkManager->receive(SCErrorMsg{.sError = "Not enough energy"});
  // A second refusal arrives while the first is already leading home and must change nothing.
  networkManager->receive(SCErrorMsg{.sError = "Not enough energy"});
  EXPECT_TRUE(until([] { return !fighting(); }, 3));
  EXPECT_TRUE(handOver.isBattleBack);
}

/// An answer that was long on its way finds the player here.
TEST_F(BattleScenes, goOnWhateverElseArrives) {
  // Not open() here: the request to level up has to be under way before the battle's own. The
  // first error below then belongs to that request and must not end the battle.
  reconnect();
  networkManager->send2Socket(CSBudLevelUpReq{.nPos = 1});
  levelMgr->openDun(level, strong);
  play(1);
  networkManager->receive(SCErrorMsg{.sError = "Not enough crystal"});
  networkManager->receive(SCOtherCommanderInfoResp{.pid = 5});
  networkManager->receive(SCGangBossPosResp{.nPos = 1230046, .nBossPos = 1230047});
  networkManager->receive(SCPushAddTroop{.stTroop = {.nID = 55, .nAllTime = 100}});
  networkManager->receive(SCGooglePlayFahuoResp{.strErr = "Not paid"});
  networkManager->receive(CSGangCDNotify{.info = {.nCDType = CDFUN_TYPE_REPAIR, .strName = "Ironclaw"}});
  networkManager->receive(SCCreateGangResp{.nOK = 1});
  networkManager->receive(SCPlayerInfoChange{.vItems = {{GANGID_CHANGE, 0, 9}}});
  play(3);
  EXPECT_TRUE(fighting());
  // None of these messages may put a view over the battle.
  EXPECT_EQ(top(), "");
  networkManager->receive(SCOpenDungeonResp{outcome()});
  tap(skipButton());
  EXPECT_TRUE(result());
  utils::clearViews();  // whatever has closed it
  play(.1f);
  EXPECT_FALSE(fighting());
  EXPECT_EQ(handOver.untold.size(), 3u);  // of his purchase, his helper and his alliance he is told at the base
}

TEST_F(BattleScenes, waitForTheAnswerToALostConnection) {
  // Fails at every poll, so no attempt to reconnect can succeed.
  struct Dead : Connection {
    void send(std::string_view) override {}
    State poll(std::string&) override { return Failed; }
  };
  open(strong);
  play(5);
  networkManager->connect = [](auto&, int) { return std::make_unique<Dead>(); };
  networkManager->onSocketConnectClicked("", 0);
  // Far longer than a battle waits for its outcome on a working connection. Here the player is
  // asked and the scene stays.
  play(60);
  EXPECT_EQ(top(), "MessageBoxView");
  EXPECT_TRUE(fighting());
}

TEST_F(BattleScenes, endWithWhateverFleet) {
  expected = "anim error";
  struct {
    std::map<int, int> fleet;
    // What the played battle reports. The server sends a victory each time, yet the empty and the
    // weak fleet still report a defeat.
    int won;
  } cases[] = {{{}, 0}, {weak, 0}, {{{90000005, 20}, {90000041, 400}}, 1}};  // turrets have no movements
  for (auto& [fleet, won] : cases) {
    open(fleet);
    networkManager->receive(SCOpenDungeonResp{outcome()});
    EXPECT_TRUE(playedOut());
    EXPECT_TRUE(result());
    EXPECT_EQ(told(), Wins{won});
    leave();
  }
}

TEST_F(BattleScenes, cannotBeSkippedBeforeTheTourIsOver) {
  GlobalVar->checkGuideFlag = false;
  playerData().stBasic.nGuideID2 = 0;
  open(strong);
  // In the other tests a tap on the button counts long before this moment.
  play(3);
  EXPECT_FALSE(skipButton().visible);
}
