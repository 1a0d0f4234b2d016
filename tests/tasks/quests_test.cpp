/*
 * Plays the server for the quest screen. open() fills the store with a full base, puts the city
 * below, hands in the quest list as a status message and pushes TaskLayer on top. The tests then
 * find rows and buttons by their layout paths, tap them, look at the requests that went out and
 * feed in the answers.
 */
#include "gen/protocol/changes.h"
#include "gen/protocol/items.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/task_task.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/layers/base/Screens.h"
#include "src/app/layers/task/Screens.h"
#include "tests/Client.h"
#include "tests/FullBase.h"

using Quest = TaskMgr::Quest;

/// The quest screen over the base.
class Quests : public Client {
protected:
  void open(std::vector<Quest> quests) {
    store().initPlayerData(fullBase());
    utils::screens().createLayer(utils::makeScreen<MainCityLayer>());
    networkManager->receive(SCPlayerTaskStatusResp{.taskStatusLst = {quests}});
    utils::pushLayer<TaskLayer>();
    play(.5f);
    // Forgets what opening the screen sent, so that lastSent() later tells only of the taps.
    sent.clear();
  }
  std::vector<std::string> titles() {
    std::vector<std::string> all;
    for (auto& row : at<Scroll>("ScrollView_task").inner().children())
      all.push_back(utils::find<Text>(*row, "FileNode_task/Text_name").text());
    return all;
  }
  static std::string title(int id) { return tables::task_task.find(id)->Title; }
  static Quest normal(int id, int value, int end, int status = 0) {
    return {.nCurrentTaskId = id,
            .nTaskStatus = status,
            .nCurrentValue = value,
            .nEndValue = end,
            .nTaskType = TaskMgr::normal};
  }
  static Quest recommended(int id) { return {.nCurrentTaskId = id, .nEndValue = 1, .nTaskType = TaskMgr::recommended}; }
};

TEST_F(Quests, whatIsDoneComesFirstAndLeavesWhenClaimed) {
  open({recommended(1001), normal(20002, 0, 5), normal(20004, 7, 5, 1), normal(20003, 5, 5, 1)});
  // Finished quests stand by the table's Propity and then by id, so the expected order is worked
  // out from the table.
  auto byRank = [](int a, int b) {
    return std::pair(tables::task_task.find(a)->Propity, a) < std::pair(tables::task_task.find(b)->Propity, b);
  };
  int first = byRank(20003, 20004) ? 20003 : 20004, second = first == 20003 ? 20004 : 20003;
  EXPECT_EQ(titles(), (std::vector{title(first), title(second), title(20002)}));
  // Quest 20004 stands at 7 of 5 and must still read "5/5". Both finished rows are named
  // Panel_task, so "#2" picks the second when 20004 isn't the first.
  EXPECT_EQ(at<Text>("ScrollView_task/Panel_task" + std::string(first == 20004 ? "" : "#2") +
                     "/FileNode_task/Panel_bar/Text_num")
                .text(),
            "5/5");

  tap("ScrollView_task/Panel_task/Button_claim");
  ASSERT_TRUE(lastSent<CSPlayerGetRewardRep>());
  EXPECT_EQ(lastSent<CSPlayerGetRewardRep>()->nTaskId, first);
  // One answer takes away and adds: of three listed quests one goes and 20005 comes, which leaves
  // three, while 1002 takes the recommended place of 1001.
  networkManager->receive(SCPlayerGetRewardResp{.delQueue = {.vTaskQueue = {first, 1001}},
                                                .newTaskLst = {{recommended(1002), normal(20005, 1, 1, 1)}}});
  networkManager->receive(SCUseItemResp{.nOk = 1, .nType = REWARD_TYPE_TASK, .vItems = {{1, 500}}});
  EXPECT_EQ(top(), "RewardBoxLayer");
  utils::clearViews();
  play(1);
  EXPECT_EQ(titles().size(), 3u);
  EXPECT_EQ(std::ranges::count(titles(), title(20005)), 1);
  EXPECT_EQ(text("Panel_recommend/FileNode_task/Text_name"), title(1002));
  networkManager->receive(SCPlayerGetRewardResp{.delQueue = {.vTaskQueue = {1002}}});
  play(1);
  EXPECT_FALSE(at("Panel_recommend").visible) << "nothing follows";
  EXPECT_FALSE(at("Text_none").visible);
  // One of 20003 and 20004 was claimed above, so an id that is already gone must not keep the
  // others from leaving.
  auto ids = {20002, 20004, 20003, 20005};
  networkManager->receive(SCPlayerGetRewardResp{.delQueue = {.vTaskQueue = ids}});
  play(1);
  EXPECT_TRUE(at("Text_none").visible) << "all are done";
}

TEST_F(Quests, tellsAboutOneAndGoesBack) {
  open({recommended(1001), normal(20002, 5, 5)});
  tap("ScrollView_task/Panel_task/FileNode_task");
  ASSERT_TRUE(at("Panel_detail").visible);
  EXPECT_FALSE(at("Panel_detail/Button_claim").touchable) << "the server has not said yet that it is complete";
  // The first Back only closes the details; the second leaves the quest screen.
  tap("Panel_topbar/Button_back");
  EXPECT_FALSE(at("Panel_detail").visible);
  EXPECT_TRUE(at("Panel_recommend").visible);
  tap("Panel_topbar/Button_back");
  EXPECT_EQ(top(), "MainCityLayer");
}
