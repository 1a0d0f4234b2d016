/*
 * Checks what the server counts and gives out day by day: missions with their score and boxes, the
 * cargo ship's gifts, rescues and the letters for boxes left unopened. A test acts through
 * requests or changes the player directly, then reads the mission counters in stDaily or the
 * letters in told. Letting 86400 seconds pass brings the next day, which starts the counters again
 * and posts what was not collected. Where letters are counted, told must be cleared before the day
 * changes.
 */
#include "common/Deeds.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/items.h"
#include "gen/protocol/mail.h"
#include "gen/protocol/player.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/building_data_building_order.h"
#include "gen/tables/dailymission_dailymission.h"
#include "gen/tables/technology_index.h"
#include "server/Accounts.h"
#include "server/Supplies.h"
#include "tests/server/Play.h"

class Daily : public PlayTest<> {
protected:
  /// What of the day's missions is done, by their number.
  std::map<int, int> steps() const {
    // Missions at zero are left out, so an empty map means that nothing has been done.
    std::map<int, int> all;
    for (auto& mission : data().stDaily.taskInfo.vTask)
      if (mission.nCur) all[mission.nExlID] = mission.nCur;
    return all;
  }
};

TEST_F(Daily, theCargoShipCounts) {
  constexpr int cargoShip = 2;
  // A reference, not a copy: each gift taken sets a new time and number, which the next round of
  // the loop needs.
  auto& gift = data().stOnlineRI;
  auto& missions = data().stDaily.taskInfo.vTask;
  auto mission = std::ranges::find(missions, cargoShip, &DailyTaskItem::nExlID);
  for (int time = 1; time <= 5; time++) {
    pass(gift.nNextTime - world->now());
    ASSERT_EQ(ask(CSOnlineRewardGetReq{.nCount = gift.nCounts}), Fine);
    EXPECT_EQ(mission->nCur, time);
  }
  EXPECT_EQ(data().stDaily.nScore, 40);
}

TEST_F(Daily, theCargoShipBringsWhatTheClientCanShow) {
  build(CentrePlace, firstCrateLevel);
  auto& gift = data().stOnlineRI;
  // The two versions lie on either side of the border: the crate must not come with the first and
  // must come with the second.
  for (auto [version, isCrate] : {std::pair{"0.5.0.48", false}, {"0.5.0.49", true}}) {
    // Set before the time passes and the gift is taken, so that the choice of the gift already
    // sees this version.
    change([&](Player& player) { player.own<Account>().version = version; });
    pass(gift.nNextTime - world->now());
    ASSERT_EQ(ask(CSOnlineRewardGetReq{.nCount = gift.nCounts}), Fine);
    EXPECT_EQ(gift.rewardDes.nExlID == quartermasterCrate, isCrate) << version;
  }
}

TEST_F(Daily, countWhatIsDoneInTheBase) {
  constexpr int hawk = 90000001, trap = 90000005, crystal = 11101, hawkDock = 28, defense = 40, crystalMine = 1;
  rich();
  for (auto& place : tables::building_data_building_order) build(place.id, 10);
  // Supplies for two of the steps below: 50 damaged ships for mission 9 and two items for mission
  // 22.
  change([](Player& player) { player.force(hawk).nInjured = 50, player.addItem(crystal, 2); });
  EXPECT_TRUE(steps().empty()) << "whoever comes has done nothing yet";
  pass(600);  // the cargo ship lands

  std::map<int, int> expected;
  // Adds to what is expected and compares all the counters, so a request that also moved another
  // mission would fail.
  auto does = [&](int mission, int count, auto request) {
    auto& about = *tables::dailymission_dailymission.find(mission);
    EXPECT_EQ(ask(request), Fine) << about.Title;
    expected[mission] += count;
    EXPECT_EQ(steps(), expected) << about.Title;
  };
  does(2, 1, CSOnlineRewardGetReq{.nCount = data().stOnlineRI.nCounts});
  does(3, 1, CSWishingWellReq{.nType = GAME_RESOURCE_TYPE_CRYSTAL});
  does(4, 1, CSBdProduceReq{.nPos = hawkDock, .nForceType = hawk, .nProdValue = 50, .bRMB = 1});
  does(8, 1, CSBldDirectLevelupReq{.nPos = CentrePlace});
  does(9, 1, CSRepairDirectReq{.stInfo = {.vShip = {{.nShipID = hawk, .nCnt = 50}}}});
  does(15, 1, CSTechLevelupReq{.nID = 10101, .bRMB = 1});
  does(21, 1, CSSMShopBuyReq{.nID = 1});
  // Counted by items used, hence 2, while an order of 50 ships or 30 traps counts as 1.
  does(22, 2, CSUseItemReq{.nItemID = crystal, .nCnt = 2});
  does(23, 1, CSResBoostReq{.nBldPos = crystalMine});
  does(28, 1, CSBdProduceReq{.nPos = defense, .nForceType = trap, .nProdValue = 30, .bRMB = 1});

  // Runs the rules for a player who comes, ahead of the request for the first day's gift.
  change([](Player& player) {
    for (auto& come : RuleBook::all().comes) come(player);
  });
  does(27, 1, CSSevenDayRewardReq{.nId = 1});
  EXPECT_EQ(ask(CSSevenDayRewardReq{.nId = 1}), DoneAlready);
  pass(86400);
  EXPECT_TRUE(steps().empty()) << "a new day";
}

/// Who has built, learned and filled everything reaches the last box without what he cannot do any more.
TEST_F(Daily, asksNobodyForWhatIsNotLeft) {
  constexpr int top = 30, trap = 90000005;
  // Numbers of missions. Inside this test Upgrade hides the countdown kind of the same name.
  enum { Upgrade = 8, Research = 15, Traps = 28 };
  change([](Player& player) {
    for (auto& place : tables::building_data_building_order)
      if (buildings::row(place.building_type, 1)) player.building(place.id)->nLevel = top;
    for (auto& unit : tables::technology_index) player.data.stData.stTech.vTech.push_back({unit.id, unit.MaxLevel});
  });
  // A change of its own, so that the capacity is read after the one that raised the buildings is
  // over.
  change([](Player& player) { player.data.stData.stTrap.vTrap = {{.nID = trap, .nCnt = player.basic().nTrapCapicy}}; });
  pass(86400);
  EXPECT_EQ(steps(), (std::map<int, int>{{Upgrade, 1}, {Research, 1}, {Traps, 5}}));
  // One upgrade gives 30, one study 20 and five traps 4 each: 70 together, enough for the second
  // box.
  EXPECT_EQ(data().stDaily.nScore, 30 + 20 + 5 * 4);
  EXPECT_EQ(data().stDaily.taskRewardInfo.vRewardState[1].nState, 1) << "ready";
  told.clear();
  pass(86400);
  EXPECT_EQ(std::ranges::count(mails(), "Yesterday's boxes", &EMail::title), 0) << "he did nothing for them";
}

TEST_F(Daily, haveOnlySoManyRescues) {
  build(CentrePlace, 30);
  int sent = 0;
  // Goes through a copy, because the requests may change the list itself.
  for (auto& mission : std::vector(data().stRescue.vRescure)) {
    // Counts the accepted requests; this relies on Fine being zero.
    sent += !ask(CSRescueReq{.nExcelId = mission.nId, .nPos = mission.nPos, .nReqType = 1});
    change([](Player& player) {
      // Ends the rescue at once so that the next can start. A refused request leaves no countdown,
      // hence the test for null.
      if (auto* way = player.countdown(Rescue, TeleportPlace)) player.speedUp(*way, way->end() - player.now());
    });
  }
  EXPECT_EQ(sent, 5);
}

TEST_F(Daily, keepsBoxesThatNobodyOpened) {
  // One upgrade is worth 30 points, which is enough for the first box.
  change([](Player& player) { player.did(Deed::Upgraded, CentrePlace); });
  auto& boxes = data().stDaily.taskRewardInfo.vRewardState;
  ASSERT_EQ(boxes[0].nState, 1) << "ready";
  auto letters = [this] {
    // Other letters may arrive with the new day, so only those about the boxes are kept.
    auto all = mails();
    std::erase_if(all, [](auto& mail) { return mail.title != "Yesterday's boxes"; });
    return all;
  };
  told.clear();
  pass(86400);
  ASSERT_EQ(letters().size(), 1u);
  auto before = player().has(GAME_RESOURCE_TYPE_CRYSTAL);
  EXPECT_EQ(ask(CSGetEMailAttachmentsRewardReq{.id = letters()[0]._id}), Fine);
  EXPECT_GT(player().has(GAME_RESOURCE_TYPE_CRYSTAL), before);
  // Without this the first day's letter would still be found, and the check that it is sent only
  // once would fail.
  told.clear();
  pass(86400);
  EXPECT_TRUE(letters().empty());
}
