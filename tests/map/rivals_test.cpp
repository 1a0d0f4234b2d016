// Two players who scout and attack each other.
#include "tests/map/Rivals.h"
#include "gen/protocol/chat.h"
#include "src/app/data/ChatMgr.h"
#include "src/app/data/UnionMgr.h"
#include "src/app/layers/map/BaseMove.h"
#include "src/app/layers/map/MapMenu.h"
#include "src/app/modules/map/mapMath.h"

// Lets two clients play one war against the same server. begin() hands over the script of the
// second player, who scouts, sends a fleet, calls it back, attacks and moves his base, while the
// code after it plays the first. Their scripts meet through what the game itself brings, such as
// the rival's arrival, the alarm or a base that vanishes, and until() waits for these with a limit
// in seconds. At the end the ships of both are added up from the server's own data.
TEST_F(Rivals, scoutWarnFightAndMoveAway) {
  ASSERT_TRUE(reaches("MainScene"));
  int home = player().nBasePos;
  begin([this, home] {
    ASSERT_TRUE(reaches("MainScene"));
    ASSERT_TRUE(until([] { return store().fleets->getForceData()[sparrowhawk] == ships; }));
    openMap();
    look(home);
    ASSERT_TRUE(map().region.bases.contains(home));
    utils::gotoTile(TilePos(home));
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
    TilePos from = TilePos(before), to = from;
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

  // Every ship is at home, damaged or not, or destroyed by the other.
  auto alive = [this](int pid) { return server->world.find(pid)->force(sparrowhawk).nAlive; };
  auto left = [&](int pid) { return alive(pid) + server->world.find(pid)->force(sparrowhawk).nInjured; };
  auto& mine = server->world.find(player().pid)->basic();
  auto& his = server->world.find(other)->basic();
  EXPECT_EQ(left(player().pid) + his.nKillEnemy, ships);
  EXPECT_EQ(left(other) + mine.nKillEnemy, ships);
  EXPECT_GT(mine.nKillEnemy + his.nKillEnemy, 0);
  EXPECT_EQ(store().fleets->getForceData()[sparrowhawk], alive(player().pid));
}

/// Everything comes late to the other one, his line breaks now and then, and for ten minutes he has none.
TEST_F(Rivals, meetOverABadLine) {
  // player(), map() and store() mean whoever's script is running, so what the other one needs from
  // here is copied into his script.
  ASSERT_TRUE(reaches("MainScene"));
  // Done on the server's side, before the alliance is founded.
  change([](server::Player& player) { player.basic().nRMB = 100'000; });
  unionMgr->createUnion("Two_Suns", "");
  ASSERT_TRUE(until([] { return player().nGangID != 0; }, 5));
  // True for exactly one such line: a message delivered twice after a break fails just like a lost
  // one.
  auto wasSaid = [](const char* text) {
    return std::ranges::count(chatMgr->getUnionChat(), text, &ChatLog::text) == 1;
  };
  // Set before the second player begins, so his login already runs over this line.
  hasBadLine = true;
  begin([&, alliance = player().nGangID] {
    ASSERT_TRUE(until([] { return director->scene()->name == "MainScene"; }, 300));
    // A request may be lost, so he asks again, up to 20 times at intervals of 15 seconds.
    for (int i = 0; i < 20 && !player().nGangID; i++) unionMgr->joinUnion(alliance), play(15);
    ASSERT_EQ(player().nGangID, alliance);
    chatMgr->sendChat(CHAT_TYPE_UNION, -1, "Hello");
    EXPECT_TRUE(until([&] { return wasSaid("Hello"); }, 60));
    // From here on he has no connection, and the next line plays through the whole of it.
    BadLine::offlineUntil = clock.seconds() + 600;
    play(600);
    // The line said meanwhile must be fetched later, without doubling the one he already had.
    auto hears = [&] { return wasSaid("Are you there?") && wasSaid("Hello"); };
    // Up to 300 seconds to find his way back, through the login if the game sends him there.
    for (int i = 0; i < 60 && !hears(); i++) {
      play(5);
      if (top() == "MessageBoxView") tap("Panel_confirmspeedup/Button_upgradenow");  // back to the login
    }
    EXPECT_TRUE(hears()) << top() << " " << director->scene()->name;
  });
  ASSERT_TRUE(until([&] { return wasSaid("Hello"); }, 900));
  // He waits at most 60 seconds for his own greeting before his line goes, so after 120 he is cut
  // off and will be for minutes yet.
  play(120);
  chatMgr->sendChat(CHAT_TYPE_UNION, -1, "Are you there?");
  EXPECT_TRUE(until([&] { return wasSaid("Are you there?"); }, 5));
  // Keeps this side running past the end of the other's ten minutes.
  play(600);
  EXPECT_TRUE(ended());
}
