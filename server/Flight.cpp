/*
 * Turns the state of a flight into what clients draw and what the server asks of it: its map line,
 * its progress, its tile and the blocks it passes over. Progress is never stored as it runs:
 * done() derives it from the clock, and where() and hurry() build on that. A change of speed
 * therefore has to save the progress so far before it moves the end.
 */
#include "server/Flight.h"
#include "gen/tables/ship_ship.h"

#include <cmath>

namespace server {

static constexpr int whole = DISTANCE_RATIO_MULTIPLIER;
static constexpr int firstRow = 100;  // the place of the lead ship's digit; interceptors have the next

// Packs one decimal digit for each class: 1 below a third of the counted ships, 2 from a third, 3
// from two thirds. Half of job 1 and half of job 2 give 100 + 2000 + 20000 = 22100.
int rowsOf(const Ships& ships) {
  std::array<int64_t, 5> jobs{};
  int64_t all = 0;
  for (auto& [id, number] : ships)
    if (auto* ship = tables::ship_ship.find(id); ship && ship->Job < 5) jobs[ship->Job] += number, all += number;
  int rows = firstRow, place = firstRow;
  for (int job = 1; job <= 4; job++) {
    place *= 10;
    // A class that is present makes the total positive, so this never divides by zero.
    if (jobs[job]) rows += place * int(1 + std::min<int64_t>(2, 3 * jobs[job] / all));
  }
  return rows;
}

/// Whoever has lost a fight comes back with a ship less in its longest row.
static int survivors(int rows) {
  int longest = 0, most = 0;
  for (int place = 10 * firstRow; place <= 10000 * firstRow; place *= 10)
    if (int ships = rows / place % 10; ships > most) most = ships, longest = place;
  return rows - longest;
}

RMap_Line Flight::line(int64_t now) const {
  RMap_Line line{.nID = id,
                 .nPos1 = from,
                 .nPos2 = to,
                 .nAllTime = int32_t(ends - begun),
                 .nCurTime = int32_t(now - begun),
                 .nPointType = fromKind * 10000 + toKind,
                 .nTpFlag = rows};
  // Both kinds replace the rows, so this has to come before the flags are added.
  if (kind == Gatherer) line.nTpFlag = 10;
  if (kind == Scout) line.nTpFlag = LINE_TROOPFLAG_1;
  if (!back) line.nTpFlag += LINE_TROOPFLAG_WAYOUT;
  if (fight) line.nTpFlag += LINE_TROOPFLAG_FIGHT;
  if (fight > Ahead)
    line.vResult = {{.nLnID = id,
                     .nWin = fight == Won,
                     .nTpFlag = fight == Won ? rows : survivors(rows),
                     .nRetTime = int32_t(ends - begun)}};
  if (hurried)
    line.moveLineInfo.vTroopMoveInfo = {
        {.nBeginPos = from, .nNeedTime = int32_t(hurried - begun), .nProportion = flown},
        {.nBeginPos = from, .nNeedTime = int32_t(ends - hurried), .nProportion = whole - flown}};
  return line;
}

int Flight::done(int64_t now) const {
  int64_t since = hurried ? hurried : begun;
  if (now >= ends) return whole;
  return flown + int((whole - flown) * std::max<int64_t>(0, now - since) / (ends - since));
}

Tile Flight::where(int64_t now) const {
  Tile a(from), b(to);
  double part = double(done(now)) / whole;
  return {int(std::lround(a.x + (b.x - a.x) * part)), int(std::lround(a.y + (b.y - a.y) * part))};
}

void Flight::hurry(int64_t now, int percent) {
  // Has to come first, since done() reads the old start and end. Hurried by 50 percent after 40 of
  // 100 seconds, it keeps 40000 and ends at 70.
  flown = done(now);
  hurried = now;
  // At least one second stays, even at 100 percent, so done() has a span to divide by.
  ends = now + std::max<int64_t>(1, (ends - now) * (100 - std::clamp(percent, 0, 100)) / 100);
}

bool Flight::crosses(int block) const {
  if (rests) return false;
  constexpr int side = Sky::blockSide;
  double left = block % Sky::blocks * side - .5,
         low = block / Sky::blocks * side - .5;  // half a tile around its middle
  // Both calls of clip narrow this same span; once it is empty, the way misses the block.
  double from = 0, to = 1;                       // the part of the way that lies inside
  auto clip = [&](double start, double way, double least) {
    // Without movement along this axis there is nothing to divide by: the tile lies within the
    // strip or not.
    if (way == 0) return start >= least && start <= least + side;
    double in = (least - start) / way, out = (least + side - start) / way;
    from = std::max(from, std::min(in, out)), to = std::min(to, std::max(in, out));
    return from <= to;
  };
  Tile a(this->from), b(this->to);
  return clip(a.x, b.x - a.x, left) && clip(a.y, b.y - a.y, low);
}

}  // namespace server
