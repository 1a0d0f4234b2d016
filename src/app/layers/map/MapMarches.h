#pragma once
#include <map>
#include <set>

#include "engine/draw/Canvas.h"
#include "gen/protocol/map.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/modules/map/MapRegion.h"
#include "src/app/modules/map/MarchFight.h"

class ResMapLayer;

/// The fleets that fly over the star map, their lines and their fights. It has two layers there, each drawn as a whole.
class MapMarches : public Owner {
public:
  explicit MapMarches(ResMapLayer&);
  void update(float dt);
  /// True when a fleet is there: its menu opens, and the camera goes with it.
  bool tap(Vec2 onMap);
  std::set<int> battlefields() const;  // positions of what is fought over right now

private:
  struct March {
    explicit March(const RMap_Line&);
    RMap_Line line;
    MarchWay way;
    std::vector<MarchShip> ships;  // that fly home, if it comes from a fight
    bool lost = false;             // all of them
    Whose whose = Whose::nobody;
    double passed = 0;                  // seconds
    Vec2 at;                            // the lead ship
    std::unique_ptr<MarchFight> fight;  // also while its ships gather for the way home

    double fightTime() const { return way.out ? passed - way.seconds : passed; }
    bool isFighting() const { return way.fights && fightTime() >= 0 && fightTime() < MarchWay::fight; }
    Vec2 target() const { return way.out ? way.to : way.from; }
  };
  void followRegion();
  void fought(const BtResutInfo&);
  double passed(const RMap_Line&) const;
  Whose whose(const RMap_Line&) const;
  void move(March&, float dt);
  void fight(March&, double before);
  void begin(March&);
  bool shootsBack(int target) const;  // aliens and bases do
  void explode(March&);
  void sparkle();
  void playHits(const March&, double from, double to);
  void open(int line);
  void lead();

  // How it looks
  struct Ship {
    Vec2 at, way;
    float opacity;
    int line;
    bool aliens = false;
  };
  void see();
  bool inView(Vec2, float reach) const;
  void place(const March&);
  void drawCourses(Canvas&);
  void drawFleets(Canvas&);
  void drawFight(Canvas&, const March&);
  void drawLaser(Canvas&, const March&, const MarchFight::Shot&);
  void drawShot(Canvas&, const MarchFight::Shot&, float share);
  void drawHit(Canvas&, const March&, const MarchFight::Shot&, float age);
  void drawBurst(Canvas&, Vec2 at, float age, float size);

  ResMapLayer& _map;
  std::map<int, March> _marches;                       // by line
  std::map<int, std::shared_ptr<Node>> _sparks;        // over what is shot at, by position
  std::map<int, double> _told;                         // when the server told of a line, on its clock
  int _version = -1, _asked = -1;                      // asked: the line whose menu opens next
  float _time = 0, _flow = 0;                          // the latter: of the lines' arrows, of one
  std::vector<std::pair<const March*, size_t>> _seen;  // and where its ships end
  std::vector<Ship> _ships;
  using Picture = std::shared_ptr<const Frame>;
  Picture _glow, _streak, _dot, _ring, _beam, _blasts[7], _courses[4];
  Picture _figures[9][8], _aliens[8];  // by class and heading
};
