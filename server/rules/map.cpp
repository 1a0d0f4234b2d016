/*
 * Puts together what a player sees of the star map, block by block, and keeps the record of what
 * happened at its points. A map request is split into blocks; see() gathers things, players,
 * neighbours and flights for each, keepNear cuts them to the region, and world.look notes which
 * blocks the client watches. Whoever changes a point or a flight stirs its blocks. Other zones are
 * the same sky with another seed, to look at only.
 */
#include "gen/protocol/map.h"
#include "common/Texts.h"
#include "common/Zones.h"
#include "gen/protocol/session.h"
#include "gen/tables/base_appearance_base_appearance.h"
#include "server/Alliances.h"
#include "server/Places.h"
#include "server/Rules.h"
#include "server/Warnings.h"

namespace server {

/// What players see of the star map.

static constexpr int zones = 9;

namespace {
// The zone that is being looked at, which need not be the player's own. Coming back and leaving
// the map both reset it.
struct View {
  static constexpr auto name = "view";
  int zone = ownZone;
  void fields(Fields& f) { f("zone", zone); }
};
}  // namespace

const Sky& sky(const World& world) {
  auto& sky = world.own<Sky>();
  // Built anew on each call from where the players are now. The reference leads to the world's one
  // Sky, so a later call changes what an earlier caller holds.
  sky.homes.clear();
  for (auto& player : world.players())
    if (int base = player.basic().nBasePos) {
      // One step for every four levels from 8: level 12 gives 1, level 20 gives 3, and from 28 on
      // it stays at 5. Lower levels give 0.
      int riches = std::clamp((player.baseLevel() - 8) / 4, 0, 5);  // a fleet's load grows as well
      sky.homes.push_back({Tile(base), player.own<Fleets>().shift(), riches});
    }
  return sky;
}

const Player* playerAt(const World& world, Tile tile) {
  // A position of 0 means no base and has to be skipped, or it would be taken for a tile. Any tile
  // that the base covers finds its player.
  for (auto& player : world.players())
    if (player.basic().nBasePos && Tile(player.basic().nBasePos).coversAsFour(tile)) return &player;
  return nullptr;
}

Spot& touchSpot(World& world, const Thing& thing) {
  auto& spots = world.own<Sky>().spots;
  // Old spots are swept out first, before a reference is taken, so the one returned holds until
  // the next sweep.
  std::erase_if(spots, [&](auto& entry) { return entry.second.until <= world.now(); });
  auto& spot = spots[thing.slot];
  // A slot is used again by other things. A changed position means that what was left, and who was
  // there, belonged to the thing before.
  if (spot.position != thing.tile.position()) spot.left = spot.player = 0;  // something new has come
  spot.position = thing.tile.position();
  spot.id = thing.id;
  spot.beaten = false;
  constexpr int64_t least = 60;  // seconds: whoever has just arrived still finds it
  // Takes the latest of the three, so a touch never shortens a spot's life: a thing that renews in
  // 20 seconds still stays for 60.
  spot.gone = spot.until = std::max({spot.until, thing.renews, world.now() + least});
  world.stir(Sky::blockOf(thing.tile));
  return spot;
}

void clearSpot(World& world, const Thing& thing, int64_t seconds, int64_t pause) {
  // First the usual touch, which also stirs the block; then the values it has set for a living
  // thing are overwritten, so the order matters.
  auto& spot = touchSpot(world, thing);
  spot.left = spot.player = 0;
  spot.beaten = true;
  spot.again++;
  spot.gone = world.now() + seconds;
  spot.next = world.now() + pause;
  // The record outlives the thing by at least a second. With seconds = 5 and renewal in 100, the
  // thing is gone after 5 but its record stays for 100, so the slot is still known as beaten.
  spot.until = std::max(thing.renews, spot.gone + 1);
}

void stirWay(World& world, const Flight& flight) {
  Tile a(flight.from), b(flight.to);
  constexpr int side = Sky::blockSide;
  // Goes through the rectangle of blocks between both ends and stirs those that the flight
  // crosses: from column 2, row 1 to column 4, row 3 nine are tested. min and max are needed since
  // a flight may go in any direction.
  for (int y = std::min(a.y, b.y) / side; y <= std::max(a.y, b.y) / side; y++)
    for (int x = std::min(a.x, b.x) / side; x <= std::max(a.x, b.x) / side; x++)
      if (int block = y * Sky::blocks + x; flight.crosses(block)) world.stir(block);
}

void stirFleets(const Player& player) {
  for (auto& march : player.own<Fleets>().marches)
    if (march.flight.rests) player.world.stir(Sky::blockOf(Tile(march.flight.to)));
    else stirWay(player.world, march.flight);
}

// Alliance fields stay empty here; addNeighbours fills them in, and seeFar leaves them so.
static RMap_Ship record(const Sky& sky, const Neighbour& n, const std::string& flag) {
  return {.nPos = n.tile.position(),
          .nID = n.pid,
          .nLevel = n.level,
          .nWaiguan = n.level,
          .nStatus = 10 * n.shielded,
          .sName = nameOf(sky, n),
          .country = flagOf(sky, n, flag)};
}

// Alliance 0 means none and is not looked up.
static std::string tagOf(const World& world, int id) { return id ? alliance(world, id).tag : ""; }
static int badgeOf(const World& world, int id) { return id ? alliance(world, id).badge : 0; }

static RMap_Ship record(const Player& player) {
  auto& basic = player.basic();
  // The shield is asked for anew and only the ones digit, the fire, is taken from nShipStatus: a
  // stored 11 whose shield has just ended shows 1.
  return {.nPos = basic.nBasePos,
          .nID = player.pid,
          .nLevel = player.baseLevel(),
          .nWaiguan = basic.nWaiguan,
          .nStatus = 10 * isShielded(player) + basic.nShipStatus % 10,
          .nGangID = basic.nGangID,
          .sGangName = tagOf(player.world, basic.nGangID),
          .nIcon = badgeOf(player.world, basic.nGangID),
          .sName = basic.strName,
          .country = basic.country};
}

RMap_Line lineOf(const World& world, const Flight& flight, int owner, int target) {
  auto line = flight.line(world.now());
  auto* player = world.find(owner);
  // An owner who is no player is sought among the neighbours; if he is neither, the line has no
  // name.
  auto n = player ? std::nullopt : sky(world).neighbour(owner, world.now());
  line.sName = player ? player->basic().strName : n ? nameOf(sky(world), *n) : "";
  line.nSrcGang = allianceOf(world, owner);
  line.sGangShortName = tagOf(world, line.nSrcGang);
  // On the way back a flight no longer aims at anybody, so the target's alliance is left out.
  if (target && !flight.back) line.nDestGang = allianceOf(world, target);
  return line;
}

static void addThings(const std::vector<Thing>& things, RMap_LoadInfo& all) {
  for (auto& thing : things)
    if (thing.kind == Thing::Aliens) all.vMons.push_back({.nPos = thing.tile.position(), .nID = thing.id});
    else all.vRes.push_back({.nPos = thing.tile.position(), .nID = thing.id});
}

/// Of whoever gathers at a point.
static void addName(const World& world, Tile point, const std::string& name, int alliance, RMap_LoadInfo& all) {
  // Finds only points that are listed already, so addThings has to come first. A point in another
  // block is passed over.
  auto found = std::ranges::find(all.vRes, point.position(), &RMap_Res::nPos);
  if (found != all.vRes.end())
    found->sName = name, found->nGangID = alliance, found->sGangShortName = tagOf(world, alliance);
}

static void addPlayers(const World& world, int block, RMap_LoadInfo& all) {
  for (auto& player : world.players()) {
    auto& basic = player.basic();
    if (basic.nBasePos && Sky::blockOf(Tile(basic.nBasePos)) == block) all.vShip.push_back(record(player));
    // A fleet that mines is shown as a name at its point and not as a line; others are shown as
    // lines in each block they cross.
    for (auto& march : player.own<Fleets>().marches)
      if (troopOf(player, march).nState == TROOP_STATE_MINE)
        addName(world, Tile(march.flight.to), basic.strName, basic.nGangID, all);
      else if (march.flight.crosses(block))
        all.vLine.push_back(lineOf(world, march.flight, player.pid, targetOf(player, march)));
  }
}

static void addNeighbours(const World& world, int block, RMap_LoadInfo& all) {
  auto& here = sky(world);
  int64_t now = world.now();
  // Neighbours have no country of their own here, so they are offered that of the first player who
  // has one.
  std::string flag;  // of a player
  for (auto& player : world.players())
    if (flag.empty()) flag = player.basic().country;
  // A copy, since its shield is overwritten with what holds at this moment.
  for (auto n : here.neighbours(block, now)) {
    n.shielded = isShielded(world, n);
    all.vShip.push_back(record(here, n, flag));
    auto& ship = all.vShip.back();
    ship.nGangID = allianceOf(world, n);
    ship.sGangName = tagOf(world, ship.nGangID);
    ship.nIcon = badgeOf(world, ship.nGangID);
    auto outing = outingOf(world, n);  // never leaves the block
    if (!outing) continue;
    if (n.day == Neighbour::Gathers && outing->isThere(now))
      addName(world, outing->target.tile, ship.sName, ship.nGangID, all);
    if (!outing->flies) continue;
    all.vLine.push_back(outing->flight.line(now));
    all.vLine.back().nSrcGang = ship.nGangID;
    all.vLine.back().sGangShortName = ship.sGangName;
    all.vLine.back().sName = ship.sName;
  }
}

/// All that stands in a block of the map, and what flies through it.
static RMap_LoadInfo see(const World& world, int block) {
  RMap_LoadInfo all;
  // Has to stay first: the players and neighbours after it write their names onto the resources
  // listed here.
  addThings(sky(world).things(block, world.now()), all);
  addPlayers(world, block, all);
  addNeighbours(world, block, all);
  addRaids(world, block, all.vLine);
  addRallies(world, block, all.vLine);
  addVisitors(world, block, all.vLine);
  return all;
}

/// The same map with another seed, and nobody who plays.
Sky farSky(const World& world, int zone) { return {.seed = sky(world).seed + zone}; }

Sky skyInView(const Player& player) {
  int zone = player.own<View>().zone;
  // Returns a copy either way, so the caller's sky does not change with later calls.
  return zone == ownZone ? sky(player.world) : farSky(player.world, zone);
}

static RMap_LoadInfo seeFar(const World& world, int zone, int block) {
  auto far = farSky(world, zone);
  RMap_LoadInfo all;
  addThings(far.things(block, world.now()), all);
  for (auto& n : far.neighbours(block, world.now())) {
    all.vShip.push_back(record(far, n, ""));
    // Moves ids into a range of their own zone: 57 seen in zone 2 becomes 57 + 2 * zoneIds, and so
    // does not meet 57 at home.
    all.vShip.back().nID += zone * zoneIds;
  }
  return all;
}

static void keepNear(const Region& region, RMap_LoadInfo& part, RMap_LoadInfo& all) {
  // Blocks reach beyond the region asked for, so what stands outside it is dropped. What is kept
  // is moved out of part, which is spent afterwards.
  auto add = [&](auto& from, auto& to) {
    for (auto& one : from)
      if (region.holds(Tile(one.nPos))) to.push_back(std::move(one));
  };
  add(part.vMons, all.vMons), add(part.vRes, all.vRes), add(part.vShip, all.vShip);
  // A long flight turns up in every block it crosses and is taken once, by its id. Lines are not
  // cut to the region, as they may pass through it with both ends outside.
  for (auto& line : part.vLine)
    if (std::ranges::find(all.vLine, line.nID, &RMap_Line::nID) == all.vLine.end())
      all.vLine.push_back(std::move(line));
}

static const Rules rules{
    sees(see),
    begins("star map",
           [](Player& player) {
             auto& sky = player.world.own<Sky>();
             // The first player to begin draws the seed for the whole world; 0 means that none has
             // been drawn yet.
             if (!sky.seed) sky.seed = player.world.random().whole(1, INT32_MAX);
             player.basic().nBasePos = 0;  // also who has played before had no neighbours there
             // The call rebuilds the homes, and with the position just set to 0 this player is not
             // among them. The local sky hides the function, hence server::.
             player.basic().nBasePos = server::sky(player.world).birthplace(player.now()).position();
           }),
    comes([](Player& player) { player.own<View>().zone = ownZone; }),
    enters([](Player& player) { player.world.look(player, {}); }),  // whoever is only back after a break looks on
    derives([](Player& player) {
      auto* look = tables::base_appearance_base_appearance.find(player.baseLevel());
      // A level without a row of its own keeps the look from before.
      if (look) player.basic().nWaiguan = look->id;
    }),

    answers([](Player& player, const CSLoadRMapReq& request) {
      Region region{Tile(request.nPos)};
      if (!region.middle.isOnMap()) return NotOnMap;
      auto& world = player.world;
      int zone = std::as_const(player).own<View>().zone;
      auto blocks = Sky::blocksOf(region);
      SCLoadRMapResp all;
      for (int block : blocks) {
        auto part = zone == ownZone ? see(world, block) : seeFar(world, zone, block);
        keepNear(region, part, all.stInfo);
      }
      // Only blocks of the own zone are watched. Another zone gives an empty list, or changes at
      // home would be sent to somebody looking elsewhere.
      world.look(player, zone == ownZone ? blocks : std::vector<int>());
      player.say(std::move(all));
      return Fine;
    }),
    answers([](Player& player, const CSLeaveRMap&) {
      player.own<View>().zone = ownZone;
      player.world.look(player, {});
      return Fine;
    }),
    answers([](Player& player, const CSServerListReq&) {
      auto& country = player.basic().country;
      // Packs a two-letter code into one number: "DE" is 68 * 256 + 69 = 17477. Anything of
      // another length gives 0.
      int letters = country.size() == 2 ? country[0] << 8 | country[1] : 0;
      SCServerListResp list{.stList = {.nMyID = ownZone}};
      for (int zone = ownZone; zone <= zones; zone++)
        list.stList.vItem.push_back(
            {.ID = zone, .sName = texts::fill(parameterText(ZoneName), {zone}), .nCountry = letters});
      player.say(std::move(list));
      return Fine;
    }),
    answers([](Player& player, const CSEnterServerReq& request) {
      if (request.nID < ownZone || request.nID > zones) return BadInput;
      // Changes only the view: the base stays where it is, and the next map request shows the
      // other zone.
      player.own<View>().zone = request.nID;
      player.say(SCEnterServerResp{.nOk = 1});
      return Fine;
    }),
};

}  // namespace server
