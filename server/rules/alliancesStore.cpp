/*
 * Runs the alliance's shop in two steps: members with the right to it fill the stock from the
 * alliance's points, and members buy from that stock with their own honour. Both go through trade,
 * which works out the new stock first and writes it at the end.
 */
#include "gen/protocol/allianceWork.h"
#include "gen/tables/alliance_store_Store.h"
#include "server/Alliances.h"
#include "server/Rules.h"

namespace server {

/// What the alliance has in stock for its members.

GangShopInfo stockOf(const Alliance& all) {
  GangShopInfo info;
  // Rows that are sold out stay in the map with a count of 0 and are not shown.
  for (auto& [row, count] : all.stock)
    if (count > 0 && info.vItem.size() < GANG_SHOP_MAX) info.vItem.push_back({row, count});
  return info;
}

static Refusal trade(Player& player, const CSGangShopBuyReq& request) {
  enum { Stock, Buy };
  constexpr int most = 99999;  // pieces at once, and in stock
  int id = player.basic().nGangID;
  auto* row = tables::alliance_store_Store.find(request.nXlsID);
  if (!id) return HasNoAlliance;
  if (!row || (request.nBuyType != Stock && request.nBuyType != Buy)) return BadInput;
  if (request.nBuyCnt < 1 || request.nBuyCnt > most) return InputOutOfRange;
  // Worked out in 64 bits: 99999 pieces at 30000 make 2999970000, more than an int32_t holds.
  int64_t price = int64_t(row->store_item_price) * request.nBuyCnt;
  auto& all = alliance(player.world, id);
  auto found = all.stock.find(row->id);
  int stock = found == all.stock.end() ? 0 : found->second;
  if (request.nBuyType == Stock) {
    if (auto refusal = may(player, &Rights::purchaseitems)) return refusal;
    if (all.points < price) return NoResources;
    if (stock + request.nBuyCnt > most) return InputOutOfRange;
    stock += request.nBuyCnt;
  } else {
    if (stock < request.nBuyCnt) return NotInStock;
    if (player.basic().nGangHonor < price) return NoResources;
    stock -= request.nBuyCnt;
    // The cast loses nothing, as the price was just found to be no greater than his honour, and
    // the honour cannot fall below zero.
    player.basic().nGangHonor -= int32_t(price);
    player.addItem(row->store_item_id, request.nBuyCnt);
  }
  // Reached only when no check has refused, so points and stock change together.
  change(player.world, id, [&](Alliance& all) {
    if (request.nBuyType == Stock) all.points -= price;
    all.stock[row->id] = stock;
  });
  player.say(SCGangShopBuyResp{.nXlsID = row->id, .nBuyType = request.nBuyType, .nCntChangeTo = stock});
  return Fine;
}

static const Rules rules{
    answers([](Player& player, const CSGangShopListReq&) {
      int id = player.basic().nGangID;
      if (!id) return HasNoAlliance;
      player.say(SCGangShopListResp{.stShop = stockOf(alliance(player.world, id))});
      return Fine;
    }),
    answers(trade),
};

}  // namespace server
