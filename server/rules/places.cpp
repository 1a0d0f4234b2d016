/*
 * Settles where a player's Base stands: it tests tiles, draws a random free one, and moves the
 * Base on request. A move request names either a tile of the player's own choice or one close to
 * the leader of his alliance, which must lie within a reach worked out from the nearest free place
 * there. Both ways end in moveBase, the one function here that writes the new position and tells
 * the client. Another request merely asks where the leader lives and which place near him is free.
 */
#include "server/Places.h"

#include "common/Items.h"
#include "gen/protocol/map.h"
#include "gen/tables/map_born_Sheet1.h"
#include "server/Alliances.h"
#include "server/Parameters.h"
#include "server/Prices.h"
#include "server/Rules.h"
#include "server/StarMap.h"
#include "server/Warnings.h"

namespace server {

bool isFree(const World& world, int position) {
  return position >= 0 && sky(world).isFree(Tile(position), world.now());
}

// Draws a row of the area table, then a tile within its bounds, until one is free. Rows have equal
// chances whatever their size, so a tile in a small area comes up more often than one in a large
// area. The loop has no other exit: with no free tile in the table's areas it would not return.
int freePlace(World& world) {
  auto& areas = tables::map_born_Sheet1;
  for (;;) {  // a third of the map is free
    auto& area = *std::next(areas.begin(), world.random().whole(0, int(areas.size()) - 1));
    Tile tile(world.random().whole(area.Xmin, area.Xmax), world.random().whole(area.Ymin, area.Ymax));
    if (isFree(world, tile.position())) return tile.position();
  }
}

// The checks stand before the first write, so a refusal leaves the position as it was.
Refusal moveBase(Player& player, int position) {
  if (position < 0 || !Tile(position).isOnMap()) return BadPosition;
  if (!sky(player.world).isFree(Tile(position), player.now(), Tile(player.basic().nBasePos))) return PlaceTaken;
  if (!player.data.stData.stTroop.vTroop.empty()) return FleetsAway;  // they would not find home
  player.basic().nBasePos = position;
  warnNoMore(player);
  player.say(SCMoveCityResp{.nOK = 1, .nPos = position});
  return Fine;
}

/// The free place that is nearest to the leader of the player's alliance.
static Refusal findLeader(const Player& player, Tile& place, Tile& leader) {
  // The caller may read place only after Fine; leader is already filled when the search ends in
  // BadPosition.
  constexpr int reach = 100;
  if (!player.basic().nGangID) return HasNoAlliance;
  auto person = personOf(player.world, alliance(player.world, player.basic().nGangID).leader());
  if (!person) return BadInput;
  if (person->pid == player.pid) return IsLeader;
  leader = person->tile;
  auto& here = sky(player.world);
  // Walks square rings outward, from 2 to 99 tiles off, and takes the first free tile. Nearest
  // therefore means the smallest ring, not the shortest line: the corner (x - 2, y - 2) is tried
  // before (x, y - 2).
  for (int far = 2; far < reach; far++)
    for (int side = -far; side <= far; side++)
      for (Tile tile : {Tile(leader.x + side, leader.y - far), Tile(leader.x + side, leader.y + far),
                        Tile(leader.x - far, leader.y + side), Tile(leader.x + far, leader.y + side)})
        if (tile.isOnMap() && here.isFree(tile, player.now())) {
          place = tile;
          return Fine;
        }
  return BadPosition;
}

static Refusal moveToLeader(Player& player, int position) {
  Tile place, leader;
  if (auto refusal = findLeader(player, place, leader)) return refusal;
  // The place is searched anew, so the limit follows the map as it is now: once the tiles around
  // the leader fill up, place lies farther out and the reach is worked out from that greater
  // distance.
  if (position < 0 || distance(Tile(position), leader) > utils::leaderReach(distance(place, leader)))
    return BadPosition;
  if (auto refusal = takeOrBuy(player, items::AllianceRelocation)) return refusal;
  return moveBase(player, position);
}

static const Rules rules{
    answers([](Player& player, const CSGangBossPosReq&) {
      Tile place, leader;
      if (auto refusal = findLeader(player, place, leader)) return refusal;
      player.say(SCGangBossPosResp{.nPos = place.position(), .nBossPos = leader.position()});
      return Fine;
    }),
    answers([](Player& player, const CSMoveCityReq& request) {
      if (request.bGang) return moveToLeader(player, request.nPos);
      if (auto refusal = takeOrPay(player, items::BaseRelocation, utils::getParaValue(RelocationPrice))) return refusal;
      return moveBase(player, request.nPos);
    }),
};

}  // namespace server
