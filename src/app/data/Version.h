#pragma once
#include <string>

#include "common/Version.h"

namespace utils {
bool compareVersion(std::string_view version);                // this client is at least that new
std::string convertToVersionStr(const std::string& version);  // "0.5.0(45)"
}  // namespace utils
