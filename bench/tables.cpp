// How long all tables take to load.
#include "gen/Tables.h"
#include "bench/Bench.h"
#include "engine/core/Files.h"

int main() {
  files().setRoots({}, ".");
  std::vector<double> times;
  for (int run = 0; run < 10; ++run) {
    // Without this only the first run would start from unloaded tables. Of the ten times, quiet()
    // takes the second smallest.
    tables::unload();
    double start = threadSeconds();
    for (auto* table : tables::all()) table->load();
    times.push_back(threadSeconds() - start);
  }
  return keeps("all tables", quiet(times), 9) ? 0 : 1;
}
