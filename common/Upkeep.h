#pragma once
#include <algorithm>
#include <cstdint>

/// Electricity that a fleet takes in an hour, of thousandths that its ships want and a player's factor. However many
/// there are, they leave half of what the base has made in it: it would never grow again.
constexpr int64_t upkeepOf(int64_t thousandths, int64_t factor, int64_t income) {
  return std::min(thousandths * factor / 1'000'000, income / 2);
}
