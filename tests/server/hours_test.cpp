#include "tests/server/Settler.h"

class FirstHours : public PlayTest<Settler> {};

TEST_F(FirstHours, haveSomethingToDo) {
  int quest = 0, since = 0;
  for (int minute = 0; minute < 2 * 24 * 60; minute++) {
    Settler::minute();
    if (int next = recommended().nCurrentTaskId; std::exchange(quest, next) != next) since = minute;
    ASSERT_TRUE(data().stBasic.stBuildPos1.nFunCD) << "the robot stands idle in minute " << minute;
    if (minute < 30) {
      EXPECT_GT(acts, 0) << "nothing to do in minute " << minute;
    }
    ASSERT_LT(minute - since, 10 * 60) << "quest " << quest << " does not end";
    if (minute == 2 * 60) {
      EXPECT_GE(player().baseLevel(), 5);
    }
    pass(60);
  }
  EXPECT_GE(player().baseLevel(), 10);
}
