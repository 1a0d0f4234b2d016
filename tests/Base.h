/*
 * A test fixture that fills the player store with a well-supplied base and then lets a test play
 * the server's part. The constructor runs after Client's, which has set up the managers, and loads
 * the whole state at once through initPlayerData. Later changes go through
 * networkManager->receive, the way of any server message, so the client's own handling of them is
 * exercised too.
 */
#pragma once
#include "common/Buildings.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/player.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/GlobalVar.h"
#include "src/app/util/Navigation.h"
#include "tests/Client.h"

/// A base with a command centre of level 12 and plenty of everything, for the screens of its buildings.
class Base : public Client {
protected:
  static constexpr int mine = buildings::FirstMinePlace, solar = buildings::FirstPlantPlace,
                       centre = buildings::CentrePlace, depot = buildings::DepotPlace,
                       dock = buildings::InterceptorDockPlace, radar = buildings::RadarPlace,
                       turret = buildings::FirstTurretPlace, academy = buildings::AcademyPlace;

  // Slots that are not named below keep the defaults of their item.
  Base() {
    GlobalVar->initParamsClient();
    SCUserData data;
    auto& player = data.stData;
    player.stBasic = {
        .country = "US", .pid = 7, .nBasePos = 1230045, .nRMB = 100000, .nTimeStamp = int32_t(gameClock().unixTime())};
    auto& basic = player.stBasic;
    for (auto* factor : {&basic.nBldSpeed, &basic.nPrdSpeed, &basic.nTrapPduSpeed, &basic.nBuildForcesCorPara,
                         &basic.nRepairCosPara, &basic.nRepairSpeedCorPara, &basic.nResearchSpeedCorPara,
                         &basic.nResWeightPara, &basic.nWarehousePercentPara, &basic.nElecConsumption})
      *factor = 1000;
    player.stResouce.vRes = {{1000000}, {10000000}, {10000000}, {2000000}};  // antimatter, crystal, electricity, gas
    player.stLevelup.vItem.resize(2);
    // The list must be long enough before the loop writes into it by slot: each place used there
    // has to be below 52.
    player.stBuilding.vItem.resize(52);
    for (auto [slot, level] : {std::pair{mine, 8}, {solar, 9}, {centre, 12}, {academy, 5}})
      player.stBuilding.vItem[size_t(slot)].nLevel = level;
    player.stBuInfo.stProd.vItem = {{.nPos = academy}};
    data.stItem.vItems = {{.nItemID = 14001, .nCnt = 1}};
    store.initPlayerData(data);
    // Warnings that contain this text don't fail the test; one that needs another text replaces
    // it.
    expected = "no answer";
  }

  void change(std::vector<OnlineChangeItem> values, std::vector<ItemChangeItem> items = {}) {
    networkManager->receive(SCPlayerInfoChange{.vOnlines = values, .vItems = items});
  }
  /// A countdown that the server starts.
  void begin(int id, int kind, int slot, int seconds, int done = 0) {
    // Kind and slot share one number: kind 2 in slot 13 gives 20013.
    networkManager->receive(
        SCCDData{.nDataType = 1,
                 .stCD = {{{._id = id, .nFunPos = kind * 10000 + slot, .nCurFinTime = done, .nAllTime = seconds}}}});
  }
  // Needs the same id that begin was given.
  void end(int id) { networkManager->receive(SCPlayerInfoChange{.vCDs = {{id, CD_CHANGE_DEL}}}); }

  void picture(const std::string& name) {  // once all that moves has come to rest
    // Without a folder shot draws nothing, so the second of play is spared, and game time then
    // stands still here.
    if (folder) play(1);
    shot(name);
  }

  // Bound before the constructor's body uses it; the :: is needed because the member hides the
  // function of the same name.
  PlayerStore& store = ::store();
};
