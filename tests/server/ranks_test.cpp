#include "tests/server/Play.h"

class Ranking : public PlayTest<> {};

TEST_F(Ranking, putsTheBestFirst) {
  auto board = [&](int type) {
    EXPECT_EQ(ask(CSGetRanksInfoReq{.nRankType = type}), Fine);
    return heard<SCGetRanksInfoResp>()->rankinfo;
  };
  EXPECT_EQ(board(COMMANDER_KILL_RANKINGS).nMyRankIndex, -1);
  world->turn([&] {
    for (int i = 0; i < 200; i++) world->newPlayer().basic().nKillEnemy = i;
    return Fine;
  });
  change([](Player& player) { player.basic().nKillEnemy = 20; });
  auto kills = board(COMMANDER_KILL_RANKINGS);
  EXPECT_EQ(kills.nMyRankIndex, 180);  // older than the other one with 20
  ASSERT_EQ(kills.vItem.size(), size_t(COMMANDER_RANK_MAX_NUM));
  EXPECT_EQ(kills.vItem[0].nViewValue, 199);
  EXPECT_EQ(board(COMMANDER_LEVEL_RANKINGS).nMyRankIndex, 1);
  EXPECT_TRUE(board(ALLIANCE_POWER_RANKINGS).vItem.empty());
  EXPECT_EQ(ask(CSGetRanksInfoReq{.nRankType = 77}), BadInput);
}
