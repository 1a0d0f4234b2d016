/*
 * Loads a small base into the player store and checks how server messages, passing time and odd
 * numbers change it. The fixture hands snapshot() to initPlayerData before each test body. From
 * there most tests push changes through networkManager and read the result from the store's
 * managers or from the events told; others call serverTime or update directly. The store comes
 * from a global function, so loading must replace what was there before.
 */
#include "gen/protocol/changes.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/ItemMgr.h"
#include "tests/Client.h"

/// A small base: command centre 3, one crystal mine, a dock, and what they run.
static SCUserData snapshot() {
  SCUserData data;
  auto& player = data.stData;
  // The country is one without a flag, to see what takes its place. With nTroopOutNum at 1, a
  // single fleet on its way uses up all that may be out.
  player.stBasic = {.country = "XX",
                    .pid = 7,
                    .nBasePos = 1230045,
                    .nRMB = 100,
                    .nTimeStamp = int32_t(gameClock().unixTime()),
                    .nTroopOutNum = 1};
  player.stResouce.vRes = {{0}, {5000}, {5000}, {0}};
  player.stLevelup.vItem.resize(2);
  // The index is the building's place, so the vector must have its size before places 26 and 1 are
  // written. The places not set stay at their default level.
  player.stBuilding.vItem.resize(52);
  player.stBuilding.vItem[26].nLevel = 3;
  player.stBuilding.vItem[1].nLevel = 1;
  // Ties the mine at place 1 to countdown 11 below. That one has run 10 of its 100 seconds, so 90
  // are left.
  player.stBuInfo.stRes.vItem = {{.nPos = 1, .nPdCDID = 11}};
  player.stForce.vForce = {{.nExlID = 90000001, .nAlive = 50}};
  data.stCD.vCDs = {{._id = 11, .nFunPos = 90001, .nCurFinTime = 10, .nAllTime = 100}};
  data.stItem.vItems = {{.nItemID = 14001, .nCnt = 1}};
  return data;
}

class Store : public Client {
protected:
  Store() { store.initPlayerData(snapshot()); }
  // Initialised before the constructor's body runs, although it stands below it. The leading :: is
  // needed because the member's name hides the function.
  PlayerStore& store = ::store();
  Owner me;
};

TEST_F(Store, takesASnapshotWholeAndForgetsTheOneBefore) {
  EXPECT_EQ(store._playerData.stBasic.country, "US");  // there is no flag XX
  // The answer is the level, 3, and not the place, 26.
  EXPECT_EQ(store._buildMgr->getBuildingMaxLevelPos(buildings::CommandCenter), 3);
  EXPECT_TRUE(itemMgr->hasMoveCityTool());
  auto other = snapshot();
  other.stItem.vItems.clear();
  other.stCD.vCDs.clear();
  // The second snapshot lacks the item and the countdown. Both must be gone after it, so loading
  // replaces and does not merge.
  store.initPlayerData(other);
  EXPECT_FALSE(itemMgr->hasMoveCityTool());
  EXPECT_EQ(store._cdMgr->getCDByID(11), nullptr);
}

TEST_F(Store, appliesAPushInOrderAndTellsOnce) {
  std::vector<std::string> events;
  eventMgr->addEventListener(UPDATE_RES, &me, [&] { events.push_back("UPDATE_RES"); });
  eventMgr->addEventListener(UP_LEVEL_CHANGE, &me,
                             [&](const SlotLevel& s) { events.push_back("up " + std::to_string(s.id)); });
  eventMgr->addEventListener(BUILDING_LEVEL_CHANGE, &me,
                             [&](const SlotsChange& s) { events.push_back(std::to_string(s.id.size()) + " levels"); });
  networkManager->receive(SCPlayerInfoChange{.vOnlines = {{Online_ResItem_CRYSTAL, 70}, {PlayInfoChange_FP, 9}},
                                             .vItems = {{BUILDING_CGN_LEVEL, 1, 2}, {BUILDING_CGN_LEVEL, 2, 1}}});
  // Each slot is told first, then both together, and the resources last, although their change
  // stands first in the push. Listeners to any of these events thus come after the levels are set.
  EXPECT_EQ(events, (std::vector<std::string>{"up 1", "up 2", "2 levels", "UPDATE_RES"}));
  EXPECT_EQ(store.resource(GAME_RESOURCE_TYPE_CRYSTAL), 70);
  EXPECT_EQ(store._buildMgr->slot(2)->nbuildState, BuildState::builded);
  events.clear();
  networkManager->receive(
      SCPlayerInfoChange{.vCDs = {{11, CD_CHANGE_CRUTIME, 50}}, .vItems = {{ITEM_CHANGE_COUNT, 14001, 0}}});
  EXPECT_TRUE(events.empty());  // neither is shown in the top bar
  EXPECT_EQ(store._cdMgr->getCDByID(11)->nLeftTime, 50);
  EXPECT_FALSE(itemMgr->hasMoveCityTool());
}

/// No frame passes while a computer sleeps. An answer that was long on its way tells an old time.
TEST_F(Store, keepsTheServersTime) {
  networkManager->receive(
      SCPushAddTroop{.stTroop = {.nID = 3, .nState = TROOP_STATE_MOVE, .nAllTime = 600, .nCurTime = 100}});
  // Whole seconds, as a server's clock tells them, while the store's own time has a fraction.
  auto now = std::floor(store._curTime);
  auto left = [&] {
    return std::pair(std::lround(store._cdMgr->getCDByID(11)->nLeftTime),
                     std::lround(store.fleets->nTroopdata.at(3).leftTime));
  };
  store.serverTime(now, 0);
  // Eight seconds old and eight seconds on its way make the present, so nothing may shift.
  store.serverTime(now - 8, 8);
  store.serverTime(now + 1, 0);  // a second has begun there: nothing is over sooner for that
  EXPECT_EQ(left(), std::pair(90L, 500L));
  // The clock is 61 seconds ahead, yet 60 are taken off, as one second may be mere rounding: 90
  // becomes 30 for the countdown and 500 becomes 440 for the fleet.
  store.serverTime(now + 61, 0);
  EXPECT_EQ(left(), std::pair(30L, 440L));
}

TEST_F(Store, asksAgainForTheStarZonesAfterABreak) {
  // The version is the client's own, so this is the case where both sides agree.
  networkManager->receive(SCWeakLoginData{.ver = GlobalVar->Version});
  EXPECT_EQ(sentOf<CSServerListReq>(), 1);
}

TEST_F(Store, greetsAShieldWhenItGoesUp) {
  std::vector<int> greeted;
  // Reads the status from the store and not from the event, so it must be written before SHIELD_UP
  // is told.
  eventMgr->addEventListener(SHIELD_UP, &me, [&] { greeted.push_back(store._playerData.stBasic.nShipStatus); });
  // From 0 to 10 a shield goes up, and again from 0 to 11. From 11 to 10 one merely follows
  // another and is not greeted. 1 and 9 are no shields, so 25 after them is greeted.
  for (int status : {10, 0, 11, 10, 1, 9, 25})
    networkManager->receive(SCPlayerInfoChange{.vItems = {{PlayInfoChange_nShipStatus, 0, status}}});
  EXPECT_EQ(greeted, (std::vector{10, 11, 25}));  // also that of a lost fight
}

// Has no expectation: it passes if the push is worked through to its end. The ids name things the
// snapshot lacks, such as place 999 of 52, and the index -1 must not reach a vector.
TEST_F(Store, ignoresChangesOfWhatItDoesNotHold) {
  networkManager->receive(
      SCPlayerInfoChange{.vCDs = {{99, CD_CHANGE_CRUTIME, 1}},
                         .vTroop = {{.nID = 5, .nType = TROOP_CHANGE_STATE, .nChangeTo = TROOP_STATE_BACK}},
                         .vItems = {{BUILDING_CGN_LEVEL, 999, 2},
                                    {BUILDING_RES_PdCDID, 44, 2},
                                    {WISH_REWARD_BASE_VALUE_CHANGED, -1, 2},
                                    {RMBSHOP_PKG_EXLID, 8, 9}},
                         .vLevelDatas = {{.nLevelType = 7, .nType = LEVEL_CHANGE_LEVEL, .nChangeTo = 3}}});
}

TEST_F(Store, countsShipsAtHomeWithoutThoseThatMarch) {
  networkManager->receive(SCPushAddTroop{.stTroop = {.nID = 3,
                                                     .nState = TROOP_STATE_MOVE,
                                                     .nAllTime = 2,
                                                     .nTargetPos = 10001,
                                                     .stFM = {{{.nExlID = 90000001, .nCount = 50}}}}});
  // All 50 ships are in the fleet. The entry stays with a count of 0, while the list of free ships
  // leaves it out.
  EXPECT_EQ(store.fleets->getForceData().at(90000001), 0);
  EXPECT_TRUE(store.fleets->getForceTotalData().free.empty());
  EXPECT_FALSE(store.fleets->canChuZheng());
  store.update(1.5);
  // 2 - 1.5 is exact in binary, so a plain comparison will do. The longer step after it must stop
  // at 0 and not go below.
  EXPECT_EQ(store.fleets->nTroopdata[3].leftTime, .5);
  store.update(9);
  EXPECT_EQ(store.fleets->nTroopdata[3].leftTime, 0);
  // The fleet goes by the server's word, and with it the one march that stood against the limit of
  // 1.
  networkManager->receive(SCPlayerInfoChange{.vTroop = {{.nID = 3, .nType = TROOP_CHANGE_DEL}}});
  EXPECT_TRUE(store.fleets->canChuZheng());
}

TEST_F(Store, bearsNumbersThatNobodyHas) {
  auto data = snapshot();
  auto& player = data.stData;
  constexpr int32_t most = INT32_MAX;
  player.stBuilding.vItem[2].nLevel = most;
  player.stBuilding.vItem[3].nLevel = INT32_MIN;
  // Alive and injured together exceed an int32_t, and so do the two entries. Signed overflow is
  // undefined in C++, so the sum has to stop at INT32_MAX.
  player.stForce.vForce = {{.nExlID = 90000001, .nAlive = most, .nInjured = most}, {.nAlive = most, .nInjured = most}};
  // Fleet 1 would have more time left than 32 bits hold, since its passed time is negative. Fleet
  // 2 lists the same ship twice, so adding up its counts overflows too.
  player.stTroop.vTroop = {{.nID = 1, .nAllTime = most, .nCurTime = INT32_MIN, .stFM = {{{90000001, most}}}},
                           {.nID = 2, .nTargetPos = INT32_MIN, .stFM = {{{90000001, most}, {90000001, most}}}}};
  store.initPlayerData(data);
  EXPECT_EQ(store._buildMgr->slot(2)->buildingData, nullptr);
  EXPECT_EQ(store.fleets->getForceTotalData().alive, most);
  // The positions are not looked at; working them out from such times and targets just has to come
  // to an end.
  for (auto& [id, troop] : store.fleets->nTroopdata) store.fleets->getTroopPostion(troop);
}

TEST_F(Store, flagsWhatCanBeUpgraded) {
  // A reference, so the checks below see the flag as each push leaves it, without asking for the
  // slot again.
  auto& mine = *store._buildMgr->slot(1);
  EXPECT_TRUE(mine.canLevelUp);
  networkManager->receive(SCPlayerInfoChange{.vOnlines = {{Online_ResItem_ELEC, 0}}});
  EXPECT_FALSE(mine.canLevelUp);
  networkManager->receive(
      SCPlayerInfoChange{.vOnlines = {{Online_ResItem_ELEC, mine.nextLvbuildingData->build_elecost}}});
  EXPECT_TRUE(mine.canLevelUp);  // exactly enough

  constexpr int place = buildings::FirstTurretPlace, plenty = 100000000;
  auto& turret = *store._buildMgr->slot(place);
  // Resources are plentiful and the wall is one level above the turret, so the missing material is
  // what holds the turret back.
  networkManager->receive(SCPlayerInfoChange{
      .vOnlines = {{Online_ResItem_ELEC, plenty}, {Online_ResItem_CRYSTAL, plenty}, {Online_ResItem_GAS, plenty}},
      .vItems = {{BUILDING_CGN_LEVEL, buildings::WallPlace, 12}, {BUILDING_CGN_LEVEL, place, 11}}});
  EXPECT_FALSE(turret.canLevelUp);
  // Must be read after the push: with the turret at 11, the next level's data now names the
  // material it needs.
  auto material = buildings::materialOf(*turret.nextLvbuildingData);
  // Exactly the count needed, and nothing else in the push: a change of items alone must have the
  // flag worked out again.
  networkManager->receive(SCPlayerInfoChange{.vItems = {{ITEM_CHANGE_COUNT, material.id, material.count}}});
  EXPECT_TRUE(turret.canLevelUp) << "a gift";
}
