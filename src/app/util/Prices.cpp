/*
 * Works out prices in premium currency for time, resources and materials. For an instant finish,
 * balancesAfter subtracts the costs from the stock, and computeImmDiamondNeed prices the time
 * together with whatever is short. For countdowns that are running, priceToEnd gives the present
 * price, and offerToEnd an offer that can be asked again and again.
 */
#include "src/app/util/Prices.h"

#include "common/Costs.h"
#include "common/Parameters.h"
#include "common/Prices.h"
#include "gen/ProtocolConst.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/Player.h"

namespace utils {

std::map<int, int> balancesAfter(const Amounts& costs) {
  std::map<int, int> left;
  // Stops before the premium currency, which is no resource to be bought here. The balances are
  // clamped so that they fit an int.
  for (int type = 0; type < GAME_RESOURCE_TYPE_RMB; type++)
    left[type] = int(std::max<int64_t>(INT32_MIN, stockOf(type) - costs[size_t(type)]));
  return left;
}

int computeImmDiamondNeed(double seconds, const std::map<int, int>& balances) {
  double price = prices::ofTime(seconds);
  // A surplus lowers nothing: a balance of 500 adds 0, one of -200 adds the price of 200. Rounding
  // follows once, on the whole sum.
  for (auto [type, balance] : balances)
    if (balance < 0) price += prices::ofResource(type, -double(balance));
  return int(prices::roundUp(price));
}

int computeCostTime(const tables::building_data_building_dataRow& level) {
  int price = computeImmDiamondNeed(buildSeconds(level), balancesAfter(costsOf(level)));
  if (auto material = buildings::materialOf(level); material.id)
    price += computeItemNeedDiamond(material.id, material.count);
  return price;
}

int computeTechCostTime(const tables::technology_dataRow& level) {
  return computeImmDiamondNeed(researchSeconds(level), balancesAfter(costsOf(level)));
}

int computeItemNeedDiamond(int item, int needed) {
  return computeItemNeedDiamond1(item, needed - itemMgr->getItemCountByID(item));
}

int computeItemNeedDiamond1(int item, int count) { return int(prices::ofMaterial(item, count)); }

double paidSeconds(const Countdown& work) {
  auto* building = work.function() == CDFUN_TYPE_BLDLVUP ? buildMgr().slot(work.slot()) : nullptr;
  bool stands = building && building->netData.nLevel > 0;
  return std::max(0., work.nLeftTime - (stands ? parameter(para::FreeSeconds) : 0));
}
int priceToEnd(const Countdown& work) {
  // The free seconds only decide whether there is a price, which then covers all the time left.
  // With 300 free, 400 seconds cost as much as 400 and not 100, while 200 cost nothing.
  return paidSeconds(work) > 0 ? int(prices::toSkip(std::floor(work.nLeftTime))) : 0;
}

Offer offerToEnd(int countdown, const std::function<int64_t(int seconds)>& price) {
  auto left = [countdown] {
    auto* running = cdMgr().getCDByID(countdown);
    return running ? int(std::ceil(running->nLeftTime)) : 0;
  };
  // The price is settled when the offer is made, but the seconds are read at each call. Once the
  // countdown has ended or gone, there are no terms.
  return [left, credits = int(price(left()))]() -> std::optional<Terms> {
    int seconds = left();
    if (!seconds) return {};
    return Terms{credits, seconds};
  };
}

double buildSeconds(const tables::building_data_building_dataRow& level) {
  // The speed counts in thousandths and divides: 600 seconds at 1500 take 400. A speed below 1 is
  // taken as 1, which avoids a division by zero.
  return level.building_time * 1000. / std::max(1, player().nBldSpeed);
}
int researchSeconds(const tables::technology_dataRow& level) {
  // Here the factor multiplies, and 999 rounds up: 601 seconds at 750 are 450.75 and become 451.
  // The product is 64 bits wide so that it does not overflow.
  return int((int64_t(level.Time) * player().nResearchSpeedCorPara + 999) / 1000);
}

}  // namespace utils
