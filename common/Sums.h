#pragma once
#include <algorithm>
#include <cstdint>

/// As much of a number as one of the wire can hold.
constexpr int32_t onWire(int64_t number) { return int32_t(std::clamp<int64_t>(number, INT32_MIN, INT32_MAX)); }

/// Adds to a sum of the wire, which stops at what it can hold.
constexpr void addTo(int32_t& sum, int64_t more) { sum = onWire(sum + more); }
