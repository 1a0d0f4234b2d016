#include "src/app/util/Navigation.h"
#include "tests/Client.h"

TEST_F(Client, levelUpRewardsFlyIntoTheBagOnce) {
  utils::createView<CommanderLevelUpView>(12);
  play(.5f);
  shot("levelup");
  for (int i = 0; i < 3; ++i) tap({320, 600});
  play(.8f);
  EXPECT_EQ(top(), "CommanderLevelUpView");
  play(.4f);
  EXPECT_EQ(top(), "");

  utils::createView<CommanderLevelUpView>(77);  // a level that brings nothing
  play(.5f);
  tap({320, 600});
  EXPECT_EQ(top(), "");
}
