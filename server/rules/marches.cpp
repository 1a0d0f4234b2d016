/*
 * Moves a player's fleets from one stage of a march to the next. A departure request passes
 * readFleet and aim, then setOut stores a Troop and a March under one id and starts an Arrival
 * countdown. When that countdown ends, the troop's state decides whether the fleet reaches its
 * target, begins work, ends work or comes home. Flight, troop and countdown describe the same
 * stage, so enter, fly and hurry keep their times in step. Ids that match none of the player's own
 * marches are passed to the rally functions when a flight is hurried or recalled by item.
 */
#include "common/Items.h"
#include "common/Sums.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "gen/tables/items_Item.h"
#include "gen/tables/ship_ship.h"
#include "server/Buffs.h"
#include "server/Fights.h"
#include "server/Parameters.h"
#include "server/Prices.h"
#include "server/Rallies.h"
#include "server/Rules.h"
#include "server/Warnings.h"

namespace server {

/// Fleets leave, turn, hurry and come home. What they do where they arrive stands in files of its own.

static constexpr int shortest = 5;  // seconds of a flight

// Takes the first item of the Recall kind in the table; without one the id is 0.
static int recallItem() {
  for (auto& item : tables::items_Item)
    if (item.item_paratype == items::Recall) return item.id;
  return 0;
}

Ships shipsOf(const Troop& troop) {
  Ships ships;
  for (auto& part : troop.stFM.vTroop) ships[part.nExlID] += part.nCount;
  return ships;
}

// Ships in flight still count as alive in vForce, so the troops' counts are taken off: 100 alive,
// with 30 in one troop and 20 in another, leave 50. Kinds with nothing left are erased, so a count
// in the result is above zero.
Ships shipsAtHome(const Player& player) {
  Ships ships;
  for (auto& force : player.data.stData.stForce.vForce) ships[force.nExlID] = force.nAlive;
  for (auto& troop : player.data.stData.stTroop.vTroop)
    for (auto& [id, count] : shipsOf(troop)) ships[id] -= count;
  std::erase_if(ships, [](auto& entry) { return entry.second <= 0; });
  return ships;
}

// Expects a troop whose nID is the flight's id, and does not test for its absence. setOut adds the
// two together and comeHome removes both, so look the troop up between those calls.
const Troop& troopOf(const Player& player, const March& march) {
  return *std::ranges::find(player.data.stData.stTroop.vTroop, march.flight.id, &Troop::nID);
}
Troop& troopOf(Player& player, const March& march) { return const_cast<Troop&>(troopOf(std::as_const(player), march)); }

const March* findMarch(const Player& player, int id) {
  auto& all = player.own<Fleets>().marches;
  auto march = std::ranges::find(all, id, [](auto& m) { return m.flight.id; });
  return march == all.end() ? nullptr : &*march;
}
March* findMarch(Player& player, int id) {
  player.own<Fleets>();  // to be changed
  return const_cast<March*>(findMarch(std::as_const(player), id));
}

// Expects ships to come in empty and fills it from the request. On a refusal it may be partly
// filled and must not be used.
Refusal readFleet(const Player& player, const Formation& formation, Ships& ships) {
  auto home = shipsAtHome(player);
  auto& forces = player.data.stData.stForce.vForce;
  for (auto& part : formation.vTroop) {
    if (part.nCount < 1) return InputOutOfRange;
    if (std::ranges::find(forces, part.nExlID, &ForceUnit::nExlID) == forces.end()) return NoSuchShip;
    if (part.nCount > home[part.nExlID]) return NotEnoughShips;
    // A kind named twice is refused, because each part is compared with the full stock: two parts
    // of 60 would both pass against 100 ships at home.
    if (!ships.emplace(part.nExlID, part.nCount).second) return BadInput;
  }
  if (ships.empty()) return BadInput;
  return count(ships) > player.basic().nFMUnitLimit ? FleetTooLarge : Fine;
}

/// The seconds that a way takes at speed 1.
static int64_t forecast(const Player& player, Tile from, Tile to, Task task) {
  // Bonuses are thousandths and add up before they divide the time. A sum of 250 gives 1000 /
  // 1250, so 100 seconds become 80.
  int64_t bonus = player.effect(task == Task::Scout ? ScoutingSpeed : MarchingSpeed);
  switch (task) {
    case Task::FightAliens: bonus += player.effect(SpeedToAliens); break;
    case Task::Rally: bonus += player.effect(RallySpeed); break;
    case Task::Trade: bonus += player.effect(TradeSpeed); break;
    case Task::Reinforce: bonus += player.effect(ReinforcementSpeed); break;
    default: break;
  }
  return int64_t(parameter(SecondsPerTile) * distance(from, to) * 1000 / double(1000 + bonus));
}

/// The slowest ship counts; a scout is alone, and so is a freighter.
int64_t secondsFor(const Player& player, Tile from, Tile to, Task task, const Ships& ships) {
  constexpr int interceptor = 8;
  int speed = !ships.empty()        ? INT32_MAX
              : task == Task::Trade ? utils::getParaValue(FreighterSpeed)
                                    : interceptor * parameter(ScoutSpeed);
  // Ids that the table lacks do not slow the fleet, and a MoveSpeed below 1 counts as 1 to keep
  // the divisor above zero. With a forecast of 1200 and ships of speed 8 and 12, the flight takes
  // 1200 / 8 = 150 seconds.
  for (auto& [id, count] : ships)
    if (auto* ship = tables::ship_ship.find(id)) speed = std::min(speed, std::max(1, ship->MoveSpeed));
  return std::max<int64_t>(shortest, forecast(player, from, to, task) / speed);
}

// Begins a timed stage. The earlier Arrival countdown of this flight is stopped first, so that an
// old one cannot end the new stage too early. The troop must already be stored, since its state
// and times are written here.
void enter(Player& player, March& march, int state, int64_t seconds) {
  if (auto* before = player.countdown(Arrival, march.flight.id)) player.stop(before->id);
  player.start(Arrival, march.flight.id, seconds);
  auto& troop = troopOf(player, march);
  troop.nState = state;
  troop.nAllTime = int32_t(seconds);
  // Holds the moment when the stage began, in world time; it becomes elapsed seconds only in the
  // copy shown to the player.
  troop.nCurTime = int32_t(player.now());
  stirWay(player.world, march.flight);
}

// Restarts the flight's clock for a new way, then lets enter set the countdown to the same length.
// The caller must have set both ends of the flight before.
static void fly(Player& player, March& march, int state, int64_t seconds) {
  auto& flight = march.flight;
  flight.begun = player.now();
  flight.ends = flight.begun + seconds;
  flight.hurried = flight.flown = 0;
  flight.rests = false;
  enter(player, march, state, seconds);
}

// Takes a march that aim has filled and ships that readFleet has accepted. The troop goes into the
// player's data before fly, because enter looks it up by the flight's id.
void setOut(Player& player, March march, const Ships& ships) {
  auto& flight = march.flight;
  flight.id = player.world.newId();
  flight.from = player.basic().nBasePos;
  flight.rows = rowsOf(ships);
  Troop troop{.nID = flight.id, .nTargetPos = flight.to, .nLineID = flight.id};
  for (auto [id, count] : ships) troop.stFM.vTroop.push_back({id, count});
  player.data.stData.stTroop.vTroop.push_back(troop);
  int64_t seconds = secondsFor(player, Tile(flight.from), Tile(flight.to), march.task, ships);
  if (march.slot >= 0) {  // what it is after waits for it
    auto thing = sky(player.world).thingIn(march.slot, player.now());
    auto& spot = touchSpot(player.world, *thing);
    // The target must outlast the flight by a second, or it could be gone at the moment of
    // arrival. A later end that the spot already has is kept.
    spot.gone = spot.until = std::max(spot.until, player.now() + seconds + 1);
  }
  // The march is moved here, so flight must not be used below this line; added is the stored one.
  auto& added = player.own<Fleets>().marches.emplace_back(std::move(march));
  fly(player, added, TROOP_STATE_MOVE, seconds);
  if (isAttack(player, added)) warn(player, added);
}

// Shared end of turnBack and turnAround. Way and warning are dealt with first, while flight still
// holds the outward ends; after that the target becomes the start and the base the destination.
static void turn(Player& player, March& march, Tile from, int64_t seconds) {
  auto& flight = march.flight;
  stirWay(player.world, flight);
  if (isAttack(player, march)) warnNoMore(player.world, player.pid, targetOf(player, march), flight);
  flight.from = from.position();
  flight.fromKind = flight.toKind;
  flight.to = player.basic().nBasePos;
  flight.toKind = RMAP_ITEM_TYPE_Ship;
  flight.back = true;
  fly(player, march, TROOP_STATE_BACK, seconds);
}

// The way home is timed afresh from the target, with the task's own bonuses and the ships that are
// left in the troop now. After a fight, fightSeconds come on top, and hurry refuses speed-ups
// during that first part.
void turnBack(Player& player, March& march, int fight) {
  Tile from(march.flight.to);
  int64_t seconds =
      secondsFor(player, from, Tile(player.basic().nBasePos), march.task, shipsOf(troopOf(player, march)));
  march.flight.fight = fight;
  turn(player, march, from, seconds + (fight ? fightSeconds : 0));
}

// The fleet needs as long to return as it has been under way: turned 40 seconds after
// flight.begun, it is home in 40. The minimum of 1 covers a recall in the very second of
// departure.
void turnAround(Player& player, March& march) {
  auto& flight = march.flight;
  flight.fight = Flight::None;
  turn(player, march, flight.where(player.now()), std::max<int64_t>(1, player.now() - flight.begun));
}

// Stops the Arrival countdown without starting another, so nothing here ends the stay; the seconds
// are only noted in the troop. Something else has to move the fleet on.
void rest(Player& player, March& march, int state, int64_t seconds) {
  if (auto* arrival = player.countdown(Arrival, march.flight.id)) player.stop(arrival->id);
  stirWay(player.world, march.flight);
  march.flight.rests = true;
  auto& troop = troopOf(player, march);
  troop.nState = state;
  troop.nAllTime = int32_t(seconds);
  troop.nCurTime = int32_t(player.now());
}

// The march's energy is set to 0 in the same step, so a second call gives nothing back.
void restoreEnergy(Player& player, March& march) { addTo(player.basic().nTili, std::exchange(march.energy, 0)); }

// The obstacle is told before the turn, because turnBack overwrites the ends of the flight that
// the message is given.
void turnAway(Player& player, March& march, const std::string& title, const std::string& obstacle) {
  tellObstacle(player, march.flight, title, obstacle);
  restoreEnergy(player, march);
  turnBack(player, march);
}

// Erasing the troop is what makes its ships count as at home again. The id is copied first and
// unload runs before the erasing, since march refers to an element that is then gone; callers must
// not touch it afterwards.
void comeHome(Player& player, March& march) {
  int id = march.flight.id;
  stirWay(player.world, march.flight);
  unload(player, march);
  std::erase_if(player.data.stData.stTroop.vTroop, [id](auto& troop) { return troop.nID == id; });
  std::erase_if(player.own<Fleets>().marches, [id](auto& m) { return m.flight.id == id; });
}

static void reach(Player& player, March& march) {
  switch (march.task) {
    case Task::Gather:
    case Task::Explore: return reachPoint(player, march);
    case Task::FightAliens: return reachAliens(player, march);
    case Task::FightBase: return reachBase(player, march);
    case Task::Scout: return reachToScout(player, march);
    case Task::Reinforce:
    case Task::Trade: return reachAlly(player, march);
    case Task::Rally: return reachRally(player, march);
  }
}

/// What there is to do at a place, as far as that is known before the flight.
static Refusal aim(const Player& player, const CSTroopGoOutReq& request, March& march) {
  Tile tile(request.nTargetPos);
  if (!tile.isOnMap()) return NotOnMap;
  march.flight.to = tile.position();
  switch (request.nType) {
    case TroopOutType_Mon: return aimAtAliens(player, tile, march);
    case TroopOutType_Res: return aimAtPoint(player, tile, request.nYijiTimeType, march);
    case TroopOutType_Player: return aimAtBase(player, tile, march);
    case TroopOutType_GiveTroop: return aimAtAlly(player, tile, march);
    default: return BadInput;
  }
}

// Payment comes after the other refusals, so an item is not used up for a flight that cannot be
// hurried.
Refusal hurry(Player& payer, Flight& flight, int id) {
  auto* item = tables::items_Item.find(id);
  if (!item || item->item_paratype != items::MarchSpeedUp) return NoSpeedUp;
  bool isShown = flight.fight > Flight::Ahead && payer.now() < flight.begun + fightSeconds;
  if (flight.rests || isShown) return NotNow;
  if (auto refusal = takeOrBuy(payer, item->id)) return refusal;
  flight.hurry(payer.now(), item->para_changenum);
  stirWay(payer.world, flight);
  return Fine;
}

Refusal hurry(Player& payer, Player& owner, March& march, int id) {
  auto& troop = troopOf(owner, march);
  auto& flight = march.flight;
  if (troop.nState != TROOP_STATE_MOVE && troop.nState != TROOP_STATE_BACK) return NotNow;
  int64_t before = flight.ends;
  if (auto refusal = hurry(payer, flight, id)) return refusal;
  // The countdown is shortened by exactly what the flight gained: if ends drops from 1000 to 700,
  // 300 seconds come off. Otherwise the fleet would arrive at another time than its flight shows.
  owner.speedUp(*owner.countdown(Arrival, flight.id), before - flight.ends);
  troop.nAllTime = int32_t(flight.ends - flight.begun);
  if (isAttack(owner, march)) warn(owner, march);  // whoever waits for it hears the new time
  if (march.task == Task::Rally && !flight.back) hurried(owner.world, march);
  return Fine;
}

/// From work for nothing, from its way by an item. Whoever explores a wormhole comes for nothing from anywhere.
static Refusal callBack(Player& player, const CSTroopCallBackReq& request) {
  enum { FromWork, FromItsWay };
  auto* march = findMarch(player, request.nID);
  int state = march ? troopOf(player, *march).nState : 0;
  // An id that is not among the player's marches may belong to a rally, so it is treated like a
  // rally march and left to recallRally.
  bool joins = !march || march->task == Task::Rally;
  if (request.nType == FromWork) {
    if (!march) return NotFound;
    // The state decides what ends: a stay with an ally, work at a point, or an explorer's outward
    // flight. An explorer in another state, such as one flying back, stays as it is and the
    // request still succeeds.
    if (state == TROOP_STATE_GangGivenOver) leaveAlly(player, *march);
    else if (state == TROOP_STATE_MINE) endWork(player, *march);
    else if (march->task != Task::Explore) return NotNow;
    else if (state == TROOP_STATE_MOVE) turnAround(player, *march);
  } else {
    if (request.nType != FromItsWay) return BadInput;
    if (!joins && state != TROOP_STATE_MOVE) return NotNow;
    if (joins)
      if (auto refusal = recallRally(player, request.nID)) return refusal;
    if (auto refusal = takeOrBuy(player, recallItem())) return refusal;
    if (!joins) turnAround(player, *march);
  }
  player.say(SCTroopCallBackResp{.nOK = 1});
  return Fine;
}

static const Rules rules{
    answers([](Player& player, const CSForecastMoveNeedTimeReq& request) {
      Tile from(request.nBeginPos), to(request.nEndPos);
      if (!from.isOnMap() || !to.isOnMap()) return NotOnMap;
      auto task = Task::FightBase;
      switch (request.nMoveType) {
        case TroopMoveDest_Attack_M: task = Task::FightAliens; break;
        case TroopMoveDest_Rally_Join:
        case TroopMoveDest_Rally_GoAttk: task = Task::Rally; break;
        case TroopMoveDest_Reinforcement: task = Task::Reinforce; break;
        case TroopMoveDest_Exchange: task = Task::Trade; break;
      }
      // nDistance carries seconds at speed 1, not tiles; the speed of the ships is not yet divided
      // in.
      player.say(SCForecastMoveNeedTimeResp{.nOK = 1, .nDistance = int32_t(forecast(player, from, to, task))});
      return Fine;
    }),
    answers([](Player& player, const CSTroopGoOutReq& request) {
      auto& basic = player.basic();
      if (int(player.data.stData.stTroop.vTroop.size()) >= basic.nTroopOutNum) return FleetsOut;
      Ships ships;
      March march;
      if (auto refusal = readFleet(player, request.stFM, ships)) return refusal;
      if (auto refusal = aim(player, request, march)) return refusal;
      if (basic.nTili < march.energy) return NoEnergy;
      // Energy is compared and taken after aim, which can set the march's cost. The march keeps
      // the amount so that restoreEnergy can return it.
      basic.nTili -= march.energy;
      if (march.task == Task::FightBase) dropShield(player);
      setOut(player, std::move(march), ships);
      player.say(SCTroopGoOutResp{.nOK = 1});
      return Fine;
    }),
    ends(Arrival,
         [](Player& player, const Countdown& arrival) {
           player.stop(arrival.id);
           auto* march = findMarch(player, arrival.pos);
           if (!march) return;
           // One kind of countdown serves several stages, so the troop's state tells which one has
           // ended. States without a case of their own, such as the way back, lead home.
           switch (troopOf(player, *march).nState) {
             case TROOP_STATE_MOVE: return reach(player, *march);
             case TROOP_STATE_FIGHT: return beginWork(player, *march);
             case TROOP_STATE_MINE: return endWork(player, *march);
             default: comeHome(player, *march);
           }
         }),

    answers(callBack),
    answers([](Player& player, const CSTroopSpeedToolReq& request) {
      auto* march = findMarch(player, request.nLineID);
      if (auto refusal = march ? hurry(player, player, *march, request.nExlID) : hurryRally(player, request))
        return refusal;
      player.say(SCTroopSpeedToolResp{.nOK = 1});
      return Fine;
    }),
    answers([](Player& player, const CSLineDetailReq& request) {
      auto* march = request.nLnID < 0 ? findMarch(std::as_const(player), request.nTpID) : nullptr;
      player.say(SCLineDetailResp{.nLnID = march ? troopOf(player, *march).nLineID : request.nLnID});
      return Fine;
    }),

    shows([](const Player& player, SCUserData& data) {
      for (auto& troop : data.stData.stTroop.vTroop) {
        if (troop.nState == TROOP_STATE_RallyWaiting && !troop.nAllTime)  // older worlds did not keep it
          for (auto& rally : player.world.own<Rallies>().all)
            if (rally.unit(troop.nID)) troop.nAllTime = int32_t(rally.leaves - troop.nCurTime);
        // Turns the starting moment into elapsed seconds, no more than the whole: begun at 1000
        // with 300 to go, it shows 40 at 1040 and 300 from 1300 on. The rally time above needs the
        // starting moment, so it must be worked out first.
        troop.nCurTime = std::min(int32_t(player.now()) - troop.nCurTime, troop.nAllTime);
      }
    }),
};

}  // namespace server
