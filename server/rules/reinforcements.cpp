/*
 * Lets players station fleets at allied bases, send goods there and get help from neighbours when
 * attacked. A player's fleet stays a march in his own Fleets, and the host merely remembers his
 * pid; a neighbour's fleet is kept whole in the host's Guests. guestsOf() joins both kinds for
 * display, counting and sending home. A neighbour's visit runs through three countdowns,
 * GuestComes, GuestLeaves and GuestHome, while the derives rule ends visits of players whose host
 * has moved, gone or changed sides.
 */
#include "common/Deeds.h"
#include "common/Gathering.h"
#include "engine/core/Numbers.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/map.h"
#include "gen/tables/items_Item.h"
#include "gen/texts/alliance.h"
#include "gen/texts/fleets.h"
#include "server/Alliances.h"
#include "server/Buildings.h"
#include "server/Fights.h"
#include "server/Mail.h"
#include "server/Rallies.h"
#include "server/Rules.h"

namespace server {

/// Members stand by each other's bases, and send each other what they lack.

namespace {

/// Who stands by a player.
struct Guests {
  static constexpr auto name = "guests";
  struct Guest {
    int id = 0, pid = 0;
    Ships ships;
    int64_t arrives = 0, leaves = 0;  // Unix time
    // The second of arrival counts and that of leaving doesn't: with arrives 1000 and leaves 4600
    // the fleet is there at 1000 and at 4599, but no more at 4600.
    bool isThere(int64_t now) const { return now >= arrives && now < leaves; }
    void fields(Fields& f) {
      f("id", id), f("pid", pid), f("ships", ships), f("arrives", arrives), f("leaves", leaves);
    }
  };
  std::vector<Guest> all;  // of neighbours, until they are home again
  // May name somebody whose fleet has just left. Readers check the marches with isGuest(), and the
  // derives rule below clears such entries.
  std::set<int> players;   // whose fleets are there
  void fields(Fields& f) { f("all", all), f("players", players); }
};

// A march still on its way has the same task and target, so it is the state of the troop that
// tells whether it has come to stay.
bool isGuest(const Player& owner, const March& march, int host) {
  return march.task == Task::Reinforce && march.target == host &&
         troopOf(owner, march).nState == TROOP_STATE_GangGivenOver;
}

ReinforcementInfoItem itemOf(const World& world, int pid, int id, const Ships& ships) {
  ReinforcementInfoItem item{.strName = nameOf(world, pid), .nTroopId = id};
  for (auto& [ship, count] : ships) item.forrcesInfo.vTroopForces.push_back({ship, count});
  return item;
}

/// Of a neighbour on his way there or back.
Flight flightOf(const Player& host, const Guests::Guest& guest) {
  auto n = sky(host.world).neighbour(guest.pid, host.now());
  // Nothing is flying when the neighbour isn't found, no ships are left or the fleet stands at the
  // base.
  if (!n || !count(guest.ships) || guest.isThere(host.now())) return {.rests = true};
  Tile base(host.basic().nBasePos);
  int64_t way = int64_t(neighboursSpeed * distance(n->tile, base));
  Flight flight{.id = guest.id, .from = n->tile.position(), .to = base.position(), .rows = rowsOf(guest.ships)};
  flight.back = host.now() >= guest.leaves;
  // The way is worked out from the distance and laid before the arrival or after the leaving. With
  // a way of 300, arrival at 1000 gives 700 to 1000, and leaving at 4600 gives 4600 to 4900, with
  // both ends swapped.
  flight.begun = flight.back ? guest.leaves : guest.arrives - way;
  flight.ends = flight.begun + way;
  if (flight.back) std::swap(flight.from, flight.to);
  return flight;
}

const Guests::Guest* findGuest(const Player& host, int id) {
  auto& all = host.own<Guests>().all;
  auto guest = std::ranges::find(all, id, &Guests::Guest::id);
  return guest == all.end() ? nullptr : &*guest;
}

// A position of 0 marks somebody who is no ally, and callers test for that. An ally without an
// embassy has a position but no room, so goods can still be sent to him.
struct Room {
  int64_t taken = 0, most = 0;
  int position = 0;
};
/// What a member's base can take in. Nothing for whoever is no ally, or has no embassy.
Room roomAt(const Player& player, int pid) {
  auto person = personOf(player.world, pid);
  if (!person || pid == player.pid || !belongsTo(player, allianceOf(player.world, pid))) return {};
  Room room{.position = person->tile.position()};
  if (person->player) {
    room.most = person->player->basic().nYuanjunMax;
    for (auto& guest : guestsOf(*person->player)) room.taken += count(guest.ships);
    return room;
  }
  if (auto* embassy = buildings::row(Embassy, person->level)) room.most = embassy->building_para3;
  // Nothing is kept on a neighbour's side about who stands by him, so the marches of all players
  // are searched.
  for (auto& other : player.world.players())
    for (auto& march : other.own<Fleets>().marches)
      if (isGuest(other, march, pid)) room.taken += count(shipsOf(troopOf(other, march)));
  return room;
}

// Players are looked for first, and 0 means that nobody lives there.
int pidAt(const World& world, Tile tile) {
  if (auto* player = playerAt(world, tile)) return player->pid;
  auto n = sky(world).neighbourAt(tile, world.now());
  return n ? n->pid : 0;
}

}  // namespace

std::vector<Rally::Unit> guestsOf(const Player& host) {
  std::vector<Rally::Unit> all;
  // The ships are copied from the troops as they are now, so losses in a fight show up here
  // without further work. Neighbours' fleets on their way there or back are left out.
  for (int pid : host.own<Guests>().players)
    if (auto* other = host.world.find(pid))
      for (auto& march : other->own<Fleets>().marches)
        if (isGuest(*other, march, host.pid)) all.push_back({march.flight.id, pid, shipsOf(troopOf(*other, march))});
  for (auto& guest : host.own<Guests>().all)
    if (guest.isThere(host.now())) all.push_back({guest.id, guest.pid, guest.ships});
  return all;
}

void showGuests(const Player& host) {
  std::vector<ReinforcementInfoItem> all;
  for (auto& guest : guestsOf(host)) all.push_back(itemOf(host.world, guest.pid, guest.id, guest.ships));
  if (!all.empty()) host.say(SCGetReinforcementResp{.reinforcementinfo = {.vAliances = std::move(all)}});
}

Refusal aimAtAlly(const Player& player, Tile tile, March& march) {
  // The target is written into the march even when the answer is a refusal.
  auto room = roomAt(player, march.target = pidAt(player.world, tile));
  if (!room.position) return NoAlly;
  // Asks merely whether there is any room. Whether the whole fleet fits is decided by reachAlly()
  // on arrival, since others may come or go in the meantime.
  if (room.taken >= room.most) return NoRoom;
  march.flight.to = room.position;
  march.task = Task::Reinforce;
  return Fine;
}

static void write(Player& host, const Player& ally, const std::string& title, const std::string& text) {
  sendMail(host, {.nType = EMAIL_TYPE_UNION,
                  .sender = ally.basic().strName,
                  .title = title,
                  .text = toJson(EmailAttachments{.subType = EMAIL_SUB_TYPE_ATENTIONS, .content = text}),
                  .nIconID = ally.basic().nIconID});
}

static void unloadFor(Player& player, March& march) {
  // Takes the load off the march, so that the fleet doesn't bring the same goods home again.
  auto load = std::exchange(march.load, {});
  // The tax is in thousandths and what remains is rounded up: 101 with a tax of 50 gives (101 *
  // 950 + 999) / 1000 = 96. A single piece thus still arrives as 1. The product is taken in 64
  // bits, as it may not fit in 32.
  for (auto& goods : load) goods.nCnt = int32_t((int64_t(goods.nCnt) * (1000 - player.basic().nResTax) + 999) / 1000);
  player.did(Deed::Traded, 0);
  auto* other = player.world.find(march.target);
  // A neighbour gets neither goods nor letter, but the deed has been counted by then.
  if (!other) return;
  for (auto& goods : load) other->gain(goods.nItemID, goods.nCnt);
  std::string list;
  // Goods missing from the item table are received all the same; they are just not named in the
  // letter.
  for (auto& goods : load)
    if (auto* item = tables::items_Item.find(goods.nItemID))
      list += (list.empty() ? "" : "\n") + grouped(goods.nCnt) + " " + item->name;
  auto& name = player.basic().strName;
  write(*other, player, texts::alliance::goodsCameTitle(), texts::alliance::goodsCameLetter(name, list));
}

void reachAlly(Player& player, March& march) {
  auto room = roomAt(player, march.target);
  bool brings = march.task == Task::Trade;
  auto turn = [&](const std::string& obstacle) {
    turnAway(player, march, brings ? texts::fleets::goodsReturn() : texts::fleets::couldNotStay(), obstacle);
  };
  // One comparison covers two cases: the position is 0 when the other is no ally any more, and a
  // different one when he has moved.
  if (room.position != march.flight.to) return turn(texts::fleets::noAllyThere());
  if (brings) {
    unloadFor(player, march);
    return turnBack(player, march);
  }
  int64_t ships = count(shipsOf(troopOf(player, march)));
  // The fleet must fit as a whole. It isn't part of room.taken yet, because roomAt() counts only
  // troops that already stand there.
  if (ships > room.most - room.taken) return turn(texts::fleets::baseFull());
  // Comes first, as guestsOf() recognises a guest by this state. The player's pid must be in the
  // host's set as well before the messages below are built.
  rest(player, march, TROOP_STATE_GangGivenOver);
  player.did(Deed::Reinforced, 0);
  // A neighbour as host needs no entry; roomAt() finds the march by its target.
  if (auto* host = player.world.find(march.target)) {
    host->own<Guests>().players.insert(player.pid);
    showGuests(*host);
    showGuest(*host, UnitChange::Added, march.flight.id);
    auto& name = player.basic().strName;
    write(*host, player, texts::alliance::guestsCameTitle(), texts::alliance::guestsCameLetter(name, ships));
  }
}

// Everything about the host is done before turnBack(), while the march still belongs to the visit.
// The pid stays in his set, since another fleet of the same player may be there; the derives rule
// sorts that out.
void leaveAlly(Player& player, March& march) {
  if (auto* host = player.world.find(march.target)) {
    auto& name = player.basic().strName;
    host->note(REINFORCEMENT_DEL, 0, march.flight.id);
    write(*host, player, texts::alliance::guestsLeftTitle(),
          texts::alliance::guestsLeftLetter(count(shipsOf(troopOf(player, march))), name));
    showGuest(*host, UnitChange::Left, march.flight.id);
  }
  turnBack(player, march);
}

/// A neighbour's fleet.
static void leaveHost(Player& host, int id) {
  host.note(REINFORCEMENT_DEL, 0, id);
  auto& all = host.own<Guests>().all;
  auto guest = std::ranges::find(all, id, &Guests::Guest::id);
  if (guest == all.end()) return;
  // When sent away early, the fleet leaves now, and isThere() turns false at once. At the regular
  // end the planned time stays, so a late countdown doesn't lengthen the visit.
  guest->leaves = std::min(guest->leaves, host.now());
  auto flight = flightOf(host, *guest);
  // The entry is kept until this countdown ends, because the flight home is drawn from it. The
  // lower bound covers a flight that would already be over.
  host.start(GuestHome, id, std::max<int64_t>(0, flight.ends - host.now()));
  stirWay(host.world, flight);
  showGuest(host, UnitChange::Left, id);
}

Refusal sendGuestHome(Player& player, int hostPid, int id) {
  auto* host = player.world.find(hostPid);
  auto all = host ? guestsOf(*host) : std::vector<Rally::Unit>();
  auto guest = std::ranges::find(all, id, &Rally::Unit::id);
  // Two people may do this: the owner of the fleet and the host. To anybody else the answer is the
  // same as if the fleet weren't there.
  if (guest == all.end() || (guest->pid != player.pid && host != &player)) return NotFound;
  if (auto* owner = player.world.find(guest->pid)) {
    // The owner gets a letter when the host sent his fleet away, not when he called it back
    // himself.
    if (owner != &player)
      sendLetter(*owner, EMAIL_TYPE_UNION, texts::alliance::rallySentYouHome(player.basic().strName),
                 {.content = texts::fleets::defendsNoMore()});
    leaveAlly(*owner, *findMarch(*owner, id));
  } else if (auto* leaves = player.countdown(GuestLeaves, id)) {
    player.stop(leaves->id);
    leaveHost(player, id);
  }
  return Fine;
}

void addGuests(Player& host, Fighter& fighter) {
  auto& world = host.world;
  // Both kinds join by pointer to the stored ships instead of a copy, so neither the marches nor
  // the guest list may be changed while the fighter is in use.
  for (int pid : std::as_const(host).own<Guests>().players)
    if (auto* owner = world.find(pid))
      for (auto& march : std::as_const(*owner).own<Fleets>().marches)
        if (isGuest(*owner, march, host.pid))
          join(fighter,
               {.pid = pid, .name = owner->basic().strName, .player = owner, .troop = &troopOf(*owner, march)});
  for (auto& guest : host.own<Guests>().all)
    if (guest.isThere(host.now()))
      join(fighter, {.pid = guest.pid, .name = nameOf(world, guest.pid), .ships = &guest.ships});
}

/// Half of those who live within ten tiles send a fifth of a march, when there is time and room.
void callAllies(Player& player, int64_t seconds) {
  constexpr double near = 10, part = .2;
  constexpr int64_t stay = hour;
  enum { Comes = 1000 };
  auto& world = player.world;
  if (!player.basic().nGangID) return;
  auto& here = sky(world);
  Tile home(player.basic().nBasePos);
  int64_t room = player.basic().nYuanjunMax;
  // Fleets already standing there take up room, and each neighbour who is called below takes his
  // part of what remains.
  for (auto& guest : guestsOf(player)) room -= count(guest.ships);
  for (auto& n : here.neighbours({home, 2 * near, 2 * near}, player.now())) {
    auto ships = marchOf(n.level, part, n.pid);
    int64_t way = int64_t(neighboursSpeed * distance(n.tile, home));
    // The exact distance is checked here, as the search above goes by an area. A fleet must be
    // there before the time is up: with 600 seconds left, a way of 599 will do and one of 600
    // won't. The dice then drop about half of those who could come.
    if (distance(n.tile, home) > near || !areAllies(player, n) || way >= seconds || count(ships) > room ||
        here.dice(Comes, n.pid, player.now()) % 2)
      continue;
    room -= count(ships);
    // The countdown comes first because its id becomes that of the guest, by which GuestComes
    // finds the entry later.
    int id = player.start(GuestComes, 0, way).id;
    // The stay is counted from the end of the given seconds, not from the arrival, so early and
    // late helpers leave at the same time.
    player.own<Guests>().all.push_back({id, n.pid, ships, player.now() + way, player.now() + seconds + stay});
    stirWay(world, flightOf(player, player.own<Guests>().all.back()));
  }
}

void addVisitors(const World& world, int block, std::vector<RMap_Line>& lines) {
  for (auto& host : world.players())
    for (auto& guest : host.own<Guests>().all)
      if (auto flight = flightOf(host, guest); flight.crosses(block))
        lines.push_back(lineOf(world, flight, guest.pid, host.pid));
}

static Refusal sendGoods(Player& player, const CSTroopOutGiveResReq& request) {
  if (auto refusal = may(player, &Rights::trade)) return refusal;
  if (!player.bestLevel(Market)) return NeedsOtherLevel;
  // A transport takes up one of the player's fleet places, like other fleets that are out.
  if (int(player.data.stData.stTroop.vTroop.size()) >= player.basic().nTroopOutNum) return FleetsOut;
  March march{.task = Task::Trade, .target = pidAt(player.world, Tile(request.nTargetPos))};
  auto room = roomAt(player, march.target);
  if (!room.position) return NoAlly;
  march.flight.to = room.position;
  march.flight.kind = Flight::Gatherer;

  // Can be read without a check, as roomAt() gives a position only for a person it has found.
  int level = personOf(player.world, march.target)->level;
  int64_t weight = 0;
  auto goods = amounts(request.nCRYSTAL, request.nELEC, request.nGAS, request.nANTIMASTER);
  for (int resource : buildings::resources) {
    int64_t amount = goods[size_t(resource)];
    if (amount < 0) return InputOutOfRange;
    if (!amount) continue;
    // It is the receiver's level that has to be high enough for the resource, not the sender's.
    if (level < fleets::levelFor(resource)) return NeedsOtherLevel;
    weight += amount * fleets::weightOf(resource);
    march.load.push_back({resource, int32_t(amount)});
  }
  if (march.load.empty()) return BadInput;
  // The limit is on the weight, not on the number of pieces: 100 pieces with a weight of 5 count
  // as 500.
  if (weight > player.basic().nResGiveMax) return InputOutOfRange;
  // Paying comes after the other checks, so a refused request costs nothing.
  if (auto refusal = player.pay(goods)) return refusal;
  setOut(player, std::move(march), {});
  player.say(SCTroopOutGiveResResp{.nOk = 1});
  return Fine;
}

/// What its owner reads when a fleet that stands by somebody can no longer stay. Empty when it can.
static std::string whyNotStay(const Player& player, const March& march) {
  // The position differs from where the fleet went in three cases, told apart below: the host is
  // gone, he has moved, or he is no ally now.
  if (roomAt(player, march.target).position == march.flight.to) return "";
  auto host = personOf(player.world, march.target);
  if (!host) return texts::fleets::hostGone();
  bool isAlly = belongsTo(player, allianceOf(player.world, march.target));
  return isAlly ? texts::fleets::hostMoved(host->name) : texts::fleets::hostIsNoAlly(host->name);
}

static void endVisits(Player& player) {
  for (auto& march : std::as_const(player).own<Fleets>().marches) {
    if (march.task != Task::Reinforce || troopOf(player, march).nState != TROOP_STATE_GangGivenOver) continue;
    auto why = whyNotStay(player, march);
    if (why.empty()) continue;
    sendLetter(player, EMAIL_TYPE_UNION, why, {.content = texts::fleets::defendsNoMore()});
    // Stops after one, because leaveAlly() turns back a march of the very list this loop runs
    // over.
    return leaveAlly(player, *findMarch(player, march.flight.id));  // the next one with the next turn
  }
}

static const Rules rules{
    enters(showGuests),
    derives([](Player& player) {
      // Works in both directions: first the player's own fleets elsewhere, then the fleets of
      // others at his base. A visit is thus ended whichever of the two sides is looked at.
      endVisits(player);
      // A copy, since pids are erased from the set inside the loop.
      auto guests = std::as_const(player).own<Guests>().players;
      for (int pid : guests) {
        auto* owner = player.world.find(pid);
        if (owner) endVisits(*owner);
        auto stays = [&](auto& march) { return isGuest(*owner, march, player.pid); };
        // A missing owner is tested first, as stays() uses him. The pid goes only when none of his
        // marches stands here any more.
        if (!owner || std::ranges::none_of(std::as_const(*owner).own<Fleets>().marches, stays))
          player.own<Guests>().players.erase(pid);
      }
    }),
    ends(GuestComes,
         [](Player& player, const Countdown& comes) {
           // Copied before stop(), which ends the countdown this refers to. The id of this one is
           // that of the guest; the two later countdowns carry it in pos.
           int id = comes.id;
           player.stop(id);
           auto* guest = findGuest(player, id);
           if (!guest) return;
           player.start(GuestLeaves, id, guest->leaves - player.now());
           showGuests(player);
           showGuest(player, UnitChange::Added, id);
         }),
    ends(GuestLeaves,
         [](Player& player, const Countdown& leaves) {
           int id = leaves.pos;
           player.stop(leaves.id);
           leaveHost(player, id);
         }),
    ends(GuestHome,
         [](Player& player, const Countdown& home) {
           int id = home.pos;
           player.stop(home.id);
           std::erase_if(player.own<Guests>().all, [&](auto& guest) { return guest.id == id; });
         }),

    answers([](Player& player, const CSYuanJunInfoReq& request) {
      auto room = roomAt(player, request.nPid);
      if (!room.position) return NoAlly;
      // The number is capped for display, as the limit may have sunk below what is there: 500
      // ships with room for 300 are shown as 300 of 300.
      player.say(SCYuanJunInfoResp{
          .nCur = int32_t(std::min(room.taken, room.most)), .nMax = int32_t(room.most), .nPos = room.position});
      return Fine;
    }),
    answers([](Player& player, const CSGangMemSInfoReq& request) {
      auto person = personOf(player.world, request.pid);
      if (!person) return NoMember;
      player.say(SCGangMemSInfoResp{.nMainCityLv = person->level});
      return Fine;
    }),
    answers(sendGoods),
};

}  // namespace server
