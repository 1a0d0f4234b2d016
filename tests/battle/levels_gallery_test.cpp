/*
 * Takes pictures of the chapter list, the level paths and the level info at chosen points of the
 * campaign. reach() sets the progress first and then builds a new city, over which the screens are
 * opened.
 */
#include "src/app/data/LevelMgr.h"
#include "src/app/layers/base/Screens.h"
#include "src/app/layers/battle/Screens.h"
#include "tests/Gallery.h"

class LevelsGallery : public Gallery {
protected:
  void reach(int level) {
    levelMgr->initNetWorkData({.nCurDunID = level});
    utils::screens().createLayer(utils::makeScreen<MainCityLayer>());
  }
};

TEST_F(LevelsGallery, chapters) {
  reach(110708);
  for (int chapter = 0; chapter <= 16; chapter++) {
    utils::pushLayer<ChapterSelectLayer>(chapter);
    play(1);
    shot("chapter" + std::to_string(chapter));
    utils::popLayer();
  }
}

TEST_F(LevelsGallery, paths) {
  for (int level : {110101, 110708, 111612, 111613}) {
    reach(level);
    utils::pushLayer<LevelSelectLayer>(LevelMgr::chapterOf(level));
    play(.6f);
    shot("path" + std::to_string(level));
  }
  // One level before the player's progress, the one he is at, and one far beyond it.
  levelMgr->initNetWorkData({.nCurDunID = 110708});
  for (int level : {110707, 110708, 111612}) {
    utils::createView<LevelInfoLayer>(level);
    play(.5f);
    shot("level" + std::to_string(level));
    utils::clearViews();
  }
}
