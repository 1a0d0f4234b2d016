/*
 * Plays battles frame by frame through FormationMgr and BattleAI and compares what they show with
 * the reckoning of the battle itself. Both go through watch(), which hooks their callbacks, steps
 * them for 300 seconds and returns the turns with their times. The other tests check the list of
 * flights and the angles and scales that battleMath gives to pictures.
 */
#include "engine/scene/Node.h"
#include "gen/protocol/player.h"
#include "src/app/modules/battle/BattleAI.h"
#include "src/app/modules/battle/battleMath.h"
#include "src/app/modules/battle/FormationMgr.h"
#include "tests/battle/BattleTest.h"

using Flight = FormationMgr::Flight;

/// Plays it by frames; what was shown and when.
template <class Shown>
static std::vector<std::pair<battle::Turn, double>> watch(Shown& shown, void (Shown::*frame)(float)) {
  constexpr float dt = 1 / 60.f;
  std::vector<std::pair<battle::Turn, double>> all;
  double now = 0;
  int ends = 0;
  // Both callbacks refer to locals of this function, so the object must not be stepped again once
  // watch has returned.
  shown.doAttack = [&](auto& turn) { all.emplace_back(turn, now); };
  shown.battleEnd = [&] { ends++; };
  for (; now < 300; now += dt) (shown.*frame)(dt);
  // The frames go on long after the battle is over, so this also catches an end that is reported
  // again.
  EXPECT_EQ(ends, 1);
  return all;
}

TEST_F(BattleTest, isShownTurnByTurn) {
  Formation fleet{{{Sparrowhawk, 300}, {Pike, 300}, {Slinger, 300}, {Ember, 100}}};
  auto battle = battle::campaign(7, fleet, 110104, 1000);
  FormationMgr live(battle);
  auto shown = watch(live, &FormationMgr::update);
  // Copied after the show: had live used up the turns of battle itself, same would have none left
  // to compare.
  auto same = battle;
  for (auto& [turn, at] : shown) EXPECT_EQ(turn, same.next());
  EXPECT_FALSE(same.next());
  EXPECT_TRUE(live.isWin(Side::enemy));
  // A turn begins when the one before has had its seconds; the tolerance is a little over two
  // frames of 1/60 s.
  for (size_t i = 1; i < shown.size(); i++)
    EXPECT_NEAR(shown[i].second - shown[i - 1].second, battle::seconds(shown[i - 1].first), .04);
}

TEST_F(BattleTest, isReckonedWholeByRulesOfItsOwn) {
  Lineup all;
  all[0] = {Sparrowhawk, 1000}, all[4] = {Ember, 50};
  all[6] = {Interceptor, 200}, all[8] = {Destroyer, 200};
  auto own = battle::playershipData(all[0], {}), enemy = battle::enemyshipData(all[6]);
  BattleAI queue(all, Dice());
  auto shown = watch(queue, &BattleAI::updateCommand);
  ASSERT_GT(shown.size(), 4u);
  std::string order;
  // Indices 0 and 4 of the lineup are own slots 1 and 5, indices 6 and 8 are enemy slots 1 and 3.
  // The sides take turns, the lower slot first.
  for (int i = 0; i < 4; i++)
    order += (shown[size_t(i)].first.side == Side::own ? "O" : "E") + std::to_string(shown[size_t(i)].first.slot);
  EXPECT_EQ(order, "O1E1O5E3");
  auto& first = shown[0].first.hits.at(0);
  ASSERT_EQ(first.kind, gb_num_type::reduce);
  EXPECT_EQ(first.damage, own.attack * 1000 - enemy.shield * 200);
  // The damage keeps its full value even when it exceeds what is left; the hp stop at zero.
  EXPECT_EQ(first.hp, std::max<int64_t>(0, enemy.hp - first.damage));
  EXPECT_TRUE(std::ranges::any_of(shown, [](auto& entry) {
    return std::ranges::any_of(entry.first.hits, [](auto& hit) { return hit.hp == 0; });
  })) << "somebody has won";
}

TEST_F(BattleTest, fleetsSetOffOneAfterAnother) {
  // The figure for the enemy's first flight is 1.2 again, whatever number of own flights precede
  // it.
  EXPECT_EQ(FormationMgr(Battle(lineup({2, 5}, {6}), Dice())).flights(),
            (std::vector<Flight>{{Side::own, 2, 1.2f}, {Side::own, 5, .6f}, {Side::enemy, 6, 1.2f}}));
}

TEST(BattleMath, turnsPicturesTowardsTheirTarget) {
  struct {
    Vec2 to;
    float right, mirrored;
  } cases[] = {{{10, 10}, 315, 225}, {{-10, 10}, 225, 315}, {{-10, -10}, 135, 45},
               {{10, -10}, 45, 135}, {{0, 5}, 270, 270},    {{0, -5}, 90, 90},
               {{5, 0}, 0, 0},       {{-5, 0}, 180, 180},   {{0, 0}, 90, 90}};
  // Angles run clockwise from the right: (10, 10) lies 45 degrees up, hence 360 - 45 = 315.
  // Mirrored, that becomes 180 - 315, or 225 after a full turn is added. Targets straight along an
  // axis, and no distance at all, give the same angle both ways.
  for (auto& [to, right, mirrored] : cases) {
    EXPECT_NEAR(battleMath::getJiaodu({}, to), right, 1e-3) << to.x << " " << to.y;
    EXPECT_NEAR(battleMath::getJiaodu({}, to, true), mirrored, 1e-3) << to.x << " " << to.y;
  }
  Node beam;
  beam.size = {200, 20};
  // The beam is laid with its middle halfway between the points and stretched along its length
  // alone: 500 / 200 gives nearly 2.5.
  battleMath::setNode2RotateLine(beam, {0, 0}, {300, 400});
  EXPECT_NEAR(beam.rotation, 306.87, .01);
  EXPECT_NEAR(beam.scale.x, 2.4969, 1e-4);
  EXPECT_EQ(beam.scale.y, 1);
  EXPECT_EQ(beam.pos, (Vec2{150, 200}));
}
