/*
 * Checks how membership shows outside the alliance's own pages: on ships of the map, in attacks,
 * in the rankings and in moves to the leader. Positions from one answer feed the next request, so
 * the steps build on each other.
 */
#include "gen/protocol/map.h"
#include "gen/protocol/alliance.h"
#include "gen/protocol/tasks.h"
#include "tests/allies/Allies.h"

/// Neighbours of the player's own alliance stand around him.
TEST_F(Allies, alliesAreNoTargetsAndHaveTheirTag) {
  ASSERT_EQ(ask(CSRecommendGangReq()), Fine);
  int id = heard<SCRecommendGangResp>()->list.vResult[0]._id;
  ASSERT_EQ(ask(CSJoinGangReq{.nGangID = id}), Fine);
  auto& here = sky(*world);
  Tile home(basic(pid).nBasePos);
  auto all = here.neighbours({home, 100, 100}, world->now());
  // A shielded neighbour is left out, so that the refusal below can come only from the alliance
  // and not from a shield.
  auto ally = std::ranges::find_if(all, [&](auto& n) { return allianceOf(*world, n) == id && !n.shielded; });
  ASSERT_NE(ally, all.end());
  ASSERT_EQ(ask(CSLoadRMapReq{.nPos = ally->tile.position()}), Fine);
  auto ships = heard<SCLoadRMapResp>()->stInfo.vShip;
  auto ship = std::ranges::find(ships, ally->pid, &RMap_Ship::nID);
  ASSERT_NE(ship, ships.end());
  EXPECT_EQ(ship->nGangID, id);
  EXPECT_EQ(ship->sGangName, alliance(*world, id).tag);

  auto fleet = player(pid).data.stData.stForce.vForce[0];
  CSTroopGoOutReq attack{.nTargetPos = ally->tile.position(), .nType = TroopOutType_Player};
  attack.stFM.vTroop = {{fleet.nExlID, 10}};
  EXPECT_EQ(ask(attack), IsAlly);

  ASSERT_EQ(ask(CSGetRanksInfoReq{.nRankType = ALLIANCE_POWER_RANKINGS}), Fine);
  auto ranks = heard<SCGetRanksInfoResp>()->rankinfo;
  EXPECT_EQ(ranks.vItem.size(), 49u);
  // nMyRankIndex counts from 1: rank 1 is vItem[0].
  EXPECT_EQ(ranks.vItem[size_t(ranks.nMyRankIndex - 1)].id, id);
}

TEST_F(Allies, aMemberMovesToHisLeader) {
  foundTogether();
  // The leader has nobody to move to but himself.
  EXPECT_EQ(ask(CSGangBossPosReq{.nOk = 1}), IsLeader);
  ASSERT_EQ(ask(other, CSGangBossPosReq{.nOk = 1}), Fine);
  auto answer = *heard<SCGangBossPosResp>(other);
  EXPECT_EQ(answer.nBossPos, basic(pid).nBasePos);
  // The move takes the nPos just offered, not the leader's own tile.
  ASSERT_EQ(ask(other, CSMoveCityReq{.nPos = answer.nPos, .bGang = 1}), Fine);
  EXPECT_LT(distance(Tile(basic(other).nBasePos), Tile(basic(pid).nBasePos)), 20);
}
