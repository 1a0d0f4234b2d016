/*
 * Works out what mines hold from the time since they began to fill, so nothing has to be counted
 * up in between. Each mine refers to a countdown, and stored() turns its elapsed share into an
 * amount. When level or bonuses change the rate or the room, the derived values are set anew and
 * fill() starts another countdown that keeps the amount. Collecting restarts it empty, and a boost
 * is a second countdown whose item raises the rate.
 */
#include "common/Deeds.h"
#include "common/Items.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/player.h"
#include "gen/tables/items_Item.h"
#include "server/Buildings.h"
#include "server/Prices.h"
#include "server/Rules.h"

namespace server {

/// Mines fill a store of their own, which the player empties. The client counts along from the countdown that fills it.

static constexpr int boostEffects[] = {AntimatterByItem, CrystalByItem, ElectricityByItem,
                                       GasByItem};  // by resource: what a boost item adds to one mine
// What adds to the income from a resource, in thousandths. This list and its two neighbours are
// indexed by resource and have to keep the same order.
static constexpr int incomeEffects[] = {AntimatterIncome, CrystalIncome, ElectricityIncome, GasIncome};
static constexpr int boostKinds[] = {items::AntimatterBoost, items::CrystalBoost, items::ElectricityBoost,
                                     items::GasBoost};

// A store of 1200 that takes 3600 seconds holds 400 after 1200 seconds. The clamp keeps a
// countdown that is over at the full store; without a countdown there is nothing.
int64_t stored(const Player& player, const ResBuItem& mine) {
  auto* filling = player.countdown(mine.nPdCDID);
  if (!filling || !filling->seconds) return 0;
  return mine.nResMax * std::clamp<int64_t>(player.now() - filling->start, 0, filling->seconds) / filling->seconds;
}

// Collecting moves an amount from the stores to the deeds, so the sum does not drop when a store
// is emptied.
int64_t madeSoFar(const Player& player, int resource) {
  int64_t all = deeds(player, Deed::Collected, resource);
  for (auto& mine : player.data.stData.stBuInfo.stRes.vItem)
    if (resourceOf(player.typeAt(mine.nPos)) == resource) all += stored(player, mine);
  return all;
}

/// Begins to fill the store anew, with so much in it.
static void fill(Player& player, ResBuItem& mine, int64_t amount) {
  // Callers read stored() before they come here, as it depends on the countdown that ends now.
  player.stop(mine.nPdCDID);
  int64_t rate = std::max<int64_t>(1, mine.nResSpeed + mine.nResBnsSpeed);
  // A store of 5000 at 1000 an hour takes 18000 seconds. At least one second is kept, because the
  // amount is divided by it.
  auto& filling = player.start(FillStore, mine.nPos, std::max<int64_t>(1, mine.nResMax * hour / rate));
  // Moves the start into the past: 1250 in that store puts it 4500 seconds back, from which
  // stored() gets 1250 again.
  filling.start -= amount * filling.seconds / std::max(1, mine.nResMax);
  mine.nPdCDID = filling.id;
}

/// The item that boosts a mine: the cheapest the player has, or the one that credits buy.
static const tables::items_ItemRow* boostItem(const Player& player, int resource) {
  // The order of the table decides: the first owned row wins, else the first of the kind. Null
  // means that the table has none for this resource.
  const tables::items_ItemRow* first = nullptr;
  for (auto& row : tables::items_Item) {
    if (row.item_paratype != boostKinds[resource]) continue;
    if (player.items(row.id)) return &row;
    if (!first) first = &row;
  }
  return first;
}

static const Rules rules{
    derives([](Player& player) {
      auto& all = player.data.stData;
      int64_t income[GAME_RESOURCE_TYPE_RMB] = {};
      for (auto& mine : all.stBuInfo.stRes.vItem) {
        int type = player.typeAt(mine.nPos), resource = resourceOf(type);
        auto* row = buildings::row(type, player.levelAt(mine.nPos));
        if (!row) continue;
        int64_t bonus = player.effect(incomeEffects[resource]);
        if (auto* boost = player.countdown(mine.nBoostCDID))
          if (auto* item = tables::items_Item.find(boost->what); item && item->enhance == boostEffects[resource])
            bonus += item->enhance_value;
        // The bonus is the full rate less the base rate, so the two add up again. If both
        // madeAnHour and building_para1 are 1000, a bonus of 250 gives 250.
        int32_t bonusRate = int32_t(buildings::madeAnHour(*row) * (1000 + bonus) / 1000) - row->building_para1;
        income[resource] += row->building_para1 + bonusRate;
        auto room = int32_t(buildings::storeOf(*row));
        // An unchanged mine keeps its countdown, since each refill rounds down and could lose a
        // little.
        if (mine.nPdCDID && mine.nResSpeed == row->building_para1 && mine.nResBnsSpeed == bonusRate &&
            mine.nResMax == room)
          continue;
        // Has to be read before nResMax changes, as the old countdown measures the old room.
        int64_t amount = stored(player, mine);
        mine.nResSpeed = row->building_para1;
        mine.nResBnsSpeed = bonusRate;
        mine.nResMax = room;
        fill(player, mine, std::min<int64_t>(amount, mine.nResMax));
      }
      for (int resource = 0; resource < GAME_RESOURCE_TYPE_RMB; resource++)
        all.stResouce.vRes[resource].nBasePdu = int32_t(income[resource]);
    }),
    ends(FillStore, [](Player&, const Countdown&) {}),  // full: it waits for the player

    answers([](Player& player, const CSHavestResReq& request) {
      auto& mines = player.data.stData.stBuInfo.stRes.vItem;
      auto mine = std::ranges::find(mines, request.nPos, &ResBuItem::nPos);
      if (mine == mines.end()) return BadPosition;
      int64_t amount = stored(player, *mine);
      // Less than one whole unit is refused, and the store goes on filling instead of starting
      // over.
      if (!amount) return NothingToCollect;
      int resource = resourceOf(player.typeAt(mine->nPos));
      player.gain(resource, amount);
      player.did(Deed::Collected, resource, amount);
      fill(player, *mine, 0);
      player.say(SCHavestResResp{.nPos = mine->nPos, .nResType = resource, .nResValue = int32_t(amount)});
      return Fine;
    }),
    answers([](Player& player, const CSResBoostReq& request) {
      auto& mines = player.data.stData.stBuInfo.stRes.vItem;
      auto mine = std::ranges::find(mines, request.nBldPos, &ResBuItem::nPos);
      if (mine == mines.end() || !player.levelAt(mine->nPos)) return BadPosition;
      int resource = resourceOf(player.typeAt(mine->nPos));
      auto* item = boostItem(player, resource);
      if (!item) return NoItem;
      // Asked before the item is taken, since the last one may be used up by that; the answer
      // tells whether credits paid.
      bool owned = player.items(item->id) > 0;
      if (auto refusal = takeOrPay(player, item->id, item->item_baseprice)) return refusal;
      // A boost that still runs gets longer and keeps the item it began with, whose strength the
      // derived rate uses.
      if (auto* boost = player.countdown(mine->nBoostCDID)) {
        if (auto refusal = player.prolong(*boost, item->para_changenum)) return refusal;
      } else {
        auto& started = player.start(Boost, mine->nPos, item->para_changenum);
        started.what = item->id;
        mine->nBoostCDID = started.id;
      }
      player.did(Deed::BoostedMine, resource);
      player.say(SCResBoostResp{.nPos = mine->nPos, .bGold = !owned});
      return Fine;
    }),
    ends(Boost,
         [](Player& player, const Countdown& boost) {
           // Unlinks the mine first, while the countdown's id is still at hand.
           for (auto& mine : player.data.stData.stBuInfo.stRes.vItem)
             if (mine.nBoostCDID == boost.id) mine.nBoostCDID = 0;
           player.stop(boost.id);
         }),
};

}  // namespace server
