/*
 * Tests the quest logic below the quest screen. The store is filled from fullBase() or from server
 * messages, then TaskMgr or explainWay() is asked, and the test compares what comes back, what was
 * sent and which layer opened. The first and last tests follow state that server messages change;
 * the two between check where GO leads and what it says when a building is busy.
 */
#include "common/Quests.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/building_data_building_order.h"
#include "gen/tables/dailymission_dailymission.h"
#include "gen/tables/task_task.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/layers/task/GoTo.h"
#include "tests/Client.h"
#include "tests/FullBase.h"

using Quest = TaskMgr::Quest;

TEST_F(Client, claimsTheRecommendedQuestAndTakesWhatFollows) {
  auto tell = [](std::vector<Quest> quests) {
    networkManager->receive(SCPlayerTaskStatusResp{.taskStatusLst = {quests}});
  };
  // With no quests loaded there is nothing to claim, and the call has to say so with false.
  EXPECT_FALSE(taskMgr->getRecommdReward());
  tell({{.nCurrentTaskId = 1001, .nTaskType = TaskMgr::recommended},
        {.nCurrentTaskId = 20002, .nTaskType = TaskMgr::normal}});
  EXPECT_EQ(taskMgr->getRecommondTitle(), "Build a Crystal Mine");
  taskMgr->getRecommdReward();
  EXPECT_TRUE(sent.empty()) << "it is under way";

  // Id 7 belongs to no loaded quest, so its change must be passed over: the total is 1, from quest
  // 1001 alone.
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
  // New quests are handed over once: the first call gives 20003 and the second finds nothing,
  // while the quest itself stays in the normal list, which grows from 1 to 2.
  EXPECT_EQ(taskMgr->getNewTask().size(), 1u);
  EXPECT_TRUE(taskMgr->getNewTask().empty());
  EXPECT_EQ(taskMgr->getNormalTaskList().size(), 2u);
}

/// An Academy that studies can't grow meanwhile, nor study something else, and GO says so.
TEST_F(Client, saysWhatABuildingIsBusyWith) {
  store().initPlayerData(fullBase(6));
  auto place = [](int type) { return store()._buildMgr->highest(type)->npos; };
  explainWay({.position = buildings::CentrePlace, .type = quests::Upgrade});
  EXPECT_TRUE(top().empty()) << "it grows already";
  // One job blocks the whole building, so the Academy gives the same sentence whether the quest
  // wants it upgraded or wants a research.
  struct {
    int type, quest;
    std::string says;
  } cases[] = {{buildings::Academy, quests::Upgrade, "The Academy is researching. 03:21:30"},
               {buildings::Academy, quests::Research, "The Academy is researching. 03:21:30"},
               {buildings::DefenseCenter, quests::Produce, "The Defense Center is building traps. 03:19:50"},
               {buildings::RepairStation, quests::Upgrade, "The Repair Station is repairing ships. 01:56:30"}};
  constexpr int speedUp = 12101;
  // The hint about speed-ups depends on the bag: with 0 owned the text ends after the time, with 3
  // a second line follows.
  for (int owned : {0, 3}) {
    itemMgr->initData({{.nItemID = speedUp, .nCnt = owned}});
    for (auto& c : cases) {
      explainWay({.position = place(c.type), .type = c.quest});
      EXPECT_EQ(text("Panel_item/Text_des_build"), c.says + (owned ? "\nSpeed-ups let you go on sooner." : ""));
      // Takes the panel away, so that the next case can't read the text of this one.
      utils::clearViews();
    }
  }
}

/// GO leads to the building that a quest names, and tells what comes first; to what names none where it can go on.
TEST_F(Client, leadsToWhereQuestsAreDone) {
  using namespace buildings;
  using namespace quests;
  constexpr int merlins = 90000021, funnels = 90000005, energyCell = 11501, secondFleets = 301;
  struct Base {
    std::map<int, int> levels;  // by building type; all others are at 6
    int works = 0;              // the type that the only robot builds on
    int ships = 100, energy = 50;
  };
  // A case either leads to a building, with no layer opened, or has 0 for type and asks and names
  // the screen that opens at once. "without their dock" wants merlins while the InterceptorDock is
  // at level 0, so it leads to that dock with Build instead of Produce. "held up by another"
  // leaves all at level 6, and the mine then waits for the CommandCenter.
  const struct {
    const char* what;
    int kind, x;
    Base base;
    int type, asks;  // the building that it leads to, and the quest's type that its buttons are for
    const char* screen = "";
    int first = 0;  // the type of another building that holds that one up
  } cases[]{
      {"an upgrade", Upgrade, CrystalMine, {{{SolarPlant, 8}}}, CrystalMine, Upgrade},
      {"held up by another", Upgrade, CrystalMine, {}, CrystalMine, Upgrade, "", CommandCenter},
      {"that has begun", Upgrade, CrystalMine, {.works = CrystalMine}, CrystalMine, Upgrade},
      {"a busy robot", Upgrade, CrystalMine, {{{CommandCenter, 8}}, Embassy}, CrystalMine, Upgrade, "", Embassy},
      {"the second best", UpgradeSecond, CrystalMine, {{{SolarPlant, 8}}}, CrystalMine, UpgradeSecond},
      {"a new building", Build, DestroyerDock, {{{CommandCenter, 8}, {DestroyerDock, 0}}}, DestroyerDock, Build},
      {"that is closed", Build, DestroyerDock, {{{DestroyerDock, 0}}}, DestroyerDock, Build, "", CommandCenter},
      {"ships", Produce, merlins, {{{InterceptorDock, 7}}}, InterceptorDock, Produce},
      {"without their dock", Produce, merlins, {{{InterceptorDock, 0}}}, InterceptorDock, Build},
      {"traps", Produce, funnels, {}, DefenseCenter, Produce},
      {"research", quests::Research, secondFleets, {{{Academy, 9}}}, 0, 0, "ResearchUnitLayer"},
      {"in a busy Academy", quests::Research, secondFleets, {{{Academy, 9}}, Academy}, Academy, quests::Research},
      {"without an Academy", quests::Research, secondFleets, {{{Academy, 0}}}, Academy, Build},
      {"a repair", quests::Repair, -1, {}, RepairStation, quests::Repair},
      {"without a station", quests::Repair, -1, {{{RepairStation, 0}}}, RepairStation, Build},
      {"a hunt", Hunt, 1, {}, 0, 0, "LoadingLayer"},
      {"without ships", Hunt, 1, {.ships = 0}, 0, 0, "LoadingLayer"},
      {"without energy", Hunt, 1, {.energy = 0}, 0, 0, "LoadingLayer"},
      {"a fight", WinLevel, 110102, {}, 0, 0, "LevelSelectLayer"},
      {"without ships", WinLevel, 110102, {.ships = 0}, 0, 0, "LevelSelectLayer"},
  };
  // Gives 0 for a position that the table doesn't have. The checks below pass 0 when no place came
  // back, so this relies on the table having no row 0.
  auto typeAt = [](int position) {
    auto* place = tables::building_data_building_order.find(position);
    return place ? place->building_type : 0;
  };
  for (auto& [what, kind, x, base, type, asks, screen, first] : cases) {
    // Built anew for each case, so that no levels or jobs are left over from the one before.
    auto data = fullBase(6);
    auto& all = data.stData;
    all.stBasic.nTili = base.energy;
    // Frees both builders; at most one gets a job again below.
    all.stBasic.stBuildPos1 = all.stBasic.stBuildPos2 = {};
    all.stDun.nCurDunID = 110102;
    data.stItem.vItems = {{energyCell, 1}};
    for (auto& place : tables::building_data_building_order) {
      // The list is indexed by the place's id and must reach as far as the table does. The whole
      // entry is replaced, which also drops the state and the timer that fullBase() gave the
      // building.
      auto& building = all.stBuilding.vItem[size_t(place.id)];
      auto level = base.levels.find(place.building_type);
      building = {.nLevel = level == base.levels.end() ? 6 : level->second};
      // A type can stand on several places, but only the first one found gets the job: from then
      // on nFunCD is set and the rest are skipped.
      if (place.building_type != base.works || all.stBasic.stBuildPos1.nFunCD) continue;
      // Kind of job and place share one number: place 12 gives the upgrade type followed by 0012.
      // The id 999 ties three records together, this timer, the building and the builder, and must
      // be the same in all of them.
      data.stCD.vCDs.push_back({._id = 999, .nFunPos = CDFUN_TYPE_BLDLVUP * 10000 + place.id, .nAllTime = 9000});
      building.nState = BUILIDSTATE_UPING;
      building.nCDID = all.stBasic.stBuildPos1.nFunCD = 999;
    }
    // Empties the production that came with fullBase(), so that the cases for ships and traps
    // begin with idle buildings.
    all.stBuInfo.stProd = {};
    all.stForce.vForce = {{.nExlID = 90000001, .nAlive = base.ships}};
    store().initPlayerData(data);

    // Takes the first row of that kind and X. If the table has none, the assertion ends the test,
    // and the cases after it don't run.
    auto quest = std::ranges::find_if(tables::task_task, [&](auto& row) { return row.Type == kind && row.X == x; });
    ASSERT_NE(quest, tables::task_task.end()) << what;
    // The call can do two things, return a place or open a layer itself, so both are checked for
    // each case.
    auto place = taskMgr->getRecommndTaskPos(quest->id);
    EXPECT_EQ(typeAt(place ? place->position : 0), type) << quest->Title << ": " << what;
    EXPECT_EQ(place ? place->type : 0, asks) << quest->Title << ": " << what;
    EXPECT_EQ(typeAt(place ? place->waitsFor : 0), first) << quest->Title << ": " << what;
    EXPECT_TRUE(*screen ? shows(screen) : top().empty()) << quest->Title << ": " << what;
    // Views and layers both have to go, because the next case may expect that no layer is open.
    utils::clearViews();
    while (!top().empty()) utils::popLayer();
  }
}

TEST_F(Client, holdsAMissionsLastPointsBackUntilItsEndWasSeen) {
  taskMgr->initDailyData(
      {.taskRewardInfo = {.vRewardState = {{.nExlID = 1, .nState = TaskMgr::ready}}},
       .taskInfo = {.vTask = {{.nExlID = 1, .nCur = 2, .nMax = 2}, {.nExlID = 17, .nCur = 1, .nMax = 1}}}});
  int step = tables::dailymission_dailymission.find(1)->integral;
  EXPECT_EQ(taskMgr->getDailyScoreInfo(), step) << "a mission that nobody can do is not held";
  // Both missions stand at their ends from the start, yet the score is one step. Only this answer
  // for mission 1 lets go of the points that were held, and the score becomes two steps.
  networkManager->receive(SCPlayDailyMoveResp{.nExcelId = 1, .nOk = 1});
  EXPECT_EQ(taskMgr->getDailyScoreInfo(), 2 * step);
  EXPECT_TRUE(taskMgr->isHaveDailyReward());
  // Reward 1 was ready from the start and so counted as waiting; once it is opened nothing is left
  // to collect.
  networkManager->receive(SCPlayerInfoChange{
      .vItems = {{.nType = DAILY_TASK_REWARD_STATE_CHANGE, .nID = 1, .nChangeTo = TaskMgr::opened}}});
  EXPECT_FALSE(taskMgr->isHaveDailyReward());
}
