/*
 * Tests the calls for supplies and the rescue missions, and with them the help texts and the list
 * of buffs. The fixture fills the player's data directly; the tests then open a screen, tap and
 * feed it answers from the server. Much of it concerns taps that come too early: while a request
 * is pending, just after its answer, or on a row that has moved. In these cases nothing may be
 * sent or paid for unasked.
 */
#include "gen/protocol/items.h"
#include "gen/protocol/player.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/para_client_client.h"
#include "gen/tables/rescuemission_rescuemission.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/Events.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "tests/Base.h"

/// The platform that calls supplies, and the station that sends rescue missions.
class Supplies : public Base {
protected:
  Supplies() {
    auto& player = playerData();
    player.stWishingWellIInfo.vWishingWellItemBaseInfo = {{900, 30}, {12000, 20}, {12000, 20}, {3000, 25}};
    player.stRescue = {
        .nFreeNums = 1, .nEnableDoNums = 2, .vRescure = {mission(1, 110001), mission(2, 110006), mission(3, 110004)}};
    change({}, {{BUILDING_CGN_LEVEL, buildings::AirdropPlace, 3}});
    // The change above may not count as something a test has sent.
    sent.clear();
  }
  static RescuemissionItem mission(int pos, int id) {
    return {.nPos = pos,
            .nId = id,
            .rewards = {.vRewards = {{1, 12345678}, {2, 5000}, {14001, 1}, {1, 10}, {2, 10}, {1, 10}}}};
  }
  // Sets how many free and paid calls are left, not how many were made.
  void wishes(int free, int paid) {
    playerData().stWishingWellIInfo.wishingWellUseInfo = {.nShopingWishNums = paid, .nFreeWishNums = free};
  }
};

TEST_F(Supplies, asksOnceADayBeforeAWishIsPaid) {
  // The number of paid calls left while none has been made today. With exactly that many the
  // screen asks first; with one fewer it sends at once.
  int first = tables::para_client_client.find(8)->Value -
              store._buildMgr->slot(buildings::AirdropPlace)->buildingData->building_para6;
  struct Case {
    int free, paid;
    int sent;
    // The screen on top after the tap: still the calls themselves, the question about paying, or a
    // notice when nothing is left.
    const char* asks;
  } cases[] = {{1, 50, 1, "WishingLayer"},
               {0, first, 0, "BuyConfirmSwishingView"},
               {0, first - 1, 1, "WishingLayer"},
               {0, 0, 0, "NoticeLayer"}};
  for (auto& c : cases) {
    utils::clearViews();
    play(3);
    wishes(c.free, c.paid);
    reconnect();
    utils::createView<WishingLayer>();
    play(.2f);
    sent.clear();
    tap("Panel_crystal");
    EXPECT_EQ(sentOf<CSWishingWellReq>(), c.sent) << c.free << " " << c.paid;
    EXPECT_EQ(top(), c.asks);
  }
}

TEST_F(Supplies, takeNoHigherPriceUnread) {
  wishes(0, 1);
  reconnect();
  utils::createView<WishingLayer>();
  play(.2f);
  tap("Panel_crystal");
  EXPECT_EQ(sentOf<CSWishingWellReq>(), 1);
  // The price changes before the answer to the first call arrives.
  change({}, {{WISH_SHOPING_PRECIE_CHANGED, GAME_RESOURCE_TYPE_CRYSTAL, 35}});
  networkManager->receive(SCWishingWellResp{.nOk = 1, .nRewardType = GAME_RESOURCE_TYPE_CRYSTAL, .nValue = 900});
  // The first tap after the answer is ignored, since the new price cannot have been read yet. Half
  // a second later a tap counts.
  for (int sent : {1, 2}) {
    tap("Panel_crystal");
    EXPECT_EQ(sentOf<CSWishingWellReq>(), sent);
    play(.5f);
  }
}

TEST_F(Supplies, celebratesALuckyCall) {
  wishes(2, 50);
  utils::createView<WishingLayer>();
  play(.2f);
  networkManager->receive(
      SCWishingWellResp{.nOk = 1, .nRewardType = GAME_RESOURCE_TYPE_CRYSTAL, .nValue = 60000, .nMultiple = 5});
  picture("supplies");
  networkManager->receive(
      SCWishingWellResp{.nOk = 1, .nRewardType = GAME_RESOURCE_TYPE_ELEC, .nValue = 24000, .nMultiple = 2});
  // Long enough for both celebrations to end; of the numbers they put up, one may still be
  // visible.
  play(12);
  int lucky = 0;
  for (auto& node : at("Panel_image").children()) lucky += node->name == "num_cri" && node->visible;
  EXPECT_EQ(lucky, 1);
  // The multiple must not become as many nodes: a value of 20000 has to stay below 5000 in the
  // whole scene.
  networkManager->receive(SCWishingWellResp{.nOk = 1, .nMultiple = 20000});  // however lucky
  EXPECT_LT(director->counts().nodes, 5000u);
}

TEST_F(Supplies, sendsOneRescueAtATime) {
  utils::pushLayer<RescueStationLayer>();
  play(.6f);
  EXPECT_EQ(text("ScrollView_task/Panel_task/Text_title"),
            tables::rescuemission_rescuemission.find(110006)->missionname);  // the best first
  tap("ScrollView_task/Panel_task/Image_arrow");
  picture("rescue");
  // With no missions left to send, the button sends nothing; with one left it does.
  playerData().stRescue.nEnableDoNums = 0;
  tap("ScrollView_task/Panel_task/Button_start");
  EXPECT_EQ(sentOf<CSRescueReq>(), 0);
  playerData().stRescue.nEnableDoNums = 1;
  play(3);
  tap("ScrollView_task/Panel_task/Button_start");
  ASSERT_EQ(sentOf<CSRescueReq>(), 1);
  // The position in the server's list: mission 110006 is shown first but stands second there.
  EXPECT_EQ(lastSent<CSRescueReq>()->nPos, 2);

  begin(8, CDFUN_TYPE_TRAIN, buildings::TeleportPlace, 600);
  // Ties the station to timer 8, as for a mission under way.
  store._buildMgr->proBuildInfo[buildings::TeleportPlace] = {.nPos = buildings::TeleportPlace, .nPdCDID = 8};
  // State 1 is under way, 2 is ready to be collected and 3 is done. Index 1 is the mission at
  // position 2.
  playerData().stRescue.vRescure[1].nState = 1;
  sent.clear();
  utils::pushLayer<RescueStationLayer>();
  play(.6f);
  picture("rescue-out");
  // While one mission is out, the others cannot be started.
  EXPECT_FALSE(at("ScrollView_task/Panel_task#2/Button_start").touchable);
  playerData().stRescue.vRescure[1].nState = 2;
  // The state was written straight into the data, so the open screen has to be told to read it
  // again.
  eventMgr->sendMessage(REFRESH_RESCUE);
  auto& collect = at("ScrollView_task/Panel_task/Button_collect");
  // The place is kept as a point on the screen, because the row below the finger will be another
  // one later.
  Vec2 finger = collect.toWorld(collect.size * .5f);
  director->tap(finger);
  ASSERT_EQ(sentOf<CSRescueReq>(), 1);
  EXPECT_EQ(lastSent<CSRescueReq>()->nReqType, 2);
  end(8);
  // The reward has been taken: the timer ends, the mission is done and the answer arrives before
  // the finger comes down again.
  playerData().stRescue.vRescure[1].nState = 3;
  networkManager->receive(SCRescueResp{.nOk = 1});
  change({}, {});
  play(.5f);
  director->tap(finger);  // a slow double tap: another mission has come there
  play(.3f);
  // The late tap must neither send a request nor open anything.
  EXPECT_EQ(sentOf<CSRescueReq>(), 1);
  EXPECT_EQ(top(), "RescueStationLayer");
}

TEST_F(Supplies, sendNobodyForAMissionThatIsAboutToGo) {
  utils::pushLayer<RescueStationLayer>();
  play(.6f);
  tap("ScrollView_task/Panel_task/Image_arrow");
  // New missions have been asked for and the answer is pending, so those on the screen may not be
  // started any more.
  networkManager->send2Socket(CSRescueFlashReq{.nOk = 1});
  tap("ScrollView_task/Panel_task/Button_start");
  EXPECT_EQ(sentOf<CSRescueReq>(), 0);
  EXPECT_EQ(top(), "RescueStationLayer");
}

/// The next one may cost something: that is known once the last one has been answered.
TEST_F(Supplies, callsOnceWhileACallIsUnderWay) {
  wishes(1, 50);
  utils::createView<WishingLayer>();
  play(.2f);
  // No answer comes between the taps. The pending call blocks the other card too, not just the one
  // tapped first.
  for (auto* card : {"Panel_crystal", "Panel_crystal", "Panel_elec"}) tap(card);
  EXPECT_EQ(sentOf<CSWishingWellReq>(), 1);
  EXPECT_EQ(top(), "WishingLayer");
}

/// The next call costs more.
TEST_F(Supplies, aDoubleTapPaysForOneCall) {
  wishes(0, 1);
  utils::createView<WishingLayer>();
  play(.2f);
  for (int paid : {1, 1, 2}) {  // a third tap is meant
    // The answer follows directly, so the second tap finds no call pending and has to be ignored
    // all the same.
    tap("Panel_crystal");
    EXPECT_EQ(sentOf<CSWishingWellReq>(), paid);
    networkManager->receive(SCWishingWellResp{.nOk = 1});
  }
}

TEST_F(Supplies, aNewOfferReplacesTheOneThatWasCovered) {
  utils::pushLayer<RescueStationLayer>();
  play(.6f);
  utils::pushLayer<EarnCreditLayer>();
  // The offer changes while another layer covers the station, and no message announces it. The
  // station has to notice when it is uncovered.
  playerData().stRescue.vRescure = {mission(1, 110004)};
  play(.3f);
  utils::popLayer();
  play(.6f);
  EXPECT_EQ(text("ScrollView_task/Panel_task/Text_title"),
            tables::rescuemission_rescuemission.find(110004)->missionname);
  // The old offer had three rows, so a second one here would be left over from it.
  EXPECT_FALSE(findByPath(at("ScrollView_task").inside(), "Panel_task#2"));
  // The new row has to work as well, not merely show the right title.
  tap("ScrollView_task/Panel_task/Image_arrow");
  EXPECT_TRUE(at("ScrollView_task/Panel_des").visible);
}

TEST_F(Supplies, helpTextsCloseByATapAnywhere) {
  // Opens the help from the screen now on top, closes it by a tap at the given point and expects
  // that same screen again. The views are cleared at the end, so the next call starts afresh.
  auto opens = [&](const char* button, Vec2 close) {
    play(.3f);
    std::string screen = top();
    tap(button);
    EXPECT_EQ(top(), "DailyRewardInfoLayer") << button;
    play(.5f);
    picture("help-" + screen);
    tap(close);
    play(.5f);
    EXPECT_EQ(top(), screen) << button;
    utils::clearViews();
  };
  const Vec2 onTheText{320, 568}, beside{320, 100};
  // In this loop at is a point and hides the fixture's method of that name.
  for (auto at : {onTheText, beside}) {
    utils::createView<WishingLayer>();
    opens("Image_infobg/Button_info", at);
    utils::createView<WallLayer>();
    opens("Panel_image/Image_defbar/Button_info", at);
    utils::createView1<BuildingRepairLayer>(28);
    opens("Panel_damaged/Button_info", at);
    utils::createView<SmShopLayer>();
    opens("Panel_refresh/Button_info", at);
  }
}

TEST_F(Supplies, aSlowTapOpensABuff) {
  utils::pushLayer<CityBuffLayer>();
  play(.6f);
  auto& row = at("ScrollView/Panel_shelf");
  Vec2 place = row.toWorld(row.size * .5f);
  // The finger stays down for 1.3 seconds. Refreshing the timers meanwhile must not replace the
  // row or drop the touch, or lifting the finger would open nothing.
  director->touchBegan(0, place);
  play(1.3f);  // the timers are refreshed meanwhile
  director->touchEnded(0, place);
  play(.5f);
  EXPECT_EQ(top(), "CityBuffListLayer");
  picture("buff-list");
}

TEST_F(Supplies, pictureOfTheLock) {
  utils::createView1<TelePortLockLayer>();
  picture("rescue-locked");
}
