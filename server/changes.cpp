/*
 * Compares a player as he stood before a turn with how he stands after it, and turns what differs
 * into packets for his client. `changes` fills one `Differences`, whose methods take an area of
 * the player each and append to shared lists. Single values gather in one list, while new
 * countdowns and departing fleets are kept apart because they travel whole. Tables of change types
 * and member pointers drive much of the comparing; the rest is matched by hand. Neither state is
 * altered, and packets are built only at the end, in a fixed order.
 */
#include "common/Changes.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "server/Player.h"

namespace server {

using namespace ::changes;

// Tells progress as seconds elapsed, not as a start time. A countdown of 600 seconds begun at 1000
// shows 250 at 1250, 0 before its start and 600 from 1600 on; one that is over shows its full
// length whatever the time. The length must not be negative, or the clamp has no valid range. Kind
// and position share one number: kind 3 at position 12 gives 30012, so positions have to stay
// below 10000 to be told apart.
CDItem record(const Countdown& countdown, int64_t now) {
  return {._id = countdown.id,
          .nFunPos = countdown.kind * 10000 + countdown.pos,
          .nCurFinTime = int32_t(countdown.over ? countdown.seconds
                                                : std::clamp<int64_t>(now - countdown.start, 0, countdown.seconds)),
          .nAllTime = countdown.seconds,
          .nAskedHelp = countdown.askedHelp};
}

namespace {

/// Tells each value that differs.
template <class R, size_t n, class F>
void compare(const Carried<R> (&values)[n], const R& before, const R& after, F change) {
  // What is passed on is the new value itself, not by how much it has changed.
  for (auto& [type, value] : values)
    if (before.*value != after.*value) change(type, after.*value);
}
/// Each of a list with its counterpart, which is blank for a new one. `id` tells them apart.
template <class R, class F>
void pairs(const std::vector<R>& before, const std::vector<R>& after, int32_t R::*id, F visit) {
  // A blank has only its id set, so a new entry tells just the values that differ from their
  // defaults. Order in the list does not matter, but ids must be unique: of duplicates in
  // `before`, only the first is ever matched. Entries that have vanished are not visited here;
  // `gone` finds those.
  for (auto& now : after) {
    auto was = std::ranges::find(before, now.*id, id);
    if (was != before.end()) visit(*was, now);
    else {
      R blank;
      blank.*id = now.*id;
      visit(blank, now);
    }
  }
}
template <class R, class F>
void gone(const std::vector<R>& before, const std::vector<R>& after, int32_t R::*id, F visit) {
  for (auto& was : before)
    if (std::ranges::find(after, was.*id, id) == after.end()) visit(was);
}

/// What has become of a player, as the records that tell his client.
struct Differences {
  // Must be the time of the turn, since elapsed times of countdowns and fleets are reckoned from
  // it.
  int64_t now;
  SCPlayerInfoChange list;
  SCCDData started{.nDataType = 1};
  // Copies, because their times are rewritten for the client while the player keeps his own.
  std::vector<Troop> left;  // home in this turn

  void online(int32_t type, int32_t value) { list.vOnlines.push_back({type, value}); }
  auto online() {
    return [this](int32_t type, int32_t value) { online(type, value); };
  }
  // Binds the id by value, so that the result fits wherever `compare` wants a function of type and
  // value. It also holds `this` and must not outlive the object.
  auto item(int32_t id) {
    return [this, id](int32_t type, int32_t value) { list.vItems.push_back({type, id, value}); };
  }

  void ofCountdowns(const std::vector<Countdown>& before, const std::vector<Countdown>& after) {
    // Asked in both loops: a hidden countdown is neither announced when it starts nor deleted when
    // it goes. One that starts and ends within the same turn stands in neither list and goes
    // untold.
    auto shown = [](auto& c) { return c.kind < Hidden; };
    for (auto& c : after) {
      if (!shown(c)) continue;
      auto was = std::ranges::find(before, c.id, &Countdown::id);
      auto change = [&](int32_t type, int32_t value) { list.vCDs.push_back({c.id, type, value}); };
      if (was == before.end()) started.stCD.vCDs.push_back(record(c, now));
      else {
        if (was->seconds != c.seconds) change(CD_CHANGE_FINTIME, c.seconds);
        // Time merely passing sends nothing. If a speed-up moves the start from 1000 to 900, the
        // client hears at 1250 that 350 seconds are done.
        if (was->start != c.start || was->over != c.over) change(CD_CHANGE_CRUTIME, record(c, now).nCurFinTime);
        if (was->askedHelp != c.askedHelp) change(CD_CHANGE_AskedHelpE, c.askedHelp);
      }
    }
    for (auto& c : before)
      if (shown(c) && std::ranges::find(after, c.id, &Countdown::id) == after.end())
        list.vCDs.push_back({c.id, CD_CHANGE_DEL, 0});
  }

  void ofCommander(const PlayerData& a, const PlayerData& b) {
    compare(basicValues, a.stBasic, b.stBasic, online());
    compare(queueValues, a.stBasic.stBuildPos1, b.stBasic.stBuildPos1, item(1));
    compare(queueValues, a.stBasic.stBuildPos2, b.stBasic.stBuildPos2, item(2));
    auto &stocks = a.stResouce.vRes, &stocksNow = b.stResouce.vRes;
    // Lists may differ in length between the states, so the shortest sets the bound; entries
    // beyond it are not compared.
    for (size_t type = 0; type < std::min({std::size(resourceValues), stocks.size(), stocksNow.size()}); type++)
      compare(resourceValues[type], stocks[type], stocksNow[type], online());
    for (size_t kind = 0; kind < std::min(a.stLevelup.vItem.size(), b.stLevelup.vItem.size()); kind++)
      compare(levelValues, a.stLevelup.vItem[kind], b.stLevelup.vItem[kind], [&](int32_t type, int32_t value) {
        // The index in the list is what tells the client which level is meant.
        list.vLevelDatas.push_back({int32_t(kind), type, value});
      });
    compare(wallValues, a.stWallStatusInfo, b.stWallStatusInfo, online());
    compare(giftValues, a.stOnlineRI, b.stOnlineRI, online());
    if (a.stDun.nCurDunID != b.stDun.nCurDunID) online(PlayInfoChange_CurDunID, b.stDun.nCurDunID);
    pairs(a.stDun.vDuns, b.stDun.vDuns, &DunObj::nID, [&](auto& was, auto& is) {
      if (was.nStar != is.nStar) item(is.nID)(DUNGEON_CHANGE_STAR, is.nStar);
    });
  }

  void ofBase(const PlayerData& a, const PlayerData& b) {
    // Position 0 is left out, and the index serves as the building's id.
    for (size_t pos = 1; pos < std::min(a.stBuilding.vItem.size(), b.stBuilding.vItem.size()); pos++)
      compare(buildingValues, a.stBuilding.vItem[pos], b.stBuilding.vItem[pos], item(int32_t(pos)));
    pairs(a.stBuInfo.stRes.vItem, b.stBuInfo.stRes.vItem, &ResBuItem::nPos,
          [&](auto& was, auto& is) { compare(mineValues, was, is, item(is.nPos)); });
    pairs(a.stBuInfo.stProd.vItem, b.stBuInfo.stProd.vItem, &ProductBuItem::nPos,
          [&](auto& was, auto& is) { compare(productionValues, was, is, item(is.nPos)); });
    pairs(a.stBuInfo.stRepair.vItem, b.stBuInfo.stRepair.vItem, &RepairBuItem::nPos,
          [&](auto& was, auto& is) { compare(repairValues, was, is, item(is.nPos)); });

    if (a.stTech.nCurUnit != b.stTech.nCurUnit) online(CUR_TECH_UNIT_ID, b.stTech.nCurUnit);
    pairs(a.stTech.vTech, b.stTech.vTech, &TechItem::nUnit, [&](auto& was, auto& is) {
      if (was.nLevel != is.nLevel) item(is.nUnit)(TECH_LEVEL_CHANGE, is.nLevel);
    });
    pairs(a.stCityBuf.vBuf, b.stCityBuf.vBuf, &CityBuffItem::nID, [&](auto& was, auto& is) {
      // A buff that is already there but gets another `nCdID` is told in the same way as a new
      // one.
      if (was.nCdID != is.nCdID) item(is.nID)(CITYBUF_ADD, is.nCdID);
    });
    gone(a.stCityBuf.vBuf, b.stCityBuf.vBuf, &CityBuffItem::nID, [&](auto& was) { item(was.nID)(CITYBUF_DEL, 0); });
  }

  void ofShips(const PlayerData& a, const PlayerData& b) {
    pairs(a.stForce.vForce, b.stForce.vForce, &ForceUnit::nExlID, [&](auto& was, auto& is) {
      compare(forceValues, was, is, [&](int32_t type, int32_t value) {
        list.vForce.push_back({is.nExlID, type, value});
      });
    });
    pairs(a.stTrap.vTrap, b.stTrap.vTrap, &TrapItem::nID, [&](auto& was, auto& is) {
      compare(trapValues, was, is, [&](int32_t type, int32_t value) { list.vForce.push_back({is.nID, type, value}); });
    });
  }

  void ofFleets(const std::vector<Troop>& before, const std::vector<Troop>& after) {
    // What a fleet has done of its way is kept as the time when it began.
    pairs(before, after, &Troop::nID, [&](auto& was, auto& is) {
      // A fleet whose earlier state was 0, a new entry's blank included if that is its default, is
      // sent whole, so comparing its values would only tell them twice.
      if (!was.nState) {
        left.push_back(is);
        // Turns the start time into time under way: begun at 4700, it shows 300 at 5000.
        left.back().nCurTime = int32_t(now) - is.nCurTime;
        return;
      }
      compare(troopValues, was, is, [&](int32_t type, int32_t value) {
        list.vTroop.push_back({is.nID, type, 0, type == TROOP_CHANGE_CurTime ? int32_t(now) - value : value});
      });
      // Ship counts are numbered from 1 in the third field, which is 0 for values that concern the
      // whole fleet.
      for (size_t i = 0; i < std::min(was.stFM.vTroop.size(), is.stFM.vTroop.size()); i++)
        if (int32_t count = is.stFM.vTroop[i].nCount; count != was.stFM.vTroop[i].nCount)
          list.vTroop.push_back({is.nID, TROOP_CHANGE_COUNT, int32_t(i) + 1, count});
    });
    gone(before, after, &Troop::nID, [&](auto& was) { list.vTroop.push_back({was.nID, TROOP_CHANGE_DEL}); });
  }

  void ofWishes(const SWishingWellIInfo& before, const SWishingWellIInfo& after) {
    compare(wishValues, before.wishingWellUseInfo, after.wishingWellUseInfo, online());
    auto &rewards = before.vWishingWellItemBaseInfo, &rewardsNow = after.vWishingWellItemBaseInfo;
    // The index is the item's id here, counted from 0.
    for (size_t type = 0; type < std::min(rewards.size(), rewardsNow.size()); type++)
      compare(wishRewardValues, rewards[type], rewardsNow[type], item(int32_t(type)));
  }

  void ofMissions(const PlayerData& a, const PlayerData& b) {
    auto &daily = a.stDaily, &dailyNow = b.stDaily;
    pairs(daily.taskInfo.vTask, dailyNow.taskInfo.vTask, &DailyTaskItem::nExlID, [&](auto& was, auto& is) {
      if (was.nCur != is.nCur) item(is.nExlID)(DAILY_TASK_TASK_NUMS_CHANGE, is.nCur);
    });
    pairs(daily.taskRewardInfo.vRewardState, dailyNow.taskRewardInfo.vRewardState, &DailyTaskRewardItem::nExlID,
          [&](auto& was, auto& is) {
            if (was.nState != is.nState) item(is.nExlID)(DAILY_TASK_REWARD_STATE_CHANGE, is.nState);
          });
    if (daily.nScore != dailyNow.nScore) online(DAILY_TASK_SCORE_CHANGE, dailyNow.nScore);

    auto &rescue = a.stRescue, &rescueNow = b.stRescue;
    compare(rescueValues, rescue, rescueNow, online());
    pairs(rescue.vRescure, rescueNow.vRescure, &RescuemissionItem::nPos, [&](auto& was, auto& is) {
      if (was.nState != is.nState) item(is.nPos)(RESCUE_MISSION_STATE_CHANGED, is.nState);
    });
    // A mission that has left the list is told as a last state, where other lists send a deletion.
    gone(rescue.vRescure, rescueNow.vRescure, &RescuemissionItem::nPos,
         [&](auto& was) { item(was.nPos)(RESCUE_MISSION_STATE_CHANGED, rescueCollected); });
  }

  void ofShop(const RmbShop& shop, const RmbShop& shopNow) {
    pairs(shop.vPkg, shopNow.vPkg, &RMBShopPkgItem::nExlID, [&](auto& was, auto& is) {
      if (was.nCanBuyCnt != is.nCanBuyCnt) item(is.nExlID)(RMBSHOP_PKG_LEFTCANBUY, is.nCanBuyCnt);
    });
    gone(shop.vPkg, shopNow.vPkg, &RMBShopPkgItem::nExlID, [&](auto& was) { item(was.nExlID)(RMBSHOP_PKG_DEL, 0); });
    pairs(shop.vSell, shopNow.vSell, &RMBShopSellItem::nExlID, [&](auto& was, auto& is) {
      if (was.nBuyed != is.nBuyed) item(is.nExlID)(RMBSHOP_SELL_nBuyed, is.nBuyed);
    });
    // Belongs to the shop as a whole, hence the id 0.
    if (shop.nTuijian != shopNow.nTuijian) item(0)(RMBSHOP_TUIJIANID, shopNow.nTuijian);
  }

  void ofBag(const std::vector<itemData>& before, const std::vector<itemData>& after) {
    pairs(before, after, &itemData::nItemID, [&](auto& was, auto& is) {
      if (was.nCnt != is.nCnt) item(is.nItemID)(ITEM_CHANGE_COUNT, is.nCnt);
    });
    // An item that stays in the bag with a count of 0 is told as a count; only one that is no
    // longer listed is deleted.
    gone(before, after, &itemData::nItemID, [&](auto& was) { item(was.nItemID)(ITEM_CHANGE_DEL, 0); });
  }
};

// An empty list counts as level 0. One that is not empty must reach the index `LEVEUP_TYPE_LEVEL`.
int levelOf(const PlayerState& player) {
  auto& all = player.data.stData.stLevelup.vItem;
  return all.empty() ? 0 : all[LEVEUP_TYPE_LEVEL].nLevel;
}

}  // namespace

std::vector<Packet> changes(const PlayerState& before, const PlayerState& after, int64_t now) {
  Differences found{.now = now};
  if (before.countdowns != after.countdowns) found.ofCountdowns(before.countdowns, after.countdowns);
  // Comparing the whole first spares the walk through all areas when only countdowns have changed.
  if (before.data != after.data) {
    auto &a = before.data.stData, &b = after.data.stData;
    found.ofCommander(a, b);
    found.ofBase(a, b);
    found.ofShips(a, b);
    found.ofFleets(a.stTroop.vTroop, b.stTroop.vTroop);
    found.ofWishes(a.stWishingWellIInfo, b.stWishingWellIInfo);
    found.ofMissions(a, b);
    found.ofShop(a.stShop, b.stShop);
    found.ofBag(before.data.stItem.vItems, after.data.stItem.vItems);
  }

  std::vector<Packet> packets;
  if (!found.started.stCD.vCDs.empty()) packets.emplace_back(std::move(found.started));
  // Only the levels in between get a packet of their own. From 3 to 6 these are 4 and 5, while 6
  // comes with the list below; a rise by one, or a fall, adds none.
  for (int level = levelOf(before) + 1; level < levelOf(after); level++)  // each that it hears of is celebrated
    packets.emplace_back(SCPlayerInfoChange{.vLevelDatas = {{LEVEUP_TYPE_LEVEL, LEVEL_CHANGE_LEVEL, level}}});
  // A list still equal to a fresh one has nothing to tell and is not sent.
  if (found.list != SCPlayerInfoChange()) packets.emplace_back(std::move(found.list));
  for (auto& troop : found.left) packets.emplace_back(SCPushAddTroop{.stTroop = std::move(troop)});
  // May be empty; `World::keep` then sends nothing unless the player has other words waiting.
  return packets;
}

}  // namespace server
