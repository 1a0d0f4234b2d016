#include "common/Names.h"

#include <hb.h>
#include <wctype.h>

#include <algorithm>
#include <clocale>
#include <cstring>
#include <utility>

#include "engine/core/Files.h"
#include "engine/core/Utf8.h"
#include "engine/net/Bytes.h"

namespace {

hb_unicode_funcs_t* unicode() { return hb_unicode_funcs_get_default(); }

/// Without the sign that only asks for a coloured picture: keyboards write it behind a heart, and not behind a star.
std::u32string charactersOf(const std::string& text) {
  std::u32string all;
  auto sound = repairUtf8(text);
  for (size_t at = 0; at < sound.size();) all += nextCharacter(sound, at);
  std::erase(all, U'\uFE0F');
  return all;
}

std::string textOf(const std::u32string& all) {
  std::string text;
  for (char32_t c : all) {
    int more = c < 0x80 ? 0 : c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
    text += char(more ? 0xFF80 >> more | c >> 6 * more : c);
    while (more-- > 0) text += char(0x80 | (c >> 6 * more & 0x3F));
  }
  return text;
}

char32_t lower(char32_t c) {
  static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  return unicode ? char32_t(towlower_l(wint_t(c), unicode)) : c < 0x80 ? char32_t(std::tolower(int(c))) : c;
}

/// Han, kana and Hangul are written together, and so count as one.
hb_script_t scriptOf(char32_t c) {
  switch (auto script = hb_unicode_script(unicode(), c)) {
    case HB_SCRIPT_HIRAGANA:
    case HB_SCRIPT_KATAKANA:
    case HB_SCRIPT_HANGUL:
    case HB_SCRIPT_BOPOMOFO: return HB_SCRIPT_HAN;
    case HB_SCRIPT_COMMON:
    case HB_SCRIPT_INHERITED:  // vowels and digits of Arabic, and what makes a kana long or voiced
      if (c >= 0x600 && c < 0x700) return HB_SCRIPT_ARABIC;
      return (c >= 0x3000 && c < 0x3100) || c == 0xFF70 ? HB_SCRIPT_HAN : HB_SCRIPT_COMMON;
    default: return script;
  }
}

/// What the game has no letters for would be a row of equal boxes.
bool isDrawn(hb_script_t script) {
  for (auto always : {HB_SCRIPT_COMMON, HB_SCRIPT_LATIN, HB_SCRIPT_CYRILLIC, HB_SCRIPT_HAN})
    if (script == always) return true;
  char file[] = "Font/scripts/????.ttf";
  hb_tag_to_string(hb_script_to_iso15924_tag(script), std::strchr(file, '?'));
  return files().find(file).has_value();
}

bool isPicture(char32_t c) {
  auto kind = hb_unicode_general_category(unicode(), c);
  return ((c >= 0x2600 && c < 0x27C0) || (c >= 0x2B00 && c < 0x2C00) || (c >= 0x1F000 && c < 0x1FB00)) &&
         (kind == HB_UNICODE_GENERAL_CATEGORY_OTHER_SYMBOL || kind == HB_UNICODE_GENERAL_CATEGORY_MODIFIER_SYMBOL);
}

constexpr std::u32string_view stops = U"·・་’";  // within a name. So small that they make no other one

/// A letter or a digit that can be seen.
bool isLetter(char32_t c) {
  constexpr std::u32string_view blanks = U"\u115F\u1160\u3164\uFFA0";  // they only fill a syllable's place
  auto kind = hb_unicode_general_category(unicode(), c);
  bool isOne =
      kind >= HB_UNICODE_GENERAL_CATEGORY_LOWERCASE_LETTER && kind <= HB_UNICODE_GENERAL_CATEGORY_UPPERCASE_LETTER;
  return (isOne && blanks.find(c) == blanks.npos) || kind == HB_UNICODE_GENERAL_CATEGORY_DECIMAL_NUMBER || c == U'〇';
}

bool isMark(char32_t c) {
  auto kind = hb_unicode_general_category(unicode(), c);
  return kind >= HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK && kind <= HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK &&
         c != 0x17B4 && c != 0x17B5;  // vowels of Khmer that nobody writes
}

/// Letters of one script, marks behind letters of their own, and what goes with any: plain digits, "_", stops,
/// pictures.
bool isReadable(const std::u32string& name) {
  auto own = HB_SCRIPT_COMMON;
  char32_t before = 0;
  for (char32_t c : name) {
    char32_t last = std::exchange(before, c);
    if ((c >= '0' && c <= '9') || c == '_' || isPicture(c)) continue;
    if (last && stops.find(c) != stops.npos && stops.find(last) == stops.npos) continue;
    auto script = scriptOf(c);
    bool fits =
        isLetter(c) || (isMark(c) && c != last && scriptOf(last) == script);  // twice the same one looks like one
    if (!fits || script == HB_SCRIPT_COMMON || (own != HB_SCRIPT_COMMON && own != script)) return false;
    own = script;
  }
  return isDrawn(own);
}

}  // namespace

utils::NameCheck utils::judgeName(const std::string& name) {
  auto all = charactersOf(name);
  if (!isUtf8(name) || !isReadable(all)) return illegalName;
  return name.size() > 20 ? tooLong : textOf(all).size() < 3 ? tooShort : validName;
}

std::string utils::firstName(int pid) { return "Rook" + std::to_string(pid % 10000); }  // as long as one may write

std::string utils::lowered(const std::string& text) {
  auto all = charactersOf(text);
  std::ranges::transform(all, all.begin(), lower);
  return textOf(all);
}

std::string utils::looksOf(const std::string& name) {
  using Letters = std::u32string_view;
  static constexpr Letters letters = U"i10 ıȷđħłøŧавгеєікмнопрсѕтухүјһӏԁԛԝѵαβεικμνοπρτυχսոօヘ二口力工卜夕八ー";
  static constexpr Letters looks = U"llo_ljdhlotabreelkmhonpcstyxyjhldqwvabelkmvonptyxunoへニロカエトタハ一";
  static_assert(letters.size() == looks.size());
  std::u32string all;
  for (char32_t c : charactersOf(name)) {
    if (stops.find(c) != stops.npos) continue;
    if (c >= 0xFF01 && c <= 0xFF5E) c -= 0xFF01 - '!';     // the wide form of the same letter
    if (c >= 0x1F1E6 && c <= 0x1F1FF) c -= 0x1F1E6 - 'a';  // half a flag is drawn as a letter
    hb_codepoint_t both;
    if (!all.empty() && hb_unicode_compose(unicode(), all.back(), c, &both)) all.back() = both;  // か and its mark: が
    else all += c;
  }
  for (char32_t& c : all) {
    auto script = hb_unicode_script(unicode(), c);
    bool hasAccents = script == HB_SCRIPT_LATIN || script == HB_SCRIPT_GREEK || script == HB_SCRIPT_CYRILLIC;
    for (hb_codepoint_t plain, mark; hb_unicode_decompose(unicode(), c, &plain, &mark) && (hasAccents || !mark);)
      c = plain;
    auto like = letters.find(c = lower(c));
    if (like != letters.npos) c = looks[like];
  }
  return textOf(all);
}
