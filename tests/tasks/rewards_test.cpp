/*
 * Follows rewards from the tap that asks for them to what the player then owns and sees. The login
 * test waits for each screen to show up, while the cargo test hands in the server's messages
 * itself and steps the time to chosen moments.
 */
#include "gen/protocol/items.h"
#include "gen/tables/dailymission_dailymission.h"
#include "gen/tables/sevendayreward_Sheet1.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/layers/task/Screens.h"
#include "tests/Play.h"

/// Rewards as the server gives them.
class Rewards : public Play {};

TEST_F(Rewards, comeForEachDayAndCountAsAMission) {
  ASSERT_TRUE(reaches("MainScene"));
  utils::createView<DailyRewardLayer>();
  play(.5f);
  EXPECT_EQ(text("Panel_reward/Text_count"), "Continuous Logins: 0");
  tap("Panel_reward/Button_get");
  ASSERT_TRUE(shows("GetRewardAnimationLayer"));
  auto* first = tables::sevendayreward_Sheet1.find(1);
  EXPECT_EQ(itemMgr->getItemCountByID(first->itemid), first->quantity);
  ASSERT_TRUE(shows("MainCityLayer"));

  static constexpr int signIn = 27;
  utils::pushLayer<DailyTaskLayer>();
  play(.5f);
  EXPECT_EQ(text("Panel_score/Text_score"), "0") << "its points are still to be seen";
  EXPECT_EQ(text("ScrollView_task/Panel_task/Text_name"), tables::dailymission_dailymission.find(signIn)->Title);
  // The mission's row has to play its end first: until bPlay is set the score stays at 0, then it
  // shows 5.
  EXPECT_TRUE(until([] { return taskMgr->_dailyContainers[signIn].bPlay; }, 5));
  EXPECT_EQ(text("Panel_score/Text_score"), "5");
}

TEST_F(Client, showsWhatCargoHasComeToAQuickFingerToo) {
  playerData().stOnlineRI = {.rewardDes = {.nExlID = 11101, .nCnt = 1}};
  utils::createView<DailyRewardConfirmLayer>();
  play(1);
  auto& collect = at("Panel_buyconfirm/Button_buy");
  // Kept as a point on the stage, so that the second tap lands on the same spot whatever the layer
  // has done with its button.
  Vec2 finger = collect.toWorld(collect.size * .5f);
  director->tap(finger);
  EXPECT_EQ(sentOf<CSOnlineRewardGetReq>(), 1);
  networkManager->receive(SCUseItemResp{.nType = REWARD_TYPE_ITEM, .vItems = {{11101, 1}}});
  networkManager->receive(SCOnlineRewardGetResp{.nOk = 1});
  play(.15f);
  // This tap comes .15 s after the answer. It must not cut the layer short: half a second later it
  // is still on top, and only after 2 more seconds has the notice taken its place.
  director->tap(finger);
  play(.5f);
  EXPECT_EQ(top(), "DailyRewardConfirmLayer") << "what was in it is told later";
  play(2);
  EXPECT_FALSE(shows("DailyRewardConfirmLayer"));
  EXPECT_EQ(top(), "NoticeLayer");
}
