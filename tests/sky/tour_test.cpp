// What the guided tour finds on the star map.
#include "common/Deeds.h"
#include "gen/protocol/commander.h"
#include "gen/protocol/map.h"
#include "gen/protocol/session.h"
#include "tests/sky/Commander.h"

class TourSky : public Commander {};

TEST_F(TourSky, keepsAMineForItsPlayer) {
  ASSERT_EQ(ask(CSNearMapItemReq{.nMapType = RMAP_ITEM_TYPE_Resource}), Fine);
  int mine = heard<SCNearMapItemResp>()->nPos;
  int rival = another().pid;
  // The rival gets more ships than the march of 10 needs, so a lack of ships cannot be why it is
  // refused.
  change(rival, [](Player& player) { player.force(sparrowhawk).nAlive = 100; });
  CSTroopGoOutReq march{.nTargetPos = mine, .nType = TroopOutType_Res, .stFM = {.vTroop = {{sparrowhawk, 10}}}};
  EXPECT_EQ(ask(rival, march), NotNow);
  // Half an hour later the mine must still be there, and open to the player it was found for.
  pass(1800);
  EXPECT_EQ(ask(march), Fine);
}

TEST_F(TourSky, hasTheFleetHomeAgainSoon) {
  ask(CSNearMapItemReq{.nMapType = RMAP_ITEM_TYPE_Resource});
  ASSERT_EQ(send(heard<SCNearMapItemResp>()->nPos, TroopOutType_Res, {{sparrowhawk, 1000}}), Fine);
  pass(600);
  // Ten minutes cover the way out, the gathering and the way back: a fleet that is still under way
  // would stand in this list.
  EXPECT_TRUE(data().stTroop.vTroop.empty());
  EXPECT_GE(deeds(player(), Deed::Gathered, GAME_RESOURCE_TYPE_CRYSTAL), 1000) << "which a quest asks for later";
}

TEST_F(TourSky, hasNobodyFightWhereSomethingStands) {
  Tile point(mine());
  // The base moves to three tiles from a mine on both axes, so that something already stands close
  // to home when the aliens are placed.
  change([&](Player& player) { player.basic().nBasePos = Tile(point.x + 3, point.y + 3).position(); });
  ask(CSSetGuideReq2{.nGuideID = 15});
  int aliens = heard<PushGuideKillMos>()->stMos.nPos;
  for (auto& other : look().vRes) EXPECT_NE(other.nPos, aliens);
}

TEST_F(TourSky, stagesTheAliensWhenTheyAreWanted) {
  ask(CSSetGuideReq2{.nGuideID = 14});
  EXPECT_FALSE(heard<PushGuideKillMos>());
  ask(CSSetGuideReq2{.nGuideID = 15});
  ASSERT_TRUE(heard<PushGuideKillMos>());
  EXPECT_EQ(heard<PushGuideKillMos>()->line_Mons.nPos2, home().position());
  // The tour still stands at step 15 when this login ends, so the aliens have to be announced
  // again.
  ask(CSPlayerLoginEndReq{.nOk = 1});
  EXPECT_TRUE(heard<PushGuideKillMos>()) << "also after a new start";
}

TEST_F(TourSky, countsTheStagedBattleOnce) {
  for (int guide : {18, 19}) ask(CSSetGuideReq2{.nGuideID = guide});
  auto won = reports(EMAIL_TYPE_MonsterReport);
  ASSERT_EQ(won.size(), 1u);
  EXPECT_EQ(won[0]["Win"], 1);
  EXPECT_EQ(won[0]["Alive"], player().basic().nFMUnitLimit);
  // Step 19 is sent a second time, as a client may repeat itself, and step 20 follows. Neither may
  // count another victory.
  for (int guide : {19, 20}) ask(CSSetGuideReq2{.nGuideID = guide});
  EXPECT_EQ(deeds(player(), Deed::BeatAliens), 1);
}
