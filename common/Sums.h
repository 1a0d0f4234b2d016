#pragma once
#include <algorithm>
#include <cstdint>

/// Adds to a sum of numbers that somebody else has sent: it stops at what a number of the wire can hold.
constexpr void addTo(int32_t& sum, int64_t more) {
  sum = int32_t(std::clamp<int64_t>(sum + more, INT32_MIN, INT32_MAX));
}
