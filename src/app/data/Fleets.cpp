/*
 * Holds the player's ships, traps and marches in three maps. init() replaces them, the change()
 * overloads apply the server's lists, and update() moves the marches' clocks on between those.
 * Totals and ships at home are worked out from the maps at each call, so they need no upkeep of
 * their own.
 */
#include "src/app/data/Fleets.h"

#include <cmath>

#include "common/Changes.h"
#include "common/Sums.h"
#include "gen/tables/ship_ship.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"

void Fleets::init(const ::Forces& forces, const TrapInfo& traps, const TroopInfo& troops) {
  nForceData.clear(), nTrapData.clear(), nTroopdata.clear();
  for (auto& force : forces.vForce) nForceData[force.nExlID] = force;
  for (auto& trap : traps.vTrap) nTrapData[trap.nID] = trap;
  for (auto& troop : troops.vTroop) add(troop);
}

void Fleets::add(const Troop& troop) {
  // A fresh OwnTroop replaces one with the same id, which also resets updateFlag and the totals.
  auto& own = nTroopdata[troop.nID] = OwnTroop{troop};
  own.done = troop.nCurTime;
  own.leftTime = troop.nAllTime - own.done;
  computeTroop(own);
}

void Fleets::computeTroop(OwnTroop& troop) {
  // The sums start from zero because this runs again whenever a part's count changes.
  troop.greedTotal = troop.moveSpeed = 0;
  for (auto& part : troop.stFM.vTroop)
    if (auto* ship = tables::ship_ship.find(part.nExlID)) {
      addTo(troop.greedTotal, 1ll * ship->ResWeight * part.nCount);
      addTo(troop.moveSpeed, 1ll * ship->MoveSpeed * part.nCount);
    }
}

void Fleets::update(double seconds) {
  for (auto& [id, troop] : nTroopdata) {
    // Compares whole seconds rounded up: from 9.2 to 8.9 the shown value goes from 10 to 9 and
    // sets the flag, while from 9.9 to 9.1 it stays 10.
    double before = std::ceil(troop.leftTime);
    // The cap keeps the time left from falling below zero; a march that has arrived stays in the
    // map until the server deletes it.
    troop.done = std::min<double>(troop.done + seconds, troop.nAllTime);
    troop.leftTime = troop.nAllTime - troop.done;
    if (std::ceil(troop.leftTime) != before) troop.updateFlag = true;
  }
}

void Fleets::change(const std::vector<ForceChangeItem>& list) {
  bool injured = false;
  for (auto& change : list) {
    int type = change.nExlID;
    if (change.nType == TRAP_CNT_CHANGE) {
      nTrapData[type] = {.nID = type, .nCnt = change.nChangeTo};
      continue;
    }
    // Creates the entry for a type the player hasn't had before, hence the id set below.
    auto& force = nForceData[type];
    force.nExlID = type;
    changes::apply(changes::forceValues, force, change.nType, change.nChangeTo);
    injured |= change.nType == FORCE_CHANGE_INJURYED;
  }
  if (injured) eventMgr->sendMessage(INJURY_CHANGE);
}

void Fleets::change(const std::vector<TroopChangeItem>& list) {
  for (auto& change : list) {
    auto found = nTroopdata.find(change.nID);
    if (found == nTroopdata.end()) continue;
    auto& troop = found->second;
    if (changes::apply(changes::troopValues, troop, change.nType, change.nChangeTo)) {
      // The clock runs on `done`, so it has to follow the server's value or update(0) would work
      // out the old time left.
      if (change.nType == TROOP_CHANGE_CurTime) troop.done = troop.nCurTime;
    } else if (change.nType == TROOP_CHANGE_COUNT) {
      // nIndex counts from 1; an index outside the fleet's parts is skipped.
      if (change.nIndex < 1 || size_t(change.nIndex) > troop.stFM.vTroop.size()) continue;
      troop.stFM.vTroop[size_t(change.nIndex - 1)].nCount = change.nChangeTo;
      computeTroop(troop);
    } else if (change.nType == TROOP_CHANGE_DEL) {
      // Erased before the message, so that a listener asking troop() for this id gets null.
      // `troop` must not be used afterwards.
      nTroopdata.erase(found);
      eventMgr->sendMessage(DEL_TROOP, {change.nID});
    }
  }
  // Zero seconds move no clock, but work out the time left from a changed nAllTime or `done`.
  update(0);  // what is left of their ways
}

std::map<int, int> Fleets::getForceData() const {
  std::map<int, int> home;
  for (auto& [type, force] : nForceData) home[type] = force.nAlive;
  // With 50 alive and marches of 20 and 10, 20 are at home. A type found only in a march comes out
  // negative, which getForceTotalData() filters out.
  for (auto& [id, troop] : nTroopdata)
    for (auto& part : troop.stFM.vTroop) addTo(home[part.nExlID], -int64_t(part.nCount));
  return home;
}

// Includes ships on marches, unlike getForceData().
int Fleets::getForceCount(int ship) const {
  auto found = nForceData.find(ship);
  return found == nForceData.end() ? 0 : found->second.nAlive;
}

int Fleets::getMineCount(int trap) const {
  auto found = nTrapData.find(trap);
  return found == nTrapData.end() ? 0 : found->second.nCnt;
}

int Fleets::getAllMineCount() const {
  int all = 0;
  for (auto& [type, trap] : nTrapData) addTo(all, trap.nCnt);
  return all;
}

Fleets::Forces Fleets::getForceTotalData() const {
  Forces all;
  all.free = getForceData();
  std::erase_if(all.free, [](auto& ships) { return ships.second <= 0; });
  for (auto& [type, force] : nForceData) {
    addTo(all.alive, force.nAlive);
    addTo(all.injured, force.nInjured);
    if (force.nInjured) all.hurt[type] = force.nInjured;
  }
  for (auto& [id, troop] : nTroopdata)
    for (auto& part : troop.stFM.vTroop) addTo(all.marching[part.nExlID], part.nCount);
  all.traps = getAllMineCount();
  return all;
}

const OwnTroop* Fleets::troop(int id) const {
  auto found = nTroopdata.find(id);
  return found == nTroopdata.end() ? nullptr : &found->second;
}

int Fleets::findTroopByPos(int position) const {
  int found = -1;
  for (auto& [id, troop] : nTroopdata) {
    if (troop.nTargetPos != position) continue;
    if (troop.nState == TROOP_STATE_MINE) return id;
    // Remembered while the search goes on for one that mines; of several others the one with the
    // highest id is returned.
    found = id;
  }
  return found;
}

int Fleets::findTrapByLineID(int line) const {
  for (auto& [id, troop] : nTroopdata)
    if (troop.nLineID == line) return id;
  return -1;
}

bool Fleets::canChuZheng() const { return int(nTroopdata.size()) < player().nTroopOutNum; }
