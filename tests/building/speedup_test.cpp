/*
 * Starts a timer, opens the view that shortens it with items and checks which item and number are
 * proposed and when a request is sent. The stock has to be set before the view opens, as the
 * proposal is made from it. Later messages shorten the timer, remove items or answer requests, and
 * the view has to adapt its choice, ask again or close. Several tests make sure that a quick
 * second tap uses nothing more.
 */
#include "gen/protocol/buildings.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/player.h"
#include "gen/protocol/session.h"
#include "src/app/data/CDMgr.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/util/SpeedUps.h"
#include "tests/Base.h"

class Faster : public Base {
protected:
  static constexpr int min5 = 12101, hour = 12102, build5 = 12201;
  void own(std::vector<itemData> items) { itemMgr->initData(items); }
  // The timer must exist first, since the view is opened for its id 5. The kind decides which
  // items suit: those for building or those for research.
  void open(int kind, int seconds) {
    begin(5, kind, mine, seconds);
    utils::createAccerateView(kind == CDFUN_TYPE_BLDLVUP ? SpeedUp::build : SpeedUp::research, 5);
    play(.3f);
  }
  std::string count() { return at<Edit>("Panel_dialog/Panel_slider/TextField_num").text(); }
  // Sets the remaining time through a message from the server, without letting the clock run.
  void left(int seconds) {
    networkManager->receive(SCPlayerInfoChange{.vCDs = {{5, CD_CHANGE_FINTIME, seconds}}});
    play(.1f);
  }
};

TEST_F(Faster, spendsNothingOnTheFreeMinutes) {
  own({{.nItemID = min5, .nCnt = 10}});
  // The last 300 seconds are free, so 20 remain to be shortened and one item will do. Without the
  // free part it would be two. At 300 nothing is left to do and the view closes.
  open(CDFUN_TYPE_BLDLVUP, 320);
  EXPECT_EQ(count(), "1");
  left(300);
  EXPECT_EQ(top(), "");
}

/// They cost something as long as the building does not stand.
TEST_F(Faster, shortensTheLastMinutesOfANewBuilding) {
  change({}, {{BUILDING_CGN_LEVEL, mine, 0}});
  own({{.nItemID = min5, .nCnt = 10}});
  open(CDFUN_TYPE_BLDLVUP, 290);
  EXPECT_EQ(count(), "1");
  tap("Panel_dialog/Button_use");
  // An item of 300 seconds wastes ten here, hence the confirmation.
  tap("Panel_confirm/Panel_confirmspeedup/Button_upgradenow");
  EXPECT_EQ(sentOf<CSUseSpeedToolReq>(), 1);
}

TEST_F(Faster, keepsTheChoiceWhileItHelps) {
  own({{.nItemID = hour, .nCnt = 3}, {.nItemID = min5, .nCnt = 10}});
  open(CDFUN_TYPE_TECH, 3000);
  EXPECT_EQ(count(), "10");  // the shortest first
  tap("Panel_dialog/Panel_slider/Button_-");
  EXPECT_EQ(count(), "9");
  // 2900 seconds could still use ten items, so the chosen nine stay. 1000 seconds can use four at
  // most, which lowers the choice.
  left(2900);
  EXPECT_EQ(count(), "9");
  left(1000);
  EXPECT_EQ(count(), "4");
}

TEST_F(Faster, leavesAloneWhatIsBeingTyped) {
  own({{.nItemID = min5, .nCnt = 50}});
  open(CDFUN_TYPE_TECH, 90000);
  tap("Panel_dialog/Panel_slider/TextField_num");
  // The display is refreshed meanwhile but must not overwrite the field or end the typing.
  play(2);  // the countdown runs on
  ASSERT_TRUE(director->typing);
  director->typing->typed("3");
  play(2);
  EXPECT_EQ(count(), "3");
  tap("Panel_dialog/Button_use");
  ASSERT_TRUE(lastSent<CSUseSpeedToolReq>());
  EXPECT_EQ(lastSent<CSUseSpeedToolReq>()->nCnt, 3);
}

TEST_F(Faster, offersTheOnesForThisWorkBeforeThoseForAny) {
  own({{.nItemID = min5, .nCnt = 1}, {.nItemID = build5, .nCnt = 1}});
  open(CDFUN_TYPE_BLDLVUP, 20000);
  // Both items would help; the one that suits nothing but building goes first.
  tap("Panel_dialog/Button_use");
  EXPECT_EQ(lastSent<CSUseSpeedToolReq>()->nItemID, build5);
}

TEST_F(Faster, proposesAllThatHelpAndAsksAboutEverySecond) {
  own({{.nItemID = min5, .nCnt = 10}});
  // Three items make 900 seconds, one more than needed. They are all proposed, but even that
  // single second has to be confirmed.
  open(CDFUN_TYPE_TECH, 899);
  EXPECT_EQ(count(), "3");
  tap("Panel_dialog/Button_use");
  EXPECT_EQ(sentOf<CSUseSpeedToolReq>(), 0);
  EXPECT_TRUE(at("Panel_confirm").visible);
}

TEST_F(Faster, asksBeforeItWastesAndSendsOnce) {
  own({{.nItemID = hour, .nCnt = 1}});
  open(CDFUN_TYPE_TECH, 600);
  tap("Panel_dialog/Button_use");
  // Closing the question sends nothing, and the next tap asks again.
  tap("Panel_confirm/Panel_confirmspeedup/Button_close");
  EXPECT_FALSE(at("Panel_confirm").visible);
  tap("Panel_dialog/Button_use");
  EXPECT_EQ(sentOf<CSUseSpeedToolReq>(), 0);
  auto& confirm = at("Panel_confirm/Panel_confirmspeedup/Button_upgradenow");
  confirm.onRelease();
  confirm.onRelease();
  EXPECT_EQ(sentOf<CSUseSpeedToolReq>(), 1);
  // After a refusal the view stays open, and the timer must not have been shortened in advance.
  networkManager->receive(SCErrorMsg{.sError = "no"});
  play(.1f);
  EXPECT_TRUE(shows("AccerateView"));
  EXPECT_GT(store._cdMgr->getCDByID(5)->nLeftTime, 500);  // as it was
}

TEST_F(Faster, aDoubleTapUsesItemsOnce) {
  own({{.nItemID = min5, .nCnt = 10}});
  open(CDFUN_TYPE_TECH, 90000);
  // The answer comes at once, so no request is pending at the second tap; it still has to be
  // ignored as part of a double tap. The third counts.
  for (int used : {1, 1, 2}) {
    tap("Panel_dialog/Button_use");
    networkManager->receive(SCUseSpeedToolResp{.nOK = 1});
    EXPECT_EQ(sentOf<CSUseSpeedToolReq>(), used);
  }
}

TEST_F(Faster, goesOnWithTheNextItem) {
  own({{.nItemID = hour, .nCnt = 1}, {.nItemID = min5, .nCnt = 1}});
  open(CDFUN_TYPE_TECH, 100000);
  auto gone = [&](int item) { change({}, {{ITEM_CHANGE_DEL, item, 0}}); };
  // The chosen item disappears, and the view moves on to the hour by itself.
  gone(min5);
  play(.1f);
  EXPECT_EQ(text("Panel_dialog/Panel_slider/Text_acctime"), "Acceleration time: 01:00:00");
  tap("Panel_dialog/Button_use");
  EXPECT_EQ(sentOf<CSUseSpeedToolReq>(), 0) << "the second tap of a double tap meant the last item";
  // After half a second a tap is no longer taken for the second half of a double tap.
  play(.5f);
  tap("Panel_dialog/Button_use");
  EXPECT_EQ(sentOf<CSUseSpeedToolReq>(), 1);
  // With the last item gone, the answer closes the view.
  gone(hour);
  networkManager->receive(SCUseSpeedToolResp{});
  play(.1f);
  EXPECT_FALSE(shows("AccerateView"));
}

TEST_F(Faster, choosesTheItemThatWasTappedThoughOthersGo) {
  own({{.nItemID = min5, .nCnt = 1}, {.nItemID = hour, .nCnt = 1}, {.nItemID = 12103, .nCnt = 1}});
  open(CDFUN_TYPE_TECH, 100000);
  play(.5f);
  auto& tile = at("Panel_dialog/Panel_selectitem/ScrollView_item/Panel_speedupitem#2");
  director->tap(tile.toWorld(tile.size * .5f));
  // The first tile disappears right after the tap, so the others move up. The choice must stay
  // with the item, not with the second place.
  change({}, {{ITEM_CHANGE_DEL, min5, 0}});
  play(.3f);
  EXPECT_EQ(text("Panel_dialog/Panel_slider/Text_acctime"), "Acceleration time: 01:00:00");
}

TEST_F(Faster, pictures) {
  own({{.nItemID = min5, .nCnt = 120},
       {.nItemID = hour, .nCnt = 3},
       {.nItemID = 12103, .nCnt = 3},
       {.nItemID = build5, .nCnt = 8},
       {.nItemID = 12203, .nCnt = 1}});
  open(CDFUN_TYPE_BLDLVUP, 200000);
  picture("speedup");
  tap("Panel_dialog/Panel_selectitem/ScrollView_item/Panel_speedupitem#4");
  left(9000);
  tap("Panel_dialog/Button_use");
  picture("speedup-confirm");
}
