#include "gen/protocol/battle.h"
#include "server/Alliances.h"
#include "server/Buildings.h"
#include "server/Fights.h"
#include "server/Rules.h"

namespace server {

/// Who is attacked knows it before. How much he knows grows with his Radar Station.

static BattleIngSide sideOf(const World& world, int pid) {
  auto person = personOf(world, pid).value_or(Person());
  return {.pid = pid,
          .nGangId = allianceOf(world, pid),
          .nBasePos = person.tile.position(),
          .strName = person.name,
          .nLevel = person.level,
          .nIconID = person.icon};
}

static void tell(const Player& reader, const BattleIngItem& attack) {
  reader.say(SCBatIngListResp{.bPlayer = attack.dpid == reader.pid, .stInfo = {.vBattle = {attack}}});
}

static bool isAlly(const Player& reader, int alliance) { return alliance && reader.basic().nGangID == alliance; }

bool isAimedAt(const World& world, int target, const Flight& flight) {
  auto* player = world.find(target);
  return !player || player->basic().nBasePos == flight.to;
}

/// What the target's Radar Station sees. His allies know as much as he does.
static std::optional<BattleIngItem> seen(const Player& target, const Flight& flight, int attacker, const Ships& ships) {
  int level = target.bestLevel(RadarStation);
  if (level < radar::Warns || !isAimedAt(target.world, target.pid, flight)) return {};
  BattleIngItem attack{._id = flight.id,
                       .nType = TroopOutType_Player,
                       .nStartTime = int32_t(flight.begun),
                       .nEndTime = int32_t(flight.ends),
                       .apid = level >= radar::Who ? attacker : 0,
                       .dpid = target.pid,
                       .stAttk = {.strName = "Unknown fleet", .nIconID = 1},
                       .stDef = sideOf(target.world, target.pid)};
  if (level >= radar::Who) attack.stAttk = sideOf(target.world, attacker);
  std::vector<SAttUint> units;
  if (level >= radar::WhichShips)
    for (auto& [id, number] : ships) units.push_back({number, id});
  else if (level >= radar::HowMany && !ships.empty()) units = {{int32_t(count(ships)), 0}};  // of unknown types
  if (!units.empty()) attack.vAttInfo = {{.stShipInfo = {.vAttInfo = units}}};
  return attack;
}

void warn(const Player& target, const Flight& flight, int attacker, const Ships& ships, const Player* onlyTo) {
  auto attack = seen(target, flight, attacker, ships);
  if (!attack) return;
  for (auto& player : target.world.players())
    if (onlyTo ? &player == onlyTo : &player == &target || isAlly(player, target.basic().nGangID))
      tell(player, *attack);
}

/// The attacker's allies see whom he is after.
static BattleIngItem known(const Player& attacker, const March& march) {
  auto& flight = march.flight;
  return {._id = flight.id,
          .nType = TroopOutType_Player,
          .nStartTime = int32_t(flight.begun),
          .nEndTime = int32_t(flight.ends),
          .apid = attacker.pid,
          .dpid = march.target,
          .stAttk = sideOf(attacker.world, attacker.pid),
          .stDef = sideOf(attacker.world, march.target)};
}

void warn(const Player& attacker, const March& march) {
  for (auto& player : attacker.world.players())
    if (isAlly(player, attacker.basic().nGangID)) tell(player, known(attacker, march));
  auto* target = std::as_const(attacker.world).find(march.target);
  if (target && !areAllies(attacker, *target))  // who has become one knows it already
    warn(*target, march.flight, attacker.pid, shipsOf(troopOf(attacker, march)));
}

void warnNoMore(const World& world, int attacker, int target, const Flight& flight) {
  int ours = allianceOf(world, attacker), theirs = allianceOf(world, target);
  for (auto& player : world.players())
    if (player.pid == target || isAlly(player, ours) || isAlly(player, theirs))
      player.note(BattleIngInfo_DEL, flight.id, 0);
}

void warnNoMore(const Player& moved) {
  for (auto& other : moved.world.players())
    for (auto& march : other.own<Fleets>().marches)
      if (march.task == Task::FightBase && march.target == moved.pid && !march.flight.back)
        warnNoMore(moved.world, other.pid, moved.pid, march.flight);
  warnNoMoreOfRaid(moved);
  warnNoMoreOfRallies(moved);
}

void tellFights(const Player& player) {
  player.say(SCBatIngListResp{.bReset = 1});
  for (auto& other : player.world.players()) {
    bool isOurs = isAlly(player, other.basic().nGangID);
    if (&other == &player || isOurs) warnOfRaid(other, &player);
    for (auto& march : other.own<Fleets>().marches) {
      if (march.task != Task::FightBase || march.flight.back) continue;
      if (!isAimedAt(player.world, march.target, march.flight)) continue;
      auto* target = player.world.find(march.target);
      if (isOurs) tell(player, known(other, march));
      else if (target && (target == &player || isAlly(player, target->basic().nGangID)))
        warn(*target, march.flight, other.pid, shipsOf(troopOf(other, march)), &player);
    }
  }
  tellRallies(player);
}

static const Rules rules{enters(tellFights)};

}  // namespace server
