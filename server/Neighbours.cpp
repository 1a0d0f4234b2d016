#include "server/Neighbours.h"

#include "common/Buildings.h"
#include "common/Gathering.h"
#include "gen/tables/nation_flags.h"
#include "gen/tables/neighbour_firstnames.h"
#include "gen/tables/neighbour_lastnames.h"
#include "gen/tables/ship_ship.h"

namespace server {

namespace {
enum Throw { Name = 100, Portrait, Flag };  // what the dice are thrown for
}

/// Whoever comes after somebody has another name, and only the one after him may have the old one again. Those of late
/// lots have last names of their own.
std::string nameOf(const Sky& sky, const Neighbour& n) {
  constexpr int row = Sky::areas - 2 * Sky::wild, first = 60, last = 80, lateLast = 20;
  constexpr int step = 1877;  // shares no factor with the number of names
  static_assert(2 * row * row * Sky::lotsInArea <= first * last && 2 * row * row * Sky::lateLots <= first * lateLast);
  bool late = n.lot >= Sky::lotsInArea;
  int lots = late ? Sky::lateLots : Sky::lotsInArea, people = row * row * lots,
      names = first * (late ? lateLast : last);
  int area = (n.area / Sky::areas - Sky::wild) * row + n.area % Sky::areas - Sky::wild;
  int house = area * lots + n.lot % Sky::lotsInArea;
  int64_t number = (int64_t(house + people * (n.pid % 2)) * step + int64_t(sky.dice(Name) % names)) % names;
  auto* firstName = tables::neighbour_firstnames.find(1 + int(number % first));
  auto* lastName = tables::neighbour_lastnames.find(1 + int(number / first) + (late ? last : 0));
  return firstName && lastName ? firstName->Name + " " + lastName->Name : "";
}

int portraitOf(const Sky& sky, const Neighbour& n) { return 1 + int(sky.dice(Portrait, n.pid) % 10); }

std::string flagOf(const Sky& sky, const Neighbour& n, const std::string& common) {
  uint64_t drawn = sky.dice(Flag, n.pid);
  if (drawn % 2) return common;
  auto* own = tables::nation_flags.drawn(drawn / 2);
  return own ? own->id : common;
}

/// The best ships that docks of that level build.
static int tierOf(int level) {
  static const std::vector<int> opens = [] {
    std::vector<int> levels;
    for (int at = 1; auto* dock = buildings::row(buildings::InterceptorDock, at); at++)
      if (dock->building_para1) levels.push_back(at);
    return levels;
  }();
  return int(std::ranges::upper_bound(opens, level) - opens.begin());
}
static int shipOf(int tier, int job) { return 90000000 + 10 * (tier - 1) + job; }

static int64_t paraOf(int type, int level, int buildings::Row::*value) {
  return buildings::valuesOf(type, level).*value;
}
static int64_t fullMarch(int level) { return paraOf(buildings::SupplyDepot, level, &buildings::Row::building_para1); }

int64_t powerOf(const Neighbour& n) {
  int64_t power = 0;
  for (int job = 1; job <= 4; job++)
    if (auto* ship = tables::ship_ship.find(shipOf(tierOf(n.level), job))) power += ship->Pow;
  power = 2 * fullMarch(n.level) * power / 4 / 1000 +
          14 * paraOf(buildings::CommandCenter, n.level, &buildings::Row::building_power);
  auto own = int64_t(uint32_t(n.pid) * 2654435761u >> 16) % 30'000;  // no two have built the same
  return power * (85'000 + own) / 100'000;
}

Ships marchOf(int level, double part) {
  Ships ships;
  for (int job = 1; job <= 4; job++)
    if (int count = int(double(fullMarch(level)) * part / 4)) ships[shipOf(tierOf(level), job)] = count;
  return ships;
}

Side homeOf(int level, double march) {
  constexpr double traps = .6;
  constexpr int bestTraps = 4;
  Side side{.ships = marchOf(level, march)};
  int tier = std::min(bestTraps, 1 + (level - 1) / 8);
  double each = traps / 4 * double(paraOf(buildings::EnergyShield, level, &buildings::Row::building_para2));
  for (int job = 5; job <= 8; job++) side.ships[shipOf(tier, job)] = int(each);
  for (int job = 1; job <= 4; job++) side.bonus[job] = std::clamp(20 * (level - 4), 0, 500);  // what he has researched
  int64_t turret = paraOf(buildings::DefenseTurret, level, &buildings::Row::building_para1);
  int64_t faster = paraOf(buildings::DefenseTurret, level, &buildings::Row::building_para2);
  side.works = works(paraOf(buildings::EnergyShield, level, &buildings::Row::building_para1),
                     2 * turret * turret * (1000 + faster) / 1000);
  return side;
}

double atHome(const Neighbour& n) {
  static constexpr double parts[] = {.1, .3, .6, 1};  // by what he does
  return parts[n.day];
}

std::array<int64_t, 4> incomeOf(int level) {
  constexpr int mines = 5;
  std::array<int64_t, 4> income{};
  for (int type = buildings::CrystalMine; type <= buildings::AntimatterCollector; type++) {
    int resource = buildings::resourceOf(type);
    auto* mine = buildings::row(type, level);
    if (mine && level >= fleets::levelFor(resource)) income[size_t(resource)] = mines * buildings::madeAnHour(*mine);
  }
  return income;
}

}  // namespace server
