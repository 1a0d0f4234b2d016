// From the start of the program to the base, and what may come between.
#include "src/app/data/SavedTable.h"
#include "tests/Play.h"

class Login : public Play {
protected:
  static const PlayerBasicInfo& player() { return globalManager->playerinfoMgr->_playerData.stBasic; }
};

TEST_F(Login, aNewPlayerGetsABaseAndKeepsIt) {
  ASSERT_TRUE(reaches("MainScene"));
  int pid = player().pid;
  EXPECT_GT(pid, 0);
  EXPECT_TRUE(until([] { return globalManager->playerinfoMgr->myServer(); }));
  start();
  EXPECT_EQ(player().pid, 0);
  ASSERT_TRUE(reaches("MainScene"));
  EXPECT_EQ(player().pid, pid);
}
