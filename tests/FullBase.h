/*
 * Builds a complete SCUserData in memory, so that a test can give the client a busy player without
 * any server. The table of building places drives it: each row fills one slot of stBuilding and,
 * by type or id, may add an entry to the resource, repair or production list or mark an upgrade.
 * The timers lie apart in stCD, and the entries refer to them by the ids that `runs` hands out.
 */
#pragma once
#include "engine/core/Clock.h"
#include "gen/protocol/player.h"
#include "gen/tables/building_data_building_order.h"

/// A player whose base is as busy as it can be: every place built, each building at work, and a fleet at home.
inline SCUserData fullBase(int level = 12) {
  SCUserData data;
  auto& player = data.stData;
  player.stBasic = {.country = "US",
                    .strName = "Vega",
                    .nIconID = 1,
                    .pid = 7,
                    .nBasePos = 1230045,
                    .nRMB = 2450,
                    .nTimeStamp = int32_t(gameClock().unixTime()),
                    .nTroopOutNum = 1};
  player.stBasic.nFP = 1284560;
  player.stBasic.nTili = 80, player.stBasic.nTiliMax = 100;
  player.stBasic.nGuideID1 = player.stBasic.nGuideID2 = 99;
  player.stBasic.nFMUnitLimit = 500;
  player.stResouce.vRes = {{12500}, {842600}, {96100}, {310400}};
  player.stLevelup.vItem = {{.nValue = 700, .nMax = 1000, .nLevel = 27}, {.nMax = 100}};
  // Slots are indexed by place id, not by row, hence one more than there are rows. This holds only
  // while no id exceeds the number of rows.
  player.stBuilding.vItem.resize(tables::building_data_building_order.size() + 1);
  int countdown = 0;
  // Adds a timer and returns its id. Ids begin at 1, so 0 can mean "no timer", as in nBoostCDID
  // below. nFunPos packs both numbers: kind 9 at place 12 gives 90012.
  auto runs = [&](int kind, int place, int done, int all) {
    data.stCD.vCDs.push_back(
        {._id = ++countdown, .nFunPos = kind * 10000 + place, .nCurFinTime = done, .nAllTime = all});
    return countdown;
  };
  for (auto& place : tables::building_data_building_order) {
    auto& building = player.stBuilding.vItem[size_t(place.id)];
    building.nLevel = level;
    int type = place.building_type, id = place.id;
    if (type <= 4) {
      // Id 10, for example, gets a timer at 1000 of 3600 and, being divisible by 5, a boost at 0
      // of 9000.
      player.stBuInfo.stRes.vItem.push_back({.nPos = id,
                                             .nPdCDID = runs(9, id, 400 + 60 * id, 3600),
                                             .nBoostCDID = id % 5 == 0 ? runs(9, id, 0, 9000) : 0,
                                             .nResMax = 5000});
    } else if (type == 5) {
      building.nState = BUILIDSTATE_REPAIR;
      player.stBuInfo.stRepair.vItem.push_back({.nPos = id, .nRepCDID = runs(CDFUN_TYPE_REPAIR, id, 10, 7000)});
    } else if ((type >= 8 && type <= 11) || type == 19 || type == 20 || type == 26) {
      building.nState = BUILIDSTATE_PROD;
      player.stBuInfo.stProd.vItem.push_back({.nPos = id,
                                              .nPdCDID = runs(CDFUN_TYPE_TRAIN, id, 10, 8000 + 100 * id),
                                              .nPdExlID = type == 20 ? 101001 : 90000001,
                                              .nPdNum = 120,
                                              .nPdMax = 200});
    } else if (id == 26 || id == 31) {
      // Chosen by id, and only if no type above has matched.
      building.nState = BUILIDSTATE_UPING;
      // The same timer id goes into the building and into the build position, so the two must
      // agree.
      building.nCDID = runs(CDFUN_TYPE_BLDLVUP, id, 100, id == 26 ? 50000 : 390);
      (id == 26 ? player.stBasic.stBuildPos1 : player.stBasic.stBuildPos2).nFunCD = building.nCDID;
    }
  }
  player.stBasic.stBuildPos2.nBaseCD = runs(9, 0, 0, 170000);
  for (int shipClass = 0; shipClass < 4; shipClass++)
    player.stForce.vForce.push_back({.nExlID = 90000001 + shipClass, .nAlive = 30000});
  return data;
}
