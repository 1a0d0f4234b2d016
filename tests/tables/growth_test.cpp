/*
 * Checks where in a base a quest leads: placeInBase() takes the kind of quest and its x, and gives
 * a place and what to do there. A table of cases describes small bases as maps, and ToldBase
 * answers the questions of a BaseView from them, so no player or server is needed. Requirements
 * such as building levels come from the packaged tables. The answer may differ from the quest
 * itself, when something else has to be built, raised or finished first.
 */
#include <gtest/gtest.h>

#include "common/QuestPlaces.h"
#include "common/Quests.h"
#include "engine/core/Files.h"

/// A base as a table of cases tells it.
struct ToldBase : BaseView {
  std::map<int, int> levels;   // by place; all others are empty
  std::map<int, int> growing;  // seconds left, by place, which stands for the countdown too
  std::map<int, int> known;    // levels by technology
  PlayerBasicInfo robots;

  // What a case does not mention counts as 0: an empty place, an unknown technology or no time
  // left.
  static int in(const std::map<int, int>& all, int key) { return all.contains(key) ? all.at(key) : 0; }
  int levelAt(int place) const override { return in(levels, place); }
  int stateAt(int place) const override { return growing.contains(place) ? BUILIDSTATE_UPING : BUILIDSTATE_NULL; }
  int knownLevel(int technology) const override { return in(known, technology); }
  const PlayerBasicInfo& basic() const override { return robots; }
  // The countdown's number doubles as the place, so the seconds left are found in growing under
  // the same key.
  Work workOf(int countdown) const override { return {countdown, countdown, double(in(growing, countdown))}; }
};

TEST(Growth, beginsWithWhatComesFirst) {
  files().setRoots({}, ".");
  using namespace buildings;
  using namespace quests;
  constexpr int centre = CentrePlace, dock = InterceptorDockPlace, academy = AcademyPlace, depot = DepotPlace;
  constexpr int crystalRefine = 101, spaceCompression = 103, merlins = 90000021;
  // Members with a default can be left out, so a case names only what matters to it.
  struct State {
    std::map<int, int> levels, known = {};
    std::vector<std::pair<int, int>> robots = {};  // where each works, and for how long
    bool isRented = false;                         // the second robot
  };
  // A case is a quest (type, x), a base, and the place and action expected, with 0 and 0 for no
  // answer. For example, with mines of levels 1, 2 and 2 at the places 1, 2 and 3, Upgrade expects
  // place 2, the first of the best, and UpgradeSecond expects 3.
  const struct {
    const char* what;
    int type, x;
    State base;
    int place, asks;
  } cases[]{
      {"a mine, by way of what each waits for", Build, SupplyDepot, {{{centre, 1}}}, 1, Build},
      {"the first of equal ones", Upgrade, CrystalMine, {{{centre, 9}, {1, 1}, {2, 2}, {3, 2}}}, 2, Upgrade},
      {"the next best", UpgradeSecond, CrystalMine, {{{centre, 9}, {1, 1}, {2, 2}, {3, 2}}}, 3, Upgrade},
      {"the first free place", Build, CrystalMine, {{{centre, 9}, {1, 3}, {3, 3}}}, 2, Build},
      {"a dock that is too low", Produce, merlins, {{{centre, 9}, {dock, 6}}}, dock, Upgrade},
      {"the dock", Produce, merlins, {{{centre, 9}, {dock, 7}}}, dock, Produce},
      {"a dock for any of its ships", Produce, InterceptorDock, {{{centre, 9}, {dock, 1}}}, dock, Produce},
      {"a study", quests::Research, crystalRefine, {{{academy, 1}}}, academy, quests::Research},
      {"what has to be known before", quests::Research, spaceCompression, {{{academy, 1}}}, academy, quests::Research},
      {"an Academy that is too low",
       quests::Research,
       spaceCompression,
       {{{centre, 5}, {academy, 4}}, {{101, 1}, {102, 1}}},
       academy,
       Upgrade},
      {"where the only robot works", Upgrade, CrystalMine, {{{centre, 9}, {1, 1}}, {}, {{depot, 60}}}, depot, Upgrade},
      {"while another is free", Upgrade, CrystalMine, {{{centre, 9}, {1, 1}}, {}, {{depot, 60}}, true}, 1, Upgrade},
      {"where a robot ends first",
       Upgrade,
       CrystalMine,
       {{{centre, 9}, {1, 1}}, {}, {{depot, 60}, {dock, 9}}, true},
       dock,
       Upgrade},
      {"but not one that leaves then",
       Upgrade,
       CrystalMine,
       {{{centre, 9}, {1, 1}}, {}, {{depot, 60}, {dock, 9}}},
       depot,
       Upgrade},
      {"no building that nobody can have", Upgrade, 99, {{{centre, 9}}}, 0, 0},
  };
  for (auto& [what, type, x, state, place, asks] : cases) {
    ToldBase base;
    base.levels = state.levels, base.known = state.known;
    // The same pairs serve twice: here as seconds left by place, and below to tell which robot
    // works where.
    base.growing = {state.robots.begin(), state.robots.end()};
    if (!state.robots.empty()) base.robots.stBuildPos1.nFunCD = state.robots[0].first;
    if (state.robots.size() > 1) base.robots.stBuildPos2.nFunCD = state.robots[1].first;
    // Decides which work is waited for. With 60 seconds left at the depot and 9 at the dock, the
    // dock comes first if the second robot is rented. If not, that robot leaves when its work
    // ends, and the depot is the answer.
    base.robots.stBuildPos2.nBaseCD = state.isRented;
    auto found = placeInBase(base, type, x);
    // No answer is compared as 0, so one table holds both outcomes.
    EXPECT_EQ(found ? found->position : 0, place) << what;
    EXPECT_EQ(found ? found->type : 0, asks) << what;
  }
}
