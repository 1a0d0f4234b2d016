// The home base with every place built and everything moving: our own work in a frame, its draws, and the frames a second that it holds.
// bench_base [PICTURE.png [SECONDS [X Y ZOOM]]] only draws it then, the camera there.
#include <chrono>
#include <cstdio>

#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/device/Device.h"
#include "engine/draw/Window.h"
#include "engine/scene/Director.h"
#include "src/app/data/GlobalMgr.h"
#include "src/app/layers/base/MainCity.h"
#include "src/app/util/ScreenStack.h"
#include "tests/FullBase.h"

int main(int count, char** words) {
  logSink = [](bool warning, const std::string& line) {
    if (warning) std::fprintf(stderr, "%s\n", line.c_str());
  };
  auto data = std::filesystem::temp_directory_path() / "bench-base";
  ManualClock clock;
  setGameClock(clock);
  gameRandom().reseed(1);
  readDevice(data, "linux");
  files().setRoots(data, ".");
  director = std::make_unique<Director>();
  Window window({.headless = true});
  if (!window.good()) return 1;
  initMgr();
  while (globalManager->appPreload().step <= 42) {}
  globalManager->playerinfoMgr->initPlayerData(fullBase());
  auto scene = std::make_shared<BaseScene>("bench");
  director->replaceScene(scene);
  auto city = std::static_pointer_cast<MainCityLayer>(utils::makeScreen<MainCityLayer>());
  scene->screens.createLayer(city);

  double own = 0;
  auto play = [&](float seconds) {
    int frames = int(seconds * 60);
    own = 0;
    for (int i = 0; i < frames; i++) {
      auto start = std::chrono::steady_clock::now();
      clock.advance(1 / 60.);
      globalManager->globalUpdate(1 / 60.f);
      director->step(1 / 60.f);
      own += std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
      endFrame();
      window.frame();
    }
    return frames;
  };
  if (count > 1) {
    play(.1f);
    if (count > 5) city->sv.zoomAbout(display::centre, float(std::atof(words[5])));
    if (count > 4) city->bgWIdget.pos = city->sv.framed({float(std::atof(words[3])), float(std::atof(words[4]))}, display::centre, city->sv.scale);
    play(count > 2 ? float(std::atof(words[2])) : 1);
    window.save(words[1]);
  } else {
    play(3);
    auto start = std::chrono::steady_clock::now();
    int frames = play(10);
    double all = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    std::printf("%.3f ms of steps, %d draws, %d nodes, %.0f frames a second\n", own / frames * 1000, director->counts().draws, director->counts().nodes, frames / all);
  }
  city.reset();
  scene.reset();
  endMgr();
  director.reset();
}
