#pragma once
#include "src/app/layers/base/MainCity.h"

/// The fleet that is parked in the base, new ships that fly in, and the robots that mine crystal.
class MapNavMgr {
public:
  /// `ways`: the places of the map's layout between which they move.
  MapNavMgr(MainCityLayer&, Node& ways);
  void refreshMapShip(bool force);                    // parks the ships at home; not forced: only when their number has changed
  Vec2 prduceShip(int shipClass, int ship, int count);   // a new one flies in; where it begins
  void refreshRobotBuilding();                        // a robot for each mine that works
  void releaseShip();                                 // all of them rest
  Node* moveship = nullptr;                           // the new one that flies in now

private:
  MainCityLayer& _city;
};
