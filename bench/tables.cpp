// How long all tables take to load. At most 60 ms.
#include <iostream>

#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "gen/Tables.h"

int main() {
  files().setRoots({}, ".");
  double best = 1;
  for (int run = 0; run < 10; ++run) {
    tables::unload();
    double start = SystemClock().seconds();
    for (auto* table : tables::all()) table->load();
    best = std::min(best, SystemClock().seconds() - start);
  }
  std::cout << tables::all().size() << " tables in " << best * 1000 << " ms\n";
  return best > .06;
}
