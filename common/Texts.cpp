#include "common/Texts.h"

#include <hb.h>

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <map>

#include "common/Csv.h"
#include "engine/core/Files.h"
#include "engine/core/Numbers.h"
#include "engine/core/Utf8.h"
#include "gen/tables/text_en.h"

std::string getText(std::string_view key) { return texts::find(tables::text_en, key); }

namespace texts {
namespace {

struct Placeholder {
  size_t length = 0;        // 0 for a % that stands for itself
  size_t place = 0;         // of its value, from 1; 0 for the next one
  std::string_view format;  // without the % and the place
};

/// The one that `text` begins with.
Placeholder placeholder(std::string_view text) {
  constexpr std::string_view formats[] = {"s", "d", "'d", "0#d", ".#f"};
  auto isDigit = [](char c) { return std::isdigit(static_cast<unsigned char>(c)) != 0; };
  if (!text.starts_with('%')) return {};
  bool placed = text.size() > 2 && isDigit(text[1]) && text[2] == '$';
  auto rest = text.substr(placed ? 3 : 1);
  for (auto format : formats)
    if (std::ranges::equal(format, rest.substr(0, format.size()),
                           [&](char f, char c) { return f == '#' ? isDigit(c) : f == c; }))
      return {text.size() - rest.size() + format.size(), placed ? size_t(text[1] - '0') : 0,
              rest.substr(0, format.size())};
  return {};
}

/// "{ship|ships}"
struct Choice {
  std::string_view one, many;
  size_t length = 0;  // 0 for a { that stands for itself
};

Choice choice(std::string_view text) {
  auto bar = text.find('|'), end = text.find('}');
  if (!text.starts_with('{') || bar == text.npos || end == text.npos || bar > end) return {};
  return {text.substr(1, bar - 1), text.substr(bar + 1, end - bar - 1), end + 1};
}

/// A name in Hebrew or Arabic stands apart: else a sentence that begins with it would run to the left.
std::string apart(std::string_view word) {
  constexpr uint8_t firstLead = 0xD6;  // in UTF-8 no letter before Hebrew begins with it or with more
  auto runsLeft = [](char32_t c) {
    auto script = hb_unicode_script(hb_unicode_funcs_get_default(), c);
    return hb_script_get_horizontal_direction(script) == HB_DIRECTION_RTL;
  };
  bool turns = false;
  if (std::ranges::any_of(word, [](char c) { return uint8_t(c) >= firstLead; }))
    for (size_t at = 0; at < word.size() && !turns;) turns = runsLeft(nextCharacter(word, at));
  return turns ? "\u2068" + std::string(word) + "\u2069" : std::string(word);
}

std::string show(const Value& value, std::string_view format) {
  if (auto* word = std::get_if<std::string_view>(&value)) return apart(*word);
  char out[400];  // the longest double has 309 digits before the point
  int digits = format.size() == 3 ? format[1] - '0' : 0;
  auto* whole = std::get_if<long long>(&value);
  if (whole && format == "'d") return grouped(*whole);
  if (whole) std::snprintf(out, sizeof out, "%0*lld", digits, *whole);
  else std::snprintf(out, sizeof out, "%.*f", digits, std::get<double>(value));
  return out;
}

class Filling {
public:
  explicit Filling(std::initializer_list<Value> values) : _values(values) {}
  void add(std::string_view text) {
    for (size_t length = 1; !text.empty(); text.remove_prefix(length)) {
      length = 1;
      if (auto found = placeholder(text); found.length) {
        if (auto* value = valueOf(found)) out += show(*value, found.format);
        _next += !found.place;
        length = found.length;
      } else if (auto forms = choice(text); forms.length) {
        choose(forms);
        length = forms.length;
      } else out += text[0];
    }
  }
  std::string out;

private:
  /// The number stands in the last form, or before the choice.
  void choose(const Choice& forms) {
    auto number = placeholder(forms.many.substr(std::min(forms.many.find('%'), forms.many.size())));
    if (number.length) valueOf(number);
    auto after = _next + (number.length && !number.place);
    add(_isOne ? forms.one : forms.many);
    _next = after;
  }
  const Value* valueOf(const Placeholder& found) {
    size_t at = found.place ? found.place - 1 : _next;
    if (at >= _values.size()) return nullptr;
    auto* value = _values.begin() + at;
    if (!std::holds_alternative<std::string_view>(*value)) _isOne = *value == Value(1);
    return value;
  }

  std::initializer_list<Value> _values;
  size_t _next = 0;
  bool _isOne = false;  // the last number
};

/// What the package says, where a download covers that table.
std::string packaged(const Section& section, std::string_view key) {
  const auto file = std::string("bin/") + section.name + ".csv";
  auto path = files().findPackaged(file);
  if (!path || path == files().find(file)) return "";
  const auto text = readFile(*path).value_or("");
  for (Csv csv(text); csv.next();)
    if (csv.row()[0].text == key) return csv.row().back().text;
  return "";
}

}  // namespace

std::string fill(std::string_view text, std::initializer_list<Value> values) {
  Filling filling(values);
  filling.add(text);
  return filling.out;
}

std::string placeholders(std::string_view text) {
  std::map<size_t, std::string> formats;
  for (size_t length; !text.empty(); text.remove_prefix(length)) {
    auto [found, place, format] = placeholder(text);
    if (found) formats[place ? place : formats.size() + 1] = "%" + std::string(format);
    length = found ? found : 1 + choice(text).one.size();  // the last form has them all
  }
  std::string out;
  for (auto& [place, format] : formats) out += format;
  return out;
}

std::string find(Section& section, std::string_view key) {
  auto* row = section.find(key);
  return row ? row->Txt : packaged(section, key);
}

std::string say(Section& section, std::string_view key, std::initializer_list<Value> values) {
  return fill(find(section, key), values);
}

}  // namespace texts
