// The opening story and the guided tour, followed by somebody who only taps when he is asked to.
#include "src/app/data/GuideManager.h"
#include "src/app/util/OnStage.h"
#include "tests/Play.h"

class TourJourney : public Play {
protected:
  TourJourney() {
    tour = true;
    start();
  }
  // Names a place in the tour by guide and position: guide 12 with a count of 3 gives "12.3". The
  // same text serves as key in follow() and as name of the pictures.
  static std::string step() {
    int guide = player().nGuideID2;
    return std::to_string(guide) + "." + std::to_string(guideManager->seqCount(guide));
  }
  // At most one tap a call. Buttons that make a choice go first, since a tap anywhere does not
  // answer them; the screens in the second list go on at any touch. On other screens it does
  // nothing, so a tour that waits there runs into the time limit of follow().
  void tapWhatIsAsked() {
    auto seen = top();
    const std::string talk = "TutorialStoryLayer/FileNode_talk/";
    for (auto& choice :
         {talk + "Panel_gender/Button_girl", talk + "Panel_name/Image_bg/Button_info",
          std::string("MessageBoxView/Panel_confirmspeedup/Button_upgradenow"), std::string("GuideView/Button_raise")})
      if (auto* button = utils::onStage(choice); button && button->seen())
        return director->tap(button->toWorld(button->size * .5f));
    for (auto* asks :
         {"TutorialStoryLayer", "GuideView", "GuideGirlLayer", "CommanderLevelUpView", "BattleResultLayer"})
      if (seen == asks) return director->tap({20, 900});  // anywhere
  }
  /// To the tour's end. `at` runs once for each step.
  void follow(const std::function<void()>& at) {
    constexpr float longestStep = 120, longestTour = 3600;  // seconds; a battle is the longest
    ASSERT_TRUE(until([] { return director->scene()->name == "MainScene"; }));
    std::set<std::string> reached;
    float since = 0, all = 0;
    // `last` starts empty, so the first step counts as new. `since` measures the time without a
    // change and `all` the whole; time that at() plays is in neither.
    for (std::string last; !guideManager->GuideOver() && since < longestStep && all < longestTour; all += .7f) {
      tapWhatIsAsked();
      play(.7f);
      since += .7f;
      auto now = step();
      if (std::exchange(last, now) == now) continue;
      since = 0;
      // A step reached again, as after a restart, does not run at() once more. Otherwise a test
      // that restarts in at() could go round for ever.
      if (reached.insert(now).second) at();
    }
    EXPECT_TRUE(guideManager->GuideOver()) << "stands at " << step() << " on " << top();
  }
};

TEST_F(TourJourney, leadsThroughTheFirstDay) {
  story = true;
  // Up to 600 rounds of .7 s, about seven minutes, to get through the story.
  for (int tap = 0; tap < 600 && director->scene()->name != "MainScene"; tap++) {
    tapWhatIsAsked();
    play(.7f);
  }
  follow([this] {
    auto now = step();
    play(1.2f);
    // If the tour has moved on meanwhile, the picture would bear the wrong step's name, so none is
    // taken.
    if (step() == now) shot(now);
  });
}

TEST_F(TourJourney, goesOnWhenTheProgramWasEndedAtAnyStep) {
  follow([this] {
    play(1);
    start();
    EXPECT_TRUE(until([] { return director->scene()->name == "MainScene"; }));
  });
}

TEST_F(TourJourney, goesOnWhenTheLineBreaksAtAnyStep) {
  follow([this] {
    play(1);
    cut();
    play(4);  // it mends by itself
  });
}
