/*
 * Fills a table of levels from rows of text. For each column showLevels clones a heading and a
 * cell, sizes them by the design positions, measures the texts and aligns numbers to the right.
 * The finished row then becomes the list's template, so its columns have to be complete before the
 * rows are set. cellText makes the text of a single number.
 */
#include "src/app/util/LevelTable.h"

#include "src/app/util/Format.h"
#include "src/framework/Widgets.h"

namespace utils {

std::string cellText(uiConfig::Display shown, int value) {
  switch (shown) {
    case uiConfig::Display::thousands: return toDiamondChar(value);
    case uiConfig::Display::perMille: return perMille(value);
    default: return std::to_string(value);
  }
}

/// Numbers end below each other and their heading.
static void alignNumbers(Text& head, Text& cell, const std::vector<std::vector<std::string>>& rows, size_t column) {
  float width = head.measured().x;
  for (size_t level = 1; level < rows.size(); level++) {
    auto& text = rows[level][column];
    // One text with any other character, such as "3h", leaves the alignment of the whole column as
    // it was, heading included.
    if (text.find_first_not_of("0123456789,.%") != text.npos) return;
    cell.setText(text);
    width = std::max(width, cell.measured().x);
  }
  for (auto* text : {&head, &cell}) {
    auto style = text->style();
    style.align = Align::right;
    text->setStyle(style);
    // The position is the middle, so it moves by half the change in width and the left edge stays:
    // 100 wide at 50 becomes 60 wide at 30.
    text->pos.x += (width - text->size.x) / 2;
    text->resize({width, text->size.y});
  }
}

void showLevels(Widget& table, std::span<const uiConfig::Column> columns,
                const std::vector<std::vector<std::string>>& rows, int now) {
  constexpr float designWidth = 550, usual = 40, line = 20;
  float scale = table.size.x / designWidth;
  auto& heading = find(table, "Panel_build_info_title");
  auto& title = find(heading, "Text_title_lv");
  title.visible = false;
  // Goes over a copy, since removing changes the children. The hidden title stays as the pattern
  // for the new headings.
  for (auto& old : std::vector(heading.children()))
    if (old.get() != &title) old->remove();
  auto row = loadLayout("res/ui/Node/level_row.xml");
  row->resize({table.size.x, row->size.y});
  row->pos.x = row->size.x / 2;
  std::vector<float> heights(rows.size(), usual);
  for (size_t i = 0; i < columns.size(); i++) {
    auto& column = columns[i];
    // With columns at 0, 150 and 300, the second ends at 300 and the third at 550.
    float end = designWidth;  // where the next column begins; they come in any order
    for (auto& other : columns)
      if (other.x > column.x) end = std::min(end, other.x);
    auto put = [&](Widget& into, const Widget& cell) -> Text& {
      auto& text = static_cast<Text&>(into.add(cell.clone()));
      text.visible = true;
      text.resize({(end - column.x) * scale - 2, text.size.y});
      text.pos.x = column.x * scale + text.size.x / 2;
      return text;
    };
    auto& head = put(heading, title);
    head.setText(rows[0][i]);
    auto& cell = put(*row, find(*row, "Text_lv"));
    for (size_t level = 1; column.cWidth && level < rows.size(); level++) {
      cell.setText(rows[level][i]);
      // One line is already part of the usual height, so a text that measures 60 gives 40 + 60 -
      // 20 = 80.
      heights[level] = std::max(usual, usual + cell.measured().y - line);
    }
    alignNumbers(head, cell, rows, i);
  }

  auto& list = find<List>(table, "ScrollView_details");
  list.setTemplate(row);
  list.setRows(
      rows.size() - 1,
      [rows, now](Widget& row, size_t index) {
        static_cast<Panel&>(row).setFrame(int(index) + 1 == now ? "ui_row_on.png" : "ui_row.png");
        // The clones were added behind the one child that the row layout is taken to have, so
        // column i is child i + 1.
        for (size_t i = 0; i < rows[index + 1].size(); i++)
          static_cast<Text&>(*row.children()[i + 1]).setText(rows[index + 1][i]);
      },
      [heights](size_t index) { return heights[index + 1]; });
  // Level 12 gives row 7, which shows level 8, so a few earlier levels come first. Up to level 5
  // it is the first row.
  list.scrollToRow(size_t(std::max(0, now - 5)));
}

}  // namespace utils
