#include "tests/server/Guest.h"

TEST_F(Game, letsANewPlayerIn) {
  Guest guest(*this);
  guest.login();
  auto& all = guest.data.stData;
  EXPECT_EQ(all.stBasic.nTimeStamp, clock.unixTime());
  EXPECT_EQ(all.stBuilding.vItem.size(), 52u);
  EXPECT_EQ(all.stBuilding.vItem[26].nLevel, 1);
  guest.send(CS_HEARTBEAT{.m_iHeartBeat = 7});
  EXPECT_EQ(guest.answer<SC_HEARTBEAT>()->m_iHeartBeat, 7);
}
