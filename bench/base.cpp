// The home base with every place built and everything moving: our own work in a frame, its draws, the frames a second
// that it holds, and what memory an hour of it takes. At most 0.5 ms and 40 draws; 60 frames; nothing. bench_base
// [PICTURE.png [SECONDS [X Y ZOOM]]] only draws it then, the camera there.
#include <malloc.h>
#include <time.h>

#include <chrono>
#include <cstdio>

#include "bench/Game.h"
#include "engine/draw/Canvas.h"
#include "src/app/layers/base/MainCity.h"
#include "src/app/layers/base/Screens.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/util/Navigation.h"

int main(int count, char** words) {
  Game game;
  auto& window = *game.window;
  auto scene = std::make_shared<BaseScene>("bench");
  director->replaceScene(scene);
  auto city = std::static_pointer_cast<MainCityLayer>(utils::makeScreen<MainCityLayer>());
  scene->screens.createLayer(city);

  Canvas pen;       // its frames are never sent: what they cost us, not the rasteriser
  auto work = [] {  // of this thread; others may want the machine too
    timespec t;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t);
    return double(t.tv_sec) + double(t.tv_nsec) * 1e-9;
  };
  std::vector<double> own;
  auto play = [&](float seconds, bool seen) {
    for (int i = 0; i < int(seconds * 60); i++) {
      double start = work();
      game.clock.advance(1 / 60.);
      globalManager->globalUpdate(1 / 60.f);
      director->step(1 / 60.f);
      pen.begin(design);
      director->draw(pen);
      own.push_back(work() - start);
      endFrame();
      if (seen) window.frame();
    }
  };
  bool slow = false;
  if (count > 1) {
    play(.1f, true);
    if (count > 5) city->sv.zoomAbout(display::centre, float(std::atof(words[5])));
    if (count > 4) city->sv.show(city->sv.framed({float(std::atof(words[3])), float(std::atof(words[4]))}));
    play(count > 2 ? float(std::atof(words[2])) : 1, true);
    window.save(words[1]);
  } else {
    play(1, true);
    own.clear();
    play(10, false);
    std::ranges::nth_element(own, own.begin() + long(own.size() / 2));
    auto start = std::chrono::steady_clock::now();
    play(5, true);
    double all = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    std::printf("%.2f ms of our own, %d draws, %d nodes, %.0f frames a second\n", own[300] * 1000,
                director->counts().draws, director->counts().nodes, 300 / all);
    slow = own[300] > .0005 || director->counts().draws > 40;

    auto hour = [&](int minutes) {
      for (int minute = 0; minute < minutes; minute++) {
        for (auto& [position, slot] : city->_buildWidgetArray)
          if (slot.ready()) slot.greedRes(true);
        for (int i = 0; i < 600; i++) {
          game.clock.advance(.1);
          globalManager->globalUpdate(.1f);
          director->step(.1f);
          endFrame();
        }
        store().initPlayerData(fullBase());  // all of it begins anew
        utils::pushLayer<ResStationLayer>();
        utils::popLayer();
      }
      return mallinfo2().uordblks;
    };
    size_t before = hour(5), after = hour(60);
    std::printf("%+ld KB in an hour\n", (long(after) - long(before)) / 1024);
  }
  city.reset();
  scene.reset();
  endMgr();
  director.reset();
  return slow;
}
