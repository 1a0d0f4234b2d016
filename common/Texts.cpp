#include "common/Texts.h"
#include "gen/tables/text_en.h"

#include <cctype>
#include <cstdio>

std::string getText(std::string_view key) {
  auto* row = tables::text_en.find(key);
  return row ? row->Txt : "";
}

namespace texts {

/// How long the placeholder is that `text` begins with; 0 for a % that stands for itself.
static size_t placeholder(std::string_view text) {
  if (text.starts_with("%s") || text.starts_with("%d")) return 2;
  if (text.size() < 4 || !std::isdigit(static_cast<unsigned char>(text[2]))) return 0;
  return (text[1] == '0' && text[3] == 'd') || (text[1] == '.' && text[3] == 'f') ? 4 : 0;
}

static std::string show(const Value& value, int digits) {
  if (auto* word = std::get_if<std::string_view>(&value)) return std::string(*word);
  char out[400];  // the longest double has 309 digits before the point
  if (auto* whole = std::get_if<long long>(&value)) std::snprintf(out, sizeof out, "%0*lld", digits, *whole);
  else std::snprintf(out, sizeof out, "%.*f", digits, std::get<double>(value));
  return out;
}

std::string fill(std::string_view text, std::initializer_list<Value> values) {
  std::string out;
  auto value = values.begin();
  while (!text.empty()) {
    size_t length = text[0] == '%' ? placeholder(text) : 0;
    if (length && value != values.end()) out += show(*value++, length == 4 ? text[2] - '0' : 0);
    if (!length) out += text[0];
    text.remove_prefix(length ? length : 1);
  }
  return out;
}

std::string placeholders(std::string_view text) {
  std::string out;
  for (; !text.empty(); text.remove_prefix(1))
    if (text[0] == '%') out += text.substr(0, placeholder(text));
  return out;
}

}  // namespace texts
