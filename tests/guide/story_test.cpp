/*
 * Plays the opening story from single steps and once from end to end. Most tests show one step by
 * itself, tap until a panel appears, and answer as the server would. They check what the two
 * speakers say, that choices are sent once, and which name the player ends up with. The player's
 * data is what ties the steps, the server's answers and the dialogue together.
 */
#include "gen/texts/story.h"
#include "gen/protocol/commander.h"
#include "gen/protocol/session.h"
#include "gen/tables/text_en.h"
#include "src/app/config/tutorialConfig.h"
#include "src/app/Events.h"
#include "src/app/GlobalVar.h"
#include "src/app/HandOver.h"
#include "src/app/layers/guide/Screens.h"
#include "src/app/scenes/Scenes.h"
#include "src/framework/RichText.h"
#include "tests/Client.h"

/// One step of the opening story, without the scene around it.
class Story : public Client {
protected:
  void show(int step) {
    utils::screens().createLayer(utils::makeScreen<TutorialStoryLayer>(step));
    play(.1f);
  }
  void tapOn(float seconds = .7f) {
    director->tap({320, 900});
    play(seconds);
  }
  void untilSeen(const std::string& path) {
    // At most 200 taps .7 s apart. Giving up is not reported here; it shows when the caller uses
    // the panel.
    for (int i = 0; i < 200 && !at(path).seen(); i++) tapOn();
    play(1);
  }
  // Goes from step 5 to the empty name field: choose, let the server propose Rook7, wait for the
  // panel. The last tap puts the field in use, which typing needs.
  void isAskedForHisName() {
    show(5);
    untilSeen("FileNode_talk/Panel_gender");
    tap(boy);
    networkManager->receive(SCRepairIconResp{.nOk = 1, .strName = "Rook7"});
    untilSeen("FileNode_talk/Panel_name");
    tap(field);
  }
  std::string said(const char* panel) {
    std::string words;
    auto& text = at<RichText>(std::string("FileNode_talk/Panel_talk/") + panel + "/Text_dialogue");
    for (auto& part : text.children())
      if (auto* label = dynamic_cast<Label*>(part.get())) words += label->text();
    return words;
  }
  const std::string boy = "FileNode_talk/Panel_gender/Button_boy", girl = "FileNode_talk/Panel_gender/Button_girl",
                    confirm = "FileNode_talk/Panel_name/Image_bg/Button_info",
                    field = "FileNode_talk/Panel_name/Image_bg/Image_bg/TextField_1";
};

TEST_F(Story, isToldToItsEnd) {
  Owner scene;
  std::vector<int> steps;
  eventMgr->addEventListener(TUTORIAL_END, &scene, [&] { steps.push_back(player().nGuideID1); });
  playerData().stBasic.nGuideID1 = 1;
  playerData().stBasic.nGender = 2;
  gApp->enterScene<TutorialScene>();
  // Leaving the scene is the proper end; 400 rounds, about 280 s of play, are the limit.
  for (int second = 0; second < 400 && director->scene()->name == "TutorialScene"; second++) {
    director->tap({320, 900});
    // The two buttons are looked up anew each round because they may not be there yet. No name is
    // typed, so confirming accepts the one the server sent.
    for (auto& path : {girl, confirm})
      if (auto* widget = findByPath(utils::screens().layer()->widget(), path); widget && widget->seen()) tap(*widget);
    if (!handOver.waiting.expired()) networkManager->receive(SCRepairIconResp{.nOk = 1, .strName = "Rook7"});
    play(.7f);
  }
  // Each event is read after the player has been moved on, so nine steps give 2 to 10.
  EXPECT_EQ(steps, (std::vector{2, 3, 4, 5, 6, 7, 8, 9, 10}));
  EXPECT_EQ(player().nGender, 2);
  EXPECT_EQ(sentOf<CSSetGuideReq1>(), 7) << "steps 3 to 9";
}

TEST_F(Story, fitsItsBubbles) {
  show(3);
  auto& text = at<RichText>("FileNode_talk/Panel_talk/Panel_talk_l/Text_dialogue");
  for (auto& [key, shown] : tables::texts_story) {
    if (!key.starts_with('s')) continue;  // the advisor has more room
    auto page = shown;
    // Stands in for a wide name of eight letters, as a short one could hide a line too many.
    if (auto at = page.find("#1"); at != page.npos) page.replace(at, 2, "Mmmmmmmm");
    text.setString(page);
    EXPECT_LE(text.getLineNum(), 3u) << key;
  }
}

TEST_F(Story, hearsNoTapWhileSomebodyBeginsToSpeak) {
  show(6);
  // With the .1 s from show this makes 4.1 s of silence; the words are there at 4.7 s.
  play(4);
  EXPECT_EQ(said("Panel_talk_l").substr(0, 4), "");
  play(.6f);
  auto first = said("Panel_talk_l");
  EXPECT_TRUE(first.starts_with("Six"));
  // The first tap turns the page. The other two fall while the next speaker begins, so they must
  // not skip his words.
  tapOn(.1f);
  tapOn(.1f);
  tapOn(1);
  EXPECT_TRUE(said("Panel_talk_r").starts_with("He")) << "three quick taps turn one page";
  EXPECT_EQ(said("Panel_talk_l"), first);
}

TEST_F(Story, asksWhoItIsOnce) {
  show(5);
  untilSeen("FileNode_talk/Panel_gender");
  tap(girl);
  // Too late: the first choice stands, and no second request goes out.
  tap(boy);
  play(1);
  EXPECT_EQ(sentOf<CSRepairIconReq>(), 1);
  EXPECT_EQ(GlobalVar->playerSex, 2);
  EXPECT_TRUE(said("Panel_talk_r").starts_with("Itisagirl") || said("Panel_talk_r").starts_with("It is a girl"));
}

TEST_F(Story, keepsTheServersNameWhenNoneIsWrittenOrItIsRefused) {
  struct Case {
    const char *typed, *refusal, *name;
  };
  for (auto& [typed, refusal, name] : {Case{"", "", "Rook7"},
                                       {"Zoe", "", "Zoe"},
                                       {"Zoe ", "", "Zoe"},
                                       {"_Zo", "", "_Zo"},
                                       {"Zoe", "Taken", "Rook7"}}) {
    isAskedForHisName();
    if (*typed) director->typing->typed(typed);
    // Requests add up over the cases, so each case counts from here.
    int asked = sentOf<CSChangeNameReq>();
    tap(confirm);
    EXPECT_EQ(sentOf<CSChangeNameReq>() - asked, *typed ? 1 : 0);
    // A refusal brings back the server's Rook7. When nothing was typed no request is sent, and
    // there is nothing to answer.
    if (*refusal) networkManager->receive(SCErrorMsg{.sError = refusal});
    else if (*typed) networkManager->receive(SCChangeNameResp{.nOK = 1, .strName = name});
    EXPECT_EQ(player().strName, name);
    // Clears away what may have opened over the story, so it can go on to the line that speaks the
    // name.
    utils::screens().clearViews();
    play(1);
    EXPECT_TRUE(said("Panel_talk_l").starts_with(name)) << said("Panel_talk_l");
    reconnect();
  }
}

TEST_F(Story, letsANameThatCannotBeBeMended) {
  isAskedForHisName();
  director->typing->typed("Jo");
  // Two letters are turned down on the spot: the panel stays open and the server is not asked.
  tap(confirm);
  EXPECT_TRUE(at("FileNode_talk/Panel_name").seen());
  EXPECT_EQ(sentOf<CSChangeNameReq>(), 0);
  play(3);  // he is told why
  tap(field);
  // Moves to the end first, so the letter is added behind "Jo" wherever the tap has put the
  // cursor.
  director->typing->pressed(Typing::Key::end, false);
  director->typing->typed("e");
  tap(confirm);
  // No answer has come yet: the name is taken over as soon as it is sent, and a refusal is what
  // would undo it.
  EXPECT_EQ(player().strName, "Joe");
}

TEST_F(Story, goesOnWhereItWasAfterANewConnection) {
  show(6);
  play(5);
  playerData().stBasic.nGuideID1 = 10;  // what the server says to whoever comes back now
  for (int i = 0; i < 20; i++) tapOn();
  // The layer counts on from the step it was showing, 6, and writes 7 over the 10 set above.
  EXPECT_EQ(player().nGuideID1, 7);
}
