/*
 * Checks effects by their outcome after some played time: which nodes are left on the stage, what
 * a touch in the middle meets, and where a ship comes to rest. Paths and map positions are plain
 * calculations and are compared without playing. The last test goes through real screens, from the
 * ranks to the star map and home.
 */
#include "src/app/config/mapConfig.h"
#include "src/app/Events.h"
#include "src/app/HandOver.h"
#include "src/app/layers/base/Screens.h"
#include "src/app/layers/commander/Screens.h"
#include "src/app/modules/map/mapMath.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Guide.h"
#include "src/app/util/MapLinks.h"
#include "src/app/util/ShipMotion.h"
#include "tests/Client.h"

class Motion : public Client {
protected:
  Node& stage() { return *director->scene(); }
};

TEST_F(Motion, theGuideDimsTheStageOnce) {
  Node step;
  size_t before = stage().children().size();
  // This step has no Image_mask, and the middle stays open to touches. The calls without a step
  // close it, and together they add one node, not three.
  utils::showMaskSprite(&step);
  EXPECT_EQ(director->touched(display::centre), nullptr);
  utils::showMaskSprite();
  utils::showMaskSprite();
  EXPECT_EQ(stage().children().size(), before + 1);
  EXPECT_NE(director->touched(display::centre), nullptr);
  utils::hideMaskSprite();
  utils::hideMaskSprite();
  // Touches pass at once, while the node itself may take up to half a second to go.
  EXPECT_EQ(director->touched(display::centre), nullptr);
  play(.5f);
  EXPECT_EQ(stage().children().size(), before);
}

TEST_F(Motion, blackComesAndGoes) {
  size_t before = stage().children().size(), then = 0;
  utils::fadeinLayer(stage(), [&] { then = stage().children().size(); });
  play(.2f);
  EXPECT_NE(director->touched(display::centre), nullptr);
  play(.2f);
  // The count is taken inside the callback, so the black must already be gone when the callback
  // runs.
  EXPECT_EQ(then, before);
}

TEST_F(Motion, aShipThatIsHitAgainComesToRestWhereItWas) {
  auto& ship = stage().make<Node>(0);
  ship.pos = {100, 100};
  int ended = 0;
  // Each hit comes .1 s after the last, while the ship still shakes. If a hit took the shaken
  // place for the resting place, the ship would drift over 50 of them; only the last may report
  // its end.
  for (int i = 0; i < 50; i++) {
    utils::shakeShipHurt(ship, [&] { ended++; });
    play(.1f);
  }
  play(.3f);
  EXPECT_EQ(ended, 1);
  EXPECT_NEAR(ship.pos.x, 100, .01f);
  EXPECT_NEAR(ship.pos.y, 100, .01f);
}

TEST_F(Motion, flightsEndAtTheirTarget) {
  Vec2 from{10, 20}, to{110, 220};
  for (bool flip : {false, true}) {
    auto rising = utils::computeRes(from, to, flip);
    // The end is relative to the start: from {10, 20} to {110, 220} is {100, 200}.
    EXPECT_EQ(rising.end, to - from);
    EXPECT_EQ(rising.c1.x < 0, flip);
    EXPECT_GT(rising.c2.y, 0);
    auto loop = utils::computeBeizer(from, to, flip);
    // The legs are relative too, so those of a closed loop add up to zero.
    Vec2 at;
    for (auto& leg : loop) at += leg.end;
    EXPECT_EQ(at, Vec2{});  // back where it began
    EXPECT_EQ(loop[0].c1, (Vec2{flip ? -200.f : 200.f, -30}));
  }
}

TEST_F(Motion, mapPositionsAndTroopFlags) {
  EXPECT_EQ(mapMath::computeCoord({128000, 0}), (TilePos{1000, 1000}));
  EXPECT_EQ(mapMath::computeCoord({128000, 127936}), (TilePos{1, 1}));
  // The decimal digits are read from the right, and index 0 stays empty: the ones in the tens,
  // thousands and ten millions land at 2, 4 and 8.
  auto ships = utils::jiexiMoveLineTroop(10001010);
  EXPECT_EQ(ships, (std::array<int, 9>{0, 0, 1, 0, 1, 0, 0, 0, 1}));
}

/// Also from a screen that lies over others, as the list of ranks does.
TEST_F(Motion, fromTheStarMapOneComesHome) {
  utils::screens().createLayer(utils::makeScreen<MainCityLayer>());
  utils::pushLayer<RankMainLayer>();
  utils::pushLayer<RankDetailLayer>();
  utils::gotoTile({5, 5});
  play(1.5f);
  ASSERT_EQ(top(), "ResMapLayer");
  tap("Panel_bottom/Button_base");
  play(1);
  EXPECT_EQ(top(), "MainCityLayer");
  // The two rank screens must not wait under the base after the way over the map.
  EXPECT_EQ(utils::screens().pushed(), 0u);
}
