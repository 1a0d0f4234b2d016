/*
 * Works out the figures that follow from a player's buildings, research and other effects, and
 * writes them into his records: speeds, costs, fleet limits, gathering rates, the wall and his
 * power. The derive functions are registered as rules at the end, and each writes its own group of
 * fields from the present state, so running them again changes nothing more. Shares and factors
 * are in thousandths. Research comes in through the effects rule, which the derive functions reach
 * by asking the player for an effect.
 */
#include "common/Gathering.h"
#include "common/Sums.h"
#include "gen/ProtocolConst.h"
#include "gen/tables/commander_lv_Sheet1.h"
#include "gen/tables/ship_ship.h"
#include "gen/tables/technology_data.h"
#include "server/Buildings.h"
#include "server/Parameters.h"
#include "server/Power.h"
#include "server/Rules.h"

namespace server {

/// Thousandths: more speed is less time.
static int32_t lessTime(int64_t speed) { return int32_t(1000 * 1000 / std::max<int64_t>(1, 1000 + speed)); }
/// Of the prices in the table. At these, from the fourth tier on a repaired ship would cost more than a new one, and
/// most fights more than they bring.
static constexpr int repairShare = 250;
// The part still to pay: 300 saved leaves 700, and savings above 1000 leave 0 instead of a
// negative price.
static int32_t less(int64_t share) { return int32_t(std::max<int64_t>(0, 1000 - share)); }

// Counts only ships that are alive, so damaged ones add nothing. The fights rely on this: they
// call it before and after the losses and take the difference as power lost.
Power power(const Player& player) {
  constexpr int unit = 1000;  // ships and traps are worth thousandths
  auto& all = player.data.stData;
  Power power;
  eachBuilding(player, [&](int, auto& row) { power.buildings += row.building_power; });
  // Unit 12 at level 3 is row 1203; without a row it adds nothing.
  for (auto& tech : all.stTech.vTech)
    if (auto* row = tables::technology_data.find(tech.nUnit * 100 + tech.nLevel)) power.research += row->Power;
  for (auto& force : all.stForce.vForce)
    if (auto* ship = tables::ship_ship.find(force.nExlID)) power.ships += int64_t(ship->Pow) * force.nAlive;
  for (auto& trap : all.stTrap.vTrap)
    if (auto* ship = tables::ship_ship.find(trap.nID)) power.traps += int64_t(ship->Pow) * trap.nCnt;
  // The rows of all levels up to the present one are added, not just the last.
  for (int level = 1; level <= all.stLevelup.vItem[LEVEUP_TYPE_LEVEL].nLevel; level++)
    if (auto* row = tables::commander_lv_Sheet1.find(level)) power.commander += row->commanderlv_pow;
  // Divided once at the end, so that small stacks keep their fractions: three kinds worth 400 each
  // make 1200 and give 1, where dividing each would give 0.
  power.ships /= unit;
  power.traps /= unit;
  return power;
}

// Callers test the result for null before they read it.
static const BuildingRow* best(const Player& player, Type type) { return buildings::row(type, player.bestLevel(type)); }
/// The same for what it gives: nothing when none stands yet.
static const BuildingRow& valuesOfBest(const Player& player, Type type) {
  return buildings::valuesOf(type, player.bestLevel(type));
}

static void deriveWork(Player& player) {
  auto& basic = player.basic();
  // Stays a speed, while the other speeds here become factors of time through lessTime: a bonus of
  // 250 makes 1250 here, but 800 there.
  basic.nBldSpeed = int32_t(1000 + player.effect(BuildingSpeed));
  basic.nPrdSpeed = lessTime(player.effect(TrainingSpeed) + sum(player, DockAddOn, &BuildingRow::building_para2));
  basic.nBuildForcesCorPara = less(player.effect(TrainingCost));
  basic.nTrapPduSpeed = lessTime(player.effect(TrapSpeed) + player.effect(AllianceTrapSpeed));
  basic.nResearchSpeedCorPara = lessTime(player.effect(ResearchSpeed) + player.effect(AllianceResearchSpeed));
  basic.nRepairSpeedCorPara = lessTime(player.effect(RepairSpeed));
  // With nothing saved this is 250; with 200 saved it is 800 * 250 / 1000 = 200.
  basic.nRepairCosPara = int32_t(less(player.effect(RepairCost)) * repairShare / 1000);
  // Only the room beyond what the stations offer themselves. hurtOf adds their own sum to this, so
  // it must not be included here.
  basic.nRepairNumCorPara =
      int32_t(player.effect(RepairRoom) +
              sum(player, RepairStation, &BuildingRow::building_para1) * player.effect(RepairRoomShare) / 1000);
  basic.nWarehouseNumCorPara = int32_t(player.effect(DepotRoom) + player.effect(AllianceDepotRoom));
  basic.nWarehousePercentPara = int32_t(1000 + player.effect(DepotRoomShare));
  // The two savings multiply: 200 and 500 leave 800 * 500 / 1000 = 400, not 300.
  basic.nElecConsumption =
      int32_t(less(player.effect(UpkeepSaved)) * int64_t(less(player.effect(UpkeepByItem))) / 1000);

  for (auto& record : player.data.stData.stBuInfo.stProd.vItem) {
    int type = player.typeAt(record.nPos), level = player.levelAt(record.nPos);
    // Levels 4 and 5 give 2 orders, level 6 jumps to 5, level 7 gives 6.
    int orders = level < 4 ? 1 : level < 6 ? 2 : level - 1;  // short ones on the first evening, then for a night
    if (isDock(type))
      record.nPdMax = int32_t(parameter(TrainingOrder) * orders + sum(player, DockAddOn, &BuildingRow::building_para1) +
                              player.effect(TrainingOrderSize));
    else if (type == DefenseCenter) record.nPdMax = parameter(TrapOrder) * std::max(1, level);
  }
}

static void deriveFleets(Player& player) {
  auto& basic = player.basic();
  // The larger of the two, so fleets can leave before a depot stands. The share from items comes
  // last: 1200 and 300 more with 100 thousandths make 1650.
  int64_t size =
      std::max(parameter(FirstFleetSize), valuesOfBest(player, SupplyDepot).building_para1) + player.effect(MarchSize);
  basic.nFMUnitLimit = int32_t(size * (1000 + player.effect(MarchSizeByItem)) / 1000);
  basic.nTroopOutNum = int32_t(parameter(FirstFleets) + player.effect(Marches));
  constexpr int firstHolds = 6, moreEachLevel = 150;  // as prices grow, so does what fleets bring home
  // Nothing up to level 6; level 10 adds 150 * 4 = 600.
  int64_t larger = moreEachLevel * std::max(0, player.baseLevel() - firstHolds);
  basic.nResWeightPara = int32_t(1000 + larger + player.effect(Cargo));
  if (auto* market = best(player, Market)) {
    basic.nResGiveMax = int32_t(market->building_para1 + player.effect(TradeLoad));
    basic.nResTax = market->building_para2;
  }
  if (auto* hall = best(player, HallOfWar))
    basic.nRallyShipMax = int32_t(hall->building_para1 + player.effect(RalliedNumber));
  if (auto* embassy = best(player, Embassy))
    basic.nYuanjunMax =
        int32_t(embassy->building_para3 + player.effect(Reinforcements) + player.effect(AllianceReinforcements));
}

/// The Command Center lacks less of the full speed with every level.
static void deriveGathering(Player& player) {
  // Both bonuses are taken from the plain speed, not from each other: 600 with 500 thousandths by
  // item and 100 by effect gives 300 + 660 = 960. What is lacking is divided by the weight, so
  // heavy goods lose fewer pieces. Without a row the speed is 0.
  auto gathering = [&](int resource, int64_t lacks, int effect, int32_t& speed, int32_t* byItem) {
    auto* full = fleets::goods(resource);
    int64_t plain = full ? full->GetResSpeed - lacks / fleets::weightOf(resource) : 0;
    int64_t items = byItem ? plain * player.effect(GatheringByItem) / 1000 : 0;
    if (byItem) *byItem = int32_t(items);
    speed = int32_t(plain * (1000 + player.effect(effect)) / 1000 + items);
  };
  auto& basic = player.basic();
  auto& center = valuesOfBest(player, CommandCenter);
  int64_t lacks = center.building_para1, electricityLacks = center.building_para2;
  gathering(GAME_RESOURCE_TYPE_CRYSTAL, lacks, CrystalGathering, basic.nMineSpeed_Crystal,
            &basic.nMineSpeed_Item_Crystal);
  gathering(GAME_RESOURCE_TYPE_ELEC, electricityLacks, ElectricityGathering, basic.nMineSpeed_Elec,
            &basic.nMineSpeed_Item_Elec);
  gathering(GAME_RESOURCE_TYPE_GAS, lacks, GasGathering, basic.nMineSpeed_Gas, &basic.nMineSpeed_Item_Gas);
  gathering(GAME_RESOURCE_TYPE_ANTIMASTER, lacks, AntimatterGathering, basic.nMineSpeed_AM, &basic.nMineSpeed_Item_AM);
  gathering(GAME_RESOURCE_TYPE_RMB, 0, CreditsGathering, basic.nMineSpeed_RMB, nullptr);
  // A speed of 20 at level 10 becomes 20 + 100 = 120. The call above has just set it anew, so this
  // does not pile up.
  basic.nMineSpeed_RMB += basic.nMineSpeed_RMB * player.baseLevel() / 2;  // else nobody would wait for a few Credits
}

static void deriveDefense(Player& player) {
  auto& shield = valuesOfBest(player, EnergyShield);
  player.basic().nTrapCapicy =
      int32_t(std::max(parameter(FirstTrapRoom), shield.building_para2) * (1000 + player.effect(TrapRoom)) / 1000);
  auto& wall = player.data.stData.stWallStatusInfo;
  int32_t durability = int32_t(shield.building_para1 + player.effect(BaseDefense));
  // Needs the old maximum, so it comes before that is overwritten. With 400 of 1000 left and a new
  // maximum of 1500, 900 remain: the 600 that were missing are still missing.
  if (wall.nMaxDefValue < durability) wall.nDefValue += durability - wall.nMaxDefValue;  // a new part is whole
  wall.nMaxDefValue = durability;
  // When the maximum shrinks, the present value is cut to it.
  wall.nDefValue = std::min(wall.nDefValue, durability);
}

static const Rules rules{
    effects([](const Player& player, int id) {  // research
      // Only the row of a technology's present level counts, not those below it.
      int64_t sum = 0;
      for (auto& tech : player.data.stData.stTech.vTech)
        if (auto* row = tables::technology_data.find(tech.nUnit * 100 + tech.nLevel); row && row->BffType == id)
          sum += row->BuffValue;
      return sum;
    }),
    derives(deriveWork),
    derives(deriveFleets),
    derives(deriveGathering),
    derives(deriveDefense),
    derives([](Player& player) { player.basic().nFP = onWire(power(player).all()); }),
};

}  // namespace server
