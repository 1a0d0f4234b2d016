#pragma once
#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// The data tables, one object for each file res/bin/NAME.csv: `tables::ship_ship.find(101)->ResWeight`.
namespace tables {

/// An entry of a list of pairs, mostly an item and how many of it: "101*5".
struct Pair {
  int id = 0, count = 0;
  bool operator==(const Pair&) const = default;
};

enum class Kind { whole, number, text, wholes, pairs, texts };
template <class T>
constexpr Kind kindOf = Kind::whole;
template <>
inline constexpr Kind kindOf<float> = Kind::number;
template <>
inline constexpr Kind kindOf<std::string> = Kind::text;
template <>
inline constexpr Kind kindOf<std::vector<int>> = Kind::wholes;
template <>
inline constexpr Kind kindOf<std::vector<Pair>> = Kind::pairs;
template <>
inline constexpr Kind kindOf<std::vector<std::string>> = Kind::texts;

/// Where a row keeps the cell of a column. The reader works with these alone, as 61 readers would take minutes to
/// compile.
struct Column {
  std::string_view name;
  Kind kind;
  size_t offset;
};

class AnyTable {
public:
  /// Reads the file, once. A file with a fault is refused whole and the log says where. When it was a download, the
  /// packaged one is read instead.
  void load();
  void unload();
  const char* const name;

protected:
  constexpr AnyTable(const char* name, std::span<const Column> columns, size_t rowSize)
      : name(name), _columns(columns), _rowSize(rowSize) {}
  ~AnyTable() = default;
  virtual char* make(size_t rows) = 0;  // blank ones
  const void* row(int key);
  const void* row(std::string_view key);

private:
  bool read(const std::string& path);
  const std::span<const Column> _columns;
  const size_t _rowSize;
  bool _loaded = false;
  std::vector<std::pair<int, const void*>> _byNumber;  // rows by key, one of the two
  std::vector<std::pair<std::string_view, const void*>> _byWord;
};

/// Rows are read only, and stay where they are until `unload`.
template <class Row>
class Table final : public AnyTable {
public:
  constexpr explicit Table(const char* name) : AnyTable(name, Row::columns, sizeof(Row)) {}
  const Row* find(typename Row::Key key) { return static_cast<const Row*>(row(key)); }  // null when there is none
  /// A blank row when there is none: for whoever then shows nothing.
  const Row& operator[](typename Row::Key key) {
    static const Row blank;
    auto* found = find(key);
    return found ? *found : blank;
  }
  auto begin() { return load(), _rows.cbegin(); }  // in the order of the file
  auto end() { return load(), _rows.cend(); }
  size_t size() { return load(), _rows.size(); }
  /// The one that dice choose; null when there is none.
  const Row* drawn(uint64_t dice) { return size() ? &_rows[dice % _rows.size()] : nullptr; }

private:
  char* make(size_t rows) override {
    _rows = std::vector<Row>(rows);
    return reinterpret_cast<char*>(_rows.data());
  }
  std::vector<Row> _rows;
};

const std::vector<AnyTable*>& all();
/// Forgets every row, so that tables which an update has brought are read. Whoever holds a row must be gone.
void unload();

/// A cell by its column's name, for the few who learn that name while running; null when there is no such row or
/// column.
template <class T, class Row>
const T* getCellValue(const Row* row, std::string_view column) {
  for (auto& known : Row::columns)
    if (row && known.name == column && known.kind == kindOf<T>)
      return reinterpret_cast<const T*>(reinterpret_cast<const char*>(row) + known.offset);
  return nullptr;
}

}  // namespace tables
