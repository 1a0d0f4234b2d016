/*
 * Sends fleets to points in the sky, lets them work there and books what they bring home.
 * aimAtPoint checks the target and fills in the march, reachPoint settles who may have the place
 * on arrival, beginWork fixes the amount and time, and endWork loads the fleet and sends it back
 * for unload to deliver. The spot of a slot is the shared state: it names the holder, what is left
 * and how long the place stays. Progress is not stored but worked out from the troop's start and
 * length, so keepPace must shift both when the pace changes.
 */
#include "common/Deeds.h"
#include "common/Gathering.h"
#include "gen/protocol/mail.h"
#include "gen/protocol/map.h"
#include "gen/tables/map_resource_data.h"
#include "gen/texts/fleets.h"
#include "server/Alliances.h"
#include "server/Buildings.h"
#include "server/Fights.h"
#include "server/Mail.h"
#include "server/Parameters.h"
#include "server/Places.h"
#include "server/Rewards.h"
#include "server/Rules.h"
#include "server/Warnings.h"

namespace server {

/// Fleets gather at resource points, and explore wormholes.

namespace {

// A march's stay counts from 1, so stay 1 is the first entry of the table; 0 is refused in
// aimAtPoint.
struct Stay {
  int64_t seconds;
  Gains finds;
};
/// Time, mostly: mines and fights bring none. The best comes first.
const Stay stays[] = {{hour / 4, {{12113, 1}, {31001, 1}}},
                      {hour, {{12102, 1}, {31001, 2}}},
                      {4 * hour, {{12102, 4}, {31002, 1}}},
                      {8 * hour, {{35001, 1}, {12102, 6}, {31002, 2}}}};

// A left of 0 reads as untouched and yields the full capacity, so an emptied point has to be
// cleared and not just set to 0.
int leftAt(const Sky& sky, const Thing& thing) {
  auto spot = sky.spots.find(thing.slot);
  if (spot != sky.spots.end() && spot->second.left) return spot->second.left;
  return tables::map_resource_data[thing.id].mapres_capacity;
}
// Returns 0 when nobody holds the place.
int holderOf(const Sky& sky, const Thing& thing) {
  auto spot = sky.spots.find(thing.slot);
  return spot == sky.spots.end() ? 0 : spot->second.player;
}

/// However few ships there are, something fits in. The best crate is the last to find room.
Gains findsOf(const Player& player, const March& march) {
  int64_t whole = para::explorers(player.basic().nFMUnitLimit);
  int64_t ships = std::min(whole, count(shipsOf(troopOf(player, march)))), crates = 0;
  Gains all = stays[march.stay - 1].finds;
  for (auto& find : all) crates += find.nCnt;
  // Rounds up, so one ship already brings one crate. For the longest stay, with 9 crates and half
  // of the full crew, room is 5: filled from the back, that gives 2 of 31002, 3 of 12102 and no
  // 35001.
  int64_t room = (crates * ships + whole - 1) / whole;
  for (auto& find : std::views::reverse(all)) room -= find.nCnt = int32_t(std::min<int64_t>(find.nCnt, room));
  return filled(all);
}

/// What a fleet has gathered by now.
int gathered(const Player& player, const March& march) {
  auto& troop = troopOf(player, march);
  return int(march.amount * std::min<int64_t>(player.now() - troop.nCurTime, troop.nAllTime) /
             std::max(1, troop.nAllTime));
}

/// Also one that has just fought for the point.
const March* workerAt(const Player& player, int slot) {
  for (auto& march : player.own<Fleets>().marches)
    if (int state = troopOf(player, march).nState;
        march.slot == slot && (state == TROOP_STATE_MINE || state == TROOP_STATE_FIGHT))
      return &march;
  return nullptr;
}

// At a resource point nResLeft falls as the work goes on, while nAllLeft takes off the whole
// planned load at once. With 1000 left, 600 planned and 200 gathered, they are 800 and 400.
RMap_ResDetail detailOf(const World& world, const Sky& here, const Thing& thing) {
  RMap_ResDetail detail{.nPos = thing.tile.position()};
  if (thing.kind == Thing::Wormhole) detail.nYijiLeft = int32_t(thing.ends - world.now());
  else detail.nResBegin = detail.nResLeft = detail.nAllLeft = leftAt(here, thing);
  auto* holder = world.find(holderOf(here, thing));
  if (auto* worker = holder ? workerAt(*holder, thing.slot) : nullptr) {
    auto& troop = troopOf(*holder, *worker);
    detail.nTimeLeft = int32_t(troop.nCurTime + troop.nAllTime - world.now());
    detail.nResMined = gathered(*holder, *worker);
    detail.nResLeft -= detail.nResMined;
    detail.nAllLeft -= worker->amount;
  }
  return detail;
}

/// The player gathers faster than when his fleet began, or slower.
void keepPace(Player& player, const March& march) {
  auto& then = troopOf(std::as_const(player), march);
  if (march.task != Task::Gather || then.nState != TROOP_STATE_MINE) return;
  auto thing = sky(player.world).thingIn(march.slot, player.now());
  if (!thing) return;
  int resource = tables::map_resource_data.find(thing->id)->mapres_type;
  int64_t seconds = fleets::gatheringTime(march.amount, player.basic(), resource);
  auto* work = player.countdown(Arrival, march.flight.id);
  // An unchanged length returns early, so repeated calls cost nothing and do not shift the start
  // through rounding.
  if (seconds == then.nAllTime || !work || work->over) return;
  // Must be worked out before the troop is written, because then and troop are the same object.
  int64_t done = (player.now() - then.nCurTime) * seconds / std::max(1, then.nAllTime);
  auto& troop = troopOf(player, march);
  work->start = player.now() - done, work->seconds = int32_t(seconds);
  troop.nCurTime = int32_t(work->start), troop.nAllTime = work->seconds;
  auto& spot = touchSpot(player.world, *thing);
  spot.gone = spot.until = std::max(spot.until, work->end() + hour);
  player.say(SCRMapResDetailResp{.stInfo = detailOf(player.world, sky(player.world), *thing)});
}

}  // namespace

// A working fleet of the holder goes before a neighbour. If neither is found the result is empty,
// and owner still holds the spot's holder, or 0.
std::optional<Ships> fleetAt(const World& world, const Thing& point, int& owner) {
  owner = holderOf(sky(world), point);
  if (auto* player = world.find(owner))
    if (auto* worker = workerAt(*player, point.slot)) return shipsOf(troopOf(*player, *worker));
  auto n = gathererAt(world, point);
  if (!n) return {};
  owner = n->pid;
  return marchOf(n->level, gatheringPart, n->pid);
}

// Fills in slot, ends, kind and task, and refuses before anything is paid. The march may be partly
// changed on a refusal and must then be dropped.
Refusal aimAtPoint(const Player& player, Tile tile, int stay, March& march) {
  auto& here = sky(player.world);
  auto thing = here.thingAt(tile, player.now());
  if (!thing || thing->kind == Thing::Aliens) return Gone;
  march.slot = thing->slot;
  march.flight.to = thing->tile.position();
  march.flight.kind = Flight::Gatherer;
  int holder = holderOf(here, *thing);
  if (holder == player.pid) return DoneAlready;
  if (isKept(player.world, *thing, player)) return NotNow;
  if (thing->kind == Thing::Wormhole) {
    if (stay < 1 || stay > int(std::size(stays))) return InputOutOfRange;
    if (holder) return IsExplored;
    // Compares the stay with the time left now, without the flight; setOut and beginWork extend
    // the spot to cover flight and work.
    if (thing->ends - player.now() < stays[stay - 1].seconds) return NotNow;
    march.task = Task::Explore;
    march.stay = stay;
    march.flight.toKind = LINE_ITEM_TYPE_Yiji;
    return Fine;
  }
  int resource = tables::map_resource_data.find(thing->id)->mapres_type;
  if (player.baseLevel() < fleets::levelFor(resource)) return NeedsOtherLevel;
  march.flight.toKind = RMAP_ITEM_TYPE_Resource;
  if (auto* other = std::as_const(player.world).find(holder); other && areAllies(player, *other)) return IsAlly;
  auto neighbour = gathererAt(player.world, *thing);
  if (neighbour && areAllies(player, *neighbour)) return IsAlly;
  // Somebody there at departure makes this an attack. Otherwise the kind stays Gatherer, and
  // reachPoint sends such a fleet back if another has come first.
  if (holder || neighbour) march.flight.kind = Flight::Fleet, march.flight.fight = Flight::Ahead;
  return Fine;
}

// Looks at everything again, since the place may have gone, changed hands or been taken by an ally
// during the flight.
void reachPoint(Player& player, March& march) {
  auto& here = sky(player.world);
  auto thing = here.thingIn(march.slot, player.now());
  auto turn = [&](const std::string& obstacle) { turnAway(player, march, texts::fleets::gatheredNothing(), obstacle); };
  if (!thing || thing->tile.position() != march.flight.to) return turn(texts::fleets::pointGone());
  int holder = holderOf(here, *thing);
  auto neighbour = gathererAt(player.world, *thing);
  if (!holder && !neighbour) return beginWork(player, march);
  if (holder == player.pid) return turn(texts::fleets::ownFleetThere());
  if (thing->kind == Thing::Wormhole) return turn(texts::fleets::wormholeTaken());
  auto* other = player.world.find(holder);
  if (other ? areAllies(player, *other) : neighbour && areAllies(player, *neighbour))
    return turn(texts::fleets::allyThere());
  if (march.flight.kind == Flight::Gatherer) return turn(texts::fleets::otherWasFaster());  // it came in peace
  auto* guard = other ? workerAt(std::as_const(*other), march.slot) : nullptr;
  // A holder's working fleet is fought first, then a neighbour; with neither to fight, the point
  // is won without one.
  bool won = other && guard ? fightAtPoint(player, march, *other, *findMarch(*other, guard->flight.id))
             : neighbour    ? fightAtPoint(player, march, *neighbour)
                            : true;
  if (!won) return turnBack(player, march, Flight::Lost);
  thing = here.thingIn(march.slot, player.now());
  if (!thing) return turnBack(player, march, Flight::Won);  // the other one has taken all of it
  march.flight.fight = Flight::Won;
  // The winner holds the point at once, though work waits until the fight has been shown. The end
  // of the FIGHT stage then calls beginWork.
  touchSpot(player.world, *thing).player = player.pid;
  enter(player, march, TROOP_STATE_FIGHT, fightSeconds);
}

// Runs on peaceful arrival or after a won fight. The load is fixed here from the ships' room and
// what is left; gathered later takes its share of that amount.
void beginWork(Player& player, March& march) {
  auto thing = sky(player.world).thingIn(march.slot, player.now());
  if (!thing) return turnBack(player, march);
  int64_t seconds = 0;
  if (march.task == Task::Explore) seconds = stays[march.stay - 1].seconds;
  else {
    int resource = tables::map_resource_data.find(thing->id)->mapres_type;
    auto work =
        fleets::gathering(shipsOf(troopOf(player, march)), player.basic(), resource, leftAt(sky(player.world), *thing));
    if (!work.amount) return turnAway(player, march, texts::fleets::gatheredNothing(), texts::fleets::noRoomForThat());
    march.amount = work.amount;
    seconds = work.seconds;
  }
  auto& spot = touchSpot(player.world, *thing);
  spot.player = player.pid;
  spot.gone = spot.until = std::max(spot.until, player.now() + seconds + hour);  // nothing else comes meanwhile
  enter(player, march, TROOP_STATE_MINE, seconds);
  warnAtPoint(player, march.slot, true);
}

// Serves both the natural end and an early recall. A gatherer brings the share reached so far, an
// explorer nothing unless the full stay has passed.
void endWork(Player& player, March& march) {
  auto thing = sky(player.world).thingIn(march.slot, player.now());
  if (!thing) return turnBack(player, march);
  warnAtPoint(player, march.slot, false);
  auto& spot = touchSpot(player.world, *thing);
  spot.player = 0;
  // Takes back the extension made for the work, so the place returns to its own time of renewal.
  spot.gone = spot.until = thing->renews;
  if (march.task == Task::Explore) {
    auto& troop = troopOf(player, march);
    if (player.now() >= troop.nCurTime + troop.nAllTime) march.load = findsOf(player, march);
    return turnBack(player, march);
  }
  int amount = gathered(player, march);
  spot.left = std::max(0, leftAt(sky(player.world), *thing) - amount);
  if (amount) march.load = {{tables::map_resource_data.find(thing->id)->mapres_type, amount}};
  march.level = tables::map_resource_data.find(thing->id)->mapres_lv;
  if (!spot.left) clearSpot(player.world, *thing, 0, parameter(PointPause));
  turnBack(player, march);
}

// The load is given for whatever task; deeds and reports follow for gathering and exploring alone.
// After the turn flight.from is the place visited, so the reports name it and not the base.
void unload(Player& player, const March& march) {
  give(player, march.load);
  if (march.task != Task::Gather && march.task != Task::Explore) return;
  Tile tile(march.flight.from);
  if (march.task == Task::Explore && !march.load.empty()) player.did(Deed::Explored, 0);
  for (auto& [id, count, time] : march.load) {
    if (march.task == Task::Gather) player.did(Deed::Gathered, id, count);
    GatherReport report{.x = tile.x, .y = tile.y, .ResouceType = id, .Level = march.level, .Gain = count};
    sendMail(player,
             {.nType = EMAIL_TYPE_ResReport, .title = texts::fleets::gatheringReport(), .text = toJson(report)});
  }
}

static const Rules rules{
    derives([](Player& player) {
      for (auto& march : std::as_const(player).own<Fleets>().marches) keepPace(player, march);
    }),
    answers([](Player& player, const CSRMapResDetailReq& request) {
      auto here = skyInView(player);
      auto thing = here.thingAt(Tile(request.nPos), player.now());
      // Aliens have no details to show here and are answered like an empty tile.
      if (!thing || thing->kind == Thing::Aliens) return NotFound;
      player.say(SCRMapResDetailResp{.stInfo = detailOf(player.world, here, *thing)});
      return Fine;
    }),
};

}  // namespace server
