/*
 * Fills in the records of a player who has just been created: his basic values, first resources,
 * levels, building places, ships and items. The amounts come from the parameters and the layout
 * from the table of building places. It expects empty records and must run once for each player,
 * because most lists are appended to and a second run would double them.
 */
#include "common/Names.h"
#include "gen/ProtocolConst.h"
#include "gen/tables/commander_lv_Sheet1.h"
#include "gen/tables/vip_vip_score.h"
#include "server/Buildings.h"
#include "server/Parameters.h"

namespace server {

// A factor of 1000 changes nothing, and 1100 would be a tenth more.
static constexpr int neutral = 1000;  // factors are thousandths

void makeRecords(Player& player) {
  auto& all = player.data.stData;
  all.stBasic = {.country = "US",
                 .strName = utils::firstName(player.pid),
                 .nIconID = 1,
                 .nGender = 1,
                 .pid = player.pid,
                 .nRMB = parameter(FirstCredits),
                 .nTili = parameter(MostEnergy),
                 .nTiliMax = parameter(MostEnergy),
                 .nGuideID1 = 1,  // the first steps of story and tour
                 .nGuideID2 = 1,
                 .nWaiguan = 1,
                 .nResTax = neutral,
                 .nTroopOutNum = parameter(FirstFleets),
                 .nElecConsumption = neutral,
                 .nResWeightPara = neutral,
                 .nRepairCosPara = neutral,
                 .nWarehousePercentPara = neutral,
                 .nBuildForcesCorPara = neutral,
                 .nFMUnitLimit = parameter(FirstFleetSize),
                 .nBldSpeed = neutral,
                 .nPrdSpeed = neutral,
                 .nTrapPduSpeed = neutral,
                 .nTrapCapicy = parameter(FirstTrapRoom),
                 .nResearchSpeedCorPara = neutral,
                 .nRepairSpeedCorPara = neutral,
                 .nMineSpeed_Gas = neutral,
                 .nMineSpeed_Elec = neutral,
                 .nMineSpeed_Crystal = neutral,
                 .nMineSpeed_AM = neutral,
                 .nMineSpeed_RMB = neutral};
  all.stResouce.vRes.resize(GAME_RESOURCE_TYPE_RMB);
  player.gain(GAME_RESOURCE_TYPE_CRYSTAL, parameter(FirstCrystal));
  player.gain(GAME_RESOURCE_TYPE_ELEC, parameter(FirstElectricity));

  auto* first = tables::commander_lv_Sheet1.find(1);
  auto* vip = tables::vip_vip_score.find(1);
  // The order counts: the commander's level comes first, the VIP score second. If a table lacks
  // its row 1, the maximum is 1 and not 0.
  all.stLevelup.vItem = {{.nMax = first ? first->lv_exp : 1, .nLevel = 1}, {.nMax = vip ? vip->Need_score : 1}};

  // The loop uses place.id as the index, so ids must lie between 1 and the number of rows. Three
  // places give four entries, 0 to 3.
  all.stBuilding.vItem.resize(tables::building_data_building_order.size() + 1);  // the first is no place
  for (auto& place : tables::building_data_building_order) {
    // A negative start level in the table counts as 0.
    all.stBuilding.vItem[place.id].nLevel = std::max(0, place.build_startlv);
    auto& records = all.stBuInfo;  // changes never make them: also for what is not built yet
    int type = place.building_type;
    // Records are tied to their place by nPos and not by their position in the list, since each
    // list holds just the places of its own kinds.
    if (isMine(type)) records.stRes.vItem.push_back({.nPos = place.id});
    if (type == RepairStation) records.stRepair.vItem.push_back({.nPos = place.id});
    if (isDock(type)) records.stProd.vItem.push_back({.nPos = place.id, .nPdMax = parameter(TrainingOrder)});
    if (type == DefenseCenter) records.stProd.vItem.push_back({.nPos = place.id, .nPdMax = parameter(TrapOrder)});
    if (type == Academy || type == TeleportSite) records.stProd.vItem.push_back({.nPos = place.id});
  }
  // These are pairs of id and count, and a kind of ship that is not in the list gets no entry at
  // all.
  for (auto& [id, count] : parameterList(FirstShips)) all.stForce.vForce.push_back({.nExlID = id, .nAlive = count});
  for (auto& [id, count] : parameterList(FirstItems)) player.addItem(id, count);
  all.stDun.nCurDunID = 110101;
}

}  // namespace server
