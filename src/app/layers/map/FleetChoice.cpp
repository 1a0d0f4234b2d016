/*
 * Holds how many ships of each type at home are chosen for a march. setHome() rebuilds the rows in
 * the order that the two automatic fillings rely on; choose() changes a single row.
 */
#include "src/app/layers/map/FleetChoice.h"

#include <algorithm>
#include <cmath>

#include "src/app/data/Player.h"

using Row = FleetChoice::Row;

static double cargoOf(const Row& row) { return double(row.ship->ResWeight) * player().nResWeightPara / 1000; }

bool FleetChoice::setHome(const std::map<int, int>& ships) {
  std::map<int, int> before;
  for (auto& row : _rows) before[row.ship->id] = row.chosen;
  _rows.clear();
  bool fresh = false;
  for (auto& [id, count] : ships) {
    auto* ship = tables::ship_ship.find(id);
    if (!ship || count <= 0) continue;
    _rows.push_back({ship, count, std::min(before[id], count)});
    // _known outlives the rows, so a type counts as new once, even if it leaves and comes back.
    fresh |= !std::exchange(_known[id], true);
  }
  std::ranges::sort(_rows, std::greater(), [](auto& row) { return std::pair(row.ship->ship_tier, row.ship->id); });
  return fresh;
}

void FleetChoice::choose(size_t index, int count) {
  auto& row = _rows[index];
  if (count > row.chosen) {
    if (!row.chosen && kinds() >= _kinds) return;
    // With room for 100 and 70 chosen, 20 of them here, the others take 50, so a wish for 80
    // becomes 50. The max keeps a raise from ever lowering the row.
    count = std::max(row.chosen, std::min(count, _room - (chosen() - row.chosen)));
  }
  row.chosen = std::clamp(count, 0, row.atHome);
}

void FleetChoice::takeStrongest() {
  bool changed = false;
  int left = _room;
  for (size_t i = 0; i < _rows.size(); i++) {
    int wanted = i < _kinds ? std::min(left, _rows[i].atHome) : 0;
    changed |= i < _kinds && wanted != _rows[i].chosen;
    _rows[i].chosen = wanted;
    left -= wanted;
  }
  if (!changed) clear();
}

void FleetChoice::takeCarriers(double load, double weight) {
  bool changed = false;
  int left = _room;
  for (auto& row : _rows) {
    double each = cargoOf(row) / weight;
    // Rounded up so that the load fits: 30 to carry at 4 each takes 8 ships. With only 5 at home
    // all go, and 10 are left for the next rows.
    int wanted = row.atHome * each <= load ? row.atHome : int(std::ceil(load / each));
    changed |= wanted != row.chosen;
    row.chosen = std::min(wanted, left);
    load -= std::min(row.chosen * each, load);
    left -= row.chosen;
  }
  if (!changed) clear();
}

void FleetChoice::clear() {
  for (auto& row : _rows) row.chosen = 0;
}

int FleetChoice::chosen() const {
  int all = 0;
  for (auto& row : _rows) all += row.chosen;
  return all;
}
size_t FleetChoice::kinds() const {
  return size_t(std::ranges::count_if(_rows, [](auto& row) { return row.chosen > 0; }));
}
Ships FleetChoice::ships() const {
  Ships all;
  for (auto& row : _rows)
    if (row.chosen > 0) all[row.ship->id] = row.chosen;
  return all;
}
int FleetChoice::speed() const {
  int slowest = 0;
  for (auto& row : _rows)
    if (row.chosen > 0 && (!slowest || row.ship->MoveSpeed < slowest)) slowest = row.ship->MoveSpeed;
  return slowest;
}
