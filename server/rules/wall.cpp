/*
 * Repairs the wall and puts out its fire, both for credits, and clears the fire when its countdown
 * ends by itself. Each request is checked first, then paid, and only then changes the wall.
 */
#include "gen/protocol/buildings.h"
#include "server/Buildings.h"
#include "server/Parameters.h"
#include "server/Rules.h"

namespace server {

static const Rules rules{
    answers([](Player& player, const CSRepairWallDefenceReq&) {
      auto& wall = player.data.stData.stWallStatusInfo;
      // Refused before payment when nothing is missing or the last repair is too recent.
      if (wall.nDefValue >= wall.nMaxDefValue ||
          player.now() - wall.nPreRepairTimes < utils::getParaValue(WallRepairPause))
        return NotNow;
      if (auto refusal = player.payCredits(utils::getParaValue(WallRepairPrice))) return refusal;
      // The share is in thousandths of the full wall: of 2000, a share of 250 adds 500, but from
      // 1800 it stops at 2000.
      int64_t more = int64_t(wall.nMaxDefValue) * parameter(WallRepairShare) / 1000;
      wall.nDefValue = int32_t(std::min<int64_t>(wall.nMaxDefValue, wall.nDefValue + more));
      wall.nPreRepairTimes = int32_t(player.now());
      player.say(SCRepairWallDefenceResp{.nOk = 1});
      return Fine;
    }),
    answers([](Player& player, const CSWallOutFireReq&) {
      auto& wall = player.data.stData.stWallStatusInfo;
      auto* fire = player.countdown(wall.nCDID);
      if (!fire) return NotNow;
      if (auto refusal = player.payCredits(utils::getParaValue(WallFirePrice))) return refusal;
      player.stop(fire->id);
      wall.nCDID = 0;
      player.say(SCWallOutFireResp{.nOk = 1});
      return Fine;
    }),
    ends(Fire,
         [](Player& player, const Countdown& fire) {
           // Cleared as after putting it out, so that the wall names no countdown that has ended.
           player.data.stData.stWallStatusInfo.nCDID = 0;
           player.stop(fire.id);
         }),
};

}  // namespace server
