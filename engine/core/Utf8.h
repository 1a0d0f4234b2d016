#pragma once
#include <cstdint>
#include <string_view>

/// The character that begins at a byte; `at` moves on to the next one.
inline char32_t nextCharacter(std::string_view text, size_t& at) {
  auto lead = uint8_t(text[at++]);
  int more = lead < 0xC0 ? 0 : lead < 0xE0 ? 1 : lead < 0xF0 ? 2 : 3;
  char32_t c = more == 0 ? lead : lead & (0x3F >> more);
  for (; more > 0 && at < text.size() && (text[at] & 0xC0) == 0x80; more--) c = c << 6 | (uint8_t(text[at++]) & 0x3F);
  return c;
}
