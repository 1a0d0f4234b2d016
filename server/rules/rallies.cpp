#include "server/Alliances.h"
#include "server/Buffs.h"
#include "server/Buildings.h"
#include "server/Fights.h"
#include "server/Parameters.h"
#include "server/Rules.h"

namespace server {

/// Members gather their fleets at one base, and attack another together.

static constexpr int minute = 60, hour = 3600;
static constexpr int64_t secondsPerTile = 8;  // of neighbours

namespace {

struct Rally {
  struct Unit {
    int id = 0, pid = 0;  // a player's march has the same number
    Ships ships;          // of a neighbour
    int64_t begun = 0, arrives = 0;
    void fields(Fields& f) { f("id", id), f("pid", pid), f("ships", ships), f("begun", begun), f("arrives", arrives); }
  };
  int id = 0, alliance = 0, leader = 0, target = 0;
  int64_t begun = 0, leaves = 0;
  Flight flight;            // of all of them, when they have left
  std::vector<Unit> units;  // the leader's comes first
  void fields(Fields& f) {
    f("id", id), f("alliance", alliance), f("leader", leader), f("target", target), f("begun", begun);
    f("leaves", leaves), f("flight", flight), f("units", units);
  }
  bool isOut() const { return flight.id; }
  const Unit* unit(int id) const {
    auto found = std::ranges::find(units, id, &Unit::id);
    return found == units.end() ? nullptr : &*found;
  }
};
struct Rallies {
  static constexpr auto name = "rallies";
  std::vector<Rally> all;
  void fields(Fields& f) { f("all", all); }
};

Rally* find(World& world, int id) {
  auto& all = std::as_const(world).own<Rallies>().all;
  auto found = std::ranges::find(all, id, &Rally::id);
  return found == all.end() ? nullptr : &world.own<Rallies>().all[size_t(found - all.begin())];
}

const March* marchOf(const Player& player, int id) {
  auto& all = player.own<Fleets>().marches;
  auto march = std::ranges::find(all, id, [](auto& m) { return m.flight.id; });
  return march == all.end() ? nullptr : &*march;
}

Ships shipsOf(const World& world, const Rally::Unit& unit) {
  auto* player = world.find(unit.pid);
  auto* march = player ? marchOf(*player, unit.id) : nullptr;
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
  auto* hall = buildings::row(HallOfWar, leader->level);
  return hall ? hall->building_para1 : 0;
}
int placesOf(const World& world, const Rally& rally) {
  constexpr int places = RallyMEMBERNUM - 1, slots = 5002;
  return places + int(isAlliance(world, rally.alliance) ? alliance(world, rally.alliance).effect(slots) : 0);
}

// What members and the one under attack see

RallyIngUnit record(const World& world, const Rally::Unit& unit) {
  auto person = personOf(world, unit.pid).value_or(Person());
  RallyIngUnit record{.nTpID = unit.id,
                      .nIconID = person.icon,
                      .nPid = unit.pid,
                      .strName = person.name,
                      .state = unit.arrives <= world.now() ? RALLYSTATE_DONE : RALLYSTATE_MOVEING,
                      .nMoveStartTime = int32_t(unit.begun),
                      .nMoveEndTime = int32_t(unit.arrives)};
  for (auto& [id, number] : shipsOf(world, unit)) record.stShipInfo.vAttInfo.push_back({number, id});
  return record;
}

BattleIngRallyItem record(const World& world, const Rally& rally) {
  auto side = [&](int pid) {
    auto person = personOf(world, pid).value_or(Person());
    return BattleRallySide{
        .nLeaderPid = pid, .nPos = person.tile.position(), .strName = person.name, .nGangID = allianceOf(world, pid)};
  };
  BattleIngRallyItem item{._id = rally.id,
                          .nType = TroopOutType_Player,
                          .nState = rally.isOut() ? RALLYSTATE_GOOUT : RALLYSTATE_MOVEING,
                          .nStartTime = int32_t(rally.isOut() ? rally.flight.begun : rally.begun),
                          .nEndTime = int32_t(rally.isOut() ? rally.flight.ends : rally.leaves),
                          .apid = rally.leader,
                          .dpid = rally.target,
                          .stAttk = side(rally.leader),
                          .stDef = side(rally.target)};
  item.stAttk.nMaxCnt = placesOf(world, rally);
  item.stAttk.nCurShipNum = int32_t(shipsIn(world, rally));
  item.stAttk.nMaxShipNum = int32_t(roomOf(world, rally));
  for (auto& unit : rally.units) item.stAttk.vUnit.push_back(record(world, unit));
  if (auto* target = world.find(rally.target)) {
    item.stDef.nMaxCnt = RallyMEMBERNUM - 1;
    item.stDef.nMaxShipNum = target->basic().nYuanjunMax;
    item.stDef.vUnit = {{.nIconID = target->basic().nIconID,
                         .nPid = target->pid,
                         .strName = target->basic().strName,
                         .state = RALLYSTATE_DONE}};
  }
  return item;
}

bool concerns(const Player& reader, const Rally& rally) {
  int id = reader.basic().nGangID;
  return reader.pid == rally.target || (id && (id == rally.alliance || id == allianceOf(reader.world, rally.target)));
}

template <class F>
void each(const World& world, const Rally& rally, F tell) {
  for (auto& player : world.players())
    if (concerns(player, rally)) tell(player);
}

void show(const World& world, const Rally& rally) {
  each(world, rally, [&](const Player& player) {
    player.say(SCBatIngListResp{.bPlayer = player.pid == rally.target, .stInfo = {.vRally = {record(world, rally)}}});
  });
}

enum UnitChange { Added = 1, Left, Changed };
void show(const World& world, const Rally& rally, UnitChange change, const Rally::Unit& unit) {
  PushRallyCellChange push{.nRallyID = rally.id,
                           .bAttk = 1,
                           .nChangeType = change,
                           .nCntChangeTo = int32_t(rally.units.size()),
                           .nCurShipNum = int32_t(shipsIn(world, rally)),
                           .nMaxShipNum = int32_t(roomOf(world, rally)),
                           .nTpID = unit.id};
  if (change != Left) push.stInfo = record(world, unit);
  each(world, rally, [&](const Player& player) { player.say(push); });
}

void forget(World& world, int id) {
  auto& all = world.own<Rallies>().all;
  auto rally = std::ranges::find(all, id, &Rally::id);
  each(world, *rally, [&](const Player& player) { player.note(BattleRallyInfo_DEL, id, 0); });
  for (auto kind : {RallyLeaves, RallyArrives})
    if (auto* countdown = world.countdown(kind, id)) world.stop(countdown->id);
  all.erase(rally);
}

// Fleets

/// From where it waits, or from where it is under way.
void sendHome(World& world, const Rally::Unit& unit) {
  auto* player = world.find(unit.pid);
  auto* march = player ? findMarch(*player, unit.id) : nullptr;
  if (!march || march->flight.back) return;
  if (!march->flight.rests) return turnAround(*player, *march);
  if (march->flight.to == player->basic().nBasePos) return comeHome(*player, *march);
  turnBack(*player, *march);
}

void callOff(World& world, int id) {
  auto units = find(world, id)->units;
  forget(world, id);
  for (auto& unit : units) sendHome(world, unit);
}

void leave(World& world, int rallyId, int unitId) {
  auto& rally = *find(world, rallyId);
  auto unit = *rally.unit(unitId);
  std::erase_if(rally.units, [&](auto& u) { return u.id == unitId; });
  show(world, rally, Left, unit);
  sendHome(world, unit);
}

/// Allies within fifty tiles whose fleets are at home come with half a march, in half of the cases.
void callNeighbours(World& world, Rally& rally, Tile home, size_t most) {
  constexpr double near = 50, part = .5;
  enum { Comes = 1100 };
  auto& here = sky(world);
  int64_t room = roomOf(world, rally) - shipsIn(world, rally);
  for (auto& n : here.neighbours({home, 2 * near, 2 * near}, world.now())) {
    auto ships = server::marchOf(n.level, part);
    int64_t way = int64_t(secondsPerTile * distance(n.tile, home));
    bool isAtHome = n.day == Neighbour::Rests || n.day == Neighbour::Guards;
    if (rally.units.size() > most || !isAtHome || distance(n.tile, home) > near || n.pid == rally.leader ||
        allianceOf(world, n) != rally.alliance || world.now() + way > rally.leaves || count(ships) > room ||
        here.dice(Comes, n.pid, rally.id) % 2)
      continue;
    room -= count(ships);
    int id = world.newId();
    rally.units.push_back({id, n.pid, ships, world.now(), world.now() + way});
    world.start(RallyJoined, id, way);
  }
}

Refusal begin(Player& player, const CSRallyReq& request) {
  static constexpr int minutes[] = {5, 10, 30, 60};
  auto& world = player.world;
  int alliance = player.basic().nGangID;
  if (!alliance) return NoAlliance;
  if (!player.bestLevel(HallOfWar)) return NeedsOtherLevel;
  if (request.nMinuteType < 1 || request.nMinuteType > int(std::size(minutes))) return InputOutOfRange;
  if (int(player.data.stData.stTroop.vTroop.size()) >= player.basic().nTroopOutNum) return FleetsOut;
  for (auto& rally : std::as_const(world).own<Rallies>().all)
    if (rally.leader == player.pid) return DoneAlready;
  Ships ships;
  March aimed, march{.task = Task::Rally};
  Tile tile(request.nTargetPos);
  if (request.nTargetPos < 0 || !tile.isOnMap()) return NotOnMap;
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
  march.rally = rally.id;
  march.flight.to = player.basic().nBasePos;
  setOut(player, std::move(march), ships);
  auto& own = player.own<Fleets>().marches.back();
  rest(player, own, TROOP_STATE_RallyWaiting);
  rally.units.push_back({own.flight.id, player.pid, {}, player.now(), player.now()});
  callNeighbours(world, rally, Tile(player.basic().nBasePos), size_t(placesOf(world, rally)) - 1);
  world.start(RallyLeaves, rally.id, rally.leaves - player.now());
  world.own<Rallies>().all.push_back(rally);
  show(world, rally);
  player.say(SCRallyResp{.nOK = 1});
  return Fine;
}

Refusal enterRally(Player& player, const CSRallyAddUnitReq& request) {
  auto& world = player.world;
  auto* rally = find(world, request.nRallyID);
  if (!rally || !player.basic().nGangID || rally->alliance != player.basic().nGangID) return NotFound;
  if (rally->isOut()) return NotNow;
  if (std::ranges::find(rally->units, player.pid, &Rally::Unit::pid) != rally->units.end()) return DoneAlready;
  if (int(rally->units.size()) > placesOf(world, *rally)) return PlaceTaken;
  if (int(player.data.stData.stTroop.vTroop.size()) >= player.basic().nTroopOutNum) return FleetsOut;
  Ships ships;
  if (auto refusal = readFleet(player, request.stFM, ships)) return refusal;
  if (count(ships) > roomOf(world, *rally) - shipsIn(world, *rally)) return InputOutOfRange;
  March march{.task = Task::Rally, .rally = rally->id};
  march.flight.to = personOf(world, rally->leader)->tile.position();
  dropShield(player);
  setOut(player, std::move(march), ships);
  auto& flight = player.own<Fleets>().marches.back().flight;
  if (flight.ends > rally->leaves) return NotNow;  // they would have left
  rally->units.push_back({flight.id, player.pid, {}, flight.begun, flight.ends});
  show(world, *rally, Added, rally->units.back());
  player.say(SCRallyAddUnitResp{.nOK = 1});
  return Fine;
}

/// All who are there fly in one line. Its time is that of the slowest.
void setOut(World& world, int id) {
  auto* rally = find(world, id);
  if (!rally) return;
  auto leader = personOf(world, rally->leader), target = personOf(world, rally->target);
  for (auto& unit : std::vector(rally->units))
    if (unit.arrives > world.now()) leave(world, id, unit.id);
  rally = find(world, id);
  if (!leader || !target || rally->units.empty()) return callOff(world, id);
  Ships all;
  for (auto& unit : rally->units)
    for (auto& [ship, number] : shipsOf(world, unit)) all[ship] += number;
  auto& flight = rally->flight;
  int64_t way = leader->player ? secondsFor(*leader->player, leader->tile, target->tile, Task::Rally, all)
                               : int64_t(secondsPerTile * distance(leader->tile, target->tile));
  flight = {.id = world.newId(),
            .fight = Flight::Ahead,
            .from = leader->tile.position(),
            .to = target->tile.position(),
            .begun = world.now(),
            .ends = world.now() + way,
            .rows = rowsOf(all)};
  for (auto& unit : rally->units)
    if (auto* player = world.find(unit.pid))
      if (auto* march = findMarch(*player, unit.id)) {
        auto& troop = troopOf(*player, *march);
        troop.nState = TROOP_STATE_MOVE;
        troop.nTargetPos = flight.to;
        troop.nLineID = flight.id;
        troop.nAllTime = int32_t(way);
        troop.nCurTime = int32_t(world.now());
      }
  world.start(RallyArrives, id, way);
  stirWay(world, flight);
  each(world, *rally, [&](const Player& player) {
    player.note(BattleRallyCDStartTime, id, int32_t(flight.begun));
    player.note(BattleRallyCDEndTime, id, int32_t(flight.ends));
    player.note(RallyChange_State, id, RALLYSTATE_GOOUT);
  });
}

/// Each flies home from there, with his part of the loot.
void flyHome(World& world, const Rally& rally, int fight, const Fighter* fighter, const Fighter* enemy,
             const Amounts& loot) {
  int64_t cargo = 0;
  auto cargoOf = [&](const Rally::Unit& unit) {
    int64_t all = 0;
    for (auto& [id, number] : shipsOf(world, unit))
      if (auto* ship = tables::ship_ship.find(id)) all += int64_t(ship->ResWeight) * number;
    return all;
  };
  for (auto& unit : rally.units) cargo += cargoOf(unit);
  for (auto& unit : rally.units) {
    auto* player = world.find(unit.pid);
    auto* march = player ? findMarch(*player, unit.id) : nullptr;
    if (!march) continue;
    Amounts part{};
    for (size_t resource = 0; resource < loot.size(); resource++)
      part[resource] = cargo ? int64_t(double(loot[resource]) * double(cargoOf(unit)) / double(cargo)) : 0;
    march->load = gainsOf(part);
    march->flight.to = rally.flight.to;
    auto& troop = troopOf(*player, *march);
    troop.nLineID = march->flight.id;
    turnBack(*player, *march, fight);
    if (!fighter) continue;
    if (unit.pid != rally.leader) player->did(fight == Flight::Won ? Deed::WonAttack : Deed::LostAttack, 0);
    tellLater(*player, {.mail = reportOf(*fighter, *enemy, false, fight == Flight::Won, march->load)});
  }
}

void attack(World& world, int id) {
  auto* found = find(world, id);
  if (!found) return;
  stirWay(world, found->flight);
  auto rally = *found;
  forget(world, id);
  auto* other = world.find(rally.target);
  auto n = sky(world).neighbour(rally.target, world.now());
  bool isThere =
      other ? other->basic().nBasePos == rally.flight.to && !isShielded(*other) : n && !isShielded(world, *n);
  if (!isThere || allianceOf(world, rally.target) == rally.alliance)
    return flyHome(world, rally, Flight::None, nullptr, nullptr, {});

  auto leader = personOf(world, rally.leader).value_or(Person());
  auto* player = world.find(rally.leader);
  auto* march = player ? findMarch(*player, rally.units[0].id) : nullptr;
  Fighter fighter{.name = leader.name, .pid = leader.pid, .icon = leader.icon, .tile = leader.tile};
  if (march) {
    constexpr int united = 5023;
    fighter = fighterOf(*player, *march, Against::Base);
    for (int job = 1; job <= 4; job++) fighter.side.bonus[size_t(job)] += player->effect(united);
  }
  for (auto& unit : rally.units) {
    auto* owner = world.find(unit.pid);
    if (march && unit.id == march->flight.id) continue;
    auto* own = owner ? findMarch(*owner, unit.id) : nullptr;
    Ally ally{.pid = unit.pid, .name = personOf(world, unit.pid).value_or(Person()).name, .player = owner};
    if (own) ally.troop = &troopOf(*owner, *own);
    else if (!owner) ally.ships = &unit.ships;
    else continue;
    join(fighter, std::move(ally));
  }
  auto enemy = other ? defenderOf(*other) : fighterOf(world, *n, homeOf(n->level, atHome(*n)));
  bool won = clash(fighter, enemy);
  Amounts loot{};
  if (won) {
    int64_t cargo = 0;
    for (auto& unit : rally.units)
      for (auto& [ship, number] : shipsOf(world, unit))
        if (auto* row = tables::ship_ship.find(ship)) cargo += int64_t(row->ResWeight) * number;
    loot = carried(other ? lootOf(*other) : lootOf(world, *n), cargo / 2);
    if (other) other->takeWhatIsThere(loot), loseBase(*other);
    else if (player) beat(*player, *n, true);
  }
  if (player) noteFight(*player, fighter, enemy, won ? Deed::WonAttack : Deed::LostAttack);
  if (other) {
    noteFight(*other, enemy, fighter, won ? Deed::LostDefense : Deed::HeldBase);
    tellDefenders(*other, enemy, fighter, !won, gainsOf(loot, -1));
  }
  remember(world, rally.leader, rally.target, won);
  flyHome(world, rally, won ? Flight::Won : Flight::Lost, &fighter, &enemy, loot);
}

/// Neighbours begin one every six hours, against somebody whom three marches beat, and take players with them.
void beginForNeighbours(World& world, int id) {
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
  rally.units.push_back({own, leader->pid, server::marchOf(leader->level, .5), world.now(), world.now()});
  callNeighbours(world, rally, leader->tile, 3);
  world.start(RallyLeaves, rally.id, gathers);
  world.own<Rallies>().all.push_back(rally);
  show(world, rally);
}

}  // namespace

void reachRally(Player& player, March& march) {
  auto* rally = find(player.world, march.rally);
  if (!rally || rally->isOut() || !rally->unit(march.flight.id)) return turnAway(player, march);
  rest(player, march, TROOP_STATE_RallyWaiting);
  show(player.world, *rally, Changed, *rally->unit(march.flight.id));
}

Refusal hurryUnit(Player& player, const CSTroopSpeedToolReq& request) {
  auto& world = player.world;
  auto* rally = find(world, request.nRallyID);
  if (!rally || rally->alliance != player.basic().nGangID) return NotFound;
  auto unit = std::ranges::find(rally->units, request.nTpID, &Rally::Unit::id);
  auto* owner = unit == rally->units.end() ? nullptr : world.find(unit->pid);
  auto* march = owner ? findMarch(*owner, unit->id) : nullptr;
  if (!march || rally->isOut()) return NotNow;
  if (auto refusal = hurry(player, *owner, *march, request.nExlID)) return refusal;
  unit->arrives = march->flight.ends;
  show(world, *rally, Changed, *unit);
  return Fine;
}

void addRallies(const World& world, int block, std::vector<RMap_Line>& lines) {
  for (auto& rally : world.own<Rallies>().all) {
    if (!rally.isOut() || !rally.flight.crosses(block)) continue;
    auto line = rally.flight.line(world.now());
    line.sName = personOf(world, rally.leader).value_or(Person()).name;
    line.nSrcGang = rally.alliance;
    line.nDestGang = allianceOf(world, rally.target);
    if (isAlliance(world, rally.alliance)) line.sGangShortName = alliance(world, rally.alliance).tag;
    lines.push_back(std::move(line));
  }
}

void tellRallies(const Player& player) {
  for (auto& rally : player.world.own<Rallies>().all)
    if (concerns(player, rally))
      player.say(
          SCBatIngListResp{.bPlayer = player.pid == rally.target, .stInfo = {.vRally = {record(player.world, rally)}}});
}

static const Rules rules{
    derives([](Player& player) {
      int id = player.basic().nGangID;
      auto& world = player.world;
      if (id && world.isHere(player.pid) && !world.countdown(AllyRally, id)) {
        constexpr int64_t pause = 6 * hour;
        world.start(AllyRally, id, pause - (world.now() + id * 600) % pause);
      }
      for (auto& rally : std::as_const(world).own<Rallies>().all)  // who has left the alliance, has left its rallies
        if (rally.alliance != id && !rally.isOut())
          for (auto& unit : rally.units)
            if (unit.pid == player.pid)
              return rally.leader == player.pid ? callOff(world, rally.id) : leave(world, rally.id, unit.id);
    }),
    answers(begin),
    answers(enterRally),
    answers([](Player& player, const CSRallyQianfanReq& request) {
      auto* rally = find(player.world, request.nRallyID);
      auto* unit = rally ? rally->unit(request.nTpID) : nullptr;
      if (!unit) return NotFound;
      if (rally->isOut()) return NotNow;
      bool isOwn = unit->pid == player.pid, leads = rally->leader == player.pid;
      if (isOwn == leads) return RankTooLow;  // a leader calls the whole rally off
      leave(player.world, rally->id, unit->id);
      player.say(SCRallyQianfanResp{.nOK = 1});
      return Fine;
    }),
    answers([](Player& player, const CSRallyQuitReq& request) {
      auto* rally = find(player.world, request.nRallyID);
      if (!rally || rally->leader != player.pid) return NotFound;
      if (rally->isOut()) return NotNow;
      callOff(player.world, rally->id);
      player.say(SCRallyQuitResp{.nOK = 1});
      return Fine;
    }),
    happens(RallyJoined,
            [](World& world, Countdown joined) {
              for (auto& rally : std::as_const(world).own<Rallies>().all)
                if (auto* unit = rally.unit(joined.pos)) show(world, rally, Changed, *unit);
            }),
    happens(RallyLeaves, [](World& world, Countdown leaves) { setOut(world, leaves.pos); }),
    happens(RallyArrives, [](World& world, Countdown arrives) { attack(world, arrives.pos); }),
    happens(AllyRally,
            [](World& world, Countdown begins) {
              for (auto& player : std::as_const(world).players())
                if (player.basic().nGangID == begins.pos && world.isHere(player.pid))
                  return beginForNeighbours(world, begins.pos);
            }),
};

}  // namespace server
