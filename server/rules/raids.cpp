#include "common/Deeds.h"
#include "common/Gathering.h"
#include "gen/protocol/map.h"
#include "server/Alliances.h"
#include "server/Buffs.h"
#include "server/Buildings.h"
#include "server/Fights.h"
#include "server/Parameters.h"
#include "server/Prices.h"
#include "server/Rules.h"
#include "server/Warnings.h"

namespace server {

/// Neighbours attack players: at most one raid a day, and none while nobody plays.

static constexpr int firstLevel = 7, dailyLevel = 10;  // of the base

namespace {
enum Throw { Pause = 200, Force, Answers, Soon };  // what the dice are thrown for

struct Raids {
  static constexpr auto name = "raids";
  Flight flight;   // of the one that is on its way, or on its way home
  int raider = 0;  // a neighbour
  Ships ships;
  int avenger = 0;     // who comes next, because he was beaten
  int64_t last = 0;    // Unix time of the last one
  int64_t left = 0;    // when the player went; 0 while he is there
  bool waits = false;  // for the player to come back
  void fields(Fields& f) {
    f("flight", flight), f("raider", raider), f("ships", ships), f("avenger", avenger), f("last", last);
    f("left", left), f("waits", waits);
  }
};
}  // namespace

bool isBeginner(const Player& player) { return player.baseLevel() < firstLevel; }
bool isShielded(const Player& player) { return isBeginner(player) || player.basic().nShipStatus >= 10; }

static int64_t between(Player& player, Throw what, int64_t from, int64_t to) {
  return from + int64_t(sky(player.world).dice(what, player.pid, player.now()) % uint64_t(to - from));
}

static void plan(Player& player, int64_t seconds) {
  if (auto* planned = player.countdown(RaidPlanned, 0)) player.stop(planned->id);
  player.start(RaidPlanned, 0, seconds);
}
static void planNext(Player& player) {
  bool daily = player.baseLevel() >= dailyLevel;
  plan(player, between(player, Pause, (daily ? 20 : 44) * hour, (daily ? 28 : 52) * hour));
}

void anger(Player& player, const Neighbour& n) {
  if (player.baseLevel() < firstLevel || sky(player.world).dice(Answers, n.pid, player.now()) % 3) return;
  auto& raids = player.own<Raids>();
  if (raids.avenger || raids.waits || player.countdown(RaidArrives, 0)) return;
  raids.avenger = n.pid;
  int64_t soon = between(player, Soon, 2 * hour, 6 * hour), nextDay = raids.last + 20 * hour - player.now();
  plan(player, std::max(soon, nextDay));
  threaten(player, n);
}

/// The neighbour whose level is nearest, or the one who has a reason.
static std::optional<Neighbour> raiderOf(Player& player) {
  constexpr int reach = 100;
  auto& here = sky(player.world);
  if (int avenger = std::exchange(player.own<Raids>().avenger, 0))
    if (auto n = here.neighbour(avenger, player.now()); n && !areAllies(player, *n)) return n;
  Tile home(player.basic().nBasePos);
  auto all = here.neighbours({home, 2 * reach, 2 * reach}, player.now());
  std::erase_if(all, [&](auto& n) { return distance(n.tile, home) > reach || areAllies(player, n); });
  if (all.empty()) return {};
  return *std::ranges::min_element(all, {}, [&](auto& n) { return std::abs(n.level - player.baseLevel()); });
}

/// As strong as a part of what a base of the player's level holds, or of the raider's if he is weaker, and of what the
/// player's own holds when all his ships are there.
static Ships forceFor(Player& player, const Neighbour& raider) {
  static constexpr double parts[] = {.4, .5, .6, .7, .8, 1.1};
  int level = std::min(player.baseLevel(), raider.level);
  Side full{.ships = marchOf(level, 1, raider.pid)}, home = homeOf(level, .3), own = garrisonOf(player).side;
  for (auto& force : player.data.stData.stForce.vForce) own.ships[force.nExlID] = force.nAlive;
  double part = parts[sky(player.world).dice(Force, player.pid, player.now()) % std::size(parts)];
  double held = std::min(strength(home, full) / strength(full, home), strength(own, full) / strength(full, own));
  return marchOf(level, std::max(.01, part * held), raider.pid);
}

void warnOfRaid(const Player& player, const Player* onlyTo) {
  auto& raids = player.own<Raids>();
  auto& here = sky(player.world);
  auto n = here.neighbour(raids.raider, player.now());
  if (!n || !player.countdown(RaidArrives, 0)) return;
  warn(player, raids.flight, n->pid, raids.ships, onlyTo);
}

void warnNoMoreOfRaid(const Player& player) {
  auto& raids = player.own<Raids>();
  if (player.countdown(RaidArrives, 0)) warnNoMore(player.world, raids.raider, player.pid, raids.flight);
}

static void setOut(Player& player, const Neighbour& n) {
  constexpr int64_t notice = 600, secondsPerTile = 7;
  auto& raids = player.own<Raids>();
  raids.raider = n.pid;
  raids.ships = forceFor(player, n);
  raids.last = player.now();
  Tile home(player.basic().nBasePos);
  int64_t way = std::max(notice, int64_t(secondsPerTile * distance(n.tile, home)));
  raids.flight = {.id = player.world.newId(),
                  .fight = Flight::Ahead,
                  .from = n.tile.position(),
                  .to = home.position(),
                  .begun = player.now(),
                  .ends = player.now() + way,
                  .rows = rowsOf(raids.ships)};
  player.start(RaidArrives, 0, way);
  stirWay(player.world, raids.flight);
  warnOfRaid(player);
  callAllies(player, way);
}

void loseBase(Player& player) {
  constexpr int hit = 100;  // of 1000
  auto& wall = player.data.stData.stWallStatusInfo;
  wall.nDefValue = std::max(0, wall.nDefValue - int32_t(int64_t(wall.nMaxDefValue) * hit / 1000));
  player.stop(wall.nCDID);
  wall.nCDID = player.start(Fire, 0, parameter(WallFireSeconds)).id;
  shield(player, peaceAfterwards * hour);
  noteRobbed(player.world, player.pid);
}

static void arrive(Player& player) {
  auto& raids = player.own<Raids>();
  auto& flight = raids.flight;
  auto& here = sky(player.world);
  auto n = here.neighbour(raids.raider, player.now());
  bool isThere = flight.to == player.basic().nBasePos;
  warnNoMore(player.world, raids.raider, player.pid, flight);
  int64_t way = flight.ends - flight.begun;
  std::swap(flight.from, flight.to);
  flight.back = true;
  flight.begun = player.now();
  flight.ends = player.now() + way;
  flight.fight = Flight::None;
  stirWay(player.world, flight);
  if (!n || !isThere || isShielded(player) || areAllies(player, *n)) return;  // he turns away

  auto raider = fighterOf(player.world, *n, {.ships = raids.ships}), base = defenderOf(player);
  bool lost = clash(raider, base);
  flight.fight = lost ? Flight::Won : Flight::Lost;
  flight.ends += fightSeconds;
  Gains taken;
  if (lost) {
    auto loot = carried(lootOf(player), fleets::cargo(raids.ships) / 2);
    takeUnasked(player, loot);
    taken = gainsOf(loot, -1);
    loseBase(player);
  }
  noteFight(base, lost ? Deed::LostDefense : Deed::HeldBase);
  remember(player.world, n->pid, player.pid, lost);
  tellDefenders(player, base, raider, !lost, taken);
}

void addRaids(const World& world, int block, std::vector<RMap_Line>& lines) {
  for (auto& player : world.players()) {
    auto& raids = player.own<Raids>();
    if (raids.flight.id && world.now() < raids.flight.ends && raids.flight.crosses(block))
      lines.push_back(lineOf(world, raids.flight, raids.raider, player.pid));
  }
}

static const Rules rules{
    derives([](Player& player) {
      if (player.baseLevel() >= firstLevel && !std::as_const(player).own<Raids>().waits &&
          !player.countdown(RaidPlanned, 0))
        planNext(player);
    }),
    ends(RaidPlanned,
         [](Player& player, const Countdown& planned) {
           constexpr int64_t away = 12 * hour;
           player.stop(planned.id);
           auto& raids = player.own<Raids>();
           raids.waits = !player.world.isHere(player.pid) && player.now() - raids.left > away;
           if (raids.waits) return;
           planNext(player);
           if (isShielded(player) || player.countdown(RaidArrives, 0)) return;
           if (auto n = raiderOf(player)) setOut(player, *n);
         }),
    ends(RaidArrives,
         [](Player& player, const Countdown& raid) {
           player.stop(raid.id);
           arrive(player);
         }),
    comes([](Player& player) {
      if (std::exchange(player.own<Raids>().waits, false)) plan(player, between(player, Soon, hour, 3 * hour));
    }),
    goes([](Player& player) { player.own<Raids>().left = player.now(); }),

    // The wall burns for a while, and then mends by itself.
    derives([](Player& player) {
      auto& wall = player.data.stData.stWallStatusInfo;
      if (wall.nDefValue < wall.nMaxDefValue && !player.countdown(WallMinute, 0)) player.start(WallMinute, 0, 60);
    }),
    ends(WallMinute,
         [](Player& player, const Countdown& minute) {
           constexpr int mends = 5;  // of 1000
           player.stop(minute.id);
           auto& wall = player.data.stData.stWallStatusInfo;
           int change = player.countdown(wall.nCDID) ? -parameter(WallFireShare) : mends;
           int64_t value = wall.nDefValue + int64_t(wall.nMaxDefValue) * change / 1000;
           wall.nDefValue = int32_t(std::clamp<int64_t>(value, 0, wall.nMaxDefValue));
         }),
};

}  // namespace server
