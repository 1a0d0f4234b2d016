// The guided tour, followed by somebody who only taps when he is asked to.
#include "src/app/data/GuideManager.h"
#include "tests/Play.h"

class TourJourney : public Play {
protected:
  TourJourney() {
    tour = true;
    start();
  }
  static std::string step() {
    int guide = player().nGuideID2;
    return std::to_string(guide) + "." + std::to_string(guideManager->seqCount(guide));
  }
  /// While the tour asks for something, a tap anywhere does it.
  void follow() {
    auto seen = top();
    bool asks = seen == "GuideView" || seen == "GuideGirlLayer" || seen == "CommanderLevelUpView";
    if (asks) director->tap({20, 900});
    play(.7f);
  }
};

TEST_F(TourJourney, leadsThroughTheFirstDay) {
  ASSERT_TRUE(reaches("MainScene"));
  std::string last;
  float since = 0;
  while (!guideManager->GuideOver() && since < 40) {
    if (auto now = step(); now != last) {
      std::cout << now << " after " << since << " s, " << top() << std::endl;
      last = now, since = 0;
      play(1.2f);
      if (step() == now) shot(now);
      continue;
    }
    follow();
    since += .7f;
  }
  EXPECT_TRUE(guideManager->GuideOver()) << "stands at " << step() << " on " << top();
}
