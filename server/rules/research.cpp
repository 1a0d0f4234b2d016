/*
 * Raises a player's technologies one level at a time, either at once for payment or through a
 * Research countdown at the academy. Both ways share the same checks and end in learn(). In
 * between, the academy's production record holds the row's id, from which the end of the countdown
 * works out unit and level.
 */
#include "common/Costs.h"
#include "common/Deeds.h"
#include "common/Studies.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/player.h"
#include "server/Buildings.h"
#include "server/Prices.h"
#include "server/Rules.h"

namespace server {

static void learn(Player& player, int unit, int level) {
  auto& techs = player.data.stData.stTech.vTech;
  auto tech = std::ranges::find(techs, unit, &TechItem::nUnit);
  // The iterator is taken anew from insert(), as the old one may no longer be valid.
  if (tech == techs.end()) tech = techs.insert(tech, {.nUnit = unit});
  tech->nLevel = level;
  player.did(Deed::Researched, unit);
}

static const Rules rules{
    answers([](Player& player, const CSTechLevelupReq& request) {
      auto* row = tables::technology_data.find(request.nID);
      // An id is the unit times 100 plus the level: 305 is level 5 of unit 3.
      auto* unit = tables::technology_index.find(request.nID / 100);
      if (!row || !unit) return BadInput;
      // Only the very next level is accepted: whoever knows level 4 can ask for 5, but not for 4
      // or 6.
      if (row->Level != player.knownLevel(unit->id) + 1 || row->Level > unit->MaxLevel) return BadInput;
      if (!isTaught(player, *row)) return NeedsOtherLevel;
      auto& academy = *player.building(AcademyPlace);
      if (academy.nState != BUILIDSTATE_NULL) return AtWork;

      // Rounded up to whole seconds: a Time of 100 at a factor of 955 gives 95.5 and becomes 96.
      int64_t seconds = (int64_t(row->Time) * player.basic().nResearchSpeedCorPara + 999) / 1000;
      auto costs = costsOf(*row);
      if (request.bRMB) {
        // Nothing occupies the academy this way, though it had to be idle to get here.
        if (auto refusal = payAtOnce(player, double(seconds), costs)) return refusal;
        learn(player, unit->id, row->Level);
      } else {
        if (auto refusal = player.pay(costs)) return refusal;
        auto& records = player.data.stData.stBuInfo.stProd.vItem;
        auto& record = *std::ranges::find(records, AcademyPlace, &ProductBuItem::nPos);
        academy.nState = BUILIDSTATE_PROD;
        record.nPdExlID = row->id;
        record.nPdNum = row->Level;
        record.nPdCDID = player.start(Research, AcademyPlace, seconds).id;
        player.data.stData.stTech.nCurUnit = unit->id;
      }
      player.say(SCTechLevelupResp{.nOK = 1});
      return Fine;
    }),
    ends(Research,
         [](Player& player, const Countdown& work) {
           auto& records = player.data.stData.stBuInfo.stProd.vItem;
           auto& record = *std::ranges::find(records, AcademyPlace, &ProductBuItem::nPos);
           // Read and cleared in one step; learn() still needs the id after the record is empty.
           int id = std::exchange(record.nPdExlID, 0);
           record.nPdCDID = record.nPdNum = 0;
           player.building(AcademyPlace)->nState = BUILIDSTATE_NULL;
           player.data.stData.stTech.nCurUnit = 0;
           player.stop(work.id);
           learn(player, id / 100, id % 100);
         }),
};

}  // namespace server
