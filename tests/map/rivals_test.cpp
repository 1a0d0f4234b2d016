// Two players with a whole client each, on one server.
#include <sys/socket.h>
#include <sys/wait.h>

#include "server/Buffs.h"
#include "server/Buildings.h"
#include "src/app/layers/map/BaseMove.h"
#include "src/app/layers/map/MapMenu.h"
#include "src/app/modules/map/mapMath.h"
#include "tests/map/MapPlay.h"

class Rivals : public MapPlay {
protected:
  static constexpr int ships = 1000, recall = 14013, relocation = 14001;

  ~Rivals() override { close(_line); }

  /// The other one plays in a process of his own, frame by frame with this one.
  void begin(const std::function<void()>& plays) {
    int ends[2];
    ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, ends), 0);
    std::cout.flush();
    _other = fork();
    _line = ends[_other == 0];
    close(ends[_other != 0]);
    if (_other) return;
    auto address = server->address();
    (void)server.release();  // it lives in the first process
    readDevice(data / "rival", "linux");
    files().setRoots(data / "rival", ".");
    Settings::dispatcher = address;
    restart();
    endFrame();
    networkManager->connect = [](auto& host, int port) { return std::make_unique<TcpSocket>(host, port); };
    plays();
    _exit(HasFailure());
  }
  /// True when all went as the other one expects.
  bool ended() {
    int status = -1;
    bool gone = false;
    auto leaves = [&] {
      if (!gone) gone = waitpid(_other, &status, WNOHANG) == _other;
      return gone;
    };
    EXPECT_TRUE(until(leaves, 300));
    return status == 0;
  }

  void frame() override {
    char turn = 0;
    if (_other) {
      MapPlay::frame();
      if (_line >= 0 && send(_line, &turn, 1, MSG_NOSIGNAL) == 1) (void)!read(_line, &turn, 1);
      return;
    }
    if (read(_line, &turn, 1) != 1) _exit(2);  // the first one has given up
    GlobalVar->checkTutorialFlag = GlobalVar->checkGuideFlag = true;
    clock.advance(1 / 60.f);
    settle([] {});
    director->step(1 / 60.f);
    endFrame();
    (void)!write(_line, &turn, 1);
  }

  const server::Player* rival() {
    for (auto& other : server->world.players())
      if (other.pid != player().pid && other.basic().nBasePos) return &other;
    return nullptr;
  }
  void arm(int pid) {
    change(pid, [](server::Player& player) {
      for (auto& force : player.data.stData.stForce.vForce) force.nAlive = 0;
      player.force(sparrowhawk).nAlive = ships;
      player.basic().nTroopOutNum = 3;
      for (int item : {recall, relocation}) player.addItem(item, 1);
      player.building(server::CentrePlace)->nLevel = 12;  // beginners are left alone
      for (auto& place : tables::building_data_building_order)
        if (place.building_type == server::RadarStation) player.building(place.id)->nLevel = 18;
      server::dropShield(player);
    });
  }
  void march(const char* button = "Button_attack") {
    choose(button);
    ASSERT_TRUE(shows("BattlePrepareLayer"));
    play(.5f);
    tap("Panel_bottom/Button_march");
    ASSERT_TRUE(reaches(TROOP_STATE_MOVE, 5));
  }
  bool isWarned() { return at("Panel_alarm").visible; }

private:
  pid_t _other = 1;
  int _line = -1;
};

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
