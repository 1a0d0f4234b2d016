/*
 * Moves damaged ships from a player's injured count back to the living, either through a countdown
 * at a free Repair Station or at once through payAtOnce(). Both requests pass read(), which checks
 * the list and adds up costs and time before anything is paid. In the slow way the ships leave
 * nInjured at the start and wait in Repairs under the station's place until the Repair countdown
 * ends; both ways hand them back through mend().
 */
#include "common/Costs.h"
#include "common/Deeds.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/player.h"
#include "gen/tables/ship_ship.h"
#include "server/Buildings.h"
#include "server/Prices.h"
#include "server/Rules.h"

namespace server {

namespace {

/// Which ships each Repair Station has taken in.
struct Repairs {
  static constexpr auto name = "repairs";
  std::map<int, std::map<int, int>> ships;  // by place: how many of each type
  void fields(Fields& f) { f("ships", ships); }
};

/// What a list of damaged ships costs, and how long it takes.
struct Order {
  std::map<int, int> ships;
  Amounts costs{};
  int64_t seconds = 0;
};

// Changes nothing on the player, so a refusal needs no undoing; the order is complete only when
// this returns Fine.
Refusal read(const Player& player, const SRepairInfo& info, Order& order) {
  auto& basic = player.data.stData.stBasic;
  auto& forces = player.data.stData.stForce.vForce;
  int64_t time = 0;
  for (auto& entry : info.vShip) {
    auto* ship = tables::ship_ship.find(entry.nShipID);
    auto force = std::ranges::find(forces, entry.nShipID, &ForceUnit::nExlID);
    if (!ship || force == forces.end()) return NoSuchShip;
    // This bound keeps nInjured from going below zero when the callers subtract the counts.
    if (entry.nCnt < 1 || entry.nCnt > force->nInjured) return NotEnoughShips;
    // A type listed twice is refused, because two entries could each pass the check above and
    // together exceed nInjured.
    if (!order.ships.emplace(ship->id, entry.nCnt).second) return BadInput;
    auto each = repairCostsOf(*ship);
    for (int resource = 0; resource < GAME_RESOURCE_TYPE_RMB; resource++)
      order.costs[resource] += entry.nCnt * each[resource] * basic.nRepairCosPara;
    time += int64_t(entry.nCnt) * ship->repair_time * basic.nRepairSpeedCorPara;
  }
  order.costs = whole(order.costs);
  // Rounded up to whole seconds: 3 ships with a repair_time of 20000 at a factor of 900 make
  // 54,000,000, which is 5.4 seconds and becomes 6.
  order.seconds = (time + 9'999'999) / 10'000'000;  // ten-thousandths of a second, and thousandths of the factor
  return order.ships.empty() ? BadInput : Fine;
}

void mend(Player& player, const std::map<int, int>& ships) {
  for (auto [id, count] : ships) {
    player.force(id).nAlive += count;
    player.did(Deed::RepairedShips, id, count);
  }
}

}  // namespace

static const Rules rules{
    answers([](Player& player, const CSRepairReq& request) {
      Order order;
      if (auto refusal = read(player, request.stInfo, order)) return refusal;
      auto& stations = player.data.stData.stBuInfo.stRepair.vItem;
      auto station = std::ranges::find_if(stations, [&](auto& s) {
        auto* building = player.building(s.nPos);
        return building->nLevel && building->nState == BUILIDSTATE_NULL;
      });
      if (station == stations.end()) return NotNow;
      if (auto refusal = player.pay(order.costs)) return refusal;
      for (auto [id, count] : order.ships) player.force(id).nInjured -= count;  // no other station may take them
      // The countdown carries only the place, so this entry is what tells its end which ships to
      // give back.
      player.own<Repairs>().ships[station->nPos] = order.ships;
      player.building(station->nPos)->nState = BUILIDSTATE_REPAIR;
      station->nRepCDID = player.start(Repair, station->nPos, order.seconds).id;
      player.say(SCRepairResp{.nOK = 1});
      return Fine;
    }),
    ends(Repair,
         [](Player& player, const Countdown& work) {
           auto& ships = player.own<Repairs>().ships;
           mend(player, ships[work.pos]);
           // Only after mend(), which reads this very entry by reference.
           ships.erase(work.pos);
           for (auto& station : player.data.stData.stBuInfo.stRepair.vItem)
             if (station.nPos == work.pos) station.nRepCDID = 0;
           player.building(work.pos)->nState = BUILIDSTATE_NULL;
           player.stop(work.id);
         }),
    answers([](Player& player, const CSRepairDirectReq& request) {
      Order order;
      if (auto refusal = read(player, request.stInfo, order)) return refusal;
      if (auto refusal = payAtOnce(player, double(order.seconds), order.costs)) return refusal;
      for (auto [id, count] : order.ships) player.force(id).nInjured -= count;
      mend(player, order.ships);
      player.say(SCRepairDirectResp{.nOK = 1});
      return Fine;
    }),
};

}  // namespace server
