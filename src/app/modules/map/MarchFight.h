#pragma once
#include <optional>

#include "src/app/modules/map/MarchWay.h"

/// The show of a fight where a fleet has arrived. Who wins the server has settled. Everything is known for each second
/// from the beginning.
class MarchFight {
public:
  /// target: what is attacked. halt: the lead ship, which stays there. joined: seconds after the beginning, when
  /// somebody comes to see it; then all ships are in their places.
  MarchFight(Vec2 target, Vec2 halt, std::vector<MarchShip>, float joined = 0);
  /// The outcome, once it is known: those that are left of each class, and whether the target falls.
  void end(std::array<int, 9> left, bool won, double now);
  void holdFire(double now);  // of the target: it has gone, or never shot back

  static constexpr double shooting = 10.7;     // then the fleet turns
  static constexpr float firstDefence = 1.5f;  // when the target begins to fire
  static constexpr float never = 1e9f;

  struct Ship : MarchShip {
    Vec2 start, slot;             // in formation; where it fights from
    float leaves = 0, there = 0;  // seconds
    float falls = never;
    bool flipped = false;  // circles the other way round
  };
  struct Shot {
    int line = 0;  // of the ship's class; 0: the target's
    Vec2 from, to;
    float fired = 0, hits = 0;
    Vec2 bend1, bend2;  // of a missile's flight
    size_t ship = 0;    // that has fired it, or that it hits
  };
  const std::vector<Ship>& ships() const { return _ships; }
  const std::vector<Shot>& shots() const { return _shots; }  // in the order of firing
  bool won() const { return _won; }
  bool leadFalls() const { return !_ships.empty() && _ships[0].falls < never; }  // then nobody flies home

  Vec2 place(const Ship&, float time) const;
  /// Where a ship of the fleet that flies home is, if not yet in formation there.
  Vec2 homeward(const Ship&, Vec2 inFormation, float time) const;
  static constexpr float homewardUntil = 16;

private:
  void arm(size_t ship);
  void shoot(size_t ship, float time);
  void defend(float from);
  const Vec2 _target, _halt;
  std::vector<Ship> _ships;
  std::vector<Shot> _shots;
  int _rows = 0;
  bool _won = false;
};
