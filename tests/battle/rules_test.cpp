/*
 * Checks the rules of a battle without any screen: the order of turns, the targets, damage and
 * chance, how a fleet is cut into slots, and the time a turn takes to watch. Most tests build a
 * Lineup, hand it to a Battle with Dice and read the turns that next() gives until it gives none.
 * The Dice decide all chance, so a test can repeat a battle or try many. The later tests start
 * from a Formation and a campaign level instead.
 */
#include "common/battle/formationHelp.h"
#include "common/battle/Targets.h"
#include "common/battle/Timing.h"
#include "gen/protocol/battle.h"
#include "gen/protocol/player.h"
#include "gen/tables/actor_battle_skill.h"
#include "gen/tables/monster_monster.h"
#include "gen/tables/ship_ship.h"
#include "tests/battle/BattleTest.h"

// Writes turns as "O1 E1", own or enemy and the slot. It stops early when the battle is over, so a
// battle that is too short shows as a shorter text.
static std::string order(Battle battle, size_t turns) {
  std::string all;
  for (size_t i = 0; i < turns; i++) {
    auto turn = battle.next();
    if (!turn) break;
    all += (all.empty() ? "" : " ") + std::string(turn->side == Side::own ? "O" : "E") + std::to_string(turn->slot);
  }
  return all;
}

TEST_F(BattleTest, takeTurnsBySlot) {
  // Slots take turns in rising order, own before enemy, and empty ones are passed over. The side
  // that opens can change with a new round: in the second case E1 follows E3 and comes before O1.
  struct {
    std::vector<int> own, enemy;
    std::string order;
  } cases[] = {
      {{1, 2, 3, 4, 5, 6}, {1, 2, 3, 4, 5, 6}, "O1 E1 O2 E2 O3 E3 O4 E4 O5 E5 O6 E6 O1 E1"},
      {{1, 2}, {1, 2, 3}, "O1 E1 O2 E2 E3 E1 O1 E2 O2 E3 E1 O1 E2 O2 E3"},
      {{1, 2, 3}, {1, 2, 3, 4, 5, 6}, "O1 E1 O2 E2 O3 E3 E4 E5 E6 O1 E1"},
      {{1, 2, 3, 4, 5, 6}, {1, 2}, "O1 E1 O2 E2 O3 O4 O5 O6 E1 O1 E2 O2 O3 O4 O5 O6"},
      {{2, 5}, {3}, "O2 E3 O5 O2 E3 O5"},
  };
  for (auto& [own, enemy, expected] : cases)
    EXPECT_EQ(order(Battle(lineup(own, enemy), Dice()), size_t(std::ranges::count(expected, ' ') + 1)), expected);
}

TEST_F(BattleTest, aimAtWhoIsLeft) {
  enum { Gun = 10100, Torpedo = 10200, Missile = 10300, Laser = 10400 };
  using Slots = std::vector<int>;
  // The order of `hit` is checked too. The sides face each other, so an own missile goes through
  // the enemies as 3 2 1 6 5 4, while an enemy one counts upwards.
  struct {
    int skill;
    Side attacker;
    int slot;
    Slots alive, hit;
  } cases[] = {
      {Laser, Side::own, 1, {3, 5}, {3}},
      {Gun, Side::own, 1, {1, 5}, {1, 5}},
      {Missile, Side::own, 1, {1, 2, 3, 4, 5, 6}, {3, 2, 1, 6, 5, 4}},
      {Missile, Side::enemy, 1, {1, 2, 3, 4, 5, 6}, {1, 2, 3, 4, 5, 6}},
      {Torpedo, Side::own, 1, {1, 2, 5, 6}, {2, 6}},
      {Torpedo, Side::own, 2, {1, 2, 3, 4, 5, 6}, {2, 5}},
      {Torpedo, Side::own, 2, {3, 6}, {3}},  // turned aside for the first, it misses the rest
      {Torpedo, Side::own, 2, {1, 6}, {1, 6}},
      {Torpedo, Side::own, 6, {2, 3, 4}, {2, 4}},
      {Torpedo, Side::enemy, 1, {2, 3, 6}, {2, 6}},
      {Torpedo, Side::enemy, 5, {1, 4}, {1}},
      {Torpedo, Side::enemy, 3, {1, 2, 4}, {2, 4}},
      {Missile, Side::own, 1, {}, {}},
  };
  for (auto& [skill, side, slot, alive, hit] : cases)
    EXPECT_EQ(battle::range(*tables::actor_battle_skill.find(skill), side, slot,
                            [&](int at) { return std::ranges::count(alive, at) > 0; }),
              hit)
        << skill << " from " << slot;
}

TEST_F(BattleTest, reckonDamage) {
  Lineup lineup{Stack{Sparrowhawk, 100}};
  lineup[6] = {Interceptor, 55};
  auto hit = Battle(lineup, Dice()).next()->hits.at(0);
  // A ship has 880000 / 55 = 16000 hp. The 724721 that are left fill 45 ships and part of another,
  // and a damaged ship still counts, so 46 remain.
  EXPECT_EQ(hit, (battle::Hit{.slot = 1, .damage = 155279, .hp = 880'000 - 155'279, .ships = 46}));  // of 55

  BattleBuff buffs{{{.id = 1009, .iValue = 100}, {.id = 9008, .iValue = 200}, {.id = 1010, .iValue = 900}}};
  // Buffs are in thousandths and multiply: 1.1 * 1.2 = 1.32, and 155279 * 1.32 = 204968. The third
  // one, 1010, does not change this shot.
  EXPECT_EQ(Battle(lineup, Dice(), buffs).next()->hits.at(0).damage, 204968);

  // A beam is five hits, and the fallen are hit no more. Half-empty stacks fire half as hard.
  lineup[0] = {Ember, 400};
  auto turn = *Battle(lineup, Dice(1)).next();
  ASSERT_GT(turn.hits.size(), 1u);
  ASSERT_LT(turn.hits.size(), 5u);
  EXPECT_EQ(turn.hits.back().hp, 0);
  EXPECT_EQ(turn.hits.back().ships, 0);
}

TEST_F(BattleTest, drawCriticalHitsAndMisses) {
  Lineup lineup{Stack{Ember, 10}};
  lineup[6] = {Destroyer, 100};
  std::map<gb_num_type, int> kinds;
  std::map<gb_num_type, int64_t> damage;
  for (int draw = 0; draw < 400; draw++) {
    auto turn = Battle(lineup, Dice(uint64_t(draw))).next();
    // Keeps the latest damage of each kind, which will do because the battles differ only in their
    // dice.
    for (auto& hit : turn->hits) kinds[hit.kind]++, damage[hit.kind] = hit.damage;
  }
  int all = kinds[gb_num_type::reduce] + kinds[gb_num_type::cri] + kinds[gb_num_type::dodge];
  auto* own = tables::ship_ship.find(Ember);
  auto* enemy = tables::monster_monster.find(Destroyer);
  // The tables give chances in thousandths, so the counts are brought to the same scale. The
  // tolerance is for chance, but the seeds are fixed and the result is the same at each run.
  EXPECT_NEAR(1000. * kinds[gb_num_type::cri] / all, own->base_cri, 35);
  EXPECT_NEAR(1000. * kinds[gb_num_type::dodge] / all, enemy->base_dog, 20);
  EXPECT_EQ(damage[gb_num_type::dodge], 0);
  EXPECT_NEAR(double(damage[gb_num_type::cri]), 2. * double(damage[gb_num_type::reduce]), 1);
}

TEST_F(BattleTest, endAlsoWithoutFleets) {
  struct {
    std::vector<int> own, enemy;
    bool won;
  } cases[] = {{{}, {1}, false}, {{1}, {}, true}, {{}, {}, true}};
  for (auto& [own, enemy, won] : cases) {
    Battle battle(lineup(own, enemy), Dice());
    EXPECT_FALSE(battle.next());
    // The side named here is the one that has to be gone. With no fleet at all the player
    // therefore wins.
    EXPECT_EQ(battle.isWin(Side::enemy), won);
  }
  auto harmless = lineup({1}, {1}, 90000009);  // a turret has no skill, and here no enemy can hurt it
  harmless[0].count = 0;
  EXPECT_FALSE(Battle(harmless, Dice()).next());
}

TEST_F(BattleTest, cutLargeStacks) {
  // A full piece is a sixth of `most`: 600 gives pieces of 100. The remainder goes first, so 350
  // becomes 50 and three times 100. When the slots run out the first piece keeps the rest, as with
  // 1000: 500 and five times 100. With 300 the third stack takes all three free slots, and the 150
  // stay whole. Of seven stacks the last is left out.
  struct {
    int most;
    std::vector<Stack> fleet, slots;
  } cases[] = {
      {600, {{1, 350}, {2, 50}}, {{1, 50}, {1, 100}, {1, 100}, {1, 100}, {2, 50}}},
      {600, {{1, 1000}}, {{1, 500}, {1, 100}, {1, 100}, {1, 100}, {1, 100}, {1, 100}}},
      {600, {{1, 120}, {2, 120}}, {{1, 20}, {1, 100}, {2, 20}, {2, 100}}},
      {300, {{1, 150}, {2, 90}, {3, 300}}, {{1, 150}, {2, 90}, {3, 150}, {3, 50}, {3, 50}, {3, 50}}},
      {600,
       {{1, 9}, {2, 9}, {3, 9}, {4, 9}, {5, 9}, {6, 900}, {7, 9}},
       {{1, 9}, {2, 9}, {3, 9}, {4, 9}, {5, 9}, {6, 900}}},
      {600, {}, {}},
  };
  for (auto& [most, fleet, slots] : cases) {
    Formation formation;
    for (auto& stack : fleet) formation.vTroop.push_back({stack.shipID, stack.count});
    auto lineup = formationHelp::testDataConstruct(formation, 110102, most);
    // Fills up with empty stacks, so that unused slots are compared as well.
    slots.resize(6);
    EXPECT_EQ(std::vector(lineup.begin(), lineup.begin() + 6), slots);
    // Place 9 is enemy slot 4, filled from the level and not from the fleet.
    EXPECT_EQ(lineup[9], (Stack{2001, 40}));
    EXPECT_EQ(lineup[10], Stack()) << "a slot without a type is empty, whatever its count";
  }
}

TEST_F(BattleTest, makeTheSameBattleOfTheSameFleet) {
  Formation fleet{{{Sparrowhawk, 300}, {Pike, 300}, {Slinger, 300}, {Ember, 100}}};
  auto turns = [](Battle battle) {
    std::vector<battle::Turn> all;
    while (auto turn = battle.next()) all.push_back(*turn);
    return all;
  };
  auto battle = turns(battle::campaign(7, fleet, 110104, 1000));
  EXPECT_EQ(battle, turns(battle::campaign(7, fleet, 110104, 1000)));
  // Only the first argument differs, and that is enough for another course of the battle.
  EXPECT_NE(battle, turns(battle::campaign(8, fleet, 110104, 1000)));
}

/// The enemies of the campaign are measured by it.
TEST_F(BattleTest, findTheClassesThatAreInTheWay) {
  const Formation mixed{.vTroop = {{Sparrowhawk, 300}, {Pike, 300}, {Slinger, 300}, {Ember, 100}}};
  constexpr int interceptors = 1, frigates = 2;
  // The classes are bits, so both together are 3, and 0 means that none is in the way.
  for (auto [level, classes] : {std::pair{111612, 0}, {110110, interceptors}, {110112, interceptors | frigates}})
    EXPECT_EQ(battle::classesInTheWay(1, mixed, level, 1000), classes) << level;
}

TEST_F(BattleTest, countTwiceAsManyShipsTwice) {
  auto odds = [](double times) {
    // The odds must grow in step with the fleet: 15 ships of each kind have a twentieth of the
    // odds of 300. With `most` at 6000 a piece is 1000, so even 900 ships stay in one stack and
    // the lineup keeps its form.
    Formation fleet{.vTroop = {{Sparrowhawk, int(300 * times)}, {Pike, int(300 * times)}, {Slinger, int(300 * times)}}};
    return battle::odds(formationHelp::testDataConstruct(fleet, 110106, 6000));
  };
  for (double times : {.05, .2, .4, 3.}) EXPECT_NEAR(odds(times), odds(1) * times, .08 * odds(times)) << times;
}

TEST_F(BattleTest, leaveTimeToWatch) {
  for (int ship : {Sparrowhawk, Pike, Slinger, Ember}) {
    auto turn = *Battle(lineup({1, 2, 3}, {1, 2, 3, 4, 5, 6}, ship), Dice()).next();
    float last = 0;
    // The last hit in the list need not be the last to land, so all are compared.
    for (size_t i = 0; i < turn.hits.size(); i++) last = std::max(last, battle::landsAt(turn, i));
    EXPECT_GT(last, battle::shotAt);
    EXPECT_GT(battle::seconds(turn), last + .2f) << "the next begins when all hits have been seen";
    EXPECT_LT(battle::seconds(turn), 3);
  }
}
