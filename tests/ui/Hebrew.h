#pragma once
#include <cstdint>
#include <string>
#include <string_view>

/// Capitals stand for Hebrew letters, so that the order of a mixed line can be read in any editor.
inline std::string hebrew(std::string_view text) {
  std::string all;
  for (char c : text)
    if (c >= 'A' && c <= 'Z') all += {'\xD7', char(0x90 + c - 'A')};
    else all += c;
  return all;
}
inline std::string capitals(std::string_view text) {
  std::string all;
  for (size_t i = 0; i < text.size(); i++) all += text[i] == '\xD7' ? char(uint8_t(text[++i]) - 0x90 + 'A') : text[i];
  return all;
}
