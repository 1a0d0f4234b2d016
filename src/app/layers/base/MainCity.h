#pragma once
#include "src/app/config/ringMenu.h"
#include "src/app/Events.h"
#include "src/app/layers/base/SlotNode.h"
#include "src/framework/BasicLayer.h"
#include "src/framework/MapView.h"

class BuildTool;
class Dock;
class Finger;
class GuideSteps;
class MainCityMenu;
class MapNavMgr;
class Merchant;
class QuestBar;
class TopBar;
class Wall;

/// The home base: its map with the buildings, and the bars around it. It is built once and sleeps below other screens.
/// Each part shows what the player store says in each frame; events only bring what happens once.
class MainCityLayer : public BasicLayer {
public:
  MainCityLayer();
  ~MainCityLayer() override;

  MapView& sv;
  Widget& bgWIdget;                           // the map
  std::map<int, SlotNode> _buildWidgetArray;  // by position, 1 to 51
  SlotNode* slot(int position);

  // On the map, from below
  Node &LvLayer, &cdLayer, &parLayer, &lvUpLayer, &moveShipLayer, &addNumLayer, &resStatusLayer, &mapMenuLayer;
  Node& shakeNode;  // all bubbles wobble as this one does
  Node& swipe;      // hears the rest of a touch that began on a mine's bubble
  bool hasInjoury = false;
  float glow() const;  // of what can be built, up and down

  MainCityMenu& buildMenu;
  TopBar* topBar;
  std::unique_ptr<Finger> finger;
  std::unique_ptr<Wall> wall;
  std::unique_ptr<MapNavMgr> mapNavMgr;
  std::unique_ptr<GuideSteps> guide;

  // Camera.cpp
  enum class Goal { plain, task, wall, guide, freebutton };
  /// Brings a point of the map to the middle, and there does what the goal asks for. False: it is there already.
  /// `ended`: also when something came between.
  bool scroll2Pos(Vec2 target, SlotNode* = nullptr, Goal = Goal::plain, const uiConfig::Menu& highlighted = {},
                  std::function<void()> ended = {});
  bool scroll2Pos(int position, Goal = Goal::plain, const uiConfig::Menu& highlighted = {});
  void scaleBigBuilding(Vec2);        // the bars leave, the camera goes close to a building
  void scaleSmallBuilding();          // and back, at the latest when nothing lies over the base any more
  void goFromBuilding(int position);  // from close to a building on to another one
  void scaleAnim(float zoom, float seconds, Vec2, std::function<void()> ended);
  void makeRoom(std::vector<Rect> onMap);  // the map gives way until all of these lie between the bars

private:
  void onEnter() override;
  void onExit() override;
  void update(float dt);
  void initBuilding();
  void lookHome();  // at the command centre

  // Taps.cpp
  void bindMap();
  void goToStarMap();

  // Camera.cpp
  MapView::View leaveBuilding();  // the bars come back; where the camera was
  void arrive(SlotNode&, Goal, const uiConfig::Menu& highlighted);

  void bindSwipe();  // Collect.cpp

  // Events.cpp
  void bindEvents();
  void welcome();  // at most one popup after entering
  bool askForRating();
  void celebrate(const SlotLevel&);
  void showHarvest(const SlotNode&, int amount);
  void raiseFlag();
  void wakeCentre(bool);
  void refreshFlag();
  void refreshTeleport();

  // Motion.cpp
  void runLayerAction();  // what always moves: not while the camera is close to a building
  void stopLayerAction();
  void updateSound(float dt);

  struct CloseUp {
    MapView::View view, before;
  };
  std::optional<CloseUp> _closeUp;  // while the camera is close to a building, for a dialog about it
  Vec2 nowPostion;                  // the map's place when the base was left
  bool needResetPos = false;        // for the star map: the base then looks home again, unless the player has moved it
  std::vector<std::unique_ptr<BuildTool>> _buildTool;
  std::unique_ptr<QuestBar> _quest;
  std::unique_ptr<Merchant> _merchant;
  std::unique_ptr<Dock> _dock;
  float _glow = 0, buildSoundTime = 0;  // seconds
};
