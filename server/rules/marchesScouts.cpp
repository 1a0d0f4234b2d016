/*
 * Sends scouts to a base or to a fleet that gathers, and mails the player what they saw. The
 * request picks the target and sets the march out; on arrival reachToScout looks at the point or
 * the base, depending on march.slot. What is there, of a player or a neighbour, is first gathered
 * whole in a Sight, and reportOf then cuts it down to what the Radar Station allows. The functions
 * that look return an empty text when a report went out, or else the reason why not, and the scout
 * turns back in both cases.
 */
#include "common/Deeds.h"
#include "common/Scouting.h"
#include "gen/protocol/mail.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "gen/texts/fleets.h"
#include "server/Buffs.h"
#include "server/Buildings.h"
#include "server/Fights.h"
#include "server/Mail.h"
#include "server/Parameters.h"
#include "server/Rules.h"
#include "server/Warnings.h"

namespace server {

/// Scouts: what they tell grows with the Radar Station, as the descriptions of its levels say.

namespace {

// Looked up in vBuf of the scouted player: the first stops the report altogether, the second
// doubles the ships that a low station counts.
constexpr int jammer = 5, disguise = 6;  // buffs

// What there is to see, before the station's level limits it. A fullWall of 0 also marks a fleet
// away from a base, and reportOf then ends after the ships.
struct Sight {
  Fighter base;
  Amounts stock{}, uncollected{};
  int64_t wall = 0, fullWall = 0;  // none around a fleet that gathers
  bool isDisguised = false;
};

// Presence in the list is enough; no end time is looked at here.
bool has(const Player& player, int buff) {
  auto& buffs = player.data.stData.stCityBuf.vBuf;
  return std::ranges::find(buffs, buff, &CityBuffItem::nID) != buffs.end();
}

// Ships and traps share one map, so each call picks one of the two kinds. With a factor of 2, 150
// of a ship are listed as 300.
EMailForce listOf(int section, const Ships& ships, bool traps, int factor = 1) {
  EMailForce force{.id = section};
  for (auto& [id, number] : ships)
    if (isTrap(id) == traps) force.vTeam.push_back({id, number * factor});
  return force;
}

int32_t total(const EMailForce& force) {
  int32_t all = 0;
  for (auto& unit : force.vTeam) all += unit.nValue;
  return all;
}

EmailDetectPara reportOf(const Player& player, const Sight& sight) {
  int station = player.bestLevel(RadarStation);
  auto& base = sight.base;
  EmailDetectPara report{.subType = EMAIL_SUB_TYPE_DETECT,
                         .time = int32_t(player.now()),
                         .nSuc = 1,
                         .x = base.tile.x,
                         .y = base.tile.y,
                         .playerName = base.name,
                         .icon = base.icon};
  auto& figures = report.vProperty.vProperty;
  auto& forces = report.vforces.vForces;
  // Besides answering, this leaves a note for a section out of reach: the level it takes, under an
  // id moved by scouting::unseen. Ask once for each section, or the note comes twice.
  auto sees = [&](int section, int level) {
    if (station < level) figures.push_back({.id = scouting::unseen + section, .value = level});
    return station >= level;
  };
  // The figure is added up from the list just made, so a disguise changes both alike.
  auto count = [&](int section, const Ships& ships, bool traps, int factor = 1) {
    forces.push_back(listOf(section, ships, traps, factor));
    figures.push_back({.id = section, .value = total(forces.back())});
  };
  if (sees(scouting::Fleets, radar::Fleets))
    count(scouting::Fleets, ownShips(base), false, sight.isDisguised && station < radar::Disguised ? 2 : 1);
  // Has to stand before the other sections, since asking sees() for them would note levels for
  // things that are not there.
  if (!sight.fullWall) return report;  // a fleet that gathers has nothing else
  if (sees(scouting::Wall, radar::Wall)) {
    figures.push_back({.id = scouting::Wall, .value = int32_t(sight.wall)});
    figures.push_back({.id = scouting::FullWall, .value = int32_t(sight.fullWall)});
  }
  if (sees(scouting::Resources, radar::Resources))
    for (int resource = 0; resource < GAME_RESOURCE_TYPE_RMB; resource++)
      report.resData.vResUnit.push_back(
          {.id = resource, .had = int32_t(sight.stock[resource]), .unCollect = int32_t(sight.uncollected[resource])});
  // Ships of the same kind are merged: 30 from one ally and 20 from another become one entry of
  // 50, without telling whose they are.
  if (sees(scouting::Reinforcements, radar::Reinforcements)) {
    Ships guests;
    for (auto& ally : base.allies)
      for (auto& [id, number] : ally.brought) guests[id] += number;
    count(scouting::Reinforcements, guests, false);
  }
  // Traps are kept among the ships of the base. Turrets come with the same station level but have
  // a list of their own, with the level in place of a number, and no figure.
  if (sees(scouting::Facilities, radar::Facilities)) {
    count(scouting::Facilities, base.side.ships, true);
    forces.push_back({.id = scouting::Turrets});
    for (int level : base.turrets) forces.back().vTeam.push_back({0, level});
  }
  return report;
}

}  // namespace

static Sight look(Player& other) {
  Sight sight{.base = defenderOf(other), .isDisguised = has(other, disguise)};
  for (int resource = 0; resource < GAME_RESOURCE_TYPE_RMB; resource++) sight.stock[resource] = other.has(resource);
  // Several mines of one resource add up: stores of 300 and 200 show as 500 uncollected.
  for (auto& mine : other.data.stData.stBuInfo.stRes.vItem)
    sight.uncollected[resourceOf(other.typeAt(mine.nPos))] += stored(other, mine);
  auto& wall = other.data.stData.stWallStatusInfo;
  sight.wall = wall.nDefValue, sight.fullWall = wall.nMaxDefValue;
  return sight;
}

// A neighbour's wall is shown whole, his uncollected amounts stay 0 and he is not disguised.
static Sight look(const World& world, const Neighbour& n) {
  Sight sight{.base = fighterOf(world, n, homeOf(n.level, atHome(n), n.pid)), .stock = stockOf(world, n)};
  sight.wall = sight.fullWall = wallOf(n.level, n.pid);
  return sight;
}

// The whole report travels as JSON in the text of the mail. lookAtBase parses that text again to
// find older warnings, so both have to keep the same form.
static void send(Player& player, const EmailDetectPara& report) {
  sendMail(player, {.nType = EMAIL_TYPE_FIGHT,
                    .sender = report.playerName,
                    .title = texts::fleets::scoutReport(),
                    .text = toJson(report),
                    .nIconID = report.icon});
}

/// What gathers at a point. These two tell what has kept the scout from seeing anything.
static std::string lookAtPoint(Player& player, const March& march) {
  // Only the slot was kept at departure. What is there is looked up anew, as the fleet may have
  // left while the scout was flying.
  auto& here = sky(player.world);
  auto thing = here.thingIn(march.slot, player.now());
  int owner = 0;
  auto ships = thing ? fleetAt(player.world, *thing, owner) : std::nullopt;
  if (!ships || owner == player.pid) return texts::fleets::gathererGone();
  Sight sight{.base = {.tile = thing->tile, .side = {.ships = *ships}}};
  if (auto* other = std::as_const(player.world).find(owner))
    sight.base.name = other->basic().strName, sight.base.icon = other->basic().nIconID;
  else if (auto n = here.neighbour(owner, player.now()))
    sight.base.name = nameOf(here, *n), sight.base.icon = portraitOf(here, *n);
  send(player, reportOf(player, sight));
  return "";
}

static std::string lookAtBase(Player& player, const March& march) {
  auto& world = player.world;
  if (auto obstacle = obstacleAt(world, player.basic().nGangID, march.target, march.flight); !obstacle.empty())
    return obstacle;
  auto* other = world.find(march.target);
  if (!other) {
    send(player, reportOf(player, look(world, *sky(world).neighbour(march.target, world.now()))));
    return "";
  }
  // Returns before the warning below, so the owner of a jammed base gets no mail about this scout.
  if (has(*other, jammer)) return texts::fleets::baseJammed();
  send(player, reportOf(player, look(*other)));
  Tile from(player.basic().nBasePos);
  // Has to come before the new warning is sent, which would match as well. Mails are told apart by
  // the scout's name and the subtype in their text; one whose text cannot be parsed stays.
  removeMails(*other, [&](const EMail& mail) {  // the newest tells all: hundreds would push out what he has to read
    if (mail.nType != EMAIL_TYPE_FIGHT || mail.sender != player.basic().strName) return false;
    auto report = fromJson<EmailDetectPara>(mail.text);
    return report && report->subType == EMAIL_SUB_TYPE_BEDETECT;
  });
  send(*other, {.subType = EMAIL_SUB_TYPE_BEDETECT,
                .time = int32_t(player.now()),
                .x = from.x,
                .y = from.y,
                .playerName = player.basic().strName,
                .icon = player.basic().nIconID});
  return "";
}

// The deed counts on arrival, whether or not there was something to see.
void reachToScout(Player& player, March& march) {
  player.did(Deed::Scouted, 0);
  tellDeeds(player);
  auto obstacle = march.slot >= 0 ? lookAtPoint(player, march) : lookAtBase(player, march);
  if (!obstacle.empty()) tellObstacle(player, march.flight, texts::fleets::scoutedNothing(), obstacle);
  turnBack(player, march);
}

static const Rules rules{
    answers([](Player& player, const CSDetectReq& request) {
      Tile tile(request.nTargetPos);
      if (!tile.isOnMap()) return NotOnMap;
      // A scout takes up a place among the fleets: with three allowed and three out, it is
      // refused.
      if (int(player.data.stData.stTroop.vTroop.size()) >= player.basic().nTroopOutNum) return FleetsOut;
      March march;
      int owner = 0;
      auto thing = sky(player.world).thingAt(tile, player.now());
      // A point is a target only while somebody else gathers there. Otherwise the tile is handed
      // to aimAtBase, which may refuse it.
      if (thing && fleetAt(player.world, *thing, owner) && owner != player.pid) {
        march.slot = thing->slot;
        march.flight.to = thing->tile.position();
        march.flight.toKind = RMAP_ITEM_TYPE_Resource;
      } else if (auto refusal = aimAtBase(player, tile, march)) return refusal;
      march.task = Task::Scout;
      march.energy = 0;
      march.flight.kind = Flight::Scout;
      march.flight.fight = Flight::None;
      // A slot below 0 means a base. Looking at a fleet that gathers leaves the player's shield
      // up.
      if (march.slot < 0) dropShield(player);
      setOut(player, std::move(march), {});
      player.say(SCDetectResp{.nOK = 1});
      return Fine;
    }),
};

}  // namespace server
