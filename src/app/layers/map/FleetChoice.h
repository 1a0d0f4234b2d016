#pragma once
#include <map>
#include <vector>

#include "common/Strength.h"
#include "gen/tables/ship_ship.h"

/// Which of the ships at home go on a march, and how many of each type.
class FleetChoice {
public:
  struct Row {
    const tables::ship_shipRow* ship;
    int atHome = 0, chosen = 0;
  };
  FleetChoice(int room, size_t kinds) : _room(room), _kinds(kinds) {}

  /// What was chosen stays as far as it can. True when there is a type that has not been seen before.
  bool setHome(const std::map<int, int>& ships);
  const std::vector<Row>& rows() const { return _rows; }  // the strongest types first
  bool hasRoom() const { return _room > 0; }

  void choose(size_t row, int count);  // no more than fit in
  bool takesNoOtherType() const { return kinds() >= _kinds; }
  int mostTypes() const { return int(_kinds); }
  // Both fill the fleet in the order of the rows. When that changes nothing they empty it.
  void takeStrongest();
  void takeCarriers(double load, double weight);  // as many as carry so much of what weighs so much
  void clear();

  int chosen() const;
  Ships ships() const;  // that are chosen
  int speed() const;    // of the slowest type, 0: nobody flies

private:
  size_t kinds() const;
  const int _room;      // ships
  const size_t _kinds;  // types
  std::vector<Row> _rows;
  std::map<int, bool> _known;
};
