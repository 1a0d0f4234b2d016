#include "server/Prices.h"

#include <cmath>

#include "engine/core/Curve.h"
#include "gen/Tables.h"

namespace server {

namespace {

const std::vector<int>& list(int parameter) {
  static const std::vector<int> none;
  auto* row = tables::para_client_client.find(parameter);
  return row ? row->Vector : none;
}

double seconds(double time) { return along({60, 3600, 86400, 604800}, list(14), time); }

double resource(int type, double amount) {
  switch (type) {
    case GAME_RESOURCE_TYPE_GAS: return along(list(19), list(16), amount);
    case GAME_RESOURCE_TYPE_ANTIMASTER: return along(list(20), list(17), amount);
    default: return along(list(18), list(15), amount);
  }
}

/// Whole credits. What a fraction of a millionth would add is an error of floating point.
int64_t whole(double price) { return int64_t(std::ceil(price - 1e-6)); }

}  // namespace

namespace prices {

int64_t time(int64_t left) { return whole(seconds(double(left))); }

int64_t atOnce(const Player& player, double time, const Amounts& costs) {
  double price = seconds(time);
  for (int type = 0; type < GAME_RESOURCE_TYPE_RMB; type++) price += resource(type, double(costs[type] - player.has(type)));
  return whole(price);
}

Refusal payAtOnce(Player& player, double seconds, const Amounts& costs, int64_t moreCredits) {
  if (auto refusal = player.payCredits(atOnce(player, seconds, costs) + moreCredits)) return refusal;
  player.takeWhatIsThere(costs);
  return Fine;
}

int64_t material(int item, int64_t count) {
  int row = item == 14009 ? 67 : 69;
  auto &steps = list(row), &each = list(row + 1);
  size_t band = 0;
  while (band < steps.size() && count >= steps[band]) band++;
  return count > 0 && band < each.size() ? count * each[band] : 0;
}

int64_t item(int item) {
  auto* row = tables::items_Item.find(item);
  return row && row->item_lable != -1 ? row->item_baseprice : 0;
}

}  // namespace prices

}  // namespace server
