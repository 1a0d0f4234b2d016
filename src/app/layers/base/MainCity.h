#pragma once
#include "engine/draw/Armature.h"
#include "src/app/config/guideConfig.h"
#include "src/app/config/ringMenu.h"
#include "src/app/data/GlobalMgr.h"
#include "src/framework/BasicLayer.h"
#include "src/framework/MapView.h"

class BuildTool;
class MainCityMenu;
class MapNavMgr;
class SidePanels;
class TopBar;

/// Takes off what came from the pool. Null is fine, and what it is afterwards.
template <class T>
void drop(T*& node) {
  if (auto* shown = std::exchange(node, nullptr)) shown->remove();
}

/// The bubbles that offer something with one tap.
enum class Bubble { none, greed, canHelp, free, produce, dailyTask, wish, rescue, dailyReward, canHelpAll };

/// What hangs over a place of the map.
struct Overlay {
  Vec2 templatePos;          // that place
  Widget* cdbar = nullptr;   // a timer
  int leftTime = -1;         // the seconds that it shows
  Widget* sprite = nullptr;  // a bubble
  Bubble spTpye = Bubble::none;
};

/// A building's place on the base map.
struct SlotNode : Overlay {
  SlotNode(BuildingSlot& d, Node& n) : Overlay{n.pos}, data(d), node(n) {}
  BuildingSlot& data;  // what stands there
  Node& node;
  Image* buildingIcon = nullptr;                                // on the building site; built ones move:
  Armature *buildingAni = nullptr, *buildingAniBuff = nullptr;  // the second one while its production is boosted
  Widget* clickPanel = nullptr;
  Node *baseIcon = nullptr, *icon_bg = nullptr;  // what marks a closed place; the level's badge
  Label* lvLabel = nullptr;
  std::string movement;                   // of the building at its first levels
  std::optional<BuildState> nbuildState;  // that its look was made for
  int level = -1, look = 0;               // likewise; it grows with its level: 1 to 3
  bool works = true;                      // buildingAni runs

  // As of this frame
  const Countdown* cddata = nullptr;  // what goes on in it; null when nothing does
  bool canFreeSpeed = false;          // it can be finished for nothing
  int askCDID = 0;                    // the alliance can be asked to help with this countdown
  float fill = 0;                     // of a mine's store, 0 to 1
  int harvested = 0;                  // the countdown that had filled it: until the server starts another, it is empty

  // While work goes on, or could
  Armature *buildingDown = nullptr, *buildingup = nullptr, *buildingHammer = nullptr, *buildingDispear = nullptr;
  Particles *sleepPar = nullptr, *repairPar = nullptr, *speedPar = nullptr;
  Sprite* lvUpFlag = nullptr;
};

/// The home base: its map with the buildings, and the bars around it. It is built once and sleeps below other screens.
/// What it shows over the buildings follows from the player store in each frame; events only bring what happens once.
class MainCityLayer : public BasicLayer {
public:
  MainCityLayer();
  ~MainCityLayer() override;

  MapView& sv;
  Widget& bgWIdget;                           // the map
  std::map<int, SlotNode> _buildWidgetArray;  // by position, 1 to 51
  SlotNode* slot(int position);
  std::vector<Node*> looks(const SlotNode&) const;  // its pictures; the wall's segments too

  // On the map, from below
  Node &LvLayer, &moveRobotLayer, &cdLayer, &parLayer, &lvUpLayer, &moveShipLayer, &addNumLayer, &resStatusLayer,
      &mapMenuLayer;
  // On the screen, over its bars
  Node &UIResLayer, &UIParLayer, &UIResAddLayer, &UIPowerParLayer;
  MainCityMenu& buildMenu;
  std::unique_ptr<MapNavMgr> mapNavMgr;

  // Camera.cpp
  enum class Goal { plain, task, wall, guide, freebutton };
  /// Brings a point of the map to the middle, and there does what the goal asks for. False: it is there already.
  bool scroll2Pos(Vec2 target, SlotNode* = nullptr, Goal = Goal::plain, const uiConfig::Menu& highlighted = {},
                  std::function<void()> arrived = {});
  bool scroll2Pos(int position, Goal = Goal::plain, const uiConfig::Menu& highlighted = {});
  void scaleBigBuilding(Vec2);        // the bars leave, the camera goes close to a building
  void scaleSmallBuilding();          // and back
  void goFromBuilding(int position);  // from close to a building on to another one
  void scaleAnim(float zoom, float seconds, Vec2, std::function<void()> arrived = {});
  void scrollForMenu(const SlotNode&, int buttons);  // the ring menu shall fit on the stage

  // Collect.cpp
  bool ready(const SlotNode&) const;             // its store is worth emptying
  void greedRes(SlotNode&, bool burst);          // empties a mine's store
  void speedBuilding(SlotNode&);                 // finishes what has a few minutes left
  void getItem(Vec2 from, int item, int count);  // a reward flies to its counter

  // Motion.cpp
  void runLayerAction();  // what always moves: not while the camera is close to a building
  void stopLayerAction();
  void releaseFinger();  // the one that points at what to tap

private:
  void onEnter() override;
  void onExit() override;
  void update(float dt);
  void blockTouches();
  void setTheStage();
  void lookAround();
  void lookHome();  // at the command centre

  // Taps.cpp
  void bindTaps();
  void bindMap();
  void recommendedTask();
  void merchant();
  bool merchantOpen() const;
  void supplyDock();

  // Slots.cpp
  void initBuilding();
  void refreshBuildAnim(SlotNode&);  // it was built, unlocked or has grown
  float glow() const;
  void tapSlot(SlotNode&);
  void openUpgrade(SlotNode&);
  void jiexiWall();
  void refreshWall();
  void refreshFlag();

  // Camera.cpp
  bool glide(MapView::View, SlotNode*, Goal = Goal::plain, const uiConfig::Menu& highlighted = {},
             std::function<void()> arrived = {});
  void arrive(SlotNode&, Goal, const uiConfig::Menu& highlighted);

  // Overlays.cpp
  void lookAtWork(SlotNode&);  // what goes on in it now
  bool mayAskHelp(const Countdown&) const;
  void showTimer(SlotNode&);
  void updateTimer(Overlay&, double left);
  Bubble wantedBubble(const SlotNode&) const;
  void showBubble(Overlay&, Bubble, SlotNode*);
  void tapBubble(Bubble, SlotNode*, const Touch&);
  void updateDock();

  // Works.cpp
  void showWork(SlotNode&);
  void playBuilding(SlotNode&);
  void finishBuilding(SlotNode&);

  // Collect.cpp
  void collectProduction(SlotNode&);
  void AskHelpBuilding(SlotNode&);
  void bindSwipe();
  void harvestAt(Vec2 onStage);
  void flyRes(Vec2 from, int kind, int count);

  // Events.cpp
  void bindEvents();
  void welcome();  // at most one popup after entering
  bool askForRating();
  void celebrate(const SlotLevel&);
  void showHarvest(const SlotNode&, int amount);
  void flyGain(const Gain&);
  void showCommanderLevel();
  void raiseFlag();
  void refreshTeleport();

  // GuideSteps.cpp
  bool gudieStep(const GuideTriggers& = guideConfig::mainCityLayerArray);
  void follow(const guideConfig::Step&);
  Vec2 guidePlace(int position);

  // Motion.cpp
  void updateFinger(float dt);
  void pointAt(const SlotNode&);
  void updateSound(float dt);
  void displayHintBubble();

  MapView::View _before{display::centre};  // where the camera returns to
  Vec2 nowPostion;                         // the map's place when the base was left
  bool needResetPos = false;  // for the star map: the base then looks home again, unless the player has moved it
  std::unique_ptr<TopBar> _topBar;
  std::vector<std::unique_ptr<BuildTool>> _buildTool;
  std::unique_ptr<SidePanels> _panels;
  std::vector<Widget*> samllWallArray;
  Overlay _dock;  // where the online reward lands
  Node &shakeNode,
      &touchCheckLayer;  // all bubbles wobble as the first one does; the second keeps every touch while it is seen
  Node& _swipe;          // hears the rest of a touch that began on a mine's bubble
  float _glow = 0, buildSoundTime = 0, displayTouchTime = 0;  // seconds
  Armature* fingerSprite = nullptr;
  bool noNeedFinger = false, NotTouch = false;  // a guide step: no hints; no touch at all
  int guideCounter = 0;                         // overlays of the guided tour that are open
  bool hasInjoury = false;
  Widget *city_build_hint_bubble = nullptr,
         *bgWIdgetAnim = nullptr;  // the merchant's call; waves over the map as the tour begins
};
