#include "tests/server/Play.h"

class Daily : public PlayTest<> {};

TEST_F(Daily, theCargoShipCounts) {
  constexpr int cargoShip = 2;
  auto& gift = data().stOnlineRI;
  auto& missions = data().stDaily.taskInfo.vTask;
  auto mission = std::ranges::find(missions, cargoShip, &DailyTaskItem::nExlID);
  for (int time = 1; time <= 5; time++) {
    pass(gift.nNextTime - world->now());
    ASSERT_EQ(ask(CSOnlineRewardGetReq{.nCount = gift.nCounts}), Fine);
    EXPECT_EQ(mission->nCur, time);
  }
  EXPECT_EQ(data().stDaily.nScore, 40);
}
