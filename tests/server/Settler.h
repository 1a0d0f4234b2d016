/*
 * Plays the game by sending requests to the server's rules and taking refusals as they come.
 * minute() goes three rounds of claiming rewards, harvesting, following the recommended quest and
 * hurrying work along, and then keepBusy() uses what is left. act() counts accepted requests in
 * acts. When work() is refused for lack of resources it sets saves, and keepBusy() then spends
 * nothing, so that the quest gets its turn first. No time passes in here: the caller has to move
 * the clock between the calls.
 */
#pragma once
#include "common/battle/Battle.h"
#include "common/Quests.h"
#include "gen/protocol/battle.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/items.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "gen/protocol/session.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/building_data_building_order.h"
#include "gen/tables/map_resource_data.h"
#include "gen/tables/ship_ship.h"
#include "gen/tables/task_task.h"
#include "gen/tables/technology_index.h"
#include "server/Fleets.h"
#include "tests/server/Play.h"

/// Plays as somebody does who follows the recommended quests and keeps the robots busy.
class Settler : public ServerPlay {
public:
  template <class R>
  bool act(const R& request) {
    bool done = ask(request) == Fine;
    acts += done;
    return done;
  }
  /// The second highest of a type, or a new one.
  void upgradeSecond(int type) {
    std::vector<std::pair<int, int>> all;  // level, place
    for (auto& place : tables::building_data_building_order)
      if (place.building_type == type) all.emplace_back(player().levelAt(place.id), place.id);
    std::ranges::sort(all, std::greater());
    // Sorted from the highest level down, so index 0, the highest, is left alone. With levels 9, 7
    // and 0 it tries the 7 first, and the 0 if that is refused.
    for (size_t i = 1; i < all.size(); i++)
      if (work(all[i].second)) return;
  }
  /// Brings a building closer to its next level; what that needs comes first.
  bool work(int pos) {
    // 0 stands for no place, when there is nothing to upgrade or no room to build.
    if (!pos) return false;
    auto refusal = ask(CSBudLevelUpReq{.nPos = firstStep(player(), pos)});
    // Once set, this stays until the next minute(), even if a later round succeeds.
    saves |= refusal == NoResources;
    acts += !refusal;
    return !refusal;
  }
  PlayerOnlineTaskStatus recommended() {
    // Makes the server tell the list of quests anew. The quest is returned as a copy, since the
    // next request clears what was heard.
    ask(CSPlayerLoginEndReq());
    auto* all = heard<SCPlayerTaskStatusResp>();
    for (auto& quest : all->taskStatusLst.vPlayerTask)
      if (quest.nTaskType == 1) return quest;
    return {};
  }
  void claimAll() {
    // Gives the first quest with status 1, or 0 when none is left, which ends the loop below. It
    // asks anew each time because a claim can change the list. A refused claim would come up again
    // for ever, so the assertion leaves the method.
    auto done = [this] {
      ask(CSPlayerLoginEndReq());
      auto all = heard<SCPlayerTaskStatusResp>()->taskStatusLst.vPlayerTask;
      auto quest = std::ranges::find(all, 1, &PlayerOnlineTaskStatus::nTaskStatus);
      return quest == all.end() ? 0 : quest->nCurrentTaskId;
    };
    while (int quest = done()) ASSERT_TRUE(act(CSPlayerGetRewardRep{.nTaskId = quest}));
  }
  void follow(const PlayerOnlineTaskStatus& status) {
    auto* quest = tables::task_task.find(status.nCurrentTaskId);
    if (!quest) return;
    switch (quest->Type) {
      case quests::Upgrade: work(highest(player(), quest->X)); break;
      case quests::UpgradeSecond: upgradeSecond(quest->X); break;
      case quests::Build: work(firstVacant(player(), quest->X)); break;
      case quests::Produce: {
        int pos = highest(player(), makerOf(quest->X));
        int most = std::ranges::find(data().stBuInfo.stProd.vItem, pos, &ProductBuItem::nPos)->nPdMax;
        // Asks for what is still missing, but no more than the dock takes at once: for 50 ships
        // with 20 made it is 30, or nPdMax if that is less.
        act(CSBdProduceReq{
            .nPos = pos, .nForceType = quest->X, .nProdValue = std::min(most, quest->Y - status.nCurrentValue)});
        break;
      }
      case quests::Research:
        // A level's id is the technology's times 100 plus the level: level 3 of technology 12 is
        // 1203. A refusal only goes uncounted, and the loop tries the next level.
        for (int level = 1; level <= quest->Y; level++) act(CSTechLevelupReq{.nID = quest->X * 100 + level});
        break;
      case quests::Hunt: march(Thing::Aliens, fleets::alienRow(quest->X)); break;
      case quests::Gather:
        // The + 1 keeps the number of ships above zero: 8 missing give 1 ship, 90 give 11.
        march(Thing::Resource, resourceOf(quest->X), (quest->Y - status.nCurrentValue) / 9 + 1);
        break;
      case quests::WinLevel:
        while (data().stDun.nCurDunID <= quest->X && fight()) {}
        break;
      case quests::Repair: repair(); break;
      default: ADD_FAILURE() << "nothing to do for " << quest->Title;
    }
  }
  /// As many of the damaged ships as he can pay for.
  void repair() {
    SRepairInfo damaged;
    for (auto& force : data().stForce.vForce)
      if (force.nInjured > 0) damaged.vShip.push_back({force.nExlID, force.nInjured});
    // After each refusal the counts are halved, rounding up: 10, 5, 3, 2, 1. They never fall to 0,
    // so the limit of 19 tries is what ends it when even one of each is too much.
    for (int part = 1; part < 20 && !damaged.vShip.empty() && !act(CSRepairReq{.stInfo = damaged}); part++)
      for (auto& ships : damaged.vShip) ships.nCnt = (ships.nCnt + 1) / 2;
  }
  /// Sends ships to the nearest of a kind: all, or so many.
  void march(Thing::Kind kind, int what, int most = INT32_MAX) {
    auto ships = shipsAtHome(player());
    // One march at a time: while a troop is out, no other is sent.
    if (ships.empty() || !data().stTroop.vTroop.empty()) return;
    Tile home(data().stBasic.nBasePos);
    auto things = sky(*world).things({home}, player().now());
    // Resource points are compared by their type in the table, other things by their own id.
    std::erase_if(things, [&](auto& thing) {
      auto* point = thing.kind == Thing::Resource ? tables::map_resource_data.find(thing.id) : nullptr;
      return thing.kind != kind || (point ? point->mapres_type : thing.id) != what;
    });
    if (things.empty()) return;
    CSTroopGoOutReq request{.nType = kind == Thing::Aliens ? TroopOutType_Mon : TroopOutType_Res};
    request.nTargetPos =
        std::ranges::min_element(things, {}, [&](auto& t) { return distance(t.tile, home); })->tile.position();
    int room = std::min(data().stBasic.nFMUnitLimit, most);
    // Fills the room in the order of the list: with room for 100 and ships of 70 and 60, it takes
    // 70 and 30. Once the room is 0, the remaining kinds are left out.
    for (auto [id, count] : ships)
      if (int taken = std::min(count, room)) request.stFM.vTroop.push_back({id, taken}), room -= taken;
    act(request);
  }
  /// The next level of the campaign, with all ships or with those classes that win there.
  bool fight() {
    if (!data().stTroop.vTroop.empty()) return false;  // they are out
    int room = data().stBasic.nFMUnitLimit, level = data().stDun.nCurDunID;
    auto best = fleets::best(shipsAtHome(player()), room, battle::slots);
    Formation fleet;
    constexpr int all = 0b1111;  // a bit for each class
    // Counts down from 1111, all classes, over 1110, which leaves out Job 1, to 0001, and stops at
    // the first choice that is sure to win.
    for (int classes = all; classes > 0; classes--) {
      fleet.vTroop.clear();
      for (auto [id, count] : best)
        if (classes >> (tables::ship_ship.find(id)->Job - 1) & 1) fleet.vTroop.push_back({id, count});
      if (battle::surelyWins(pid, fleet, level, room)) break;
    }
    if (!act(CSOpenDungeonReq{.stFM = fleet, .nDunID = level})) return false;
    // Has to be read before the report goes out, since each request clears what was heard.
    EXPECT_TRUE(heard<SCOpenDungeonResp>()->stResult.nSrvWin) << "level " << level << " is lost";
    return act(CSReportDunResultReq{.nDunID = level, .bWin = 1});
  }
  /// Finishes what is free, and uses the speed-ups for the recommended work.
  void hurry() {
    // A copy, because the requests below can change the player's countdowns during the loop.
    auto running = player().countdowns;
    for (auto& work : running) {
      int64_t left = work.end() - player().now();
      if (work.over) {
        if (work.kind == Train) act(CSBdRejoinReq{.nPos = work.pos});
        continue;
      }
      // Level 0 means the building is only just being put up, and that is left to run its time.
      if (work.kind == Upgrade && player().levelAt(work.pos) && left <= 300)
        act(CSUseGoldspeedToolReq{.nCDID = work.id});
      if (work.kind == server::Research && left > 600) {
        // Each kind he owns is spent whole on this one piece of research.
        for (int item : {12401, 12402, 12101})
          if (player().items(item))
            act(CSUseSpeedToolReq{.nCDID = work.id, .nItemID = item, .nCnt = player().items(item)});
      }
    }
  }
  void collect() {
    for (auto& mine : data().stBuInfo.stRes.vItem)
      if (auto* filling = player().countdown(mine.nPdCDID);
          filling && (player().now() - filling->start) * 5 > filling->seconds)
        act(CSHavestResReq{.nPos = mine.nPos});
  }
  /// Whatever else waits for somebody: robots, docks, the Academy, the Airdrop Platform, rescue missions.
  void keepBusy() {
    if (saves) return;
    for (auto& place : tables::building_data_building_order) {
      auto& basic = data().stBasic;
      // Ends when the first slot is busy and the second is busy too or has no nBaseCD. Looked up
      // anew for each place, because an accepted request can fill a slot.
      if (basic.stBuildPos1.nFunCD && (basic.stBuildPos2.nFunCD || !basic.stBuildPos2.nBaseCD)) break;
      if (player().levelAt(place.id) < player().baseLevel()) act(CSBudLevelUpReq{.nPos = place.id});
    }
    constexpr int reserve = 20000, few = 20;
    // What is lower must stay free for its next level.
    auto raised = [&](int pos) { return player().levelAt(pos) >= player().baseLevel(); };
    bool rich = std::min(player().has(GAME_RESOURCE_TYPE_CRYSTAL), player().has(GAME_RESOURCE_TYPE_ELEC)) > reserve;
    // Copied, since an accepted request can change the list. The tiers are tried from 8 down, and
    // the first one the server accepts ends the search for this dock.
    for (auto& dock : std::vector(data().stBuInfo.stProd.vItem))
      if (rich && raised(dock.nPos) && isDock(player().typeAt(dock.nPos)))
        for (int tier = 8; tier >= 1; tier--)
          if (act(CSBdProduceReq{
                  .nPos = dock.nPos, .nForceType = shipOf(player().typeAt(dock.nPos), tier), .nProdValue = few}))
            break;
    if (!data().stTech.nCurUnit && raised(AcademyPlace)) {
      // Offers the next level of each technology in the table's order until one is accepted;
      // nCurUnit has shown that none is under way.
      for (auto& technology : tables::technology_index)
        if (act(CSTechLevelupReq{.nID = technology.id * 100 + player().knownLevel(technology.id) + 1})) break;
    }
    // Changes between types 1 and 2, depending on whether acts is even or odd.
    if (data().stWishingWellIInfo.wishingWellUseInfo.nFreeWishNums) act(CSWishingWellReq{.nType = 1 + acts % 2});
    for (auto& mission : std::vector(data().stRescue.vRescure))
      for (int what : {2, 1}) act(CSRescueReq{.nExcelId = mission.nId, .nPos = mission.nPos, .nReqType = what});
  }
  // Tiers lie 10 apart and docks 1: tier 3 of the dock after InterceptorDock is 90000001 + 20 + 1
  // = 90000022.
  static int shipOf(int dock, int tier) { return 90000001 + 10 * (tier - 1) + dock - InterceptorDock; }

  void minute() {
    acts = 0;
    saves = false;
    // Several rounds, because what one of them finishes can be claimed and followed up in the
    // next.
    for (int i = 0; i < 3; i++) {
      claimAll();
      collect();
      follow(recommended());
      hurry();
    }
    keepBusy();
  }

  int acts = 0;        // that the server has accepted
  bool saves = false;  // for what the quests ask for
};
