// Two players who scout and attack each other.
#include "tests/map/Rivals.h"
#include "src/app/layers/map/BaseMove.h"
#include "src/app/layers/map/MapMenu.h"
#include "src/app/modules/map/mapMath.h"

TEST_F(Rivals, scoutWarnFightAndMoveAway) {
  ASSERT_TRUE(reaches("MainScene"));
  int home = player().nBasePos;
  begin([this, home] {
    ASSERT_TRUE(reaches("MainScene"));
    ASSERT_TRUE(until([] { return store().fleets->getForceData()[sparrowhawk] == ships; }));
    openMap();
    look(home);
    ASSERT_TRUE(map().region.bases.contains(home));
    utils::gotoTile(TilePos::of(home));
    play(1);
    choose("Button_scout_mid");
    ASSERT_TRUE(reaches(TROOP_STATE_BACK, 900));
    ASSERT_TRUE(comesHome());

    look(home);
    march();
    play(3);
    choose("Button_fleetreturn");  // he thinks better of it
    ASSERT_TRUE(shows("BattleRecallLayer"));
    play(.5f);
    tap("ScrollView_shop/Panel_shelf/Button_use");
    ASSERT_TRUE(comesHome());

    look(home);
    march();
    ASSERT_TRUE(reaches(TROOP_STATE_BACK, 900));
    ASSERT_TRUE(comesHome());

    int before = player().nBasePos;
    look(before);
    TilePos from = TilePos::of(before), to = from;
    auto& region = map().region;
    auto hasRoom = [&](TilePos tile) {
      return std::ranges::all_of(mapMath::covered(tile), [&](TilePos part) { return region.isFree(part); });
    };
    for (int step = 4; !hasRoom(to); step++) to = {from.x + step / 4, from.y + step % 4};
    map().baseMove->displayMoveMC({to.x, to.y - 1});
    play(1);
    auto& button = *findByPath(map().view.map, "move/buttons/Panel_teleport/Button_teleport");
    director->tap(button.toWorld(button.size * .5f));
    EXPECT_TRUE(until([&] { return player().nBasePos == to.position(); }, 5));
  });

  ASSERT_TRUE(until([this] { return rival(); }));
  int other = rival()->pid;
  for (int pid : {player().pid, other}) arm(pid);
  ASSERT_TRUE(until([this] { return isWarned(); }, 1800));
  ASSERT_TRUE(until([this] { return !isWarned(); }, 60)) << "the fleet was called back";
  ASSERT_TRUE(until([this] { return isWarned(); }, 300));
  utils::clearViews();  // the day's gift
  play(1);
  shot("rivals-warned");
  tap("Panel_alarm");
  ASSERT_TRUE(shows("BeAttackingListLayer"));
  play(1);
  tap("Panel_list/ScrollView_list/Panel_attackinfo ");
  EXPECT_EQ(text("Panel_details/Panel_title/Text_playerid"), rival()->basic().strName);
  shot("rivals-attack");
  tap("Panel_details/Panel_title/Text_location");
  ASSERT_TRUE(shows("ResMapLayer"));
  int place = rival()->basic().nBasePos;
  ASSERT_TRUE(until([&] { return map().menu->isOpen(); }));
  play(1);
  shot("rivals-answer");
  march();  // his ships are out
  ASSERT_TRUE(reaches(TROOP_STATE_BACK, 900));
  ASSERT_TRUE(comesHome());

  look(place);
  EXPECT_TRUE(until([&] { return !map().region.bases.contains(place); }, 900)) << "he has moved away";
  shot("rivals-moved");
  EXPECT_TRUE(ended());
  EXPECT_TRUE(until([&] { return map().region.bases.contains(rival()->basic().nBasePos); }, 5));

  // Every ship is at home or has fallen to the other.
  auto alive = [this](int pid) { return server->world.find(pid)->force(sparrowhawk).nAlive; };
  auto& mine = server->world.find(player().pid)->basic();
  auto& his = server->world.find(other)->basic();
  EXPECT_EQ(alive(player().pid) + his.nKillEnemy, ships);
  EXPECT_EQ(alive(other) + mine.nKillEnemy, ships);
  EXPECT_GT(mine.nKillEnemy + his.nKillEnemy, 0);
  EXPECT_EQ(store().fleets->getForceData()[sparrowhawk], alive(player().pid));
}
