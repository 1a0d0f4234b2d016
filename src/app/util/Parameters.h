#pragma once
#include "gen/Tables.h"

namespace utils {
/// The number in that row of the game's parameters.
inline int getParaValue(int row) {
  auto* parameter = tables::para_client_client.find(row);
  return parameter ? parameter->Value : 0;
}
}  // namespace utils
