#pragma once
#include <algorithm>
#include <vector>

/// The height at `at` of the lines from 0 through the points (x, y). The last line goes on; below 0 there is nothing.
inline double along(const std::vector<int>& x, const std::vector<int>& y, double at) {
  size_t count = std::min(x.size(), y.size());
  if (count < 2 || at <= 0) return 0;
  if (at <= x[0]) return at * y[0] / x[0];
  size_t end = 1;
  while (end + 1 < count && at > x[end]) end++;
  return y[end - 1] + (at - x[end - 1]) * (y[end] - y[end - 1]) / (x[end] - x[end - 1]);
}
