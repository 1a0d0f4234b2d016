#include "server/Sky.h"
#include "common/Strength.h"
#include "gen/ProtocolConst.h"
#include "gen/tables/map_born_Sheet1.h"
#include "gen/tables/map_monster_map_monster.h"
#include "gen/tables/map_resource_data.h"
#include "gen/tables/rmap_create_algorithm_data.h"
#include "server/Spans.h"

#include <array>
#include <cmath>

namespace server {

namespace {

constexpr int areaSide = Sky::areaSide, areas = Sky::areas, wild = Sky::wild;
constexpr int lotsInArea = Sky::lotsInArea, allLots = lotsInArea + Sky::lateLots;
constexpr int64_t lifeOf[] = {day, day / 4, day};  // by kind of thing
constexpr int wormholeCells = 6;                   // each has so many to choose from
constexpr int firstPid = 1'000'000;                // of neighbours

/// What the dice are thrown for.
enum Throw { Order, Phase, Stand, Group, Lot, Base, Stay, Moving, Keen, Day, First, Anywhere };

/// What the tables say of every block.
struct Plan {
  struct Slot {
    Thing::Kind kind;
    int what = 0;  // resource type, or level of the aliens
    bool grows = false;
  };
  std::vector<Slot> slots;
  int small = 0;  // those before the wormholes: things of one tile
  std::vector<int> bands;
  std::array<std::array<int, 9>, 5> points{};  // rows by resource type and level
  int wormhole = 0;
  std::vector<int> first;  // areas where players begin
};

const Plan& plan() {
  static const Plan made = [] {
    Plan p;
    auto* row = tables::rmap_create_algorithm_data.find(1);
    auto points = [&](int count, std::vector<int> types) {
      for (int i = 0; i < count; i++)
        p.slots.push_back({Thing::Resource, types[i % types.size()], i / types.size() % 2 > 0});
    };
    points(row->Density1, {GAME_RESOURCE_TYPE_ELEC});
    points(row->Density2, {GAME_RESOURCE_TYPE_ANTIMASTER});
    points(row->Density3, {GAME_RESOURCE_TYPE_CRYSTAL});
    points(row->Density4, {GAME_RESOURCE_TYPE_ELEC, GAME_RESOURCE_TYPE_RMB});
    points(row->Density5, {GAME_RESOURCE_TYPE_GAS});
    for (auto& aliens : tables::map_monster_map_monster)
      for (int i = 0; i < aliens.map_monsterdensity; i++)
        p.slots.push_back({Thing::Aliens, aliens.map_monsterlv, i % 2 > 0});
    p.small = int(p.slots.size());
    for (int i = 0; i < row->Yiji; i++) p.slots.push_back({Thing::Wormhole});
    for (auto& band : tables::rmap_create_algorithm_data) p.bands.push_back(band.Width);
    for (auto& point : tables::map_resource_data)
      if (point.mapres_type >= int(p.points.size())) p.wormhole = point.id;
      else if (point.mapres_lv > 0 && point.mapres_lv < 9) p.points[point.mapres_type][point.mapres_lv] = point.id;
    for (auto& area : tables::map_born_Sheet1) p.first.push_back(area.Ymin / areaSide * areas + area.Xmin / areaSide);
    return p;
  }();
  return made;
}

/// How far a tile lies from the rim, 1 to 8.
int bandOf(Tile t) {
  int depth = std::min({t.x, t.y, Tile::side - 1 - t.x, Tile::side - 1 - t.y}), band = 1;
  for (int width : plan().bands) {
    depth -= width;
    if (depth < 0) return band;
    band++;
  }
  return band - 1;
}

int areaOf(Tile t) { return t.y / areaSide * areas + t.x / areaSide; }
int ringOf(int area) {
  int x = area % areas, y = area / areas;
  return std::min({x, y, areas - 1 - x, areas - 1 - y});
}
/// The first lot of an area that neighbours have; newcomers get the one in the middle.
int firstLot(int area) { return ringOf(area) > wild ? 0 : ringOf(area) == wild ? 1 : allLots; }

/// Late lots are counted behind all others.
int houseOf(int area, int lot) {
  return lot < lotsInArea ? area * lotsInArea + lot
                          : areas * areas * lotsInArea + area * Sky::lateLots + lot - lotsInArea;
}

/// The level that a base has after so many days of honest work: a player grows along the same line.
int levelAfter(double days) {
  static constexpr std::pair<double, double> line[] = {{0, 1},   {.05, 5},   {1.5, 10}, {5, 12},   {14, 15},
                                                       {30, 17}, {60, 18.5}, {120, 20}, {400, 25}, {1200, 30}};
  for (size_t i = 1; i < std::size(line); i++) {
    auto [from, low] = line[i - 1];
    auto [to, high] = line[i];
    if (days < to) return int(low + (high - low) * (days - from) / (to - from));
  }
  return 30;
}

bool overlap(Tile a, Tile b, int wide) {
  return a.x - b.x >= -wide && a.x - b.x <= 1 && a.y - b.y >= -wide && a.y - b.y <= 1;
}

/// The numbers of the squares of that side which touch a region.
std::vector<int> squares(const Region& region, int side) {
  int reach = int((region.across + region.along) / 2) + 1, count = Tile::side / side;
  auto first = [&](int middle) { return std::max(0, middle - reach) / side; };
  auto last = [&](int middle) { return std::min(Tile::side - 1, middle + reach) / side; };
  std::vector<int> found;
  for (int row = first(region.middle.y); row <= last(region.middle.y); row++)
    for (int column = first(region.middle.x); column <= last(region.middle.x); column++) {
      int left = column * side - region.middle.x, low = row * side - region.middle.y;
      if (left - low - side > region.across || low - left - side > region.across) continue;
      if (left + low > region.along || left + low + 2 * side < -region.along) continue;
      found.push_back(row * count + column);
    }
  return found;
}

}  // namespace

double distance(Tile a, Tile b) { return std::hypot(a.x - b.x, a.y - b.y); }

/// A block has cells of 2 by 2 tiles in an order of its own. Every slot has tiles or cells that are its alone, so that
/// nothing ever collides, whenever it came.
struct Sky::Block {
  static constexpr int row = 12;  // cells; one row and column of tiles stay free
  int number = 0, shift = 0, riches = 0;
  std::array<uint8_t, row * row> cells{};
  std::vector<Tile> bases;  // nothing stands under one
};

Sky::Block Sky::block(int number) const {
  Block b{.number = number};
  std::array<std::pair<uint64_t, uint8_t>, Block::row * Block::row> order;
  for (size_t cell = 0; cell < order.size(); cell++) order[cell] = {dice(Order, number, cell), uint8_t(cell)};
  std::ranges::sort(order);
  for (size_t i = 0; i < order.size(); i++) b.cells[i] = order[i].second;

  Tile corner(number % blocks * blockSide, number / blocks * blockSide);
  auto isNear = [&](Tile t) {
    return t.x >= corner.x && t.y >= corner.y && t.x <= corner.x + blockSide && t.y <= corner.y + blockSide;
  };
  int area = areaOf(corner);
  if (int first = firstLot(area); first < allLots) {
    auto all = lots(area);
    std::copy_if(all.begin() + first, all.end(), std::back_inserter(b.bases), isNear);
  }
  for (auto& home : homes) {
    if (isNear(home.tile)) b.bases.push_back(home.tile);
    int x = home.tile.x / blockSide - number % blocks, y = home.tile.y / blockSide - number / blocks;
    if (std::abs(x) > 1 || std::abs(y) > 1) continue;
    b.shift = std::max(b.shift, home.shift);
    b.riches = std::max(b.riches, home.riches);
  }
  return b;
}

/// Tables change: what stood here may be no more, and whoever works at it flies home. Nothing new comes without a row.
static std::optional<Thing> ifListed(const Thing& thing) {
  bool listed = thing.kind == Thing::Aliens ? bool(tables::map_monster_map_monster.find(thing.id))
                                            : bool(tables::map_resource_data.find(thing.id));
  return listed ? std::optional(thing) : std::nullopt;
}

std::optional<Thing> Sky::thing(const Block& block, int index, int64_t now) const {
  auto& slot = plan().slots[index];
  Thing thing{.kind = slot.kind, .slot = block.number * int(plan().slots.size()) + index};
  int64_t life = lifeOf[slot.kind];
  int64_t phase = dice(Phase, thing.slot) % life, turn = (now + phase) / life;
  thing.ends = thing.renews = (turn + 1) * life - phase;
  int again = 0;
  if (auto found = spots.find(thing.slot); found != spots.end() && now < found->second.until) {
    auto& spot = found->second;
    if (now < spot.gone) {
      thing.id = spot.id;
      thing.tile = Tile(spot.position);
      thing.ends = spot.gone;
      thing.beaten = spot.beaten;
      return ifListed(thing);
    }
    if (now < spot.next) return {};
    again = spot.again;
  }

  int shift = slot.grows && slot.kind == Thing::Aliens ? block.shift : 0;
  uint64_t r = dice(Stand, thing.slot, turn, shift, again);
  int small = plan().small, cell, quarter = 3;  // a wormhole is known by the last tile of its cell
  if (slot.kind == Thing::Wormhole) cell = small + wormholeCells * (index - small) + int(r % wormholeCells);
  else quarter = r % 4, cell = (index + small / 4 * quarter) % small;
  cell = block.cells[cell];
  thing.tile = {block.number % blocks * blockSide + cell % Block::row * 2 + quarter % 2,
                block.number / blocks * blockSide + cell / Block::row * 2 + quarter / 2};
  int wide = slot.kind == Thing::Wormhole;
  for (Tile base : block.bases)
    if (overlap(base, thing.tile, wide)) return {};

  if (slot.kind == Thing::Wormhole) thing.id = plan().wormhole;
  else if (slot.kind == Thing::Aliens) thing.id = fleets::alienRow(std::min(30, slot.what + shift));
  else {
    static constexpr int lower[] = {0, 1, 1, 2, 2, 2};
    int level = std::max(1, bandOf(thing.tile) - lower[r / 24 % 6]) + (slot.grows ? block.riches : 0);
    if (slot.what == GAME_RESOURCE_TYPE_RMB) level += 3;  // the lowest vaults are not worth a fleet
    thing.id = plan().points[slot.what][std::min(8, level)];
  }
  return ifListed(thing);
}

std::vector<int> Sky::blocksOf(const Region& region) { return squares(region, blockSide); }

std::vector<Thing> Sky::things(int number, int64_t now) const {
  std::vector<Thing> found;
  auto here = block(number);
  for (int i = 0; i < int(plan().slots.size()); i++)
    if (auto one = thing(here, i, now)) found.push_back(*one);
  return found;
}

std::vector<Thing> Sky::things(const Region& region, int64_t now) const {
  std::vector<Thing> found;
  for (int number : blocksOf(region))
    std::ranges::copy_if(things(number, now), std::back_inserter(found),
                         [&](auto& one) { return region.holds(one.tile); });
  return found;
}

std::optional<Thing> Sky::thingIn(int slot, int64_t now) const {
  int count = int(plan().slots.size());
  return slot < 0 || slot >= count * blocks * blocks ? std::nullopt : thing(block(slot / count), slot % count, now);
}

std::optional<Thing> Sky::thingAt(Tile tile, int64_t now) const {
  if (!tile.isOnMap()) return {};
  for (auto& one : things(blockOf(tile), now))
    if (one.covers(tile)) return one;
  return {};
}

/// Where the bases of an area stand: a loose group, as narrow and high as a screen, around the first lot. A player may
/// have been on a late one first: then it is none.
std::vector<Tile> Sky::lots(int area) const {
  constexpr int row = 16, cell = 3;  // cells of 3 by 3 tiles
  int i = 4 + int(dice(Group, area, 0) % 8), j = 4 + int(dice(Group, area, 1) % 8);
  std::array<std::pair<double, int>, row * row> order;
  for (int at = 0; at < row * row; at++) {
    int x = at % row - i, y = at / row - j, far = std::abs(x + y) + 3 * std::abs(x - y);
    order[at] = {share(Lot, area, at) * far * far, at};
  }
  std::ranges::partial_sort(order, order.begin() + allLots);
  std::vector<Tile> found;
  for (int lot = 0; lot < allLots; lot++) {
    int at = order[lot].second;
    uint64_t r = dice(Base, area, lot);
    found.emplace_back(area % areas * areaSide + 2 + at % row * cell + int(r % 2),
                       area / areas * areaSide + 2 + at / row * cell + int(r / 2 % 2));
    if (lot >= lotsInArea && isTaken(found.back())) return found.pop_back(), found;
  }
  return found;
}

Neighbour Sky::neighbour(int area, int lot, Tile tile, int64_t now) const {
  Neighbour n{.tile = tile, .area = area, .lot = lot, .zone = bandOf(tile)};
  int house = houseOf(area, lot);
  int64_t stay = int64_t(double(day) * (30 + 90 * share(Stay, house))) * (n.zone - 2);  // longer in the middle
  int64_t phase = dice(Moving, house) % stay, turn = (now + phase) / stay;
  n.pid = firstPid + 1000 * house + int(turn % 1000);
  n.leaves = (turn + 1) * stay - phase;
  static constexpr double keen[] = {.02, .2, 2};
  n.level = levelAfter(double((now + phase) % stay) / day * keen[dice(Keen, house, turn) % (lot < lotsInArea ? 3 : 2)] *
                       n.zone / 3);
  uint64_t today = dice(Day, n.pid, now / (4 * hour));
  n.day = Neighbour::Day(today % 4);
  n.shielded = n.level < 5 || (n.day == Neighbour::Guards && today / 4 % 6 == 0);
  return n;
}

std::vector<Neighbour> Sky::neighbours(int block, int64_t now) const {
  int area = areaOf(Tile(block % blocks * blockSide, block / blocks * blockSide));
  std::vector<Neighbour> found;
  if (int lot = firstLot(area); lot < allLots)
    for (auto all = lots(area); lot < int(all.size()); lot++)
      if (blockOf(all[lot]) == block) found.push_back(neighbour(area, lot, all[lot], now));
  return found;
}

std::vector<Neighbour> Sky::neighbours(const Region& region, int64_t now) const {
  std::vector<Neighbour> found;
  for (int area : squares(region, areaSide))
    if (int lot = firstLot(area); lot < allLots)
      for (auto all = lots(area); lot < int(all.size()); lot++)
        if (region.holds(all[lot])) found.push_back(neighbour(area, lot, all[lot], now));
  return found;
}

/// Each lot has points of its own in its block, so that no two neighbours meet there. Where a player has been, no
/// neighbour goes on the same day.
std::optional<Thing> Sky::pointOf(const Neighbour& n, int64_t now) const {
  constexpr int choice = 3;
  auto here = block(blockOf(n.tile));
  for (int i = 0; i < choice; i++) {
    auto point = thing(here, choice * n.lot + i, now);
    if (!point) continue;
    auto spot = spots.find(point->slot);
    if (spot == spots.end() || (!spot->second.left && !spot->second.player)) return point;
  }
  return {};
}

std::vector<Neighbour> Sky::neighbours(int64_t now) const { return neighbours({{500, 500}, 1000, 1000}, now); }

std::optional<Neighbour> Sky::neighbourAt(Tile tile, int64_t now) const {
  if (!tile.isOnMap()) return {};
  int area = areaOf(tile);
  auto all = lots(area);
  for (int lot = firstLot(area); lot < int(all.size()); lot++)
    if (all[lot].coversAsFour(tile)) return neighbour(area, lot, all[lot], now);
  return {};
}

Neighbour Sky::anyNeighbour(int pid) {
  int house = (pid - firstPid) / 1000, late = house - areas * areas * lotsInArea;
  if (late < 0) return {.pid = pid, .area = house / lotsInArea, .lot = house % lotsInArea};
  return {.pid = pid, .area = late / Sky::lateLots, .lot = lotsInArea + late % Sky::lateLots};
}

std::optional<Neighbour> Sky::neighbour(int pid, int64_t now) const {
  if (pid < firstPid) return {};
  auto one = anyNeighbour(pid);
  if (one.area >= areas * areas || one.lot < firstLot(one.area)) return {};
  auto all = lots(one.area);
  if (one.lot >= int(all.size())) return {};
  auto found = neighbour(one.area, one.lot, all[one.lot], now);
  return found.pid == pid ? std::optional(found) : std::nullopt;
}

bool Sky::isTaken(Tile tile, std::optional<Tile> leaving) const {
  return std::ranges::any_of(homes, [&](auto& home) { return home.tile != leaving && overlap(home.tile, tile, 1); });
}

bool Sky::isFree(Tile tile, int64_t now, std::optional<Tile> leaving) const {
  if (tile.x < 1 || tile.y < 1 || !tile.isOnMap() || tile == leaving || isTaken(tile, leaving)) return false;
  for (Tile t : {tile, Tile(tile.x - 1, tile.y), Tile(tile.x, tile.y - 1), Tile(tile.x - 1, tile.y - 1)})
    if (thingAt(t, now) || neighbourAt(t, now)) return false;
  return true;
}

/// In the middle of a group of neighbours, far from other players, with something to do on the first screen.
Tile Sky::birthplace(int64_t now) const {
  constexpr double across = 3.85, along = 13.65;  // what a screen shows at its widest
  auto& first = plan().first;
  for (size_t i = 0, start = dice(First) % first.size(); i < first.size(); i++) {
    Tile tile = lots(first[(start + i) % first.size()])[0];
    if (isTaken(tile)) continue;
    Sky then = *this;  // with his base on it
    then.homes.push_back({tile});
    Region view{tile, across, along};
    size_t bases = neighbours(view, now).size();
    if (bases >= 2 && then.things(view, now).size() + bases >= 8) return tile;
  }
  for (int i = 0;; i++) {  // all taken: anywhere in those areas
    uint64_t r = dice(Anywhere, homes.size(), i);
    int area = first[r % first.size()];
    Tile tile(area % areas * areaSide + int(r / 64 % areaSide), area / areas * areaSide + int(r / 4096 % areaSide));
    if (isFree(tile, now) || i > 10000) return tile;
  }
}

}  // namespace server
