#pragma once
#include <unistd.h>

#include <filesystem>

#include "bench/Bench.h"
#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/device/Device.h"
#include "engine/draw/Canvas.h"
#include "engine/scene/Director.h"
#include "engine/scene/Window.h"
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
  /// Plays a sixtieth of a second and gathers its picture, which is never sent: what it costs us, not the rasteriser,
  /// in seconds.
  double frame() {
    double start = threadSeconds();
    clock.advance(1 / 60.);
    globalManager->globalUpdate(1 / 60.f);
    director->step(1 / 60.f);
    pen.begin(design);
    director->draw(pen);
    double took = threadSeconds() - start;
    endFrame();
    return took;
  }
  const std::filesystem::path data = std::filesystem::temp_directory_path() / ("bench-" + std::to_string(getpid()));
  ManualClock clock;
  std::unique_ptr<Window> window;
  Canvas pen;
};
