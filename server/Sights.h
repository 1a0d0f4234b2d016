#pragma once
#include <set>

#include "gen/protocol/map.h"
#include "server/Player.h"

namespace server {

/// Who looks at which regions of the star map, and what stood there when they were told last. A turn compares only the
/// regions that it has stirred.
class Sights {
public:
  void look(int viewer, std::vector<int> regions) { _looks[viewer] = std::move(regions); }
  void stir(int region) { _stirred.insert(region); }
  void undo();
  /// The turn is done: what viewers have to hear of it.
  std::map<int, std::vector<Packet>> changes(const World&);

private:
  struct Region {
    RMap_LoadInfo shown;
    std::set<int> viewers;
  };
  std::map<int, Region> _regions;          // those at which somebody looks
  std::map<int, std::vector<int>> _looks;  // that have changed in this turn
  std::set<int> _stirred;
  int64_t _all = 0;  // when all of them were compared: things also come and go by themselves
};

}  // namespace server
