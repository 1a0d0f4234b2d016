// The leaderboards, from the menu to what the server ranks.
#include "tests/Play.h"

class Ranked : public Play {
protected:
  Widget& screen() { return utils::screens().layer()->widget(); }
  Node& on(const std::string& path) { return *findByPath(screen(), path); }
};

TEST_F(Ranked, theOnlyPlayerIsTheBest) {
  ASSERT_TRUE(reaches("MainScene"));
  utils::pushLayer<RankMainLayer>();
  play(.5f);
  Client::tap(on("Panel_commanderpower"));
  ASSERT_TRUE(until(
      [&] {
        return utils::screens().pushed() == 2 && !dynamic_cast<Text&>(on("Panel_mine/Text_myrank")).text().empty();
      },
      5));
  EXPECT_EQ(dynamic_cast<Text&>(on("Panel_mine/Text_myrank")).text(), "My Ranking: 1");
  play(.5f);
  shot("ranked");
  Client::tap(on("Panel_topbar/Button_back"));
  Client::tap(on("Panel_alliancekills"));
  EXPECT_TRUE(until([&] { return on("Text_nobody").visible; }, 5));
}
