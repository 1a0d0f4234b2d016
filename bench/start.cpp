// From the start of the client to its first frame, and to the base: on the clock, and in processor time, where the
// software rasteriser counts.
#include <sys/resource.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>

#include "engine/core/Clock.h"
#include "engine/core/Files.h"

static double processorTime() {
  rusage used{};
  getrusage(RUSAGE_CHILDREN, &used);
  return double(used.ru_utime.tv_sec + used.ru_stime.tv_sec) +
         double(used.ru_utime.tv_usec + used.ru_stime.tv_usec) * 1e-6;
}

int main(int, char** args) {
  auto client = std::filesystem::absolute(args[0]).parent_path() / "client";
  auto folder = std::filesystem::temp_directory_path() / ("start-" + std::to_string(getpid()));
  SystemClock clock;
  for (std::string goal :
       {"wait 0", "skip\nuntil MainCityLayer", "skip\nuntil MainCityLayer"}) {  // the last one has an account
    writeFile(folder / "script", goal + "\n");
    double began = clock.seconds(), used = processorTime();
    std::string command = "\"" + client.string() + "\" --data \"" + folder.string() + "\" --script \"" +
                          (folder / "script").string() + "\" >/dev/null 2>&1";
    if (std::system(command.c_str()) != 0) return std::printf("%s: failed\n", goal.c_str()), 1;
    std::printf("%-20s %5.2f s, processor %5.2f s\n", goal.c_str(), clock.seconds() - began, processorTime() - used);
  }
  std::filesystem::remove_all(folder);
}
