/*
 * Brings the base map to life with parked ships, ships that fly in and robots that walk to their
 * mines and back. The constructor reads lists of points from the layout, and everything later
 * moves along those. A ship that lands leaves the list of flying ones and has the parked fleet
 * dealt anew. Robots run an endless round trip and check at the end of each whether their mine
 * still works. The lists hold plain pointers to nodes, so whoever removes a node here also takes
 * it out of its list.
 */
#include "src/app/layers/base/MapNavMgr.h"

#include "gen/ProtocolConst.h"
#include "gen/tables/ship_ship.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/util/PoolManager.h"
#include "src/framework/Widgets.h"

namespace {
// `way` names the child of the layout that holds the points, `movement` is the start of an
// animation's name, which gets its heading's number from headed().
struct Ship {
  const char *way, *movement;
  float pace;  // seconds a point
};
// The order counts: index 0 is class 1, and _shipWays, `left` and `figures` are indexed alike.
constexpr Ship ships[] = {{"navGun", "cityship_gun_", .015f},
                          {"navFrigate", "cityship_tropedo_", .025f},
                          {"navCruiser", "cityship_missile_", .02f},
                          {"navDestroyer", "cityship_laser_", .03f}};
constexpr float trailPace = .002f, robotPace = .01f, robotScale = .75f;
constexpr int shipsAFigure = 500;
constexpr size_t shadowless = 3;  // from this stretch on a ship is too high for a shadow

/// Which of the pictures of a figure heads there. Straight to the left has one of its own.
int heading(Vec2 from, Vec2 to) {
  Vec2 way = to - from;
  if (way.y == 0 && way.x < 0) return 0;
  // Straight up counts as up and right, straight down as down and left. From (10, 10) to (4, 16)
  // the way is (-6, 6), which gives 4; from (0, 0) to (10, 0) it gives 2.
  return way.y > 0 ? (way.x < 0 ? 4 : 3) : way.x > 0 ? 2 : 1;
}
std::string headed(const char* movement, Vec2 from, Vec2 to) { return movement + std::to_string(heading(from, to)); }

std::vector<Vec2> places(Node& from, const std::string& name) {
  // Counts name1, name2 and so on until a number is not found, so a gap in the numbering ends the
  // list there.
  std::vector<Vec2> found;
  while (auto* place = from.child(name + std::to_string(found.size() + 1))) found.push_back(place->pos);
  return found;
}
}  // namespace

/// The map's layout has the places between which they move.
MapNavMgr::MapNavMgr(MainCityLayer& city)
    : _city(city), _actors(utils::find(city.bgWIdget, "Panel_actor")), _dust(city.bgWIdget.make<Node>(3)) {
  auto& ways = utils::find(city.bgWIdget, "Panel_ship");
  // A way that the layout lacks stays empty; prduceShip then starts nothing for that class.
  if (auto* nav = ways.child("nav"))
    for (size_t i = 0; i < _shipWays.size(); ++i)
      if (auto* way = nav->child(ships[i].way)) _shipWays[i] = places(*way, "nav");
  if (auto* stops = ways.child("stopPoint")) _parking = places(*stops, "stop");
  if (auto* mines = ways.child("mine_point"))
    for (auto& mine : mines->children()) _robotWays[mine->name] = places(*mine, "nav");
  // The points have been copied by now, and the panel with its markers is not needed on the map.
  ways.remove();
}

void MapNavMgr::update() {
  // A robot's height on the map changes while it walks, so its z must follow or it would be drawn
  // on the wrong side of a building.
  for (auto& [position, robot] : _robots) robot->setZ(depth(robot->pos));
}

// The fleet

void MapNavMgr::refreshMapShip(bool force) {
  auto now = ownFleets().getForceData();
  if (!force && now == _parkedShips) return;
  _parkedShips = now;
  // The list is emptied first, as new figures take their place by its size.
  for (auto* ship : std::exchange(_parked, {})) ship->remove();

  std::array<int, 4> left{};
  // Types without a row and jobs outside 1 to 4 are passed over, which keeps the index within the
  // array.
  for (auto& [type, count] : now)
    if (auto* row = tables::ship_ship.find(type); row && row->Job >= 1 && row->Job <= 4)
      left[size_t(row->Job - 1)] += count;
  std::array<int, 4> figures{};  // dealt in turn, so that every class is seen
  // A started 500 counts as a whole figure. With 1200 and 300 ships of two classes and room
  // enough, the rounds leave 700 and -200, then 200, then -300: three figures and one. It ends
  // when no ships are left or all places are taken.
  for (size_t dealt = 0; dealt < _parking.size() && std::ranges::any_of(left, [](int n) { return n > 0; });)
    for (size_t i = 0; i < left.size() && dealt < _parking.size(); ++i)
      if (left[i] > 0) left[i] -= shipsAFigure, ++figures[i], ++dealt;
  for (size_t i = figures.size(); i-- > 0;)  // the largest stand in front
    while (figures[i]-- > 0) {
      auto& ship = poolManager->figure(_city.moveShipLayer, "city_ship", ships[i].movement + std::string("2"));
      // The number already parked is the next free place. No more figures were dealt than there
      // are places, so this stays in range.
      ship.pos = _parking[_parked.size()];
      _parked.push_back(&ship);
    }
}

Vec2 MapNavMgr::prduceShip(int shipClass) {
  // Two points are the least from which a first heading can be told. Otherwise nothing flies and
  // the result is a zero point.
  if (shipClass < 1 || shipClass > 4 || _shipWays[size_t(shipClass - 1)].size() < 2) return {};
  auto& kind = ships[shipClass - 1];
  auto& way = _shipWays[size_t(shipClass - 1)];
  auto& layer = _city.moveShipLayer;
  auto movement = headed(kind.movement, way[0], way[1]);
  auto& ship = poolManager->figure(layer, "city_ship", movement);
  auto& shadow = poolManager->figure(layer, "city_ship", movement, -1);
  auto& trail = poolManager->sparks(layer, "map/png/city_trail_hint.plist", way[0], -2);
  trail.free = true;
  // Registered at once, so that releaseShip can clear them away in mid-flight.
  _flying.insert(_flying.end(), {&ship, &shadow, &trail});
  moveship = &ship;
  // Takes the node off the list before removing it, so releaseShip does not meet it again.
  // `moveship` is cleared only if no later ship has taken it over.
  auto land = [this](Node& node) {
    std::erase(_flying, &node);
    if (moveship == &node) moveship = nullptr;
    node.remove();
  };

  ship.pos = way[0];
  ship.opacity = 0;
  shadow.color = colors::black;
  shadow.opacity = 0;
  shadow.scale = {uiConfig::shadow_scale, uiConfig::shadow_scale};
  shadow.run(fadeTo(.5f, uiConfig::shadow_opcaity));
  shadow.setUpdate([&](float) { shadow.pos = ship.pos + Vec2{uiConfig::shadow_offsetX, uiConfig::shadow_offsetY}; });

  std::vector<Action> flight{together({fadeIn(.5f), delay(1.5f)})}, sparks;
  for (size_t i = 0; i + 1 < way.size(); ++i) {
    // Time follows from length, so the pace stays even over stretches of different length: 200
    // points take the first class 3 seconds, and its trail 0.4.
    float length = (way[i + 1] - way[i]).length();
    flight.push_back(call([=, &ship, &shadow, movement = headed(kind.movement, way[i], way[i + 1])] {
      ship.play(movement);
      if (i < shadowless) shadow.play(movement);
      // Stretches 0 to 2 turn the shadow along with the ship; at stretch 3 it goes.
      if (i == shadowless) land(shadow);
    }));
    flight.push_back(moveTo(length * kind.pace, way[i + 1]));
    sparks.push_back(moveTo(length * trailPace, way[i + 1]));
  }
  flight.push_back(fadeOut(1));
  // The refresh is forced, because the parked figures should be dealt anew even if the numbers
  // equal those of the last time.
  flight.push_back(call([=, this, &ship, &trail] {
    land(trail);
    land(ship);
    refreshMapShip(true);
  }));
  // The trail jumps back to the start and runs the way again until the ship lands.
  sparks.push_back(place(way[0]));
  ship.run(seq(flight));
  trail.run(forever(seq(sparks)));
  return way[0];
}

// The robots

/// Nothing is mined while the building grows, nor when its store is full.
static bool rests(int position) {
  auto* slot = buildMgr().slot(position);
  auto* mine = buildMgr().mine(position);
  if (!slot || !mine || slot->netData.nLevel == 0 || slot->netData.nState == BUILIDSTATE_UPING) return true;
  // A mine without a countdown does not count as full, so its robot works.
  auto* filling = cdMgr().getCDByID(mine->nPdCDID);
  return filling && filling->nLeftTime <= 0;
}

void MapNavMgr::refreshRobotBuilding() {
  for (auto& [position, slot] : _city._buildWidgetArray) {
    auto way = _robotWays.find(slot.node.name);
    // The mine's node name must match the name in the layout. Two points are needed for a heading,
    // and a position that has its robot gets no second one, so this may be called repeatedly.
    if (way != _robotWays.end() && way->second.size() > 1 && !_robots.contains(position) && !rests(position))
      startRobot(position, way->second);
  }
}

void MapNavMgr::startRobot(int position, const Way& way) {
  auto& robot = poolManager->figure(_actors, "city_res_collect", headed("miningrobot_", way[0], way[1]), depth(way[0]));
  _robots[position] = &robot;
  robot.pos = way[0];
  robot.scale = {robotScale, robotScale};

  // One round: wait, walk there, stir up dust, stay 4 seconds, walk back, turn to face the mine
  // again, then check whether to go on.
  std::vector<Action> trip{delay(2)};
  auto walk = [&](const char* movement, Vec2 from, Vec2 to) {
    trip.push_back(call([&robot, name = headed(movement, from, to)] { robot.play(name); }));
    trip.push_back(moveTo((to - from).length() * robotPace, to));
  };
  for (size_t i = 0; i + 1 < way.size(); ++i) walk("miningrobot_", way[i], way[i + 1]);
  trip.push_back(call([this, at = way.back()] {
    auto& dust = poolManager->sparks(_dust, "map/png/robot_mining.plist", at + Vec2{0, 5});
    std::vector<Action> pulses;
    // The pauses add up to 0.8 seconds, the five gaps to 2.5 and the end to 0.4: the dust is gone
    // after 3.7 seconds, before the robot turns back at 4.
    for (float seconds : {.15f, .2f, .15f, .1f, .2f}) {
      pulses.push_back(delay(seconds));
      pulses.push_back(call([&dust] { dust.stopEmission(); }));
      pulses.push_back(delay(.5f));
      pulses.push_back(call([&dust] { dust.resumeEmission(); }));
    }
    pulses.push_back(delay(.4f));
    pulses.push_back(call([&dust] { dust.remove(); }));
    dust.run(seq(pulses));
  }));
  trip.push_back(delay(4));
  for (size_t i = way.size() - 1; i > 0; --i) walk("miningrobot_d_", way[i], way[i - 1]);
  trip.push_back(call([&robot, name = headed("miningrobot_", way[1], way[0])] { robot.play(name); }));
  trip.push_back(call([this, position] { leaveIfDone(position); }));
  robot.run(forever(seq(trip)));
}

void MapNavMgr::leaveIfDone(int position) {
  if (!rests(position)) return;
  auto leave = [this, position] {
    auto& robot = *_robots[position];
    robot.opacity = 255;
    // Asked again, since the mine may have resumed during the fade; then the robot stays, opaque
    // once more.
    if (!rests(position)) return;
    _robots.erase(position);
    robot.remove();
  };
  // Runs beside the endless trip. The half second of fading fits into the 2 seconds of waiting
  // with which the next round begins.
  _robots[position]->run(seq({ease(Ease::sineOut, fadeOut(.5f)), call(leave)}));
}

// `_parkedShips` keeps its numbers, so with an unchanged fleet only a forced refreshMapShip parks
// the ships again.
void MapNavMgr::releaseShip() {
  moveship = nullptr;
  for (auto* node : std::exchange(_flying, {})) node->remove();
  for (auto* ship : std::exchange(_parked, {})) ship->remove();
  for (auto& [position, robot] : std::exchange(_robots, {})) robot->remove();
  _dust.removeChildren();
}
