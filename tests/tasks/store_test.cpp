#include "src/app/data/TaskMgr.h"

#include "gen/protocol/changes.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/building_data_building_order.h"
#include "gen/tables/dailymission_dailymission.h"
#include "gen/tables/task_task.h"
#include "tests/Client.h"
#include "tests/FullBase.h"

using Quest = TaskMgr::Quest;

TEST_F(Client, claimsTheRecommendedQuestAndTakesWhatFollows) {
  auto tell = [](std::vector<Quest> quests) {
    networkManager->receive(SCPlayerTaskStatusResp{.taskStatusLst = {quests}});
  };
  EXPECT_FALSE(taskMgr->getRecommdReward());
  tell({{.nCurrentTaskId = 1001, .nTaskType = TaskMgr::recommended},
        {.nCurrentTaskId = 20002, .nTaskType = TaskMgr::normal}});
  EXPECT_EQ(taskMgr->getRecommondTitle(), "Build a Crystal Mine");
  taskMgr->getRecommdReward();
  EXPECT_TRUE(sent.empty()) << "it is under way";

  networkManager->receive(
      SCPlayerInfoChange{.vItems = {{.nType = STATE_TASK_STATUS_CHANGED, .nID = 1001, .nChangeTo = TaskMgr::complete},
                                    {.nType = STATE_TASK_STATUS_CHANGED, .nID = 7, .nChangeTo = 1}}});
  EXPECT_EQ(taskMgr->getTotalFinishNum(), 1);
  taskMgr->getRecommdReward();
  ASSERT_TRUE(lastSent<CSPlayerGetRewardRep>());
  EXPECT_EQ(lastSent<CSPlayerGetRewardRep>()->nTaskId, 1001);

  EXPECT_EQ(taskMgr->getNormalTaskList().size(), 1u);
  networkManager->receive(SCPlayerGetRewardResp{
      .delQueue = {.vTaskQueue = {1001}}, .newTaskLst = {{{.nCurrentTaskId = 20003, .nTaskType = TaskMgr::normal}}}});
  EXPECT_EQ(taskMgr->getNewTask().size(), 1u);
  EXPECT_TRUE(taskMgr->getNewTask().empty());
  EXPECT_EQ(taskMgr->getNormalTaskList().size(), 2u);
}

TEST_F(Client, leadsToTheBuildingOfEachQuest) {
  store().initPlayerData(fullBase());
  const std::set<int> upgrades{1, 15}, makes{3, 16};
  for (auto& quest : tables::task_task)
    if (upgrades.contains(quest.Type) || makes.contains(quest.Type)) {
      auto place = taskMgr->getRecommndTaskPos(quest.id);
      ASSERT_TRUE(place) << quest.Title;
      int type = tables::building_data_building_order.find(place->position)->building_type;
      if (upgrades.contains(quest.Type)) { EXPECT_EQ(type, quest.X) << quest.Title; }
    }
}

TEST_F(Client, holdsAMissionsLastPointsBackUntilItsEndWasSeen) {
  taskMgr->initDailyData(
      {.taskRewardInfo = {.vRewardState = {{.nExlID = 1, .nState = TaskMgr::ready}}},
       .taskInfo = {.vTask = {{.nExlID = 1, .nCur = 2, .nMax = 2}, {.nExlID = 17, .nCur = 1, .nMax = 1}}}});
  int step = tables::dailymission_dailymission.find(1)->integral;
  EXPECT_EQ(taskMgr->getDailyScoreInfo(), step) << "a mission that nobody can do is not held";
  networkManager->receive(SCPlayDailyMoveResp{.nExcelId = 1, .nOk = 1});
  EXPECT_EQ(taskMgr->getDailyScoreInfo(), 2 * step);
  EXPECT_TRUE(taskMgr->isHaveDailyReward());
  networkManager->receive(SCPlayerInfoChange{
      .vItems = {{.nType = DAILY_TASK_REWARD_STATE_CHANGE, .nID = 1, .nChangeTo = TaskMgr::opened}}});
  EXPECT_FALSE(taskMgr->isHaveDailyReward());
}
