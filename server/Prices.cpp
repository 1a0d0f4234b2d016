/*
 * Works out what time, missing resources and items cost in credits, and takes the payment.
 * `takeUnasked` notes when each resource was last taken, and `payAtOnce` reads that to refuse a
 * purchase whose price has just risen.
 */
#include "server/Prices.h"
#include "gen/ProtocolConst.h"
#include "gen/tables/items_Item.h"

namespace server {

namespace {
struct Taken {
  static constexpr auto name = "taken";
  Amounts at{};  // Unix time of the last time, for each resource
  void fields(Fields& f) { f("resources", at); }
};
}  // namespace

// The parts are summed as fractions and rounded up once, at the end.
int64_t priceAtOnce(const Player& player, double seconds, const Amounts& costs) {
  double price = prices::ofTime(seconds);
  for (int type = 0; type < GAME_RESOURCE_TYPE_RMB; type++)
    price += prices::ofResource(type, double(costs[type] - player.has(type)));
  return prices::roundUp(price);
}

int64_t priceOf(int item) {
  auto* row = tables::items_Item.find(item);
  return row && row->item_lable != -1 ? row->item_baseprice : 0;
}

// The first resource has its room in the fourth column, and `resource` must be 0 to 3. With 5000
// there, room for 4000, 900 thousandths and 200 more, 5000 - 3600 - 200 = 1200 are unprotected.
int64_t unprotected(const Player& player, int resource) {
  auto& basic = player.basic();
  auto& depot = buildings::valuesOf(buildings::Depot, player.bestLevel(buildings::Depot));
  int64_t room[] = {depot.building_para4, depot.building_para1, depot.building_para2, depot.building_para3};
  return player.has(resource) - room[resource] * basic.nWarehousePercentPara / 1000 - basic.nWarehouseNumCorPara;
}

// The time is noted before the taking, while `has` still tells whether anything will go.
void takeUnasked(Player& player, const Amounts& what) {
  for (int type = 0; type < GAME_RESOURCE_TYPE_RMB; type++)
    if (std::min(what[type], player.has(type)) > 0) player.own<Taken>().at[size_t(type)] = player.now();
  player.takeWhatIsThere(what);
}

// After a loss at second 100, buying that resource is refused at 100 and 101, and possible from
// 102.
Refusal payAtOnce(Player& player, double seconds, const Amounts& costs, int64_t moreCredits) {
  constexpr int moment = 2;  // seconds, in which he hears of it: a client sells nothing in the first one
  for (int type = 0; type < GAME_RESOURCE_TYPE_RMB; type++)
    if (costs[type] > player.has(type) && player.now() < player.own<Taken>().at[size_t(type)] + moment) return NotNow;
  // Credits go first: a refusal then leaves the resources alone, and the price is reckoned from
  // what is still there.
  if (auto refusal = player.payCredits(priceAtOnce(player, seconds, costs) + moreCredits)) return refusal;
  player.takeWhatIsThere(costs);
  return Fine;
}

// Without the check for a price, an item that is not for sale would be had for 0 credits.
Refusal takeOrBuy(Player& player, int item) {
  return player.items(item) || priceOf(item) > 0 ? takeOrPay(player, item, priceOf(item)) : NoItem;
}

Refusal takeOrPay(Player& player, int item, int64_t credits) {
  return player.items(item) ? player.takeItem(item, 1) : player.payCredits(credits);
}

}  // namespace server
