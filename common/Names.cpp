#include "common/Names.h"

#include <wctype.h>

#include <algorithm>
#include <clocale>

#include "engine/net/Bytes.h"

namespace {

std::u32string charactersOf(const std::string& text) {
  std::u32string all;
  for (unsigned char byte : repairUtf8(text))
    if (byte < 0x80) all += byte;
    else if (byte >= 0xC0) all += char32_t(byte & (byte < 0xE0 ? 0x1F : byte < 0xF0 ? 0x0F : 0x07));
    else all.back() = all.back() << 6 | (byte & 0x3F);
  return all;
}

void append(std::string& text, char32_t c) {
  if (c < 0x80) return text.push_back(char(c));
  int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
  text += char(0xF00 >> more | c >> 6 * more);
  while (more-- > 0) text += char(0x80 | (c >> 6 * more & 0x3F));
}

char32_t lower(char32_t c) {
  static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  return unicode ? char32_t(towlower_l(wint_t(c), unicode)) : c < 0x80 ? char32_t(std::tolower(int(c))) : c;
}

/// Blanks, marks that stand on another sign, directions, signs of no width or of no meaning.
bool isHidden(char32_t c) {
  static constexpr std::pair<char32_t, char32_t> hidden[] = {
      {0x80, 0xA0},       {0xAD, 0xAD},       {0x300, 0x36F},   {0x483, 0x489},   {0x61C, 0x61C},   {0x115F, 0x1160},
      {0x1680, 0x1680},   {0x17B4, 0x17B5},   {0x180B, 0x180F}, {0x1AB0, 0x1AFF}, {0x1DC0, 0x1DFF}, {0x2000, 0x200F},
      {0x2028, 0x202F},   {0x205F, 0x206F},   {0x20D0, 0x20FF}, {0x2800, 0x2800}, {0x3000, 0x3000}, {0x3164, 0x3164},
      {0xE000, 0xF8FF},   {0xFE00, 0xFE0F},   {0xFE20, 0xFE2F}, {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}, {0xFFF0, 0xFFFF},
      {0x1D400, 0x1D7FF}, {0xE0000, 0x10FFFF}};
  return std::ranges::any_of(hidden, [c](auto& range) { return c >= range.first && c <= range.second; });
}

}  // namespace

utils::NameCheck utils::judgeName(const std::string& name) {
  auto welcome = [](char32_t c) { return c < 0x80 ? std::isalnum(int(c)) || c == '_' : !isHidden(c); };
  if (!isUtf8(name) || !std::ranges::all_of(charactersOf(name), welcome)) return illegalName;
  return name.size() > 20 ? tooLong : name.size() < 3 ? tooShort : validName;
}

std::string utils::lowered(const std::string& text) {
  std::string all;
  for (char32_t c : charactersOf(text)) append(all, lower(c));
  return all;
}

std::string utils::looksOf(const std::string& name) {
  static constexpr std::u32string_view letters = U"i10 авеєікмнорсѕтухјһԁαβεικμνοπρτυχ",
                                       looks = U"llo_abeelkmhopcstyxjhdabelkmvonptyx";
  static_assert(letters.size() == looks.size());
  std::string all;
  for (char32_t c : charactersOf(name)) {
    if (c >= 0xFF01 && c <= 0xFF5E) c -= 0xFF01 - '!';  // the wide form of the same letter
    auto like = letters.find(c = lower(c));
    append(all, like == letters.npos ? c : looks[like]);
  }
  return all;
}
