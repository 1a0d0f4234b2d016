#pragma once
#include <map>
#include <span>
#include <vector>

#include "engine/ui/Widget.h"
#include "gen/protocol/battle.h"
#include "gen/protocol/player.h"
#include "gen/tables/ship_ship.h"

/// Ships as cells, up to four in a row. The rows are Includes of Node/ship_row.xml.
namespace shipRows {

struct Ships {
  const tables::ship_shipRow* type;
  int count;
  bool operator==(const Ships&) const = default;
};
using Rows = std::vector<std::vector<Ships>>;

std::vector<Ships> of(const std::map<int, int>&);  // by type; what the tables don't know is left out
std::vector<Ships> of(std::span<const FMItem>);
std::vector<Ships> of(const SAttShip&);
int64_t total(std::span<const Ships>);

Rows inOrder(std::span<const Ships>);
Rows byTier(std::vector<Ships>);  // the lowest first; each begins a row of its own

struct Look {
  bool named = false, plainTier = false;
};
void show(Widget& row, std::span<const Ships>, Look = {});
void show(List&, Rows, Look = {});  // each row of the list has one as its "Panel_ships"

}  // namespace shipRows
