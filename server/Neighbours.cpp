#include "server/Neighbours.h"

#include <cmath>

#include "common/Buildings.h"
#include "common/Gathering.h"
#include "gen/tables/nation_flags.h"
#include "gen/tables/neighbour_firstnames.h"
#include "gen/tables/neighbour_lastnames.h"
#include "gen/tables/ship_ship.h"

namespace server {

namespace {
enum Throw { Name = 100, Portrait, Flag };  // what the dice are thrown for

/// What somebody has his own way in. Some take a number for each kind.
enum Own { Class, Traps = 4, Research = 8, Turret = 14, Mines = 16, Wall = 20, Ready, Kills, Aliens, Experience };

/// How far he is from what is usual: by that much of it at most, and on average not at all.
double leaning(int pid, int what, double most) {
  static const Sky anywhere;
  return pid ? most * (2 * anywhere.share(pid, what) - 1) : 0;
}

/// How much of four kinds of ships or traps he has, beside a quarter of each.
std::array<double, 4> mixOf(int pid, int what) {
  std::array<double, 4> mix;
  for (int i = 0; i < 4; i++) mix[size_t(i)] = 1 + leaning(pid, what + i, .6);
  double sum = mix[0] + mix[1] + mix[2] + mix[3];
  for (auto& part : mix) part += 1 - sum / 4;
  return mix;
}
}  // namespace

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

int64_t killsOf(const Neighbour& n) { return int64_t(double(powerOf(n)) / 20 * (1 + leaning(n.pid, Kills, .4))); }
int64_t alienKillsOf(const Neighbour& n) { return int64_t(double(powerOf(n)) * 4 * (1 + leaning(n.pid, Aliens, .4))); }
double experienceOf(const Neighbour& n) { return .5 + leaning(n.pid, Experience, .5); }

Ships marchOf(int level, double part, int pid) {
  Ships ships;
  auto mix = mixOf(pid, Class);
  for (int job = 1; job <= 4; job++)
    if (int count = int(double(fullMarch(level)) * part * mix[size_t(job - 1)] / 4))
      ships[shipOf(tierOf(level), job)] = count;
  return ships;
}

int64_t wallOf(int level, int pid) {
  auto usual = double(paraOf(buildings::EnergyShield, level, &buildings::Row::building_para1));
  return int64_t(usual * (1 + leaning(pid, Wall, .1)));
}

std::array<int, 2> turretsOf(int level, int pid) {
  auto levelOf = [&](int which) { return std::max(1, level - std::max(0, int(leaning(pid, Turret + which, 3)))); };
  return {levelOf(0), levelOf(1)};
}

Side homeOf(int level, double march, int pid) {
  constexpr double traps = .6;
  constexpr int bestTraps = 4;
  Side side{.ships = marchOf(level, march * (1 + leaning(pid, Ready, .2)), pid)};
  int tier = std::min(bestTraps, 1 + (level - 1) / 8);
  double each = traps / 4 * double(paraOf(buildings::EnergyShield, level, &buildings::Row::building_para2));
  auto mix = mixOf(pid, Traps);
  for (int job = 5; job <= 8; job++) side.ships[shipOf(tier, job)] = int(each * mix[size_t(job - 5)]);
  for (int job = 1; job <= 4; job++) {  // what he has researched, in steps of a hundredth
    double usual = std::clamp(20 * (level - 4), 0, 500);
    side.bonus[job] = 10 * int(std::lround(usual * (1 + leaning(pid, Research + job, .3)) / 10));
  }
  int64_t turrets = 0;
  for (int turret : turretsOf(level, pid)) {
    int64_t hits = paraOf(buildings::DefenseTurret, turret, &buildings::Row::building_para1);
    turrets += hits * hits * (1000 + paraOf(buildings::DefenseTurret, turret, &buildings::Row::building_para2)) / 1000;
  }
  side.works = works(wallOf(level, pid), turrets);
  return side;
}

double atHome(const Neighbour& n) {
  static constexpr double parts[] = {.1, .3, .6, 1};  // by what he does
  return parts[n.day];
}

std::array<int64_t, 4> incomeOf(int level, int pid) {
  double mines = level / 5.;  // that they care to raise: they live on their ships as well
  std::array<int64_t, 4> income{};
  for (int type = buildings::CrystalMine; type <= buildings::AntimatterCollector; type++) {
    int resource = buildings::resourceOf(type);
    auto* mine = buildings::row(type, level);
    if (mine && level >= fleets::levelFor(resource))
      income[size_t(resource)] =
          int64_t(mines * double(buildings::madeAnHour(*mine)) * (1 + leaning(pid, Mines + resource, .4)));
  }
  return income;
}

}  // namespace server
