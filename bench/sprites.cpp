// 5,000 sprites that all turn, ten to a group that moves: our own work in a frame, and with that of the software
// rasteriser. `bench_sprites 20000` costs hardly more for each.
#include "bench/Bench.h"
#include "engine/core/Files.h"
#include "engine/draw/Canvas.h"
#include "engine/scene/Director.h"
#include "engine/scene/Sprite.h"
#include "engine/scene/Window.h"

int main(int count, char** words) {
  const int sprites = count > 1 ? std::atoi(words[1]) : 5000, frames = 200;
  files().setRoots({}, std::filesystem::current_path());
  Window window({.headless = true});
  director = std::make_unique<Director>();
  auto scene = std::make_shared<Node>();
  Node* group = nullptr;
  for (int i = 0; i < sprites; i++) {
    if (i % 10 == 0) {
      group = &scene->make<Node>(0);
      group->run(forever(seq({moveBy(1, {20, 0}), moveBy(1, {-20, 0})})));
    }
    auto& s = group->make<Sprite>(0, "btn_home.png");
    s.size = {32, 32};
    s.pos = {float(i * 37 % 640), float(i * 91 % 1136)};
    s.run(forever(rotateBy(2, 360)));
  }
  director->replaceScene(scene);

  Canvas counted;  // gathers, and is never drawn
  std::vector<double> own;
  for (int i = 0; i < frames; i++) {
    double start = threadSeconds();
    director->step(1 / 60.f);
    counted.begin(design);
    director->draw(counted);
    own.push_back(threadSeconds() - start);
  }
  double start = processSeconds();  // in all: the rasteriser works on while the next frame begins
  for (int i = 0; i < frames; i++) director->step(1 / 60.f), window.frame();
  double whole = (processSeconds() - start) / frames;
  std::printf("%d sprites, %d draws\n", sprites, director->counts().draws);
  bool good = keeps("our own work in a frame", quiet(own), .42);
  good &= keeps("a frame with the rasteriser", whole, 110);
  scene.reset();
  director.reset();
  return good ? 0 : 1;
}
