/*
 * Holds the attacks, rallies and reinforcements that the server reports and answers questions
 * about them from three maps. The constructor subscribes to the server's messages: a list response
 * fills attacks and rallies, a rally push edits one side of a known rally, and a player change
 * deletes or patches single entries. Once the attack and rally maps are up to date, events tell
 * the screens to read them again. Two sets of seen ids stand beside the maps, and the number of
 * unseen fights is worked out from both.
 */
#include "src/app/data/BattleDataMgr.h"

#include <algorithm>

#include "common/Changes.h"
#include "common/Sums.h"
#include "gen/protocol/player.h"
#include "src/app/data/Player.h"
#include "src/app/Events.h"
#include "src/app/net/NetworkManager.h"
#include "src/framework/audio.h"

static constexpr int staged = -1;  // the tour's attack among the real ones
static void alarm() { audio::playSound("sound/city_underattack.wav"); }

BattleDataMgr::BattleDataMgr() {
  auto on = [this](auto event, auto handle) { eventMgr->addEventListener(event, this, handle, "battleDataMgr"); };
  on(onSCBatIngListResp, [this](const SCBatIngListResp& r) { initData(r); });
  on(onPushRallyCellChange, [this](const PushRallyCellChange& r) { rallyChange(r); });
  // Attacks and rallies are not emptied here, because their response carries bReset for that. The
  // reinforcement response merges by troop, so guests that left in the meantime would stay in the
  // map without this.
  auto begin = [this] { _reinfoceList.clear(); };  // some may have gone while the line was broken
  on(onSCUserData, begin);
  on(onSCWeakLoginData, begin);
  on(onSCGetReinforcementResp, [this](const SCGetReinforcementResp& r) {
    for (auto& guest : r.reinforcementinfo.vAliances) _reinfoceList[guest.nTroopId] = guest;
  });
  on(onSCPlayerInfoChange, [this](const SCPlayerInfoChange& push) {
    changes::each(push, [this](const ItemChangeItem& item) { change(item); });
  });
}

bool BattleDataMgr::isMe(int pid) const { return pid == player().pid; }
bool BattleDataMgr::isAgainstMe(const BattleIngRallyItem& rally) const {
  return std::ranges::any_of(rally.stDef.vUnit, [this](auto& unit) { return isMe(unit.nPid); });
}

// With bReset at 1 the response replaces what is known; otherwise it is merged in by id. Both
// events go out after both maps are filled, so a listener to either finds them complete.
void BattleDataMgr::initData(const SCBatIngListResp& r) {
  if (r.bReset == 1) {
    _containers.clear(), _rallyContainers.clear();
    _seenAttacks.clear(), _seenRallies.clear();
  }
  for (auto& attack : r.stInfo.vBattle) {
    _containers[attack._id] = attack;
    // A deletion leaves its id in the seen set. Erasing it here makes an attack count as unseen
    // whenever the server lists it, even if that id was shown before.
    _seenAttacks.erase(attack._id);
  }
  for (auto& rally : r.stInfo.vRally) {
    _rallyContainers[rally._id] = rally;
    _seenRallies.erase(rally._id);
  }
  // Looks at this response and not at the whole map, so a merge that brings nothing against the
  // player stays silent although an older attack is still under way.
  if (std::ranges::any_of(r.stInfo.vBattle, [this](auto& attack) { return isMe(attack.stDef.pid); })) alarm();
  eventMgr->sendMessage(REFRESH_ATTACKLIST);
  eventMgr->sendMessage(REFRESH_RALLY);
}

void BattleDataMgr::rallyChange(const PushRallyCellChange& push) {
  enum { added = 1, left, changed };
  auto found = _rallyContainers.find(push.nRallyID);
  // Any value of bAttk but 0 and 1 names no side, and nothing is edited then. The ship numbers
  // come as new totals, so they are taken over and not counted up from the units.
  if (found != _rallyContainers.end() && (push.bAttk == 0 || push.bAttk == 1)) {
    auto& side = push.bAttk ? found->second.stAttk : found->second.stDef;
    side.nCurShipNum = push.nCurShipNum;
    side.nMaxShipNum = push.nMaxShipNum;
    if (push.nChangeType == added) side.vUnit.push_back(push.stInfo);
    if (push.nChangeType == left) std::erase_if(side.vUnit, [&](auto& unit) { return unit.nTpID == push.nTpID; });
    if (push.nChangeType == changed)
      std::ranges::replace_if(
          side.vUnit, [&](auto& unit) { return unit.nTpID == push.nTpID; }, push.stInfo);
  }
  eventMgr->sendMessage(REFRESH_RALLY);
}

// For a reinforcement the troop's id comes in nChangeTo, while the other branches find their entry
// by nID. Deletions are tested first; what remains can only change a rally that is known.
void BattleDataMgr::change(const ItemChangeItem& change) {
  int id = change.nID;
  if (change.nType == REINFORCEMENT_DEL) _reinfoceList.erase(change.nChangeTo);
  else if (change.nType == BattleIngInfo_DEL) {
    _containers.erase(id);
    eventMgr->sendMessage(DELETE_ATTACKLIST);
  } else if (change.nType == BattleRallyInfo_DEL) {
    _rallyContainers.erase(id);
    eventMgr->sendMessage(REFRESH_RALLY);
  } else if (auto rally = _rallyContainers.find(id); rally != _rallyContainers.end())
    if (changes::apply(changes::rallyValues, rally->second, change.nType, change.nChangeTo))
      eventMgr->sendMessage(REFRESH_RALLY);
}

bool BattleDataMgr::isBeAttacking() const {
  return std::ranges::any_of(_containers, [this](auto& attack) { return isMe(attack.second.stDef.pid); }) ||
         std::ranges::any_of(_rallyContainers, [this](auto& rally) { return isAgainstMe(rally.second); });
}

// The pointer leads into the map and dies with the entry, so ask again by id after a server
// message instead of keeping it.
const BattleIngRallyItem* BattleDataMgr::rally(int id) const {
  auto found = _rallyContainers.find(id);
  return found == _rallyContainers.end() ? nullptr : &found->second;
}

const BattleIngRallyItem* BattleDataMgr::rallyWith(int troop) const {
  for (auto& [id, rally] : _rallyContainers)
    if (rally.nState == RALLYSTATE_GOOUT && std::ranges::count(rally.stAttk.vUnit, troop, &RallyIngUnit::nTpID))
      return &rally;
  return nullptr;
}

/// All its fleets as one.
static BattleIngItem attackOf(const BattleIngRallyItem& rally) {
  auto& side = rally.stAttk;
  // Sums by ship type over the fleets: 5 of type 3 in one and 2 in another become ships[3] = 7.
  // The protocol's pairs put the count first, the map has the type as its key.
  std::map<int, int> ships;
  for (auto& unit : side.vUnit)
    for (auto& [count, type] : unit.stShipInfo.vAttInfo) addTo(ships[type], count);
  // When no fleet lists its ships but the side's number is known, that number goes under type 0.
  // With nCurShipNum at 120 the attack shows one entry, 120 of type 0.
  if (ships.empty() && side.nCurShipNum) ships[0] = side.nCurShipNum;
  BattleIngItem attack{._id = rally._id,
                       .nStartTime = rally.nStartTime,
                       .nEndTime = rally.nEndTime,
                       .stAttk = {.pid = side.nLeaderPid,
                                  .nBasePos = side.nPos,
                                  .strName = side.strName,
                                  .nIconID = side.vUnit.empty() ? 1 : side.vUnit[0].nIconID},
                       .stDef = {.pid = rally.stDef.nLeaderPid, .nBasePos = rally.stDef.nPos}};
  // One group takes all the ships, which is why the loop below can use index 0. Without ships the
  // loop doesn't run and the list stays empty.
  if (!ships.empty()) attack.vAttInfo.emplace_back();
  for (auto& [type, count] : ships) attack.vAttInfo[0].stShipInfo.vAttInfo.push_back({count, type});
  return attack;
}

std::vector<BattleIngItem> BattleDataMgr::getBeAttackingData() const {
  std::vector<BattleIngItem> mine;
  for (auto& [id, attack] : _containers)
    if (isMe(attack.stDef.pid)) mine.push_back(attack);
  for (auto& [id, rally] : _rallyContainers)
    if (isAgainstMe(rally)) mine.push_back(attackOf(rally));
  return mine;
}

BattleDataMgr::Guests BattleDataMgr::getTotalReinfoceList() const {
  Guests all;
  for (auto& [troop, guest] : _reinfoceList)
    for (auto& ships : guest.forrcesInfo.vTroopForces)
      if (ships.nCount > 0) {
        addTo(all.total, ships.nCount);
        addTo(all.ships[ships.nExcelId], ships.nCount);
      }
  return all;
}

// Counts fights against others too, not just those against the player. Attacks and rallies have a
// set each, so an id seen in one list hides nothing in the other.
int BattleDataMgr::unseen() const {
  auto among = [](auto& list, auto& seen) {
    return std::ranges::count_if(list, [&](auto& entry) { return !seen.contains(entry.first); });
  };
  return int(among(_containers, _seenAttacks) + among(_rallyContainers, _seenRallies));
}
void BattleDataMgr::markSeen() {
  for (auto& [id, attack] : _containers) _seenAttacks.insert(id);
  for (auto& [id, rally] : _rallyContainers) _seenRallies.insert(id);
}

void BattleDataMgr::getBattleHistory(int skip, int count) const {
  networkManager->send2Socket(CSGetGBattleHistoryInfoReq{.nSkip = skip, .nCnt = count});
}
// Just asks. The rally stays in the map until the server reports its deletion.
void BattleDataMgr::cancelRally(int id) const { networkManager->send2Socket(CSRallyQuitReq{.nRallyID = id}); }

// The erase comes first for both values, so switching on twice starts a fresh entry and switching
// off without one does nothing. The player's pid in stDef makes isBeAttacking and
// getBeAttackingData count it like a real attack.
void BattleDataMgr::GuideAttack(bool on) {
  _containers.erase(staged);
  if (!on) return;
  _containers[staged] = {._id = staged, .dpid = player().pid, .stDef = {.pid = player().pid}};
  alarm();
}
