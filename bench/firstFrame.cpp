// From the start of a process to its first frame, with the interface's sheet and some text in it: the engine's share
// of what bench_start measures.
#include <sys/wait.h>
#include <unistd.h>

#include "bench/Bench.h"
#include "engine/core/Files.h"
#include "engine/scene/Director.h"
#include "engine/scene/Label.h"
#include "engine/scene/Sprite.h"
#include "engine/scene/Window.h"

static void showFirstFrame() {
  files().setRoots({}, std::filesystem::current_path());
  pictures::load("ui/Texture/common2");  // read while the window opens
  Window window({.headless = true});
  director = std::make_unique<Director>();
  auto scene = std::make_shared<Node>();
  scene->make<Sprite>(0, "bar_back.png").pos = {320, 500};
  scene->make<Label>(0, "Connecting to the server", TextStyle{.font = "strong", .size = 20, .outline = 2}).pos = {320,
                                                                                                                  540};
  director->replaceScene(scene);
  window.frame();
  double used = processSeconds();
  _exit(window.good() && write(1, &used, sizeof used) > 0 ? 0 : 1);
}

int main(int count, char** words) {
  if (count > 1) showFirstFrame();
  std::vector<double> times;
  for (int i = 0; i < 15; i++) {
    int ends[2];
    if (pipe(ends) != 0) return 1;
    double used = 0;
    if (fork() == 0) {
      dup2(ends[1], 1);
      execl(words[0], words[0], "child", nullptr);
      _exit(1);
    }
    close(ends[1]);
    if (read(ends[0], &used, sizeof used) != sizeof used) return std::printf("no frame was shown\n"), 1;
    close(ends[0]);
    wait(nullptr);
    times.push_back(used);
  }
  return keeps("process start to first frame", quiet(times), 260) ? 0 : 1;
}
