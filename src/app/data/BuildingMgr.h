#pragma once
#include <map>
#include <optional>
#include <set>
#include <vector>

#include "common/BaseView.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/player.h"
#include "gen/tables/building_data_building_data.h"
#include "gen/tables/building_data_building_index.h"
#include "gen/tables/building_data_building_order.h"
#include "src/app/config/uiBase.h"

namespace buildings {
constexpr int look(int level) { return 1 + std::min(level / 10, 2); }  // which of a building's three pictures
}  // namespace buildings

struct Countdown;
using BuildState = uiConfig::buildIngUpState;

/// One of the 51 places for a building.
struct BuildingSlot {
  using Level = tables::building_data_building_dataRow;
  int npos = 0, bType = 0;
  const tables::building_data_building_orderRow* posData = nullptr;
  const tables::building_data_building_indexRow* typeData = nullptr;   // name, description, scaffold
  const Level *buildingData = nullptr, *nextLvbuildingData = nullptr;  // null at level 0, and at the highest
  BuildingItem netData;  // level, work state and its countdown, as the server says
  BuildState nbuildState = BuildState::canNotBuild;
  bool canLevelUp = true;
};

/// What stands in the base. The player store feeds it and tells the screens.
class BuildingMgr : public BaseView {
public:
  std::map<int, BuildingSlot> buildingMap;  // by position, 1 to 51; they stay for the whole run
  std::map<int, ResBuItem> resBuildInfo;
  std::map<int, ProductBuItem> proBuildInfo;
  std::map<int, RepairBuItem> repairBuildInfo;

  void init(const SBuilding&, const SBuInfo&);
  bool infoChange(const ItemChangeItem&);  // true when it was about a building that the player has
  void refreshbuildState();
  void checkBuildCanLvUp();

  int levelAt(int position) const override;
  int stateAt(int position) const override;
  int knownLevel(int technology) const override;
  const PlayerBasicInfo& basic() const override;
  Work workOf(int countdown) const override;

  BuildingSlot* slot(int position);
  const BuildingSlot* slot(int position) const;  // null for a place that there is not
  const BuildingSlot* highest(int type) const;   // of equal ones the first that was; null for a type without a place
  int getBuildingMaxLevelPos(int type) const;    // that building's level, 0 when none stands
  int levelOf(int type) const { return getBuildingMaxLevelPos(type); }
  int getBuildingSecondMaxLevelPos(int type) const;      // the second highest's position, 0 when there is none
  int getNewBuildingPosByType(int type) const;           // an empty place for one more, 0 when there is none
  const ResBuItem* mine(int position) const;             // how its store fills; null for any other building
  const ProductBuItem* getShipData(int position) const;  // what a dock or the Academy makes; likewise
  const Countdown* work(const BuildingSlot&) const;      // what goes on in a building; null when nothing does
  bool isMade(const BuildingSlot&) const;                // ships or traps wait there to be collected
  int madeAnHour(const BuildingSlot& mine, const BuildingSlot::Level&) const;  // at that level, with what helps it now
  int getRepairCount() const;  // ships that the repair stations take at once
  struct ProduceAdd {
    int count = 0, speed = 0;  // ships more an order; tenths of a percent
  };
  ProduceAdd getProduceCountAdd() const;

  /// What the next level asks for beside resources. Without a building named there is nothing to ask.
  struct Requirement {
    bool met = true;
    int level = -1;
    const BuildingSlot* building = nullptr;
  };
  Requirement levelUpBuilding(const BuildingSlot&) const;

  /// The level of its dock at which a ship or trap can be built, and whether it stands. Level 40: never.
  struct Unlock {
    int unLockType = 0, unLockLevel = 40;
    bool unLockFlag = false;
  };
  Unlock shipUnlock(int ship) const;

  // Shown at once. False: it is under way, or we are not connected
  bool upgrade(int position);
  bool collect(int position);  // finished ships or traps
  void refused(int position);  // it is as it was before
  void repairShip(const std::vector<RepairItem>&, bool atOnce);

private:
  void setLevel(BuildingSlot&, int level);
  void refreshMaxLevel();
  bool affordable(const BuildingSlot&) const;
  std::map<int, int> _highest;  // by type, the place of its highest building
  std::map<int, int> _asked;    // places whose new state the server has not confirmed, and the old one
};
BuildingMgr& buildMgr();  // the player's
