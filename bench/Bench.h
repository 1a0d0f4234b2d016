#pragma once
#include <time.h>

#include <algorithm>
#include <cstdio>
#include <vector>

/// CPU time of this thread alone: what other work on the machine does to the clock on the wall doesn't count.
inline double threadSeconds() {
  timespec t{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t);
  return double(t.tv_sec) + double(t.tv_nsec) * 1e-9;
}
inline double wallSeconds() {
  timespec t{};
  clock_gettime(CLOCK_MONOTONIC, &t);
  return double(t.tv_sec) + double(t.tv_nsec) * 1e-9;
}
/// The time of the quietest tenth: others may use the machine as well, and its caches.
inline double quiet(std::vector<double> all) {
  auto at = all.begin() + long(all.size() / 10);
  std::ranges::nth_element(all, at);
  return *at;
}
/// Prints one line, and answers whether the figure keeps to its limit.
inline bool within(const char* what, double value, double limit, const char* unit) {
  std::printf("%-44s %8.3f %s (at most %g)%s\n", what, value, unit, limit, value <= limit ? "" : "  TOO SLOW");
  return value <= limit;
}
