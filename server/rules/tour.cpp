#include "common/battle/Ship.h"
#include "gen/protocol/commander.h"
#include "gen/protocol/map.h"
#include "gen/tables/map_monster_map_monster_appearence.h"
#include "gen/tables/map_resource_data.h"
#include "server/Fights.h"
#include "server/Rules.h"

namespace server {

/// What the guided tour needs of the world: a mine that waits for the player, and the aliens of its battles.

static constexpr int gathers = 12, alarm = 15, fought = 18;  // the guides that need them

namespace {
struct Tour {
  static constexpr auto name = "tour";
  int mine = 0;  // its position
  void fields(Fields& f) { f("mine", mine); }
};
}  // namespace

bool isKept(const World& world, const Thing& thing, const Player& from) {
  return std::ranges::any_of(world.players(), [&](auto& other) {
    return &other != &from && other.basic().nGuideID2 <= gathers &&
           other.template own<Tour>().mine == thing.tile.position();
  });
}

static int levelOf(const Thing& point) { return tables::map_resource_data.find(point.id)->mapres_lv; }

/// The nearest of the lowest level where nobody gathers. It stays for the hour that the tour may take, and has so
/// little left that the only fleet is home again when the tour ends.
static Refusal keepMine(Player& player) {
  constexpr int left = 1000;
  Tile home(player.basic().nBasePos);
  auto& here = sky(player.world);
  auto mines = here.things({home}, player.now());
  std::erase_if(mines, [&](const Thing& thing) {
    if (thing.kind != Thing::Resource) return true;
    auto* row = tables::map_resource_data.find(thing.id);
    auto spot = here.spots.find(thing.slot);
    return row->mapres_type != GAME_RESOURCE_TYPE_CRYSTAL || (spot != here.spots.end() && spot->second.player) ||
           gathererAt(player.world, thing) || isKept(player.world, thing, player);
  });
  if (mines.empty()) return NotFound;
  auto best = *std::ranges::min_element(
      mines, {}, [&](auto& mine) { return std::pair(levelOf(mine), distance(mine.tile, home)); });
  auto& spot = touchSpot(player.world, best);
  spot.gone = spot.until = std::max(spot.until, player.now() + hour);
  spot.left = spot.left ? std::min(spot.left, left) : left;
  player.own<Tour>().mine = best.tile.position();
  player.say(SCNearMapItemResp{.nMapType = RMAP_ITEM_TYPE_Resource, .nPos = best.tile.position()});
  return Fine;
}

constexpr int stagedAliens = 10001;

/// Aliens on their way to the base, and how the player's fleet meets them near it. Only his client shows them.
static PushGuideKillMos staged(const Player& player) {
  constexpr int id = 2000000001;
  constexpr int alien = 1, lead = 100, threeInterceptors = 3000, threeFrigates = 30000;  // as the line writes its ships
  Tile home(player.basic().nBasePos);
  constexpr int far = 24;
  int way = std::min(home.x, home.y) >= far ? -1 : 1;  // up on the stage, while the map reaches so far
  auto away = [&](Tile by) { return Tile(home.x + way * by.x, home.y + way * by.y); };
  int64_t now = player.now();
  auto& here = sky(player.world);
  constexpr Tile near[]{{3, 3}, {4, 4}, {4, 3}, {3, 4}, {4, 2}, {2, 4}, {5, 3}, {3, 5}};
  auto* empty = std::ranges::find_if(
      near, [&](Tile by) { return !here.thingAt(away(by), now) && !here.neighbourAt(away(by), now); });
  int meeting = away(empty == std::end(near) ? near[0] : *empty).position();
  Flight attack{.id = id,
                .from = away({far, far}).position(),
                .to = home.position(),
                .fromKind = RMAP_ITEM_TYPE_Monster,
                .begun = now - 300,
                .ends = now + 600,
                .rows = alien + lead};
  Flight fleet{.id = id + 1,
               .fight = Flight::Won,
               .from = home.position(),
               .to = meeting,
               .toKind = RMAP_ITEM_TYPE_Monster,
               .begun = now,
               .ends = now + 4,
               .rows = lead + threeInterceptors + threeFrigates};
  PushGuideKillMos push{
      .line_Mons = attack.line(now), .line_Troop = fleet.line(now), .stMos = {.nPos = fleet.to, .nID = stagedAliens}};
  if (auto* row = tables::map_monster_map_monster_appearence.find(stagedAliens))
    push.line_Mons.sName = row->map_monstername;
  push.line_Troop.sName = player.basic().strName;
  return push;
}

/// The staged battle counts as any other, once it has been seen.
static void reportVictory(Player& player) {
  int64_t room = player.basic().nFMUnitLimit;
  Fighter fighter{.side = {.ships = fleets::best(shipsAtHome(player), room, battle::slots)}};
  Tile meeting(staged(player).stMos.nPos);
  tellNow(player, newsOfAliens(player, stagedAliens, meeting, fighter, aliens(stagedAliens), true));
}

static const Rules rules{
    comes([](Player& player) {  // older clients know neither story nor tour: whoever has played with one knows his way
      constexpr int firstMine = 1;
      auto& basic = player.basic();
      if (basic.nGuideID1 == 1 && basic.nGuideID2 == 1 && player.levelAt(firstMine))
        basic.nGuideID1 = storyDone, basic.nGuideID2 = tourDone;
    }),
    enters([](Player& player) {
      int guide = player.basic().nGuideID2;
      if (guide >= alarm - 1 && guide <= fought) player.say(staged(player));
    }),
    answers([](Player& player, const CSSetGuideReq2& request) {
      int& guide = player.basic().nGuideID2;
      int before = std::exchange(guide, std::clamp(request.nGuideID, guide, std::max(guide, tourDone)));
      if (before < alarm && guide >= alarm) player.say(staged(player));
      if (before == fought && guide > fought) reportVictory(player);
      return Fine;
    }),
    answers([](Player& player, const CSNearMapItemReq& request) {
      if (request.nMapType != RMAP_ITEM_TYPE_Resource) return BadInput;
      return keepMine(player);
    }),
};

}  // namespace server
