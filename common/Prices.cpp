/*
 * Prices time, resources and upgrade materials in credits from rows of para_client_client, the
 * first two along curves and the third by steps of quantity.
 */
#include "common/Prices.h"

#include <algorithm>

#include "common/Buildings.h"
#include "common/Curve.h"
#include "common/Parameters.h"
#include "gen/ProtocolConst.h"

namespace prices {

double ofTime(double seconds) {
  return along({60, 3600, 86400, 604800}, utils::getParaList(para::TimePrices), seconds);
}

double ofResource(int resource, double amount) {
  int row = para::ResourcePrices + (resource == GAME_RESOURCE_TYPE_GAS          ? 1
                                    : resource == GAME_RESOURCE_TYPE_ANTIMASTER ? 2
                                                                                : 0);
  // Prices stand in rows 15 to 17 and their amounts three rows on, so gas reads rows 16 and 19.
  return along(utils::getParaList(row + 3), utils::getParaList(row), amount);
}

int64_t ofMaterial(int item, int64_t count) {
  int row = item == buildings::TurretMaterial ? para::TurretMaterialPrices : para::HallMaterialPrices;
  auto &steps = utils::getParaList(row), &each = utils::getParaList(row + 1);
  if (count <= 0 || each.empty()) return 0;
  // With steps 10 and 100 and prices 5, 4 and 3, a count of 12 reaches one step and costs 12 * 4 =
  // 48. Past the end of the list the last price holds.
  auto band = std::ranges::count_if(steps, [&](int step) { return count >= step; });
  return count * each[std::min(size_t(band), each.size() - 1)];
}

}  // namespace prices
