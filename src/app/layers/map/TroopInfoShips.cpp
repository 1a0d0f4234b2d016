/*
 * Turns fleets from several sources into one list of ship types with counts, splits that list into
 * rows and draws the rows as cells. The of() functions all go through add(), so whatever comes
 * after can rely on a known type and a count above zero. inOrder() or byTier() then makes the
 * rows, and show() puts them on screen.
 */
#include "src/app/layers/map/TroopInfoShips.h"

#include <algorithm>

#include "src/app/util/Cells.h"
#include "src/framework/Widgets.h"

namespace shipRows {

static constexpr size_t width = 4;

static void add(std::vector<Ships>& all, int type, int count) {
  // A count of zero or less is left out as well, so no empty cell appears.
  if (auto* row = tables::ship_ship.find(type); row && count > 0) all.push_back({row, count});
}
std::vector<Ships> of(const std::map<int, int>& counts) {
  std::vector<Ships> all;
  for (auto& [type, count] : counts) add(all, type, count);
  return all;
}
std::vector<Ships> of(std::span<const FMItem> formation) {
  std::vector<Ships> all;
  for (auto& item : formation) add(all, item.nExlID, item.nCount);
  return all;
}
std::vector<Ships> of(const SAttShip& fleet) {
  std::vector<Ships> all;
  for (auto& unit : fleet.vAttInfo) add(all, unit.nID, unit.nCnt);
  return all;
}
int64_t total(std::span<const Ships> ships) {
  int64_t all = 0;
  for (auto& some : ships) all += some.count;
  return all;
}

Rows inOrder(std::span<const Ships> ships) {
  Rows rows;
  for (auto& some : ships) {
    // Opens a row when there is none or the last one is full: nine entries give rows of 4, 4 and
    // 1, and no entries give no rows.
    if (rows.empty() || rows.back().size() == width) rows.emplace_back();
    rows.back().push_back(some);
  }
  return rows;
}

Rows byTier(std::vector<Ships> ships) {
  // The sort is stable, so ships of the same tier keep the order they came in.
  std::ranges::stable_sort(ships, {}, [](auto& some) { return some.type->ship_tier; });
  Rows rows;
  for (auto& some : ships) {
    bool fits = !rows.empty() && rows.back().size() < width;
    // Five entries of tier 1 and one of tier 2 give rows of 4, 1 and 1: the second row has room
    // left, but its tier differs.
    if (!fits || rows.back()[0].type->ship_tier != some.type->ship_tier) rows.emplace_back();
    rows.back().push_back(some);
  }
  return rows;
}

void show(Widget& row, std::span<const Ships> ships, Look look) {
  for (size_t i = 0; i < width; i++) {
    auto& cell = utils::find(row, "Panel_fleetinfo1#" + std::to_string(i + 1));
    // Set both ways, since a row may have been filled before. Ships past the fourth aren't drawn.
    cell.visible = i < ships.size();
    if (!cell.visible) continue;
    utils::doShipUI(cell, *ships[i].type, ships[i].count, look.plainTier);
    auto& name = utils::find<Text>(cell, "Text_name");
    name.visible = look.named;
    name.setText(ships[i].type->ship_name);
  }
}

void show(List& list, Rows rows, Look look) {
  // Read first, because the next statement moves the rows into the callback.
  size_t count = rows.size();
  list.setRows(count, [rows = std::move(rows), look](Widget& row, size_t index) {
    show(utils::find(row, "Panel_ships"), rows[index], look);
  });
}

}  // namespace shipRows
