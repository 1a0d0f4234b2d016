#pragma once
#include "src/app/config/tutorialConfig.h"
#include "src/framework/BasicLayer.h"

/// A step of the opening story on the stage: a layout that moves, and how the step ends.
///
/// The events of its timelines are what widgets do at a moment: `name` is the widget's path, `value` holds commands,
/// such as "shake|sfx@battle_shipcrash1.wav". A timeline "idle" goes on all the time.
class TutorialStory : public BasicLayer {
protected:
  TutorialStory(int step, tutorialConfig::Step::Screen kind);  // from 1
  void playMusic();
  /// In place of the timeline that ran before.
  void show(const std::string& timeline, std::function<void()> atEnd);
  void showForEver(const std::string& timeline);  // its events are not heard
  /// The pictures of a boy or a girl, or of somebody who is not born yet.
  void showChild(bool born);
  /// Once. `played`: a later login begins on the base.
  void end(bool played);

  using Command = std::vector<std::string>;  // what, and how
  virtual void obey(Node& who, const Command&);

  const int storyStep;
  const tutorialConfig::Step& cinemaData;

private:
  std::string _timeline;
  bool _ended = false;
};
