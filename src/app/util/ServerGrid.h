#pragma once
#include <optional>
#include <vector>

#include "gen/protocol/session.h"

/// The game servers as the world map shows them, in a square. Rows count from the top, columns from the left, both
/// from 1.
struct ServerGrid {
  int side = 1;  // odd
  std::vector<std::optional<ServerItem>> cells;
  std::optional<ServerItem>& at(int row, int col) { return cells[size_t((row - 1) * side + col - 1)]; }
  const ServerItem* find(int row, int col) const;  // null: nobody is there, or the grid ends before
};

namespace utils {
/// The first server lies in the middle and the others wind around it. Remembers where the player's own is.
ServerGrid getServerList(const std::vector<ServerItem>&);
struct GridCell {
  int row = -1, col = -1;  // it isn't there
};
GridCell getRowAndCol(const ServerGrid&, int server);
}  // namespace utils
