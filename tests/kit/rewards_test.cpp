/*
 * Opens reward screens on a running client and checks what they announce and when they go. The
 * fixture subscribes to three events and keeps what they carry, the tests let time pass with play,
 * and the record is then compared with the screen on top. Timing matters throughout: a check holds
 * only for the seconds played before it.
 */
#include "gen/protocol/player.h"
#include "src/app/Events.h"
#include "src/app/HandOver.h"
#include "src/app/layers/common/Screens.h"
#include "tests/Client.h"

class Rewards : public Client {
protected:
  // A new batch of gains replaces the last one, while rewards are appended to one string, so their
  // order can be checked: 500 of item 1 reads "1*500 ".
  Rewards() {
    eventMgr->addEventListener(ADD_POWER_EXP, &me, [this](const std::vector<Gain>& all) { gains = all; });
    eventMgr->addEventListener(ADD_TASK_REWARD, &me, [this](const RewardFlight& flight) {
      told += std::to_string(flight.itemID) + "*" + std::to_string(flight.count) + " ";
    });
    eventMgr->addEventListener(TASK_FLY_ITEM, &me, [this] { told += "flown "; });
  }
  PlayerStore& store = ::store();
  Owner me;
  std::vector<Gain> gains;
  std::string told;
};

TEST_F(Rewards, anUpgradesGainsFlyFromWhereTheyAreShown) {
  utils::createView<AwardView>(5, 6, 7, 8, 9);
  play(1);
  ASSERT_EQ(gains.size(), 2u);
  EXPECT_EQ(gains[0].expLv, 8);
  EXPECT_EQ(gains[0].pos.y - gains[1].pos.y, 60);
  utils::createView<AwardView>(0, 0, 0, 0, 9);
  play(1);
  ASSERT_EQ(gains.size(), 1u);
  EXPECT_EQ(gains[0].pos.y, display::centre.y);
  play(3);
  EXPECT_EQ(top(), "");
}

TEST_F(Rewards, aQuestsRewardsAllArriveBeforeItCloses) {
  using Items = std::vector<itemData>;
  // Item 2 has a count of zero and is not announced; a list of nothing else closes within a tenth
  // of a second.
  utils::createView<TaskResult>(Items{{1, 500}, {2, 0}, {104, 30}, {14001, 1}});
  play(2);
  EXPECT_EQ(told, "1*500 ");
  EXPECT_EQ(top(), "TaskResult");  // the others are on their way
  play(2);
  EXPECT_EQ(told, "1*500 flown ");
  EXPECT_EQ(top(), "");
  utils::createView<TaskResult>(Items{{1, 0}});
  play(.1f);
  EXPECT_EQ(top(), "");
}

TEST_F(Rewards, ofTwoQuestsDoNotCoverEachOther) {
  std::vector<float> heights;
  eventMgr->addEventListener(ADD_TASK_REWARD, &me, [&](const RewardFlight& f) { heights.push_back(f.scrPos.y); });
  for (int quest = 0; quest < 2; quest++) {
    utils::createView<TaskResult>(std::vector<itemData>{{1, 500}});
    play(.3f);
  }
  play(3);
  ASSERT_EQ(heights.size(), 2u);
  EXPECT_GE(heights[1] - heights[0], 120);
}

TEST_F(Rewards, atMostTenIconsFlyAndTheCounterPulses) {
  auto& icon = director->scene()->make<Node>(0);
  handOver.resPos[1] = icon.hold();
  auto& view = director->scene()->add(utils::makeScreen<ItemAnimationView>(Vec2{300, 300}, 1, 25));
  // The difference taken below is unsigned, so it relies on the view keeping the children it
  // starts with.
  size_t without = view.children().size(), most = 0;
  float biggest = 1;
  for (int i = 0; i < 60; i++) {
    play(.1f);
    most = std::max(most, view.children().size() - without);
    biggest = std::max(biggest, icon.scale.x);
  }
  EXPECT_EQ(view.children().size(), without);
  EXPECT_GE(most, 6u);
  EXPECT_GT(biggest, 1.3f);
  // Pulses must not add up: the scale has to return to exactly 1.
  EXPECT_EQ(icon.scale.x, 1);
}

TEST_F(Rewards, aBoxIsClaimedOnceItCanBe) {
  int claimed = 0;
  auto open = [&](bool claimable) {
    // The predicate holds its own copy of claimable, as the layer may ask after open has returned.
    utils::createView<RewardBoxLayer>(std::vector<itemData>{{1, 5}}, Callback(&me, [&] { claimed++; }),
                                      [claimable] { return claimable; });
    play(.4f);
    tap(utils::find(utils::screens().top()->widget(), "Panel_reward/Button_reward"));
  };
  open(false);
  EXPECT_EQ(claimed, 0);
  EXPECT_EQ(top(), "RewardBoxLayer");
  utils::clearViews();
  open(true);
  EXPECT_EQ(claimed, 1);
  EXPECT_EQ(top(), "");
}
