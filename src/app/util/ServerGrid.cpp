/*
 * Winds the servers in a spiral around the middle of a square and finds them again by cell or by
 * ID. getServerList also stores the cell of the connected server in GlobalVar.
 */
#include "src/app/util/ServerGrid.h"

#include "src/app/GlobalVar.h"

const ServerItem* ServerGrid::find(int row, int col) const {
  // `at` doesn't check its arguments; this does, so callers may ask for cells beyond the edge.
  if (row < 1 || col < 1 || row > side || col > side) return nullptr;
  auto& cell = cells[size_t((row - 1) * side + col - 1)];
  return cell ? &*cell : nullptr;
}

ServerGrid utils::getServerList(const std::vector<ServerItem>& servers) {
  // The side grows by 2 to stay odd and keep a middle cell: 9 servers fit in 3 x 3, 10 need 5 x 5.
  ServerGrid grid;
  while (size_t(grid.side * grid.side) < servers.size()) grid.side += 2;
  grid.cells.resize(size_t(grid.side * grid.side));

  int row = (grid.side + 1) / 2, col = row;
  auto next = servers.begin();
  auto walk = [&](int down, int right, int steps) {
    for (; steps > 0 && next != servers.end(); steps--) grid.at(row += down, col += right) = *next++;
  };
  walk(0, 0, 1);
  // Each ring has 8 * ring cells and ends in its lower left corner, from where one step left
  // begins the next. In a square of 3, ring 1 goes from (2, 2) to (2, 1), (1, 1), (1, 3), (3, 3)
  // and (3, 1).
  for (int ring = 1; next != servers.end(); ring++) {
    walk(0, -1, 1);
    walk(-1, 0, 2 * ring - 1);
    walk(0, 1, 2 * ring);
    walk(1, 0, 2 * ring);
    walk(0, -1, 2 * ring);
  }
  // When the own server isn't listed, the row is -1 and the cell remembered earlier stays.
  if (auto own = getRowAndCol(grid, GlobalVar->ConnectServerID); own.row > 0)
    GlobalVar->mcRow = own.row, GlobalVar->mcCol = own.col;
  return grid;
}

utils::GridCell utils::getRowAndCol(const ServerGrid& grid, int server) {
  for (int row = 1; row <= grid.side; row++)
    for (int col = 1; col <= grid.side; col++)
      if (auto* there = grid.find(row, col); there && there->ID == server) return {row, col};
  return {};
}
