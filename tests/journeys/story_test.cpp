// The opening story, when something comes between.
#include "tests/Play.h"

class StoryJourney : public Play {
protected:
  StoryJourney() {
    story = true;
    start();
  }
  /// Taps on until that step of the story.
  bool reachesStep(int step) {
    // Lives outside the lambda, so it counts on from poll to poll. Each poll adds 1/60, which
    // makes a tap about every half second if there is one poll a frame.
    float sinceTap = 0;
    return until(
        [&] {
          if (director->scene()->name != "TutorialScene") return false;
          if ((sinceTap += 1 / 60.f) > .5f) {
            sinceTap = 0;
            director->tap({320, 900});
          }
          // Not ==, because a tap may carry the story past the step between two polls.
          return player().nGuideID1 >= step;
        },
        200);
  }
};

// The border lies between steps 3 and 4: a restart at 3 begins again at 1, a restart at 4 leads to
// the base.
TEST_F(StoryJourney, beginsAnewUntilTheRobberyIsOver) {
  ASSERT_TRUE(reachesStep(3));
  play(8);
  start();
  ASSERT_TRUE(until([] { return director->scene()->name == "TutorialScene"; }));
  EXPECT_EQ(player().nGuideID1, 1);
  ASSERT_TRUE(reachesStep(4));
  play(1);
  start();
  ASSERT_TRUE(reaches("MainScene"));
}

TEST_F(StoryJourney, keepsWhatWasChosenWhileTheLineWasBroken) {
  ASSERT_TRUE(reachesStep(5));
  auto& talk = *findByPath(utils::screens().layer()->widget(), "FileNode_talk");
  // Taps until the question is seen, at most 60 times, then breaks the line and chooses before it
  // is mended. The five seconds afterwards leave time for the line to come back and the choice to
  // be sent.
  auto answer = [&](const std::string& asked, const std::string& button) {
    for (int i = 0; i < 60 && !findByPath(talk, asked)->seen(); i++) {
      director->tap({320, 900});
      play(.7f);
    }
    play(1);
    cut();
    frame();  // it is noticed, and not mended yet
    auto& chosen = *findByPath(talk, asked + button);
    director->tap(chosen.toWorld(chosen.size * .5f));
    play(5);
  };
  answer("Panel_gender", "/Button_girl");
  EXPECT_EQ(player().nIconID, 2);
  // Typed before answer(), which ends by pressing the button that confirms the name.
  dynamic_cast<Edit&>(*findByPath(talk, "Panel_name/Image_bg/Image_bg/TextField_1")).setText("Zoe");
  answer("Panel_name", "/Image_bg/Button_info");
  // After a restart gender and name have to come from the server, not from what the client
  // remembered.
  start();
  ASSERT_TRUE(reaches("MainScene"));
  EXPECT_EQ(player().nGender, 2);
  EXPECT_EQ(player().strName, "Zoe");
}

TEST_F(StoryJourney, goesOnWhenTheConnectionIsLost) {
  ASSERT_TRUE(reachesStep(5));
  play(1);
  cut();
  play(3);
  ASSERT_TRUE(networkManager->isConnected());
  // The story must not have fallen behind step 5 while the line was mended.
  ASSERT_TRUE(reachesStep(5));
  for (int i = 0; i < 60 && !findByPath(utils::screens().layer()->widget(), "FileNode_talk/Panel_gender")->seen();
       i++) {
    director->tap({320, 900});
    play(.7f);
  }
  play(1);
  // Looked up only after the first cut, so it belongs to the layer that is shown now.
  auto& talk = *findByPath(utils::screens().layer()->widget(), "FileNode_talk");
  auto& girl = *findByPath(talk, "Panel_gender/Button_girl");
  director->tap(girl.toWorld(girl.size * .5f));
  play(1);
  EXPECT_EQ(player().nIconID, 2) << "the server has heard it";
  // This time the choice is already with the server when the line breaks. It must neither get lost
  // nor throw him out of the story.
  cut();
  play(1);
  EXPECT_EQ(director->scene()->name, "TutorialScene");
  start();
  ASSERT_TRUE(reaches("MainScene"));
  EXPECT_EQ(player().nGender, 2) << "also at the next login";
}
