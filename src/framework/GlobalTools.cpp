/*
 * Formats a countdown and cuts text into pieces; neither function keeps state.
 */
#include "src/framework/GlobalTools.h"

std::string GetTime(double seconds) {
  auto left = seconds > 0 ? (long long)seconds : 0;
  auto days = left / 86400;
  char text[48];
  // The clock is written behind the days: 90061 seconds give "1d " and then 01:01:01.
  int at = days > 0 ? std::snprintf(text, sizeof text, "%lldd ", days) : 0;
  std::snprintf(text + at, sizeof text - at, "%02lld:%02lld:%02lld", left / 3600 % 24, left / 60 % 60, left % 60);
  return text;
}

std::vector<std::string> split(std::string_view text, std::string_view separators) {
  std::vector<std::string> pieces;
  for (size_t from = text.find_first_not_of(separators); from != text.npos;) {
    // At the last piece npos becomes the text's end.
    size_t to = std::min(text.find_first_of(separators, from), text.size());
    pieces.emplace_back(text.substr(from, to - from));
    from = text.find_first_not_of(separators, to);
  }
  return pieces;
}
