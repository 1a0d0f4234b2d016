#pragma once
#include "src/app/config/ringMenu.h"
#include "src/app/data/GlobalMgr.h"
#include "src/app/layers/base/Pool.h"
#include "src/app/layers/base/UIScrollView.h"
#include "src/framework/BasicLayer.h"

class MainCityMenu;
class MapNavMgr;

/// A building's place on the base map, and what is shown over it.
struct SlotNode {
  BuildingSlot& data;                                 // what stands there
  Node& node;
  Vec2 templatePos;                                   // on the map
  Image* buildingIcon = nullptr;                      // on the building site; built ones move:
  Armature *buildingAni = nullptr, *buildingAniBuff = nullptr;   // the second one while its production is boosted
  Widget* clickPanel = nullptr;
  Node *baseIcon = nullptr, *icon_bg = nullptr;       // what marks a closed place; the level's badge
  Label* lvLabel = nullptr;
  std::string movement;                               // of the building at its first level
  std::optional<BuildState> nbuildState;              // that its look was made for
  int look = 0;                                       // it grows with its level: 1 to 3
  bool works = true;                                  // buildingAni runs
};

/// The home base: its map with the buildings, and the bars around it. It is built once and sleeps below other screens.
class MainCityLayer : public BasicLayer {
public:
  MainCityLayer();
  ~MainCityLayer() override;

  static constexpr Rect land{0, 0, 3072, 2048};       // of the map; the ground goes on below it
  static constexpr float strip = 256;

  UIScrollView& sv;
  Widget& bgWIdget;                                   // the map
  std::map<int, SlotNode> _buildWidgetArray;          // by position, 1 to 51
  SlotNode* slot(int position);
  Pool pool;

  // On the map, from below
  Node &LvLayer, &moveRobotLayer, &cdLayer, &cdTextLayer, &parLayer, &lvUpLayer, &moveShipLayer, &addNumLayer, &resStatusLayer, &mapMenuLayer;
  // On the screen, over its bars
  Node &UIResLayer, &UIParLayer, &UIResAddLayer, &UIPowerParLayer;
  MainCityMenu& buildMenu;
  std::unique_ptr<MapNavMgr> mapNavMgr;

  // Camera.cpp
  enum class Goal { plain, task, wall, guide, freebutton };
  /// Brings a point of the map to the middle, and there does what the goal asks for. False: it is there already.
  bool scroll2Pos(Vec2 target, SlotNode* = nullptr, Goal = Goal::plain, const uiConfig::Menu& highlighted = {}, std::function<void()> arrived = {});
  bool scroll2Pos(int position, Goal = Goal::plain, const uiConfig::Menu& highlighted = {});
  void scaleBigBuilding(Vec2);                        // the bars leave, the camera goes close to a building
  void scaleSmallBuilding();                          // and back
  void goFromBuilding(int position);                  // from close to a building on to another one
  void scaleAnim(float zoom, float seconds, Vec2, std::function<void()> arrived = {});
  void scrollForMenu(const SlotNode&, int buttons);   // the ring menu shall fit on the stage

  void runLayerAction();                              // what always moves: not while the camera is close to a building
  void stopLayerAction();

private:
  void onEnter() override;
  void onExit() override;

  // Slots.cpp
  void initBuilding();
  void refreshBuildAnim();                            // of those that were built, unlocked or have grown
  void tapSlot(SlotNode&);
  void openUpgrade(SlotNode&);

  void fly(Vec2 place, float zoom);
  void arrive(SlotNode&, Goal, const uiConfig::Menu& highlighted);

  void bindTaps();
  void bindMap();
  void update(float dt);

  struct View { Vec2 place; float zoom; };
  View _before{display::centre, 1};                   // where the camera returns to
  float _glow = 0;                                    // seconds into the pulse of what can be built
};
