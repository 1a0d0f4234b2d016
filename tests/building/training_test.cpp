/*
 * Drives the training and trap windows through taps, typed counts and server messages, then checks
 * the shown text and the requests in sent. The fixture first gives the dock and the defence centre
 * a level and a limit on production, so that both windows can open on them. Tests change the
 * player data either directly or by a message, and call play so that the windows can follow. Where
 * a tap must meet a window that has had no time to follow, play is left out on purpose.
 */
#include "gen/protocol/buildings.h"
#include "gen/tables/building_data_building_order.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "tests/Base.h"

class Training : public Base {
protected:
  Training() {
    for (int slot : {dock, defence()}) {
      change({}, {{BUILDING_CGN_LEVEL, slot, 12}});
      store._buildMgr->proBuildInfo[slot] = {.nPos = slot, .nPdMax = 100};
    }
    playerData().stBasic.nTrapCapicy = 60;
    playerData().stBasic.nGuideID2 = 99;
    // The changes above belong to the setup, so the counts of requests start from nothing here.
    sent.clear();
  }
  // The slot is looked up in the generated table by building type; 0 means that the table has no
  // such building.
  static int defence() {
    for (auto& place : tables::building_data_building_order)
      if (place.building_type == buildings::DefenseCenter) return place.id;
    return 0;
  }
  Edit& field() { return at<Edit>("Panel_numselection/TextField_num"); }
  // The end of typing is called by hand, because the corrected count is read right after it.
  void type(const std::string& count) {
    field().setText(count);
    field().onEnd();
  }
};

TEST_F(Training, ordersTheCountThatItShows) {
  utils::createView<BuildTraining>(1, dock);
  play(.6f);
  EXPECT_EQ(field().text(), "100");
  // Whatever is below 1 or no number becomes 1, and 999999 becomes 100, the nPdMax of the slot.
  // The 12 comes last because it is the count that the order below must carry.
  for (auto [typed, shown] :
       {std::pair{"-5", "1"}, {"0", "1"}, {"x", "1"}, {"7", "7"}, {"999999", "100"}, {"12", "12"}}) {
    type(typed);
    EXPECT_EQ(field().text(), shown) << typed;
  }
  // The place is worked out once, before the first tap, so the second tap needs no button to be
  // found any more.
  auto button = at("Panel_bottom/Button_upgrade").toWorld({20, 20});
  director->tap(button);
  director->tap(button);  // in the same frame
  play(.3f);
  ASSERT_EQ(sentOf<CSBdProduceReq>(), 1);
  EXPECT_EQ(lastSent<CSBdProduceReq>()->nProdValue, 12);
  EXPECT_FALSE(shows("BuildTraining"));
}

TEST_F(Training, turnsToTheNextShipOnAllThatTellsOfIt) {
  utils::createView<BuildTraining>(1, dock);
  play(.6f);
  // One finger goes down at the given height, moves sideways and lifts. The ship's name is read at
  // once, with no frame played in between.
  auto swipe = [&](float y, float by) {
    director->touchBegan(1, {320, y});
    director->touchMoved({{1, {320 + by, y}}});
    director->touchEnded(1, {320 + by, y});
    return text("Panel_shipview/Text_name");
  };
  auto first = text("Panel_shipview/Text_name");
  // At three heights a swipe to the right must change the ship and the same swipe back must return
  // to the first one.
  for (float y : {850, 620, 480}) {
    EXPECT_NE(swipe(y, 200), first) << y;
    EXPECT_EQ(swipe(y, -200), first) << y;
  }
  EXPECT_EQ(swipe(180, -200), first) << "on the prices";

  constexpr Vec2 finger{72, 484};  // the first ship that the list shows
  director->tap(finger);
  auto chosen = text("Panel_shipview/Text_name");
  play(.3f);
  director->tap(finger);
  EXPECT_EQ(text("Panel_shipview/Text_name"), chosen) << "a double tap chooses one, though the list has moved";
}

TEST_F(Training, makesNoMoreTrapsThanFitAndThanArePaid) {
  utils::createView<TrapProduceLayer>(defence());
  play(.2f);
  EXPECT_EQ(field().text(), "60");
  // The count of 5 arrives while the window is open, and the capacity line must follow without
  // reopening it.
  networkManager->receive(SCPlayerInfoChange{.vForce = {{90000005, TRAP_CNT_CHANGE, 5}}});
  EXPECT_EQ(text("Panel_shipview/Text_capacity/Text_capacity_0"), "5/60") << "some were bought a moment ago";
  utils::clearViews();
  playerData().stResouce.vRes = {{0}, {0}, {0}, {0}};
  utils::createView<TrapProduceLayer>(defence());
  play(.2f);
  // With empty stores nothing can be paid, yet the count stays at 1 and not 0, so that a price
  // remains to be shown.
  EXPECT_EQ(field().text(), "1") << "to see what is missing";
}

TEST_F(Training, saysThatTheTrapRoomIsFull) {
  playerData().stBasic.nTrapCapicy = 0;
  utils::createView<TrapProduceLayer>(defence());
  play(.2f);
  EXPECT_TRUE(text("Panel_numselection/Text_lockedunit").starts_with("There is no room for more traps."));
  EXPECT_FALSE(at("Panel_numselection/Slider_useitem").visible);
  EXPECT_FALSE(at("Panel_bottom").visible);
  picture("traps-full");
}

TEST_F(Training, knowsWhatWasBoughtMeanwhile) {
  // These are references into the player data, while the pair below holds copies. Zeroing and
  // restoring through them therefore changes what the windows read.
  auto& crystal = playerData().stResouce.vRes[GAME_RESOURCE_TYPE_CRYSTAL];
  auto& electricity = playerData().stResouce.vRes[GAME_RESOURCE_TYPE_ELEC];
  auto before = std::pair(crystal, electricity);
  for (bool traps : {false, true}) {
    utils::screens().createLayer(utils::makeScreen<EarnCreditLayer>());
    crystal = electricity = {0};
    if (traps) utils::createView<TrapProduceLayer>(defence());
    else utils::createView<BuildTraining>(1, dock);
    play(.2f);
    if (!traps) type("7");
    auto price = text("Panel_bottom/Button_upgradenow/Text_upgradenow_pricenum");
    utils::pushLayer<EarnCreditLayer>();
    std::tie(crystal, electricity) = before;
    play(.3f);
    utils::popLayer();
    play(.3f);
    // The price is compared for ships alone. For traps the check passes by itself, and the count
    // of 1 is what is tested.
    EXPECT_TRUE(traps || text("Panel_bottom/Button_upgradenow/Text_upgradenow_pricenum") != price);
    EXPECT_EQ(field().text(), traps ? "1" : "7");
  }
}

TEST_F(Training, showsWhatIsBeingMadeUntilItIsDone) {
  begin(5, CDFUN_TYPE_TRAIN, dock, 100);
  // nPdCDID names the countdown begun above; that link lets end(5) finish this very production and
  // close the window.
  store._buildMgr->proBuildInfo[dock] = {.nPos = dock, .nPdCDID = 5, .nPdExlID = 90000001, .nPdNum = 40, .nPdMax = 100};
  utils::createView<BuildTraining>(1, dock);
  play(.2f);
  EXPECT_TRUE(at("Panel_building").visible);
  EXPECT_FALSE(at("Panel_bottom").visible);
  end(5);
  play(.2f);
  EXPECT_FALSE(shows("BuildTraining"));
}

/// A raid has just taken the resources, and there is no second question.
TEST_F(Training, sellsNothingAtAPriceThatNobodyHasRead) {
  change({{Online_ResItem_CRYSTAL, 10'000'000}, {Online_ResItem_ELEC, 10'000'000}});
  playerData().stBasic.nRMB = 1'000'000;
  utils::createView<BuildTraining>(1, dock);
  play(.6f);
  // No play follows, so the first tap meets the window before it has had a second with the new
  // price.
  change({{Online_ResItem_CRYSTAL, 0}, {Online_ResItem_ELEC, 0}});
  tap("Panel_bottom/Button_upgradenow");
  EXPECT_EQ(sentOf<CSBdProduceReq>(), 0);
  play(1);
  tap("Panel_bottom/Button_upgradenow");
  EXPECT_EQ(sentOf<CSBdProduceReq>(), 1);
}

/// On a slow line the stores still show what that one takes.
TEST_F(Training, sellsNothingWhileAnotherOrderIsUnderWay) {
  networkManager->send2Socket(CSBudLevelUpReq{.nPos = mine});
  utils::createView<BuildTraining>(1, dock);
  play(.6f);
  // The first tap finds the upgrade unanswered and orders nothing. The answer then clears the way,
  // so the second tap brings the count to 1.
  for (int ordered : {0, 1}) {
    tap("Panel_bottom/Button_upgradenow");
    EXPECT_EQ(sentOf<CSBdProduceReq>(), ordered);
    networkManager->receive(SCBudLevelUpResp{});
  }
}

TEST_F(Training, pictures) {
  utils::createView<BuildTraining>(1, dock);
  play(.4f);
  picture("training");
  utils::clearViews();
  utils::createView<TrapProduceLayer>(defence());
  play(.4f);
  picture("traps");
}
