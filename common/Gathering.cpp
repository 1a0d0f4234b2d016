/*
 * Works out how much a fleet can load of a resource and how long that takes, from the ships'
 * cargo, the owner's factors and the resource's weight.
 */
#include "common/Gathering.h"

#include "common/Parameters.h"
#include "gen/tables/ship_ship.h"

namespace fleets {

const tables::resData_resRow* goods(int resource) {
  // Indexed by resource type, where antimatter comes first: 0 gives row 4, 1 gives row 1.
  static constexpr int rows[] = {4, 1, 2, 3, 5};
  return resource >= 0 && resource < int(std::size(rows)) ? tables::resData_res.find(rows[resource]) : nullptr;
}

int weightOf(int resource) {
  // At least 1, because `gathering` divides by it.
  auto* row = goods(resource);
  return row ? std::max(1, row->Weight) : 1;
}

int levelFor(int resource) {
  constexpr int rows[] = {para::AntimatterLevel, para::CrystalLevel, para::ElectricityLevel, para::GasLevel};
  return resource >= 0 && resource < int(std::size(rows)) ? utils::getParaValue(rows[resource]) : 0;
}

int64_t cargo(const Ships& ships) {
  int64_t all = 0;
  for (auto& [id, number] : ships)
    if (auto* ship = tables::ship_ship.find(id)) all += int64_t(ship->ResWeight) * number;
  return all;
}
// The factor is in thousandths: 500 at 1200 makes 600.
int64_t cargo(const Ships& ships, const PlayerBasicInfo& owner) { return cargo(ships) * owner.nResWeightPara / 1000; }

int64_t gatheringTime(int amount, const PlayerBasicInfo& owner, int resource) {
  constexpr int hour = 3600;
  const int32_t speeds[] = {owner.nMineSpeed_AM, owner.nMineSpeed_Crystal, owner.nMineSpeed_Elec, owner.nMineSpeed_Gas,
                            owner.nMineSpeed_RMB};
  // Needs a resource from 0 to 4; `gathering` makes sure through `goods`.
  int64_t speed = std::max(1, speeds[resource]);
  // Rounds up: 10 at 7000 an hour take 6 seconds, not 5.
  return (int64_t(amount) * hour + speed - 1) / speed;
}

Gathering gathering(const Ships& ships, const PlayerBasicInfo& owner, int resource, int64_t left) {
  if (!goods(resource)) return {};
  int amount = int(std::min(cargo(ships, owner) / weightOf(resource), left));
  return {amount, gatheringTime(amount, owner, resource)};
}

}  // namespace fleets
