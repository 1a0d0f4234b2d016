#include "gen/protocol/battle.h"
#include "gen/protocol/map.h"
#include "server/Alliances.h"
#include "server/Fights.h"
#include "server/Rallies.h"

namespace server {

/// Who sees what of a rally.

static RallyIngUnit record(const World& world, const Rally::Unit& unit) {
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

static BattleIngRallyItem record(const World& world, const Rally& rally) {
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
  item.stAttk.nGangID = rally.alliance;  // also when its leader has left it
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

static bool isOfTarget(const Player& reader, const Rally& rally) {
  int id = reader.basic().nGangID;
  return reader.pid == rally.target || (id && id == allianceOf(reader.world, rally.target));
}
static bool concerns(const Player& reader, const Rally& rally) {
  if (reader.basic().nGangID && reader.basic().nGangID == rally.alliance) return true;
  return isOfTarget(reader, rally) && (!rally.isOut() || isAimedAt(reader.world, rally.target, rally.flight));
}

template <class F>
static void each(const World& world, const Rally& rally, F tell) {
  for (auto& player : world.players())
    if (concerns(player, rally)) tell(player);
}

static void show(const Player& player, const Rally& rally) {
  player.say(
      SCBatIngListResp{.bPlayer = player.pid == rally.target, .stInfo = {.vRally = {record(player.world, rally)}}});
}
void show(const World& world, const Rally& rally) {
  each(world, rally, [&](const Player& player) { show(player, rally); });
}

void show(const World& world, const Rally& rally, UnitChange change, const Rally::Unit& unit) {
  PushRallyCellChange push{.nRallyID = rally.id,
                           .bAttk = 1,
                           .nChangeType = int(change),
                           .nCntChangeTo = int32_t(rally.units.size()),
                           .nCurShipNum = int32_t(shipsIn(world, rally)),
                           .nMaxShipNum = int32_t(roomOf(world, rally)),
                           .nTpID = unit.id};
  if (change != UnitChange::Left) push.stInfo = record(world, unit);
  each(world, rally, [&](const Player& player) { player.say(push); });
}

void showFlight(const World& world, const Rally& rally) {
  each(world, rally, [&](const Player& player) {
    player.note(BattleRallyCDStartTime, rally.id, int32_t(rally.flight.begun));
    player.note(BattleRallyCDEndTime, rally.id, int32_t(rally.flight.ends));
    player.note(RallyChange_State, rally.id, RALLYSTATE_GOOUT);
  });
}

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
    if (!rally.isOut()) show(moved.world, rally);  // it will find him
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
    for (auto& unit : rally.units)
      if (!world.find(unit.pid) && unit.arrives > world.now()) add(flightOf(world, rally, unit), unit.pid, 0);
  }
}

}  // namespace server
