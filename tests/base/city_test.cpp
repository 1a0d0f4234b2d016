// What the home base shows over its buildings, and what taps there do.
#include "common/Quests.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/items.h"
#include "gen/protocol/player.h"
#include "gen/protocol/session.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/task_task.h"
#include "src/app/config/paramsConfig.h"
#include "src/app/config/uiBase.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/Events.h"
#include "src/app/GlobalVar.h"
#include "src/app/layers/base/Finger.h"
#include "src/app/layers/base/MainCityMenu.h"
#include "src/app/layers/base/Screens.h"
#include "src/app/layers/base/TopBar.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/map/Screens.h"
#include "tests/Client.h"
#include "tests/FullBase.h"

// The fixture puts a full base on the screen before each test. Tests then change the store's data
// directly or let the network manager receive a server message, let time pass with play(), and
// look at what the slots show, which screen is on top and what was sent.
class City : public Client {
protected:
  City() { open(fullBase()); }
  ~City() override { city = nullptr; }

  // The data has to be in the store before the layer is created. A test may call this again to
  // start over with other data; city then points at the new layer, so references taken from slot()
  // before that are no longer the ones to look at. Clearing sent at the end makes a test count
  // only what it causes itself.
  void open(SCUserData data) {
    store.initPlayerData(data);
    city = &static_cast<MainCityLayer&>(utils::screens().createLayer(utils::makeScreen<MainCityLayer>()));
    play(.6f);  // it lets touches through
    sent.clear();
  }
  SlotNode& slot(int position) { return *city->slot(position); }
  Countdown& countdown(int id) { return store._cdMgr->cdList.at(id); }
  // Both fields are set so that they agree: time done and time left add up to nAllTime. With 1000
  // s in all and 301 left, done becomes 699.
  void leave(Countdown& cd, double seconds) {
    cd.done = cd.nAllTime - seconds;
    cd.nLeftTime = seconds;
  }
  /// Brings the building into view and touches it, or its bubble.
  void touch(int position, Vec2 beside = {0, 30}) {
    // The map needs time to scroll, and seenAt() turns a point of the map into one of the display
    // for the view of that moment. So the wait comes first and the conversion after it.
    city->scroll2Pos(slot(position).templatePos);
    play(1.1f);
    tap(city->sv.seenAt(slot(position).templatePos + beside));
  }

  // Bubbles hang higher than the spot that touch() hits by default: 150 above the building's
  // position instead of 30.
  static constexpr Vec2 bubble{0, 150};
  PlayerStore& store = ::store();
  MainCityLayer* city;
};

TEST_F(City, offersWhatAnUpgradeAllows) {
  constexpr int place = buildings::CentrePlace;
  auto& work = countdown(slot(place).data.netData.nCDID);
  // Finishing for nothing begins somewhere between 301 and 299 s. Help is offered only with a gang
  // and while nAskedHelp is 1, and the free finish goes before it. A building at level 0 is never
  // free here: with 10 s left it still offers help, or nothing without a gang.
  struct {
    double left;
    int gang, askedHelp, level;
    Bubble shown;
  } cases[] = {
      {301, 5, 1, 3, Bubble::canHelp}, {301, 5, 2, 3, Bubble::none},   {301, 0, 1, 3, Bubble::none},
      {299, 5, 1, 3, Bubble::free},    {10, 5, 1, 0, Bubble::canHelp}, {10, 0, 1, 0, Bubble::none},
  };
  for (auto& c : cases) {
    leave(work, c.left);
    work.nAskedHelp = c.askedHelp;
    playerData().stBasic.nGangID = c.gang;
    slot(place).data.netData.nLevel = c.level;
    // A slot looks at its data as time passes, so a short step is needed between the change and
    // the check.
    play(.05f);
    EXPECT_EQ(slot(place).spTpye, c.shown) << c.left << " s left at level " << c.level;
    // Whatever the bubble says, the timer stays, since in each case some time is left.
    EXPECT_TRUE(slot(place).cdbar);
  }
}

TEST_F(City, finishesForNothingAtOnce) {
  constexpr int place = buildings::CentrePlace;
  int work = slot(place).data.netData.nCDID;
  leave(countdown(work), 100);
  play(.05f);
  touch(place);
  ASSERT_TRUE(lastSent<CSUseGoldspeedToolReq>());
  EXPECT_EQ(lastSent<CSUseGoldspeedToolReq>()->nCDID, work);
  EXPECT_FALSE(slot(place).cdbar);  // before the server has answered
  // The base acts as if the request had succeeded, so a refusal has to bring back what the tap
  // took away.
  networkManager->receive(SCErrorMsg{.sError = "no"});
  play(.1f);
  EXPECT_EQ(slot(place).spTpye, Bubble::free);
}

TEST_F(City, showsShipsThatWaitAndCollectsThem) {
  constexpr int dock = 28, traps = 40, academy = buildings::AcademyPlace;
  // All three have work with no time left, so they differ only in what kind of building they are.
  for (int place : {dock, traps, academy}) leave(countdown(store._buildMgr->getShipData(place)->nPdCDID), 0);
  play(.05f);
  EXPECT_EQ(slot(dock).spTpye, Bubble::produce);
  EXPECT_EQ(slot(traps).spTpye, Bubble::produce);
  EXPECT_EQ(slot(academy).spTpye, Bubble::none);  // research is not collected
  touch(dock, bubble);
  EXPECT_EQ(sentOf<CSBdRejoinReq>(), 1);
  // The bubble goes with the tap and not with the answer; only the error below brings it back.
  EXPECT_EQ(slot(dock).spTpye, Bubble::none);
  networkManager->receive(SCErrorMsg{.sError = "no"});
  play(.1f);
  EXPECT_EQ(slot(dock).spTpye, Bubble::produce);
}

TEST_F(City, opensNothingByTheSecondTapOnWhatItBringsIn) {
  constexpr int dock = 28;
  leave(countdown(store._buildMgr->resBuildInfo[1].nPdCDID), 0);
  leave(countdown(store._buildMgr->getShipData(dock)->nPdCDID), 0);
  for (int place : {1, dock}) {
    city->scroll2Pos(slot(place).templatePos);
    play(1.1f);
    // The dock is touched on the building itself and the mine on its bubble, so both ways to
    // collect are covered.
    Vec2 at = city->sv.seenAt(slot(place).templatePos + (place == dock ? Vec2{0, 30} : bubble));
    // The point is computed once and hit twice, .2 s apart. The first tap removes the bubble, so
    // the second meets a building with nothing to collect, which would normally open its ring.
    for (int taps = 0; taps < 2; taps++) {
      director->tap(at);
      play(.2f);
    }
    EXPECT_EQ(city->buildMenu.shown(), nullptr) << "of " << place << ", or of what stands behind it";
  }
  // One request for the mine and one for the dock: the second taps must not send anything either.
  EXPECT_EQ(sentOf<CSHavestResReq>() + sentOf<CSBdRejoinReq>(), 2);
}

TEST_F(City, emptiesMinesByTapsAndBySwipe) {
  // Mines 1 and 2 have 1000 s left and mine 3 has 3000, so only the first two are full enough to
  // show a bubble.
  for (int mine : {1, 2, 3}) leave(countdown(store._buildMgr->resBuildInfo[mine].nPdCDID), mine == 3 ? 3000 : 1000);
  play(.05f);
  EXPECT_EQ(slot(1).spTpye, Bubble::greed);
  EXPECT_EQ(slot(3).spTpye, Bubble::none);  // a sixth is not worth a way
  touch(1);
  EXPECT_EQ(sentOf<CSHavestResReq>(), 1);
  EXPECT_EQ(slot(1).spTpye, Bubble::none);
  networkManager->receive(SCErrorMsg{.sError = "no"});  // refused: it is as full as before
  // What the error may have opened is closed first, or it would take the next touch.
  utils::clearViews();
  play(.1f);
  sent.clear();
  touch(1, bubble);
  EXPECT_EQ(sentOf<CSHavestResReq>(), 1);
  networkManager->receive(SCErrorMsg{.sError = "no"});
  utils::clearViews();
  sent.clear();
  // Halfway between the two mines both bubbles can be reached without scrolling, which the swipe
  // needs.
  city->scroll2Pos((slot(1).templatePos + slot(2).templatePos) * .5f);
  play(1.1f);
  auto at = [&](int mine) { return city->sv.seenAt(slot(mine).templatePos + bubble); };
  Vec2 before = city->bgWIdget.pos;
  director->touchBegan(1, at(1));
  // The factor 1.7 puts the point 70 % of the distance past the second bubble. A check of the
  // finger's positions alone would miss that bubble; the whole way between two events has to
  // count.
  Vec2 beyond = mix(at(1), at(2), 1.7f);  // a fast finger: no event tells of the second bubble itself
  director->touchMoved({{1, beyond}});
  play(.03f);
  director->touchEnded(1, beyond);
  EXPECT_EQ(sentOf<CSHavestResReq>(), 2);
  EXPECT_EQ(city->bgWIdget.pos, before);  // the map stays where it is
}

TEST_F(City, boostsAMineForCreditsAndLeavesWhatTheBagHolds) {
  constexpr int mine = 1;  // the only ones that are boosted are 5 and 10
  auto* boost = ItemMgr::getItemBytype(uiConfig::buildingSpeedTool(buildings::CrystalMine));
  // Three boosts are in the bag, so a request that simply used one of them would be possible. The
  // test wants the purchase all the same.
  itemMgr->initData({{.nItemID = boost->id, .nCnt = 3}});
  touch(mine);
  ASSERT_EQ(city->buildMenu.shown(), &slot(mine));
  std::vector<Widget*> buttons;
  // The ring holds other parts too. Only visible ones with a Text_button count as buttons, and
  // their order matters, as the second one is the offer for credits.
  for (auto& part : city->buildMenu.child("buttons")->children())
    if (part->child("Text_button") && part->visible) buttons.push_back(dynamic_cast<Widget*>(part.get()));
  EXPECT_EQ(buttons.size(), 5u);
  tap(*buttons[1]);
  tap(*findByPath(utils::screens().top()->widget(), "Panel_buy_confirm/Button_confirm"));
  // The purchase and the boost both go out after a single confirmation, without waiting for an
  // answer to the first.
  ASSERT_EQ(sentOf<CSShoppingReq>(), 1);
  EXPECT_EQ(sentOf<CSResBoostReq>(), 1);
}

/// On a slow line the bag still holds the boost that the first mine has taken.
TEST_F(City, boostsTwoMinesWithTwoItemsOfItsOwn) {
  auto* boost = ItemMgr::getItemBytype(uiConfig::buildingSpeedTool(buildings::CrystalMine));
  // No answer comes between the two mines, so the bag's count does not change. With one item the
  // second tap must send nothing, which makes 1 request; with two items both mines send, which
  // makes 2.
  for (int owned : {1, 2}) {
    itemMgr->initData({{.nItemID = boost->id, .nCnt = owned}});
    for (int mine : {1, 2}) {
      touch(mine);
      tap(*city->buildMenu.child("buttons")->child("BOOST"));
      play(1);
    }
    EXPECT_EQ(sentOf<CSResBoostReq>(), owned);
    reconnect();
    sent.clear();
  }
}

TEST_F(City, closesTheRingWhenWhatItsButtonsTellOfIsOver) {
  for (float moment : {.05f, 1.f}) {  // it still opens then, or is open
    // Each round needs a new base, because the one before has lost both countdowns.
    open(fullBase());
    // Mine 5 is tied to its boost's countdown, and place 26 to the countdown its slot shows.
    for (auto [place, countdown] : {std::pair{5, buildMgr().mine(5)->nBoostCDID}, {26, slot(26).cddata->_id}}) {
      city->buildMenu.popMenu(slot(place));
      play(moment);
      ASSERT_EQ(city->buildMenu.shown(), &slot(place));
      networkManager->receive(SCPlayerInfoChange{.vCDs = {{countdown, CD_CHANGE_DEL}}});
      play(1);
      EXPECT_EQ(city->buildMenu.shown(), nullptr) << place << " after " << moment;
    }
  }
}

TEST_F(City, opensTheRingUnlessTheMapWasDragged) {
  constexpr int place = 21;  // the depot
  touch(place);
  EXPECT_EQ(city->buildMenu.shown(), &slot(place));
  city->buildMenu.close();
  // The ring has to be gone before the second part, or the last check would see the old one.
  play(1);
  Vec2 at = city->sv.seenAt(slot(place).templatePos);
  director->touchBegan(1, at);
  // Moving by 20 is already a drag, so lifting the finger there opens nothing even though it went
  // down on the building.
  director->touchMoved({{1, at + Vec2{20, 0}}});
  director->touchEnded(1, at + Vec2{20, 0});
  play(1);
  EXPECT_EQ(city->buildMenu.shown(), nullptr);
}

TEST_F(City, keepsAllItTakesAndGivesItBack) {
  auto counts = [&] { return director->counts(); };
  // Covers the base with another screen and uncovers it again, with time for both changes to
  // finish.
  auto visit = [&] {
    utils::pushLayer<ResStationLayer>();
    play(1);
    utils::popLayer();
    play(2);
  };
  // One visit goes before the count, so that what is created once and then kept does not look like
  // a leak.
  visit();
  auto before = counts();
  // Twenty rounds lift a steady leak above the tolerance: one listener left behind by each visit
  // makes 20, where 5 are allowed.
  for (int i = 0; i < 20; i++) visit();
  EXPECT_LE(counts().nodes, before.nodes + 40);         // sparks and the merchant's bubble come and go
  EXPECT_LE(counts().listeners, before.listeners + 5);  // as bubbles do
}

TEST_F(City, floatsWhatTheTopBarGained) {
  // The bar's second child is the node to which the floating numbers are added.
  auto& above = *city->topBar->children()[1];
  size_t before = above.children().size();
  for (int mine = 0; mine < 3; mine++) {  // emptied so quickly that three numbers would cover each other
    // The message carries the new total and not the gain, so the amount is read again in each
    // round.
    int now = store.resource(GAME_RESOURCE_TYPE_CRYSTAL);
    networkManager->receive(SCPlayerInfoChange{.vOnlines = {{Online_ResItem_CRYSTAL, now + 250}}});
    play(.1f);
  }
  // Three gains of 250 within .3 s share one label, which adds them up to 750. It removes itself
  // later.
  ASSERT_EQ(above.children().size(), before + 1);
  EXPECT_EQ(dynamic_cast<Label&>(*above.children().back()).text(), "+750");
  play(1.2f);
  EXPECT_EQ(above.children().size(), before);
}

TEST_F(City, tellsASmallBaseWhenTheMerchantComes) {
  open(fullBase(1));
  Vec2 stall = findByPath(city->bgWIdget, "Panel_actor/ProjectNode_shop")->pos;
  city->scroll2Pos(stall);
  // The second round makes sure that closing the notice leaves the stall ready for another tap.
  for (int time = 1; time <= 2; time++) {
    play(1.1f);
    tap(city->sv.seenAt(stall + Vec2{0, 20}));
    EXPECT_EQ(top(), "MerchantLock") << time;
    utils::clearViews();
  }
}

TEST_F(City, isCalledByTheMerchantAgainAndAgain) {
  // A call is any visible child of the status layer that contains a hint bubble.
  auto calls = [this] {
    return std::ranges::any_of(city->resStatusLayer.children(),
                               [](auto& node) { return node->visible && node->child("Panel_hintbubble"); });
  };
  // Opening anew starts the merchant's clock at a known moment. With the .6 s inside open(), the
  // checks fall at about .6, 4.6 and 23.6 s.
  open(fullBase());
  EXPECT_TRUE(calls());
  play(4);
  EXPECT_FALSE(calls());
  play(19);
  EXPECT_TRUE(calls());
}

TEST_F(City, showsTheWallsDamage) {
  // Gives one digit for each picture that is visible: 1 for the whole wall, 2 to 4 for growing
  // damage. Ten digits therefore also mean that each of the ten pieces shows exactly one picture.
  auto looks = [&] {
    std::string all;
    for (int i = 1; i <= 10; i++)
      for (int look = 0; auto* name : {"building", "damaged1", "damaged2", "damaged3"}) {
        look++;
        if (findByPath(city->bgWIdget, "Panel_actor_above/wall_small" + std::to_string(i) + "/Panel_select/" + name)
                ->visible)
          all += std::to_string(look);
      }
    return all;
  };
  // The looks change between 75 and 74 percent, and again on the way to 25 and to 0, where only
  // pieces 5 and 6 still get worse. More than the maximum counts as whole, and so does 0 of 0,
  // where no ratio can be formed.
  struct {
    int now, most;
    std::string looks;
  } cases[] = {{100, 100, "1111111111"}, {900, 100, "1111111111"}, {75, 100, "2211111122"}, {74, 100, "3212222123"},
               {25, 100, "4323223234"},  {0, 100, "4323443234"},   {0, 0, "1111111111"}};
  for (auto& c : cases) {
    playerData().stWallStatusInfo.nDefValue = c.now;
    playerData().stWallStatusInfo.nMaxDefValue = c.most;
    // The wall is told to look at the new values by this message; setting them is not enough.
    eventMgr->sendMessage(REFRESH_WALL_LAYER);
    EXPECT_EQ(looks(), c.looks) << c.now << " of " << c.most;
  }
}

TEST_F(City, takesATapOnEveryBuilding) {
  std::map<std::string, std::vector<int>> opened;
  // Nothing is under construction and each mine starts its run again, so no bubble for collecting
  // or finishing takes the tap that is meant for the building. Places without a mine reset
  // countdown 1 instead, which only keeps the expression simple.
  for (auto& [position, place] : city->_buildWidgetArray) {
    place.data.netData.nState = BUILIDSTATE_NULL;
    countdown(store._buildMgr->resBuildInfo.contains(position) ? store._buildMgr->resBuildInfo[position].nPdCDID : 1)
        .done = 0;
  }
  // Sorts the positions by what the tap led to: another screen, the building's own ring, or
  // nothing. A failure then lists the positions that stayed silent.
  for (auto& [position, place] : city->_buildWidgetArray) {
    touch(position);
    auto screen = top();
    opened[screen != "MainCityLayer"           ? screen
           : city->buildMenu.shown() == &place ? "ring"
                                               : "nothing"]
        .push_back(position);
    // Both are closed before the next tap, or a leftover ring or screen would be counted for the
    // wrong building.
    utils::clearViews();
    city->buildMenu.close();
    play(.5f);
  }
  EXPECT_EQ(opened["nothing"], std::vector<int>());
  EXPECT_EQ(opened["ring"].size(), 51u);
}

TEST_F(City, hiresASecondRobotForMoney) {
  auto& second = *findByPath(city->widget(), "Panel_progress/Panel_progress_bar_extra");
  // An empty second building position means that the second robot is not hired, so its bar offers
  // the purchase.
  playerData().stBasic.stBuildPos2 = {};
  play(.05f);
  tap(second);
  ASSERT_EQ(top(), "BuyConfirmSwishingView");
  tap(*findByPath(utils::screens().top()->widget(), "Panel_buy_confirm/Button_confirm"));
  ASSERT_TRUE(lastSent<CSBuyBldPosReq>());
  EXPECT_EQ(lastSent<CSBuyBldPosReq>()->nDay, 2);
}

TEST_F(City, leadsToTheBuildingThatAQueueWorksOn) {
  auto& first = *findByPath(city->widget(), "Panel_progress/Panel_progress_bar");
  auto& site = slot(buildings::CentrePlace);
  // The view starts away from the site, so that the tap on the bar has to move it.
  city->scroll2Pos(1);
  play(1.1f);
  tap(first);
  play(1.2f);
  EXPECT_NEAR(city->sv.seenAt(site.templatePos).y, uiConfig::moveCityPos.y, 1);
  EXPECT_EQ(sentOf<CSUseGoldspeedToolReq>(), 0);
  // With 100 s left the upgrade can be finished for nothing, and the same bar now sends the
  // request instead of only leading there.
  leave(countdown(site.data.netData.nCDID), 100);
  play(.05f);
  tap(first);
  EXPECT_EQ(sentOf<CSUseGoldspeedToolReq>(), 1);  // and the last minutes cost nothing
}

TEST_F(City, comesCloseToABuildingAndBack) {
  auto& place = slot(27);
  // The view has to come back on both ways out: by the back button, and when all views are cleared
  // without it.
  for (bool told : {true, false}) {
    city->buildMenu.popMenu(place);
    play(.5f);
    // Remembers which point of the map lies in the middle of the display, to compare it once the
    // upgrade view is gone.
    Vec2 before = city->sv.mapPoint(display::centre);
    tap(*city->buildMenu.child("buttons")->child("UPGRADE"));
    play(.6f);
    utils::pushLayer<ResStationLayer>();  // for what the upgrade needs
    play(1);
    utils::popLayer();
    // Another screen came and went on top. The upgrade view must still be open, with the building
    // at its close-up position and the base's own bars hidden.
    play(2);
    EXPECT_EQ(top(), "BuildingUpgradeMenuView");
    EXPECT_NEAR((city->sv.seenAt(place.templatePos) - uiConfig::cityPos).length(), 0, .5f);
    EXPECT_FALSE(city->widget().visible);
    if (told) tap("Panel_upgrade/Button_back");
    else utils::clearViews();  // as when the alliance sends the player away
    play(1);
    EXPECT_NEAR((city->sv.mapPoint(display::centre) - before).length(), 0, .5f);
    EXPECT_EQ(city->bgWIdget.scale.x, 1);
    EXPECT_TRUE(city->widget().visible);
  }
}

TEST_F(City, comesBackWithoutTheGroundBelowTheLand) {
  city->sv.show(city->sv.closeUp({1500, -256}, {display::centre.x, 0}, 1.5f));  // where two fingers may look
  // Makes sure that the view really shows ground below the land; otherwise the checks at the end
  // would prove nothing.
  ASSERT_LT(city->sv.mapPoint({}).y, -200);
  utils::pushLayer<ResStationLayer>();
  play(1);
  utils::popLayer();
  play(1);
  EXPECT_EQ(city->sv.zoom(), 1);
  EXPECT_GE(city->sv.mapPoint({}).y, 0);
}

TEST_F(City, takesAPinchForNoTap) {
  city->scroll2Pos(21);
  play(1.1f);
  Vec2 at = city->sv.seenAt(slot(21).templatePos + Vec2{0, 30});
  director->touchBegan(1, at);
  director->touchBegan(2, at + Vec2{150, 0});
  director->touchMoved({{2, at + Vec2{200, 0}}});
  // The second finger leaves first. The first one then lifts exactly where it went down, which
  // taken alone looks like a tap.
  director->touchEnded(2, at + Vec2{200, 0});
  director->touchEnded(1, at);
  play(.5f);
  EXPECT_EQ(city->buildMenu.shown(), nullptr);
}

TEST_F(City, pointsAtTheQuestWhenNobodyTouchesAnything) {
  auto& bar = utils::find(city->widget(), "Panel_task/Image_bg");
  // Lets the finger go, waits a little longer than its delay and takes a bar that is no longer
  // fully opaque as the sign that it points there.
  auto points = [&] {
    city->finger->release();
    play(uiConfig::fingerPos_wait_time + .4f);
    return bar.opacity < 255;
  };
  networkManager->receive(SCPlayerTaskStatusResp{});
  EXPECT_FALSE(points()) << "there is no quest";
  EXPECT_FALSE(utils::find(bar, "Panel_go").visible);
  networkManager->receive(SCPlayerTaskStatusResp{
      .taskStatusLst = {{{.nCurrentTaskId = tables::task_task.begin()->id, .nTaskType = TaskMgr::recommended}}}});
  EXPECT_TRUE(points());
  EXPECT_TRUE(utils::find(bar, "Panel_go").visible);
  // A touch anywhere ends the pointing, and the bar is fully opaque again at once.
  tap({320, 700});
  EXPECT_EQ(bar.opacity, 255);
  utils::createView<WallLayer>();
  EXPECT_FALSE(points()) << "something else is asked";
}

TEST_F(City, showsTheButtonThatAQuestWants) {
  constexpr int depot = buildings::DepotPlace;
  // True if the upgrade button is tinted and the layer's last child, the finger, lies within 1 of
  // the place the ring wants. It needs a child in that layer, so it is called only after go().
  auto wanted = [&] {
    auto& button = *city->buildMenu.child("buttons")->child("UPGRADE");
    play(.4f);
    auto& finger = *city->mapMenuLayer.children().back();
    return button.color != colors::white && (finger.pos - *city->buildMenu.wantedAt()).length() < 1;
  };
  touch(depot);
  auto go = [&] {
    city->scroll2Pos(depot, MainCityLayer::Goal::task, paramsConfig::taskMenuMap(quests::Upgrade));
    play(2);
  };
  go();
  EXPECT_TRUE(wanted()) << "its ring was open already";
  city->buildMenu.close();
  play(1);
  EXPECT_EQ(city->mapMenuLayer.children().size(), 1u) << "nothing is left to point at";
  go();
  EXPECT_TRUE(wanted());
  city->buildMenu.close();
  // No time passes after close(), so the quest arrives while the ring is still on its way out and
  // has to open it again.
  go();
  ASSERT_EQ(city->buildMenu.shown(), &slot(depot)) << "it was just closing";
  EXPECT_TRUE(wanted());
}

TEST_F(City, followsNoQuestByTheSecondTapOfAClaim) {
  constexpr int claimed = 1001, next = 1002;
  auto& bar = utils::find(city->widget(), "Panel_task");
  // Kept as a fixed point, because both quick taps go to the same spot whatever the bar shows by
  // then.
  auto at = bar.toWorld(bar.size * .5f);
  auto quest = [](int id, int status) {
    return TaskMgr::Quest{.nCurrentTaskId = id, .nTaskStatus = status, .nTaskType = TaskMgr::recommended};
  };
  networkManager->receive(SCPlayerTaskStatusResp{.taskStatusLst = {{quest(claimed, TaskMgr::complete)}}});
  director->tap(at);
  // The answer removes the claimed quest and brings the next one, so the second tap falls on a
  // quest that the player has not yet seen.
  networkManager->receive(
      SCPlayerGetRewardResp{.delQueue = {.vTaskQueue = {claimed}}, .newTaskLst = {{quest(next, 0)}}});
  play(.2f);
  director->tap(at);
  play(2);
  EXPECT_EQ(city->buildMenu.shown(), nullptr);
  // The same tap made later is meant for the new quest, and leads to its building.
  tap(bar);
  play(2);
  EXPECT_NE(city->buildMenu.shown(), nullptr);
}

TEST_F(City, namesTheWorkThatFollowsAnotherAtOnce) {
  constexpr int place = buildings::AcademyPlace, otherWork = 28, builderDrones = 20101;
  auto name = [&] {
    return utils::find<Text>(*slot(place).cdbar, "Panel_building_progress/Panel_des/Text_des").text();
  };
  auto before = name();
  auto& made = store._buildMgr->proBuildInfo[place];
  made.nPdExlID = builderDrones;
  // Borrows a countdown that is already running. Product and countdown change in the same step, so
  // the slot never sees an idle moment in which it would drop the old bar; the name has to change
  // on its own.
  made.nPdCDID = store._buildMgr->getShipData(otherWork)->nPdCDID;
  play(.05f);
  EXPECT_NE(name(), before);
}

TEST_F(City, hidesTheTimersAndBubblesBelowItsRing) {
  constexpr int dock = 28, radar = 33;
  // Counts the children of a layer that are there but not visible.
  auto hidden = [](Node& layer) {
    return std::ranges::count_if(layer.children(), [](auto& shown) { return !shown->visible; });
  };
  city->buildMenu.popMenu(slot(dock));
  play(.5f);
  EXPECT_GT(hidden(city->cdLayer), 0);
  EXPECT_TRUE(slot(dock).cdbar->visible) << "his own";
  // The second ring opens while the first is still up, so hiding has to move from one building to
  // the other.
  city->buildMenu.popMenu(slot(radar));
  play(.5f);
  EXPECT_GT(hidden(city->resStatusLayer), 0);
  city->buildMenu.close();
  play(.5f);
  EXPECT_EQ(hidden(city->cdLayer), 0);
  EXPECT_EQ(hidden(city->resStatusLayer), 0);
}

TEST_F(City, closesTheRingWhenItsWorkIsDone) {
  constexpr int place = buildings::CentrePlace;
  auto& work = countdown(slot(place).data.netData.nCDID);
  leave(work, 400);
  play(.05f);
  city->buildMenu.popMenu(slot(place));
  play(1);
  EXPECT_EQ(city->buildMenu.shown(), &slot(place));
  // No message from the server is involved: the ring has to notice by itself that the time is up.
  leave(work, 0);
  play(1);
  EXPECT_EQ(city->buildMenu.shown(), nullptr);
}

TEST_F(City, countsPowerUpAlsoWhenMoreComesMeanwhile) {
  auto& number = dynamic_cast<Text&>(*findByPath(city->widget(), "Panel_top/power_num"));
  auto gain = [&](int power) {
    eventMgr->sendMessage(ADD_POWER_EXP,
                          {{.type = Gain::Type::power, .res = "map/png/ui_par_power.plist", .num = power}});
  };
  gain(100);
  // The first gain is still being counted when the second arrives. The number must end with both,
  // 150 more than at the start, and not with the last one alone.
  play(.8f);
  gain(50);
  play(2);
  EXPECT_EQ(number.text(), "1,284,710");
}

TEST_F(City, showsAllOfTheRingWhereverTheBuildingStands) {
  // In the middle, for x between 100 and 540, a button may reach up to 1012, but at the sides only
  // to 790. So (300, 900) is free and (50, 900) is not.
  auto lies = [](Vec2 p) {  // between the bars, and beside no button of theirs
    return p.x >= 0 && p.x <= display::width && p.y > 210 && p.y < (p.x > 100 && p.x < 540 ? 1012 : 790);
  };
  // Each building is placed near the left, right, upper and lower edge, at three zooms, since the
  // ring has to shift by a different amount each time.
  for (float zoom : {.65f, 1.f, 1.9f})
    for (Vec2 side : {Vec2{20, 500}, {620, 500}, {320, 760}, {320, 230}})
      for (auto& [position, place] : city->_buildWidgetArray) {
        city->sv.show(city->sv.framed(place.templatePos, side, zoom));
        city->buildMenu.popMenu(place);
        play(.5f);
        for (auto& part : city->buildMenu.child("buttons")->children()) {
          if (!part->visible) continue;
          // Both corners are compared in display coordinates, because the ring's own position and
          // scale are part of the question.
          Vec2 from = part->toWorld({}), to = part->toWorld(part->size);
          EXPECT_TRUE(lies(from) && lies(to))
              << part->name << " of " << position << " at " << side.x << " " << side.y << ", zoom " << zoom;
        }
        city->buildMenu.close();
        play(.3f);
      }
}

TEST_F(City, showsAMineAsFullUntilItsHarvestHasArrived) {
  auto data = fullBase();
  // The id comes from the base that the fixture opened; the data changed below is then opened in
  // its place.
  int filling = store._buildMgr->resBuildInfo[1].nPdCDID;
  for (auto& countdown : data.stCD.vCDs)
    if (countdown._id == filling) countdown.nCurFinTime = 1000;
  open(data);
  networkManager->close();
  touch(1);  // never sent
  // Without a line nothing can be sent, so the bubble stays and the harvest is not taken for done.
  EXPECT_EQ(slot(1).spTpye, Bubble::greed);
  reconnect();
  touch(1);
  EXPECT_EQ(slot(1).spTpye, Bubble::none);
  // This state still has the old countdown, as if the harvest had never happened, and it overrules
  // what the base assumed after the tap.
  networkManager->receive(  // lost on the way
      SCWeakLoginData{.stData = data.stData, .stCD = data.stCD, .stItem = data.stItem, .ver = GlobalVar->Version});
  play(.1f);
  EXPECT_EQ(slot(1).spTpye, Bubble::greed);
}

TEST_F(City, asksForARatingAtItsLevel) {
  open(fullBase(4));
  // The level to ask at is set just above the base's own 4, so the change to 5 is what reaches it.
  GlobalVar->rateLevel = 5;
  networkManager->receive(SCPlayerInfoChange{.vItems = {{BUILDING_CGN_LEVEL, buildings::CentrePlace, 5}}});
  EXPECT_TRUE(shows("RatingView"));
}

TEST_F(City, celebratesALevelOverAnyDialog) {
  utils::createView<WallLayer>();
  networkManager->receive(SCPlayerInfoChange{
      .vLevelDatas = {{.nLevelType = LEVEUP_TYPE_LEVEL, .nType = LEVEL_CHANGE_LEVEL, .nChangeTo = 28}}});
  play(1);
  EXPECT_EQ(top(), "CommanderLevelUpView");
}

TEST_F(City, hearsTheRadarAlsoWhileTheMerchantCalls) {
  constexpr int radar = 33;
  // Guards the number 33: if another building stood there, the taps below would test the wrong
  // one.
  ASSERT_EQ(slot(radar).data.bType, 13);
  city->sv.show(city->sv.framed(slot(radar).templatePos));
  // The merchant calls right after the base opens and is silent some seconds later, so the radar
  // is tried both with and without his bubble.
  for (float seconds : {.5f, 10.f}) {
    play(seconds);
    for (Vec2 beside : {Vec2{0, 40}, {0, -20}, {40, 0}}) {
      tap(city->sv.seenAt(slot(radar).templatePos + beside));
      EXPECT_EQ(city->buildMenu.shown(), &slot(radar)) << seconds << " s, " << beside.x << " " << beside.y;
      EXPECT_EQ(top(), "MainCityLayer");
      city->buildMenu.close();
      play(.3f);
    }
  }
}

TEST_F(City, parksTheShipsThatAreAtHome) {
  auto parked = [&] { return int(std::ranges::count_if(city->moveShipLayer.children(), &Node::visible)); };
  constexpr int ship = 90000001;
  auto data = fullBase();
  // Of 1400 ships 1000 are away, and the 400 at home round up to 1 parked. Once the troop is
  // deleted, 1400 give 3. The injured do not count: with them it would be 2 and 4.
  data.stData.stForce.vForce = {{.nExlID = ship, .nAlive = 1400, .nInjured = 600}};
  data.stData.stTroop.vTroop = {{.nID = 1, .stFM = {.vTroop = {{.nExlID = ship, .nCount = 1000}}}}};
  open(data);
  EXPECT_EQ(parked(), 1);  // one for every 500
  networkManager->receive(SCPlayerInfoChange{.vTroop = {{.nID = 1, .nType = TROOP_CHANGE_DEL}}});
  EXPECT_EQ(parked(), 3);
}

TEST_F(City, showsNoScaffoldOfWhatWasFinishedMeanwhile) {
  constexpr int place = buildings::CentrePlace;
  // Counted while the upgrade still runs, so the number includes the two nodes that stand for the
  // work.
  size_t building = slot(place).node.children().size();
  utils::pushLayer<ResStationLayer>();
  play(.1f);
  // The work ends while another screen covers the base, so the slot has to catch up when it is
  // shown again.
  networkManager->receive(SCPlayerInfoChange{.vItems = {{BUILDING_CGN_STATE, place, BUILIDSTATE_NULL}}});
  utils::popLayer();
  play(.1f);
  EXPECT_EQ(slot(place).node.children().size(), building - 2);
}

TEST_F(City, keepsTheTeleportOpenWhileItGrows) {
  constexpr int place = buildings::TeleportPlace;
  auto data = fullBase(19);
  data.stData.stRescue.vRescure = {{.nPos = 1, .nState = 2}};
  open(data);
  // Keeps what the gate plays while the rescue is in state 2; reaching level 20 must not replace
  // it.
  auto gate = slot(place).buildingAni->playing();
  networkManager->receive(SCPlayerInfoChange{.vItems = {{BUILDING_CGN_LEVEL, place, 20}}});
  play(.1f);
  EXPECT_EQ(slot(place).buildingAni->playing(), gate);
}

TEST_F(City, showsWhatHappenedWhileTheLineWasBroken) {
  auto broken = [&] { return utils::find(slot(buildings::WallPlace).node, "building_broken").visible; };
  auto asked = [&] { return findByPath(city->widget(), "Image_help")->visible; };
  EXPECT_FALSE(broken() || asked());
  auto now = fullBase();
  now.stData.stWallStatusInfo = {.nDefValue = 100, .nMaxDefValue = 1000};
  now.stData.stBasic.nNeedGangHelp = 3;
  // After a reconnect the whole state arrives at once and no single change is announced, so the
  // wall and the help sign have to be refreshed from it. No time passes before the check.
  networkManager->receive(SCWeakLoginData{.stData = now.stData, .stCD = now.stCD, .ver = GlobalVar->Version});
  EXPECT_TRUE(broken() && asked());
}

TEST_F(City, showsNoLevelBeyondTheLast) {
  // Experience equals its maximum, which would otherwise be the moment for the next level; the
  // number has to stay at 27.
  eventMgr->sendMessage(ADD_POWER_EXP, {{.type = Gain::Type::exp, .expNow = 1000, .expMax = 1000, .expLv = 27}});
  play(1);
  EXPECT_EQ(text("Panel_top/Image_lvbg/Text_lv"), "27");
}

TEST_F(City, claimsNoHelpThatWasNotAskedFor) {
  constexpr int place = buildings::AcademyPlace;
  playerData().stBasic.nGangID = 5;
  // Together with the gang this makes the academy offer help in its bubble.
  countdown(store._buildMgr->getShipData(place)->nPdCDID).nAskedHelp = 1;
  play(.1f);
  networkManager->close();  // the line is broken
  touch(place, bubble);
  // Offline the tap must not bring the notice, as the request could not have reached anyone. The
  // same tap after the reconnect does.
  EXPECT_EQ(top(), "MainCityLayer");
  reconnect();
  touch(place, bubble);
  EXPECT_EQ(top(), "NoticeLayer");
}

TEST_F(City, offersABundleAsLongAsThereIsOne) {
  constexpr int bundle = 100, next = 101;
  auto change = [](std::vector<ItemChangeItem> items) { networkManager->receive(SCPlayerInfoChange{.vItems = items}); };
  auto data = fullBase();
  data.stData.stShop = {.nTuijian = bundle, .vPkg = {{.nExlID = bundle}}};
  open(data);
  auto& offer = *findByPath(city->widget(), "Panel_sale");
  // Both changes come in one message. The recommended id turns to 101 before the bundle itself is
  // renamed from 100, so between the two no bundle fits; the offer must still be there at the end.
  change({{RMBSHOP_TUIJIANID, 0, next}, {RMBSHOP_PKG_EXLID, bundle, next}});
  EXPECT_TRUE(offer.visible);
  change({{RMBSHOP_PKG_DEL, next, 0}});
  EXPECT_FALSE(offer.visible);
}
