// A new player's way through the campaign's first chapter, from the star gate and back.
#include "src/app/layers/battle/Screens.h"
#include "tests/Play.h"

class CampaignJourney : public Play {
protected:
  // Logs in and opens the first chapter before each test. These are EXPECTs because gtest's
  // ASSERTs return, which a constructor does not allow.
  CampaignJourney() {
    EXPECT_TRUE(reaches("MainScene"));
    utils::pushLayer<ChapterSelectLayer>();
    play(.5f);
    tap("Panel_chapters/Image_icon2");
  }
  static std::string node(int place) {
    // Both kinds are counted on their own, from 1: place 6 has one world before it and is
    // panel_monster#5, place 8 is panel_boss#2.
    int worlds = (place - 1) / 4;  // every fourth is one
    return place % 4 ? "ScrollView_level/panel_monster#" + std::to_string(place - worlds)
                     : "ScrollView_level/panel_boss#" + std::to_string(place / 4);
  }
  void setOut(int place) {
    ASSERT_TRUE(shows("LevelSelectLayer"));
    play(.5f);
    tap(node(place));
    ASSERT_TRUE(shows("LevelInfoLayer"));
    play(.3f);
    tap("Panel_info/Button_attack");
    ASSERT_TRUE(shows("BattlePrepareLayer"));
    play(.3f);
    if (place == 8 || place == 12) leaveHome({"", "#3", "#4"});  // all but Slingers, say their texts
    if (place == 10) leaveHome({"", "#2", "#4"});                // and here all but Pikes
    tap("Panel_bottom/Button_march");
    ASSERT_TRUE(reaches("BattleScene"));
  }
  void leaveHome(const std::vector<std::string>& rows) {
    // Calls the slider's handler with 0, as if it had been dragged there; the empty row is the
    // first fleet.
    for (auto& row : rows) at<Slider>("ScrollView_fleet/Panel_fleet" + row + "/Slider_useitem").onChange(0);
  }
  void skip() { director->tap({576, 42}); }
  void comeBack() {
    // Long enough for a battle that is watched to its end.
    ASSERT_TRUE(until([&] { return top() == "BattleResultLayer"; }, 180));
    play(4);
    director->tap({320, 200});
    ASSERT_TRUE(reaches("MainScene"));
  }
  bool isNext(int place) {
    // Reads the marker in the view on top, so LevelSelectLayer has to be open.
    return findByPath(utils::screens().top()->widget(), node(place) + "/level_available")->visible;
  }
};

TEST_F(CampaignJourney, leadsThroughTheFirstChapter) {
  int energy = player().nTili;
  for (int place = 1; place <= 12; place++) {
    ASSERT_NO_FATAL_FAILURE(setOut(place));
    if (place > 1) skip();  // the first one is watched
    ASSERT_NO_FATAL_FAILURE(comeBack());
    // After the twelfth there is no next place to look for, and the list of chapters is on top
    // instead.
    ASSERT_TRUE(place == 12 || isNext(place + 1)) << place;
  }
  EXPECT_LT(player().nTili, energy);
  ASSERT_EQ(top(), "ChapterSelectLayer");
  EXPECT_EQ(text("text_title"), "CRAB NEBULA");
  EXPECT_EQ(text("Panel_des/num_progress"), "00/12");
  tap("Panel_chapters/Image_icon2");
  ASSERT_EQ(top(), "LevelSelectLayer");
  EXPECT_TRUE(isNext(1));
  tap("Panel_top/Button_back");
  tap("Panel_top/Button_back");
  EXPECT_EQ(top(), "MainCityLayer");
}

/// What the battle brought is told by the login that follows.
TEST_F(CampaignJourney, goesOnAfterALostConnection) {
  ASSERT_NO_FATAL_FAILURE(setOut(1));
  // The line breaks once the battle has begun, so its result has to survive the new connection.
  cut();
  play(3);
  skip();
  ASSERT_NO_FATAL_FAILURE(comeBack());
  EXPECT_EQ(top(), "LevelSelectLayer");
  EXPECT_TRUE(isNext(2));
}
