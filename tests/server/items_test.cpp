/*
 * Tries what items do when they are used, found in crates or bought from the merchant. A test
 * prepares the player with change(), sends what his client would send with ask(), and reads the
 * outcome from player(), data() or the packets that were heard. Most checks compare amounts before
 * and after, so the earlier value has to be read before the request. The tests of levels also
 * watch which packets go out, and switch world->isHere to play a player who is away.
 */
#include "common/Items.h"
#include "common/Costs.h"
#include "common/Merchant.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/items.h"
#include "gen/protocol/map.h"
#include "gen/tables/items_Item.h"
#include "server/Rewards.h"
#include "server/Supplies.h"
#include "tests/server/Play.h"

class Items : public PlayTest<> {
protected:
  /// The levels that he was told he has reached.
  std::vector<int> levelsTold() const {
    // The order of the packets is kept and nothing is sorted out, so a level that was told twice
    // or too late shows in the comparison.
    std::vector<int> levels;
    for (auto& packet : told)
      if (auto* changes = packet.as<SCPlayerInfoChange>())
        for (auto& change : changes->vLevelDatas)
          if (change.nType == LEVEL_CHANGE_LEVEL) levels.push_back(change.nChangeTo);
    return levels;
  }
};

TEST_F(Items, doWhatTheySay) {
  struct Case {
    int item;
    const char* what;
    std::function<int64_t(const Player&)> value;
    int64_t more;  // of it
  };
  // A missing countdown counts as 0, and the difference would then be its end and not the days
  // that were added. The case of the second robot needs one that runs already.
  auto left = [](const Countdown* countdown) { return countdown ? countdown->end() : 0; };
  const Case cases[] = {
      {11101, "crystal", [](const Player& p) { return p.has(GAME_RESOURCE_TYPE_CRYSTAL); }, 10000},
      {14006, "days of the second robot", [&](const Player& p) { return left(p.countdown(Robot, 0)); }, 4 * 86400},
      {11501, "energy", [](const Player& p) { return p.basic().nTili; }, 10},
      {11801, "honor", [](const Player& p) { return p.basic().nGangHonor; }, 500},
      {11602, "levels", [](const Player& p) { return p.data.stData.stLevelup.vItem[LEVEUP_TYPE_LEVEL].nLevel; }, 2},
      {13091, "gathering", [](const Player& p) { return p.basic().nMineSpeed_Item_Crystal > 0; }, 1},
      {13031, "ships in a fleet", [](const Player& p) { return p.basic().nFMUnitLimit; }, 250},
  };
  for (auto& c : cases) {
    int64_t before = 0;
    change([&](Player& player) {
      player.addItem(c.item, 1);
      // Read after the item was added and before it is used, so that the difference comes from its
      // use alone. All cases share one player, and what earlier ones gave him does not matter.
      before = c.value(player);
    });
    EXPECT_EQ(ask(CSUseItemReq{.nItemID = c.item, .nCnt = 1}), Fine) << c.what;
    EXPECT_EQ(c.value(player()) - before, c.more) << c.what;
    EXPECT_EQ(player().items(c.item), 0) << c.what;
  }
}

/// Whoever chooses all that he has keeps what would be too much.
TEST_F(Items, speedUpNoMoreThanThereIsToDo) {
  constexpr int fiveMinutes = 12101;
  rich();
  build(InterceptorDockPlace, 1);
  change([](Player& player) { player.addItem(fiveMinutes, 50); });
  ASSERT_EQ(ask(CSBudLevelUpReq{.nPos = CentrePlace}), Fine);
  auto& work = *player().countdown(Upgrade, CentrePlace);
  // Rounds up to whole items of 300 seconds: 600 seconds give 899 / 300 = 2, and 601 give 900 /
  // 300 = 3. This has to be worked out before the request, which shortens the countdown.
  int owned = player().items(fiveMinutes), needed = int(work.end() - player().now() + 299) / 300;
  ASSERT_EQ(ask(CSUseSpeedToolReq{.nCDID = work.id, .nItemID = fiveMinutes, .nCnt = 50}), Fine);
  EXPECT_EQ(owned - player().items(fiveMinutes), needed);
}

TEST_F(Items, openCratesAndMoveTheBase) {
  change([](Player& player) { player.addItem(31001, 100), player.addItem(14002, 1), player.addItem(14001, 1); });
  ASSERT_EQ(ask(CSUseItemReq{.nItemID = 31001, .nCnt = 100}), Fine);
  int drawn = 0;
  // Counts the entries and not the amounts: one entry with a hundred pieces adds 1.
  for (auto& gain : heard<SCUseItemResp>()->vItems) drawn += gain.nCnt > 0;
  EXPECT_GT(drawn, 3);  // not a hundred times the same

  int home = data().stBasic.nBasePos;
  ASSERT_EQ(ask(CSUseItemReq{.nItemID = 14002, .nCnt = 1}), Fine);
  EXPECT_EQ(heard<SCMoveCityResp>()->nPos, data().stBasic.nBasePos);
  EXPECT_NE(data().stBasic.nBasePos, home);
  EXPECT_EQ(ask(CSMoveCityReq{.nPos = 1000 * 10000 + 5}), BadPosition);
  // A refused move uses nothing up. The loop below relies on that too, as it may be told
  // PlaceTaken many times before the one item pays for the move.
  EXPECT_EQ(player().items(14001), 1);
  int free = 3000400;
  while (ask(CSMoveCityReq{.nPos = free}) == PlaceTaken) free += 10;
  EXPECT_EQ(data().stBasic.nBasePos, free);
  EXPECT_EQ(player().items(14001), 0);
  // The item is gone and he has not been made rich, so the price stops him. With the two items
  // added below, only the place decides.
  EXPECT_EQ(ask(CSMoveCityReq{.nPos = free + 100}), NoCredits);
  change([](Player& player) { player.addItem(14001, 2); });
  EXPECT_EQ(ask(CSMoveCityReq{.nPos = free}), PlaceTaken) << "to where it is";
  EXPECT_EQ(ask(CSMoveCityReq{.nPos = free + 1}), Fine) << "by one tile";
}

TEST_F(Items, fillCratesWithWhatTheBaseLacks) {
  build(CentrePlace, 15);
  auto costs = costsOf(*buildings::row(CommandCenter, 16));
  // Brings each resource to twice what the next level costs: with a cost of 500 and 300 in store
  // he gains 700 and has 1000. Where he has more than that, the gain is negative.
  change([&](Player& player) {
    for (int resource = 0; resource < GAME_RESOURCE_TYPE_RMB; resource++)
      player.gain(resource, 2 * costs[size_t(resource)] - player.has(resource));
  });
  // Adds up what shortens building, in hours. The count becomes a double first, so that parts of
  // an hour are not cut off: three items of half an hour make 1.5.
  auto hours = [this] {
    double all = 0;
    for (auto& item : tables::items_Item)
      if (item.item_paratype == items::BuildingSpeedUp || item.item_paratype == items::AnySpeedUp)
        all += double(player().items(item.id)) * item.para_changenum / hour;
    return all;
  };
  auto open = [&](int count) { change([=](Player& player) { give(player, {{quartermasterCrate, count}}); }); };
  double before = hours();
  auto stock = data().stResouce.vRes;
  open(1);
  EXPECT_GT(hours(), before + .5) << "there is enough of all that it costs";
  EXPECT_EQ(data().stResouce.vRes, stock);
  open(50);
  EXPECT_NEAR(hours(), 10, 3) << "half a day is enough, however many are opened";

  // Takes all of his crystal and nothing else, so that the next crate finds exactly one thing that
  // is short.
  change([&](Player& player) { ASSERT_EQ(player.pay({0, player.has(GAME_RESOURCE_TYPE_CRYSTAL), 0, 0}), Fine); });
  before = hours();
  open(1);
  EXPECT_NEAR(double(player().has(GAME_RESOURCE_TYPE_CRYSTAL)), 39'000, 2000) << "no more than a mine makes in an hour";
  // The crate brought crystal in place of time, so the hours stay as they were just before it was
  // opened.
  EXPECT_EQ(hours(), before);
}

TEST_F(Items, tellOfEachLevelThatTheyBring) {
  change([](Player& player) { player.addItem(11602, 5); });
  int before = data().stLevelup.vItem[LEVEUP_TYPE_LEVEL].nLevel;
  ASSERT_EQ(ask(CSUseItemReq{.nItemID = 11602, .nCnt = 5}), Fine);
  std::vector<int> expected;
  // Begins above the old level and ends with the new one: from 3 to 6 it lists 4, 5 and 6. One
  // request uses all five items, yet no level in between may be left out.
  for (int level = before; level < data().stLevelup.vItem[LEVEUP_TYPE_LEVEL].nLevel;) expected.push_back(++level);
  EXPECT_GT(expected.size(), 2u);
  EXPECT_EQ(levelsTold(), expected);
}

TEST_F(Items, levelsThatCameWhileHeWasAwayAreToldWhenHeComes) {
  // Plays a return: the rules for coming run while he does not count as here, those for entering
  // when he does. What was told before is cleared in between, so the result holds only what
  // entering tells. He is left as here.
  auto comeBack = [&] {
    world->isHere = [](int) { return false; };
    change([](Player& player) {
      for (auto& come : RuleBook::all().comes) come(player);
    });
    world->isHere = [](int) { return true; };
    told.clear();
    change([](Player& player) {
      for (auto& enter : RuleBook::all().enters) enter(player);
    });
    return levelsTold();
  };
  auto learn = [&] { change([](Player& player) { addExperience(player, 3000); }); };
  EXPECT_EQ(comeBack(), std::vector<int>());
  learn();  // his client hears of that at once
  int before = data().stLevelup.vItem[LEVEUP_TYPE_LEVEL].nLevel;
  EXPECT_EQ(comeBack(), std::vector<int>());
  // From here on he counts as away, so the levels that follow have to wait for his return.
  world->isHere = [](int) { return false; };
  change([](Player& player) { addExperience(player, 30000); });
  std::vector<int> missed;
  for (int level = before; level < data().stLevelup.vItem[LEVEUP_TYPE_LEVEL].nLevel;) missed.push_back(++level);
  ASSERT_GT(missed.size(), 1u);
  EXPECT_EQ(comeBack(), missed);
  // What was told at one return is not told again at the next.
  EXPECT_EQ(comeBack(), std::vector<int>());
}

TEST_F(Items, ofTheMerchantAreThoseThatWereAskedFor) {
  rich();
  pass(double(player().countdown(Merchant, 0)->end() - player().now()));
  EXPECT_EQ(ask(CSSMShopBuyReq{.nID = 1}), NotNow) << "he may mean what was there a moment ago";
  EXPECT_EQ(ask(CSFlushSMShopReq()), Fine);
  EXPECT_EQ(ask(CSSMShopBuyReq{.nID = 1}), Fine) << "these he has asked for";
  // A copy, since the purchase may put another offer in this place while the item, the count and
  // the price are still compared below.
  auto special = data().stSmShop.vSupverItem.at(0);
  int credits = data().stBasic.nRMB;
  EXPECT_EQ(ask(CSSMShopBuyReq{.nID = specialOffer}), Fine);
  EXPECT_EQ(player().items(special.nItemID), special.nCnt);
  EXPECT_EQ(credits - data().stBasic.nRMB, special.nPrice);
}

TEST_F(Items, ofTheMerchantAreAllDifferent) {
  rich();
  for (int i = 0; i < 50; i++) {
    ASSERT_EQ(ask(CSFlushSMShopReq()), Fine);
    // A new set for each round, as offers may come back later. Only the same item in the same
    // count is a repetition: insert() then returns false as its second value.
    std::set<std::pair<int, int>> offers;
    for (auto& offer : data().stSmShop.vItem)
      EXPECT_TRUE(offers.insert({offer.nItemID, offer.nCnt}).second) << offer.nItemID;
  }
}

TEST_F(Items, ofTheDayAreOfUseToABeginner) {
  rich();
  for (int i = 0; i < 30; i++) {
    auto& name = tables::items_Item.find(data().stSmShop.vSupverItem.at(0).nItemID)->name;
    EXPECT_TRUE(name.find("Gas") == name.npos && name.find("Antimatter") == name.npos) << name;
    ASSERT_EQ(ask(CSSMShopBuyReq{.nID = specialOffer}), Fine);
  }
}

/// The offers of the day are worth having at every level, and never pay for all there is to build.
TEST_F(Items, ofTheDayGrowWithTheBase) {
  for (int level : {3, 8, 14, 25}) {
    build(CentrePlace, level);
    pass(86400);  // he comes again
    pass(10);
    rich();
    std::map<int, int64_t> bought;
    for (int i = 0; i < 8; i++) {
      auto offer = data().stSmShop.vSupverItem.at(0);
      auto& item = *tables::items_Item.find(offer.nItemID);
      // The price has to be below half of the former one: 49 of 100 passes, 50 does not.
      EXPECT_LT(offer.nPrice * 2, offer.nBfPrice) << item.name;
      bought[items::resourceIn(item.item_paratype)] += item.para_changenum;
      ASSERT_EQ(ask(CSSMShopBuyReq{.nID = specialOffer}), Fine);
    }
    // Leaves room for eight small offers where the next level costs little or nothing of a
    // resource. A cost of 50,000 allows 150,000 + 80,000 = 230,000, and a cost of 0 still allows
    // 80,000.
    constexpr int smallest = 10000;
    auto costs = costsOf(*buildings::row(CommandCenter, level + 1));
    for (auto [resource, amount] : bought)
      EXPECT_LE(amount, 3 * costs[size_t(resource)] + 8 * smallest) << resource << " at level " << level;
  }
}
