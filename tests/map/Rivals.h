#pragma once
#include <sys/socket.h>
#include <sys/wait.h>

#include <deque>

#include "engine/draw/Textures.h"
#include "gen/ProtocolConst.h"
#include "gen/tables/building_data_building_order.h"
#include "server/Buffs.h"
#include "server/Buildings.h"
#include "tests/map/MapPlay.h"

/// A line over which everything comes late, in order, and that breaks: what was under way then is lost.
class BadLine : public TcpSocket {
public:
  static inline double offlineUntil = 0;  // by the game's clock; nobody is reached before
  static inline Random dice{1};

  using TcpSocket::TcpSocket;
  void send(std::string_view bytes) override { delay(_out, std::string(bytes)); }
  State poll(std::string& received) override {
    double now = gameClock().seconds();
    if (now < offlineUntil || now > _breaks) return Closed;
    for (; !_out.empty() && _out.front().first <= now; _out.pop_front()) TcpSocket::send(_out.front().second);
    std::string bytes;
    auto state = TcpSocket::poll(bytes);
    if (!bytes.empty()) delay(_in, bytes);
    for (; !_in.empty() && _in.front().first <= now; _in.pop_front()) received += _in.front().second;
    return state == Closed && !_in.empty() ? Open : state;
  }

private:
  using Queue = std::deque<std::pair<double, std::string>>;
  static void delay(Queue& queue, std::string bytes) {
    double lag = dice.whole(0, 9) ? dice.whole(1, 8) / 10. : dice.whole(1, 10);
    double due = std::max(queue.empty() ? 0 : queue.back().first, gameClock().seconds() + lag);
    queue.emplace_back(due, std::move(bytes));
  }
  Queue _in, _out;
  double _breaks = gameClock().seconds() + dice.whole(20, 600);
};

/// Two players with a whole client each, on one server.
class Rivals : public MapPlay {
protected:
  static constexpr int ships = 1000, recall = 14013, relocation = 14001;

  ~Rivals() override { close(_line); }

  /// The other one plays in a process of his own, frame by frame with this one.
  void begin(const std::function<void()>& plays) {
    int ends[2];
    ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, ends), 0);
    std::cout.flush();
    textures::forget();  // ends the threads that still read pictures: the other process would wait for them for ever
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
    networkManager->connect = [this](auto& host, int port) -> std::unique_ptr<Connection> {
      if (hasBadLine) return std::make_unique<BadLine>(host, port);
      return std::make_unique<TcpSocket>(host, port);
    };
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
  bool hasBadLine = false;  // the other one
  bool isWarned() { return at("Panel_alarm").visible; }

private:
  pid_t _other = 1;
  int _line = -1;
};
