#include "engine/draw/Bidi.h"

#include <fribidi.h>

#include <algorithm>

#include "engine/core/Utf8.h"

Levels levels(std::string_view line) {
  constexpr uint8_t firstLead = 0xD6;  // in UTF-8 no letter before Hebrew begins with it or with more
  if (std::ranges::none_of(line, [](char c) { return uint8_t(c) >= firstLead; })) return {};
  std::vector<FriBidiChar> text;
  std::vector<size_t> ends;
  for (size_t at = 0; at < line.size(); ends.push_back(at)) text.push_back(nextCharacter(line, at));
  auto count = FriBidiStrIndex(text.size());
  std::vector<FriBidiCharType> types(text.size());
  fribidi_get_bidi_types(text.data(), count, types.data());
  if (std::ranges::none_of(types, [](auto t) { return FRIBIDI_IS_RTL(t); })) return {};
  // Nobody turns the words of others around by a sign that can't be seen.
  for (auto& t : types)
    if (FRIBIDI_IS_OVERRIDE(t)) t = FRIBIDI_TYPE_BN;
  std::vector<FriBidiBracketType> brackets(text.size());
  fribidi_get_bracket_types(text.data(), count, types.data(), brackets.data());
  std::vector<FriBidiLevel> found(text.size());
  FriBidiParType whole = FRIBIDI_PAR_ON;  // as the first letter says
  if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &whole, found.data())) return {};
  Levels all{{}, uint8_t(FRIBIDI_IS_RTL(whole) ? 1 : 0)};
  for (size_t i = 0; i < ends.size(); i++) all.bytes.resize(ends[i], uint8_t(found[i]));
  return all;
}
