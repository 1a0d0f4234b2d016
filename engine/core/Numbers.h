/*
 * Reads numbers from text and writes them with commas, reporting bad input by its result instead
 * of throwing.
 */
#pragma once
#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <optional>
#include <string>
#include <string_view>

/// std::from_chars. Clang's own standard library, that of most phones, has it for whole numbers only.
template <class T>
std::from_chars_result readNumber(const char* at, const char* end, T& number) {
#ifndef __cpp_lib_to_chars
  if constexpr (std::is_floating_point_v<T>) {
    constexpr std::string_view signs = "0123456789.eE-+";
    // The copy ends with a zero, which strtod needs, and stops at other letters, so "inf" and
    // hexadecimal stay out. Of "12px" it holds "12".
    std::string text(at, std::find_if(at, end, [&](char c) { return signs.find(c) == signs.npos; }));
    char* after = text.data();
    // strtod would take a leading plus, from_chars does not: `after` stays at the start, which
    // means invalid.
    double value = text.starts_with('+') ? 0 : std::strtod(text.c_str(), &after);
    if (after == text.data()) return {at, std::errc::invalid_argument};
    at += after - text.data();
    if (!std::isfinite(T(value))) return {at, std::errc::result_out_of_range};
    number = T(value);
    return {at, std::errc()};
  } else
#endif
    return std::from_chars(at, end, number);
}

/// The whole number that all of the text is.
template <class T = int>
std::optional<T> wholeNumber(std::string_view text) {
  T number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // Empty text, " 12" and "12a" all give none.
  return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

/// 12345 as "12,345".
inline std::string grouped(long long number) {
  std::string text = std::to_string(number);
  // The bound is 1 for a negative number, so that -123456 becomes "-123,456" with no comma after
  // the sign.
  for (int at = int(text.size()) - 3; at > (number < 0); at -= 3) text.insert(size_t(at), 1, ',');
  return text;
}
