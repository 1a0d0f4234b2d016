#include "tests/server/Settler.h"

class FirstHours : public PlayTest<Settler> {};

TEST_F(FirstHours, haveSomethingToDo) {
  int quest = 0, since = 0, idle = 0, quiet = 0;
  for (int minute = 0; minute < 2 * 24 * 60; minute++) {
    Settler::minute();
    if (int next = recommended().nCurrentTaskId; std::exchange(quest, next) != next) since = minute;
    idle = data().stBasic.stBuildPos1.nFunCD ? 0 : idle + 1;
    ASSERT_LT(idle, minute < 120 ? 10 : 120) << "the robot has nothing to do in minute " << minute;
    quiet = acts ? 0 : quiet + 1;
    if (minute < 60) { EXPECT_LT(quiet, 5) << "nothing to do in minute " << minute; }
    ASSERT_LT(minute - since, 10 * 60) << "quest " << quest << " does not end";
    if (minute == 2 * 60) { EXPECT_GE(player().baseLevel(), 5); }
    pass(60);
  }
  EXPECT_GE(player().baseLevel(), 10);
}
