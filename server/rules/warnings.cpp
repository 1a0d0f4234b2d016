/*
 * Tells clients which attacks are on their way and takes the news back when they no longer hold.
 * There are two views of the same flight: the target and his allies see what his radar level
 * allows, while the attacker's allies see both sides. Both carry the flight's id, by which the
 * news is later deleted. Who is threatened is worked out from the marches each time and stored
 * nowhere, so callers have to change the world first and warn afterwards.
 */
#include "server/Warnings.h"
#include "gen/protocol/battle.h"
#include "gen/texts/fleets.h"
#include "server/Alliances.h"
#include "server/Buildings.h"
#include "server/Fights.h"
#include "server/Rallies.h"
#include "server/Rules.h"

namespace server {

/// Whoever is attacked knows it before. How much he knows grows with his Radar Station.

static BattleIngSide sideOf(const World& world, int pid) {
  // Somebody unknown, such as target 0, becomes an empty side instead of an error.
  auto person = personOf(world, pid).value_or(Person());
  return {.pid = pid,
          .nGangId = allianceOf(world, pid),
          .nBasePos = person.tile.position(),
          .strName = person.name,
          .nLevel = person.level,
          .nIconID = person.icon};
}

// bPlayer tells the reader whether he is the target himself or an ally of his.
static void tell(const Player& reader, const BattleIngItem& attack) {
  reader.say(SCBatIngListResp{.bPlayer = attack.dpid == reader.pid, .stInfo = {.vBattle = {attack}}});
}

// A base that has moved away from the flight's end is not its aim any more. For a flight to a
// resource point, or a target who is no player of this world, there is no base to compare, and it
// counts as aimed.
bool isAimedAt(const World& world, int target, const Flight& flight) {
  auto* player = world.find(target);
  return !player || flight.toKind == RMAP_ITEM_TYPE_Resource || player->basic().nBasePos == flight.to;
}

// Only on the way out. A march to gather is an attack when its flight is of the kind Fleet.
bool isAttack(const Player& owner, const March& march) {
  return troopOf(owner, march).nState == TROOP_STATE_MOVE &&
         (march.task == Task::FightBase || (march.task == Task::Gather && march.flight.kind == Flight::Fleet));
}

// At a point the target is whoever has a fleet there now, which may change while the march is on
// its way; 0 if nobody has. Other marches keep the target they set out with.
int targetOf(const Player& owner, const March& march) {
  bool isAtPoint = march.slot >= 0 && (march.task == Task::Scout || isAttack(owner, march));
  if (!isAtPoint) return march.target;
  int target = 0;
  auto thing = sky(owner.world).thingIn(march.slot, owner.now());
  return thing && fleetAt(owner.world, *thing, target) ? target : 0;
}

/// What the target's Radar Station sees. His allies know as much as he does. A fleet that is out sees for itself that
/// somebody comes.
static std::optional<BattleIngItem> seen(const Player& target, const Flight& flight, int attacker, const Ships& ships) {
  bool isAway = flight.toKind == RMAP_ITEM_TYPE_Resource;
  // A fleet that is out raises the level to radar::Warns at least, but who comes and with what
  // still depends on the station.
  int level = std::max<int>(target.bestLevel(RadarStation), isAway ? radar::Warns : 0);
  if (level < radar::Warns || !isAimedAt(target.world, target.pid, flight)) return {};
  BattleIngItem attack{._id = flight.id,
                       .nType = TroopOutType_Player,
                       .nStartTime = int32_t(flight.begun),
                       .nEndTime = int32_t(flight.ends),
                       .apid = level >= radar::Who ? attacker : 0,
                       .dpid = target.pid,
                       .stAttk = {.strName = texts::fleets::unknownFleet(), .nIconID = 1},
                       .stDef = sideOf(target.world, target.pid)};
  // The place that is attacked, which for a fleet at a point is not the base that sideOf gave.
  attack.stDef.nBasePos = flight.to;
  if (level >= radar::Who) attack.stAttk = sideOf(target.world, attacker);
  std::vector<SAttUint> units;
  // Of 30 ships of one type and 20 of another, the higher level shows both entries, the lower one
  // a single entry of 50. Below that, or without ships, the list stays empty.
  if (level >= radar::WhichShips)
    for (auto& [id, number] : ships) units.push_back({number, id});
  else if (level >= radar::HowMany && !ships.empty()) units = {{int32_t(count(ships)), 0}};  // of unknown types
  if (!units.empty()) attack.vAttInfo = {{.stShipInfo = {.vAttInfo = units}}};
  return attack;
}

// With onlyTo, that player alone is told; without it, the target and his whole alliance. Nobody is
// told when the target's radar sees nothing.
void warn(const Player& target, const Flight& flight, int attacker, const Ships& ships, const Player* onlyTo) {
  auto attack = seen(target, flight, attacker, ships);
  if (!attack) return;
  for (auto& player : target.world.players())
    if (onlyTo ? &player == onlyTo : &player == &target || belongsTo(player, target.basic().nGangID))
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

// Each side gets its own view: the attacker's alliance the full one, the target and his allies
// what the other warn lets them see.
void warn(const Player& attacker, const March& march) {
  int pid = targetOf(attacker, march);
  if (!isAimedAt(attacker.world, pid, march.flight)) return;
  for (auto& player : attacker.world.players())
    if (march.target && belongsTo(player, attacker.basic().nGangID)) tell(player, known(attacker, march));
  auto* target = std::as_const(attacker.world).find(pid);
  if (target && !areAllies(attacker, *target))  // whoever has become one knows it already
    warn(*target, march.flight, attacker.pid, shipsOf(troopOf(attacker, march)));
}

// Goes to everybody who may have been told, by the alliances as they are now. The flight's id is
// enough to delete the entry.
void warnNoMore(const World& world, int attacker, int target, const Flight& flight) {
  int ours = allianceOf(world, attacker), theirs = allianceOf(world, target);
  for (auto& player : world.players())
    if (player.pid == target || belongsTo(player, ours) || belongsTo(player, theirs))
      player.note(BattleIngInfo_DEL, flight.id, 0);
}

// For the attackers of a slot when its holder comes or goes. If he stays, he has to stand there
// already, since warn asks targetOf who holds the point.
void warnAtPoint(const Player& holder, int slot, bool stays) {
  for (auto& other : holder.world.players())
    for (auto& march : other.own<Fleets>().marches) {
      if (march.slot != slot || !isAttack(other, march)) continue;
      stays ? warn(other, march) : warnNoMore(holder.world, other.pid, holder.pid, march.flight);
      stirWay(holder.world, march.flight);
    }
}

// Asks for the target alone and not isAimedAt, which would say no once the base has moved. Attacks
// on points are left out, as they don't follow the base.
void warnNoMore(const Player& moved) {
  for (auto& other : moved.world.players())
    for (auto& march : other.own<Fleets>().marches)
      if (march.task == Task::FightBase && march.target == moved.pid && !march.flight.back)
        warnNoMore(moved.world, other.pid, moved.pid, march.flight);
  warnNoMoreOfRaid(moved);
  warnNoMoreOfRallies(moved);
}

// Sends again whatever names this player, as attacker or target, so that clients see his new
// state. Raids, rallies he is the target or a part of, and the guests of hosts he reinforces
// follow.
void warnAnew(const Player& changed) {
  auto& world = changed.world;
  for (auto& other : world.players())
    for (auto& march : other.own<Fleets>().marches)
      if (isAttack(other, march) && (&other == &changed || targetOf(other, march) == changed.pid)) warn(other, march);
  warnOfRaid(changed);
  for (auto& rally : world.own<Rallies>().all)
    if (rally.target == changed.pid || std::ranges::count(rally.units, changed.pid, &Rally::Unit::pid))
      show(world, rally);
  for (auto& march : changed.own<Fleets>().marches)
    if (auto* host = march.task == Task::Reinforce ? world.find(march.target) : nullptr) showGuests(*host);
}

void tellFights(const Player& player) {
  // Has to go first: what follows builds the list anew.
  player.say(SCBatIngListResp{.bReset = 1});
  for (auto& other : player.world.players()) {
    bool isOurs = belongsTo(player, other.basic().nGangID);
    if (&other == &player || isOurs) warnOfRaid(other, &player);
    for (auto& march : other.own<Fleets>().marches) {
      int pid = isAttack(other, march) ? targetOf(other, march) : 0;
      // An attack on a point where nobody is has no target, and one on a base that has moved away
      // is of no concern.
      if (!pid || !isAimedAt(player.world, pid, march.flight)) continue;
      auto* target = player.world.find(pid);
      // An attack by his own alliance is shown in full and never through the target's radar as
      // well.
      if (isOurs) {
        if (march.target) tell(player, known(other, march));
      } else if (target && (target == &player || belongsTo(player, target->basic().nGangID))) {
        // Limited to this player, because the others have had the news already.
        warn(*target, march.flight, other.pid, shipsOf(troopOf(other, march)), &player);
      }
    }
  }
  tellRallies(player);
}

static const Rules rules{enters(tellFights)};

}  // namespace server
