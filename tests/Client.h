#pragma once
#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/device/Device.h"
#include "engine/scene/Director.h"
#include "src/app/MyApp.h"

/// The whole client without window and server, on an empty scene. Time moves by `play`. A warning that a test did not announce fails it.
class Client : public ::testing::Test {
protected:
  Client() {
    logSink = [this](bool warning, const std::string& line) {
      if (warning && (expected.empty() || line.find(expected) == line.npos)) ADD_FAILURE() << line;
    };
    setGameClock(clock);
    gameRandom().reseed(1);
    std::filesystem::remove_all(data);
    readDevice(data, "linux");
    files().setRoots(data, ".");
    director = std::make_unique<Director>();
    initMgr();
    director->replaceScene(std::make_shared<BaseScene>("test"));
  }
  ~Client() override {
    endMgr();
    director.reset();
    std::filesystem::remove_all(data);
    logSink = nullptr;
  }

  void play(float seconds) {
    for (constexpr float frame = 1 / 30.f; seconds > 0; seconds -= frame) {
      clock.advance(frame);
      director->step(frame);
      endFrame();
    }
  }
  void tap(Vec2 at) {
    director->tap(at);
    play(.3f);
  }
  void tap(const Node& node) { tap(node.toWorld(node.size * .5f)); }
  /// The class of the screen that the player sees foremost; empty when there is none.
  std::string top() {
    auto* screen = utils::screens().top();
    return screen ? className(typeid(*screen)) : "";
  }

  std::string expected;                               // part of the warnings that are no fault here
  ManualClock clock;
  const std::filesystem::path data = std::filesystem::temp_directory_path() / ("client-test-" + std::to_string(getpid()));
};
