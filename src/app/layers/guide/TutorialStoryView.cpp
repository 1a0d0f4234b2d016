/*
 * Plays the animation of one story step, waits, then ends the step, telling end whether it is
 * among the last three entries of stepArray.
 */
#include "src/app/layers/guide/Screens.h"
#include "src/app/layers/guide/TutorialStory.h"

/// A step of the opening story that only plays.
class TutorialStoryView : public TutorialStory {
public:
  explicit TutorialStoryView(int step) : TutorialStory(step, tutorialConfig::Step::TutorialStoryView) {}

private:
  void onEnter() override {
    playMusic();
    bool oneOfTheLast = storyStep >= int(tutorialConfig::stepArray.size()) - 3;
    show(cinemaData.anim, [=, this] { after(tutorialConfig::textWaitTime, [=, this] { end(oneOfTheLast); }); });
  }
};
OPENS(TutorialStoryView);
