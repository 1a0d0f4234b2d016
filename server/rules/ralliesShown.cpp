/*
 * Tells players about rallies and draws them on the map. For each reader levelOfSight() yields a
 * number, and the record() functions fill in more of a message the higher it is. concerns()
 * decides who hears of a rally at all, and each() runs through those players for the functions
 * that send news. forget() is where a rally ends: it tells the players, stops the countdowns and
 * erases the entry, in that order.
 */
#include "common/Sums.h"
#include "gen/protocol/battle.h"
#include "gen/protocol/map.h"
#include "gen/texts/fleets.h"
#include "server/Alliances.h"
#include "server/Buildings.h"
#include "server/Rallies.h"
#include "server/Warnings.h"

namespace server {

/// Who sees what of a rally: its own alliance all of it, the one under attack as much as the target's Radar Station
/// does.

static int levelOfSight(const Player& reader, const Rally& rally) {
  // The level is compared with the radar thresholds by >=, so a higher one includes what the lower
  // ones show. A neighbour under attack has no buildings to ask, and his own level stands in for
  // the Radar Station's.
  if (belongsTo(reader, rally.alliance)) return radar::WhichShips;
  auto target = personOf(reader.world, rally.target).value_or(Person());
  return target.player ? target.player->bestLevel(RadarStation) : target.level;
}

// Whether a fleet has come is worked out from its arrival time at the moment of sending. The ships
// are listed from WhichShips on; below that the list stays empty.
static RallyIngUnit record(const World& world, const Rally::Unit& unit, int sight) {
  auto person = personOf(world, unit.pid).value_or(Person());
  RallyIngUnit record{.nTpID = unit.id,
                      .nIconID = person.icon,
                      .nPid = unit.pid,
                      .strName = person.name,
                      .state = unit.arrives <= world.now() ? RALLYSTATE_DONE : RALLYSTATE_MOVEING,
                      .nMoveStartTime = int32_t(unit.begun),
                      .nMoveEndTime = int32_t(unit.arrives)};
  if (sight >= radar::WhichShips)
    for (auto& [id, number] : shipsOf(world, unit)) record.stShipInfo.vAttInfo.push_back({number, id});
  return record;
}

static BattleIngRallyItem record(const World& world, const Rally& rally, int sight) {
  auto side = [&](int pid) {
    auto person = personOf(world, pid).value_or(Person());
    return BattleRallySide{
        .nLeaderPid = pid, .nPos = person.tile.position(), .strName = person.name, .nGangID = allianceOf(world, pid)};
  };
  // The times mean two things: while the rally gathers they run from its call to its departure,
  // and once it is out from the start of the flight to its arrival. The attacker has a placeholder
  // name until the reader's sight is good enough to replace it.
  BattleIngRallyItem item{._id = rally.id,
                          .nType = TroopOutType_Player,
                          .nState = rally.isOut() ? RALLYSTATE_GOOUT : RALLYSTATE_MOVEING,
                          .nStartTime = int32_t(rally.isOut() ? rally.flight.begun : rally.begun),
                          .nEndTime = int32_t(rally.isOut() ? rally.flight.ends : rally.leaves),
                          .dpid = rally.target,
                          .stAttk = {.strName = texts::fleets::unknownFleets()},
                          .stDef = side(rally.target)};
  if (sight >= radar::Who) {
    item.apid = rally.leader;
    item.stAttk = side(rally.leader);
    item.stAttk.nGangID = rally.alliance;  // also when its leader has left it
    item.stAttk.nMaxCnt = placesOf(world, rally) + 1;
    for (auto& unit : rally.units) item.stAttk.vUnit.push_back(record(world, unit, sight));
  }
  // Numbers come at a threshold of their own, so a reader may know who is coming without knowing
  // how strong they are.
  if (sight >= radar::HowMany) {
    item.stAttk.nCurShipNum = int32_t(shipsIn(world, rally));
    item.stAttk.nMaxShipNum = int32_t(roomOf(world, rally));
  }
  // A player under attack is listed as the first unit of his own side, and show() adds his guests
  // behind him. For a neighbour these fields keep their defaults.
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

static bool isOfTarget(const Player& reader, const Rally& rally) {
  return reader.pid == rally.target || belongsTo(reader, allianceOf(reader.world, rally.target));
}
// The attackers' alliance hears of the rally in any case. The other side needs enough radar, and
// once the rally is out it must also be aimed at the target: a base that has moved out of its way
// is no longer warned.
static bool concerns(const Player& reader, const Rally& rally) {
  if (belongsTo(reader, rally.alliance)) return true;
  return isOfTarget(reader, rally) && levelOfSight(reader, rally) >= radar::Warns &&
         (!rally.isOut() || isAimedAt(reader.world, rally.target, rally.flight));
}

template <class F>
static void each(const World& world, const Rally& rally, F tell) {
  // Asks concerns() for each player at the moment of the call, so a change to the rally or to an
  // alliance has to be made before telling if it is to count.
  for (auto& player : world.players())
    if (concerns(player, rally)) tell(player);
}

/// Its own alliance also sees who stands by the one under attack.
static void addGuests(const Player& target, BattleRallySide& side) {
  for (auto& guest : guestsOf(target)) {
    addTo(side.nCurShipNum, count(guest.ships));
    side.vUnit.push_back(record(target.world, guest, radar::WhichShips));
  }
}

static void show(const Player& player, const Rally& rally) {
  auto item = record(player.world, rally, levelOfSight(player, rally));
  // Guests are added for the target's side alone, and in full whatever the radar level, as they
  // are its own friends. The attackers don't get them.
  if (auto* target = player.world.find(rally.target); target && isOfTarget(player, rally))
    addGuests(*target, item.stDef);
  player.say(SCBatIngListResp{.bPlayer = player.pid == rally.target, .stInfo = {.vRally = {item}}});
}
void show(const World& world, const Rally& rally) {
  each(world, rally, [&](const Player& player) { show(player, rally); });
}

void show(const World& world, const Rally& rally, UnitChange change, const Rally::Unit& unit) {
  each(world, rally, [&](const Player& player) {
    int sight = levelOfSight(player, rally);
    // concerns() asks for less than this, so some who know of the rally still hear nothing of
    // single fleets.
    if (sight < radar::Who) return;
    // The count is taken from the rally as it stands, so the units must be changed before this is
    // called. A fleet that left comes with its id but without a record.
    PushRallyCellChange push{.nRallyID = rally.id,
                             .bAttk = 1,
                             .nChangeType = int(change),
                             .nCntChangeTo = int32_t(rally.units.size()),
                             .nTpID = unit.id};
    if (sight >= radar::HowMany)
      push.nCurShipNum = int32_t(shipsIn(world, rally)), push.nMaxShipNum = int32_t(roomOf(world, rally));
    if (change != UnitChange::Left) push.stInfo = record(world, unit, sight);
    player.say(push);
  });
}

void showGuest(const Player& host, UnitChange change, int id) {
  PushRallyCellChange push{.nChangeType = int(change), .nMaxShipNum = host.basic().nYuanjunMax, .nTpID = id};
  // The fleet that leaves is skipped in the sum because leaveAlly() calls this while its troop
  // still stands there. With guests of 100 and 40 ships, the 40 leaving, the message says 100.
  for (auto& guest : guestsOf(host))
    if (guest.id != id || change != UnitChange::Left) {
      addTo(push.nCurShipNum, count(guest.ships));
      if (guest.id == id) push.stInfo = record(host.world, guest, radar::WhichShips);
    }
  // One message is used again for each rally against this host, with its id exchanged. Attackers
  // are among those each() finds, so they are sorted out inside.
  for (auto& rally : host.world.own<Rallies>().all)
    if (rally.target == host.pid)
      each(host.world, rally, [&](const Player& player) {
        push.nRallyID = rally.id;
        if (isOfTarget(player, rally)) player.say(push);
      });
}

// Sends the new times and the state as single notes instead of a whole record, which is enough
// when a flight starts or is hurried.
void showFlight(const World& world, const Rally& rally) {
  each(world, rally, [&](const Player& player) {
    player.note(BattleRallyCDStartTime, rally.id, int32_t(rally.flight.begun));
    player.note(BattleRallyCDEndTime, rally.id, int32_t(rally.flight.ends));
    player.note(RallyChange_State, rally.id, RALLYSTATE_GOOUT);
  });
}

// The rally must exist, as the result of the search is used unchecked. Players are told first,
// while concerns() can still look at it. After the erase, pointers and references to rallies no
// longer hold, so callers who need it afterwards keep a copy.
void forget(World& world, int id) {
  auto& all = world.own<Rallies>().all;
  auto rally = std::ranges::find(all, id, &Rally::id);
  each(world, *rally, [&](const Player& player) { player.note(BattleRallyInfo_DEL, id, 0); });
  for (auto kind : {RallyLeaves, RallyArrives})
    if (auto* countdown = world.countdown(kind, id)) world.stop(countdown->id);
  all.erase(rally);
}

void tellRallies(const Player& player) {
  for (auto& rally : player.world.own<Rallies>().all)
    if (concerns(player, rally)) show(player, rally);
}

void warnNoMoreOfRallies(const Player& moved) {
  for (auto& rally : moved.world.own<Rallies>().all) {
    if (rally.target != moved.pid) continue;
    show(moved.world, rally);  // what has not left yet will find him
    // Those for whom the rally has just stopped being a danger need it removed, as show() no
    // longer reaches them.
    for (auto& player : moved.world.players())
      if (isOfTarget(player, rally) && !concerns(player, rally)) player.note(BattleRallyInfo_DEL, rally.id, 0);
  }
}

/// The rally's own line, and before those of the neighbours who come to it.
void addRallies(const World& world, int block, std::vector<RMap_Line>& lines) {
  auto add = [&](const Flight& flight, int owner, int target) {
    if (flight.crosses(block)) lines.push_back(lineOf(world, flight, owner, target));
  };
  for (auto& rally : world.own<Rallies>().all) {
    if (rally.isOut()) {
      add(rally.flight, rally.leader, rally.target);
      continue;
    }
    // While a rally gathers, only neighbours' fleets that are still flying get a line here. They
    // have no march in the world, so their flight is worked out from the unit, and the target is
    // given as 0.
    for (auto& unit : rally.units)
      if (!world.find(unit.pid) && unit.arrives > world.now()) add(flightOf(world, rally, unit), unit.pid, 0);
  }
}

}  // namespace server
