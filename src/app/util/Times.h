#pragma once
#include <cstdint>
#include <string>

class Text;

namespace utils {
/// How long ago that was on the server's clock: "3d ago", "2h ago", "5m ago".
std::string computeOffsetStrTime(int64_t time);
/// "2016-3-7" and "09:05:00", as the player's own clock has it.
void doLabelTime(Text& date, Text& timeOfDay, int64_t time);
std::string localTime(int64_t time);  // both in one
}  // namespace utils
