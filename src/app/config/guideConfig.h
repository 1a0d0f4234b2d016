#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "src/app/config/ringMenu.h"
#include "src/app/Events.h"

/// The guided tour of a new player: guides one after another, each a few steps that an overlay shows on some screen.
/// Each begins and ends on the base.
namespace guideConfig {

enum guideViewConst {  // ids of the guides
  mainCityTrailer = 1,
  mainCityStartArray2,
  mainCityStartArray3,
  mainCityStartArray4,
  mainCityStartArray5,
  mainCityStartArray5_1,
  mainCityStartArray9,
  mainCityStartArray,
  mainCityStartArray8,
  mainCityStartArray9_2,
  mainCityStartArray10,
  MapGuide,
  back2CityGuide,
  back2CityGuide0,
  MapGuide1,
  back2CityGuide01,
  back2CityGuide02,
  MapGuide2,
  back2CityGuide1,
  back2CityGuide2,
  back2CityGuide3,
  back2CityGuide4
};

/// One step. What isn't set doesn't happen.
struct Step {
  enum { guideView, girl } guideType = guideView;  // a hole and a finger, or the advisor's dialogue
  std::vector<std::string> strArray;  // keys of texts_story, a page each. Beside a hole the first one stands
  // The hole
  std::string guideViewRes = "guide_watch", anim;  // layout under res/ui/Layer/, and its animation
  bool notLoop = false, nofinger = false, fingerFlipX = false, fingerFlipY = false;
  std::string nodeName;       // what pulses in the hole
  std::optional<float> wait;  // ends by itself
  // The dialogue
  bool talkMan = false, notClosed = false;  // the commander speaks; the next step follows in the same dialogue
  float offset = 0;
  // Both
  std::string waitBuiled;  // "Radar": until the radar station stands; "Radar_END": calls the staged attack off
  bool endflag = false;    // the server counts the guide as done
  // Where the host looks first. Slots of the base; -1 is the star gate.
  std::optional<int> pos, scalePos, posMenu;
  std::string targetType, jumpTo;  // on the star map
  bool scrollImmediately = false, bindActor = false;
  float scaleSize = 1;
  std::optional<float> scaleTime, animWait;
  std::string initNode, srcollNode, MCAnimName;
  std::optional<int> cameraBindByTag;
  uiConfig::Menu openMenu;  // buttons of the ring menu that pulse
};

inline constexpr int newShip = 300013;  // as `cameraBindByTag`: the player's own, which no layout has

extern std::vector<std::vector<Step>> guideArray;  // by id, from 1
const Step& stepOf(int guide, int step);           // an empty one when there is none

/// What a guide is about: something in a building, or a fleet. Whoever has done that already goes on with the next one.
struct Work {
  int place;
  enum { built, upgraded, finished, busy, fleetOut } done = built;
};
extern const std::map<int, Work> works;  // by guide

// How somebody who speaks comes in: his picture from the side, then the text box from above. Points and seconds.
inline constexpr float girl_img_moveOffset = 360, girl_img_moveTime = .3f;
inline constexpr float girl_text_moveOffset = 30, girl_text_moveTime = .25f;
inline constexpr float girl_text_delay_appear = .2f, girl_text_alphaTime = .25f, girl_FadeOut_time = .12f;

// The moments at which a step may start
extern const GuideTriggers mainCityLayerArray, MapTipsArray, cheapterSelectArray, levelSelectTriggerArray,
    levelInfoArray, battlePrepareArray, Map_march_prepare, LevelUpLayerArray;
// What the player does to end one
extern const std::map<int, GuideTriggers> clickBuildingEnd, BuildBuildingEnd;  // by slot, -1 is the star gate: see of()
extern const GuideTriggers clickBuildMenuEnd, clickGetShipEnd, CloseTrainingViewEnd, WaitTrainingEnd, greedItemEnd,
    clickFree, ClickGotoBigMapEnd, ClickTaskEnd, cheapterSelectEnd, levelSelectEnd, levelInfoEnd, clickChuZhengEnd,
    clickMapMenuEnd, clickMapObjectEnd, clickBackCityEnd, clickDialogEnd;
extern const std::vector<int> buildEndArray;  // guides that end with a building

/// Those of a slot; most have none.
inline const GuideTriggers& of(const std::map<int, GuideTriggers>& ends, int slot) {
  static const GuideTriggers none;
  auto found = ends.find(slot);
  return found == ends.end() ? none : found->second;
}

}  // namespace guideConfig
