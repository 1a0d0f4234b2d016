#pragma once
#include <optional>

#include "engine/scene/Armature.h"
#include "engine/ui/Widget.h"
#include "src/app/data/BuildingMgr.h"

class MainCityLayer;

/// Takes off what came from the pool. Null is fine, and what it is afterwards.
template <class T>
void drop(T*& node) {
  if (auto* shown = std::exchange(node, nullptr)) shown->remove();
}

/// The bubbles that offer something with one tap.
enum class Bubble { none, greed, canHelp, free, produce, dailyTask, wish, rescue, dailyReward, canHelpAll };

/// What hangs over a place of the map: a timer, and a bubble.
class Overlay {
public:
  Overlay(MainCityLayer&, Node& place);
  virtual ~Overlay() = default;
  const Vec2 templatePos;        // that place
  Widget* cdbar = nullptr;       // the timer
  Bubble spTpye = Bubble::none;  // the bubble that it shows

protected:
  /// True when it has just been hung up.
  bool hangTimer(const char* layout);
  void showTime(double left);
  bool showBubble(Bubble);  // likewise
  void placeBubble();
  virtual void tapBubble() = 0;
  MainCityLayer& _city;
  Widget* _bubble = nullptr;

private:
  void giveWay(Widget&, Rect room) const;
  const float _roof;   // over that place
  int _leftTime = -1;  // the seconds that the timer shows
};

/// A building's place on the base map, with all that it shows there. It follows from the player store in each frame.
class SlotNode : public Overlay {
public:
  SlotNode(MainCityLayer&, BuildingSlot&, Node&);
  void update();
  void rest();  // the base is left: what moved here begins anew when it comes back
  void tapSlot();

  BuildingSlot& data;  // what stands there
  Node& node;
  Armature* buildingAni = nullptr;  // it, moving; none on the wall's place
  std::string movement;             // of that at its first levels
  std::vector<Node*> looks() const;

  // As of this frame
  const Countdown* cddata = nullptr;  // what goes on in it; null when nothing does
  bool canFreeSpeed = false;          // it can be finished for nothing
  bool isMade = false;                // ships or traps wait to be collected
  float fill = 0;                     // of a mine's store, 0 to 1
  bool ready() const;                 // that is worth emptying

  void greedRes(bool burst);  // empties a mine's store
  void forgetHarvest() { _harvested = 0; }
  void speedBuilding();  // finishes what has a few minutes left

private:
  // Slots.cpp
  void refreshBuildAnim();  // it was built, unlocked or has grown
  void openUpgrade();
  // Overlays.cpp
  void lookAtWork();
  void showTimer();
  Bubble wantedBubble() const;
  void showOffer();
  void tapBubble() override;
  // Works.cpp
  void showWork();
  void playBuilding();
  void finishBuilding();
  // Collect.cpp
  void collectProduction();
  void AskHelpBuilding();

  Image* _icon = nullptr;        // the building where it is planned, or stands still
  Armature* _boosted = nullptr;  // over it, while its production is boosted
  Widget& _touch;
  Node *_closed, *_badge;  // what marks a closed place; the level's plate
  Label* _level = nullptr;
  std::optional<BuildState> _shownState;  // that its look was made for
  int _shownLevel = -1, _look = 0;        // likewise; it grows with its level: 1 to 3
  bool _works = true;                     // buildingAni runs
  int _timed = 0;                         // the countdown that the timer shows
  int _askCDID = 0;                       // the alliance can be asked to help with this countdown
  int _harvested = 0;  // the countdown that had filled it: until the server starts another, it is empty

  // While work goes on, or could
  Armature *_scaffoldBehind = nullptr, *_scaffold = nullptr, *_builder = nullptr, *_flash = nullptr;
  Particles *_sleeps = nullptr, *_mends = nullptr, *_glitters = nullptr;
  Sprite* _arrow = nullptr;
};
