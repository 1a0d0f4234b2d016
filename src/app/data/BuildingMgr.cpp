/*
 * Joins the server's state of each building place with the rows of the building tables, and
 * derives from both what can be built, upgraded or collected. init fills the places and the mine,
 * production and repair records; infoChange then applies single changes to them. The derived flags
 * are not renewed by infoChange: refreshbuildState has to run, and after it checkBuildCanLvUp,
 * which reads the build states. Requests show their expected state at once and keep the old one in
 * _asked until the server confirms it or refused puts it back.
 */
#include "src/app/data/BuildingMgr.h"

#include <algorithm>

#include "common/Changes.h"
#include "common/Costs.h"
#include "gen/protocol/buildings.h"
#include "src/app/config/guideConfig.h"
#include "src/app/data/AnalyticsMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/Player.h"
#include "src/app/data/Research.h"
#include "src/app/net/NetworkManager.h"

using namespace buildings;

// refreshbuildState counts these places as built, so that they are never offered for building, and
// checkBuildCanLvUp leaves them out so that they are not offered for an upgrade either.
static const std::set closedSlots{38, 42, 45};  // nothing is ever built there

// The key is type * 1000 + level: type 12 at level 7 is row 12007. Level 1000 would run into the
// next type's keys, hence the limit. The level is 64 bits wide so that setLevel can add 1 to any
// int without overflow.
static const BuildingSlot::Level* levelRow(int type, int64_t level) {
  constexpr int most = 999;  // what the key has room for
  return level < 0 || level > most ? nullptr : tables::building_data_building_data.find(type * 1000 + int(level));
}

// Keeps the level and its two table rows in step, so change a level through here. bType must be
// set before, as it is part of the key.
void BuildingMgr::setLevel(BuildingSlot& slot, int level) {
  slot.netData.nLevel = level;
  slot.buildingData = levelRow(slot.bType, level);
  slot.nextLvbuildingData = levelRow(slot.bType, int64_t(level) + 1);
}

// Can run again with newer data. The places are overwritten and not erased, so pointers from
// slot() stay valid, while the three record maps are emptied and pointers into them are lost.
// Emptying _asked makes a late refusal of an older request do nothing.
void BuildingMgr::init(const SBuilding& list, const SBuInfo& info) {
  _asked = {};
  for (size_t position = 1; position < list.vItem.size(); position++) {  // the first element stands for no place
    auto* row = tables::building_data_building_order.find(int(position));
    if (!row) continue;
    auto& slot = buildingMap[int(position)];
    slot.npos = int(position);
    slot.posData = row;
    slot.bType = row->building_type;
    slot.typeData = tables::building_data_building_index.find(slot.bType);
    slot.netData = list.vItem[position];
    setLevel(slot, slot.netData.nLevel);
    slot.canLevelUp = true;
  }
  resBuildInfo.clear(), proBuildInfo.clear(), repairBuildInfo.clear();
  for (auto& item : info.stRes.vItem) resBuildInfo[item.nPos] = item;
  for (auto& item : info.stProd.vItem) proBuildInfo[item.nPos] = item;
  for (auto& item : info.stRepair.vItem) repairBuildInfo[item.nPos] = item;
  refreshbuildState();
  checkBuildCanLvUp();
}

const BuildingSlot* BuildingMgr::slot(int position) const {
  auto found = buildingMap.find(position);
  return found == buildingMap.end() ? nullptr : &found->second;
}
// The cast takes back the const that as_const added for the lookup; the manager itself is not
// const in this overload.
BuildingSlot* BuildingMgr::slot(int position) { return const_cast<BuildingSlot*>(std::as_const(*this).slot(position)); }

int BuildingMgr::levelAt(int position) const {
  auto* place = slot(position);
  return place ? place->netData.nLevel : 0;
}
int BuildingMgr::stateAt(int position) const {
  auto* place = slot(position);
  return place ? place->netData.nState : BUILIDSTATE_NULL;
}
int BuildingMgr::knownLevel(int technology) const {
  auto& known = ownResearch().nTechData;
  auto found = known.find(technology);
  return found == known.end() ? 0 : found->second;
}
const PlayerBasicInfo& BuildingMgr::basic() const { return player(); }
BaseView::Work BuildingMgr::workOf(int countdown) const {
  auto* work = cdMgr().getCDByID(countdown);
  return work ? Work{countdown, work->slot(), work->nLeftTime} : Work{countdown};
}

// The position comes in nID. The three record maps are tried first and then the place itself; the
// first that accepts the type of change ends the search.
bool BuildingMgr::infoChange(const ItemChangeItem& change) {
  int position = change.nID, type = change.nType, to = change.nChangeTo;
  auto set = [&](auto& records, auto& values) {  // a record that isn't there has nothing to change
    auto found = records.find(position);
    return found != records.end() && changes::apply(values, found->second, type, to);
  };
  if (set(resBuildInfo, changes::mineValues) || set(proBuildInfo, changes::productionValues) ||
      set(repairBuildInfo, changes::repairValues))
    return true;
  auto* place = slot(position);
  if (!place || !changes::apply(changes::buildingValues, place->netData, type, to)) return false;
  if (type == BUILDING_CGN_STATE) {
    // The server has spoken, so the remembered state is dropped; a refusal that comes later can't
    // overwrite this one.
    _asked.erase(position);
    eventMgr->sendMessage(BUILDING_STATE_CHANGE, {position});
  }
  if (type == BUILDING_CGN_LEVEL) {
    // The table rows must follow the new level before the events go out, or listeners would read
    // the costs and values of the old one.
    setLevel(*place, to);
    if (position == buildings::CentrePlace) analyticsMgr->setLevel(to);
    eventMgr->sendMessage(UP_LEVEL_CHANGE, {position, to});
    eventMgr->sendMessage(GUIDE_END, guideConfig::of(guideConfig::BuildBuildingEnd, position));
  }
  return true;
}

const BuildingSlot* BuildingMgr::highest(int type) const {
  auto found = _highest.find(type);
  return found == _highest.end() ? nullptr : slot(found->second);
}
int BuildingMgr::getBuildingMaxLevelPos(int type) const { return bestLevel(*this, type); }
int BuildingMgr::getBuildingSecondMaxLevelPos(int type) const { return secondHighest(*this, type); }
int BuildingMgr::getNewBuildingPosByType(int type) const { return firstVacant(*this, type); }

// _highest is kept from run to run, and a place takes over only with a strictly higher level. With
// places 5 and 9 of one type both at level 3, 5 remains the best; when 9 reaches 4 it takes over,
// and keeps that rank when 5 draws level.
void BuildingMgr::refreshMaxLevel() {
  for (auto& [position, slot] : buildingMap) {
    int& best = _highest.try_emplace(slot.bType, position).first->second;
    if (slot.netData.nLevel > levelAt(best)) best = position;
  }
}

void BuildingMgr::refreshbuildState() {
  refreshMaxLevel();
  for (auto& [position, slot] : buildingMap) {
    bool unlocked = buildings::stands(*this, buildingFor(*slot.posData));
    bool stands = closedSlots.contains(position) || slot.netData.nLevel > 0;
    // What stands counts as built even if its condition for building is no longer met.
    slot.nbuildState = stands ? BuildState::builded : unlocked ? BuildState::canBuild : BuildState::canNotBuild;
  }
}

// Needs a next level, since its row is read without a test. The index of a cost is also the type
// of resource whose stock is compared; a material with id 0 means that none is asked for.
bool BuildingMgr::affordable(const BuildingSlot& slot) const {
  auto& next = *slot.nextLvbuildingData;
  auto costs = costsOf(next);
  for (size_t type = 0; type < costs.size(); type++)
    if (costs[type] > stockOf(int(type))) return false;
  auto material = buildings::materialOf(next);
  return !material.id || itemMgr->getItemCountByID(material.id) >= material.count;
}

void BuildingMgr::checkBuildCanLvUp() {
  for (auto& [position, slot] : buildingMap) {
    // The order of the tests matters: next is checked for null before its fields are read, and
    // affordable comes last because it relies on that too. A next level that names no required
    // building is not offered.
    auto* next = slot.nextLvbuildingData;
    slot.canLevelUp = slot.netData.nState == BUILIDSTATE_NULL && slot.nbuildState == BuildState::builded &&
                      !closedSlots.contains(position) && next && next->upgrade_requestbuilding > 0 &&
                      buildings::stands(*this, buildingFor(*slot.posData, *next)) && affordable(slot);
  }
}

BuildingMgr::Requirement BuildingMgr::levelUpBuilding(const BuildingSlot& slot) const {
  auto* next = slot.nextLvbuildingData;
  auto needed = slot.buildingData && next ? buildingFor(*slot.posData, *next) : tables::Pair();
  if (needed.id <= 0) return {};
  return {buildings::stands(*this, needed), needed.count, highest(needed.id)};
}

template <class Record>
static const Record* recordAt(const std::map<int, Record>& all, int position) {
  auto found = all.find(position);
  return found == all.end() ? nullptr : &found->second;
}
const ResBuItem* BuildingMgr::mine(int position) const { return recordAt(resBuildInfo, position); }
const ProductBuItem* BuildingMgr::getShipData(int position) const { return recordAt(proBuildInfo, position); }

static const Countdown* running(int id) {
  // A countdown that has run out stays in the list until the server deletes it, so finding one is
  // not enough; time must be left.
  auto* work = cdMgr().getCDByID(id);
  return work && work->nLeftTime > 0 ? work : nullptr;
}

// The state decides where the countdown's id is: an upgrade has it in the place itself, production
// and repair in their own records. Right after upgrade() the state is already UPING while nCDID is
// still the old one, so null is possible then.
const Countdown* BuildingMgr::work(const BuildingSlot& slot) const {
  auto record = [&](auto& records, auto countdown) {
    auto* found = recordAt(records, slot.npos);
    return found ? running(found->*countdown) : nullptr;
  };
  switch (slot.netData.nState) {
    case BUILIDSTATE_UPING: return running(slot.netData.nCDID);
    case BUILIDSTATE_PROD: return record(proBuildInfo, &ProductBuItem::nPdCDID);
    case BUILIDSTATE_REPAIR: return record(repairBuildInfo, &RepairBuItem::nRepCDID);
  }
  return nullptr;
}

// Finished means that the production countdown exists but has no time left: with 12 seconds left
// work() finds it and the answer is false, at 0 it is true. Without the test that it exists, a
// countdown that has not arrived would look finished.
bool BuildingMgr::isMade(const BuildingSlot& slot) const {
  auto* made = isDock(slot.bType) || slot.bType == DefenseCenter ? getShipData(slot.npos) : nullptr;
  return made && slot.netData.nState == BUILIDSTATE_PROD && cdMgr().getCDByID(made->nPdCDID) && !work(slot);
}

// Scales the level's plain yield by what the mine makes now against its own plain yield. Say 1100
// with a bonus of 1.5 percent arrives as 1116: (1116000 + 1099) / 1100 gives 1015, where rounding
// down would give 1014, and a level of 2000 yields 2030. Without a record or a current level the
// plain yield is returned. The minimum of 1 prevents a division by zero.
int BuildingMgr::madeAnHour(const BuildingSlot& slot, const BuildingSlot::Level& level) const {
  auto* mine = this->mine(slot.npos);
  if (!mine || !slot.buildingData) return int(buildings::madeAnHour(level));
  int64_t now = int64_t(mine->nResSpeed) + mine->nResBnsSpeed;
  int64_t plain = std::max<int64_t>(1, buildings::madeAnHour(*slot.buildingData));
  int64_t thousandths = (now * 1000 + plain - 1) / plain;  // the server has rounded down
  return int(buildings::madeAnHour(level) * thousandths / 1000);
}

int BuildingMgr::getRepairCount() const {
  int all = 0;
  for (auto& [position, slot] : buildingMap)
    if (slot.bType == buildings::RepairStation && slot.buildingData) all += slot.buildingData->building_para1;
  return all;
}

BuildingMgr::ProduceAdd BuildingMgr::getProduceCountAdd() const {
  ProduceAdd all;
  for (auto& [position, slot] : buildingMap)
    if (slot.bType == buildings::DockAddOn && slot.buildingData)
      all.count += slot.buildingData->building_para1, all.speed += slot.buildingData->building_para2;
  return all;
}

// A ship without a row gets the defaults, level 40 and locked. Otherwise the highest building of
// the needed type decides.
BuildingMgr::Unlock BuildingMgr::shipUnlock(int ship) const {
  auto* row = unlockOf(ship);
  if (!row) return {};
  return {row->building_type, row->building_lv, levelOf(row->building_type) >= row->building_lv};
}

// The state changes only once the request has been sent, so a failure leaves nothing to undo.
// Costs and conditions are not tested here; canLevelUp tells the caller about those.
bool BuildingMgr::upgrade(int position) {
  auto* place = slot(position);
  if (!place || place->netData.nState == BUILIDSTATE_UPING ||
      !networkManager->send2Socket(CSBudLevelUpReq{.nPos = position}))
    return false;
  _asked[position] = std::exchange(place->netData.nState, BUILIDSTATE_UPING);
  return true;
}

bool BuildingMgr::collect(int position) {
  auto* place = slot(position);
  if (!place || !networkManager->send2Socket(CSBdRejoinReq{.nPos = position})) return false;
  _asked[position] = std::exchange(place->netData.nState, BUILIDSTATE_NULL);
  return true;
}

void BuildingMgr::refused(int position) {
  // extract takes the entry out while reading it, so a second refusal finds nothing. The place is
  // there without a test, because _asked gets its keys from places that were found.
  auto asked = _asked.extract(position);
  if (!asked) return;
  slot(position)->netData.nState = asked.mapped();
  eventMgr->sendMessage(BUILDING_STATE_CHANGE, {position});
}

void BuildingMgr::repairShip(const std::vector<RepairItem>& ships, bool atOnce) {
  if (atOnce) networkManager->send2Socket(CSRepairDirectReq{.stInfo = {ships}});
  else networkManager->send2Socket(CSRepairReq{.stInfo = {ships}});
}
