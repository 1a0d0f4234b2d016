#include "src/app/util/LevelTable.h"

#include <numeric>

#include "src/app/util/Format.h"
#include "src/framework/Widgets.h"

namespace utils {

static bool isNumber(const std::string& text) { return text.find_first_not_of("0123456789.,%") == text.npos; }

/// Numbers alone stand at equal distances; a text needs the room that its column names.
static std::vector<uiConfig::Column> spaced(std::span<const uiConfig::Column> named, float from, float to,
                                            const std::vector<std::vector<std::string>>& rows) {
  std::vector columns(named.begin(), named.end());
  std::vector<size_t> order(columns.size());
  std::iota(order.begin(), order.end(), size_t(0));
  std::ranges::stable_sort(order, {}, [&](size_t i) { return named[i].x; });
  for (size_t i : order)
    if (i != order[0] && !std::all_of(rows.begin() + 1, rows.end(), [i](auto& row) { return isNumber(row[i]); }))
      return columns;
  for (size_t i = 1; i < order.size(); i++)
    columns[order[i]].x = from + (to - from) * float(i - 1) / float(order.size() - 1);
  return columns;
}

std::string cellText(uiConfig::Display shown, int value) {
  switch (shown) {
    case uiConfig::Display::thousands: return toDiamondChar(value);
    case uiConfig::Display::perMille: return perMille(value);
    default: return std::to_string(value);
  }
}

void showLevels(Widget& table, std::span<const uiConfig::Column> named,
                const std::vector<std::vector<std::string>>& rows, int now) {
  constexpr float designWidth = 550, usual = 40, line = 20, levels = 70;
  auto columns = spaced(named, levels, designWidth, rows);
  float scale = table.size.x / designWidth;
  auto& heading = find(table, "Panel_build_info_title");
  auto& title = find(heading, "Text_title_lv");
  title.visible = false;
  for (auto& old : std::vector(heading.children()))
    if (old.get() != &title) old->remove();
  auto row = loadLayout("res/ui/Node/level_row.xml");
  row->resize({table.size.x, row->size.y});
  row->pos.x = row->size.x / 2;
  std::vector<float> heights(rows.size(), usual);
  for (size_t i = 0; i < columns.size(); i++) {
    auto& column = columns[i];
    float end = designWidth;  // where the next column begins; they come in any order
    for (auto& other : columns)
      if (other.x > column.x) end = std::min(end, other.x);
    // Numbers end alike, but for the level, with which a row begins.
    bool leads = std::ranges::none_of(columns, [&](auto& other) { return other.x < column.x; });
    bool number = !leads && std::all_of(rows.begin() + 1, rows.end(), [&](auto& row) { return isNumber(row[i]); });
    auto put = [&](Widget& into, const Widget& cell) -> Text& {
      auto& text = static_cast<Text&>(into.add(cell.clone()));
      auto style = text.style();
      if (number) style.align = Align::right;
      text.setStyle(style);
      text.visible = true;
      text.resize({(end - column.x) * scale - (number || end == designWidth ? 16 : 2), text.size.y});
      text.pos.x = column.x * scale + text.size.x / 2;
      return text;
    };
    put(heading, title).setText(rows[0][i]);
    auto& cell = put(*row, find(*row, "Text_lv"));
    for (size_t level = 1; column.cWidth && level < rows.size(); level++) {
      cell.setText(rows[level][i]);
      heights[level] = std::max(usual, usual + cell.measured().y - line);
    }
  }

  auto& list = find<List>(table, "ScrollView_details");
  list.setTemplate(row);
  list.setRows(
      rows.size() - 1,
      [rows, now](Widget& row, size_t index) {
        static_cast<Panel&>(row).setFrame(int(index) + 1 == now ? "ui_row_on.png" : "ui_row.png");
        for (size_t i = 0; i < rows[index + 1].size(); i++)
          static_cast<Text&>(*row.children()[i + 1]).setText(rows[index + 1][i]);
      },
      [heights](size_t index) { return heights[index + 1]; });
  list.scrollToRow(size_t(std::max(0, now - 5)));
}

}  // namespace utils
