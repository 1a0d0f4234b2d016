#include "src/app/layers/building/BuildingLayer.h"

#include <cstdio>

#include "src/app/util/Cells.h"
#include "src/app/util/Format.h"
#include "src/framework/GlobalTools.h"

using Level = BuildingSlot::Level;

void BuildingLayer::fadeMask() {
  auto& backdrop = ui("Panel_mask");
  backdrop.stopActions();
  backdrop.opacity = 0;
  backdrop.run(ease(Ease::circOut, fadeIn(uiConfig::buildScaleTime)));
}

void BuildingLayer::showBuilding(Widget& dialog, const BuildingSlot& slot, int level) {
  ui<Text>(dialog, "Panel_title/Text_name").setText(slot.typeData ? slot.typeData->building_name : "");
  ui<Image>(dialog, "Panel_building/Image_building").setFrame(slot.bType ? picture(slot.bType, level) : "");
}

std::string BuildingLayer::picture(int buildingType, int level) {
  return "building_" + std::to_string(buildingType) + "_" + std::to_string(buildings::look(level)) + ".png";
}

std::string BuildingLayer::resourceName(int type) {
  auto* row = tables::resData_res.find(uiConfig::ResMapExcel[type]);
  return row ? row->Res : "";
}

int BuildingLayer::para(const Level& level, int number) {
  constexpr int Level::*paras[] = {&Level::building_para1, &Level::building_para2, &Level::building_para3,
                                   &Level::building_para4, &Level::building_para5, &Level::building_para6};
  return level.*paras[number - 1];
}

bool BuildingLayer::isShare(int buildingType, int number) {
  return number == 1 ? buildingType == 24
                     : number == 2 && (buildingType == 14 || buildingType == 15 || buildingType == 27);
}

std::string BuildingLayer::perMille(int tenths) {
  char text[24];
  std::snprintf(text, sizeof text, "%.1f%%", tenths / 10.);
  return text;
}

bool BuildingLayer::showNeed(Scroll& list, const Need& need) {
  auto& row = ui<Panel>(list, need.row);
  row.visible = true;
  row.setFrame(need.met ? "bulup_bjk02.png" : "bulup_bjk03.png");
  ui<Image>(row, "Image_icon").setFrame(need.icon);
  for (auto& [name, text] : {std::pair{"Text_name", &need.name}, {"Text_num", &need.value}}) {
    ui<Text>(row, name).setText(*text);
    ui<Text>(row, name).setColor(themeText(need.met ? "value" : "lack").color);
  }
  bool helps = !need.met && *need.button;
  for (auto* button : {"Button_speedup", "Button_goto", "Button_getmore"})
    ui(row, button).visible = helps && need.button == std::string_view(button);
  ui(row, "Image_ok").visible = need.met;
  ui(row, "Image_notok").visible = !need.met && !helps;
  return need.met;
}

void BuildingLayer::fit(Widget& dialog, Scroll& list) {
  constexpr float gap = 6;
  float rows = -gap;
  for (auto& row : list.inner().children()) rows += row->visible ? row->size.y + gap : 0;
  makeRoom(dialog, list, rows);
  list.stack(gap);
}

void BuildingLayer::makeRoom(Widget& dialog, const Widget& list, float wanted) {
  constexpr float highest = 960;
  float rest = dialog.size.y - list.size.y;
  dialog.resize({dialog.size.x, rest + std::clamp(wanted, 0.f, highest - rest)});
}

void BuildingLayer::showShelf(Widget& row, int item, int count) {
  auto& cell = ui(row, "FileNode_item/Panel_item");
  utils::fillItemWidgets(cell, item, &ui<Text>(row, "Text_item_id"));
  ui<Text>(cell, "item_num").setText(count ? utils::toDiamondChar(count) : "");
  if (auto* known = tables::items_Item.find(item)) ui<Text>(row, "Text_item_des").setText(known->Desc);
}

std::string BuildingLayer::cellText(uiConfig::Display shown, int value) {
  switch (shown) {
    case uiConfig::Display::thousands: return utils::toDiamondChar(value);
    case uiConfig::Display::perMille: return perMille(value);
    default: return std::to_string(value);
  }
}

void BuildingLayer::showLevels(Widget& table, std::span<const uiConfig::Column> columns,
                               const std::vector<std::vector<std::string>>& rows, int now) {
  constexpr float designWidth = 550, usual = 40, line = 20;
  float scale = table.size.x / designWidth;
  auto& heading = ui(table, "Panel_build_info_title");
  auto row = loadLayout("res/ui/Node/level_row.xml");
  row->pos.x = row->size.x / 2;
  std::vector<float> heights(rows.size(), usual);
  for (size_t i = 0; i < columns.size(); i++) {
    auto& column = columns[i];
    float end = designWidth;  // where the next column begins; they come in any order
    for (auto& other : columns)
      if (other.x > column.x) end = std::min(end, other.x);
    auto put = [&](Widget& into, const Widget& cell) -> Text& {
      auto& text = static_cast<Text&>(into.add(cell.clone()));
      auto style = text.style();
      bool number = column.cDisplayType != uiConfig::Display::plain;
      if (number) style.align = Align::right;  // so that they end alike
      text.setStyle(style);
      text.visible = true;
      text.resize({(end - column.x) * scale - (number ? 16 : 2), text.size.y});
      text.pos.x = column.x * scale + text.size.x / 2;
      return text;
    };
    put(heading, ui(heading, "Text_title_lv")).setText(rows[0][i]);
    auto& cell = put(*row, ui(*row, "Text_lv"));
    for (size_t level = 1; column.cWidth && level < rows.size(); level++) {
      cell.setText(rows[level][i]);
      heights[level] = std::max(usual, usual + cell.measured().y - line);
    }
  }
  ui(heading, "Text_title_lv").visible = false;

  auto& list = ui<List>(table, "ScrollView_details");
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

bool BuildingLayer::showTime(Widget& bar, const Countdown& cd) {
  auto& text = ui<Text>(bar, "Text_timeleft");
  auto time = GetTime(cd.nLeftTime);
  if (text.text() == time) return false;
  text.setText(time);
  ui<Bar>(bar, "Image_bar").percent = cd.nAllTime ? 100 * float(cd.done / cd.nAllTime) : 100;
  return true;
}
