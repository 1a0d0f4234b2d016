// A battle of the campaign, six stacks against six, all with missiles: our own work in a frame of its busiest second,
// the frames a second that it holds, and how long a tap on "Attack" waits for the first picture. At most 1 ms; 60
// frames; 0.7 s with the fade.
// Run it with LP_NUM_THREADS=2. bench_battle PICTURE.png also draws it.
#include <cstdio>
#include <thread>

#include "bench/Bench.h"
#include "bench/Game.h"
#include "engine/draw/Canvas.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/util/Navigation.h"

/// Of all threads: the clock on the wall also counts who else uses the machine.
static double processSeconds() {
  timespec t{};
  clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &t);
  return double(t.tv_sec) + double(t.tv_nsec) * 1e-9;
}

int main(int count, char** words) {
  Game game;
  auto& window = *game.window;
  director->replaceScene(std::make_shared<BaseScene>("bench"));
  window.frame();

  auto step = [&] {
    game.clock.advance(1 / 60.);
    director->step(1 / 60.f);
    endFrame();
  };
  for (double before = 0; processSeconds() - before > .01;) {  // what was loaded ahead is read by now
    before = processSeconds();
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
  }
  double tapped = processSeconds();
  std::map<int, int> missiles;
  for (int tier = 0; tier < 6; tier++) missiles[90000003 + 10 * tier] = 80;
  levelMgr->openDun(110212, missiles);
  double opened = processSeconds() - tapped;
  step();
  window.frame();
  double first = processSeconds() - tapped;
  constexpr double fade = .3;  // until the white lets something through

  Canvas pen;  // its frames are never sent: what they cost us, not the rasteriser
  std::vector<double> seconds, own;
  int draws = 0, nodes = 0;
  for (int second = 0; second < 20; second++) {
    own.clear();
    for (int i = 0; i < 60; i++) {
      double start = threadSeconds();
      step();
      pen.begin(design);
      director->draw(pen);
      own.push_back(threadSeconds() - start);
      nodes = std::max(nodes, director->counts().nodes);
    }
    std::ranges::nth_element(own, own.begin() + 30);
    seconds.push_back(own[30]);
  }
  if (count > 1) window.frame(), window.save(words[1]);
  double start = processSeconds();
  constexpr int frames = 600;
  for (int i = 0; i < frames; i++) {
    step(), window.frame();
    draws = std::max(draws, director->counts().draws);
  }
  constexpr double rasterisers = 2;  // LP_NUM_THREADS
  double frame = (processSeconds() - start) / frames / rasterisers;

  bool good = within("our own work, busiest second", *std::ranges::max_element(seconds) * 1000, 1, "ms");
  good &= within("a frame with the rasteriser", frame * 1000, 1000 / 60., "ms");
  good &= within("from the tap to the first picture", first + fade, .7, "s");
  std::printf("%d draws at most, %d nodes, %.3f s to make the scene\n", draws, nodes, opened);
  endMgr();
  director.reset();
  return good ? 0 : 1;
}
