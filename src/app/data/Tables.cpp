/*
 * Reads CSV files into typed rows on first use and finds rows by their key. Each access goes
 * through load, which hands the file to read; there the header is matched with the columns of the
 * row type, and parse turns cells into fields. A fault empties the table, so callers see either a
 * whole file or no rows. Lookups run over sorted pointers into the rows.
 */
#include "gen/Tables.h"

#include <algorithm>
#include <charconv>
#include <set>

#include "engine/core/Core.h"
#include "engine/core/Files.h"
#include "src/app/data/Csv.h"
#include "src/app/data/Texts.h"

namespace tables {
namespace {

// The whole text must be the number: "12" passes, while "12x", " 12" and an empty cell are
// refused.
template <class T> bool parse(std::string_view text, T& number) {
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size();
}
bool parse(std::string_view text, std::string& out) {
  out = text;
  return true;
}
// "101*5" gives id 101 and count 5, "101" leaves the count at 0, and "101*" fails because nothing
// follows the star.
bool parse(std::string_view text, Pair& pair) {
  auto star = text.find('*');                         // a number that stands alone is a pair without a count
  return parse(text.substr(0, star), pair.id) && (star == text.npos || parse(text.substr(star + 1), pair.count));
}
// "1,2" gives two entries, and an empty cell an empty list. Texts are split at '|', so they may
// hold commas.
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

template <class T> constexpr const char* kind = "a list of texts";
template <> constexpr const char* kind<int> = "a whole number";
template <> constexpr const char* kind<float> = "a number";
template <> constexpr const char* kind<std::vector<int>> = "a list of whole numbers";
template <> constexpr const char* kind<std::vector<Pair>> = "a list of pairs like 101*5";

/// Where the file holds each column of the row type: its order is free, and it may have more of them.
struct Place {
  size_t cell;
  bool key;                                           // the cell names a text of the table of texts
};

template <class Row> bool read(const std::string& path, std::string_view text, std::vector<Row>& rows) {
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
  // Places are stored in the order in which Row::cells names the columns, and the loop below steps
  // through them in that same order. A header cell counts up to its colon: "Title:key" is the
  // column Title.
  Row::cells(blank, [&](std::string_view column, auto&) {
    auto found = std::ranges::find(head, column, [](auto& cell) { return std::string_view(cell.text).substr(0, cell.text.find(':')); });
    if (found == head.end()) return fault(1, 1, "there is no column " + std::string(column));
    places.push_back({size_t(found - head.begin()), found->text.ends_with(":key")});
  });
  if (!good) return false;
  std::set<typename Row::Key> keys;
  while (csv.next()) {
    auto& cells = csv.row();
    auto& [end, line, column] = cells.back();
    // A short row would otherwise be read beyond its end through place->cell.
    if (cells.size() != head.size()) {
      fault(line, column, "the row has " + std::to_string(cells.size()) + " cells, the first line " + std::to_string(head.size()));
      continue;
    }
    auto place = places.begin();
    auto& row = rows.emplace_back();
    Row::cells(row, [&](std::string_view column, auto& value) {
      auto& [text, line, at] = cells[place->cell];
      if (!parse(place++->key ? getText(text) : text, value))
        fault(line, at, std::string(column) + " is \"" + text + "\", not " + kind<std::decay_t<decltype(value)>>);
    });
    auto& [key, keyLine, keyColumn] = cells[places[0].cell];
    if (!keys.insert(row.*Row::key).second) fault(keyLine, keyColumn, "there is a row " + key + " already");
  }
  return good;
}

}  // namespace

template <class Row> void Table<Row>::load() {
  if (_loaded) return;
  // Set before reading, so that a missing or refused file is not tried and logged again until
  // unload.
  _loaded = true;
  auto path = files().find(std::string("bin/") + name + ".csv");
  auto text = path ? readFile(*path) : std::nullopt;
  if (!text) return warn("tables", std::string(name) + " is missing");
  if (!read(path->string(), *text, _rows)) _rows.clear();
  // Pointers are taken only when _rows has its final size, since a growing vector moves its rows.
  // Sorting them leaves _rows in the order of the file.
  for (auto& row : _rows) _byKey.push_back(&row);
  std::ranges::sort(_byKey, {}, [](auto* row) -> auto& { return row->*Row::key; });
}

template <class Row> void Table<Row>::unload() {
  _loaded = false;
  _rows.clear();
  _byKey.clear();
}

template <class Row> const Row* Table<Row>::find(Key key) {
  load();
  // The first key that is not below the wanted one may still be another: with rows 101 and 103, a
  // search for 102 lands on 103 and must give null.
  auto found = std::ranges::lower_bound(_byKey, key, {}, [](auto* row) -> Key { return row->*Row::key; });
  return found != _byKey.end() && (*found)->*Row::key == key ? *found : nullptr;
}

void unload() {
  for (auto* table : all()) table->unload();
}

}  // namespace tables

#include "gen/TableList.h"
