/*
 * Checks the arithmetic of battles: what a fleet can carry, how strong a side counts, who wins,
 * what falls and who is credited with kills. A battle takes two steps: strength() weighs each side
 * against the other, and fight() turns the two numbers into an outcome whose shares of loss
 * fallen() applies to a fleet. The later tests put whole bases from homeOf() through the same
 * strength(), level by level and neighbour by neighbour. The numbers depend on the packaged
 * tables, so the fixture sets the roots first.
 */
#include "server/Strength.h"

#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "server/Fights.h"
#include "server/Neighbours.h"
#include "tests/sky/Commander.h"

using namespace server;

namespace {

constexpr int ember = 90000004;

struct Strengths : testing::Test {
  Strengths() { files().setRoots({}, "."); }
  // Strength depends on the opponent, so it is taken twice with the sides exchanged. The first
  // argument of fight() attacks.
  static Outcome against(Side side, int alien) {
    auto enemy = aliens(10000 + alien);
    return fight(strength(side, enemy), strength(enemy, side));
  }
};

}  // namespace

TEST_F(Strengths, bringHomeWhatFitsInAll) {
  // The whole load weighs 10 * 24 + 600 + 360 + 40 * 6 = 1440, so a hold of 720 takes half of
  // each.
  Amounts loot{10, 600, 360, 40};  // antimatter weighs 24, gas 6
  EXPECT_EQ(carried(loot, 1440), loot);
  EXPECT_EQ(carried(loot, 720), (Amounts{5, 300, 180, 20})) << "a part of each";
}

TEST_F(Strengths, countsInAliens) {
  auto enemy = aliens(10005);
  EXPECT_EQ(count(enemy.ships), 1600);
  EXPECT_DOUBLE_EQ(strength(enemy, {{{sparrowhawk, 1}}}), 1600);
  EXPECT_DOUBLE_EQ(strength({{{pike, 100}}}, enemy), 100 * 1.1 * 1.1 * 1.2);  // torpedoes are made for interceptors
  // A bonus of 250 makes 100 ships count as 125, so it is read in thousandths.
  EXPECT_DOUBLE_EQ(strength({.ships = {{sparrowhawk, 100}}, .bonus = {0, 250}}, enemy), 125);
  EXPECT_DOUBLE_EQ(strength({.works = works(2000, 4'000'000)}, enemy), 2000);
}

TEST_F(Strengths, aMarchTwiceAsStrongLosesAFortieth) {
  auto outcome = against({{{sparrowhawk, 3200}}}, 5);
  EXPECT_TRUE(outcome.won);
  EXPECT_DOUBLE_EQ(outcome.attacker, .025);
  EXPECT_DOUBLE_EQ(outcome.defender, .1);
  // Of 3200 ships .025 is 80. Of 39 it is .975, less than one ship, so none falls and no entry of
  // zero is left in the result.
  EXPECT_EQ(fallen({{sparrowhawk, 3200}, {ember, 39}}, outcome.attacker), (Ships{{sparrowhawk, 80}}));
  EXPECT_TRUE(against({{{sparrowhawk, 1600}}}, 5).won);  // a tie
  EXPECT_FALSE(against({{{sparrowhawk, 1599}}}, 5).won);
  EXPECT_FALSE(against({}, 1).won);
}

TEST_F(Strengths, creditsKillsToThoseWhoHitHardest) {
  auto shares = kills({{{sparrowhawk, 100}, {ember, 100}}}, 50);
  // The shares are whole ships and must still add up to all 50, whatever rounding does.
  EXPECT_EQ(count(shares), 50);
  EXPECT_GT(shares[ember], shares[sparrowhawk]);
}

TEST_F(Strengths, growsWithTheLevelOfABase) {
  double before = 0;
  for (int level = 1; level <= 30; level++) {
    auto home = homeOf(level, 1);
    double now = strength(home, home);
    EXPECT_GT(now, before) << level;
    before = now;
  }
  EXPECT_GT(before, 4e6);
}

/// Nobody meets the same base twice. All of a level are as hard to beat, and as rich, as is usual there.
TEST_F(Strengths, differFromNeighbourToNeighbour) {
  constexpr int people = 2000;
  for (int level : {6, 12, 25}) {
    // One attacker per level serves for all its bases, as strengths compare only against the same
    // opponent.
    Side attacker{.ships = marchOf(level, 1)};
    std::set<Ships> fleets;
    double strong = 0, rich = 0;
    for (int i = 0; i < people; i++) {
      int pid = 1'000'000 + 1000 * i;
      auto home = homeOf(level, 1, pid);
      fleets.insert(home.ships);
      strong += strength(home, attacker) / people;
      rich += double(incomeOf(level, pid)[GAME_RESOURCE_TYPE_CRYSTAL]) / people;
    }
    // The set drops equal fleets, so its size reaches 2000 only if no two players meet the same
    // one.
    EXPECT_EQ(fleets.size(), size_t(people));
    EXPECT_NEAR(strong / strength(homeOf(level, 1), attacker), 1, .02) << level;
    EXPECT_NEAR(rich / double(incomeOf(level)[GAME_RESOURCE_TYPE_CRYSTAL]), 1, .02) << level;
  }
}
