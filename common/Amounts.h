#pragma once
#include <array>

#include "gen/ProtocolConst.h"

/// How much of each resource, by GAME_RESOURCE_TYPE_CRYSTAL and its like.
using Amounts = std::array<int64_t, GAME_RESOURCE_TYPE_NUM>;

constexpr Amounts amounts(int64_t crystal, int64_t electricity, int64_t gas, int64_t antimatter) {
  return {antimatter, crystal, electricity, gas, 0};
}
/// Thousandths of a cost times a player's factor in thousandths, as whole resources.
constexpr Amounts whole(Amounts millionths) {
  for (auto& cost : millionths) cost = (cost + 999'999) / 1'000'000;
  return millionths;
}
