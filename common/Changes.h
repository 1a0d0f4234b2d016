/*
 * Ties numbered change messages to the fields they set, so that both sides share one list instead
 * of two switches. Each table pairs a type of change with a pointer to a member of one kind of
 * record. `find` turns a type into the address of that field in a given record, and `apply` writes
 * through it and tells whether the type was listed. A type that a table lacks is an ordinary
 * answer, so a caller can try one table after another. `each` brings the two lists of a push into
 * one form, ready for such a lookup.
 */
#pragma once
#include <string>
#include <type_traits>
#include <utility>

#include "gen/protocol/alliance.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/battle.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/player.h"

/// Which type of change record carries which value: the server compares by these tables, the client applies by them.
/// They stand in the order in which the server tells, and the client acts on a change as it reads it: what a countdown
/// belongs to stands before its id.
namespace changes {

// Holds no record, only which member of one is meant, so a table can be a constant and serve every
// record of type R. V has to be the member's exact type: a string does not fit into a table of
// int32_t, nor does an int64_t.
template <class R, class V = int32_t>
struct Carried {
  int32_t type;
  V R::*value;
};

/// The value that this type of change is about; null when it is about something else.
template <class R, class V, size_t n>
V* find(const Carried<R, V> (&values)[n], std::type_identity_t<R>& record, int32_t type) {
  // The first match wins, so a type listed twice in one table would reach only its first field. R
  // and V are deduced from the table alone; `type_identity_t` keeps the record out of that, and
  // lets `apply` take a literal for a string. The result points into the caller's record and holds
  // only as long as that record does.
  for (auto& carried : values)
    if (carried.type == type) return &(record.*carried.value);
  return nullptr;
}
/// True when the change was about one of these values.
template <class R, class V, size_t n>
bool apply(const Carried<R, V> (&values)[n], std::type_identity_t<R>& record, int32_t type,
           const std::type_identity_t<V>& to) {
  // `to` replaces the old value and is not added to it: a stock of 500 with a change to 450 ends
  // at 450. The answer tells that the type was listed, not that the value differs from before.
  // When it was not listed, the record stays as it was.
  auto* value = find(values, record, type);
  if (value) *value = to;
  return value;
}

using Basic = PlayerBasicInfo;
// One record for each player, so these types need no position or id to find their target. The
// alliance's honor, level and joined state stand just before its id, and are in place when that
// last entry is acted on. A new entry therefore belongs above the last one.
inline constexpr Carried<Basic> basicValues[] = {
    {PlayInfoChange_RMB, &Basic::nRMB},
    {PlayInfoChange_TILI, &Basic::nTili},
    {PlayInfoChange_FP, &Basic::nFP},
    {PlayInfoChange_FMUnitLimit, &Basic::nFMUnitLimit},
    {PlayInfoChange_nWaiguan, &Basic::nWaiguan},
    {PlayInfoChange_nShipStatus, &Basic::nShipStatus},
    {PLAYER_ICON_CHANGED, &Basic::nIconID},
    {CHANGE_nResTax, &Basic::nResTax},
    {CHANGE_nResGiveMax, &Basic::nResGiveMax},
    {CHANGE_nBuyDiamondSum, &Basic::nBuyDiamondSum},
    {CHANGE_nMulativePurchaseBoxOpened, &Basic::nMulativePurchaseBoxOpened},
    {CHANGE_nNeedGangHelp, &Basic::nNeedGangHelp},
    {CHANGE_nTroopOutNum, &Basic::nTroopOutNum},
    {CHANGE_nTrapCapicy, &Basic::nTrapCapicy},
    {CHANGE_nRallyShipMax, &Basic::nRallyShipMax},
    {REINFORCEMENT_CONTENTS_CHANGED, &Basic::nYuanjunMax},
    // Factors
    {FIND_FORCES_CONSUMPTION_PARA_CHANGED, &Basic::nElecConsumption},
    {FORCES_RES_WEIGHT_PARA_CHANGED, &Basic::nResWeightPara},
    {REPAIR_RES_PARA_CHANGED, &Basic::nRepairCosPara},
    {REPAIR_NUM_PARA_CHANGED, &Basic::nRepairNumCorPara},
    {WAREHOUSE_NUM_PARA_CHANGED, &Basic::nWarehouseNumCorPara},
    {WAREHOUSE_PERCENT_CHANGED, &Basic::nWarehousePercentPara},
    {BUILD_TROOP_FORCES_RES_PARA_CHANGED, &Basic::nBuildForcesCorPara},
    {BUILD_TROOP_FORCES_SPEED_CHANGED, &Basic::nPrdSpeed},
    {Change_nTrapPduSpeed, &Basic::nTrapPduSpeed},
    {BUILD_SPEED_CHANGED, &Basic::nBldSpeed},
    {CHANGE_nResearchSpeedCorPara, &Basic::nResearchSpeedCorPara},
    {CHANGE_nRepairSpeedCorPara, &Basic::nRepairSpeedCorPara},
    {Change_nMineSpeed_Gas, &Basic::nMineSpeed_Gas},
    {Change_nMineSpeed_Elec, &Basic::nMineSpeed_Elec},
    {Change_nMineSpeed_Crystal, &Basic::nMineSpeed_Crystal},
    {Change_nMineSpeed_AM, &Basic::nMineSpeed_AM},
    {Change_nMineSpeed_RMB, &Basic::nMineSpeed_RMB},
    {Change_nMineSpeed_Item_Gas, &Basic::nMineSpeed_Item_Gas},
    {Change_nMineSpeed_Item_Elec, &Basic::nMineSpeed_Item_Elec},
    {Change_nMineSpeed_Item_Crystal, &Basic::nMineSpeed_Item_Crystal},
    {Change_nMineSpeed_Item_AM, &Basic::nMineSpeed_Item_AM},
    {GANG_Honor, &Basic::nGangHonor},
    {GANG_RLEVEL, &Basic::nGangRLevel},
    {JOINE_STATUS_CHANGED, &Basic::nJoinedGang},
    {GANGID_CHANGE, &Basic::nGangID},  // last: it opens the alliance's screen
};
// The type says which of the two fields is meant, but not which BuildPos: the caller has to pick
// the record first.
inline constexpr Carried<BuildPos> queueValues[] = {{BUILDPOS_BASECD_ID, &BuildPos::nBaseCD},
                                                    {BUILDPOS_FUNCD_ID, &BuildPos::nFunCD}};
// The maximum stands before the value, so whoever reads in order measures a new value against the
// new maximum. The id of the countdown comes last, after the repair time that belongs to it.
inline constexpr Carried<CWallStatusInfo> wallValues[] = {
    {STATE_WALL_DEFENCE_MAX_VALUE_CHANGED, &CWallStatusInfo::nMaxDefValue},
    {STATE_WALL_DEFENCE_VALUE_CHANGED, &CWallStatusInfo::nDefValue},
    {STATE_WALL_REPAIR_TIME_CHANGED, &CWallStatusInfo::nPreRepairTimes},
    {STATE_WALL_CDID_CHANGED, &CWallStatusInfo::nCDID},
};
// The level comes last: by then the maximum and the value that go with it have been set.
inline constexpr Carried<LevelupItem> levelValues[] = {
    {LEVEL_CHANGE_MAX, &LevelupItem::nMax},
    {LEVEL_CHANGE_VALUE, &LevelupItem::nValue},
    {LEVEL_CHANGE_LEVEL, &LevelupItem::nLevel},
};
/// By type of resource: the stock, and what the base makes an hour.
inline constexpr Carried<ResItem> resourceValues[4][2] = {
    {{Online_ResItem_ANTIMASTER, &ResItem::nValue}, {Online_BasePdu_ANTIMASTER, &ResItem::nBasePdu}},
    {{Online_ResItem_CRYSTAL, &ResItem::nValue}, {Online_BasePdu_CRYSTAL, &ResItem::nBasePdu}},
    {{Online_ResItem_ELEC, &ResItem::nValue}, {Online_BasePdu_ELEC, &ResItem::nBasePdu}},
    {{Online_ResItem_GAS, &ResItem::nValue}, {Online_BasePdu_GAS, &ResItem::nBasePdu}},
};

// Base, by position
inline constexpr Carried<BuildingItem> buildingValues[] = {
    {BUILDING_CGN_CDID, &BuildingItem::nCDID},
    {BUILDING_CGN_LEVEL, &BuildingItem::nLevel},
    {BUILDING_CGN_STATE, &BuildingItem::nState},
};
// Speed, room and bonus stand before `nPdCDID`, so that they are new when production's countdown
// is read. Moving an id further up would let the client act on it with old numbers.
inline constexpr Carried<ResBuItem> mineValues[] = {
    {BUILDING_RES_PrdSpeed, &ResBuItem::nResSpeed},     {BUILDING_RES_ResMax, &ResBuItem::nResMax},
    {CHANGE_ResBldnPrdBonus, &ResBuItem::nResBnsSpeed}, {BUILDING_RES_PdCDID, &ResBuItem::nPdCDID},
    {CHANGE_ResBldnBoostCDID, &ResBuItem::nBoostCDID},
};
// What is made and how many stand before `nPdCDID`, for the same reason as with the mines.
inline constexpr Carried<ProductBuItem> productionValues[] = {
    {BUILDING_PRODU_nPdMax, &ProductBuItem::nPdMax},
    {BUILDING_PRODU_PdExlID, &ProductBuItem::nPdExlID},
    {BUILDING_PRODU_nPdNum, &ProductBuItem::nPdNum},
    {BUILDING_PRODU_PdCDID, &ProductBuItem::nPdCDID},
};
// A table even for a single value, so that `find` and `apply` work here as they do elsewhere; n is
// then 1.
inline constexpr Carried<RepairBuItem> repairValues[] = {{BUILDING_REPAIR_CDID, &RepairBuItem::nRepCDID}};

// Ships and fleets
inline constexpr Carried<ForceUnit> forceValues[] = {{FORCE_CHANGE_ALIVE, &ForceUnit::nAlive},
                                                     {FORCE_CHANGE_INJURYED, &ForceUnit::nInjured}};
inline constexpr Carried<TrapItem> trapValues[] = {{TRAP_CNT_CHANGE, &TrapItem::nCnt}};
// The state stands last, because line, target and times have to be known before a fleet is shown
// in its new state.
inline constexpr Carried<Troop> troopValues[] = {
    {TROOP_CHANGE_LineID, &Troop::nLineID},   {TROOP_CHANGE_TargetPos, &Troop::nTargetPos},
    {TROOP_CHANGE_AllTime, &Troop::nAllTime}, {TROOP_CHANGE_CurTime, &Troop::nCurTime},
    {TROOP_CHANGE_STATE, &Troop::nState},
};
// Both times come before the state, so that a rally entering a new state already has the right
// start and end.
inline constexpr Carried<BattleIngRallyItem> rallyValues[] = {
    {BattleRallyCDStartTime, &BattleIngRallyItem::nStartTime},
    {BattleRallyCDEndTime, &BattleIngRallyItem::nEndTime},
    {RallyChange_State, &BattleIngRallyItem::nState},
};

// Tasks and rewards
inline constexpr Carried<WishingWellUseInfo> wishValues[] = {
    {WISH_FREE_NUMS_CHANGED, &WishingWellUseInfo::nFreeWishNums},
    {WISH_SHOPING_NUMS_CHANGED, &WishingWellUseInfo::nShopingWishNums},
};
// Apart from the table above, since a member pointer fits only its own kind of record: these are
// about a reward, those about how often one may wish.
inline constexpr Carried<WishingWellItemBaseInfo> wishRewardValues[] = {
    {WISH_REWARD_BASE_VALUE_CHANGED, &WishingWellItemBaseInfo::nBaseRewardValue},
    {WISH_SHOPING_PRECIE_CHANGED, &WishingWellItemBaseInfo::nShoppingNedRmb},
};
inline constexpr Carried<RescuemissionInfo> rescueValues[] = {
    {RESCUE_MISSION_FREE_NUMS_CHANGED, &RescuemissionInfo::nFreeNums},
    {RESCUE_MISSION_ENABLE_DO_NUMS_CHANGED, &RescuemissionInfo::nEnableDoNums},
};
// Compared with a state, not with a type of change; neither entry of `rescueValues` carries that
// state.
inline constexpr int32_t rescueCollected = 3;  // the state that takes a mission off the list
inline constexpr Carried<OnlineRewardInfo> giftValues[] = {
    {ONLINE_REWARD_INFO_COUNT_CHANGE, &OnlineRewardInfo::nCounts},
    {ONLINE_REWARD_INFO_NEXT_TIME_CHANGE, &OnlineRewardInfo::nNextTime},
};

// Alliances
inline constexpr Carried<AlianceMainInfo> allianceValues[] = {
    {GALIANCE_ICON_CHANGE, &AlianceMainInfo::nIcon},
    {GALIANCE_MAX_MEMBER_CHANGE, &AlianceMainInfo::nMemMax},
    {GALIANCE_CURRENT_MEMBER_CHANGE, &AlianceMainInfo::nMemNum},
    {GALIANCE_POWER_CHANGE, &AlianceMainInfo::nFP},
    {GALIANCE_LANGUAGE_CHANGE, &AlianceMainInfo::nLanguage},
    {GALIANCE_JION_COND_OPEN_CHANGE, &AlianceMainInfo::bTurnOnJoinCond},
    {GALIANCE_JOIN_NEED_FP_CHANGE, &AlianceMainInfo::nJoinFP},
    {GALIANCE_JOIN_NEED_LEVEL_CHANGE, &AlianceMainInfo::nJoinLevel},
};
// The same record as in `allianceValues`, but V is one type for a whole table, so texts need their
// own. A changed name gives null from `find` in the numbers and is found only here.
inline constexpr Carried<AlianceMainInfo, std::string> allianceTexts[] = {
    {GALIANCE_GANG_NAME_CHANGE, &AlianceMainInfo::strName},
    {GALIANCE_SHORT_NAME_CHANGE, &AlianceMainInfo::sShortName},
    {GALIANCE_LEADER_NAME_CHANGE, &AlianceMainInfo::strLeader},
    {GALIANCE_DECLARE_CHANGE, &AlianceMainInfo::strDeclare},
};
/// Of the player's own alliance.
inline constexpr Carried<GangGroupInfo> groupValues[] = {
    {GANGTECHLEVUP_CDID, &GangGroupInfo::nTechLeveupCDID},
    {GANGTECHGONGXIAN_CDID, &GangGroupInfo::nTechGongxianCDID},
    {GANGTECHGONGXIAN_RED, &GangGroupInfo::nTechGongxianCDRed},
    {GANGTECHLEVUP_DATAID, &GangGroupInfo::nTechLeveupDataID},
    {GANGTECH_GangPoint, &GangGroupInfo::nGangPoint},
};
// For one technology; the caller finds its record before looking up the type.
inline constexpr Carried<GangTechItem> allianceTechnologyValues[] = {
    {GANGTEDCH_LEVELUP, &GangTechItem::nLevel},
    {GANGTECH_STAR, &GangTechItem::nStar},
    {GANGTECH_CURPOINT, &GangTechItem::nCurGongxian},
};

/// What a commander has done, each with its row of characterInfo.
inline constexpr std::pair<int32_t, int32_t> statistics[] = {
    {STATE_nKillAlien, 6008},      {STATE_nKillEnemy, 7008},       {STATE_nFightWinNum, 7001},
    {STATE_nFightFailNum, 7002},   {STATE_nAttackWinNum, 7003},    {STATE_nAttackFailNum, 7004},
    {STATE_nDefenseWinNum, 7005},  {STATE_nChance, 7006},          {STATE_nScoutTimes, 7007},
    {STATE_nLoseSoldierNum, 7009}, {STATE_nTreatSoldierNum, 7010},
};

/// Every change of a number that is neither a countdown's, a level's, a ship's nor a march's. Those about the player
/// alone come without an id.
template <class F>
void each(const SCPlayerInfoChange& push, F change) {
  // Each value is copied into a temporary with only type and value given; its other members keep
  // their defaults. `change` must not keep a reference to it.
  for (auto& value : push.vOnlines) change(ItemChangeItem{.nType = value.nType, .nChangeTo = value.nChangeTo});
  // Handed on as it stands, and const, so `change` has to take its argument by value or by const
  // reference. These come after all of `vOnlines`: order holds within each list, not between the
  // two.
  for (auto& value : push.vItems) change(value);
}

}  // namespace changes
