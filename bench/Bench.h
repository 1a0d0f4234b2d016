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
inline double median(std::vector<double> all) {
  std::ranges::nth_element(all, all.begin() + long(all.size() / 2));
  return all[all.size() / 2];
}
/// Prints one line, and answers whether the figure keeps to its limit.
inline bool within(const char* what, double value, double limit, const char* unit) {
  std::printf("%-44s %8.3f %s (at most %g)%s\n", what, value, unit, limit, value <= limit ? "" : "  TOO SLOW");
  return value <= limit;
}
