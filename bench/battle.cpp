// A battle of the campaign, six stacks against six, all with missiles: our own work in a frame of its busiest second,
// a frame with the rasteriser, and what a tap on "Attack" costs until the first picture. bench_battle PICTURE.png also
// draws it.
#include <cstdio>
#include <thread>

#include "bench/Game.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/util/Navigation.h"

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

  std::vector<double> seconds, own;
  int draws = 0, nodes = 0;
  for (int second = 0; second < 20; second++) {
    own.clear();
    for (int i = 0; i < 60; i++) {
      own.push_back(game.frame());
      nodes = std::max(nodes, director->counts().nodes);
    }
    seconds.push_back(typical(own));
  }
  if (count > 1) window.frame(), window.save(words[1]);
  double start = processSeconds();
  constexpr int frames = 600;
  for (int i = 0; i < frames; i++) {
    step(), window.frame();
    draws = std::max(draws, director->counts().draws);
  }
  double frame = (processSeconds() - start) / frames;

  bool good = keeps("our own work in a frame, busiest second", *std::ranges::max_element(seconds), .7);
  good &= keeps("a frame with the rasteriser", frame, 45);
  good &= keeps("from the tap to the first picture", first, 180);
  std::printf("%d draws at most, %d nodes, %.3f s to make the scene\n", draws, nodes, opened);
  endMgr();
  director.reset();
  return good ? 0 : 1;
}
