/*
 * Plays a dialogue of two guide steps in which the advisor speaks first and the commander answers.
 * The fixture puts a short guide and a known player in place of the real ones. The test opens the
 * dialogue through the guide manager, turns its pages by tapping, and ends it with the trigger of
 * the second step.
 */
#include "gen/texts/story.h"
#include "src/app/data/GuideManager.h"
#include "src/app/HandOver.h"
#include "src/framework/RichText.h"
#include "tests/Client.h"

using guideConfig::Step;

class Advisor : public Client {
protected:
  Advisor() {
    GlobalVar->checkGuideFlag = false;
    guideConfig::guideArray = {{{.guideType = Step::girl, .strArray = {"t1", "t20"}, .notClosed = true},
                                {.guideType = Step::girl, .strArray = {"t20_2"}, .talkMan = true}}};
    // Points at the one guide set above. The gender decides which picture answers, and the name
    // has to turn up in the advisor's first page.
    playerData().stBasic.nGuideID2 = 1;
    playerData().stBasic.nGender = 2;
    playerData().stBasic.strName = "Zoe_99";
  }
  // The table is shared by the whole program, so later tests would otherwise run with this short
  // guide.
  ~Advisor() override { guideConfig::guideArray = real; }
  // The labels hold words without the blanks between them, so the expected text has to lose its
  // blanks before the two can be compared.
  static std::string withoutBlanks(std::string text) { return std::erase(text, ' '), text; }
  std::string said(const std::string& panel) {
    std::string words;
    for (auto& part : at<RichText>(panel + "/text_bg/text_des").children())
      if (auto* label = dynamic_cast<Label*>(part.get())) words += label->text();
    return withoutBlanks(words);
  }
  // Initialised before the constructor's body runs, although it stands below it. That is why it
  // holds the real table and not the short one.
  const std::vector<std::vector<Step>> real = guideConfig::guideArray;
  void turnPage() {
    director->tap({320, 900});
    play(1);
  }
};

TEST_F(Advisor, letsTheCommanderAnswerInTheSameDialogue) {
  int ended = 0;
  Owner host;
  ASSERT_TRUE(guideManager->judgeGuideManager({{1, 1}}, {.ended = {&host, [&] { ended++; }}}));
  guideManager->popCb();
  // Comes too early to count. The first page, with the player's name in it, is still there a
  // second later.
  director->tap({320, 900});
  play(1);
  EXPECT_NE(said("Panel_girl").find("Zoe"), std::string::npos) << "a tap while it comes in turns no page";
  turnPage();
  EXPECT_EQ(said("Panel_girl"), withoutBlanks(texts::story::t20()));
  turnPage();
  EXPECT_EQ(said("Panel_user"), withoutBlanks(texts::story::t20_2()));
  EXPECT_FALSE(at("Panel_girl").visible);
  EXPECT_TRUE(at("Panel_user/Image_girl").visible);
  EXPECT_EQ(guideManager->seqCount(1), 2);
  EXPECT_FALSE(handOver.guideMask.expired());

  // Both steps share one dialogue, so it ends with {1, 2}, the second step; the callback runs once
  // and the mask is released.
  EXPECT_TRUE(guideManager->endGuideManager({{1, 2}}));
  play(.1f);
  EXPECT_EQ(ended, 1);
  EXPECT_TRUE(handOver.guideMask.expired());
}
