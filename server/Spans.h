#pragma once
#include <cstdint>

namespace server {

constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;  // seconds

}  // namespace server
