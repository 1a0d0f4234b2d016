/*
 * Checks the order of the ranking boards, their length and the player's own index, which counts
 * from 0 and is -1 while he has no rank.
 */
#include "gen/protocol/tasks.h"
#include "tests/server/Play.h"

class Ranking : public PlayTest<> {};

TEST_F(Ranking, putsTheBestFirst) {
  auto board = [&](int type) {
    EXPECT_EQ(ask(CSGetRanksInfoReq{.nRankType = type}), Fine);
    return heard<SCGetRanksInfoResp>()->rankinfo;
  };
  EXPECT_EQ(board(COMMANDER_KILL_RANKINGS).nMyRankIndex, -1);
  constexpr int many = 1'000'000'000;  // more than any neighbour has
  world->turn([&] {
    // The kills run from many + 0 to many + 199, so 179 of these players have more than many + 20.
    // They take 0 to 178, the equal one 179 and the player 180.
    for (int i = 0; i < 200; i++) world->newPlayer().basic().nKillEnemy = many + i;
    return Fine;
  });
  change([](Player& player) { player.basic().nKillEnemy = many + 20; });
  auto kills = board(COMMANDER_KILL_RANKINGS);
  EXPECT_EQ(kills.nMyRankIndex, 180);  // older than the other one with 20
  ASSERT_EQ(kills.vItem.size(), size_t(COMMANDER_RANK_MAX_NUM));
  EXPECT_EQ(kills.vItem[0].nViewValue, many + 199);
  auto levels = board(COMMANDER_LEVEL_RANKINGS);
  EXPECT_GT(levels.nMyRankIndex, 2000);  // behind the neighbours
  EXPECT_GT(levels.vItem[0].id, 1'000'000);
  EXPECT_EQ(board(ALLIANCE_POWER_RANKINGS).vItem.size(), 49u);  // those of neighbours
  EXPECT_EQ(ask(CSGetRanksInfoReq{.nRankType = 77}), BadInput);
}
