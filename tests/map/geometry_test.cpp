// Where things lie on the star map, and what is known of them.
#include <gtest/gtest.h>

#include "gen/protocol/map.h"
#include "src/app/modules/map/mapMath.h"
#include "src/app/modules/map/menuSets.h"
#include "src/app/util/MapLinks.h"

static std::ostream& operator<<(std::ostream& out, TilePos t) { return out << t.x << ' ' << t.y; }
// The slack holds for each axis on its own.
static void expectAt(Vec2 is, Vec2 wanted, float slack = .5f) {
  EXPECT_NEAR(is.x, wanted.x, slack);
  EXPECT_NEAR(is.y, wanted.y, slack);
}

TEST(StarMapGeometry, bringsEveryTileToTheMiddleAndLooksLittleBeyond) {
  Vec2 half{320, 568};
  for (TilePos tile :
       {TilePos{500, 500}, {0, 500}, {999, 500}, {500, 0}, {500, 999}, {0, 0}, {999, 999}, {0, 999}, {999, 0}}) {
    // The corner lies half a stage of 640 by 1136 left of and below the middle. Near the rim the
    // camera may stop short of it, hence the 66 of slack.
    Vec2 wanted = mapMath::centreOf(tile) - half;
    expectAt(mapMath::cameraCorner(wanted), wanted, 66);
  }
  for (Vec2 far : {Vec2{-9999, 64000}, {300000, 64000}, {128000, -9999}, {128000, 200000}}) {
    Vec2 corner = mapMath::cameraCorner(far);
    // However far outside the wish lies, the corner has to come back on a tile from 5 to 1005 both
    // ways.
    auto [x, y] = mapMath::computeCoord(corner);
    EXPECT_TRUE(x >= 5 && y >= 5 && x <= 1005 && y <= 1005) << x << ' ' << y;
  }
}

TEST(StarMapGeometry, drawsTheEdgeWhereItIsInView) {
  auto seen = [](TilePos middle) {
    Vec2 at = mapMath::centreOf(middle) - Vec2{320, 568};
    return mapMath::borderIn({at.x, at.y, 640, 1136});
  };
  EXPECT_TRUE(seen({500, 500}).empty());
  struct {
    TilePos tile;
    Vec2 mirror;
  } edges[] = {{{0, 500}, {1, -1}}, {{500, 0}, {-1, -1}}, {{500, 999}, {1, 1}}, {{999, 500}, {-1, 1}}};
  for (auto& edge : edges) {
    auto all = seen(edge.tile);
    EXPECT_TRUE(all.size() >= 5 && all.size() <= 8) << edge.tile << ": " << all.size();  // right across the stage
    for (auto& piece : all) EXPECT_EQ(piece.mirror, edge.mirror);
    // The middle tile's own piece must be there too, so the row runs through the view and not
    // beside it.
    EXPECT_TRUE(std::ranges::any_of(all, [&](auto& piece) { return piece.tile == edge.tile; }));
  }
}

TEST(StarMapGeometry, pointsHomeFromTheEdgeOfTheStage) {
  EXPECT_FALSE(mapMath::arrowTo({320, 493}));  // still in view
  EXPECT_FALSE(mapMath::arrowTo({0, -393}));
  auto left = *mapMath::arrowTo({-900, 0});
  expectAt(left.pos, {0, 568});
  EXPECT_FLOAT_EQ(std::abs(left.rotation), 180);
  EXPECT_TRUE(left.upsideDown);
  auto below = *mapMath::arrowTo({100, -1000});
  // The arrow sits where the line from the stage's centre meets a frame: 568 - 125 = 443 down,
  // thus 100 * 443 / 1000 = 44.3 to the right. Its angle is atan(1000 / 100), or 84.3 degrees.
  expectAt(below.pos, {320 + 44.3f, 125});
  EXPECT_NEAR(below.rotation, 84.3f, .1f);  // clockwise
  EXPECT_FALSE(below.upsideDown);
}

TEST(StarMapGeometry, countsOnWhatAPointHasTold) {
  RMap_ResDetail told{.nResBegin = 9000, .nResMined = 1000, .nResLeft = 8000, .nTimeLeft = 100, .nAllLeft = 6000};
  auto later = countedOn(told, 50);
  // After 50 of 100 seconds half the way from 8000 to 6000 is gone. The same 1000 is added to what
  // was mined, and past the end the count stays at 6000.
  EXPECT_DOUBLE_EQ(later.resCount, 7000);
  EXPECT_DOUBLE_EQ(later.nResMined, 2000);
  EXPECT_DOUBLE_EQ(countedOn(told, 200).resCount, 6000);
  told.nTimeLeft = 0;
  EXPECT_DOUBLE_EQ(countedOn(told, 1).resCount, 6000);  // nobody is at work
}
