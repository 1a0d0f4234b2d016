/*
 * Walks through the chapter list, the path of levels and the level info as they lie over the city.
 * The player's progress is one number: 110205 is the fifth level of chapter 2, the next to be won.
 * open() stores it before it builds the screens, and openPath() goes on to the path of a chapter.
 * winUpTo() pushes a later number as the server would, so the tests can see open and covered
 * screens follow it.
 */
#include "gen/protocol/changes.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/HandOver.h"
#include "src/app/layers/base/Screens.h"
#include "src/app/layers/battle/Screens.h"
#include "tests/Client.h"
#include "tests/FullBase.h"

/// The campaign's screens over the base.
class LevelScreens : public Client {
protected:
  void open(int current, int chapter = 0) {
    auto player = fullBase();
    player.stData.stDun.nCurDunID = current;
    store().initPlayerData(player);
    utils::screens().createLayer(utils::makeScreen<MainCityLayer>());
    utils::pushLayer<ChapterSelectLayer>(chapter);
    play(.6f);
    sent.clear();
  }
  void openPath(int current, int level = 0) {
    open(current);
    // Without a level the path is that of the player's own chapter.
    utils::pushLayer<LevelSelectLayer>(LevelMgr::chapterOf(level ? level : current), level);
    play(.6f);
  }
  /// A finger that goes that far up, or down below 0.
  void swipe(float up) {
    director->touchBegan(1, {320, 600});
    director->touchMoved({{1, {320, 600 + up}}});
    director->touchEnded(1, {320, 600 + up});
  }
  void winUpTo(int level) {
    SCPlayerInfoChange push;
    push.vItems.push_back({.nType = PlayInfoChange_CurDunID, .nChangeTo = level});
    networkManager->receive(push);
  }
  std::string chapter() { return text("text_title"); }
  std::string node(int place) {
    // Monsters and bosses are counted apart: place 6 has one boss before it and is monster 5,
    // place 8 is boss 2.
    int bosses = (place - 1) / 4;  // every fourth is one
    return place % 4 ? "ScrollView_level/panel_monster#" + std::to_string(place - bosses)
                     : "ScrollView_level/panel_boss#" + std::to_string(place / 4);
  }
  // Joins the names of all visible marks, so two at once would match no expected name.
  std::string mark(int place) {
    std::string marks;
    for (auto* name : {"level_clear", "level_available", "level_locked"})
      if (at(node(place) + "/" + name).visible) marks += name;
    return marks;
  }
};

TEST_F(LevelScreens, chaptersTurnOneAtATimeAndEndSomewhere) {
  open(110205);
  EXPECT_EQ(chapter(), "CRAB NEBULA");
  // At level 5 four of the twelve are won.
  EXPECT_EQ(text("Panel_des/num_progress"), "04/12");
  swipe(100), swipe(100);
  play(.5f);
  EXPECT_EQ(chapter(), "ORION NEBULA");
  EXPECT_TRUE(at("Panel_des/text_clear").visible);
  EXPECT_FALSE(at("Panel_des/num_progress").visible);
  EXPECT_FALSE(at("Image_arrowdown").visible);
  // This is the first chapter, so a further swipe up has nowhere to go.
  swipe(100);
  play(.5f);
  EXPECT_EQ(chapter(), "ORION NEBULA");

  swipe(-100), play(.5f), swipe(-100), play(.5f);
  EXPECT_EQ(chapter(), "HORSEHEAD NEBULA");
  EXPECT_TRUE(at("Panel_des/text_lock").visible);
  // The middle icon is the chapter itself, and a locked one only gives a notice, which goes by
  // itself.
  tap("Panel_chapters/Image_icon2");
  EXPECT_EQ(top(), "NoticeLayer");
  play(3);
  EXPECT_EQ(top(), "ChapterSelectLayer");
  tap("Panel_chapters/Image_icon1");
  play(.5f);
  EXPECT_EQ(top(), "ChapterSelectLayer") << "a neighbour comes to the middle first";
  EXPECT_EQ(chapter(), "CRAB NEBULA");
}

TEST_F(LevelScreens, theLastChapterIsWonAtLast) {
  // One past the last level, 111612: everything is won.
  open(111613);
  EXPECT_EQ(chapter(), "BOOMERANG NEBULA");
  EXPECT_TRUE(at("Panel_des/text_clear").visible);
  EXPECT_FALSE(at("Image_arrowup").visible);
  swipe(-100);
  play(.5f);
  EXPECT_EQ(chapter(), "BOOMERANG NEBULA");
  tap("Panel_chapters/Image_icon2");
  EXPECT_EQ(mark(12), "level_clear");
  // The path starts at its lower end, so the last place has to be scrolled into view before it can
  // be tapped.
  at<Scroll>("ScrollView_level").scrollTo({0, 0});
  tap(node(12));
  EXPECT_EQ(top(), "LevelInfoLayer");  // a world can be visited again
}

TEST_F(LevelScreens, aChapterOpensWhileItsScreenIsCoveredOrSeen) {
  open(110112);
  swipe(-100);
  utils::pushLayer<LevelSelectLayer>(1);  // in the middle of the move
  play(1);
  // Wins the chapter while the list is covered. Once uncovered it must have finished its move and
  // show the chapter as open, with none of its levels won yet.
  winUpTo(110201);
  utils::popLayer();
  play(.5f);
  EXPECT_EQ(chapter(), "CRAB NEBULA");
  EXPECT_EQ(text("Panel_des/num_progress"), "00/12");
  // This time the list is in view and must change at once.
  winUpTo(110202);
  EXPECT_EQ(text("Panel_des/num_progress"), "01/12");
}

TEST_F(LevelScreens, onlyTheNextLevelAndWorldsThatWereWonOpen) {
  openPath(110106);
  EXPECT_EQ(mark(5), "level_clear");
  EXPECT_EQ(mark(6), "level_available");
  EXPECT_EQ(mark(7), "level_locked");
  // A monster that was beaten does not open again. Place 4 below was won too, but is a boss and
  // does.
  tap(node(5));
  EXPECT_EQ(top(), "LevelSelectLayer");
  tap(node(7));
  EXPECT_EQ(top(), "NoticeLayer");
  play(3);
  tap(node(4));
  EXPECT_EQ(text("Panel_info/Panel_top/text_title"), "BRAMBLE");
  EXPECT_TRUE(at("Panel_info/Button_sweep").visible);
  tap(Vec2{320, 60});  // beside it
  play(.5f);
  tap(node(6));
  EXPECT_EQ(text("Panel_info/Panel_top/text_title"), "BONE COLLECTORS");
  EXPECT_EQ(text("Panel_info/Panel_cp/Text_num_enegry"), "-5");
  EXPECT_FALSE(at("Panel_info/Button_sweep").visible);
}

/// Seen from the level that a quest leads to, the path follows the player once it is won.
TEST_F(LevelScreens, thePathGoesOnAfterAVictory) {
  openPath(110101, 110101);
  auto& path = at<Scroll>("ScrollView_level");
  EXPECT_FALSE(at("Image_arrowdown").visible);
  // 100 is the lower end, where the first level lies.
  EXPECT_EQ(path.percent().y, 100);
  winUpTo(110111);
  play(1);
  EXPECT_EQ(mark(1), "level_clear");
  EXPECT_EQ(mark(11), "level_available");
  EXPECT_LT(path.percent().y, 50);
  EXPECT_TRUE(at("Image_arrowdown").visible);
  // The path has scrolled by itself until the next level is within its frame.
  auto seen = path.worldBox(), next = at(node(11)).worldBox();
  EXPECT_TRUE(seen.contains(next.centre()));
}

/// The line breaks during the battle, and the new login tells of a new chapter.
TEST_F(LevelScreens, aNewChapterIsNoticedAfterALostConnection) {
  levelMgr->initNetWorkData({.nCurDunID = 110112});
  EXPECT_FALSE(levelMgr->isNewChapter);
  // Holds the level from before the battle. The login compares with it: from 110112 to 110201 the
  // chapter changes. It is global, so it goes back to 0 for later tests.
  handOver.curDunID = 110112;
  levelMgr->initNetWorkData({.nCurDunID = 110201});
  handOver.curDunID = 0;
  EXPECT_TRUE(levelMgr->isNewChapter);
}
