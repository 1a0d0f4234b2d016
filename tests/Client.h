#pragma once
#include <gtest/gtest.h>
#include <unistd.h>

#include <ranges>

#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/device/Device.h"
#include "engine/scene/Armature.h"
#include "engine/scene/Window.h"
#include "gen/protocol/session.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/GlobalVar.h"
#include "src/app/MyApp.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/Startup.h"
#include "src/app/util/Navigation.h"

/// The whole client without window and server, on an empty scene. Time moves by `play`. A warning that a test did not
/// announce fails it.
class Client : public ::testing::Test {
protected:
  Client() {
    logSink = [this](bool warning, const std::string& line) {
      bool announced = !expected.empty() && line.find(expected) != line.npos;
      if (warning && !announced && !isArt(line)) ADD_FAILURE() << line;
    };
    setGameClock(clock);
    gameRandom().reseed(1);
    std::filesystem::remove_all(data);
    readDevice(data, "linux");
    files().setRoots(data, ".");
    director = std::make_unique<Director>();
    initMgr();
    GlobalVar->checkGuideFlag = true;
    director->replaceScene(std::make_shared<BaseScene>("test"));
    networkManager->connect = [this](auto&, int) { return std::make_unique<Line>(*this); };
    reconnect();
    sent.clear();
  }
  ~Client() override {
    endMgr();
    director.reset();
    std::filesystem::remove_all(data);
    logSink = nullptr;
  }

  /// What a test sets by hand; the client's own code can't.
  static PlayerData& playerData() { return const_cast<PlayerData&>(store()._playerData); }

  void play(float seconds) {
    for (constexpr float frame = 1 / 30.f; seconds > 0; seconds -= frame) {
      clock.advance(frame);
      director->step(frame);
      endFrame();
    }
  }
  /// Of what has just opened there, a person first sees what it is. `director->tap` doesn't.
  void tap(Vec2 at) {
    for (auto* above = director->touched(at); above && above->name == "shield"; above = director->touched(at))
      play(1 / 30.f);
    director->tap(at);
    play(.3f);
  }
  void tap(const Node& node) {
    auto slidesIn = [](auto* screen) { return screen->widget().pos.x > display::centre.x + 1; };
    while (std::ranges::any_of(utils::screens().shown(), slidesIn)) play(1 / 30.f);
    tap(node.toWorld(node.size * .5f));
  }
  /// The class of the screen that the player sees foremost; empty when there is none.
  std::string top() {
    auto* screen = utils::screens().top();
    return screen ? className(typeid(*screen)) : "";
  }

  /// A widget of the foremost screen that has it.
  template <class T = Widget>
  T& at(const std::string& path) {
    for (auto* screen : std::views::reverse(utils::screens().shown()))
      if (auto* found = dynamic_cast<T*>(findByPath(screen->widget(), path))) return *found;
    throw std::runtime_error("no screen has " + path);
  }
  bool shows(std::string_view screen) {
    return std::ranges::any_of(utils::screens().shown(),
                               [&](auto* open) { return className(typeid(*open)) == screen; });
  }
  std::string text(const std::string& path) { return at<Text>(path).text(); }
  template <std::convertible_to<std::string> Path>
  void tap(const Path& path) {
    tap(at(path));
  }
  template <class R>
  int sentOf() const {
    return int(std::ranges::count_if(sent, [](auto& packet) { return packet.template as<R>() != nullptr; }));
  }

  /// What the player sees, as a picture in the folder that the environment variable GALLERY names. Without one nothing
  /// is drawn.
  void shot(const std::string& name) {
    if (!folder) return;
    openWindow();
    _window->frame();
    EXPECT_TRUE(_window->save(std::filesystem::path(folder) / (name + ".png")));
  }

  /// Before anything is painted into a picture of its own, if a shot shall show that.
  void openWindow() {
    if (_window) return;
    pictures::index();
    armatures::index();
    _window = std::make_unique<Window>(WindowOptions{.headless = true});
  }

  /// The line breaks and is mended: what was ordered may be ordered again.
  void reconnect() {
    networkManager->onSocketConnectClicked("", 0);
    play(.1f);
  }

  /// What the server says: networkManager->receive(SCUseItemResp{...}). What it was asked, without heartbeats:
  std::vector<Packet> sent;
  template <class R>
  const R* lastSent() const {
    return sent.empty() ? nullptr : sent.back().as<R>();
  }

  const char* const folder = std::getenv("GALLERY");
  std::string expected;  // part of the warnings that are no fault here
  ManualClock clock;
  const std::filesystem::path data =
      std::filesystem::temp_directory_path() / ("client-test-" + std::to_string(getpid()));

private:
  std::unique_ptr<Window> _window;
  /// What lacks a picture or a sound works all the same; `client --check-data art` tells.
  static bool isArt(std::string_view line) {
    for (auto* domain : {"armatures: ", "pictures: ", "particles: ", "sound: "})
      if (line.starts_with(domain)) return true;
    return false;
  }
  struct Line : Connection {
    explicit Line(Client& test) : test(test) {}
    void send(std::string_view bytes) override {
      for (auto& packet : buffer.parsePackets(bytes))
        if (!packet.as<CS_HEARTBEAT>()) test.sent.push_back(packet);
    }
    State poll(std::string& received) override {
      received += PacketBuffer::createPacket(SC_HEARTBEAT{.nTimeStamp = int32_t(test.clock.unixTime())});
      return Open;
    }
    Client& test;
    PacketBuffer buffer;
  };
};
