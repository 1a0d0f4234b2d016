/*
 * Reads the tables from CSV files at their first use and finds rows by key. load chooses between
 * the current file and the packaged one, and read does the work: it matches columns by the first
 * line, has the table make blank rows, and parses each cell into its field by offset. Both row
 * methods call load, then search an index sorted by key. The indexes point into the rows, so they
 * are cleared whenever the rows are replaced.
 */
#include "gen/Tables.h"

#include <algorithm>
#include <set>

#include "common/Csv.h"
#include "common/Texts.h"
#include "engine/core/Core.h"
#include "engine/core/Files.h"
#include "engine/core/Numbers.h"

namespace tables {
namespace {

// The whole text has to be used up: "12x" is refused, not read as 12.
template <class T>
bool parse(std::string_view text, T& number) {
  auto [end, error] = readNumber(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size();
}
bool parse(std::string_view text, std::string& out) {
  out = text;
  return true;
}
bool parse(std::string_view text, Pair& pair) {
  auto star = text.find('*');  // a number that stands alone is a pair without a count
  return parse(text.substr(0, star), pair.id) && (star == text.npos || parse(text.substr(star + 1), pair.count));
}
// An empty text is an empty list, "1,2" has two entries, and "1," is refused. Texts are parted by
// a bar, so they may contain commas.
template <class T>
bool parse(std::string_view text, std::vector<T>& list) {
  const char separator = std::is_same_v<T, std::string> ? '|' : ',';
  while (!text.empty()) {
    auto end = text.find(separator);
    if (!parse(text.substr(0, end), list.emplace_back())) return false;
    if (end == text.npos) break;
    text.remove_prefix(end + 1);
    if (text.empty()) return false;  // ends with a separator
  }
  return true;
}

// The kind alone says what type lies at `to`; it has to be that of the field, as the casts check
// nothing.
bool parse(std::string_view text, Kind kind, char* to) {
  switch (kind) {
    case Kind::whole: return parse(text, *reinterpret_cast<int*>(to));
    case Kind::number: return parse(text, *reinterpret_cast<float*>(to));
    case Kind::text: return parse(text, *reinterpret_cast<std::string*>(to));
    case Kind::wholes: return parse(text, *reinterpret_cast<std::vector<int>*>(to));
    case Kind::pairs: return parse(text, *reinterpret_cast<std::vector<Pair>*>(to));
    case Kind::texts: return parse(text, *reinterpret_cast<std::vector<std::string>*>(to));
  }
  return false;
}
// In the order of Kind, which is the index into it.
constexpr const char* kinds[] = {
    "a whole number", "a number", "a text", "a list of whole numbers", "a list of pairs like 101*5", "a list of texts"};

/// Where the file has a column: their order is free, and there may be more of them.
struct Place {
  size_t cell;
  bool key;  // the cell names a text of the table of texts
};

}  // namespace

void AnyTable::load() {
  if (_loaded) return;
  // Set before reading, so that a missing or refused file is not tried again, with its warnings,
  // at each lookup.
  _loaded = true;
  const auto file = std::string("bin/") + name + ".csv";
  auto path = files().find(file), packaged = files().findPackaged(file);
  // The packaged file is tried only if it is another one than that which failed. When nothing can
  // be read, unload drops the rows half filled and also resets _loaded, so it has to be set again.
  if (!path) warn("tables", file + " is missing");
  else if (!read(path->string()) && (path == packaged || !packaged || !read(packaged->string())))
    unload(), _loaded = true;
}

void AnyTable::unload() {
  _loaded = false;
  _byNumber.clear();
  _byWord.clear();
  make(0);
}

bool AnyTable::read(const std::string& path) {
  bool good = true;
  // Notes the fault and lets reading go on, so that one run logs the faults of many rows.
  auto fault = [&](int line, int column, const std::string& what) {
    warn("tables", path + ":" + std::to_string(line) + ":" + std::to_string(column) + ": " + what);
    good = false;
  };
  const auto text = readFile(path).value_or("");
  Csv csv(text);
  csv.next();
  const auto head = csv.row();
  std::vector<Place> places;
  for (auto& column : _columns) {
    // A head cell may have a suffix after a colon: "Name:key" is the column Name, and its cells
    // are keys of texts.
    auto name = [](auto& cell) { return std::string_view(cell.text).substr(0, cell.text.find(':')); };
    auto found = std::ranges::find(head, column.name, name);
    if (found == head.end()) fault(1, 1, "there is no column " + std::string(column.name));
    else places.push_back({size_t(found - head.begin()), found->text.ends_with(":key")});
  }
  // With a column missing, `places` would no longer run parallel to _columns, which the loop below
  // relies on.
  if (!good) return false;

  size_t count = 0;
  // A copy of the reader runs ahead to count, so all rows are made at once and do not move while
  // the indexes take their addresses.
  for (auto ahead = csv; ahead.next();) ++count;
  char* row = make(count);
  _byNumber.clear();
  _byWord.clear();
  std::set<std::string> keys;
  for (; csv.next(); row += _rowSize) {
    auto& cells = csv.row();
    if (cells.size() != head.size()) {
      auto size = [](auto& list) { return std::to_string(list.size()); };
      fault(cells.back().line, cells.back().column,
            "the row has " + size(cells) + " cells, the first line " + size(head));
      // The loop still steps on to the next row, and this one stays blank.
      continue;
    }
    for (size_t i = 0; i < _columns.size(); ++i) {
      auto& [name, kind, offset] = _columns[i];
      auto& [cell, line, column] = cells[places[i].cell];
      if (!parse(places[i].key ? getText(cell) : cell, kind, row + offset))
        fault(line, column, std::string(name) + " is \"" + cell + "\", not " + kinds[size_t(kind)]);
    }
    // The first column of the table is its key, wherever the file has it.
    auto& [key, line, column] = cells[places[0].cell];
    if (!keys.insert(key).second) fault(line, column, "there is a row " + key + " already");
    // The index of words holds views of the strings inside the rows and must not outlive them.
    if (_columns[0].kind == Kind::whole) _byNumber.emplace_back(*reinterpret_cast<int*>(row + _columns[0].offset), row);
    else _byWord.emplace_back(*reinterpret_cast<std::string*>(row + _columns[0].offset), row);
  }
  std::ranges::sort(_byNumber);
  std::ranges::sort(_byWord);
  // After a fault the rows stay partly filled; load has to replace or drop them.
  return good;
}

const void* AnyTable::row(int key) {
  load();
  // This finds the first key that is not less, so it has to be compared: among 101 and 105, a
  // search for 103 stops at 105 and gives null.
  auto found = std::ranges::lower_bound(_byNumber, key, {}, &std::pair<int, const void*>::first);
  return found != _byNumber.end() && found->first == key ? found->second : nullptr;
}
const void* AnyTable::row(std::string_view key) {
  load();
  auto found = std::ranges::lower_bound(_byWord, key, {}, &std::pair<std::string_view, const void*>::first);
  return found != _byWord.end() && found->first == key ? found->second : nullptr;
}

// Nothing is read here; each table loads again when it is next used.
void unload() {
  for (auto* table : all()) table->unload();
}

}  // namespace tables

#include "gen/TableList.h"
