#pragma once
#include <array>
#include <optional>
#include <string>

/// Four whole numbers, the first one weighs most: "0.5.0.45".
using Version = std::array<int, 4>;

namespace utils {
std::optional<Version> parseVersion(std::string_view);
bool compareVersion(std::string_view version);                // this client is at least that new
std::string convertToVersionStr(const std::string& version);  // "0.5.0(45)"
}  // namespace utils
