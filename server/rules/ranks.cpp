/*
 * Builds the boards of the best commanders and alliances when a player asks for one. Both kinds
 * work alike: collect whoever has a value other than zero, sort from high to low, note the
 * reader's place and cut the list to its greatest length. Nothing is stored, so a board is worked
 * out anew for each request. Neighbours are ranked among the players, with figures that valueOn()
 * derives for them.
 */
#include "common/Sums.h"
#include "gen/protocol/alliance.h"
#include "gen/protocol/tasks.h"
#include "server/Alliances.h"
#include "server/Rules.h"
#include "server/StarMap.h"

namespace server {

/// Who is best at what.

static int64_t valueOn(int board, const Player& player) {
  // Zero means that the player stays off the board, which is also what an unknown board yields for
  // everybody.
  auto& data = player.data.stData;
  switch (board) {
    case COMMANDER_POWER_RANKINGS: return data.stBasic.nFP;
    case COMMANDER_KILL_RANKINGS: return data.stBasic.nKillEnemy;
    case COMMANDER_BASE_RANKINGS: return player.baseLevel();
    case COMMANDER_LEVEL_RANKINGS: return data.stLevelup.vItem[LEVEUP_TYPE_LEVEL].nLevel;
    default: return 0;
  }
}

// Has to measure the same thing as the version for players, since both results are sorted in one
// list.
static int64_t valueOn(int board, const Neighbour& n) {
  switch (board) {
    case COMMANDER_POWER_RANKINGS: return powerOf(n);
    case COMMANDER_KILL_RANKINGS: return killsOf(n);
    case COMMANDER_BASE_RANKINGS: return n.level;
    case COMMANDER_LEVEL_RANKINGS: return commanderLevelOf(n);
    default: return 0;
  }
}

static std::string titleOf(const World& world, int id) { return id ? alliance(world, id).title : ""; }

/// Players and neighbours together. The best come first, and players before their equals. Whoever has nothing to show
/// stands on no board.
static RankInfo ranking(const Player& reader, int board) {
  // Just one of the two pointers is set. They point into the world and into the list of neighbours
  // below, which therefore has to live as long as the entries.
  struct Entry {
    int64_t value;
    const Player* player;
    const Neighbour* neighbour;
  };
  std::vector<Entry> all;
  for (auto& player : reader.world.players())
    if (int64_t value = valueOn(board, player)) all.push_back({value, &player});
  constexpr int64_t pause = 600;  // neighbours' figures change so often
  auto& here = sky(reader.world);
  // Whole division rounds the time down to a multiple of 600: 1750 becomes 1200, and so does
  // everything up to 1799. Within that span neighbours are looked at for the same moment.
  auto neighbours = here.neighbours(reader.now() / pause * pause);
  for (auto& n : neighbours)
    if (int64_t value = valueOn(board, n)) all.push_back({value, nullptr, &n});
  // A stable sort keeps equals in the order they were added, and that is what puts players before
  // neighbours of the same value.
  std::ranges::stable_sort(all, std::greater(), &Entry::value);

  RankInfo info{.nMyRankIndex = -1};
  for (size_t i = 0; i < all.size(); i++) {
    auto& [value, player, n] = all[i];
    if (player == &reader) info.nMyRankIndex = int(i) + 1;
    // Goes on instead of stopping, because the reader may stand further down than the board shows
    // and his place is still wanted. Places count from 1, and -1 means he has none.
    if (i >= COMMANDER_RANK_MAX_NUM) continue;
    // Narrowed for the message alone; the sorting above used the full 64 bits.
    int32_t view = onWire(value);
    if (player)
      info.vItem.push_back({.id = player->pid,
                            .nIcon = player->basic().nIconID,
                            .nViewValue = view,
                            .sBaseDes = player->basic().strName,
                            .sBottomDes = titleOf(reader.world, player->basic().nGangID)});
    else
      info.vItem.push_back({.id = n->pid,
                            .nIcon = portraitOf(here, *n),
                            .nViewValue = view,
                            .sBaseDes = nameOf(here, *n),
                            .sBottomDes = titleOf(reader.world, allianceOf(reader.world, *n))});
  }
  return info;
}

static RankInfo allianceRanking(const Player& reader, int board) {
  std::vector<std::pair<int64_t, AlianceMainInfo>> all;
  for (int id : alliances(reader.world)) {
    auto& one = alliance(reader.world, id);
    auto summary = summaryOf(reader.world, one);
    if (int64_t value = board == ALLIANCE_POWER_RANKINGS ? one.power : one.kills) all.emplace_back(value, summary);
  }
  std::ranges::stable_sort(all, std::greater(), [](auto& entry) { return entry.first; });
  RankInfo info{.nMyRankIndex = -1};
  for (auto& [value, summary] : all) {
    // The size before adding is the number of better entries, so the first gets place 1. The list
    // is cut only after the loop, which lets a reader's alliance beyond the end still learn its
    // place.
    if (summary._id == reader.basic().nGangID) info.nMyRankIndex = int(info.vItem.size()) + 1;
    info.vItem.push_back({.id = summary._id,
                          .nIcon = summary.nIcon,
                          .nViewValue = onWire(value),
                          .sBaseDes = summary.strName,
                          .sBottomDes = summary.strLeader});
  }
  if (info.vItem.size() > ALLIANCE_RANK_MAX_NUM) info.vItem.resize(ALLIANCE_RANK_MAX_NUM);
  return info;
}

static const Rules rules{
    answers([](Player& player, const CSGetRanksInfoReq& request) {
      // Relies on the board numbers lying between these two. Whatever is in that range and is not
      // one of the two alliance boards goes to ranking().
      if (request.nRankType < COMMANDER_POWER_RANKINGS || request.nRankType > ALLIANCE_KILL_RANKINGS) return BadInput;
      bool ofAlliances = request.nRankType == ALLIANCE_POWER_RANKINGS || request.nRankType == ALLIANCE_KILL_RANKINGS;
      player.say(SCGetRanksInfoResp{.rankinfo = ofAlliances ? allianceRanking(player, request.nRankType)
                                                            : ranking(player, request.nRankType)});
      return Fine;
    }),
};

}  // namespace server
