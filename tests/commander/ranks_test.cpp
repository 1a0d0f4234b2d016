/*
 * Opens a ranking, answers its request with 25 made-up places and checks the rows and the line
 * about the player. The helpers look things up anew in the top screen, so a row is read as it is
 * at that moment. Rows count from 0, so place 2 is row 1.
 */
#include "gen/protocol/tasks.h"
#include "src/app/layers/commander/Screens.h"
#include "tests/Client.h"
#include "tests/FullBase.h"

class Ranks : public Client {
protected:
  Ranks() { store().initPlayerData(fullBase()); }
  static Widget& screen() { return utils::screens().top()->widget(); }
  static Node& row(size_t index) { return *utils::find(screen(), "ScrollView_rank").inside().children()[index]; }
  static std::string text(Node& from, const std::string& path) { return utils::find<Text>(from, path).text(); }
  // The layer must have asked before the answer is given. A mine of -1 stands for a player without
  // a place.
  void open(int type, int mine) {
    utils::pushLayer<RankDetailLayer>(type, "Commander power", "Power");
    play(.1f);
    EXPECT_TRUE(lastSent<CSGetRanksInfoReq>());
    RankInfo info{.nMyRankIndex = mine};
    // The values fall as i grows, so the order of the list is that of the places. Names alternate
    // between short and long, and each third entry has a lower line.
    for (int i = 1; i <= 25; i++)
      info.vItem.push_back({.id = i,
                            .nIcon = i % 8 + 1,
                            .nViewValue = 98765432 / i,
                            .sBaseDes = i % 2 ? "Nova" : "Commander Alexandra of the North",
                            .sBottomDes = i % 3 ? "" : "Stars"});
    networkManager->receive(SCGetRanksInfoResp{.rankinfo = info});
    play(.5f);
  }
};

TEST_F(Ranks, showPlacesAndTheOwnOne) {
  open(COMMANDER_POWER_RANKINGS, 2);
  shot("ranks");
  EXPECT_EQ(text(screen(), "Panel_mine/Text_myrank"), "My Ranking: 2");
  EXPECT_TRUE(utils::find(row(1), "Image_own").visible);
  EXPECT_FALSE(utils::find(row(0), "Image_own").visible);
  EXPECT_EQ(utils::find(row(1), "Image_highlight").opacity, 128);
  EXPECT_FALSE(utils::find(row(3), "Image_highlight").visible);
  EXPECT_EQ(text(row(0), "Text_des"), "");
  // Row 2 is entry 3, the first that has "Stars" below its name; row 0 has none and shows no label
  // for it either.
  EXPECT_EQ(text(row(2), "Text_des"), "Alliance: Stars");
  auto length = [] { return utils::find(screen(), "ScrollView_rank").inside().size.y; };
  float ten = length();
  play(.5f);
  // The list is filled in steps. Ten rows stand after the first half second, and 25 rows are 2.5
  // times as long, just above the limit of 2.4.
  EXPECT_GT(length(), 2.4f * ten) << "all 25";
}

TEST_F(Ranks, tellWhoIsNotRanked) {
  open(ALLIANCE_POWER_RANKINGS, -1);
  shot("ranks_alliance");
  EXPECT_TRUE(utils::find(screen(), "Panel_mine/Text_norank").visible);
  EXPECT_EQ(text(screen(), "Panel_mine/Text_myrank"), "");
  // In the alliance ranking the label stays even when no name follows it, unlike in the ranking of
  // commanders.
  EXPECT_EQ(text(row(0), "Text_des"), "Alliance Commander: ");
}
