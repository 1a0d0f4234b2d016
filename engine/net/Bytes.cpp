#include "engine/net/Bytes.h"

/// Length of the character at the front: 0 when it is no UTF-8, and then `bad` says how many bytes belong to the attempt.
static size_t character(std::string_view text, size_t& bad) {
  auto at = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : 0; };
  uint8_t first = at(0), low = 0x80, high = 0xBF;
  bad = 1;
  if (first < 0x80) return 1;
  size_t length = first >= 0xC2 && first < 0xE0 ? 2 : first >= 0xE0 && first < 0xF0 ? 3 : first >= 0xF0 && first < 0xF5 ? 4 : 0;
  if (first == 0xE0) low = 0xA0;                      // no overlong forms, no surrogates, nothing above U+10FFFF
  if (first == 0xED) high = 0x9F;
  if (first == 0xF0) low = 0x90;
  if (first == 0xF4) high = 0x8F;
  for (; bad < length; bad++, low = 0x80, high = 0xBF)
    if (at(bad) < low || at(bad) > high) return 0;
  return length;
}

bool isUtf8(std::string_view text) {
  for (uint64_t eight; text.size() >= 8; text.remove_prefix(8)) {
    std::memcpy(&eight, text.data(), 8);
    if (eight & 0x8080808080808080) break;
  }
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
