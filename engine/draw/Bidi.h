#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

/// Hebrew and Arabic run to the left, also in the midst of a line that runs to the right, and numbers in them run to
/// the right again. The depth of such changes is a level: what is odd runs to the left.
struct Levels {
  std::vector<uint8_t> bytes;  // of the line; empty: all runs to the right, as nearly always
  uint8_t line = 0;            // where it begins, and to where it runs as a whole
};
Levels levels(std::string_view line);
