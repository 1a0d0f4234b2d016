#pragma once
#include <map>

#include "common/Amounts.h"
#include "common/Prices.h"
#include "gen/tables/building_data_building_data.h"
#include "gen/tables/technology_data.h"
#include "src/app/util/Offer.h"

struct Countdown;

/// What things cost in premium currency. Nobody pays here: `costDiamond` does that.
namespace utils {

/// What is left of each resource type after such a cost, below 0 where it is short.
std::map<int, int> balancesAfter(const Amounts& costs);
/// To have something at once: the time, and what is missing.
int computeImmDiamondNeed(double seconds, const std::map<int, int>& balances);
int computeCostTime(const tables::building_data_building_dataRow& level);
int computeTechCostTime(const tables::technology_dataRow& level);

/// Upgrade materials, 14009 and 14010, are cheaper by the dozen.
int computeItemNeedDiamond(int item, int needed);  // for those that the bag lacks
int computeItemNeedDiamond1(int item, int count);

/// What is left of a countdown and has its price, in seconds. The last minutes of an upgrade are free, but not those of
/// a new building.
double paidSeconds(const Countdown&);
int priceToEnd(const Countdown&);  // now, by the whole seconds that are shown
/// To end it at any time, also in its last seconds, for what that costs now.
Offer offerToEnd(int countdown, const std::function<int64_t(int seconds)>& price = prices::toSkip);

/// How long that takes this player, in seconds.
double buildSeconds(const tables::building_data_building_dataRow& level);
int researchSeconds(const tables::technology_dataRow& level);

}  // namespace utils
