#include "server/Rules.h"

namespace server {

/// Who is best at what. Alliances have boards too, which are empty as long as there are none.

static int64_t valueOn(int board, const Player& player) {
  auto& data = player.data.stData;
  switch (board) {
    case COMMANDER_POWER_RANKINGS: return data.stBasic.nFP;
    case COMMANDER_KILL_RANKINGS: return data.stBasic.nKillEnemy;
    case COMMANDER_BASE_RANKINGS: return player.baseLevel();
    case COMMANDER_LEVEL_RANKINGS: return data.stLevelup.vItem[LEVEUP_TYPE_LEVEL].nLevel;
    default: return 0;
  }
}

/// The best come first, and among equals who has played longer. Whoever has nothing to show stands on no board.
static RankInfo ranking(const Player& reader, int board) {
  std::vector<std::pair<int64_t, const Player*>> all;
  for (auto& player : reader.world.players())
    if (int64_t value = valueOn(board, player)) all.push_back({value, &player});
  std::ranges::stable_sort(all, std::greater(), &std::pair<int64_t, const Player*>::first);

  RankInfo info{.nMyRankIndex = -1};
  for (size_t i = 0; i < all.size(); i++) {
    auto& [value, player] = all[i];
    if (player == &reader) info.nMyRankIndex = int(i) + 1;
    auto& basic = player->data.stData.stBasic;
    if (i < COMMANDER_RANK_MAX_NUM)
      info.vItem.push_back({.id = player->pid,
                            .nIcon = basic.nIconID,
                            .nViewValue = int32_t(std::min<int64_t>(value, INT32_MAX)),
                            .sBaseDes = basic.strName});
  }
  return info;
}

static const Rules rules{
    answers([](Player& player, const CSGetRanksInfoReq& request) {
      if (request.nRankType < COMMANDER_POWER_RANKINGS || request.nRankType > ALLIANCE_KILL_RANKINGS) return BadInput;
      player.say(SCGetRanksInfoResp{.rankinfo = ranking(player, request.nRankType)});
      return Fine;
    }),
};

}  // namespace server
