#include "src/app/util/Prices.h"

#include <cmath>

#include "engine/core/Curve.h"
#include "src/app/data/GlobalMgr.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/GlobalVar.h"

/// What fractions of a millionth would add is no price but an error of floating point.
static int roundUp(double price) { return int(std::ceil(price - 1e-6)); }

static const PlayerBasicInfo& player() { return globalManager->playerinfoMgr->_playerData.stBasic; }

/// By resource type, from costs in the order crystal, electricity, gas, antimatter.
static std::map<int, int> balances(int crystal, int electricity, int gas, int antimatter) {
  auto left = [](int type, int cost) { return std::pair(type, globalManager->playerinfoMgr->resource(type) - cost); };
  return {left(GAME_RESOURCE_TYPE_CRYSTAL, crystal), left(GAME_RESOURCE_TYPE_ELEC, electricity), left(GAME_RESOURCE_TYPE_GAS, gas),
          left(GAME_RESOURCE_TYPE_ANTIMASTER, antimatter)};
}

namespace utils {

double computeDiamondNeed(double seconds) {
  auto& g = *GlobalVar;
  return along({60, 3600, 86400, 604800}, {g.computeCDg1, g.computeCDg2, g.computeCDg3, g.computeCDg4}, seconds);
}

double computeResDiamondNeed(int resourceType, double amount) {
  auto& g = *GlobalVar;
  if (resourceType == GAME_RESOURCE_TYPE_GAS) return along(g.gasValuer, g.gasValueg, amount);
  if (resourceType == GAME_RESOURCE_TYPE_ANTIMASTER) return along(g.antiValuer, g.antiValueg, amount);
  return along(g.diamondAndSloarValuer, g.diamondAndSloarValueg, amount);
}

int computeImmDiamondNeed(double seconds, const std::map<int, int>& balances) {
  double price = computeDiamondNeed(seconds);
  for (auto [type, balance] : balances)
    if (balance < 0) price += computeResDiamondNeed(type, -double(balance));
  return roundUp(price);
}

int computeCostTime(const tables::building_data_building_dataRow& level) {
  auto left = balances(level.build_crystalcost, level.build_elecost, level.build_gascost, level.build_anticost);
  int price = computeImmDiamondNeed(buildSeconds(level), left);
  if (level.building_type == 16) price += computeItemNeedDiamond(14010, level.building_para2);
  if (level.building_type == 14) price += computeItemNeedDiamond(14009, level.building_para3);
  return price;
}

int computeTechCostTime(const tables::technology_dataRow& level) {
  return computeImmDiamondNeed(researchSeconds(level), balances(level.Crys, level.Solar, level.Gas, level.Am));
}

int computeItemNeedDiamond(int item, int needed) {
  return computeItemNeedDiamond1(item, needed - itemMgr->getItemCountByID(item));
}

int computeItemNeedDiamond1(int item, int count) {
  int row = item == 14009 ? 67 : 69;
  auto *steps = tables::para_client_client.find(row), *prices = tables::para_client_client.find(row + 1);
  if (count <= 0 || !steps || !prices || prices->Vector.empty()) return 0;
  auto band = std::ranges::count_if(steps->Vector, [&](int step) { return count >= step; });
  return count * prices->Vector[std::min(size_t(band), prices->Vector.size() - 1)];
}

double buildSeconds(const tables::building_data_building_dataRow& level) { return level.building_time * 1000. / std::max(1, player().nBldSpeed); }
int researchSeconds(const tables::technology_dataRow& level) { return int((int64_t(level.Time) * player().nResearchSpeedCorPara + 999) / 1000); }

}  // namespace utils
