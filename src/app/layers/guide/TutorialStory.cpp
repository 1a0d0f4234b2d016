/*
 * Runs one step of the story from its row in stepArray. The constructor loads the layout, show()
 * plays a timeline and passes the commands in its events to obey(), and end() reports the step and
 * moves the player on. Subclasses decide when to call show() and end(). _timeline remembers what
 * was started last, so that the next call can stop it.
 */
#include "src/app/layers/guide/TutorialStory.h"

#include "gen/protocol/commander.h"
#include "src/app/data/AnalyticsMgr.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/Events.h"
#include "src/app/GlobalVar.h"
#include "src/app/net/NetworkManager.h"
#include "src/framework/audio.h"
#include "src/framework/GlobalTools.h"

using tutorialConfig::stepArray;

static constexpr int toldAsPlayed = 10;  // nGuideID1, for the server

/// The step itself, or the first one that such a screen can show.
static int fitting(int step, tutorialConfig::Step::Screen kind) {
  // Steps count from 1 and the array from 0, so a first match at index 2 gives step 3.
  if (step > 0 && step <= int(stepArray.size()) && stepArray[size_t(step - 1)].layerName == kind) return step;
  return int(std::ranges::find(stepArray, kind, &tutorialConfig::Step::layerName) - stepArray.begin()) + 1;
}

// storyStep is declared before cinemaData and is therefore ready when the row is looked up with
// it.
TutorialStory::TutorialStory(int step, tutorialConfig::Step::Screen kind)
    : storyStep(fitting(step, kind)), cinemaData(stepArray[size_t(storyStep - 1)]) {
  initUI("res/ui/Layer/" + cinemaData.uiRes + ".xml", display::size);
  showChild(true);
  if (widget().hasTimeline("idle")) widget().loop("idle");
}

void TutorialStory::playMusic() {
  if (!cinemaData.bgm.empty()) audio::playMusic(cinemaData.bgm, false);
}

void TutorialStory::show(const std::string& timeline, std::function<void()> atEnd) {
  if (!_timeline.empty()) widget().stopTimeline(_timeline);
  _timeline = timeline;
  widget().onFrameEvent = [this](auto& path, auto& commands) {
    auto& who = ui<Node>(path);
    for (auto& command : split(commands, "|")) obey(who, split(command, "@"));
  };
  widget().play(timeline, std::move(atEnd));
}

void TutorialStory::showForEver(const std::string& timeline) {
  if (!_timeline.empty()) widget().stopTimeline(_timeline);
  _timeline = timeline;
  // The handler that show() has set would otherwise obey the commands again on each round.
  widget().onFrameEvent = nullptr;
  widget().loop(timeline);
}

void TutorialStory::showChild(bool born) {
  // 0 picks the unborn picture, also for a player whose sex is still 0. A layout may lack some of
  // the panels.
  int sex = born ? GlobalVar->playerSex : 0;
  for (auto [name, who] : {std::pair{"Panel_unborn", 0}, {"Panel_boy", 1}, {"Panel_girl", 2}})
    if (auto* child = widget().child(name)) child->visible = who == sex;
}

void TutorialStory::obey(Node&, const Command& command) {
  if (command.size() > 1 && command[0] == "sfx") audio::playSound("sound/" + command[1]);
}

void TutorialStory::end(bool played) {
  callback = nullptr;
  if (std::exchange(_ended, true)) return;
  if (played) networkManager->send2Socket(CSSetGuideReq1{.nGuideID = toldAsPlayed});
  // With 5 entries this is step 3, which two more follow.
  if (storyStep == int(stepArray.size()) - 2) {  // what follows is short, and the tour comes next
    eventMgr->sendMessage(TUTORIAL_BUTTON_HIDE);
    store().foretell(&PlayerBasicInfo::nGuideID2, 1);
  }
  auto goOn = [this] {
    if (cinemaData.needFadeOut) audio::stopMusic();
    int next = storyStep + 1;
    store().foretell(&PlayerBasicInfo::nGuideID1, next);  // whatever a new connection has brought meanwhile
    char number[12];
    std::snprintf(number, sizeof number, "%02d", next);
    analyticsMgr->onEvent("guide", {{"TotorialData", number}});
    // Sent last, when the store has already been given the next step.
    eventMgr->sendMessage(TUTORIAL_END);
  };
  if (cinemaData.needFadeOut) after(tutorialConfig::soundFadeOutTime, goOn);
  else goOn();
}
