/*
 * Plays the server to the alliance screens for research, donations, store, resource help and
 * battles. A test opens a screen, feeds it whole answers through networkManager->receive or single
 * values through changes(kind, key, value), lets time pass with play, and taps or writes into
 * widgets by path. It then checks what is seen, which layer is on top, and which requests have
 * been sent. The order of the steps is often the thing tested: a tap before an answer must do
 * nothing, and the same tap after it must send one request.
 */
#include "gen/protocol/alliance.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/battle.h"
#include "gen/protocol/buildings.h"
#include "src/app/data/CDMgr.h"
#include "src/app/layers/alliance/Screens.h"
#include "tests/alliance/Allied.h"

// Supplies one technology and one store row, so that the paths in the tests can name the first bar
// or item without a "#n" suffix.
class AllianceEconomy : public Allied {
protected:
  // A piece of this row costs 3000 honor, so a test gives 3 * price where exactly three pieces
  // shall be affordable.
  static constexpr int technology = 101, row = 1, price = 3000;  // three stars, 20,000 points at level 1
  // The id and the technology list of the group passed in are overwritten; callers fill in just
  // the rest, such as the running research or the cooldown of donations.
  static void detail(GangTechItem item, GangGroupInfo group = {}) {
    group._id = own, group.stTech = {.vTech = {item}};
    networkManager->receive(SCGetGangInfoResp{.info = group});
  }
  // Three ways to give, of which the second, with -1, is not on offer. The points of the first
  // vary, so that a test can tell new prices from old ones. Both the answer to a donation and the
  // detail answer carry this same stInfo.
  static SCTechGongxianResp offers(int points) {
    return {
        .stInfo = {.xlsid = technology, .vGongxianRes = {{1, 3000, points, 200}, {-1, 0, 0, 0}, {4, 30, 99, 5000}}}};
  }
  static void stock(int pieces) { networkManager->receive(SCGangShopListResp{.stShop = {{{row, pieces}}}}); }
  // Leaves the purchase dialog open for the one row in stock. The stock comes before the tap on
  // the shop tab, so the item is there to be tapped. ASSERT_EQ returns from the function it stands
  // in, which is why this one returns void.
  void buyFromStock(int pieces, int honor) {
    changes(GANG_Honor, 0, honor);
    open<UnionStoreLayer>(own);
    stock(pieces);
    tap("Panel_classbutton/Button_shop");
    tap("ScrollView_item/Panel_row/Panel_storeitem1");
    ASSERT_EQ(top(), "BuyUnionConfirmLayer");
  }
  const std::string buy = "Panel_buyconfirm/Button_buy";
};

// An item reads as id, level, points, stars. 20,000 points with two stars still lead to a
// donation; the third star brings the research button. While the technology is being researched
// the counting bar replaces stars and button, and at level 4 it counts as mastered but keeps its
// stars.
TEST_F(AllianceEconomy, technologiesTellWhatTheyWaitFor) {
  struct {
    GangTechItem now;
    int studied;
    bool stars, research, mastered, bar, opens;
  } cases[] = {{{technology, 1, 12000, 2}, 0, true, false, false, false, true},
               {{technology, 1, 20000, 2}, 0, true, false, false, false, true},
               {{technology, 1, 20000, 3}, 0, true, true, false, false, false},
               {{technology, 1, 20000, 3}, technology, false, false, false, true, false},
               {{technology, 4, 0, 0}, 0, true, false, true, false, false}};
  for (auto& [now, studied, stars, research, mastered, bar, opens] : cases) {
    SCOPED_TRACE(std::to_string(now.nCurGongxian) + " " + std::to_string(studied));
    open<UnionTech>(own);
    detail(now, {.nTechLeveupDataID = studied});
    std::string path = "ScrollView_item/Panel_techbar/";
    EXPECT_EQ(seen(path + "Panel_stars"), stars);
    EXPECT_EQ(seen(path + "Button_research"), research);
    EXPECT_EQ(seen(path + "Text_master"), mastered);
    EXPECT_EQ(seen(path + "Image_countingbar_bg"), bar);
    // A tap on the name opens the donation dialog just for the two cases that still lack a star.
    tap(path + "Text_techname");
    EXPECT_EQ(shows("UnionTechDonate"), opens);
  }
}

// Rank 1 is the lowest. In the first turn another technology, 102, is being researched, and the
// tap sends nothing; in the second none is, and the count rises to 1.
TEST_F(AllianceEconomy, anyMemberMayAskForAResearch) {
  changes(GANG_RLEVEL, 0, 1);
  open<UnionTech>(own);
  for (int studied : {technology + 1, 0}) {
    detail({technology, 1, 20000, 3}, {.nTechLeveupDataID = studied});
    tap("ScrollView_item/Panel_techbar/Button_research");
    EXPECT_EQ(sentOf<CSGangTechLevelUpReq>(), !studied) << "one at a time";
  }
}

TEST_F(AllianceEconomy, aDonationTellsWhatItBroughtAndTheLastOneCloses) {
  open<UnionTechDonate>(technology);
  detail({technology, 1, 12000, 2});
  const std::string first = "Panel_donate/Button_donate_1";
  tap(first);
  EXPECT_EQ(sentOf<CSTechGongxianReq>(), 0) << "nobody knows the price yet";
  networkManager->receive(SCGangTechDetailResp{offers(40).stInfo});
  tap("Panel_donate/Button_donate_2");
  EXPECT_EQ(sentOf<CSTechGongxianReq>(), 0) << "not offered";
  // The second tap falls into the time before the answer and must not donate twice.
  tap(first);
  tap(first);
  ASSERT_EQ(sentOf<CSTechGongxianReq>(), 1);
  // The answer raises the first offer from 40 to 70 points, so a tap that follows at once is aimed
  // at the old figure and is ignored.
  networkManager->receive(offers(70));
  tap(first);
  EXPECT_EQ(sentOf<CSTechGongxianReq>(), 1) << "nobody gives what he has not read";
  // Three stars and 20,000 points complete level 1, so there is nothing left to give and the
  // dialog closes by itself.
  changes(GANGTECH_STAR, technology, 3);
  changes(GANGTECH_CURPOINT, technology, 20000);
  play(.3f);
  EXPECT_FALSE(shows("UnionTechDonate"));
  EXPECT_EQ(director->touched(display::centre)->name, "shield") << "a second tap would open what lies below";
  EXPECT_EQ(top(), "NoticeLayer");
}

// The second turn reopens the dialog after the points have changed from 40 to 70, so prices
// remembered from the first turn must not be enough to donate.
TEST_F(AllianceEconomy, aDonationWaitsForThePricesOfNow) {
  for (int price : {40, 70}) {
    open<UnionTechDonate>(technology);
    detail({technology, 1, 12000, 2});
    // A full second passes, so that the refused tap can be put down to the missing prices and not
    // to a dialog that has just appeared.
    play(1);
    sent.clear();
    tap("Panel_donate/Button_donate_1");
    EXPECT_EQ(sentOf<CSTechGongxianReq>(), 0) << "what it has cost before may be shown until then";
    networkManager->receive(SCGangTechDetailResp{offers(price).stInfo});
    play(1);
    tap("Panel_donate/Button_donate_1");
    EXPECT_EQ(sentOf<CSTechGongxianReq>(), 1);
    networkManager->receive(offers(price));
    utils::clearViews();
  }
}

TEST_F(AllianceEconomy, whoHasDonatedTooOftenPaysOrWaits) {
  open<UnionTechDonate>(technology);
  networkManager->receive(SCGangTechDetailResp{offers(40).stInfo});
  const std::string first = "Panel_donate/Button_donate_1";
  // The cooldown is added before the group's detail names it by id 901; the price in gold, 125 for
  // 14400, is worked out from it.
  store()._cdMgr->add({.vCDs = {{._id = 901, .nAllTime = 14400}}});
  detail({technology, 1, 12000, 2}, {.nTechGongxianCDID = 901, .nTechGongxianCDRed = 1});
  tap(first);
  EXPECT_EQ(sentOf<CSTechGongxianReq>(), 0);
  ASSERT_EQ(top(), "BuyConfirmSwishingView");
  EXPECT_EQ(text("Panel_buy_confirm/Button_confirm/num_gold"), "125");
  tap("Panel_buy_confirm/Button_confirm");
  ASSERT_TRUE(lastSent<CSUseGoldspeedToolReq>());
  EXPECT_EQ(lastSent<CSUseGoldspeedToolReq>()->nCDID, 901);
  networkManager->receive(SCUseGoldspeedToolResp{1});
  // The paid cooldown alone is not what is tested here: the red flag goes to 0 as well, and then
  // the next tap donates without a question.
  changes(GANGTECHGONGXIAN_RED, 0, 0);
  tap(first);
  EXPECT_EQ(sentOf<CSTechGongxianReq>(), 1);
}

TEST_F(AllianceEconomy, severalAreAskedForTwiceAndOnlyTheOwnPurchaseIsCelebrated) {
  buyFromStock(5, 3 * price);
  // A count below one is taken as one, so a single "+" makes it two: 2 * 3000 = 6,000.
  at<Edit>("Panel_buyconfirm/Panel_buy_count/Panel_input/Image_inputbg/TextField_num").setText("-7");
  tap("Panel_buyconfirm/Panel_buy_count/Slider_useitem/Button_+");
  EXPECT_EQ(text(buy + "/num_gold"), "6,000");
  tap(buy);
  ASSERT_EQ(top(), "BuyUnionConfirmAgainView");
  tap("Panel_buy_confirm/Button_now");
  ASSERT_TRUE(lastSent<CSGangShopBuyReq>());
  EXPECT_EQ(lastSent<CSGangShopBuyReq>()->nBuyCnt, 2);
  // The 0 marks a purchase that is not the player's own. It may update the stock, but the question
  // on top stays open.
  networkManager->receive(SCGangShopBuyResp{row, 0, 5});
  play(.1f);
  EXPECT_EQ(top(), "BuyUnionConfirmAgainView");
  // His own purchase, with no piece left. 9,000 honor less 6,000 leaves the 3,000 of the next
  // line.
  networkManager->receive(SCGangShopBuyResp{row, 1, 0});
  changes(GANG_Honor, 0, price);
  play(.5f);
  EXPECT_EQ(top(), "BuyUnionConfirmLayer");
  EXPECT_TRUE(seen("Panel_buyconfirm/Panel_buyhint"));
  // The hint runs out and the dialog closes; the store below is empty, since its one row is sold
  // out.
  play(6);
  EXPECT_EQ(top(), "UnionStoreLayer");
  EXPECT_TRUE(seen("Text_emptystore"));
}

TEST_F(AllianceEconomy, honorAloneLimitsAPurchase) {
  // One piece is in stock and honor is there for three. 99999 is cut to 3, hence 9,000: the stock
  // does not limit the count.
  buyFromStock(1, 3 * price);
  write("Panel_buyconfirm/Panel_buy_count/Panel_input/Image_inputbg/TextField_num", "99999");
  EXPECT_EQ(text(buy + "/num_gold"), "9,000");
}

TEST_F(AllianceEconomy, onlyWhoMayStocksTheStore) {
  // The catalog is paid from the alliance's points, not from honor, and the store opens on it
  // without any stock being sent.
  detail({technology}, {.nGangPoint = 10 * price});
  open<UnionStoreLayer>(own);
  EXPECT_FALSE(seen("Text_emptystore"));
  tap("ScrollView_item/Panel_row/Panel_storeitem1");
  ASSERT_EQ(top(), "BuyUnionConfirmLayer");
  changes(GANG_RLEVEL, 0, 2);
  tap(buy);
  EXPECT_EQ(top(), "BuyUnionConfirmLayer") << "the right went while the dialog was open";
  utils::popView(false);
  play(.5f);
  tap("ScrollView_item/Panel_row/Panel_storeitem1");
  EXPECT_EQ(top(), "NoticeLayer");
  EXPECT_EQ(sentOf<CSGangShopBuyReq>(), 0);
}

// Limits are 1000 for a load and a tax of 50: 1,000 sent arrive as 950.
TEST_F(AllianceEconomy, goodsForAnAllyFitTheFreighters) {
  playerData().stBasic.nResTax = 50, playerData().stBasic.nResGiveMax = 1000;
  open<UnionResHelpLayer>(3, "Lyra", 1230456);
  tap("Panel_bottom/Button_reshelp");
  EXPECT_EQ(top(), "NoticeLayer");
  play(3);
  networkManager->receive(SCGangMemSInfoResp{9});
  const std::string rows = "Panel_content/Panel_res_select/Panel_s";
  EXPECT_TRUE(seen(rows + "2"));
  EXPECT_FALSE(seen(rows + "3")) << "his base cannot use gas yet";
  networkManager->receive(SCGangMemSInfoResp{15});
  play(.1f);
  // The limit shows that gas takes six times the room: 166 * 6 = 996 fits into 1000, 167 * 6 =
  // 1002 does not. Refused input brings back the last good number.
  write(rows + "3/TextField_num", "166");
  for (auto* refused : {"167", "many", "-1"}) {
    write(rows + "3/TextField_num", refused);
    EXPECT_EQ(at<Edit>(rows + "3/TextField_num").text(), "166") << refused;
  }
  // The gas has to go first, because 996 of the 1000 are taken and the crystal below needs them
  // all.
  write(rows + "3/TextField_num", "0");
  write(rows + "1/TextField_num", "1,000");
  EXPECT_EQ(text(rows + "1/num_result"), "950");
  tap("Panel_bottom/Button_reshelp");
  tap("Panel_buy_confirm/Button_confirm");
  ASSERT_TRUE(lastSent<CSTroopOutGiveResReq>());
  EXPECT_EQ(lastSent<CSTroopOutGiveResReq>()->nCRYSTAL, 1000);
  EXPECT_FALSE(shows("UnionResHelpLayer"));
}

TEST_F(AllianceEconomy, battlesComeAndGoWhileTheyAreSeen) {
  int now = int(store()._curTime);
  open<UnionBattle>(own);
  EXPECT_TRUE(seen("Text_empty"));
  BattleRallySide ours{.nPos = 1230456, .nMaxCnt = 3, .nGangID = own, .vUnit = {{.nIconID = 1}}};
  // The battle's end lies five seconds back, and its clock must stop at zero instead of counting
  // below it.
  networkManager->receive(SCBatIngListResp{
      .stInfo = {.vBattle = {{._id = 1, .nEndTime = now - 5, .stAttk = {.nGangId = other}, .stDef = {.nGangId = own}}},
                 .vRally = {{._id = 2, .nEndTime = now + 60, .stAttk = ours}}}});
  play(.1f);
  EXPECT_EQ(text("ScrollView/Panel_row/Panel_alliancebattle/Text_time"), "Marching: 00:00:00");
  changes(BattleIngInfo_DEL, 1, 0);
  play(.1f);
  const std::string rally = "ScrollView/Panel_row/Panel_alliancerally_battle/";
  // One unit in a rally for three: the third place is free and shows a plus, a fourth does not
  // exist.
  EXPECT_TRUE(seen(rally + "Panel_legion_atk/Panel_headimg3/Image_plus"));
  EXPECT_FALSE(seen(rally + "Panel_legion_atk/Panel_headimg4"));
  EXPECT_TRUE(text(rally + "Text_time").starts_with("Rallying: "));
  changes(RallyChange_State, 2, RALLYSTATE_GOOUT);
  play(.1f);
  EXPECT_TRUE(text(rally + "Text_time").starts_with("Marching: "));
  changes(BattleRallyInfo_DEL, 2, 0);
  play(.1f);
  EXPECT_TRUE(seen("Text_empty"));
}
