#include "server/Supplies.h"
#include "common/Costs.h"
#include "common/Items.h"
#include "gen/tables/items_Item.h"
#include "server/Buildings.h"

namespace server {

namespace {

/// Of something that the next Command Center takes. Three times as much is enough, and of time as long as the work
/// itself, between half a day and a day.
struct Need {
  int resource;  // -1 for time
  int64_t has, enough;
  double share() const { return double(has) / double(enough); }
};

std::vector<Need> needs(const Player& player) {
  auto* next = buildings::row(CommandCenter, player.baseLevel() + 1);
  if (!next) next = buildings::row(CommandCenter, player.baseLevel());
  auto costs = costsOf(*next);
  int64_t time = next->building_time;
  std::vector<Need> all{{-1, 0, std::min(2 * time, std::clamp(time, day / 2, day))}};
  for (int resource = 0; resource < GAME_RESOURCE_TYPE_RMB; resource++)
    if (costs[resource]) all.push_back({resource, player.has(resource), 3 * costs[resource]});
  for (auto& item : tables::items_Item) {
    bool hurries = item.item_paratype == items::AnySpeedUp || item.item_paratype == items::BuildingSpeedUp;
    int resource = items::resourceIn(item.item_paratype);
    for (auto& need : all)
      if (need.resource == resource && (resource >= 0 || hurries))
        need.has += int64_t(player.items(item.id)) * item.para_changenum;
  }
  return all;
}

/// The longest that are no longer than that, or else the shortest, and as many as come near it.
itemData speedUps(int64_t seconds) {
  const tables::items_ItemRow* longest = nullptr;
  for (auto& item : tables::items_Item)  // the shortest first
    if (item.item_paratype == items::BuildingSpeedUp && (!longest || item.para_changenum <= seconds)) longest = &item;
  int64_t length = longest->para_changenum;
  return {.nItemID = longest->id, .nCnt = int(std::max<int64_t>(1, (seconds + length / 2) / length))};
}

/// In one of them: what a mine as good as the Base makes in an hour. Fights and fleets that gather bring more.
int64_t most(const Player& player, int resource) {
  auto place = std::ranges::find(buildings::resources, resource) - std::begin(buildings::resources);
  return buildings::madeAnHour(*buildings::row(CrystalMine + int(place), player.baseLevel()));
}

Gains supplies(const Player& player, int crates, int thousandths) {
  auto all = needs(player);
  Gains gains;
  for (; crates > 0; crates--) {
    auto& least = *std::ranges::min_element(all, {}, &Need::share);
    int64_t more = std::max(least.enough - least.has, least.enough / 5) * thousandths / 1000;
    if (least.resource < 0) {
      gains.push_back(speedUps(std::max(more, hour)));  // five minutes at a time would only be taps
      more = int64_t(gains.back().nCnt) * tables::items_Item.find(gains.back().nItemID)->para_changenum;
    } else {
      more = std::max<int64_t>(100, std::min(more, most(player, least.resource)) / 100 * 100);
      gains.push_back({.nItemID = least.resource, .nCnt = int(more)});
    }
    least.has += more;
  }
  return summed(gains);
}

}  // namespace

Gains unpacked(const Player& player, const Gains& gains) {
  auto all = summed(gains);
  auto found = std::ranges::find(all, quartermasterCrate, &itemData::nItemID);
  auto* crate = tables::items_Item.find(quartermasterCrate);
  if (found == all.end() || !crate) return gains;
  int crates = found->nCnt;
  all.erase(found);
  std::ranges::copy(supplies(player, crates, crate->para_changenum), std::back_inserter(all));
  return summed(all);
}

}  // namespace server
