/*
 * Takes orders for ships and traps and hands them over when they are ready. An order is checked
 * against the building, the unlock and the limits, then priced and timed. Paid at once, it is
 * added immediately; otherwise the building is set to work, its production record keeps type and
 * number, and a Train countdown runs. The end of the countdown changes nothing by itself: the
 * building stays occupied until the player fetches the batch, which goes through the same add as
 * an order paid at once.
 */
#include "common/Costs.h"
#include "common/Deeds.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/player.h"
#include "gen/tables/ship_ship.h"
#include "server/Buildings.h"
#include "server/Doable.h"
#include "server/Prices.h"
#include "server/Rules.h"
#include "server/Strength.h"

namespace server {

/// Ships from the docks and traps from the Defense Center.

static constexpr int64_t firstSeconds = 3;  // the tour waits for the first ones of a type

/// Ships or traps are ready. How much power they bring.
static int add(Player& player, const tables::ship_shipRow& ship, int count) {
  // Traps are kept as a list with one entry per type, made here when the first of a type arrives;
  // ships are counted in the player's forces.
  auto& all = player.data.stData;
  if (isTrap(ship.id)) {
    auto trap = std::ranges::find(all.stTrap.vTrap, ship.id, &TrapItem::nID);
    if (trap == all.stTrap.vTrap.end()) trap = all.stTrap.vTrap.insert(trap, {.nID = ship.id});
    trap->nCnt += count;
  } else player.force(ship.id).nAlive += count;
  player.did(isTrap(ship.id) ? Deed::BuiltTraps : Deed::BuiltShips, ship.id, count);
  // Pow counts in thousandths, and the rounding down is done once for the batch: 3 ships of 1500
  // bring 4, not 3 times 1. The cast keeps a large batch from overflowing an int.
  return int(int64_t(ship.Pow) * count / 1000);
}

static const Rules rules{
    answers([](Player& player, const CSBdProduceReq& request) {
      auto* building = player.building(request.nPos);
      auto* ship = tables::ship_ship.find(request.nForceType);
      auto& records = player.data.stData.stBuInfo.stProd.vItem;
      auto record = std::ranges::find(records, request.nPos, &ProductBuItem::nPos);
      int type = player.typeAt(request.nPos);
      // Level 0 is a building that is not finished yet, so it cannot produce.
      if (!building || record == records.end() || !building->nLevel) return BadPosition;
      auto* unlock = ship ? unlockOf(ship->id) : nullptr;
      // The unlock ties a type to its building, which keeps traps out of the docks and ships out
      // of the Defense Center.
      if (!unlock || unlock->building_type != type) return NoSuchShip;
      if (building->nLevel < unlock->building_lv) return NeedsOtherLevel;
      if (building->nState != BUILIDSTATE_NULL) return AtWork;
      int64_t count = request.nProdValue;
      if (count < 1 || count > record->nPdMax) return InputOutOfRange;
      auto& basic = player.basic();
      // Counts what the player already has plus the whole order: with 90 of 100 places taken, 11
      // more are refused.
      if (isTrap(ship->id) && traps(player) + count > basic.nTrapCapicy) return InputOutOfRange;

      // Ships follow the player's own cost factor, traps a fixed one. The count goes into the
      // costs before whole() is applied, so that works on the batch and not on one piece.
      int64_t factor = isTrap(ship->id) ? 1000 : basic.nBuildForcesCorPara;
      auto costs = costsOf(*ship);
      for (auto& cost : costs) cost *= count * factor;
      costs = whole(costs);
      // The speed is in thousandths, and adding 999 rounds up: 5 ships of 10 seconds at 950 give
      // 47500, hence 48 seconds.
      int64_t seconds =
          (count * ship->building_time * (isTrap(ship->id) ? basic.nTrapPduSpeed : basic.nPrdSpeed) + 999) / 1000;
      // Holds during the tour for a type the player has not built yet. min can shorten the time
      // but not lengthen it.
      if (basic.nGuideID2 < tourDone &&
          !deeds(player, isTrap(ship->id) ? Deed::BuiltTraps : Deed::BuiltShips, ship->id))
        seconds = std::min(seconds, firstSeconds);
      if (request.bRMB) {
        if (auto refusal = payAtOnce(player, double(seconds), costs)) return refusal;
        add(player, *ship, int(count));
      } else {
        // Payment comes before the first change to building and record, so a refusal leaves the
        // dock idle.
        if (auto refusal = player.pay(costs)) return refusal;
        building->nState = BUILIDSTATE_PROD;
        record->nPdExlID = ship->id;
        record->nPdNum = int32_t(count);
        record->nPdCDID = player.start(Train, request.nPos, seconds).id;
      }
      player.say(SCBdProduceResp{.nOK = 1});
      return Fine;
    }),
    ends(Train, [](Player&, const Countdown&) {}),  // ready: the player fetches them

    answers([](Player& player, const CSBdRejoinReq& request) {
      auto& records = player.data.stData.stBuInfo.stProd.vItem;
      auto record = std::ranges::find(records, request.nPos, &ProductBuItem::nPos);
      if (record == records.end()) return BadPosition;
      auto* work = player.countdown(record->nPdCDID);
      auto* ship = tables::ship_ship.find(record->nPdExlID);
      // The countdown must exist, be of this kind and be over; research uses the same records,
      // hence the test of the kind.
      if (!work || work->kind != Train || !work->over || !ship) return NotNow;
      int power = add(player, *ship, record->nPdNum);
      player.stop(work->id);
      // Without the id the record no longer leads to the finished countdown, so the batch cannot
      // be fetched again. Type and number stay, as the answer below still reads them.
      record->nPdCDID = 0;
      // Until this is reset, new orders here are refused with AtWork.
      player.building(request.nPos)->nState = BUILIDSTATE_NULL;
      player.say(
          SCBdRejoinResp{.nPos = request.nPos, .nForceType = ship->id, .nProdValue = record->nPdNum, .nFPAdd = power});
      return Fine;
    }),
};

}  // namespace server
