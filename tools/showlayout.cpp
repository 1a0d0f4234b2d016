// Draws layouts as the game does: showlayout OUT.png LAYOUT.xml [TIMELINE SECONDS]. Run it from the project's root.
#include <cstdio>
#include <cstdlib>

#include "engine/core/Files.h"
#include "engine/scene/Director.h"
#include "engine/scene/Window.h"
#include "engine/ui/Widget.h"

int main(int count, char** words) {
  if (count != 3 && count != 5) {
    std::fputs("showlayout OUT.png LAYOUT.xml [TIMELINE SECONDS]\n", stderr);
    return 2;
  }
  int warnings = 0;
  // Installed before the layout loads, so warnings raised during loading are counted as well as
  // those from stepping and drawing.
  logSink = [&](bool warning, const std::string& line) {
    if (warning) std::fprintf(stderr, "%s\n", line.c_str());
    warnings += warning;
  };
  files().setRoots(std::filesystem::current_path(), std::filesystem::current_path());
  director = std::make_unique<Director>();
  auto scene = std::make_shared<Node>();
  director->replaceScene(scene);
  auto& layout = scene->add(loadLayout(words[2]));
  layout.pos = design.centre();
  Window window({.headless = true});
  if (!window.good()) return 1;
  if (count == 5) {
    layout.play(words[3]);
    // Fixed steps round the time up: 0.04 seconds takes three steps. Text that isn't a number
    // parses as 0 and takes none.
    for (float left = std::strtof(words[4], nullptr); left > 0; left -= 1 / 60.f) director->step(1 / 60.f);
  }
  // Runs with or without a timeline, so the picture is one step past SECONDS.
  director->step(1 / 60.f);
  window.frame();
  // Saving comes first in the test, so warnings fail the run but still leave an image to inspect.
  return window.save(words[1]) && warnings == 0 ? 0 : 1;
}
