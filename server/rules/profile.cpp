/*
 * Answers searches for players and requests to look at a commander, whether he is a real player or
 * a neighbor run by the server. A request names an id or a position; a position is first turned
 * into the id of whoever lives or gathers there. Real players get lines computed from their power
 * and deed counters, and the player himself also sees his own effects. Neighbors have no such
 * counters, so their lines are derived from a few values of theirs and sent in the same message.
 * The lines of deeds also feed the statistics that are reported to the client as changes.
 */
#include <cmath>

#include "common/Changes.h"
#include "common/Deeds.h"
#include "common/Names.h"
#include "common/Sums.h"
#include "common/Zones.h"
#include "gen/protocol/alliance.h"
#include "gen/protocol/commander.h"
#include "gen/tables/characterInfo_characterInfo.h"
#include "gen/tables/commander_lv_Sheet1.h"
#include "gen/tables/map_monster_map_monster.h"
#include "server/Alliances.h"
#include "server/Buildings.h"
#include "server/Fights.h"
#include "server/Places.h"
#include "server/Power.h"
#include "server/Rules.h"

namespace server {

/// What players may know about themselves and about others.

static CommanderAttrItem line(int id, int64_t value) { return {.nExclID = id, .nValue = onWire(value)}; }

/// Rows of characterInfo that everybody may see. Attacks and defenses are fights of commanders, combats are all fights.
static std::vector<CommanderAttrItem> deedsOf(const Player& player) {
  auto might = power(player);
  int64_t aliens = 0;  // a fleet of them counts as many
  // Wins are counted per alien level. Each is multiplied by the number of aliens in that level's
  // row, so 3 wins over fleets of 20 count as 60; a level without a row adds nothing.
  for (auto& [level, wins] : player.own<Fleets>().wins)
    if (auto* row = tables::map_monster_map_monster.find(fleets::alienRow(level)))
      aliens += int64_t(row->map_monsterNum) * wins;
  // Defending a point counts as held just like defending the Base. The sums below add fights
  // against aliens and battles, so 7001 can be larger than 7003 and 7005 together.
  int64_t won = deeds(player, Deed::WonAttack), held = deeds(player, Deed::HeldBase) + deeds(player, Deed::HeldPoint);
  int64_t failed = deeds(player, Deed::LostAttack);
  int64_t victories = won + held + deeds(player, Deed::BeatAliens) + deeds(player, Deed::WonBattle);
  int64_t defeats =
      failed + deeds(player, Deed::LostDefense) + deeds(player, Deed::LostToAliens) + deeds(player, Deed::LostBattle);
  // The ids must match the rows of characterInfo. 7006 is the share of victories in thousandths: 3
  // victories and 1 defeat give 750. Without a fight the divisor is raised to 1 and the share is
  // 0.
  return {line(6001, might.all()),
          line(6002, might.commander),
          line(6003, might.ships),
          line(6004, might.buildings),
          line(6005, might.research),
          line(6006, might.traps),
          line(6008, aliens),
          line(7001, victories),
          line(7002, defeats),
          line(7003, won),
          line(7004, failed),
          line(7005, held),
          line(7006, 1000 * victories / std::max<int64_t>(1, victories + defeats)),
          line(7007, deeds(player, Deed::Scouted)),
          line(7008, player.data.stData.stBasic.nKillEnemy),
          line(7009, deeds(player, Deed::LostShips)),
          line(7010, deeds(player, Deed::RepairedShips))};
}

// Goes by the same lines as the commander's page, so both show equal numbers. Rows that statistics
// does not list are passed over, and one listed under several types is noted for each.
void tellDeeds(const Player& player) {
  for (auto& [id, value] : deedsOf(player))
    for (auto& [type, row] : changes::statistics)
      if (row == id) player.note(type, 0, value);
}

/// What speeds the player's own work up; a row's number is that of its effect.
static void addEffects(const Player& player, std::vector<CommanderAttrItem>& lines) {
  // Ids above this are not effects, among them the deeds from 6001 on, and must not be passed to
  // effect().
  constexpr int lastOwn = 4999;
  // The size of a march is the exception: it is read from the stored limit instead of being looked
  // up as an effect.
  for (auto& row : tables::characterInfo_characterInfo)
    if (row.id <= lastOwn)
      lines.push_back(
          line(row.id, row.id == MarchSize ? player.data.stData.stBasic.nFMUnitLimit : player.effect(row.id)));
}

/// Who lives at a position, or gathers there.
static int ownerOf(const World& world, int position) {
  // A resident comes before a gatherer, and 0 means that nobody was found.
  Tile tile(position);
  if (auto* player = playerAt(world, tile)) return player->pid;
  auto& here = sky(world);
  if (auto n = here.neighbourAt(tile, world.now())) return n->pid;
  auto thing = here.thingAt(tile, world.now());
  int owner = 0;
  // Called for the owner it writes through the last argument; the fleet it returns is not needed.
  // If it sets none, owner stays 0.
  if (thing) fleetAt(world, *thing, owner);
  return owner;
}

static Refusal showNeighbour(const Player& reader, int pid) {
  // The id carries the zone: were zoneIds 1000, 3042 would be neighbor 42 of zone 3. Zone 0 is the
  // reader's own sky.
  int zone = pid / zoneIds;
  auto here = zone ? farSky(reader.world, zone) : sky(reader.world);
  auto n = here.neighbour(pid % zoneIds, reader.now());
  if (!n) return UnknownUser;
  int level = commanderLevelOf(*n);
  auto* row = tables::commander_lv_Sheet1.find(level);
  // Without a row for the level the bar gets a maximum of 1, not 0, so it never has an empty
  // range.
  int most = row ? row->lv_exp : 1;
  // Victories are estimated from the kills by their square root: 400 aliens killed are shown as 20
  // victories.
  auto won = int64_t(std::sqrt(alienKillsOf(*n)));  // their fleets grow with who beats them
  // Neighbors of other zones are shown without an alliance. The experience is a share of the
  // level's maximum: 0.25 of 2000 becomes 500.
  reader.say(SCOtherCommanderInfoResp{.strName = nameOf(here, *n),
                                      .pid = pid,
                                      .nGangId = zone ? 0 : allianceOf(reader.world, *n),
                                      .nIconID = portraitOf(here, *n),
                                      .nLevel = level,
                                      .nExp = int32_t(most * experienceOf(*n)),
                                      .nExpMax = most,
                                      .attrs = {.vAttr = {line(6001, powerOf(*n)), line(6008, alienKillsOf(*n)),
                                                          line(7001, won), line(7008, killsOf(*n))}}});
  return Fine;
}

/// The name, or a part of it; players first.
static PlayerSearchResult search(const Player& reader, const std::string& text, size_t most) {
  PlayerSearchResult found;
  // Compares in lower case, with the wanted text lowered once. It also refuses everything once the
  // list is full, so the loops need no limit of their own.
  auto fits = [&, wanted = utils::lowered(text)](const std::string& name) {
    return found.vResult.size() < most && utils::lowered(name).find(wanted) != name.npos;
  };
  // Players are gone through before neighbors and fill the list first: with 10 wanted and 8
  // players fitting, 2 neighbors can follow.
  for (auto& player : reader.world.players())
    if (auto& basic = player.basic(); fits(basic.strName))
      found.vResult.push_back({.pid = player.pid, .nFP = basic.nFP, .nIcon = basic.nIconID, .strName = basic.strName});
  auto& here = sky(reader.world);
  for (auto& n : here.neighbours(reader.now()))
    if (auto name = nameOf(here, n); fits(name))
      found.vResult.push_back(
          {.pid = n.pid, .nFP = int32_t(powerOf(n)), .nIcon = portraitOf(here, n), .strName = name});
  return found;
}

static const Rules rules{
    answers([](Player& player, const CSSearchPlayerReq& request) {
      // An empty text is part of any name and would match everybody.
      if (request.strName.empty()) return BadInput;
      if (request.nSearchCnt < 1 || request.nSearchCnt > GANG_SEARCH_RESULT_NUM) return InputOutOfRange;
      player.say(SCSearchPlayerResp{.list = search(player, request.strName, size_t(request.nSearchCnt))});
      return Fine;
    }),
    answers([](Player& player, const CSCheckCommanderInfoReq& request) {
      // An id goes before the position, which is looked at when pid is 0.
      int pid = request.pid ? request.pid : ownerOf(player.world, request.nResPos);
      if (!pid) return Gone;
      auto* other = std::as_const(player.world).find(pid);
      // Ids that belong to no real player are tried as neighbors, which ends in UnknownUser if
      // there is none either.
      if (!other) return showNeighbour(player, pid);
      auto& basic = other->data.stData.stBasic;
      auto& level = other->data.stData.stLevelup.vItem[LEVEUP_TYPE_LEVEL];
      auto lines = deedsOf(*other);
      // Others see the deeds but not the effects, which would give away how far a player's
      // research and buildings help him.
      if (other == &player) addEffects(player, lines);
      player.say(SCOtherCommanderInfoResp{.strName = basic.strName,
                                          .pid = other->pid,
                                          .nGangId = basic.nGangID,
                                          .nIconID = basic.nIconID,
                                          .nLevel = level.nLevel,
                                          .nExp = level.nValue,
                                          .nExpMax = level.nMax,
                                          .attrs = {.vAttr = std::move(lines)}});
      return Fine;
    }),
};

}  // namespace server
