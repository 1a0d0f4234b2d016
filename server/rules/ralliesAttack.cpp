/*
 * Takes a rally from its departure through the fight to the way home. setOut() drops the late
 * fleets, builds one shared flight and starts the RallyArrives countdown, and follow() copies that
 * flight into the troops of the players who take part. On the way hurryRally() can shorten the
 * flight and recallRally() can end it. attack() takes the rally out of the world, parts those who
 * may no longer fight, lets clash() decide and leaves the sharing of the loot to flyHome().
 * Neighbours have no march, so their ships are kept in the rally's own units.
 */
#include "common/Deeds.h"
#include "common/Gathering.h"
#include "gen/protocol/map.h"
#include "gen/texts/fleets.h"
#include "server/Alliances.h"
#include "server/Buildings.h"
#include "server/Fights.h"
#include "server/Prices.h"
#include "server/Rallies.h"
#include "server/Warnings.h"

namespace server {

/// A rally is under way: all who are there fly in one line.

/// What his fleet does is what all of them do.
static void follow(World& world, const Rally& rally) {
  auto& flight = rally.flight;
  // Units of neighbours are passed over, as they have no troop to update. The players' troops
  // carry the id of the shared line from here until flyHome() gives them back their own.
  for (auto& unit : rally.units)
    if (auto* player = world.find(unit.pid))
      if (auto* march = findMarch(*player, unit.id)) {
        auto& troop = troopOf(*player, *march);
        troop.nState = TROOP_STATE_MOVE;
        troop.nTargetPos = flight.to;
        troop.nLineID = flight.id;
        // nCurTime takes the moment of departure and nAllTime the length of the flight: begun 1000
        // and ends 1600 give 1000 and 600.
        troop.nAllTime = int32_t(flight.ends - flight.begun);
        troop.nCurTime = int32_t(flight.begun);
      }
  showFlight(world, rally);
}

/// Their time is that of the slowest.
void setOut(World& world, int id) {
  auto* rally = findRally(world, id);
  if (!rally) return;
  auto leader = personOf(world, rally->leader), target = personOf(world, rally->target);
  // The loop runs over a copy, since leaveRally() works on the same rally's units. A fleet that
  // arrives in this very second still comes along.
  for (auto& unit : std::vector(rally->units))
    if (unit.arrives > world.now()) leaveRally(world, id, unit.id);
  // Looked up anew, as the departures above may have touched the rally.
  rally = findRally(world, id);
  if (!leader || !target || rally->units.empty()) return callOff(world, id);
  Ships all;
  for (auto& unit : rally->units)
    for (auto& [ship, number] : shipsOf(world, unit)) all[ship] += number;
  // For a player who leads, the time is worked out from the ships of all fleets together, starting
  // at his base. For a neighbour it is distance times neighboursSpeed, cut to whole seconds.
  int64_t way = leader->player ? secondsFor(*leader->player, leader->tile, target->tile, Task::Rally, all)
                               : int64_t(neighboursSpeed * distance(leader->tile, target->tile));
  // The flight gets an id of its own: findLine() searches by this one, while the countdown below
  // is kept under the rally's id. It must be complete before follow() copies it.
  rally->flight = {.id = world.newId(),
                   .fight = Flight::Ahead,
                   .from = leader->tile.position(),
                   .to = target->tile.position(),
                   .begun = world.now(),
                   .ends = world.now() + way,
                   .rows = rowsOf(all)};
  world.start(RallyArrives, id, way);
  stirWay(world, rally->flight);
  follow(world, *rally);
}

/// The rally on that line, if the player flies with it.
static Rally* findLine(Player& player, int line) {
  for (auto& rally : std::as_const(player.world).own<Rallies>().all)
    if (rally.isOut() && rally.flight.id == line &&
        std::ranges::find(rally.units, player.pid, &Rally::Unit::pid) != rally.units.end())
      return findRally(player.world, rally.id);
  return nullptr;
}

/// Any of them can let all arrive sooner.
static Refusal hurryAll(Player& player, Rally& rally, int item) {
  auto& world = player.world;
  // hurry() brings flight.ends forward and the countdown has to keep up. From 5000 to 4400 is 600
  // seconds, so its start moves back by 600 and it runs out that much sooner.
  int64_t before = rally.flight.ends;
  if (auto refusal = hurry(player, rally.flight, item)) return refusal;
  world.countdown(RallyArrives, rally.id)->start -= before - rally.flight.ends;
  follow(world, rally);
  return Fine;
}

/// A neighbour's fleet on its way to the rally. It flies on from where it is.
static Refusal hurryNeighbour(Player& player, Rally& rally, int id, int item) {
  auto& world = player.world;
  auto& unit = *std::ranges::find(rally.units, id, &Rally::Unit::id);
  int64_t now = world.now(), left = unit.arrives - now;
  if (left <= 0) return NotNow;
  // This flight is worked out from the unit and is a copy, so whatever hurry() changes must be
  // written back below.
  auto flight = flightOf(world, rally, unit);
  if (auto refusal = hurry(player, flight, item)) return refusal;
  // Moves the start so that the share already flown stays the same and the fleet doesn't jump on
  // the map. With begun 1000, now 1300 and arrival brought from 1900 to 1600, begun becomes 1300 -
  // 300 * 300 / 600 = 1150: a third of the way is flown before and after.
  unit.begun = now - (now - unit.begun) * (flight.ends - now) / left;
  // Must come before arrives is overwritten, as the difference needs the old value.
  world.countdown(RallyJoined, unit.id)->start -= unit.arrives - flight.ends;
  unit.arrives = flight.ends;
  show(world, rally, UnitChange::Changed, unit);
  return Fine;
}

Refusal hurryRally(Player& player, const CSTroopSpeedToolReq& request) {
  // The line of a rally that is out is tried first. Otherwise the request means one fleet still on
  // its way to the gathering: a neighbour's is hurried through its unit, a player's through his
  // march.
  if (auto* rally = findLine(player, request.nLineID)) return hurryAll(player, *rally, request.nExlID);
  auto* rally = findRally(player.world, request.nRallyID);
  auto* unit = rally && belongsTo(player, rally->alliance) ? rally->unit(request.nTpID) : nullptr;
  auto* owner = unit ? player.world.find(unit->pid) : nullptr;
  if (unit && !owner) return hurryNeighbour(player, *rally, unit->id, request.nExlID);
  auto* march = owner ? findMarch(*owner, unit->id) : nullptr;
  if (!march) return rally ? NotNow : NotFound;
  return hurry(player, *owner, *march, request.nExlID);
}

// Carries the new arrival of a player's march over to his unit in the rally, because setOut() goes
// by the unit's time when it leaves late fleets behind.
void hurried(World& world, const March& march) {
  auto* rally = findRally(world, march.rally);
  if (!rally || !rally->unit(march.flight.id)) return;
  auto& unit = *std::ranges::find(rally->units, march.flight.id, &Rally::Unit::id);
  unit.arrives = march.flight.ends;
  show(world, *rally, UnitChange::Changed, unit);
}

/// What fits into one of its fleets.
static int64_t plunderOf(const World& world, const Rally::Unit& unit) {
  auto* player = world.find(unit.pid);
  auto* march = player ? findMarch(*player, unit.id) : nullptr;
  // A player's room is worked out from his troop as it is now, so after a fight it is that of the
  // ships left. Without a march, half the cargo of the unit's ships counts.
  return march ? server::plunderOf(*player, troopOf(*player, *march)) : fleets::cargo(unit.ships) / 2;
}
static int64_t plunderOf(const World& world, const Rally& rally) {
  int64_t all = 0;
  for (auto& unit : rally.units) all += plunderOf(world, unit);
  return all;
}

/// Each flies home from there, with his part of the loot.
static void flyHome(World& world, const Rally& rally, int fight, const Fighter* fighter, const Fighter* enemy,
                    Amounts loot) {
  int64_t room = plunderOf(world, rally);  // of those who have not had their part
  for (auto& unit : rally.units) {
    int64_t own = plunderOf(world, unit);
    Amounts part = loot;
    // Each takes his share of what is left, and the last one with room takes the rest, so nothing
    // is lost by rounding. Loot of 10 for three equal fleets goes 3, 3 and 4. The comparison also
    // keeps a room of zero from being divided by.
    for (auto& amount : part)
      if (own < room) amount = int64_t(double(amount) * double(own) / double(room));
    for (size_t resource = 0; resource < loot.size(); resource++) loot[resource] -= part[resource];
    room -= own;
    auto* player = world.find(unit.pid);
    auto* march = player ? findMarch(*player, unit.id) : nullptr;
    // A neighbour's part has been taken off the loot by now, but there is no march to load it on.
    if (!march) continue;
    march->load = gainsOf(part);
    // The way back begins where the rally's flight ends. recallRally() relies on this when it puts
    // the present position there.
    march->flight.to = rally.flight.to;
    auto& troop = troopOf(*player, *march);
    troop.nLineID = march->flight.id;
    turnBack(*player, *march, fight);
    if (!fighter) continue;
    // The leader is left out, as attack() hands the same deed to noteFight() together with the
    // fighter he heads.
    if (unit.pid != rally.leader) player->did(fight == Flight::Won ? Deed::WonAttack : Deed::LostAttack, 0);
    tellLater(*player, {.mail = reportOf(*fighter, *enemy, false, fight == Flight::Won, march->load, unit.pid)});
  }
}
static void flyHome(World& world, const Rally& rally) { flyHome(world, rally, Flight::None, nullptr, nullptr, {}); }

Refusal recallRally(Player& player, int line) {
  auto& world = player.world;
  if (auto* out = findLine(player, line)) {
    if (out->leader != player.pid) return LeadsNoRally;
    // A copy, because forget() erases the rally from the world while its units are still needed to
    // fly home.
    auto rally = *out;
    stirWay(world, rally.flight);
    rally.flight.to = rally.flight.where(world.now()).position();
    forget(world, rally.id);
    flyHome(world, rally);
    tellCalledOff(world, rally);
    return Fine;
  }
  // Here the number is that of the player's own march, which can leave as long as it is still
  // flying towards the gathering.
  auto* march = findMarch(player, line);
  if (!march) return NotFound;
  auto* rally = findRally(world, march->rally);
  if (!rally || !rally->unit(line) || march->flight.rests || march->flight.back) return NotNow;
  leaveRally(world, rally->id, line);
  return Fine;
}

/// Who has nobody to fight there flies home, and is told why.
static void giveUp(World& world, const Rally& rally, const std::string& obstacle) {
  for (auto& unit : rally.units)
    if (auto* player = world.find(unit.pid)) {
      tellObstacle(*player, rally.flight, texts::fleets::rallyFoughtNobody(), obstacle);
      if (auto* march = findMarch(*player, unit.id)) restoreEnergy(*player, *march);
    }
  flyHome(world, rally);
}

/// Sides may have changed while they flew. Whoever has nobody to fight there any more gives up, and with the leader all
/// do: false then.
static bool partFriends(World& world, Rally& rally) {
  auto obstacleTo = [&, target = rally.target, flight = rally.flight](int member) {
    return obstacleAt(world, allianceOf(world, member), target, flight);
  };
  if (auto obstacle = obstacleTo(rally.leader); !obstacle.empty()) {
    giveUp(world, rally, obstacle);
    return false;
  }
  // Runs over a copy, since units are erased inside the loop. Each one that gives up is handled as
  // a rally of one, and once erased it neither fights nor counts when the loot is shared.
  for (auto& unit : std::vector(rally.units))
    if (auto obstacle = obstacleTo(unit.pid); !obstacle.empty()) {
      auto alone = rally;
      alone.units = {unit};
      giveUp(world, alone, obstacle);
      std::erase_if(rally.units, [&](auto& other) { return other.id == unit.id; });
    }
  return true;
}

/// The leader's fleet, and all others as his allies. What falls of neighbours' ships is gone from the rally's units.
static Fighter fighterOf(World& world, Rally& rally) {
  auto* player = world.find(rally.leader);
  // The first unit is taken for the leader's fleet, so the order of the units matters. A neighbour
  // who leads has no march and joins with his ships in the loop below, like the others.
  auto* march = player ? findMarch(*player, rally.units[0].id) : nullptr;
  auto leader = personOf(world, rally.leader).value_or(Person());
  Fighter fighter{.name = leader.name, .pid = leader.pid, .icon = leader.icon, .tile = leader.tile};
  if (march) {
    fighter = fighterOf(*player, *march, Against::Base);
    for (int job = 1; job <= 4; job++) fighter.side.bonus[size_t(job)] += player->effect(UnitedAttack);
  }
  for (auto& unit : rally.units) {
    auto* owner = world.find(unit.pid);
    if (march && unit.id == march->flight.id) continue;
    auto* own = owner ? findMarch(*owner, unit.id) : nullptr;
    // Allies point at the troop or at the unit's ships instead of holding copies, so the rally's
    // units must stay where they are as long as the fighter is in use.
    Ally ally{.pid = unit.pid, .name = nameOf(world, unit.pid), .player = owner};
    if (own) ally.troop = &troopOf(*owner, *own);
    else if (!owner) ally.ships = &unit.ships;
    else continue;
    join(fighter, std::move(ally));
  }
  return fighter;
}

void attack(World& world, int id) {
  auto* found = findRally(world, id);
  if (!found) return;
  stirWay(world, found->flight);
  // The copy outlives forget() and is what the fight works on: losses of neighbours' ships are
  // written to it.
  auto rally = *found;
  forget(world, id);
  if (!partFriends(world, rally)) return;

  auto *player = world.find(rally.leader), *other = world.find(rally.target);
  auto n = sky(world).neighbour(rally.target, world.now());
  auto fighter = fighterOf(world, rally);
  auto enemy = other ? defenderOf(*other) : fighterOf(world, *n, homeOf(n->level, atHome(*n), n->pid));
  bool won = clash(fighter, enemy);
  Amounts loot{};
  if (won) {
    // Worked out after clash(), so only ships that came through can carry anything. After a defeat
    // the loot stays at zero.
    loot = carried(other ? lootOf(*other) : lootOf(world, *n), plunderOf(world, rally));
    if (other) takeUnasked(*other, loot), loseBase(*other);
    else if (player) beat(*player, *n, true);
  }
  noteFight(fighter, won ? Deed::WonAttack : Deed::LostAttack);
  if (other) {
    noteFight(enemy, won ? Deed::LostDefense : Deed::HeldBase);
    tellDefenders(*other, enemy, fighter, !won, gainsOf(loot, -1));
  }
  remember(world, rally.leader, rally.target, won);
  flyHome(world, rally, won ? Flight::Won : Flight::Lost, &fighter, &enemy, loot);
}

}  // namespace server
