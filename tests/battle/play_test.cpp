#include "tests/Play.h"
#include "gen/tables/dungeon_dungeon.h"
#include "src/app/data/LevelMgr.h"

/// The connection breaks at every moment of a battle: it is fought and paid for once, and the player gets home.
TEST_F(Play, losesNoBattleWithItsConnection) {
  ASSERT_TRUE(reaches("MainScene"));
  const std::map<int, int> fleet{{90000041, 100}, {90000043, 100}};
  server->world.turn([&] {
    auto& player = *server->world.find(::player().pid);
    player.basic().nFMUnitLimit = playerData().stBasic.nFMUnitLimit = 300;
    for (auto& [ship, count] : fleet) player.force(ship).nAlive = 2 * count;
    return server::Fine;
  });
  int level = levelMgr->_curDunID, energy = player().nTili;
  for (float moment : {-1.f, 0.f, 2.f, 60.f}) {  // before it is opened, as it opens, under way, behind its last shot
    auto* row = tables::dungeon_dungeon.find(level);
    if (moment < 0) cut();
    levelMgr->openDun(level, fleet);
    if (moment == 0) cut();
    until([this] { return top() == "BattleResultLayer"; }, moment > 0 ? moment : 90);
    if (moment > 0) cut();
    ASSERT_TRUE(shows("BattleResultLayer")) << moment;
    play(2);
    tap("Panel_next");
    ASSERT_TRUE(reaches("MainScene"));
    energy -= row->Energy_cost;
    EXPECT_EQ(player().nTili, energy) << moment;
    EXPECT_EQ(levelMgr->_curDunID, ++level) << moment;
  }
}

/// A raid has taken his ships while he chose them.
TEST_F(Play, isToldOnceWhyThereIsNoBattle) {
  ASSERT_TRUE(reaches("MainScene"));
  levelMgr->openDun(levelMgr->_curDunID, {{90000001, 100000}});
  ASSERT_TRUE(shows("ServerErrorView"));
  play(.1f);
  auto open = utils::screens().shown();
  EXPECT_EQ(std::ranges::count(open, "ServerErrorView", [](auto* screen) { return className(typeid(*screen)); }), 1);
  ASSERT_TRUE(reaches("MainScene"));
}
