#include "server/Rallies.h"
#include "gen/texts/alliance.h"
#include "gen/texts/fleets.h"

#include "gen/protocol/battle.h"
#include "server/Alliances.h"
#include "server/Buffs.h"
#include "server/Buildings.h"
#include "server/Fights.h"
#include "server/Mail.h"
#include "server/Parameters.h"
#include "server/Rules.h"

namespace server {

/// Members begin rallies, and come to them.

Rally* findRally(World& world, int id) {
  auto& all = std::as_const(world).own<Rallies>().all;
  auto found = std::ranges::find(all, id, &Rally::id);
  return found == all.end() ? nullptr : &world.own<Rallies>().all[size_t(found - all.begin())];
}

Ships shipsOf(const World& world, const Rally::Unit& unit) {
  auto* player = world.find(unit.pid);
  auto* march = player ? findMarch(*player, unit.id) : nullptr;
  return march ? server::shipsOf(troopOf(*player, *march)) : unit.ships;
}

int64_t shipsIn(const World& world, const Rally& rally) {
  int64_t all = 0;
  for (auto& unit : rally.units) all += count(shipsOf(world, unit));
  return all;
}
int64_t roomOf(const World& world, const Rally& rally) {
  auto leader = personOf(world, rally.leader);
  if (!leader) return 0;
  if (leader->player) return leader->player->basic().nRallyShipMax;
  return buildings::valuesOf(HallOfWar, leader->level).building_para1;
}
int placesOf(const World& world, const Rally& rally) {
  constexpr int places = RallyMEMBERNUM - 1;
  return places + int(isAlliance(world, rally.alliance) ? alliance(world, rally.alliance).effect(RalliedFleets) : 0);
}

Flight flightOf(const World& world, const Rally& rally, const Rally::Unit& unit) {
  auto from = personOf(world, unit.pid), to = personOf(world, rally.leader);
  if (!from || !to) return {.rests = true};
  return {.id = unit.id,
          .from = from->tile.position(),
          .to = to->tile.position(),
          .begun = unit.begun,
          .ends = unit.arrives,
          .rows = rowsOf(unit.ships)};
}

/// From where it waits, or from where it is under way.
static void sendHome(World& world, const Rally::Unit& unit) {
  auto* player = world.find(unit.pid);
  auto* march = player ? findMarch(*player, unit.id) : nullptr;
  if (!march || march->flight.back) return;
  restoreEnergy(*player, *march);
  if (!march->flight.rests) return turnAround(*player, *march);
  if (march->flight.to == player->basic().nBasePos) return comeHome(*player, *march);
  turnBack(*player, *march);
}

void tellCalledOff(World& world, const Rally& rally) {
  bool isAimless = !personOf(world, rally.target);
  auto leader = personOf(world, rally.leader);
  auto name = leader ? leader->name : former(sky(world), rally.leader);
  auto words = isAimless ? texts::alliance::rallyHasNoAim() : texts::alliance::rallyCalledOff(name);
  for (auto& unit : rally.units)
    if (auto* player = world.find(unit.pid); player && (isAimless || unit.pid != rally.leader))
      sendLetter(*player, EMAIL_TYPE_UNION, words, {.content = texts::alliance::rallyFleetReturns()});
}

void callOff(World& world, int id) {
  auto rally = *findRally(world, id);
  forget(world, id);
  for (auto& unit : rally.units) sendHome(world, unit);
  tellCalledOff(world, rally);
}

void leaveRally(World& world, int rallyId, int unitId) {
  auto& rally = *findRally(world, rallyId);
  auto unit = *rally.unit(unitId);
  std::erase_if(rally.units, [&](auto& u) { return u.id == unitId; });
  show(world, rally, UnitChange::Left, unit);
  sendHome(world, unit);
}

/// Allies within fifty tiles whose fleets are at home come with half a march: one of them always, if need be with fewer
/// ships, others in half of the cases.
static void callNeighbours(World& world, Rally& rally, Tile home, size_t most) {
  constexpr double near = 50, part = .5;
  enum { Comes = 1100 };
  auto& here = sky(world);
  int64_t room = roomOf(world, rally) - shipsIn(world, rally);
  for (auto& n : here.neighbours({home, 2 * near, 2 * near}, world.now())) {
    auto ships = marchOf(n.level, part, n.pid);
    if (rally.units.size() == 1 && count(ships) > room)  // half of the room is left to others
      ships = marchOf(n.level, part * double(room) / double(2 * count(ships)), n.pid);
    int64_t way = int64_t(neighboursSpeed * distance(n.tile, home));
    bool isAtHome = n.day == Neighbour::Rests || n.day == Neighbour::Guards;
    if (rally.units.size() > most || !isAtHome || distance(n.tile, home) > near || n.pid == rally.leader ||
        allianceOf(world, n) != rally.alliance || world.now() + way > rally.leaves || ships.empty() ||
        count(ships) > room || (rally.units.size() > 1 && here.dice(Comes, n.pid, rally.id) % 2))
      continue;
    room -= count(ships);
    int id = world.newId();
    rally.units.push_back({id, n.pid, ships, world.now(), world.now() + way});
    world.start(RallyJoined, id, way);
  }
}

static Refusal begin(Player& player, const CSRallyReq& request) {
  static constexpr int minutes[] = {5, 10, 30, 60};
  auto& world = player.world;
  int alliance = player.basic().nGangID;
  if (!alliance) return HasNoAlliance;
  if (!player.bestLevel(HallOfWar)) return NeedsOtherLevel;
  if (request.nMinuteType < 1 || request.nMinuteType > int(std::size(minutes))) return InputOutOfRange;
  if (int(player.data.stData.stTroop.vTroop.size()) >= player.basic().nTroopOutNum) return FleetsOut;
  for (auto& rally : std::as_const(world).own<Rallies>().all)
    if (rally.leader == player.pid) return DoneAlready;
  Ships ships;
  March aimed;
  Tile tile(request.nTargetPos);
  if (!tile.isOnMap()) return NotOnMap;
  if (auto refusal = readFleet(player, request.stFM, ships)) return refusal;
  if (auto refusal = aimAtBase(player, tile, aimed)) return refusal;
  if (player.basic().nTili < aimed.energy) return NoEnergy;
  player.basic().nTili -= aimed.energy;
  dropShield(player);

  Rally rally{.id = world.newId(),
              .alliance = alliance,
              .leader = player.pid,
              .target = aimed.target,
              .begun = player.now(),
              .leaves = player.now() + minutes[request.nMinuteType - 1] * minute};
  March march{.task = Task::Rally, .rally = rally.id, .energy = aimed.energy};
  march.flight.to = player.basic().nBasePos;
  setOut(player, std::move(march), ships);
  auto& own = player.own<Fleets>().marches.back();
  rest(player, own, TROOP_STATE_RallyWaiting, rally.leaves - player.now());
  rally.units.push_back({own.flight.id, player.pid, {}, player.now(), player.now()});
  callNeighbours(world, rally, Tile(player.basic().nBasePos), size_t(placesOf(world, rally)) - 1);
  world.start(RallyLeaves, rally.id, rally.leaves - player.now());
  world.own<Rallies>().all.push_back(rally);
  show(world, rally);
  player.say(SCRallyResp{.nOK = 1});
  return Fine;
}

static Refusal enterRally(Player& player, const CSRallyAddUnitReq& request) {
  auto& world = player.world;
  auto* rally = findRally(world, request.nRallyID);
  if (!rally || rally->isOut()) return Gone;
  if (!belongsTo(player, rally->alliance)) return NotFound;
  if (std::ranges::find(rally->units, player.pid, &Rally::Unit::pid) != rally->units.end()) return DoneAlready;
  if (int(rally->units.size()) > placesOf(world, *rally)) return NoRoom;
  if (int(player.data.stData.stTroop.vTroop.size()) >= player.basic().nTroopOutNum) return FleetsOut;
  Ships ships;
  if (auto refusal = readFleet(player, request.stFM, ships)) return refusal;
  if (count(ships) > roomOf(world, *rally) - shipsIn(world, *rally)) return NoRoom;
  March march{.task = Task::Rally, .rally = rally->id};
  march.flight.to = personOf(world, rally->leader)->tile.position();
  dropShield(player);
  setOut(player, std::move(march), ships);
  auto& flight = player.own<Fleets>().marches.back().flight;
  if (flight.ends >= rally->leaves) return TooSlow;
  rally->units.push_back({flight.id, player.pid, {}, flight.begun, flight.ends});
  show(world, *rally, UnitChange::Added, rally->units.back());
  player.say(SCRallyAddUnitResp{.nOK = 1});
  return Fine;
}

/// Neighbours begin one every six hours, against somebody whom three marches beat, and take players with them.
static void beginForNeighbours(World& world, int id) {
  constexpr double near = 50;
  constexpr int64_t gathers = 30 * minute;
  enum { Victim = 1200 };
  auto& here = sky(world);
  if (!isAlliance(world, id)) return;
  auto& all = alliance(world, id);
  auto leader = here.neighbour(all.leader(), world.now());
  if (!leader) return;
  auto victims = here.neighbours({leader->tile, 2 * near, 2 * near}, world.now());
  std::erase_if(victims, [&](auto& n) {
    return distance(n.tile, leader->tile) > near || allianceOf(world, n) == id || isShielded(world, n) ||
           n.level > leader->level || n.level < leader->level / 2;
  });
  if (victims.empty()) return;
  Rally rally{.id = world.newId(),
              .alliance = id,
              .leader = leader->pid,
              .target = victims[here.dice(Victim, id, world.now()) % victims.size()].pid,
              .begun = world.now(),
              .leaves = world.now() + gathers};
  int own = world.newId();
  rally.units.push_back({own, leader->pid, marchOf(leader->level, .5, leader->pid), world.now(), world.now()});
  callNeighbours(world, rally, leader->tile, 3);
  world.start(RallyLeaves, rally.id, gathers);
  world.own<Rallies>().all.push_back(rally);
  show(world, rally);
}

void reachRally(Player& player, March& march) {
  auto* rally = findRally(player.world, march.rally);
  if (!rally || rally->isOut() || !rally->unit(march.flight.id))
    return turnAway(player, march, texts::fleets::missedRally(), texts::fleets::rallyGone());
  rest(player, march, TROOP_STATE_RallyWaiting, rally->leaves - player.now());
  show(player.world, *rally, UnitChange::Changed, *rally->unit(march.flight.id));
}

static const Rules rules{
    derives([](Player& player) {
      int id = player.basic().nGangID;
      auto& world = player.world;
      if (id && world.isHere(player.pid) && !world.countdown(AllyRally, id)) {
        constexpr int64_t pause = 6 * hour;
        world.start(AllyRally, id, pause - (world.now() + id * 600) % pause);
      }
      for (auto& rally : std::as_const(world).own<Rallies>().all)  // whoever has left the alliance has left its rallies
        if (rally.alliance != id && !rally.isOut())
          for (auto& unit : rally.units)
            if (unit.pid == player.pid)
              return rally.leader == player.pid ? callOff(world, rally.id) : leaveRally(world, rally.id, unit.id);
    }),
    answers(begin),
    answers(enterRally),
    answers([](Player& player, const CSRallyQianfanReq& request) {
      auto* rally = findRally(player.world, request.nRallyID);
      auto* unit = rally ? rally->unit(request.nTpID) : nullptr;
      if (!rally) return NotFound;
      if (rally->isOut()) return NotNow;
      if (!unit) {  // of those who stand by its target
        if (auto refusal = sendGuestHome(player, rally->target, request.nTpID)) return refusal;
        player.say(SCRallyQianfanResp{.nOK = 1});
        return Fine;
      }
      bool isOwn = unit->pid == player.pid, leads = rally->leader == player.pid;
      if (isOwn == leads) return RankTooLow;  // a leader calls the whole rally off
      if (auto* owner = isOwn ? nullptr : player.world.find(unit->pid))
        sendLetter(*owner, EMAIL_TYPE_UNION, texts::alliance::rallySentYouHome(player.basic().strName),
                   {.content = texts::alliance::rallyGoesOn()});
      leaveRally(player.world, rally->id, unit->id);
      player.say(SCRallyQianfanResp{.nOK = 1});
      return Fine;
    }),
    answers([](Player& player, const CSRallyQuitReq& request) {
      auto* rally = findRally(player.world, request.nRallyID);
      if (!rally || rally->leader != player.pid) return NotFound;
      if (rally->isOut()) return NotNow;
      callOff(player.world, rally->id);
      player.say(SCRallyQuitResp{.nOK = 1});
      return Fine;
    }),
    happens(RallyJoined,
            [](World& world, Countdown joined) {
              for (auto& rally : std::as_const(world).own<Rallies>().all)
                if (auto* unit = rally.unit(joined.pos)) show(world, rally, UnitChange::Changed, *unit);
            }),
    happens(RallyLeaves, [](World& world, Countdown leaves) { setOut(world, leaves.pos); }),
    happens(RallyArrives, [](World& world, Countdown arrives) { attack(world, arrives.pos); }),
    happens(AllyRally,
            [](World& world, Countdown begins) {
              if (isSomebodyHere(world, begins.pos)) beginForNeighbours(world, begins.pos);
            }),
};

}  // namespace server
