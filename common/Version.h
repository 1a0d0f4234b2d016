#pragma once
#include <array>
#include <optional>
#include <string_view>

/// Four whole numbers, the first one weighs most: "0.5.0.45".
using Version = std::array<int, 4>;

namespace utils {
std::optional<Version> parseVersion(std::string_view);
}
