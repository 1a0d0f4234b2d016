#include "common/Csv.h"

Csv::Csv(std::string_view text) : _text(text) {
  if (text.starts_with("\xEF\xBB\xBF")) _at = _lineStart = 3;  // spreadsheets like to begin with a byte order mark
}

bool Csv::take(char c) {
  bool there = _at < _text.size() && _text[_at] == c;
  _at += there;
  return there;
}

bool Csv::next() {
  while (_at < _text.size()) {
    size_t count = 0;
    do {
      if (count == _row.size()) _row.emplace_back();  // cells are used again, and keep their memory
      readCell(_row[count++]);
    } while (take(','));
    take('\r');
    take('\n');
    ++_line;
    _lineStart = _at;
    _row.resize(count);
    if (count > 1 || !_row[0].text.empty()) return true;
  }
  return false;
}

void Csv::readCell(Cell& cell) {
  cell.text.clear();
  cell.line = _line;
  cell.column = int(_at - _lineStart) + 1;
  bool quoted = take('"');
  for (; _at < _text.size(); ++_at) {
    char c = _text[_at];
    if (quoted && c == '"') {
      if (_text.substr(_at + 1, 1) != "\"") {
        quoted = false;  // what follows up to the comma is taken as it stands
        continue;
      }
      ++_at;
    } else if (!quoted && (c == ',' || c == '\n' || c == '\r')) {
      return;
    } else if (c == '\n') {
      ++_line;
      _lineStart = _at + 1;
    }
    cell.text += c;
  }
}
