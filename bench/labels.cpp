// 200 countdowns that change in every frame: what a change costs until the label is ready to be drawn.
#include "bench/Bench.h"
#include "engine/core/Files.h"
#include "engine/draw/Canvas.h"
#include "engine/scene/Director.h"
#include "engine/scene/Label.h"

int main() {
  constexpr int labels = 200, frames = 300;
  files().setRoots({}, std::filesystem::current_path());
  director = std::make_unique<Director>();
  auto scene = std::make_shared<Node>();
  std::vector<Label*> all;
  for (int i = 0; i < labels; i++) {
    // Plain pointers that own nothing: the scene has to stay until the last setText below.
    all.push_back(&scene->make<Label>(0, "", TextStyle{.size = 20}));
    // Five to a row, by whole division: label 7 stands in column 2 of row 1, at 300, 38.
    all.back()->pos = {float(i % 5) * 120 + 60, float(i / 5) * 28 + 10};
  }
  director->replaceScene(scene);
  Canvas canvas;
  auto frame = [&] {
    double start = threadSeconds();
    canvas.begin(design);
    director->draw(canvas);
    return threadSeconds() - start;
  };
  std::vector<double> changing;
  for (int i = 0; i < frames; i++) {
    double start = threadSeconds();
    for (int k = 0; k < labels; k++) {
      char text[16];
      // Neighbours lie 61 seconds apart, so seconds and minutes both differ: label 1 begins at
      // 00:01:01, and the last one ends at 12438, which is 03:27:18.
      int t = i + k * 61;
      std::snprintf(text, sizeof text, "%02d:%02d:%02d", t / 3600 % 100, t / 60 % 60, t % 60);
      all[size_t(k)]->setText(text);
    }
    double changed = threadSeconds() - start + frame();
    // The second frame() draws the same labels with no setText in between, so the difference
    // leaves the change alone.
    changing.push_back(changed - frame());  // less what drawing them unchanged costs
  }
  bool good = keeps("200 labels that change", quiet(changing), .15);
  scene.reset();
  director.reset();
  return good ? 0 : 1;
}
