/*
 * Exercises the upgrade dialog and the building data behind it, from the first tap to the server's
 * answer. An upgrade is shown as begun before the server has spoken, and a refusal takes it back
 * unless a change has confirmed it. The dialog reports to its opener through three callbacks,
 * which the fixture writes into one string, so that both the calls and their order can be
 * compared. Other tests change resources, levels or robots under an open dialog and check that it
 * follows. Purchases for credits go through a second question, and that must not lead to a double
 * or outdated order.
 */
#include "gen/protocol/buildings.h"
#include "gen/protocol/items.h"
#include "gen/protocol/session.h"
#include "gen/texts/building.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/layers/building/Screens.h"
#include "tests/Base.h"

class Upgrade : public Base {
protected:
  // The words are appended and not reset, so a test that opens the dialog twice finds "opened "
  // twice. Comparing the whole string makes sense after a single open.
  void open(int slot) {
    Callback<> opened(&me, [this] { happened += "opened "; }), closed(&me, [this] { happened += "closed "; });
    utils::createView<BuildingUpgradeMenuView>(
        slot, opened, closed, Callback<int>(&me, [this](int to) { happened += "to " + std::to_string(to); }));
    play(.1f);
  }
  // Being touchable and being grey are separate: while the robot is busy the button is grey and
  // can still be tapped.
  bool can(const std::string& button) { return at(dialog + button).touchable; }
  bool grey(const std::string& button) { return at(dialog + button).grey; }
  Owner me;
  std::string happened;
  // needs is built from dialog, so dialog has to be declared before it.
  const std::string dialog = "Panel_upgrade/", needs = dialog + "ScrollView_requirement/";
};

TEST_F(Upgrade, beginsOnceAndShowsItAtOnce) {
  open(mine);
  auto& button = at(dialog + "Button_upgrade");
  button.onRelease();
  button.onRelease();  // before the frame ends
  play(.1f);
  EXPECT_EQ(sentOf<CSBudLevelUpReq>(), 1);
  EXPECT_EQ(happened, "opened closed ");
  // No answer has come yet, so this state was set by the client itself. The error that follows
  // must undo it.
  EXPECT_EQ(store._buildMgr->slot(mine)->netData.nState, BUILIDSTATE_UPING);
  networkManager->receive(SCErrorMsg{.sError = "no"});
  EXPECT_EQ(store._buildMgr->slot(mine)->netData.nState, BUILIDSTATE_NULL);
}

TEST_F(Upgrade, keepsWhatTheServerHasConfirmed) {
  open(mine);
  tap(dialog + "Button_upgrade");
  // This change is the server's own word that the upgrade runs, so the later error must belong to
  // something else and may not reset the state.
  change({}, {{BUILDING_CGN_STATE, mine, BUILIDSTATE_UPING}});
  networkManager->receive(SCErrorMsg{.sError = "something else"});
  EXPECT_EQ(store._buildMgr->slot(mine)->netData.nState, BUILIDSTATE_UPING);
}

TEST_F(Upgrade, takesBackOnlyWhatWasRefused) {
  auto& base = *store._buildMgr;
  // Three orders are under way at once, and answers are matched to them in the order of sending.
  // The success settles mine, the error takes back solar, and centre goes on waiting.
  for (int place : {mine, solar, centre}) EXPECT_TRUE(base.upgrade(place));
  networkManager->receive(SCBudLevelUpResp{});
  networkManager->receive(SCErrorMsg{.sError = "no"});
  EXPECT_EQ(base.slot(mine)->netData.nState, BUILIDSTATE_UPING);
  EXPECT_EQ(base.slot(solar)->netData.nState, BUILIDSTATE_NULL);
  EXPECT_EQ(base.slot(centre)->netData.nState, BUILIDSTATE_UPING);
}

TEST_F(Upgrade, asksForEachResourceOnce) {
  // The limit is tried on both sides: the exact cost is enough, and one unit less blocks the plain
  // upgrade.
  int cost = store._buildMgr->slot(mine)->nextLvbuildingData->build_elecost;
  change({{Online_ResItem_ELEC, cost}});
  open(mine);
  EXPECT_FALSE(grey("Button_upgrade"));  // exactly enough
  change({{Online_ResItem_ELEC, cost - 1}});
  open(mine);
  EXPECT_FALSE(can("Button_upgrade"));
  EXPECT_TRUE(can("Button_upgradenow"));  // which pays for what is missing
  EXPECT_TRUE(at(needs + "Panel_res_need_0/Button_getmore").visible);
}

TEST_F(Upgrade, comesBackFromTheStoreWithWhatWasMissing) {
  utils::pushLayer<CommandcenterBaseinfo>();  // something to come back to
  change({{Online_ResItem_ELEC, 0}});
  open(mine);
  tap(needs + "Panel_res_need_0/Button_getmore");
  EXPECT_EQ(top(), "ResStationLayer");
  change({{Online_ResItem_ELEC, 10000000}});
  utils::popLayer();
  play(.1f);
  EXPECT_FALSE(grey("Button_upgrade"));
}

// A building requirement differs from a missing resource: credits cannot replace it, so the
// immediate upgrade is blocked as well.
TEST_F(Upgrade, leadsToTheBuildingThatIsMissing) {
  change({}, {{BUILDING_CGN_LEVEL, solar, 1}});
  open(mine);
  EXPECT_FALSE(can("Button_upgradenow"));
  tap(needs + "Panel_build_need/Button_goto");
  // The closed callback does not run on this way out; the opener hears only where to go, although
  // the dialog is gone.
  EXPECT_EQ(happened, "opened to " + std::to_string(solar));
  EXPECT_EQ(top(), "");
}

TEST_F(Upgrade, waitsForARobotAndSeesItComeFree) {
  begin(5, CDFUN_TYPE_BLDLVUP, centre, 100);
  // Robot 1 is tied to countdown 5, which makes it busy. Its 100 seconds are shown as 00:01:40,
  // and one second of update gives 00:01:39.
  change({}, {{BUILDPOS_FUNCD_ID, 1, 5}});
  open(mine);
  EXPECT_EQ(text(needs + "Panel_build_undone/Text_name"), "Command Center is upgrading! 00:01:40");
  EXPECT_TRUE(grey("Button_upgrade"));
  EXPECT_TRUE(can("Button_upgrade"));
  store.update(1);
  play(.1f);
  EXPECT_EQ(text(needs + "Panel_build_undone/Text_name"), "Command Center is upgrading! 00:01:39");
  // The robot is released first and its countdown ended afterwards; both happen before the dialog
  // gets a frame to redraw.
  change({}, {{BUILDPOS_FUNCD_ID, 1, 0}});
  end(5);
  play(.1f);
  EXPECT_FALSE(at(needs + "Panel_build_undone").visible);
  EXPECT_FALSE(grey("Button_upgrade"));
}

TEST_F(Upgrade, showsStoresOfResourcesThatThePlayerKnows) {
  // The number of rows depends on the level of the centre, not of the depot, which stays at 3. The
  // pairs lie around the steps: 9 gives two rows, 10 gives three, 14 still three and 15 four.
  for (auto [level, rows] : {std::pair{9, 2}, {10, 3}, {14, 3}, {15, 4}}) {
    change({}, {{BUILDING_CGN_LEVEL, centre, level}, {BUILDING_CGN_LEVEL, depot, 3}});
    open(depot);
    int shown = 0;
    for (int row = 1; row <= 4; row++) shown += at(dialog + "Panel_info" + std::to_string(row)).visible;
    EXPECT_EQ(shown, rows) << level;
  }
}

TEST_F(Upgrade, finishesAtOnceForCreditsOnce) {
  open(mine);
  tap(dialog + "Button_upgradenow");
  // The second release comes before a frame has passed, so the button itself must refuse it;
  // otherwise the credits would be spent twice.
  auto& pay = at("Panel_buy_confirm/Button_confirm");
  pay.onRelease();
  pay.onRelease();
  play(.3f);
  EXPECT_EQ(sentOf<CSBldDirectLevelupReq>(), 1);
  EXPECT_EQ(happened, "opened closed ");
}

TEST_F(Upgrade, isNotBegunByADoubleTapBesideAQuestion) {
  open(mine);
  auto& button = at(dialog + "Button_upgrade");
  // The place is taken before the question opens, so both taps land where the upgrade button lies
  // beneath it. Afterwards the question is gone and nothing has been ordered.
  Vec2 place = button.toWorld(button.size * .5f);
  tap(dialog + "Button_upgradenow");
  for (int taps = 2; taps > 0; taps--) {
    director->tap(place);
    play(.2f);
  }
  EXPECT_EQ(top(), "BuildingUpgradeMenuView");
  EXPECT_EQ(sentOf<CSBudLevelUpReq>(), 0);
}

TEST_F(Upgrade, sellsNoOtherLevelThanWasConfirmed) {
  open(mine);
  tap(dialog + "Button_upgradenow");
  auto price = text("Panel_buy_confirm/Button_confirm/num_gold");
  // A changed price keeps the question open with the new sum, but a changed level closes it, since
  // it would then sell something else than was asked for.
  change({{Online_ResItem_ELEC, 0}});
  play(.1f);
  EXPECT_NE(text("Panel_buy_confirm/Button_confirm/num_gold"), price);
  change({}, {{BUILDING_CGN_LEVEL, mine, 9}});
  play(.3f);
  EXPECT_EQ(top(), "BuildingUpgradeMenuView");
}

TEST_F(Upgrade, asksTheServerWhileBothRobotsWork) {
  begin(5, CDFUN_TYPE_BLDLVUP, centre, 100);
  begin(6, 9, 0, 1000000);
  begin(7, CDFUN_TYPE_BLDLVUP, solar, 100);
  // Robot 1 has work under countdown 5. Robot 2 is rented under countdown 6 and works under
  // countdown 7, so neither is free, and still the request goes out.
  change({}, {{BUILDPOS_FUNCD_ID, 1, 5}, {BUILDPOS_BASECD_ID, 2, 6}, {BUILDPOS_FUNCD_ID, 2, 7}});
  open(mine);
  tap(dialog + "Button_upgrade");
  EXPECT_EQ(sentOf<CSBudLevelUpReq>(), 1);
}

TEST_F(Upgrade, offersTheSecondRobotForAsLongAsItIsNeeded) {
  // The duration is the table time times 1000 divided by the speed. With the speed of 10 set
  // below, that makes times 100.
  int work = store._buildMgr->slot(mine)->nextLvbuildingData->building_time * 100,
      day = 86400;  // seconds: this player is slow
  struct Case {
    // rent is the number of seconds that the second robot is still hired, and days is how many
    // must be offered; 0 means that no question comes. A rent 60 seconds short of lacking three
    // whole days asks for 3. A rent that ends just with the work still asks for 2, and 60 seconds
    // more ask for none.
    int rent, days;
  } cases[] = {{0, work / day + 1}, {work - 3 * day + 60, 3}, {work, 2}, {work + 60, 0}};
  playerData().stBasic.nBldSpeed = 10;
  change({}, {{BUILDPOS_FUNCD_ID, 1, 5}});
  begin(5, CDFUN_TYPE_BLDLVUP, centre, 100);
  for (auto& c : cases) {
    if (c.rent) begin(6, 9, 0, c.rent);
    // A countdown of 0 means that the second robot is not hired at all.
    change({}, {{BUILDPOS_BASECD_ID, 2, c.rent ? 6 : 0}});
    sent.clear();
    open(mine);
    tap(dialog + "Button_upgrade");
    EXPECT_EQ(shows("MessageBoxView"), c.days > 0);
    if (c.days) {
      tap("Panel_confirmspeedup/Button_upgradenow");
      // A day costs 125 credits, so 3 days show 375.
      EXPECT_EQ(text("Panel_buy_confirm/Button_confirm/num_gold"), std::to_string(125 * c.days));
      tap("Panel_buy_confirm/Button_confirm");
      EXPECT_EQ(lastSent<CSBuyBldPosReq>()->nDay, c.days);
      // Buying the days does not begin the upgrade; the dialog stays for the player to do that.
      EXPECT_TRUE(shows("BuildingUpgradeMenuView"));
    } else {
      EXPECT_EQ(sentOf<CSBudLevelUpReq>(), 1);
    }
  }
}

/// Also an upgrade that robots would end for nothing: then the question says so.
TEST_F(Upgrade, canBeFinishedAtOnceHoweverShortItIs) {
  // The speed is chosen so that about 250 seconds remain: a table time of 100 gives a speed of
  // 400, and 100 * 1000 / 400 is 250.
  change({{BUILD_SPEED_CHANGED, store._buildMgr->slot(mine)->nextLvbuildingData->building_time * 1000 / 250}}, {});
  open(mine);
  tap(dialog + "Button_upgradenow");
  EXPECT_EQ(text("Panel_buy_confirm/Text_question"), texts::building::upgradeIsFree());
}

TEST_F(Upgrade, pictures) {
  change({}, {{BUILDING_CGN_LEVEL, dock, 3},
              {BUILDING_CGN_LEVEL, radar, 4},
              {BUILDING_CGN_LEVEL, turret, 9},
              {BUILDING_CGN_LEVEL, depot, 29}});
  for (int slot : {mine, centre, depot, dock, radar, turret, 2}) {
    open(slot);
    picture("upgrade-" + std::to_string(slot));
  }
  // The busy robot and the 10 crystals put a running upgrade and a missing resource into one
  // picture.
  begin(5, CDFUN_TYPE_BLDLVUP, dock, 200000);
  change({{Online_ResItem_CRYSTAL, 10}}, {{BUILDPOS_FUNCD_ID, 1, 5}});
  open(centre);
  picture("upgrade-busy");
}

TEST_F(Upgrade, sellsMaterialsByThePack) {
  utils::pushLayer<UpgradeMaterialBuyLayer>(14009, 12);
  play(.1f);
  for (auto [row, price] : {std::pair{1, "15"}, {2, "120"}, {3, "1,100"}, {4, "10,000"}})
    EXPECT_EQ(text("ScrollView_shop/Panel_shelf#" + std::to_string(row) + "/Button_buy/num_gold"), price);
  auto& button = at("ScrollView_shop/Panel_shelf#2/Button_buy");
  button.onRelease();
  button.onRelease();
  EXPECT_EQ(sentOf<CSShoppingReq>(), 1);
  networkManager->receive(SCShoppingResp{.nOk = 1});
  // The number owned comes with this change and not with the shopping answer, so the title can
  // show 10/12 only after it.
  change({}, {{ITEM_CHANGE_COUNT, 14009, 10}});
  EXPECT_EQ(text("Panel_tips/Text_title"), "Linking Nodes Required: 10/12");
  picture("materials");
}
