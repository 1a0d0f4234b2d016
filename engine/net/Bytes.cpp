#include "engine/net/Bytes.h"

/// Length of the character at the front: 0 when it is no UTF-8, and then `bad` says how many bytes belong to the
/// attempt.
static size_t character(std::string_view text, size_t& bad) {
  auto at = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : 0; };
  uint8_t first = at(0), low = 0x80, high = 0xBF;
  bad = 1;
  if (first < 0x80) return 1;
  size_t length = first >= 0xC2 && first < 0xE0   ? 2
                  : first >= 0xE0 && first < 0xF0 ? 3
                  : first >= 0xF0 && first < 0xF5 ? 4
                                                  : 0;
  if (first == 0xE0) low = 0xA0;  // no overlong forms, no surrogates, nothing above U+10FFFF
  if (first == 0xED) high = 0x9F;
  if (first == 0xF0) low = 0x90;
  if (first == 0xF4) high = 0x8F;
  for (; bad < length; bad++, low = 0x80, high = 0xBF)
    if (at(bad) < low || at(bad) > high) return 0;
  return length;
}

/// Names are short and mostly plain: whole words at a time, the last one overlapping.
static bool isAscii(std::string_view text) {
  auto high = [&](auto word, size_t at) {
    std::memcpy(&word, text.data() + at, sizeof word);
    return word & decltype(word)(0x8080808080808080);
  };
  size_t size = text.size();
  if (size >= 8) {
    uint64_t found = high(uint64_t(), size - 8);
    for (size_t at = 0; at + 8 < size; at += 8) found |= high(uint64_t(), at);
    return !found;
  }
  if (size >= 4) return !(high(uint32_t(), 0) | high(uint32_t(), size - 4));
  return size == 0 || !((text[0] | text[size / 2] | text[size - 1]) & 0x80);
}

bool isUtf8(std::string_view text) {
  if (isAscii(text)) return true;
  for (size_t bad; !text.empty();) {
    size_t length = character(text, bad);
    if (!length) return false;
    text.remove_prefix(length);
  }
  return true;
}

std::string repairUtf8(std::string_view text) {
  std::string result;
  for (size_t bad; !text.empty();) {
    size_t length = character(text, bad);
    if (length) result += text.substr(0, length);
    else result += "\uFFFD";
    text.remove_prefix(length ? length : bad);
  }
  return result;
}
