/*
 * Sends campaign battles to the server as a client would and checks both the answer and the stored
 * player. CSOpenDungeonReq fights and settles a level at once; CSDunResultReq repeats a stored
 * outcome, or fights if no opening came; CSReportDunResultReq brings the client's own view of the
 * result. The tests turn on nCurDunID, the level to be won next: standAt sets it, a victory there
 * moves it on and a defeat leaves it. Ships, energy and position must be set before a request, as
 * the checks compare with that start.
 */
#include "common/battle/Battle.h"
#include "common/Quests.h"
#include "gen/protocol/battle.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/commander.h"
#include "gen/protocol/mail.h"
#include "gen/protocol/player.h"
#include "gen/tables/building_data_building_order.h"
#include "gen/tables/task_task.h"
#include "server/Doable.h"
#include "tests/server/Play.h"

class CampaignTest : public PlayTest<> {
protected:
  static constexpr int Sparrowhawk = 90000001, Pike = 90000002, Slinger = 90000003, Hypernova = 90000074;
  // 900 ships fit into a fleet, whose limit of 1000 shows in refusesWithoutATrace. The player
  // starts with 300 of each kind, for 301 are refused there.
  const Formation fleet{{{Sparrowhawk, 300}, {Pike, 300}, {Slinger, 300}}};
  // Changes the player besides returning a fleet, so it has to be called before a test copies the
  // state it compares with later.
  Formation strong() {
    change([](Player& player) {
      player.force(Hypernova).nAlive = 1000;
      player.basic().nTili = 100;
    });
    return {{{Hypernova, 1000}}};
  }
  void standAt(int level) {
    change([&](Player& player) { player.data.stData.stDun.nCurDunID = level; });
  }
  /// All that a battle may change.
  auto state() { return player().data; }
  int64_t crystal() { return player().has(GAME_RESOURCE_TYPE_CRYSTAL); }
};

TEST_F(CampaignTest, paysABattleOnce) {
  auto before = crystal();
  ASSERT_EQ(ask(CSOpenDungeonReq{.stFM = fleet, .nDunID = 110101}), Fine);
  // Copied, because the answers to later requests are compared with this one.
  auto outcome = heard<SCOpenDungeonResp>()->stResult;
  // The same player, fleet, level and unit limit must give the same battle here as on the server.
  // A result that hung on anything else would fail here.
  auto shown = battle::campaign(pid, fleet, 110101, data().stBasic.nFMUnitLimit);
  shown.playOut();
  EXPECT_EQ(outcome.nSrvWin, int(shown.isWin(battle::Side::enemy)));
  EXPECT_EQ(outcome.nSrvWin, 1);
  EXPECT_EQ(outcome.nEnemyNum, 6 * 55);
  // nLoss is a percentage: the lost battle of these 900 ships at level 111001 reports 100.
  EXPECT_EQ(outcome.nLoss, 3) << "of 100 ships, though all are patched up";
  EXPECT_EQ(outcome.stReword.vReward.at(0), (SReward{GAME_RESOURCE_TYPE_CRYSTAL, 400}));
  EXPECT_EQ(outcome.stReword.vReward.size(), 3u) << "two resources and an item";
  EXPECT_EQ(crystal(), before + 400);
  // A battle costs 5 energy: 95 are left after one, and 90 after two in
  // fightsABattleWhoseOpeningGotLost.
  EXPECT_EQ(data().stBasic.nTili, 95);
  EXPECT_EQ(data().stDun.nCurDunID, 110102);

  // state() returns a copy, so a second reward, energy charge or step forward caused by the
  // repeats below would show as a difference.
  auto after = state();
  for (int time = 0; time < 2; time++) {  // right behind the opening, and again after a reconnect
    ASSERT_EQ(ask(CSDunResultReq{.stFM = fleet, .nDunID = 110101}), Fine);
    EXPECT_EQ(heard<SCDunResultResp>()->stResult, outcome);
  }
  for (int time = 0; time < 2; time++) EXPECT_EQ(ask(CSReportDunResultReq{.nDunID = 110101, .bWin = 1}), Fine);
  EXPECT_EQ(ask(CSOpenDungeonReq{.stFM = fleet, .nDunID = 110101}), NotNow) << "it has been won";
  EXPECT_EQ(state(), after);
}

TEST_F(CampaignTest, countsInTheStatistics) {
  // This fleet wins 110101 and loses 111001, as the tests around this one show, so the record
  // holds one victory and one defeat.
  for (int level : {110101, 111001}) {
    standAt(level);
    ASSERT_EQ(ask(CSOpenDungeonReq{.stFM = fleet, .nDunID = level}), Fine);
  }
  ASSERT_EQ(ask(CSCheckCommanderInfoReq{.pid = pid}), Fine);
  // Looking up an id that was not sent gives 0, so a missing line fails its check instead of
  // stopping the test.
  std::map<int, int> lines;
  for (auto& [id, value] : heard<SCOtherCommanderInfoResp>()->attrs.vAttr) lines[id] = value;
  EXPECT_EQ(lines[7001], 1);
  EXPECT_EQ(lines[7002], 1);
  EXPECT_EQ(lines[7006], 500);
}

TEST_F(CampaignTest, fightsABattleWhoseOpeningGotLost) {
  Formation small{{{Sparrowhawk, 200}, {Pike, 200}}};
  // With nothing stored for the level, this request fights the battle itself, charges the energy
  // and opens the next level, just as an opening does.
  ASSERT_EQ(ask(CSDunResultReq{.stFM = small, .nDunID = 110101}), Fine);
  EXPECT_EQ(data().stDun.nCurDunID, 110102);
  ASSERT_EQ(ask(CSDunResultReq{.stFM = small, .nDunID = 110102}), Fine) << "nor was the last one reported";
  EXPECT_EQ(data().stDun.nCurDunID, 110103);
  EXPECT_EQ(data().stBasic.nTili, 90);
}

TEST_F(CampaignTest, takesNothingForADefeatButEnergyAndRepairs) {
  standAt(111001);
  auto before = data();
  ASSERT_EQ(ask(CSOpenDungeonReq{.stFM = fleet, .nDunID = 111001}), Fine);
  auto& outcome = heard<SCOpenDungeonResp>()->stResult;
  EXPECT_EQ(outcome.nSrvWin, 0);
  EXPECT_EQ(outcome.nLoss, 100);
  EXPECT_TRUE(outcome.stReword.vReward.empty());
  EXPECT_EQ(data().stDun, before.stDun);
  EXPECT_EQ(data().stResouce, before.stResouce);
  // The three kinds that fought have ids up to Slinger. Each has 5 of its 300 ships damaged and
  // 295 left, although nLoss says 100; kinds that stayed at home have none damaged.
  for (auto& force : data().stForce.vForce) EXPECT_EQ(force.nInjured, force.nExlID <= Slinger ? 5 : 0);
  EXPECT_EQ(data().stForce.vForce[0].nAlive, 295);

  // A victory claimed for a battle that was lost is answered without a refusal, but the server's
  // own result stands: it sends back 111001 as the current level.
  ASSERT_EQ(ask(CSReportDunResultReq{.nDunID = 111001, .bWin = 1}), Fine) << "by the tables of another version";
  auto* told = heard<SCPlayerInfoChange>();
  ASSERT_TRUE(told && told->vItems.size() == 1) << "the client goes on with the next level, which is not open";
  EXPECT_EQ(told->vItems[0], (ItemChangeItem{PlayInfoChange_CurDunID, 0, 111001}));
}

TEST_F(CampaignTest, findsMoreThanResourcesOnceADayOnAPlanet) {
  auto good = strong();
  // Level 110104 lies behind this position, so it counts as won and can be visited repeatedly.
  standAt(110201);
  auto visit = [&] {
    EXPECT_EQ(ask(CSOpenDungeonReq{.stFM = good, .nDunID = 110104}), Fine);
    return heard<SCOpenDungeonResp>()->stResult.stReword.vReward.size();
  };
  EXPECT_EQ(visit(), 3u) << "two resources and an item";
  EXPECT_EQ(visit(), 2u) << "else Energy would come back for ever";
  pass(24 * 3600);
  EXPECT_EQ(visit(), 3u);
}

/// Some planets fall to a part of the ships, but not to all of them together.
TEST_F(CampaignTest, isOfferedToWhoHasTheRightShipsAlsoWhenHeHasLostWithOthers) {
  constexpr int kennel = 110112;
  standAt(kennel);
  // The quest is found by what it asks for, so the test does not depend on its id in the table.
  auto& quest = *std::ranges::find_if(tables::task_task,
                                      [](auto& row) { return row.Type == quests::WinLevel && row.X == kennel; });
  EXPECT_EQ(int(wayTo(player(), quest)), int(Way::Open));
  ASSERT_EQ(ask(CSOpenDungeonReq{.stFM = {{{Sparrowhawk, 300}, {Pike, 300}}}, .nDunID = kennel}), Fine);
  EXPECT_EQ(heard<SCOpenDungeonResp>()->stResult.nSrvWin, 0);
  EXPECT_EQ(int(wayTo(player(), quest)), int(Way::Open));
  // Whole division leaves at most 100 ships of each kind. The way is judged by the ships alive
  // now, so the same quest turns from Open to Blocked.
  change([](Player& player) {
    for (auto& force : player.data.stData.stForce.vForce) force.nAlive /= 3;
  });
  EXPECT_EQ(int(wayTo(player(), quest)), int(Way::Blocked)) << "too few of them";
}

TEST_F(CampaignTest, goesOnToTheNextChapter) {
  Formation all{{{Hypernova, 100'000}}};
  // The 10,000 ships beyond the fleet make up for those damaged in one battle and missing in the
  // next. The supply depots are raised because a new player's fleet ends at 1000 ships.
  change([](Player& player) {
    player.force(Hypernova).nAlive = 110'000;
    for (auto& place : tables::building_data_building_order)
      if (place.building_type == SupplyDepot) player.building(place.id)->nLevel = 30;
  });
  struct {
    // The next level is not always the number plus one: 110112 is the last of its nebula and leads
    // to 110201, while 111612 leads to 111613.
    int level, next;
    std::string writer;  // of the letter that comes when a nebula is won
  } cases[] = {{110111, 110112, ""}, {110112, 110201, "Rasp"}, {111612, 111613, "Your parents"}};
  for (auto& [level, next, writer] : cases) {
    standAt(level);
    ASSERT_EQ(ask(CSOpenDungeonReq{.stFM = all, .nDunID = level}), Fine);
    EXPECT_EQ(data().stDun.nCurDunID, next);
    auto* letter = heard<SCGetEmailListResp>();
    // No letter counts as an empty writer, so a letter after 110111, in the middle of a nebula,
    // would fail too.
    EXPECT_EQ(letter ? letter->stList.vEmail.at(0).sender : "", writer);
    if (!letter) continue;
    auto content = fromJson<StoryLetter>(letter->stList.vEmail[0].text);
    EXPECT_EQ(content->story, 1);
    EXPECT_TRUE(content->isCanGet) << "a present";
  }
}

TEST_F(CampaignTest, refusesWithoutATrace) {
  auto good = strong();
  standAt(110106);
  struct {
    Formation fleet;
    int level;
    Refusal refusal;
  } cases[] = {
      {{}, 110106, BadInput},
      {{{{Sparrowhawk, 0}}}, 110106, InputOutOfRange},
      {{{{Sparrowhawk, 301}}}, 110106, NotEnoughShips},
      {{{{Sparrowhawk, 100}, {Sparrowhawk, 100}}}, 110106, BadInput},
      {{{{Hypernova, 1000}, {Pike, 1}}}, 110106, FleetTooLarge},
      {{{{1001, 10}}}, 110106, NoSuchShip},
      {good, 110107, NotNow},
      {good, 110105, NotNow},
      {good, 5, NoSuchLevel},
  };
  auto before = state();
  // Both requests can start a battle, so both must refuse alike. One comparison after the loop
  // covers all the cases, since none may change anything.
  for (auto& [fleet, level, refusal] : cases) {
    EXPECT_EQ(ask(CSOpenDungeonReq{.stFM = fleet, .nDunID = level}), refusal);
    EXPECT_EQ(ask(CSDunResultReq{.stFM = fleet, .nDunID = level}), refusal);
  }
  EXPECT_EQ(state(), before);
  EXPECT_EQ(ask(CSOpenDungeonReq{.stFM = good, .nDunID = 110104}), Fine) << "a planet can be visited again";
  EXPECT_EQ(data().stDun.nCurDunID, 110106);
  // One less than the 5 that a battle costs.
  change([](Player& player) { player.basic().nTili = 4; });
  EXPECT_EQ(ask(CSOpenDungeonReq{.stFM = good, .nDunID = 110106}), NoEnergy);
}
