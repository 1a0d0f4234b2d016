#pragma once
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

/// The data tables, one object for each file res/bin/NAME.csv: `tables::ship_ship.find(101)->ResWeight`.
namespace tables {

/// An entry of a list of pairs, mostly an item and how many of it: "101*5".
struct Pair {
  int id = 0, count = 0;
  bool operator==(const Pair&) const = default;
};

class AnyTable {
public:
  constexpr explicit AnyTable(const char* name) : name(name) {}
  /// Reads the file, once. A file with a fault is refused whole: the log says where, and the table stays empty.
  virtual void load() = 0;
  virtual void unload() = 0;
  const char* const name;

protected:
  ~AnyTable() = default;
};

/// Rows are read only, and stay where they are until `unload`.
template <class Row> class Table final : public AnyTable {
public:
  using Key = std::conditional_t<std::is_same_v<typename Row::Key, std::string>, std::string_view, typename Row::Key>;

  using AnyTable::AnyTable;
  const Row* find(Key);                               // null when there is no such row
  auto begin() { return load(), _rows.cbegin(); }     // in the order of the file
  auto end() { return load(), _rows.cend(); }
  size_t size() { return load(), _rows.size(); }
  void load() override;
  void unload() override;

private:
  bool _loaded = false;
  std::vector<Row> _rows;
  std::vector<const Row*> _byKey;
};

const std::vector<AnyTable*>& all();
/// Forgets every row, so that tables which an update has brought are read. Whoever holds a row must be gone.
void unload();

/// A cell by its column's name, for the few who learn that name while running; null when there is no such row or column.
template <class T, class Row> const T* getCellValue(const Row* row, std::string_view column) {
  const T* found = nullptr;
  if (row)
    Row::cells(*row, [&](std::string_view name, const auto& cell) {
      if constexpr (std::is_same_v<decltype(cell), const T&>)
        if (name == column) found = &cell;
    });
  return found;
}

}  // namespace tables
