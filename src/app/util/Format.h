#pragma once
#include <string>

namespace utils {

/// 1234567 as "1,234,567".
std::string toDiamondChar(long long number);
/// The same where there is little room: "9,999", "12.3K", "1.2M". Never more than there is.
std::string formatnumberCharE(long long number);
/// Tenths of a percent: 125 is "12.5%".
std::string perMille(int tenths);
/// How long ago that was on the server's clock: "now", "5m ago", "3h ago"; from a day on its date, "3-7".
std::string getTimeStr(int64_t serverTime);
/// The beginning of a text that may be far longer than its line: "The raiders from the north have...".
std::string shortened(const std::string& text, size_t characters);

}  // namespace utils
