/*
 * Accepts exactly four numbers with single dots between them; a missing or negative part, an
 * overflow or anything left over gives nothing, not half a version.
 */
#include "common/Version.h"

#include <charconv>

std::optional<Version> utils::parseVersion(std::string_view text) {
  Version version;
  const char *at = text.data(), *end = at + text.size();
  for (size_t part = 0; part < version.size(); part++) {
    if (part > 0 && (at == end || *at++ != '.')) return std::nullopt;
    auto [next, error] = std::from_chars(at, end, version[part]);
    if (error != std::errc() || version[part] < 0) return std::nullopt;
    at = next;
  }
  return at == end ? std::optional(version) : std::nullopt;
}
