// From the start of the client to its first frame, and to the base, with the software rasteriser's share.
#include <sys/resource.h>
#include <unistd.h>

#include "bench/Bench.h"
#include "engine/core/Files.h"

// Counts only children that have ended and been waited for, and adds up over all of them. So a
// caller takes the difference of two calls, the second after the child is done.
static double processorTime() {
  rusage used{};
  getrusage(RUSAGE_CHILDREN, &used);
  return double(used.ru_utime.tv_sec + used.ru_stime.tv_sec) +
         double(used.ru_utime.tv_usec + used.ru_stime.tv_usec) * 1e-6;
}

int main(int, char** args) {
  // The client is looked for in the directory of this program, whatever the working directory is.
  auto client = std::filesystem::absolute(args[0]).parent_path() / "client";
  auto folder = std::filesystem::temp_directory_path() / ("start-" + std::to_string(getpid()));
  struct Way {
    const char *what, *script;
    double limit;
  };
  bool good = true;
  // The order matters: all three share one data folder that isn't emptied in between, so the last
  // way starts from what the one before it left.
  for (auto& [what, script, limit] : {Way{"to the first frame", "wait 0.001", 430},
                                      {"to a new base", "skip\nuntil MainCityLayer", 4200},
                                      {"to the base again", "skip\nuntil MainCityLayer", 4200}}) {
    writeFile(folder / "script", std::string(script) + "\n");
    double used = processorTime();
    std::string command = "\"" + client.string() + "\" --data \"" + folder.string() + "\" --script \"" +
                          (folder / "script").string() + "\" >/dev/null 2>&1";
    if (std::system(command.c_str()) != 0) return std::printf("%s: failed\n", what), 1;
    good &= keeps(what, processorTime() - used, limit);
  }
  std::filesystem::remove_all(folder);
  return good ? 0 : 1;
}
