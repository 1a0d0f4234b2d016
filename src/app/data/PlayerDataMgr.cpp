/*
 * Works out answers about the player from what the player store, the buildings, the fleets and the
 * countdowns already hold. Nothing is kept or sent here, so an answer holds only for the moment of
 * the call.
 */
#include "src/app/data/PlayerDataMgr.h"

#include <algorithm>

#include "common/Gathering.h"
#include "common/Parameters.h"
#include "common/Upkeep.h"
#include "gen/ProtocolConst.h"
#include "gen/tables/ship_ship.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/PlayerStore.h"

bool PlayerDataMgr::isHaveUnion() const { return player().nGangID > 0; }

std::set<int> PlayerDataMgr::getResUnlockList(int level) const {
  // Level 0 stands for the player's own Command Center.
  if (level == 0) level = buildMgr().levelOf(buildings::CommandCenter);
  std::set<int> open;
  for (int type : buildings::resources)
    if (fleets::levelFor(type) <= level) open.insert(type);
  return open;
}

bool PlayerDataMgr::isWishingFreeUseUp() const {
  return store()._playerData.stWishingWellIInfo.wishingWellUseInfo.nFreeWishNums != 0;
}

bool PlayerDataMgr::isCanGetSevenDayReward() const {
  return std::ranges::any_of(store()._playerData.stSevenDR.vRewards, [](auto& day) { return day.nState == 1; });
}

int PlayerDataMgr::getRescueState() const {
  int state = 0;
  for (auto& mission : store()._playerData.stRescue.vRescure)
    if (mission.nState == 1 || mission.nState == 2) state = std::max(state, mission.nState);
  return state;
}

bool PlayerDataMgr::isTelePortUnlock() const {
  return utils::getParaValue(para::RescueLevel) <= buildMgr().levelOf(buildings::CommandCenter);
}

int PlayerDataMgr::getUpKeepNum() const {
  long long all = 0;
  for (auto& [type, force] : ownFleets().nForceData)
    if (auto* ship = tables::ship_ship.find(type)) all += 1ll * force.nAlive * ship->upkeep;
  auto& resources = store()._playerData.stResouce.vRes;
  // A list too short to hold electricity counts as no income.
  int income = resources.size() > GAME_RESOURCE_TYPE_ELEC ? resources[GAME_RESOURCE_TYPE_ELEC].nBasePdu : 0;
  return int(upkeepOf(all, player().nElecConsumption, income));
}

const Countdown* PlayerDataMgr::productionCountdown(int slot) const {
  auto* made = buildMgr().getShipData(slot);
  // Null if nothing is being made in that slot.
  return made ? cdMgr().getCDByID(made->nPdCDID) : nullptr;
}
