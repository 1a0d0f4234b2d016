// From the start of a process to its first frame, with the interface's sheet and some text in it.
#include <sys/wait.h>
#include <unistd.h>

#include "bench/Bench.h"
#include "engine/core/Files.h"
#include "engine/draw/Label.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Window.h"
#include "engine/scene/Director.h"

static void showFirstFrame() {
  files().setRoots({}, std::filesystem::current_path());
  pictures::load("ui/Texture/common2");               // read while the window opens
  Window window({.headless = true});
  director = std::make_unique<Director>();
  auto scene = std::make_shared<Node>();
  scene->make<Sprite>(0, "bar_back.png").pos = {320, 500};
  scene->make<Label>(0, "Connecting to the server", TextStyle{.font = "strong", .size = 20, .outline = 2}).pos = {320, 540};
  director->replaceScene(scene);
  window.frame();
  _exit(window.good() ? 0 : 1);
}

int main(int count, char** words) {
  if (count > 1) showFirstFrame();
  std::vector<double> times;
  for (int i = 0; i < 15; i++) {
    double start = wallSeconds();
    if (fork() == 0) {
      execl(words[0], words[0], "child", nullptr);
      _exit(1);
    }
    int status = 0;
    wait(&status);
    if (status != 0) return std::printf("no frame was shown\n"), 1;
    times.push_back(wallSeconds() - start);
  }
  return within("process start to first frame", median(times), .2, "s") ? 0 : 1;
}
