/*
 * Checks that the client and the server agree. A long game compares what the client has learnt
 * from changes with what a fresh login tells it, first for the player and then for his alliance.
 * The other tests compare what the client works out by itself, such as a mine's yield and the
 * price of an upgrade, with what the server then does. The last one covers a price that rises by a
 * loss the player hasn't yet heard of.
 */
#include "common/QuestPlaces.h"
#include "common/Quests.h"
#include "gen/protocol/alliance.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/items.h"
#include "gen/protocol/session.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/building_data_building_data.h"
#include "gen/tables/building_data_building_order.h"
#include "gen/tables/technology_data.h"
#include "server/Prices.h"
#include "src/app/GlobalVar.h"
#include "src/app/util/Prices.h"
#include "tests/server/ClientStore.h"

/// GO leads to where the server expects him.
static void expectOnePlaceForEachQuest(const BaseView& server, const BaseView& client) {
  // Asks the same function once with the server's view of the base and once with the client's, so
  // a difference comes from the data and not from the rule.
  for (auto& quest : tables::task_task)
    if (quests::isRecommended(quest.id)) {
      EXPECT_EQ(quests::placeInBase(server, quest.Type, quest.X), quests::placeInBase(client, quest.Type, quest.X))
          << quest.Title;
    }
}

TEST_F(Told, changesTellWhatANewLoginTells) {
  auto& all = player().data.stData;
  // Covers 26 hours, by single minutes for the first two and by four after that. Both steps divide
  // 20 and 60, so none of the checks on these multiples below is skipped.
  for (int minute = 0, step; minute < 26 * 60; minute += step) {
    step = minute < 120 ? 1 : 4;
    Settler::minute();
    if (minute == 60) build(AirdropPlace, 1);
    if (minute % 20 == 0) {
      for (int resource = 0; resource < 4; resource++) ask(CSWishingWellReq{.nType = resource});
      ask(CSOnlineRewardGetReq{.nCount = all.stOnlineRI.nCounts});
      // Changes between the two products: minutes 0, 40 and 80 take P99, minutes 20, 60 and 100
      // take C700.
      ask(CSGooglePlayFahuoReq{.productID = minute % 40 ? "C700" : "P99"});
      ask(CSMulativePurchaseBoxOpenReq{.nBoxID = all.stBasic.nMulativePurchaseBoxOpened + 1});
      ask(CSSMShopBuyReq{.nID = minute / 20 % 4 + 1});
      // These loops go over copies, because an accepted request may change the very list that it
      // was taken from. The answers are not looked at here, only at the end of the test.
      for (auto& mission : std::vector(all.stRescue.vRescure))
        for (int act : {2, 1}) ask(CSRescueReq{.nExcelId = mission.nId, .nPos = mission.nPos, .nReqType = act});
      for (auto& item : std::vector(player().data.stItem.vItems)) ask(CSUseItemReq{.nItemID = item.nItemID, .nCnt = 1});
      for (auto& ship : std::vector(all.stForce.vForce))
        if (ship.nInjured)
          ask(CSRepairReq{.stInfo = {{{ship.nExlID, 1}}}}), ask(CSRepairDirectReq{.stInfo = {{{ship.nExlID, 1}}}});
      ask(CSResBoostReq{.nBldPos = minute / 20 % 10 + 1});
      change([](Player& player) { player.data.stData.stWallStatusInfo.nDefValue /= 2; });
      ask(CSRepairWallDefenceReq());
      ask(CSFlushSMShopReq()), ask(CSRescueFlashReq());
      ask(CSBldDirectLevelupReq{.nPos = 33}), ask(CSBuyBldPosReq{.nDay = 2});
      ask(CSDailyTaskRewardReq{.nExcelId = minute / 20 % 8 + 1});
      for (auto& day : std::vector(all.stSevenDR.vRewards)) ask(CSSevenDayRewardReq{.nId = day.nId});
    }
    store.update(60 * step);
    pass(60 * step);
    if (minute % 60) continue;
    expectOnePlaceForEachQuest(player(), *store._buildMgr);
    // Has to be written down before the login, which replaces what the client knows.
    auto heard = known();
    login();
    for (auto& difference : nlohmann::json::diff(heard, known())) {
      // A path that only the new login has told is not in the older record, and null is printed in
      // its place.
      nlohmann::json::json_pointer path(difference["path"].get<std::string>());
      ADD_FAILURE() << "minute " << minute << " " << difference << " was "
                    << (heard.contains(path) ? heard[path] : nlohmann::json());
    }
    if (HasFailure()) return;
  }
  // A request that is refused each time changes nothing, and the comparison above would pass
  // without having tested it. So each of these must have been accepted at least once.
  for (auto* name :
       {"CSBudLevelUpReq",       "CSBldDirectLevelupReq",  "CSBuyBldPosReq",       "CSBdProduceReq",
        "CSBdRejoinReq",         "CSHavestResReq",         "CSResBoostReq",        "CSRepairReq",
        "CSRepairDirectReq",     "CSRepairWallDefenceReq", "CSTechLevelupReq",     "CSUseSpeedToolReq",
        "CSUseGoldspeedToolReq", "CSWishingWellReq",       "CSRescueReq",          "CSRescueFlashReq",
        "CSUseItemReq",          "CSSMShopBuyReq",         "CSFlushSMShopReq",     "CSGooglePlayFahuoReq",
        "CSPlayerGetRewardRep",  "CSDailyTaskRewardReq",   "CSOnlineRewardGetReq", "CSMulativePurchaseBoxOpenReq",
        "CSSevenDayRewardReq"})
    EXPECT_TRUE(accepted.contains(name)) << name << " was refused each time";
}

/// The upgrade's promise is what the mine then brings.
TEST_F(Told, minesBringWhatTheirUpgradeHasPromised) {
  constexpr int crystalRefine = 101;
  // The technology is there so that the bonus is part of the sum too, and not only the mine's own
  // yield.
  change([](Player& player) { player.data.stData.stTech.vTech.push_back({.nUnit = crystalRefine, .nLevel = 1}); });
  auto& base = *store._buildMgr;
  for (int level : {1, 2, 9, 20, 30}) {
    build(FirstMinePlace, level);
    auto& mine = *base.slot(FirstMinePlace);
    auto& record = base.resBuildInfo.at(FirstMinePlace);
    int now = record.nResSpeed + record.nResBnsSpeed;
    EXPECT_EQ(base.madeAnHour(mine, *mine.buildingData), now) << level;
    // At the highest level there is no next row, and so no promise to check.
    if (!mine.nextLvbuildingData) continue;
    // Must be worked out before the upgrade, since the next row is another one afterwards.
    int promised = base.madeAnHour(mine, *mine.nextLvbuildingData);
    build(FirstMinePlace, level + 1);
    EXPECT_EQ(record.nResSpeed + record.nResBnsSpeed, promised) << level;
    EXPECT_GT(promised, now);
  }
}

TEST_F(Told, allianceIsKnownAsWellByItsChanges) {
  rich();
  ask(CSPlayerLoginEndReq{.nOk = 1});
  ASSERT_EQ(ask(CSCreateGangReq{.sName = "Together", .strDeclare = "Hello"}), Fine);
  // Gives the client's view of the alliance, with technologies and calls for help keyed by id. The
  // technologies are taken from the client's own list, so the raw ones are erased from the record.
  auto knownOf = [] {
    nlohmann::json json{{"own", nlohmann::json::parse(toJson(unionMgr->_ganginfo))}};
    json["own"].erase("stTech"), json["own"].erase("nKillEnemy");
    for (auto& [id, technology] : unionMgr->_stTechInfo)
      json["technologies"][std::to_string(id)] = toJson(technology.netdata);
    for (auto& [id, request] : unionMgr->_gangCDLIst) json["help"][std::to_string(id)] = toJson(request);
    auto summary = *unionMgr->mine();
    summary.nFP = 0;  // told when somebody looks
    json["summary"] = nlohmann::json::parse(toJson(summary));
    return json;
  };
  ask(CSGetGangInfoReq{.nGangID = player().basic().nGangID});
  for (int hour = 0; hour < 40; hour++) {
    // Many of these requests may be refused, and none is checked. What matters is only that the
    // client has followed whatever did change.
    for (int technology : {101, 103, 104}) ask(CSTechGongxianReq{.UnitID = technology, .nPos = 1 + hour % 3});
    ask(CSGangTechLevelUpReq{.UnitID = 101});
    ask(CSBudLevelUpReq{.nPos = 26 + hour % 15});
    for (auto& work : std::vector(player().countdowns)) ask(CSGangCDAddHelpReq{.nCDID = work.id});
    if (hour % 7 == 0) ask(CSGangCDDoHelpReq{.nCDID = 0});
    if (hour == 9) ask(CSGangMgrModifyNoticeReq{.sNotice = "AB1", .nType = GangMgrModifyNotice_TYPE_GNickname});
    if (hour == 12) ask(CSSetGangCareerReq{.pid = player().pid, .nCareerType = 3});
    if (hour == 15) ask(CSModifyGangJoinConReq{.nFp = 10, .nCommandLevel = 3, .bTurnOnJoinCond = 1, .nType = 2});
    pass(3600);
    change([](Player&) {});
    auto heard = knownOf();
    ask(CSPlayerLoginEndReq{.nOk = 1});
    // Two equal records give an empty list of differences, and a failure prints the differences
    // themselves.
    EXPECT_EQ(nlohmann::json::diff(heard, knownOf()).dump(), "[]") << "hour " << hour;
    if (HasFailure()) return;
  }
}

TEST_F(Told, chargesWhatTheClientShows) {
  GlobalVar->initParamsClient();
  for (auto& place : tables::building_data_building_order) build(place.id, 30);
  change([](Player& player) { player.data.stData.stTech.vTech = {{301, 5}}; });  // they shorten some times
  int last = 0, tried = 0;
  // Fills up nRMB before each request and returns how much of it is gone, or 0 if the request is
  // refused. Only accepted ones count as tried.
  auto charged = [&](auto request) {
    change([](Player& player) { player.basic().nRMB = 100'000'000; });
    if (ask(request)) return 0;
    tried++;
    return 100'000'000 - player().basic().nRMB;
  };
  for (auto& row : tables::building_data_building_data) {
    // Keeps the last place that has the row's type. If no place has it, the value is still that of
    // an earlier row, and the check of the type below skips the row.
    for (auto& place : tables::building_data_building_order)
      if (place.building_type == row.building_type) last = place.id;
    // Tries only every fifth level, that is 2, 7, 12 and so on.
    if (player().typeAt(last) != row.building_type || row.building_lv % 5 != 2) continue;
    // Starts one level lower, so that the upgrade leads to just this row. Afterwards the place
    // goes back to 30, as the following rows expect it.
    build(last, row.building_lv - 1);
    int shown = utils::computeCostTime(row);
    EXPECT_EQ(charged(CSBldDirectLevelupReq{.nPos = last}), shown) << "building " << row.id;
    build(last, 30);
  }
  for (auto& row : tables::technology_data) {
    int shown = utils::computeTechCostTime(row);
    // A refused technology gives 0 and is passed over, unlike a building above, where a refusal
    // fails unless the price shown is 0 as well.
    if (int price = charged(CSTechLevelupReq{.nID = row.id, .bRMB = 1})) {
      EXPECT_EQ(price, shown) << "technology " << row.id;
    }
  }
  // Guards against a test that passes because nearly all requests were refused.
  EXPECT_GT(tried, 300);
}

TEST_F(Told, chargesNoMoreThanWasAgreedToBeforeARaid) {
  // Puts the centre back to level 0 and refills the stores, and only then takes the loss, which
  // the refilling would otherwise make good. The seconds are the time he has to hear of it before
  // he asks for the upgrade.
  auto upgradeAfter = [this](int32_t loss, double seconds) {
    build(CentrePlace, 0);
    rich();
    change([&](Player& player) { takeUnasked(player, {loss, loss, loss, loss}); });
    pass(seconds);
    return ask(CSBldDirectLevelupReq{.nPos = CentrePlace});
  };
  EXPECT_EQ(upgradeAfter(1, 0), Fine) << "that changed no price";
  // The same loss is refused at once and accepted two seconds later, so it is the time since the
  // loss that decides, not its size.
  EXPECT_EQ(upgradeAfter(INT32_MAX, 0), NotNow);
  EXPECT_EQ(upgradeAfter(INT32_MAX, 2), Fine) << "he has heard of it";
  build(CentrePlace, 0);
  change([](Player& player) { takeUnasked(player, {0, 0, INT32_MAX, 0}); });
  EXPECT_EQ(ask(CSBldDirectLevelupReq{.nPos = CentrePlace}), Fine) << "there was nothing to take";
}
