#include "src/app/layers/base/MapNavMgr.h"

MapNavMgr::MapNavMgr(MainCityLayer& city, Node&) : _city(city) {}
void MapNavMgr::refreshMapShip(bool) {}
Vec2 MapNavMgr::prduceShip(int, int, int) { return {}; }
void MapNavMgr::refreshRobotBuilding() {}
void MapNavMgr::releaseShip() {}
