#pragma once
#include <string>
#include <string_view>
#include <vector>

/// Reads comma-separated values (RFC 4180) row by row, and knows where each cell begins.
class Csv {
public:
  struct Cell {
    std::string text;
    int line = 0, column = 0;
  };
  explicit Csv(std::string_view text);
  /// False at the end. Empty lines are passed over. The cells hold until the next call.
  bool next();
  const std::vector<Cell>& row() const { return _row; }

private:
  bool take(char);
  void readCell(Cell&);
  std::string_view _text;
  size_t _at = 0, _lineStart = 0;
  int _line = 1;
  std::vector<Cell> _row;
};
