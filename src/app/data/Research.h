#pragma once
#include <map>
#include <vector>

#include "gen/protocol/player.h"
#include "gen/tables/technology_data.h"
#include "gen/tables/technology_group.h"
#include "gen/tables/technology_index.h"

/// A technology as the player has it.
struct TechUnit {
  const tables::technology_indexRow* row = nullptr;
  const tables::technology_dataRow* tech = nullptr;  // of the level reached; null at 0
  int nowLevel = 0;
  bool unlockFlag = true;  // true while it is locked
  bool locked() const { return unlockFlag; }
  std::vector<int> formerArray;  // what must be known before
};
struct TechGroup {
  const tables::technology_groupRow* groupdata = nullptr;
  int completeLv = 0, totalLv = 0;
  bool unlockFlag = true;  // true while all of it is locked
  bool locked() const { return unlockFlag; }
  std::vector<TechUnit> unitArray;
};

/// What the player knows and may study next. The player store feeds it.
class Research {
public:
  std::map<int, int> nTechData;  // technology to level
  int nCurUnit = 0;              // under research, 0: none
  std::map<int, TechGroup> groupTable;

  void init(const TechInfo&);
  void initTechData();  // anew, after a level or the academy has changed
};
Research& ownResearch();  // the player's
