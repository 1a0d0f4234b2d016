/*
 * Checks that the guide's overlay leads to the widget that a step means, and that it lets the
 * right touches through. The fixture writes a step into the player's data, opens MainCityLayer and
 * gives it time; the tests then compare the middle of the overlay's hole with the middle of the
 * widget, tap in and beside the hole, and look at which views are open or which step nGuideID2 has
 * come to. The last test needs no step: it tries GuideLayer alone with a rectangle of its own.
 */
#include "engine/scene/Director.h"
#include "gen/ProtocolConst.h"
#include "src/app/data/BattleDataMgr.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/GuideManager.h"
#include "src/app/layers/account/Screens.h"
#include "src/app/layers/base/Screens.h"
#include "src/app/layers/commander/Screens.h"
#include "src/app/layers/guide/Screens.h"
#include "src/app/util/OnStage.h"
#include "tests/Base.h"

/// The base of somebody who is led through it.
class PointsAt : public Base {
protected:
  // Flag and step are set before the layer is made, so that it finds them from its first frame on.
  void begin(int guide) {
    GlobalVar->checkGuideFlag = false;
    playerData().stBasic.nGuideID2 = guide;
    utils::screens().createLayer(utils::makeScreen<MainCityLayer>());
    play(3);
  }
  Vec2 hole() {
    auto& mask = at("Panel_tutorial/Image_mask");
    return mask.toWorld(mask.size * .5f);
  }
  // Gives the zero point if the widget is not on the stage, so a path must be asked for while its
  // view is open.
  static Vec2 middleOf(const char* path) {
    auto* widget = utils::onStage(path);
    return widget ? widget->toWorld(widget->size * .5f) : Vec2{};
  }
  static constexpr const char* place = "MainCityLayer/map/city/Panel_actor/ProjectNode_shipyard_i/Panel_select";
};

TEST_F(PointsAt, whatItMeansWhereverThatIs) {
  begin(guideConfig::mainCityStartArray3);
  ASSERT_EQ(top(), "GuideView");
  EXPECT_LT((hole() - middleOf(place)).length(), 1);
  auto& city = *utils::onStage("MainCityLayer/map/city");
  Vec2 before = middleOf(place);
  city.scale = {.7f, .7f};
  // Scaling has moved the building too; this takes that back and leaves a shift of 40, 30. If it
  // went from 300, 500 to 210, 350, then 130, 180 is added and it ends at 340, 530.
  city.pos += before + Vec2{40, 30} - middleOf(place);
  play(.2f);
  EXPECT_LT((hole() - middleOf(place)).length(), 1);
  tap(Vec2{20, 1000});
  EXPECT_TRUE(shows("BuildingUpgradeMenuView")) << "a tap beside the hole leads there too";
}

/// A tap on the quest would lead the camera elsewhere, and the step would be given up.
TEST_F(PointsAt, itsBuildingFromTheFirstMomentOn) {
  // The three seconds of begin() would pass over the moment that counts: the first frame in which
  // the director hears touches.
  GlobalVar->checkGuideFlag = false;
  playerData().stBasic.nGuideID2 = guideConfig::mainCityStartArray3;
  utils::screens().createLayer(utils::makeScreen<MainCityLayer>());
  play(.1f);
  while (director->deaf()) play(1 / 30.f);
  EXPECT_FALSE(utils::isWithinReach(at("Panel_bottom/Button_item")));
}

TEST_F(PointsAt, nothingForTheSecondTapOfADoubleTap) {
  begin(guideConfig::mainCityStartArray3);
  utils::clearViews();
  while (!shows("GuideView")) play(1 / 30.f);  // the step comes back
  // The waits add up: the tap .1 seconds after the step's return must do nothing, the one at .7
  // must open the menu.
  for (float waits : {.1f, .6f}) {
    play(waits);
    tap(Vec2{20, 1000});
    EXPECT_EQ(shows("BuildingUpgradeMenuView"), waits > .5f);
  }
}

TEST_F(PointsAt, whatIsPaidByATapOnThatAlone) {
  begin(guideConfig::mainCityStartArray3);
  tap(hole());
  play(2);
  Vec2 close = middleOf("BuildingUpgradeMenuView/Panel_upgrade/Button_back");
  // All three points are taken before the first tap. Each pass checks that the menu has survived
  // the tap before it, and only the last tap, in the hole, may close it.
  for (Vec2 at : {close, Vec2{20, 1000}, hole()}) {
    EXPECT_TRUE(shows("BuildingUpgradeMenuView"));
    tap(at);
    play(.5f);
  }
  EXPECT_FALSE(shows("BuildingUpgradeMenuView")) << "it is being built";
}

TEST_F(PointsAt, nobodyWhoIsBeaten) {
  battleDataMgr->GuideAttack(true);
  // Nothing is played in between: making the view must already end the attack.
  utils::createView<GuideView>(guideConfig::MapGuide2, 4, Callback<>());
  EXPECT_FALSE(battleDataMgr->isBeAttacking());
}

TEST_F(PointsAt, nothingThatLiesUnderSomethingElse) {
  begin(guideConfig::mainCityStartArray3);
  utils::createView<RatingView>();
  play(1);
  EXPECT_FALSE(at("Panel_tutorial").seen()) << "that comes first";
  utils::popView(false);
  play(1);
  EXPECT_TRUE(at("Panel_tutorial").seen());
}

/// Closing it asks for a step.
TEST_F(PointsAt, itOnceAfterANewLevelWasCelebratedOverIt) {
  begin(guideConfig::mainCityStartArray3);
  utils::createView<CommanderLevelUpView>(2);
  play(1);
  tap("Panel_lvup/Button_close");
  play(5);
  auto screens = utils::screens().shown();
  // Compares the class of each open view; the five seconds before would let a second GuideView
  // come up.
  EXPECT_EQ(std::ranges::count(screens, "GuideView", [](auto* open) { return className(typeid(*open)); }), 1);
}

/// All is spent: the building cannot be begun.
TEST_F(PointsAt, theNextThingWhenOneCannotBeDone) {
  begin(guideConfig::mainCityStartArray3);
  // Emptied only once the step is there. Any later step will do.
  for (auto& resource : playerData().stResouce.vRes) resource.nValue = 0;
  tap(hole());
  play(10);
  EXPECT_GT(player().nGuideID2, int(guideConfig::mainCityStartArray3));
}

/// The mine stands, and the dock is being built.
TEST_F(PointsAt, nothingThatIsDoneAlready) {
  store._buildMgr->slot(dock)->netData.nState = BUILIDSTATE_UPING;
  begin(guideConfig::mainCityStartArray2);
  EXPECT_EQ(player().nGuideID2, int(guideConfig::mainCityStartArray4));
}

/// The Command Center was done before the last texts were read.
TEST_F(PointsAt, noWorkThatNobodyNeedsToSpeedUp) {
  // Replaces the whole record, so no state or countdown from before stays in the slot.
  store._buildMgr->slot(buildings::CentrePlace)->netData = {.nLevel = 2};
  begin(guideConfig::back2CityGuide3);
  EXPECT_EQ(player().nGuideID2, int(guideConfig::back2CityGuide4));
}

TEST_F(Client, aRectangleOfTheStageStaysOpenToTouches) {
  int taps = 0;
  BaseScene::current->onTouch({.began = [&](const Touch&) { return ++taps > 0; }});
  utils::createView<GuideLayer>(Rect{200, 500, 100, 50});
  play(1);
  // The open part goes from 200 to 300 and from 500 to 550; each tap misses one edge by a single
  // unit.
  for (Vec2 beside : {Vec2{199, 525}, {301, 525}, {250, 499}, {250, 551}}) director->tap(beside);
  EXPECT_EQ(taps, 0);
  director->tap({250, 525});
  EXPECT_EQ(taps, 1);
}
