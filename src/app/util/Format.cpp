/*
 * Turns numbers and long texts into what fits on a screen. The functions keep no state, and the
 * short form of a number falls back on the grouped one while it is small.
 */
#include "src/app/util/Format.h"

#include "engine/core/Numbers.h"
#include "engine/core/Utf8.h"
#include "engine/draw/Fonts.h"

namespace utils {

std::string toDiamondChar(long long number) { return grouped(number); }

std::string formatnumberCharE(long long number) {
  constexpr std::pair<long long, char> units[] = {{1'000'000'000, 'B'}, {1'000'000, 'M'}, {1'000, 'K'}};
  long long size = std::abs(number);
  if (size < 10'000) return toDiamondChar(number);
  auto [unit, sign] = *std::ranges::find_if(units, [&](auto& u) { return size >= u.first; });
  std::string text = std::to_string(number / unit);
  // Digits are cut, not rounded: 12,345 gives 12 and a tenth of 3, "12.3K"; 12,045 is "12K". The
  // tenth comes from `size`, so a negative number has its minus only in front.
  if (auto tenth = size / (unit / 10) % 10) text += "." + std::to_string(tenth);
  return text + sign;
}

std::string perMille(int tenths) {
  char text[24];
  std::snprintf(text, sizeof text, "%.1f%%", tenths / 10.);
  return text;
}

std::string shortened(const std::string& text, size_t characters) {
  constexpr size_t dots = 3;  // take as much room as so many letters
  // For a blank text `begin` is the text's length, and the line comes out empty.
  auto begin = std::min(text.find_first_not_of(" \r\n"), text.size()), end = text.find_first_of("\r\n", begin);
  auto line = text.substr(begin, end - begin);
  size_t cut = 0, letters = 0;
  for (size_t at = 0; at < line.size();) {
    size_t letter = at;
    // Marks take no room and are not counted. The cut falls before the first letter too many.
    if (!fonts::isMark(nextCharacter(line, at)) && letters++ == characters) cut = letter;
  }
  // With a limit of 10, 13 letters stay whole, and 14 become 10 and the dots.
  if (letters > characters + dots) return line.substr(0, cut) + "...";
  return text.find_first_not_of(" \r\n", end) == text.npos ? line : line + "...";
}

}  // namespace utils
