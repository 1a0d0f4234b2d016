/*
 * Lets the Settler play the first two days of a new game and checks minute by minute that there is
 * something to do, something to build and a quest that ends. A second test sorts the recommended
 * hunts by Propity and checks that each is within reach of those before it.
 */
#include "common/Quests.h"
#include "gen/tables/map_monster_map_monster.h"
#include "tests/server/Settler.h"

class FirstDays : public PlayTest<Settler> {};

TEST_F(FirstDays, haveSomethingToDo) {
  int quest = 0, questSince = 0, busy = 0, active = 0;  // minutes
  for (int minute = 0, step; minute < 2 * 24 * 60; minute += step) {
    constexpr int tour = 10;
    if (minute == tour) change([](Player& player) { player.basic().nGuideID2 = tourDone; });
    bool beginning = minute < 120;
    step = beginning ? 1 : 5;
    Settler::minute();
    // std::exchange() returns the former quest, so questSince moves only when the quest changes.
    if (int next = recommended().nCurrentTaskId; std::exchange(quest, next) != next) questSince = minute;
    if (data().stBasic.stBuildPos1.nFunCD) busy = minute;
    // After the first hour this is true in each round, so the limit of five minutes counts only
    // before that.
    if (acts || minute > 60) active = minute;
    ASSERT_LT(minute - active, 5) << "nothing to do";
    ASSERT_LT(minute - busy, beginning ? 10 : 120) << "nothing to build in minute " << minute;
    ASSERT_LT(minute - questSince, 10 * 60) << "quest " << quest << " does not end";
    ASSERT_TRUE(beginning || player().baseLevel() >= 5);
    pass(60 * step);
  }
  EXPECT_GE(player().baseLevel(), 10);
}

/// Some aliens are always there. The others come after those one level below were beaten.
TEST_F(FirstDays, neverAskForAliensThatAreNotThere) {
  std::vector<const tables::task_taskRow*> hunts;
  for (auto& quest : tables::task_task)
    if (quests::isRecommended(quest.id) && quest.Type == quests::Hunt) hunts.push_back(&quest);
  std::ranges::stable_sort(hunts, {}, &tables::task_taskRow::Propity);
  int met = 0;
  for (auto& aliens : tables::map_monster_map_monster)
    if (aliens.map_monsterdensity > 0) met = std::max(met, aliens.map_monsterlv);
  for (auto* quest : hunts) {
    // With met at 4 a hunt for level 5 passes and raises met to 5, while one for 6 would fail.
    EXPECT_LE(quest->X, met + 1) << quest->Title;
    met = std::max(met, quest->X);
  }
}
