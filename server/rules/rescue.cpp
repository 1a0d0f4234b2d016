/*
 * Offers each player a set of rescue missions to choose from, lets one run at a time at the
 * station and keeps its rewards until they are collected. A mission goes from Ready to Running on
 * request, to Waiting when the Rescue countdown ends, and leaves the list when collected. offer()
 * replaces just the Ready ones, both at the daily reset and when the player asks for a new draw.
 */
#include "common/Deeds.h"
#include "gen/protocol/player.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/rescuemission_rescuemission.h"
#include "server/Buildings.h"
#include "server/Parameters.h"
#include "server/Rewards.h"
#include "server/Rules.h"

namespace server {

enum State { Ready, Running, Waiting };  // of a mission; a collected one goes

static constexpr int freeDraws = 1;  // a day

static bool isOpen(const Player& player) { return player.baseLevel() >= utils::getParaValue(RescueLevel); }

// Needs a production record for TeleportPlace in the list; it holds the id of the running
// countdown.
static ProductBuItem& station(Player& player) {
  return *std::ranges::find(player.data.stData.stBuInfo.stProd.vItem, TeleportPlace, &ProductBuItem::nPos);
}

/// New missions for the base's level; the one that runs, and rewards that wait, stay.
static void offer(Player& player) {
  auto& all = player.data.stData.stRescue.vRescure;
  std::erase_if(all, [](auto& mission) { return mission.nState == Ready; });
  // Both vectors are filled in step, so the index drawn from the weights also picks the row.
  std::vector<const tables::rescuemission_rescuemissionRow*> rows;
  std::vector<int> weights;
  for (auto& row : tables::rescuemission_rescuemission)
    if (row.cityhalllevel == player.baseLevel()) rows.push_back(&row), weights.push_back(row.Freq);
  // Without rows for this level no draw is made, and the free positions stay empty.
  for (int pos = 1; !rows.empty() && pos <= RESCUE_MISSION_MAX_NUMS; pos++) {
    // A position still held by a running or waiting mission is skipped, so positions stay unique.
    // Rows are not used up by a draw, so the same nId may stand at two positions.
    if (std::ranges::find(all, pos, &RescuemissionItem::nPos) != all.end()) continue;
    auto& row = *rows[draw(player.world, weights)];
    auto& mission = all.emplace_back(RescuemissionItem{.nPos = pos, .nId = row.id});
    // The rewards are fixed here and paid from this copy later, without another look at the table.
    for (auto& gain : rewardList(row.rewardid)) mission.rewards.vRewards.push_back({gain.nItemID, gain.nCnt});
  }
}

static void newDay(Player& player) {
  auto& rescue = player.data.stData.stRescue;
  // The counts are reset even while the level is too low, which the derived rule below relies on
  // to recognise an untouched day.
  rescue.nFreeNums = freeDraws;
  rescue.nEnableDoNums = parameter(RescuesADay);
  if (!isOpen(player)) return;
  offer(player);
  player.say(SCRescueFlashResp{.nOk = 1, .rescue = rescue});
}

static const Rules rules{
    begins("rescue", newDay),
    days(newDay),
    derives([](Player& player) {  // the station has just opened
      auto& rescue = player.data.stData.stRescue;
      // Starting a mission lowers nEnableDoNums, so a list emptied by collecting today's mission
      // is not filled again.
      if (rescue.vRescure.empty() && rescue.nEnableDoNums == parameter(RescuesADay) && isOpen(player)) newDay(player);
    }),

    answers([](Player& player, const CSRescueFlashReq&) {
      auto& rescue = player.data.stData.stRescue;
      if (!isOpen(player)) return NeedsOtherLevel;
      if (rescue.nEnableDoNums < 1) return NotNow;  // there will be new ones tomorrow anyway
      if (rescue.nFreeNums > 0) rescue.nFreeNums--;
      else if (auto refusal = player.payCredits(utils::getParaValue(RescuePrice))) return refusal;
      offer(player);
      player.say(SCRescueFlashResp{.nOk = 1, .rescue = rescue});
      return Fine;
    }),
    answers([](Player& player, const CSRescueReq& request) {
      auto& rescue = player.data.stData.stRescue;
      auto mission = std::ranges::find(rescue.vRescure, request.nPos, &RescuemissionItem::nPos);
      if (!isOpen(player)) return NeedsOtherLevel;
      if (mission == rescue.vRescure.end() || mission->nId != request.nExcelId) return NotFound;
      auto* row = tables::rescuemission_rescuemission.find(mission->nId);
      if (!row) return NoData;
      if (request.nReqType == 1) {
        auto& building = *player.building(TeleportPlace);
        // The building must be idle, which keeps it to one Running mission; the end of the
        // countdown can therefore find it by state alone.
        if (mission->nState != Ready || building.nState != BUILIDSTATE_NULL || rescue.nEnableDoNums < 1) return NotNow;
        rescue.nEnableDoNums--;
        mission->nState = Running;
        building.nState = BUILIDSTATE_PROD;
        player.did(Deed::Rescued, 0);
        station(player).nPdCDID = player.start(Rescue, TeleportPlace, row->missionduration).id;
      } else if (request.nReqType == 2) {
        if (mission->nState != Waiting) return NotNow;
        // Copied out first, because erasing the mission destroys its rewards and ends the
        // iterator.
        Gains gains;
        for (auto& reward : mission->rewards.vRewards) gains.push_back({reward.nExlID, reward.nCnt});
        rescue.vRescure.erase(mission);
        give(player, gains, REWARD_TYPE_TASK);
      } else return BadInput;
      player.say(SCRescueResp{.nExcelId = request.nExcelId, .nPos = request.nPos, .nOk = 1});
      return Fine;
    }),
    ends(Rescue,
         [](Player& player, const Countdown& way) {
           for (auto& mission : player.data.stData.stRescue.vRescure)
             if (mission.nState == Running) mission.nState = Waiting;
           station(player).nPdCDID = 0;
           player.building(TeleportPlace)->nState = BUILIDSTATE_NULL;
           player.stop(way.id);
         }),
};

}  // namespace server
