#pragma once
#include <array>

#include "src/app/layers/base/MainCity.h"

/// The fleet that is parked in the base, new ships that fly in, and the robots that mine crystal.
class MapNavMgr {
public:
  explicit MapNavMgr(MainCityLayer&);
  static int depth(Vec2 onMap) { return -int(onMap.y); }  // the z of what stands there, among the buildings
  void update();
  void refreshMapShip(bool force);  // parks the ships at home; not forced: only when their number has changed
  Vec2 prduceShip(int shipClass);   // a new one flies in; where it begins
  void refreshRobotBuilding();      // a robot for each mine that works
  void releaseShip();               // all of them rest
  Node* moveship = nullptr;         // the one that flew off last, until it has landed

private:
  using Way = std::vector<Vec2>;
  void startRobot(int position, const Way&);
  void leaveIfDone(int position);
  MainCityLayer& _city;
  std::array<Way, 4> _shipWays;  // by class
  Way _parking;
  std::map<std::string, Way> _robotWays;  // by the mine's place on the map
  std::vector<Node*> _parked, _flying;
  std::map<int, int> _parkedShips;   // by type, as they were parked last
  std::map<int, Armature*> _robots;  // by the mine's position
  Node& _actors;                     // the buildings, and the robots between them
  Node& _dust;                       // what robots stir up, over them
};
