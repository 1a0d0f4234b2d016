/*
 * Plays the celebration of a new level and checks that impatient taps and repeated calls do not
 * show it twice. Levels are queued by server messages and opened by celebrateLevel.
 */
#include "gen/protocol/changes.h"
#include "src/app/layers/commander/Commander.h"
#include "src/app/layers/commander/Screens.h"
#include "tests/Client.h"
#include "tests/FullBase.h"

TEST_F(Client, levelUpRewardsFlyIntoTheBagOnce) {
  utils::createView<CommanderLevelUpView>(12);
  play(.5f);
  shot("levelup");
  // The two later taps must not restart the flight: the view is still there after 0.8 seconds and
  // gone after 1.2.
  for (int i = 0; i < 3; ++i) tap({320, 600});
  play(.8f);
  EXPECT_EQ(top(), "CommanderLevelUpView");
  play(.4f);
  EXPECT_EQ(top(), "");

  utils::createView<CommanderLevelUpView>(77);  // a level that brings nothing
  play(.5f);
  tap({320, 600});
  // Without rewards nothing has to fly, so the view closes on the tap itself, with no frame
  // played.
  EXPECT_EQ(top(), "");
}

TEST_F(Client, everyLevelIsCelebrated) {
  store().initPlayerData(fullBase());
  for (int level : {2, 3})
    networkManager->receive(SCPlayerInfoChange{.vLevelDatas = {{LEVEUP_TYPE_LEVEL, LEVEL_CHANGE_LEVEL, level}}});
  // Three calls for two levels must give two views. The later level lies on top, so 3 is read
  // before 2.
  for (int frame = 0; frame < 3; frame++) commander::celebrateLevel();
  for (auto* level : {"3", "2"}) {
    play(.5f);
    EXPECT_EQ(text("Panel_lvup/Image_top_c/Text_lv"), level);
    tap({320, 600});
    play(2);
  }
  EXPECT_EQ(top(), "");
}
