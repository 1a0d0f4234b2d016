#pragma once
#include <array>
#include <vector>

#include "common/Parameters.h"
#include "engine/core/Geometry.h"
#include "gen/protocol/map.h"

/// A march over the star map: where it is at which second, and how its ships fly. Points are the map's own.
class MarchWay {
public:
  explicit MarchWay(const RMap_Line&);

  enum class Kind { fleet, gatherer, scout } kind = Kind::fleet;
  bool out = false;     // on the way to its target, not home
  bool fights = false;  // there; whoever comes back from a fight shows it first
  bool aliens = false;
  Vec2 from, to;   // of its line
  Vec2 direction;  // of length 1
  double seconds = 0;
  int target = 0;  // position of what it is after

  /// How much of the way is done. `fading`: seconds at the end in which it is no longer seen, and flies on.
  double done(double passed, double fading) const;
  Vec2 at(double passed) const;  // its lead ship
  Vec2 halt() const;             // where a fleet stops before its target, to fight or to stay

  /// A fight takes that long, from the arrival on. It is part of the way back.
  static constexpr double fight = para::fightSeconds;
  double flown(double passed) const { return !out && fights ? passed - fight : passed; }  // below 0: it still fights

private:
  struct Leg {
    double seconds, share;
  };
  std::vector<Leg> _legs;  // none: it is always as fast
};

/// The ships that a march shows, from its lead ship to its rear.
struct MarchShip {
  int line = 0;                    // of mapConfig::Line: its class
  int row = 0, place = 0, of = 1;  // the third of three
  /// From the lead ship: x to the right of the direction it flies to, y along it.
  Vec2 offset;
  bool operator==(const MarchShip&) const = default;
};
std::vector<MarchShip> shipsOf(int troopFlag);
/// As they come out of a fight: the lead row stays in front, the last one follows it.
void turnRows(std::vector<MarchShip>&);

/// A picture's number for ships that fly that way: 1 is down, then clockwise.
int facing(Vec2 way);
/// The march comes home from the fight that the server tells of.
RMap_Line turnedBack(const RMap_Line&, const BtResutInfo&);
