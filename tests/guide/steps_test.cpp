/*
 * Walks through guides of bare steps to check how the manager moves on. A step is first judged
 * against a list of triggers, then opened by popCb, and only after that can endGuideManager finish
 * it. Other tests look at the waiting time of a step, at touches when it ends, and at its overlay.
 */
#include "gen/protocol/commander.h"
#include "src/app/data/GuideManager.h"
#include "src/app/layers/common/Screens.h"
#include "tests/Client.h"

class Tour : public Client {
protected:
  Tour() {
    GlobalVar->checkGuideFlag = false;
    // Two guides, the first with two steps and the second with one. Triggers name them from 1, so
    // the steps are {1, 1}, {1, 2} and {2, 1}.
    guideConfig::guideArray = {{{}, {}}, {{}}};
    guide() = 1;
  }
  ~Tour() override { guideConfig::guideArray = real; }
  // Gives a reference, so the tests both set and read the player's guide through it.
  static int& guide() { return playerData().stBasic.nGuideID2; }
  const std::vector<std::vector<guideConfig::Step>> real = guideConfig::guideArray;
};

TEST_F(Tour, movesWithWhatThePlayerDoes) {
  GuideTriggers all{{1, 1}, {1, 2}, {2, 1}};
  int ended = 0;
  // The same list serves each round, as the manager picks the trigger that fits the current step.
  // Before popCb the step can't be ended, and {1, 7} fits none.
  for (int step = 1; step <= 3; ++step) {
    EXPECT_FALSE(guideManager->endGuideManager(all)) << "nothing is open yet";
    ASSERT_TRUE(guideManager->judgeGuideManager(all));
    guideManager->popCb();
    EXPECT_FALSE(guideManager->endGuideManager({{1, 7}}));
    ended += bool(guideManager->endGuideManager(all));
  }
  EXPECT_EQ(ended, 3);
  // One past the last guide, which is what being over means.
  EXPECT_EQ(guide(), 3);
  EXPECT_TRUE(guideManager->GuideOver());
  EXPECT_FALSE(guideManager->judgeGuideManager(all));
  std::vector<int> told;
  for (auto& packet : sent)
    if (auto* request = packet.as<CSSetGuideReq2>()) told.push_back(request->nGuideID);
  // The server hears of a guide that is finished, not of each step: nothing is sent after {1, 1}.
  EXPECT_EQ(told, (std::vector{2, 3}));
}

/// Also before it opens: the dialogue of a new level closes first.
TEST_F(Tour, waitsAsLongAsTheTriggerOfItsStepSays) {
  // The list is out of order on purpose: the wait is found by guide and step, not by place. It is
  // 1.5 until the first step has ended, then 3.
  GuideTriggers late{{.id = 1, .seq = 2, .wait = 3}, {.id = 1, .seq = 1, .wait = 1.5f}};
  EXPECT_EQ(guideManager->getGuideWait(late), 1.5f);
  ASSERT_TRUE(guideManager->judgeGuideManager(late));
  guideManager->popCb();
  EXPECT_EQ(guideManager->getGuideWait(late), 1.5f);
  guideManager->endGuideManager(late);
  EXPECT_EQ(guideManager->getGuideWait(late), 3);
}

/// The camera flies to the next step, and no tap may stop it.
TEST_F(Tour, opensNoTouchesForAStepThatHasJustEnded) {
  GuideTriggers all{{1, 1}};
  int opened = 0;
  ASSERT_TRUE(guideManager->judgeGuideManager(all, {.later = Callback<>(director->scene(), [&] { opened++; })}));
  guideManager->popCb();
  // Ends the step from the overlay's own update, with the time kept inside the lambda. The
  // callback given as later must then stay uncalled for the rest of the half second.
  utils::screens().top()->setUpdate([&, age = 0.f](float dt) mutable {
    if ((age += dt) >= .2f) guideManager->endGuideManager(all);  // touches would open in this frame
  });
  play(.5f);
  EXPECT_EQ(opened, 0);
}

TEST_F(Tour, closesItsOverlayUnderAMessage) {
  utils::createView<MessageBoxView>("The line is broken");
  GuideTriggers all{{1, 1}};
  ASSERT_TRUE(guideManager->judgeGuideManager(all));
  guideManager->popCb();
  ASSERT_TRUE(shows("GuideView"));
  // The guide's own overlay has to go, whatever else is open; the message stays.
  guideManager->endGuideManager(all);
  EXPECT_FALSE(shows("GuideView")) << "it would keep every touch";
  EXPECT_TRUE(shows("MessageBoxView"));
}
