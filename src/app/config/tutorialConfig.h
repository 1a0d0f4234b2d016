#pragma once
#include <string>
#include <vector>

/// The opening story: how the commander was born, and came by a base in 400 boxes.
namespace tutorialConfig {

/// What happens next in a step that talks. Exactly one of icon, animName and loopAnim is set.
struct Entry {
  enum Leaving { stays, panel, both };  // who leaves the stage when the next entry begins

  std::string icon;                   // somebody speaks: the portrait
  bool rightflag = false;             // from the right
  std::vector<std::string> strArray;  // the pages, as keys of texts_story. "#" stands for "_boy" or "_girl"
  Leaving endDispear = stays;

  std::string animName;  // a timeline plays once: of the layout, or of `animNode`, which then waits for a choice
  std::string animNode;
  std::string loopAnim;  // a timeline goes on behind what follows
};

struct Step {
  enum Screen { TutorialStoryView, TutorialStoryLayer } layerName;  // plays by itself, or talks
  std::string uiRes, anim;                                          // layout, and the timeline that it begins with
  std::string bgm;
  bool needFadeOut = false;  // the music ends with it
  std::vector<Entry> dialog;
};
extern const std::vector<Step> stepArray;  // the first is step 1

// Seconds
inline constexpr float bgFadeTime = .5f, soundFadeOutTime = 1, textWaitTime = 0;
inline constexpr float headIconDelayTime = 0, headIconFadeInTime = .3f;
inline constexpr float maskFadeOut = .1f, maskFadeIn = .1f;
inline constexpr int randomRange[] = {2, 4};  // whole ones between two flickers of a portrait's scan bar
inline constexpr float missleFireWait = .45f, tropFireWait = .45f, Missle_Fire_Start = .5f, Missile_shake_time = .2f;

inline constexpr float maskMoveSpeed = 150;  // of the scan bar, points a second
inline constexpr float bg_alpha = .5f;       // how dark the picture is behind those who speak

}  // namespace tutorialConfig
