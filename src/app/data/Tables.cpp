#include "gen/Tables.h"

#include <algorithm>
#include <charconv>

#include "engine/core/Core.h"
#include "engine/core/Files.h"
#include "src/app/data/Csv.h"
#include "src/app/data/Texts.h"

namespace tables {
namespace {

template <class T> bool parse(std::string_view text, T& number) {
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size();
}
bool parse(std::string_view text, std::string& out) {
  out = text;
  return true;
}
bool parse(std::string_view text, Pair& pair) {
  auto star = text.find('*');
  return star != text.npos && parse(text.substr(0, star), pair.id) && parse(text.substr(star + 1), pair.count);
}
template <class T> bool parse(std::string_view text, std::vector<T>& list) {
  const char separator = std::is_same_v<T, std::string> ? '|' : ',';
  while (!text.empty()) {
    auto end = text.find(separator);
    if (!parse(text.substr(0, end), list.emplace_back())) return false;
    if (end == text.npos) break;
    text.remove_prefix(end + 1);
    if (text.empty()) return false;                   // ends with a separator
  }
  return true;
}

const char* kind(const int&) { return "a whole number"; }
const char* kind(const float&) { return "a number"; }
const char* kind(const std::string&) { return "a text"; }
const char* kind(const std::vector<int>&) { return "a list of whole numbers"; }
const char* kind(const std::vector<Pair>&) { return "a list of pairs like 101*5"; }
const char* kind(const std::vector<std::string>&) { return "a list of texts"; }

/// Where the file holds each column of the row type: its order is free, and it may have more of them.
struct Place {
  size_t cell;
  bool key;                                           // the cell names a text of the table of texts
};

template <class Row> bool read(const std::string& path, std::string_view text, std::vector<Row>& rows, auto& byKey) {
  Csv csv(text);
  csv.next();
  auto head = csv.row();
  bool good = true;
  auto fault = [&](int line, int column, const std::string& what) {
    warn("tables", path + ":" + std::to_string(line) + ":" + std::to_string(column) + ": " + what);
    good = false;
  };
  std::vector<Place> places;
  const Row blank;
  Row::cells(blank, [&](std::string_view column, auto&) {
    auto found = std::ranges::find(head, column, [](auto& cell) { return std::string_view(cell.text).substr(0, cell.text.find(':')); });
    if (found == head.end()) return fault(1, 1, "there is no column " + std::string(column));
    places.push_back({size_t(found - head.begin()), found->text.ends_with(":key")});
  });
  if (!good) return false;
  while (csv.next()) {
    auto& cells = csv.row();
    auto& [end, line, column] = cells.back();
    if (cells.size() != head.size()) {
      fault(line, column, "the row has " + std::to_string(cells.size()) + " cells, the first line " + std::to_string(head.size()));
      continue;
    }
    auto place = places.begin();
    auto& row = rows.emplace_back();
    Row::cells(row, [&](std::string_view column, auto& value) {
      auto& [text, line, at] = cells[place->cell];
      if (!parse(place++->key ? getText(text) : text, value))
        fault(line, at, std::string(column) + " is \"" + text + "\", not " + kind(value));
    });
    auto& [key, keyLine, keyColumn] = cells[places[0].cell];
    if (!byKey.emplace(row.*Row::key, rows.size() - 1).second) fault(keyLine, keyColumn, "there is a row " + key + " already");
  }
  return good;
}

}  // namespace

template <class Row> void Table<Row>::load() {
  if (_loaded) return;
  _loaded = true;
  auto path = files().find(std::string("bin/") + name + ".csv");
  auto text = path ? readFile(*path) : std::nullopt;
  if (!text) return warn("tables", std::string(name) + " is missing");
  if (read(path->string(), *text, _rows, _byKey)) return;
  unload();
  _loaded = true;                                     // and stays empty: the log has said why
}

template <class Row> void Table<Row>::unload() {
  _loaded = false;
  _rows.clear();
  _byKey.clear();
}

template <class Row> const Row* Table<Row>::find(Key key) {
  load();
  auto found = _byKey.find(key);
  return found == _byKey.end() ? nullptr : &_rows[found->second];
}

void unload() {
  for (auto* table : all()) table->unload();
}

}  // namespace tables

#include "gen/TableList.h"
