/*
 * Turns rows of the reward and drop tables into lists of gains, and books such lists on a player.
 * `filled` and `summed` tidy a list, and `give` picks resource, honor, experience or item by each
 * number. Experience can raise the level, whose bonuses go back through `give`.
 */
#include "server/Rewards.h"
#include "common/Items.h"
#include "common/Sums.h"
#include "gen/protocol/items.h"
#include "gen/tables/commander_lv_Sheet1.h"
#include "gen/tables/drop_data.h"
#include "gen/tables/reward_reward.h"
#include "server/Supplies.h"

#include <numeric>

namespace server {

Gains rewardList(int id) {
  Gains gains;
  // Pairs two columns up to the shorter one; an unknown id yields an empty list.
  if (auto* row = tables::reward_reward.find(id))
    for (size_t i = 0; i < std::min(row->dis.size(), row->num.size()); i++) gains.push_back({row->dis[i], row->num[i]});
  return gains;
}

Gains filled(Gains columns) {
  // Number 0 stays, since `give` takes it as a resource.
  std::erase_if(columns, [](auto& gain) { return gain.nItemID < 0 || gain.nCnt < 1; });
  return columns;
}

Gains summed(const Gains& gains) {
  Gains sums;
  for (auto& gain : gains) {
    auto same = std::ranges::find(sums, gain.nItemID, &itemData::nItemID);
    if (same == sums.end()) sums.push_back(gain);
    else addTo(same->nCnt, gain.nCnt);
  }
  return sums;
}

Gains draw(World& world, int id) {
  Gains gains;
  auto* row = tables::drop_data.find(id);
  if (!row) return gains;
  for (size_t i = 0; i < std::min(row->items.size(), row->num.size()); i++)
    gains.push_back({row->items[i], row->num[i]});
  auto& weights = row->iDrawQuanzhong;
  // Weights count only when there is one for each gain; otherwise the whole list comes back.
  return weights.size() == gains.size() && !gains.empty() ? Gains{gains[draw(world, weights)]} : gains;
}

// With weights {3, 1} the ticket is 1 to 4: up to 3 it ends at place 0, while 4 has 1 left and
// moves on to place 1. Without weights the result is 0, so the caller must check for an empty
// list.
size_t draw(World& world, const std::vector<int>& weights) {
  int ticket = world.random().whole(1, std::max(1, std::accumulate(weights.begin(), weights.end(), 0)));
  size_t drawn = 0;
  while (drawn + 1 < weights.size() && (ticket -= weights[drawn]) > 0) drawn++;
  return drawn;
}

void give(Player& player, const Gains& gains) {
  for (auto& [id, count, time] : unpacked(player, gains))
    if (id >= 0 && id < GAME_RESOURCE_TYPE_NUM) player.gain(id, count);
    else if (id == rewards::Credits) player.gain(GAME_RESOURCE_TYPE_RMB, count);
    else if (id == rewards::Honor) addTo(player.basic().nGangHonor, count);
    else if (id == rewards::Experience || id == rewards::OldExperience) addExperience(player, count);
    else player.addItem(id, count);
}

void give(Player& player, const Gains& gains, int kind) {
  auto all = unpacked(player, gains);
  give(player, all);
  player.say(SCUseItemResp{.nOk = 1, .nType = kind, .vItems = all});
}

void addExperience(Player& player, int64_t experience) {
  auto& level = player.data.stData.stLevelup.vItem[LEVEUP_TYPE_LEVEL];
  // `nValue` counts within the level: 80 of 100 plus 250 makes 330, so one level is paid and 230
  // meet the next `lv_exp`.
  experience += level.nValue;
  while (experience >= level.nMax) {
    auto* next = tables::commander_lv_Sheet1.find(level.nLevel + 1);
    if (!next) break;  // the last level keeps what comes
    experience -= level.nMax;
    level.nLevel++;
    level.nMax = next->lv_exp;
    give(player, filled({{next->lvup_bonus1, next->lvup_num1},
                         {next->lvup_bonus2, next->lvup_num2},
                         {next->lvup_bonus3, next->lvup_num3},
                         {next->lvup_bonus4, next->lvup_num4},
                         {next->lvup_bonus5, next->lvup_num5},
                         {next->lvup_bonus6, next->lvup_num6}}));
  }
  // Only the last level can have more than `nMax` left here; the surplus is dropped.
  level.nValue = int32_t(std::min<int64_t>(experience, level.nMax));
}

}  // namespace server
