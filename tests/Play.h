#pragma once
#include "engine/net/Http.h"
#include "server/LocalServer.h"
#include "src/app/GlobalVar.h"
#include "src/app/util/OnStage.h"
#include "tests/Client.h"

/// The client from its start, with the local server at the other end of real connections. Both live by the same clock.
class Play : public Client {
protected:
  Play() { start(); }
  ~Play() override {
    Settings::dispatcher.clear();
    server.reset();
  }

  /// As if somebody had started the program: what lies in the writable directory is still there.
  void start(const std::string& platform = "linux") {
    readDevice(phone, platform);
    files().setRoots(phone, ".");
    files().purge();
    Settings::dispatcher = server->address();
    restart();
    endFrame();
    networkManager->connect = [this](auto& host, int port) { return std::make_unique<Line>(*this, host, port); };
  }
  /// The line to the game server breaks; a new one can be had at once.
  void cut() { ++_cuts; }
  virtual void frame() {
    GlobalVar->checkTutorialFlag = !story, GlobalVar->checkGuideFlag = !story && !tour;  // also after a restart
    clock.advance(1 / 60.f);
    settle([this] { server->poll(); });
    director->step(1 / 60.f);
    endFrame();
  }
  /// For `swallows`.
  static std::function<bool(const Packet&)> firstOfEach() {
    return [lost = std::set<std::string>()](const Packet& packet) mutable {
      std::string name = packet.type->name;
      return name.ends_with("Resp") && lost.insert(name).second;
    };
  }
  void play(float seconds) {
    for (; seconds > 0; seconds -= 1 / 60.f) frame();
  }
  template <class Condition>
  bool until(Condition condition, float seconds = 60) {
    for (; seconds > 0 && !condition(); seconds -= 1 / 60.f) frame();
    return condition();
  }
  /// Until that scene runs, and no fade covers it.
  bool reaches(const std::string& scene) {
    bool there = until([&] { return director->scene()->name == scene; });
    play(1);  // the fade
    return there;
  }
  bool shows(const std::string& screen) {
    return until([&] { return top() == screen; });
  }
  void tap(const std::string& path) {
    auto* widget = findByPath(utils::screens().top()->widget(), path);
    ASSERT_TRUE(widget) << path;
    ASSERT_TRUE(until([&] { return utils::isWithinReach(*widget); }, 1)) << path;
    director->tap(widget->toWorld(widget->size * .5f));
    play(.6f);
  }

  std::filesystem::path phone = data;  // another one belongs to another player
  bool story = false;                  // new players see the opening story, and are led through their first day
  bool tour = false;                   // only the second
  std::function<float()> lag;          // seconds that the server's next words take to arrive
  std::function<bool(const Packet&)> swallows;  // what never arrives
  std::unique_ptr<LocalServer> server =
      std::make_unique<LocalServer>(clock, LocalServer::Options{.data = data / "server"});

private:
  struct Line : TcpSocket {
    Line(Play& play, const std::string& host, int port) : TcpSocket(host, port), play(play), cuts(play._cuts) {}
    State poll(std::string& received) override {
      if (cuts != play._cuts) return Closed;
      if (!play.lag && !play.swallows) return TcpSocket::poll(received);
      std::string bytes;
      auto state = TcpSocket::poll(bytes);
      double now = play.clock.seconds();
      for (auto& packet : buffer.parsePackets(bytes)) {
        if (play.swallows && play.swallows(packet)) continue;
        last = std::max(last, now + (play.lag ? play.lag() : 0));
        coming.emplace_back(last, PacketBuffer::createPacket(*packet.type, packet.body.get()));
      }
      for (; !coming.empty() && coming.front().first <= now; coming.pop_front()) received += coming.front().second;
      return state;
    }
    Play& play;
    int cuts;
    PacketBuffer buffer;
    std::deque<std::pair<double, std::string>> coming;  // when, and what
    double last = 0;
  };
  int _cuts = 0;
};
