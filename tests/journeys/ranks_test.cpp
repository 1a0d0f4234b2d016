// The leaderboards, from the menu to what the server ranks.
#include "src/app/layers/commander/Screens.h"
#include "tests/Play.h"

class Ranked : public Play {};

TEST_F(Ranked, aNewcomerStandsBehindHisNeighbours) {
  ASSERT_TRUE(reaches("MainScene"));
  utils::pushLayer<RankMainLayer>();
  play(.5f);
  tap("Panel_commanderpower");
  ASSERT_TRUE(until([&] { return utils::screens().pushed() == 2 && !text("Panel_mine/Text_myrank").empty(); }, 5));
  // Strings are compared, not numbers: "My Ranking: 1" is shorter and so smaller, while "My
  // Ranking: 2" and "My Ranking: 10" are greater, as digits sort after the comma. Only the first
  // rank fails.
  EXPECT_GT(text("Panel_mine/Text_myrank"), "My Ranking: 1,");
  play(.5f);
  shot("ranked");
  tap("Panel_topbar/Button_back");
  tap("Panel_alliancekills");
  EXPECT_TRUE(until([&] { return at("Panel_mine/Text_norank").visible; }, 5));
}
