#pragma once
#include <cstdint>
#include <ctime>
#include <string>

class Text;

namespace utils {
/// How long ago that was on the server's clock: "3d ago", "2h ago", "5m ago".
std::string computeOffsetStrTime(int64_t time);
/// For mails: "now", "5m ago", "3h ago"; from a day on its date, "3-7".
std::string getTimeStr(int64_t time);
/// What the player's own clock showed then. The server's may stand elsewhere: a world goes on from the latest time that
/// it has seen.
std::tm localDate(int64_t time);
/// "2016-3-7" and "09:05:00", as the player's own clock has it.
void doLabelTime(Text& date, Text& timeOfDay, int64_t time);
std::string localTime(int64_t time);  // both in one
}  // namespace utils
