#include "common/Prices.h"

#include <algorithm>

#include "common/Curve.h"
#include "common/Parameters.h"
#include "gen/ProtocolConst.h"

namespace prices {

double ofTime(double seconds) { return along({60, 3600, 86400, 604800}, utils::getParaList(14), seconds); }

double ofResource(int resource, double amount) {
  int row = resource == GAME_RESOURCE_TYPE_GAS ? 16 : resource == GAME_RESOURCE_TYPE_ANTIMASTER ? 17 : 15;
  return along(utils::getParaList(row + 3), utils::getParaList(row), amount);
}

int64_t ofMaterial(int item, int64_t count) {
  int row = item == 14009 ? 67 : 69;
  auto &steps = utils::getParaList(row), &each = utils::getParaList(row + 1);
  if (count <= 0 || each.empty()) return 0;
  auto band = std::ranges::count_if(steps, [&](int step) { return count >= step; });
  return count * each[std::min(size_t(band), each.size() - 1)];
}

}  // namespace prices
