/*
 * Walks a new player through the opening story by reading the step number again each time a step
 * ends, and leaves for the base once that number lies outside the step table. Entering the scene
 * shows the first step; after that TUTORIAL_END drives it. Skipping shuts that path while a mask
 * fades in, so that only the end of the fade picks the next step.
 */
#include "engine/scene/Armature.h"
#include "src/app/config/tutorialConfig.h"
#include "src/app/data/AnalyticsMgr.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/data/SavedTable.h"
#include "src/app/Events.h"
#include "src/app/layers/guide/Screens.h"
#include "src/app/MyApp.h"
#include "src/app/scenes/Scenes.h"
#include "src/framework/audio.h"

using tutorialConfig::stepArray;

namespace {
constexpr const char* figures[] = {"res/ui/UI_anim/common_effect.skel.xml", "map/png/map_ship.skel.xml"};
constexpr const char* sheets[] = {"splash",          "tutorial",        "tutorial1",    "tutorial_space",
                                  "tutorial_planet", "tutorial_crater", "tutorial_hold"};
constexpr int skipZ = 401;  // over the steps, and over what the player is told meanwhile

void report(const std::string& what) { analyticsMgr->onEvent("guide", {{"TotorialData", what}}); }
}  // namespace

/// What a new player sees first: the opening story, step after step. Then the base.
class TutorialScene : public BaseScene {
public:
  TutorialScene() : BaseScene("TutorialScene") {
    for (auto* file : figures) armatures::load(file);
    _skip = &add(utils::loadWidget("res/ui/Node/node_tutorail_skip.xml"), skipZ);
    _skip->visible = false;
    utils::registerButtonCallBack(utils::find(*_skip, "Button_skip"), [this] { skip(); });
    eventMgr->addEventListener(TUTORIAL_END, this, [this] {
      if (!_noContinue) judgeTutorialStory();
    });
    eventMgr->addEventListener(TUTORIAL_BUTTON_SHOW, this, [this] { showSkip(true); });
    eventMgr->addEventListener(TUTORIAL_BUTTON_HIDE, this, [this] { showSkip(false); });
  }

private:
  void onEnter() override {
    BaseScene::onEnter();
    // The start is reported only while the mark is still zero. The mark is then set and saved, so
    // entering again with the saved data does not count as another start.
    if (!GameData->TotorialSeq) report("TotorialStart");
    GameData->TotorialSeq = 1;
    GameData->save();
    judgeTutorialStory();
  }
  void onCleanup() override {
    for (auto* file : figures) armatures::release(file);
    // The names are bare here: "splash" becomes "ui/Texture/splash.plist".
    for (std::string sheet : sheets) pictures::release("ui/Texture/" + sheet + ".plist");
  }

  void showSkip(bool on) {
    // The listeners outlive the skip widget, so a step that shows or hides the button after a skip
    // finds null here.
    if (_skip) _skip->visible = on;
  }

  /// False while there is a step to show.
  bool judgeTutorialStory() {
    int step = player().nGuideID1;
    // Steps count from 1 and the table from 0. With 7 entries, 1 to 7 show a step, while 0 or 8
    // means that the story is over.
    if (step < 1 || step > int(stepArray.size())) {
      gApp->GotoScene<emptyScene>("MainScene", true);
      report("TotorialEnd");
      return true;
    }
    using enum tutorialConfig::Step::Screen;
    std::shared_ptr<BasicLayer> next;
    if (stepArray[size_t(step - 1)].layerName == TutorialStoryLayer)
      next = utils::makeScreen<::TutorialStoryLayer>(step);
    else next = utils::makeScreen<::TutorialStoryView>(step);
    screens.createLayer(next);
    return false;
  }

  /// To the last two pictures. What the old step still does meanwhile counts no more.
  void skip() {
    // With 7 entries this is 6, the last picture but one, so two are left to show.
    int last = int(stepArray.size()) - 1;
    store().foretell(&PlayerBasicInfo::nGuideID1, last);
    report("skip_0" + std::to_string(last));
    // Without this, a TUTORIAL_END from the old step during the fade would open a step, and the
    // end of the fade would open one more.
    _noContinue = true;
    utils::find(*_skip, "Button_skip").visible = false;
    audio::stopMusic();
    auto& mask = utils::find(*_skip, "Panel_mask");
    mask.touchable = true;
    mask.run(seq({fadeIn(tutorialConfig::bgFadeTime), call([this, last] {
                    // Set a second time because the old step may have moved the number while the
                    // mask was fading in.
                    store().foretell(&PlayerBasicInfo::nGuideID1, last);
                    judgeTutorialStory();
                    _noContinue = false;
                    // The mask that runs this action lies inside the widget, so removing it comes
                    // last. The pointer is cleared first, and showSkip then leaves it alone.
                    std::exchange(_skip, nullptr)->remove();
                  })}));
  }

  Widget* _skip = nullptr;  // until it was used
  bool _noContinue = false;
};
OPENS(TutorialScene);
