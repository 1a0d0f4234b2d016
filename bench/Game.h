#pragma once
#include <unistd.h>

#include <filesystem>

#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/device/Device.h"
#include "engine/draw/Window.h"
#include "engine/scene/Director.h"
#include "src/app/data/GlobalMgr.h"
#include "src/app/Startup.h"
#include "tests/FullBase.h"

/// The client with a full base and its tables, drawn offscreen, on a clock that only moves by hand.
struct Game {
  Game() {
    logSink = [](bool warning, const std::string& line) {
      if (warning) std::fprintf(stderr, "%s\n", line.c_str());
    };
    setGameClock(clock);
    gameRandom().reseed(1);
    readDevice(data, "linux");
    files().setRoots(data, ".");
    director = std::make_unique<Director>();
    window = std::make_unique<Window>(WindowOptions{.headless = true});
    if (!window->good()) std::exit(1);
    initMgr();
    while (globalManager->appPreload().step <= 42) {}
    store().initPlayerData(fullBase());
  }
  ~Game() { std::filesystem::remove_all(data); }
  const std::filesystem::path data = std::filesystem::temp_directory_path() / ("bench-" + std::to_string(getpid()));
  ManualClock clock;
  std::unique_ptr<Window> window;
};
