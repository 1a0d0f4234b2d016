#pragma once
#include <time.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <map>
#include <string>
#include <vector>

/// CPU time of this thread alone: what other work on the machine does to the clock on the wall doesn't count.
inline double threadSeconds() {
  timespec t{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t);
  return double(t.tv_sec) + double(t.tv_nsec) * 1e-9;
}
/// Of all threads, the rasteriser's too.
inline double processSeconds() {
  timespec t{};
  clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &t);
  return double(t.tv_sec) + double(t.tv_nsec) * 1e-9;
}
/// The value below which so many of them lie.
inline double at(double share, std::vector<double> all) {
  auto found = all.begin() + long(double(all.size()) * share);
  std::ranges::nth_element(all, found);
  return *found;
}
/// The time of the quietest tenth: others may use the machine as well, and its caches.
inline double quiet(std::vector<double> all) { return at(.1, std::move(all)); }
inline double typical(std::vector<double> all) { return at(.5, std::move(all)); }
/// Prints one line, and answers whether the figure keeps to its limit.
inline bool within(const char* what, double value, double limit, const char* unit) {
  std::printf("%-44s %8.3f %s (at most %g)%s\n", what, value, unit, limit, value <= limit ? "" : "  TOO MUCH");
  return value <= limit;
}

/// A fixed piece of work, of the sort that the game does: it allocates, looks up, sorts and calculates. A millisecond
/// where the limits were set.
[[gnu::noinline]] inline double fixedWork() {
  std::map<std::string, std::vector<float>> all;
  uint32_t dice = 1;
  auto next = [&dice] { return dice = dice * 1664525 + 1013904223; };
  for (int i = 0; i < 4000; i++) all["a key of some length " + std::to_string(next() >> 22)].push_back(float(next()));
  double sum = 0;
  for (int round = 0; round < 34; round++)
    for (auto& [key, values] : all) {
      std::ranges::sort(values);
      for (float& value : values) sum += value = std::sqrt(value + float(round)) * 1000;
    }
  return sum;
}
/// How long that takes here and now, in seconds.
inline double measure() {
  std::vector<double> all;
  for (int i = 0; i < 50; i++) {
    double start = threadSeconds();
    volatile double sum = fixedWork();
    (void)sum;
    all.push_back(threadSeconds() - start);
  }
  return quiet(all);
}
/// Machines differ by more than what a change costs. So the limit of a time is told in pieces of fixed work that is
/// measured beside it, and holds on all of them: some 1.7 times of what it took when it was set.
inline bool keeps(const char* what, double seconds, double limit) {
  double share = seconds / measure();
  std::printf("%-44s %8.3f ms, %8.4f of the fixed work (at most %g)%s\n", what, seconds * 1000, share, limit,
              share <= limit ? "" : "  TOO SLOW");
  return share <= limit;
}
