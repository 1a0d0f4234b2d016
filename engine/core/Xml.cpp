/*
 * Loads XML through the search paths and reads its attributes by type. Attributes asks its sources
 * in order, and the typed readers rest on find, which also notes each name that was asked for. A
 * value of the wrong form is reported against the file and element that it came from, then treated
 * as absent. reportUnknown compares what is given with the names noted so far, so it belongs after
 * the last reader.
 */
#include "engine/core/Xml.h"

#include <charconv>
#include <set>

#include "engine/core/Core.h"
#include "engine/core/Files.h"
#include "engine/core/Numbers.h"

void warnOnce(const std::string& domain, const std::string& what) {
  // Kept for as long as the program runs, so a file that is loaded again with the same fault is
  // not reported again.
  static std::set<std::string> said;
  if (said.insert(domain + what).second) warn(domain, what);
}

XmlFile::XmlFile(std::string domain, std::string name) : _domain(std::move(domain)), _name(std::move(name)) {
  auto text = files().read(_name);
  if (!text) {
    warnOnce(_domain, _name + " is missing");
    return;
  }
  // Kept beside the parsed tree, because pugixml gives places as offsets and line has to count the
  // line ends before them.
  _text = std::move(*text);
  auto read = _content.load_buffer(_text.data(), _text.size());
  if (!read) {
    warnOnce(_domain, _name + ":" + std::to_string(line(read.offset)) + ": " + read.description());
    // Drops what was parsed before the error, so that root() is an empty node and not half a
    // document.
    _content.reset();
  }
}

size_t XmlFile::line(ptrdiff_t offset) const {
  return 1 + size_t(std::count(_text.begin(), _text.begin() + std::clamp<ptrdiff_t>(offset, 0, ptrdiff_t(_text.size())),
                               '\n'));
}

void XmlFile::fault(pugi::xml_node at, const std::string& what) const {
  warnOnce(_domain, _name + ":" + std::to_string(line(at.offset_debug())) + ": " + what);
}

std::optional<std::vector<float>> readNumbers(std::string_view text) {
  std::vector<float> all;
  for (const char *at = text.data(), *end = at + text.size();;) {
    while (at != end && (*at == ' ' || *at == ',')) at++;
    // Text that is empty or only separators gives an empty list, not none.
    if (at == end) return all;
    float value = 0;
    auto read = readNumber(at, end, value);
    // A number has to end at a separator or at the end: "1, 2.5" gives two, "1 2px" gives none.
    // from_chars also reads "inf" and "nan", which isfinite turns away.
    if (read.ec != std::errc() || !std::isfinite(value) || (read.ptr != end && *read.ptr != ' ' && *read.ptr != ','))
      return std::nullopt;
    all.push_back(value);
    at = read.ptr;
  }
}

std::optional<Color> readColor(std::string_view text) {
  uint32_t value = 0;
  if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return std::nullopt;
  auto read = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
  if (read.ec != std::errc() || read.ptr != text.data() + text.size()) return std::nullopt;
  // "#FF8000" becomes FF8000FF: red 255, green 128, blue 0, opaque.
  if (text.size() == 7) value = value << 8 | 0xFF;
  return Color{uint8_t(value >> 24), uint8_t(value >> 16), uint8_t(value >> 8), uint8_t(value)};
}

Attributes::Found Attributes::find(const char* name) const {
  // Noted even when no source has it, so that reportUnknown knows it. Only a view is kept, so the
  // name has to outlive this object, as a literal does.
  _asked.push_back(name);
  for (auto& source : _sources)
    if (auto value = source.element.attribute(name)) return {value, &source};
  return {};
}

std::string Attributes::word(const char* name, std::string otherwise) const {
  auto found = find(name);
  return found.value ? found.value.value() : std::move(otherwise);
}

size_t Attributes::choice(const char* name, std::initializer_list<std::string_view> words) const {
  auto found = find(name);
  if (!found.value) return 0;
  // Of the words "left" and "centre", "centre" gives 1. A word that isn't listed is reported and
  // gives 0, as an absent one does.
  if (auto at = std::ranges::find(words, std::string_view(found.value.value())); at != words.end())
    return size_t(at - words.begin());
  std::string all;
  for (auto word : words) all += (all.empty() ? "" : ", ") + std::string(word);
  found.in->file->fault(found.in->element,
                        std::string(name) + "=\"" + found.value.value() + "\" should be one of " + all);
  return 0;
}

std::vector<float> Attributes::numbers(const char* name, size_t least, size_t most) const {
  auto found = find(name);
  if (!found.value) return {};
  auto all = readNumbers(found.value.value());
  if (all && all->size() >= least && all->size() <= most) return *all;
  auto count = least == most ? std::to_string(least) : std::to_string(least) + " to " + std::to_string(most);
  found.in->file->fault(found.in->element,
                        std::string(name) + "=\"" + found.value.value() + "\" should be " + count + " numbers");
  return {};
}

float Attributes::number(const char* name, float otherwise) const {
  auto one = numbers(name, 1, 1);
  return one.empty() ? otherwise : one[0];
}

int Attributes::whole(const char* name, int otherwise) const {
  // Clamped first, since converting a float that int can't hold is undefined. The fraction is cut
  // off: 2.9 gives 2. The default passes through float too, which is exact up to 16777216.
  return int(std::clamp(number(name, float(otherwise)), -1e9f, 1e9f));
}

// Only numbers count: "true" is reported and leaves the default.
bool Attributes::flag(const char* name, bool otherwise) const { return number(name, otherwise) != 0; }

Vec2 Attributes::pair(const char* name, Vec2 otherwise) const {
  auto two = numbers(name, 1, 2);
  // With one number front and back are the same, so "5" gives 5 and 5.
  return two.empty() ? otherwise : Vec2{two.front(), two.back()};
}

Color Attributes::color(const char* name, Color otherwise) const {
  auto found = find(name);
  if (!found.value) return otherwise;
  if (auto color = readColor(found.value.value())) return *color;
  found.in->file->fault(found.in->element,
                        std::string(name) + "=\"" + found.value.value() + "\" should be a colour like #RRGGBB");
  return otherwise;
}

void Attributes::reportUnknown() const {
  // Covers inherited sources too: the place is that of the source, but the element named is the
  // first one.
  for (auto& source : _sources)
    for (auto given : source.element.attributes())
      if (std::ranges::find(_asked, std::string_view(given.name())) == _asked.end())
        source.file->fault(source.element,
                           std::string(_sources[0].element.name()) + " has no attribute " + given.name());
}
