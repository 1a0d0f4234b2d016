#pragma once
#include <string>

namespace utils {

/// 1234567 as "1,234,567".
std::string toDiamondChar(long long number);
/// The same where there is little room: "9,999", "12.3K", "1.2M". Never more than there is.
std::string formatnumberCharE(long long number);
/// Tenths of a percent: 125 is "12.5%".
std::string perMille(int tenths);
/// The beginning of a text that may be far longer than its line: "The raiders from the north have...".
std::string shortened(const std::string& text, size_t characters);

}  // namespace utils
