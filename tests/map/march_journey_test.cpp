// A commander's day on the star map.
#include "gen/protocol/map.h"
#include "gen/tables/map_resource_data.h"
#include "src/framework/GlobalTools.h"
#include "tests/map/MapPlay.h"

class MarchJourney : public MapPlay {
protected:
  MarchJourney() {
    // EXPECT, as a constructor can't hold an ASSERT. The main scene comes first, since change()
    // needs a player that the server knows.
    EXPECT_TRUE(reaches("MainScene"));
    change([](server::Player& player) {
      player.force(sparrowhawk).nAlive = 1000;
      player.basic().nTroopOutNum = 3;
      player.basic().nFMUnitLimit = 1000;
      player.addItem(14013, 1);
    });
    openMap();
  }
};

TEST_F(MarchJourney, gathersAndIsCalledBack) {
  // An empty name stands for a mine that nobody holds. The table row is checked as well, because a
  // point's number may have none.
  int mine = nearest<RMap_Res>(map().region.points, [](auto& point) {
    auto* row = tables::map_resource_data.find(point.nID);
    return point.sName.empty() && row && row->mapres_type == GAME_RESOURCE_TYPE_CRYSTAL;
  });
  ASSERT_GT(mine, 0);
  look(mine);
  shot("journey-mine");
  choose("Button_gather");
  ASSERT_TRUE(shows("BattlePrepareLayer"));
  play(.5f);
  shot("journey-dispatch");
  tap("Panel_bottom/Button_march");
  ASSERT_TRUE(reaches(TROOP_STATE_MOVE));
  ASSERT_TRUE(shows("ResMapLayer"));
  play(2);
  shot("journey-sets-out");
  ASSERT_TRUE(reaches(TROOP_STATE_MINE));
  look(mine);
  shot("journey-gathers");
  choose("Button_infofleet");
  ASSERT_TRUE(shows("TroopInfoResLayer"));
  play(3);
  shot("journey-gathers-info");
  tap("Panel_instruction");
  // The info layer has covered the map, so the mine is looked at again to have its menu for
  // choose().
  look(mine);
  choose("Button_back");
  // A fleet that gathers is called back with a mere confirmation; the one still under way, in
  // turnsAFleetAroundThatHasNotArrived, takes an item.
  tap("Panel_buy_confirm/Button_confirm");
  ASSERT_TRUE(reaches(TROOP_STATE_BACK));
  play(1);
  shot("journey-back");
  EXPECT_TRUE(comesHome());
}

TEST_F(MarchJourney, huntsAliens) {
  int aliens = nearest<RMap_Monster>(map().region.monsters, [](auto& fleet) { return fleet.nID == 10001; });
  ASSERT_GT(aliens, 0);
  look(aliens);
  ASSERT_TRUE(shows("MonsterInfoLayer"));
  tap("Panel_monster/Button_attack");
  ASSERT_TRUE(shows("BattlePrepareLayer"));
  play(.5f);
  tap("Panel_bottom/Button_march");
  ASSERT_TRUE(reaches(TROOP_STATE_MOVE));
  play(1);
  utils::clearViews();
  // The camera goes to the aliens before the fleet arrives, so that the pictures below catch the
  // fight.
  map().gotoTile(TilePos(aliens));
  ASSERT_TRUE(reaches(TROOP_STATE_BACK));
  // Six pictures over 13.2 seconds. The aliens may stay on the map while the fight is shown, so
  // they are looked for only afterwards.
  for (int i = 0; i < 6; i++) {
    play(2.2f);
    shot("journey-hunt-" + std::to_string(i));
  }
  EXPECT_FALSE(map().region.monsters.contains(aliens));
  EXPECT_TRUE(comesHome());
  EXPECT_TRUE(map().region.lines.empty() || !map().region.lines.contains(aliens));
}

TEST_F(MarchJourney, turnsAFleetAroundThatHasNotArrived) {
  int mine = nearest<RMap_Res>(map().region.points, [](auto& point) {
    auto* row = tables::map_resource_data.find(point.nID);
    return point.sName.empty() && row && row->mapres_type == GAME_RESOURCE_TYPE_ELEC;
  });
  look(mine);
  choose("Button_gather");
  ASSERT_TRUE(shows("BattlePrepareLayer"));
  play(.5f);
  tap("Panel_bottom/Button_march");
  ASSERT_TRUE(reaches(TROOP_STATE_MOVE));
  play(2);
  choose("Button_fleetreturn");
  ASSERT_TRUE(shows("BattleRecallLayer"));
  play(.5f);
  // Uses up the item from the constructor. Five seconds instead of the usual 300 tie the turn to
  // this press.
  tap("ScrollView_shop/Panel_shelf/Button_use");
  EXPECT_TRUE(reaches(TROOP_STATE_BACK, 5));
  EXPECT_TRUE(comesHome());
}

TEST_F(MarchJourney, scoutsAndPlundersANeighbour) {
  int neighbour = -1;
  auto isOpen = [](auto& base) { return base.nID != player().pid && base.nStatus < 10; };
  // Bases come in bit by bit, so the search is made anew until one fits. A result of -1 is not
  // above 0 and keeps it waiting.
  ASSERT_TRUE(until([&] { return (neighbour = nearest<RMap_Ship>(map().region.bases, isOpen)) > 0; }, 60));
  look(neighbour);
  choose("Button_scout_mid");
  ASSERT_TRUE(shows("CommonConfirmView"));  // his own shield falls
  tap("Panel_buy_confirm/Button_confirm");
  ASSERT_TRUE(reaches(TROOP_STATE_MOVE, 5));
  play(3);
  shot("journey-scout");
  ASSERT_TRUE(reaches(TROOP_STATE_BACK));
  // The scout has to be gone before the attack: troop() gives the first fleet, and the waits below
  // would otherwise watch the wrong one.
  ASSERT_TRUE(comesHome());
  look(neighbour);
  choose("Button_attack");
  ASSERT_TRUE(shows("BattlePrepareLayer"));
  play(.5f);
  shot("journey-plunder");
  tap("Panel_bottom/Button_march");
  ASSERT_TRUE(reaches(TROOP_STATE_MOVE, 5));
  play(5);
  shot("journey-plunder-way");
  utils::clearViews();
  // Marching leaves the camera elsewhere, so it is brought to the neighbour in time for the fight.
  map().gotoTile(TilePos(neighbour));
  ASSERT_TRUE(reaches(TROOP_STATE_BACK));
  play(7);
  shot("journey-plunder-fight");
  EXPECT_TRUE(comesHome());
}
