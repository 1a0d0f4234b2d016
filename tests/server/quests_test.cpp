/*
 * Plays the line of recommended quests through real requests and checks which quest is shown, what
 * a claim brings and what moves the line on. The fixture sets up a player with many deeds and no
 * claims, so most tests claim first, which clears the rewards, and then bend his state and look at
 * the recommended quest again. State is set directly, while claims, follow-ups and waiting go
 * through the server. Some tests need no claims and ask the rules for progress or worn fleets
 * themselves.
 */
#include "common/Quests.h"
#include "common/battle/Battle.h"
#include "common/Deeds.h"
#include "common/QuestPlaces.h"
#include "gen/protocol/items.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/task_task.h"
#include "server/Accounts.h"
#include "server/Doable.h"
#include "server/Quests.h"
#include "server/Strength.h"
#include "tests/server/Settler.h"

/// The line of recommended quests, of which a player sees one.
class Line : public PlayTest<Settler> {
protected:
  /// Somebody whose tour is long over and who has done much, but has claimed nothing.
  explicit Line(int unbuilt = 0) {
    constexpr int level = 6, third = 110301;
    world->isHere = [](int) { return true; };
    rich();
    change([&](Player& player) {
      player.basic().nGuideID2 = tourDone;
      // Places whose type has no row for level 1 keep the level they have.
      for (auto& place : tables::building_data_building_order)
        if (buildings::row(place.building_type, 1)) player.building(place.id)->nLevel = level;
      player.data.stData.stDun.nCurDunID = third;
      player.own<Fleets>().wins[9] = 100;
      for (auto& unit : tables::technology_index) player.data.stData.stTech.vTech.push_back({unit.id, 1});
      // Each Produce quest gets exactly its own ship and count as a deed, so that it counts as
      // done. Traps are left out, and so are ships as good as the unbuilt one, whose quests
      // therefore stay open for the derived fixture.
      for (auto& quest : tables::task_task)
        if (quest.Type == quests::Produce && !server::isTrap(quest.X) && !isAsGood(quest.X, unbuilt))
          player.did(Deed::BuiltShips, quest.X, quest.Y);
    });
  }
  // A higher id alone is not enough, the job must be the same too.
  static bool isAsGood(int ship, int other) {
    return ship >= other && tables::ship_ship[ship].Job == tables::ship_ship[other].Job;
  }
  // Claims whatever is recommended at this moment, so what it closes depends on the state the test
  // has set before. The answer is returned as a copy, because tests go on reading it after further
  // requests.
  SCPlayerGetRewardResp claim() {
    EXPECT_EQ(ask(CSPlayerGetRewardRep{.nTaskId = recommended().nCurrentTaskId}), Fine);
    return *heard<SCPlayerGetRewardResp>();
  }
  /// All ships are damaged, and only the Repair Station has nothing to do.
  void wear() {
    // Replaces the whole force by one entry, so ships that a test has set before are gone. The
    // Repair Station is the one building that keeps its state.
    change([](Player& player) {
      for (auto& place : tables::building_data_building_order)
        if (place.building_type != RepairStation) player.building(place.id)->nState = BUILIDSTATE_UPING;
      player.data.stData.stForce.vForce = {{.nExlID = 90000001, .nInjured = 1000}};
    });
  }
};

TEST_F(Line, givesForAllThatIsDoneAtOnce) {
  auto before = player().has(GAME_RESOURCE_TYPE_CRYSTAL);
  auto answer = claim();
  EXPECT_GT(answer.delQueue.vTaskQueue.size(), 10u);
  // One claim may close many quests. An insert that finds the id already there returns false, so a
  // resource listed twice fails here instead of being added up unnoticed.
  std::map<int, int64_t> gains;
  for (auto& gain : heard<SCUseItemResp>()->vItems)
    EXPECT_TRUE(gains.insert({gain.nItemID, gain.nCnt}).second) << "a sum for each";
  EXPECT_EQ(player().has(GAME_RESOURCE_TYPE_CRYSTAL) - before, gains[GAME_RESOURCE_TYPE_CRYSTAL]);
  EXPECT_EQ(std::ranges::count(answer.newTaskLst.vPlayerTask, 1, &PlayerOnlineTaskStatus::nTaskType), 1);
  EXPECT_EQ(recommended().nTaskStatus, 0) << "nothing is left to be claimed";
  // A quest that the claim has closed is no longer open, so its reward can't be had twice.
  EXPECT_EQ(ask(CSPlayerGetRewardRep{.nTaskId = answer.delQueue.vTaskQueue.back()}), TaskNotOpen);

  // Has the server send the full list again and keeps the quests of type 2 whose status is not 0,
  // which are those ready to be claimed.
  auto done = [this] {  // of the list below
    ask(CSPlayerLoginEndReq());
    auto all = heard<SCPlayerTaskStatusResp>()->taskStatusLst.vPlayerTask;
    std::erase_if(all, [](auto& quest) { return quest.nTaskType != 2 || !quest.nTaskStatus; });
    return all;
  };
  auto list = done();
  ASSERT_GT(list.size(), 1u);
  // Claiming the second entry must close at least as many quests as the list held, and leave
  // nothing in it to claim.
  EXPECT_EQ(ask(CSPlayerGetRewardRep{.nTaskId = list[1].nCurrentTaskId}), Fine);
  EXPECT_GE(heard<SCPlayerGetRewardResp>()->delQueue.vTaskQueue.size(), list.size());
  EXPECT_TRUE(done().empty());
}

TEST_F(Line, leadsOnWhileWorkGoesOnAndComesBackForTheReward) {
  claim();
  std::vector<int> begun;
  // Each round puts one robot to work. The server must then tell, unasked, of two quests: first
  // the one just begun, now of type 0, and then the next one to do, of type 1. The begun ids are
  // kept for the check at the end.
  for (int robot = 0; robot < 2; robot++) {
    auto quest = recommended();
    follow(quest);
    EXPECT_FALSE(heard<SCPlayerGetRewardResp>()) << "a claim under way would take it for its answer";
    auto* told = heard<SCPlayerTaskStatusResp>();
    ASSERT_TRUE(told) << tables::task_task.find(quest.nCurrentTaskId)->Title;
    auto& all = told->taskStatusLst.vPlayerTask;
    ASSERT_EQ(all.size(), 2u);
    EXPECT_EQ(all[0].nCurrentTaskId, quest.nCurrentTaskId);
    EXPECT_EQ(all[0].nTaskType, 0) << "older clients show the first recommended one that they have";
    EXPECT_EQ(all[1].nTaskType, 1);
    begun.push_back(quest.nCurrentTaskId);
  }
  // Five hours are enough for both works to end. A single claim must then close each of the begun
  // quests once, although the line has long moved past them.
  pass(5 * 3600);
  hurry();  // fetches what has been built
  auto claimed = claim().delQueue.vTaskQueue;
  for (int quest : begun) EXPECT_EQ(std::ranges::count(claimed, quest), 1) << tables::task_task.find(quest)->Title;
}

TEST_F(Line, leadsWhoCanOnlyWaitToWorkThatSpeedUpsHelp) {
  claim();
  // Without nTili, without ships and with each building at work, there is nothing he could begin
  // at once. The quest shown must then be one whose ground is the base.
  change([](Player& player) {
    player.basic().nTili = 0;
    player.data.stData.stForce.vForce.clear();
    for (auto& building : player.data.stData.stBuilding.vItem) building.nState = BUILIDSTATE_UPING;
  });
  auto& quest = *tables::task_task.find(recommended().nCurrentTaskId);
  EXPECT_EQ(quests::groundOf(quest.Type), quests::Ground::base) << quest.Title;
}

/// Nobody should look for an hour at a dock whose ships take so long, while other work is nearly done.
TEST_F(Line, leadsWhoCanOnlyWaitPastTheLongestWork) {
  claim();
  // Each building gets the same 600 seconds at first, so that none of them stands out by its wait.
  change([](Player& player) {
    player.basic().nTili = 0;
    player.data.stData.stForce.vForce.clear();
    for (auto& place : tables::building_data_building_order) {
      player.building(place.id)->nState = BUILIDSTATE_UPING;
      player.start(Upgrade, place.id, 600);
    }
  });
  // A Produce quest names a ship in X, so the building that makes it has to be looked up. The
  // other quests met here are taken to name the building itself.
  auto building = [&](int quest) {
    auto& row = *tables::task_task.find(quest);
    return row.Type == quests::Produce ? makerOf(row.X) : row.X;
  };
  int slow = building(recommended().nCurrentTaskId);
  // Only the building just recommended now takes 3600 seconds against 600 elsewhere, and so the
  // recommendation must leave it.
  change([&](Player& player) {
    for (auto& place : tables::building_data_building_order)
      if (place.building_type == slow) player.countdown(Upgrade, place.id)->seconds = 3600;
  });
  EXPECT_NE(building(recommended().nCurrentTaskId), slow);
}

constexpr int kestrel = 90000011;
class LineWithoutKestrels : public Line {
protected:
  LineWithoutKestrels() : Line(kestrel) {}
};

/// Orders last an hour: one after the other, they would never let a robot near the dock.
TEST_F(LineWithoutKestrels, leavesADockFreeThatGrowsSoon) {
  constexpr int asked = 120;  // before the line wants the dock to grow
  // The constructor has left out kestrels and ships as good, so these 120 are entered by hand.
  change([](Player& player) { player.did(Deed::BuiltShips, kestrel, asked); });
  // A status other than 0 means a reward is waiting. The limit of 20 ends the loop even if claims
  // never ran out, and the check below would then fail instead of the test hanging.
  for (int claims = 0; claims < 20 && recommended().nTaskStatus; claims++) claim();
  // With 300 seconds a robot is free long before an hour's order would be done, so no ships may be
  // recommended. With 7200 seconds the order fits into the wait, and ships are right.
  for (int wait : {300, 7200}) {
    change([&](Player& player) {
      player.basic().nTili = 0;
      player.data.stData.stForce.vForce.clear();
      for (auto& place : tables::building_data_building_order)
        if (place.building_type == InterceptorDock) player.building(place.id)->nLevel = 5;  // its next one is open
        else player.building(place.id)->nState = BUILIDSTATE_UPING;
      // Upgrades from the first round must go, or their 300 seconds would still be running in the
      // round with 7200.
      std::erase_if(player.countdowns, [](auto& work) { return work.kind == Upgrade; });
      // Both robots are tied to a countdown of the same length, so neither is free earlier than
      // the other.
      for (auto* robot : {&player.basic().stBuildPos1, &player.basic().stBuildPos2})
        robot->nFunCD = player.start(Upgrade, AcademyPlace, wait).id;
    });
    auto& quest = *tables::task_task.find(recommended().nCurrentTaskId);
    EXPECT_EQ(quest.Type == quests::Produce, wait > 600) << quest.Title;
  }
}

/// Who always orders the next ships at once has docks of the first level for hours, and never the better ships.
TEST_F(Line, comesBackToADockAsSoonAsItsShipsAreReady) {
  change([](Player& player) {
    player.data.stData.stForce.vForce.clear();  // nobody flies or fights
    for (auto& place : tables::building_data_building_order)
      if (isDock(place.building_type)) player.building(place.id)->nLevel = 3;
  });
  claim();
  // Puts all docks into one state and returns the row of the quest that is recommended then.
  auto setDocks = [this](int state) {
    change([&](Player& player) {
      for (auto& place : tables::building_data_building_order)
        if (isDock(place.building_type)) player.building(place.id)->nState = state;
    });
    return tables::task_task.find(recommended().nCurrentTaskId);
  };
  auto growsADock = [](auto* quest) { return quest->Type == quests::Upgrade && isDock(quest->X); };
  auto* meanwhile = setDocks(BUILIDSTATE_PROD);
  EXPECT_FALSE(growsADock(meanwhile)) << meanwhile->Title;
  auto* then = setDocks(BUILIDSTATE_NULL);
  EXPECT_TRUE(growsADock(then)) << then->Title;
  // The dock's upgrade stands earlier in the line than the quest shown meanwhile, so the line has
  // come back to it and not just moved on.
  EXPECT_LT(then->Propity, meanwhile->Propity);
}

/// A lost fight holds up all the levels of the campaign behind it, and they must hold up nothing else.
TEST_F(Line, leadsOnWhenItsFightsWouldBeLost) {
  for (int level : {8, 12, 16, 22, 28}) {
    // Deeds, technologies and traps are there in plenty, but the whole force is ten ships. What
    // stops him can then hardly be anything but a fight.
    change([&](Player& player) {
      for (auto& place : tables::building_data_building_order)
        if (buildings::row(place.building_type, 1)) player.building(place.id)->nLevel = level;
      player.own<Fleets>().wins[30] = 10'000;
      for (auto& known : player.data.stData.stTech.vTech)
        known.nLevel = tables::technology_index.find(known.nUnit)->MaxLevel;
      for (int resource = 0; resource < GAME_RESOURCE_TYPE_RMB; resource++)
        player.did(Deed::Gathered, resource, 1'000'000'000);
      player.data.stData.stTrap.vTrap = {{.nID = 90000005, .nCnt = 1'000'000}};
      player.data.stData.stForce.vForce = {{.nExlID = 90000001, .nAlive = 10}};
    });
    for (int claims = 0; claims < 20 && recommended().nTaskStatus; claims++) claim();
    auto& quest = *tables::task_task.find(recommended().nCurrentTaskId);
    EXPECT_EQ(int(wayTo(player(), quest)), int(Way::Open)) << quest.Title << " at level " << level;
    EXPECT_NE(quest.Type, quests::WinLevel) << quest.Title << " at level " << level;
  }
}

TEST_F(Line, sendsWornFleetsToTheRepairStationAgainAndAgain) {
  claim();
  // The second round shows that a repair quest returns after it has been claimed. In each round it
  // is first open with status 0, then claimable with status 1, and after the claim another quest
  // takes its place.
  for (int times = 0; times < 2; times++) {
    wear();
    auto quest = recommended();
    ASSERT_EQ(tables::task_task.find(quest.nCurrentTaskId)->Type, quests::Repair);
    EXPECT_EQ(quest.nTaskStatus, 0);
    follow(quest);
    EXPECT_EQ(recommended().nTaskStatus, 1);
    claim();
    EXPECT_NE(recommended().nCurrentTaskId, quest.nCurrentTaskId);
    pass(86400);
  }
}

/// A few damaged ships are no matter, unless the next battle of the campaign is lost for them.
TEST_F(Line, repairsTheFewThatTheNextFightMisses) {
  constexpr int level = 110106, pike = 90000002;
  auto& all = player().data.stData;
  // Counts up from one, so this is the smallest number of pikes that surely wins the level.
  int enough = 1;
  while (!battle::surelyWins(player().pid, {.vTroop = {{pike, enough}}}, level, all.stBasic.nFMUnitLimit)) enough++;
  // If 10 were enough, 9 and 1 damaged make 10, so the repair decides the fight. With 9 and none
  // damaged there is nothing to repair, 10 win without it, and 5 and 1 make only 6, which would
  // still lose.
  struct {
    int alive, damaged;
    bool worn;
  } cases[] = {{enough - 1, 1, true}, {enough - 1, 0, false}, {enough, 1, false}, {enough / 2, 1, false}};
  for (auto& [alive, damaged, worn] : cases) {
    change([&](Player& player) {
      player.data.stData.stDun.nCurDunID = level;
      player.data.stData.stForce.vForce = {{.nExlID = pike, .nAlive = alive, .nInjured = damaged}};
    });
    EXPECT_EQ(isWorn(player()), worn) << alive << " and " << damaged;
  }
}

TEST_F(Line, asksOlderClientsOnlyForWhatTheyHaveWordsFor) {
  constexpr int firstNew = 11608;
  // Changes the version in the account directly, in place of a login from another client.
  auto comeWith = [this](const char* version) {
    change([&](Player& player) { player.own<Account>().version = version; });
  };
  comeWith("0.5.0.46");
  for (int quest : claim().delQueue.vTaskQueue) EXPECT_LT(quest, firstNew);
  wear();
  EXPECT_LT(recommended().nCurrentTaskId, firstNew);
  // Nothing else has changed since the look before, so the version alone brings the newer quest.
  // Going back below shows that the choice is made anew each time and not kept.
  comeWith("0.5.0.47");
  EXPECT_GE(recommended().nCurrentTaskId, firstNew);
  comeWith("0.5.0.46");  // on his other phone
  EXPECT_LT(recommended().nCurrentTaskId, firstNew);
}

class Built : public PlayTest<> {};

/// A dock offers its best ships first, and GO leads no further than there.
TEST_F(Built, countsBetterShipsOfTheSameDock) {
  auto& quest = *std::ranges::find(tables::task_task, kestrel, &tables::task_taskRow::X);
  constexpr int sparrowhawk = 90000001, merlin = 90000021, moray = 90000022;
  // Progress is compared before and after each deed, since the deeds add up from ship to ship. The
  // moray has the highest id of the four and still counts for nothing, while the merlin counts
  // like the kestrel itself.
  for (auto [ship, counts] : {std::pair(sparrowhawk, 0), {moray, 0}, {kestrel, 1}, {merlin, 1}}) {
    auto before = server::progress(player(), quest);
    change([&](Player& player) { player.did(Deed::BuiltShips, ship, 1); });
    EXPECT_EQ(*server::progress(player(), quest) - *before, counts) << ship;
  }
}

/// No trap can be taken away: who has filled the room with others can never build those that the line wants.
TEST_F(Line, takesAFullTrapRoomForDone) {
  constexpr int wanted = 90000005, otherTraps = 90000008, few = 10;
  // Finds the quest by what it wants, ten of this trap, so the test does not depend on its id.
  auto quest = std::ranges::find_if(
      tables::task_task, [](auto& row) { return quests::isRecommended(row.id) && row.X == wanted && row.Y == few; });
  EXPECT_EQ(std::ranges::count(claim().delQueue.vTaskQueue, quest->id), 0);
  // The number equals his capacity, so there is no room left for even one of the wanted traps. The
  // same quest that the first claim left open must now be closed by the second, without any being
  // built.
  change([](Player& player) {
    player.data.stData.stTrap.vTrap = {{.nID = otherTraps, .nCnt = player.basic().nTrapCapicy}};
  });
  EXPECT_EQ(std::ranges::count(claim().delQueue.vTaskQueue, quest->id), 1);
}
