#include <numeric>

#include "common/Merchant.h"
#include "gen/protocol/items.h"
#include "gen/protocol/player.h"
#include "gen/tables/items_Item.h"
#include "gen/tables/SM_Shop_data.h"
#include "gen/tables/SM_specialitem_Sheet1.h"
#include "server/Buildings.h"
#include "server/Parameters.h"
#include "server/Rewards.h"
#include "server/Rules.h"

namespace server {

/// The merchant who brings four offers, and new ones every few hours.

namespace {
struct Visit {
  static constexpr auto name = "merchant";
  int64_t changed = 0;  // Unix time when he last brought other goods by himself
  void fields(Fields& f) { f("changed", changed); }
};
}  // namespace

static SMShopItem drawOffer(Player& player, int slot) {
  std::vector<const tables::SM_Shop_dataRow*> rows;
  int weights = 0, level = std::max(1, player.baseLevel());  // he may come before a new base stands
  auto& shown = player.data.stData.stSmShop.vItem;
  for (auto& row : tables::SM_Shop_data) {
    if (level < row.StartLevel || level > row.EndLevel) continue;
    if (std::ranges::any_of(shown, [&](auto& other) {
          return other.nID != slot && other.nItemID == row.ID1 && other.nCnt == row.Cnt1;
        }))
      continue;
    rows.push_back(&row), weights += row.DrawQuanzhong;
  }
  if (rows.empty()) return {.nID = slot};
  int ticket = player.world.random().whole(1, std::max(1, weights));
  size_t drawn = 0;
  while (drawn + 1 < rows.size() && (ticket -= rows[drawn]->DrawQuanzhong) > 0) drawn++;
  auto& row = *rows[drawn];
  SMShopItem offer{
      .nID = slot, .nItemID = row.ID1, .nCnt = row.Cnt1, .nBfPrice = row.Price_origin, .nQuanlity = row.Quanlity};
  if (row.Cry > 0) offer.nPrice = row.Cry, offer.nResType = GAME_RESOURCE_TYPE_CRYSTAL;
  else if (row.Elec > 0) offer.nPrice = row.Elec, offer.nResType = GAME_RESOURCE_TYPE_ELEC;
  else offer.nPrice = row.Price, offer.nResType = GAME_RESOURCE_TYPE_RMB;
  return offer;
}

static int secondsLeft(const Player& player) {
  for (auto& countdown : player.countdowns)
    if (countdown.kind == Merchant) return int(countdown.end() - player.now());
  return 0;
}

/// The client copies the time and the price of every answer.
static SCFlushSMShop shop(const Player& player) {
  SCFlushSMShop all{.stShop = player.data.stData.stSmShop};
  all.stShop.vSupverItem.clear();
  all.stShop.nFlushTime = secondsLeft(player);
  return all;
}

static void newStock(Player& player) {
  auto& stock = player.data.stData.stSmShop;
  stock.vItem.clear();
  for (int slot = 1; slot <= SMShopMAXNUM; slot++) stock.vItem.push_back(drawOffer(player, slot));
  stock.nFlushCost = parameter(MerchantFlushPrice);
}

/// Gas and antimatter are nothing to a Base that cannot have them yet.
static bool isUseful(const Player& player, int item) {
  constexpr int gas = 3, antimatter = 5;  // what such items hold
  auto* row = tables::items_Item.find(item);
  if (!row) return false;
  int level = player.baseLevel();
  return row->item_paratype == gas          ? level >= utils::getParaValue(GasLevel)
         : row->item_paratype == antimatter ? level >= utils::getParaValue(AntimatterLevel)
                                            : true;
}

static void newSpecial(Player& player) {
  std::vector<const tables::SM_specialitem_Sheet1Row*> rows;
  for (auto& row : tables::SM_specialitem_Sheet1)
    if (isUseful(player, row.ItemID)) rows.push_back(&row);
  if (rows.empty()) return;
  auto& row = *rows[size_t(player.world.random().whole(0, int(rows.size()) - 1))];
  player.data.stData.stSmShop.vSupverItem = {{.nID = specialOffer,
                                              .nItemID = row.ItemID,
                                              .nCnt = row.Cnt,
                                              .nPrice = row.Price,
                                              .nBfPrice = row.Price_origin,
                                              .nResType = GAME_RESOURCE_TYPE_RMB,
                                              .nQuanlity = 5}};
}

static void newVisit(Player& player) {
  newStock(player);
  newSpecial(player);
  player.start(Merchant, 0, parameter(MerchantSeconds));
}

static Refusal sell(Player& player, const SMShopItem& offer) {
  Amounts price{};
  price[offer.nResType] = offer.nPrice;
  if (auto refusal = player.pay(price)) return refusal;
  player.addItem(offer.nItemID, offer.nCnt);
  player.did(Deed::BoughtFromMerchant, offer.nItemID);
  player.say(SCSMShopBuyResp{.nOk = 1});
  return Fine;
}

/// Whoever buys when the goods have just changed by themselves may have asked for what was there before.
static bool isTooEarly(const Player& player) {
  constexpr int seconds = 5;
  return player.now() < player.own<Visit>().changed + seconds;
}

static const Rules rules{
    begins("merchant", newVisit),
    ends(Merchant,
         [](Player& player, const Countdown& visit) {
           player.stop(visit.id);
           newVisit(player);
           player.own<Visit>().changed = player.now();
           auto all = shop(player);
           all.stShop.vSupverItem = player.data.stData.stSmShop.vSupverItem;
           player.say(all);
         }),
    shows([](const Player& player, SCUserData& data) { data.stData.stSmShop.nFlushTime = secondsLeft(player); }),

    answers([](Player& player, const CSFlushSMShopReq&) {
      if (auto refusal = player.payCredits(player.data.stData.stSmShop.nFlushCost)) return refusal;
      newStock(player);
      player.own<Visit>().changed = 0;  // what he buys from now on is what he has asked for
      player.say(shop(player));
      return Fine;
    }),
    answers([](Player& player, const CSSMShopBuyReq& request) {
      if (isTooEarly(player)) return NotNow;
      auto& stock = player.data.stData.stSmShop;
      bool isSpecial = request.nID == specialOffer;
      auto& offers = isSpecial ? stock.vSupverItem : stock.vItem;
      auto offer = isSpecial ? offers.begin() : std::ranges::find(offers, request.nID, &SMShopItem::nID);
      if (offer == offers.end() || !offer->nItemID) return NotFound;
      if (auto refusal = sell(player, *offer)) return refusal;
      auto answer = shop(player);
      answer.stShop.vItem.clear();  // one alone: the client takes it for what was bought
      if (isSpecial) {
        newSpecial(player);
        answer.stShop.vSupverItem = stock.vSupverItem;
      } else {
        *offer = drawOffer(player, request.nID);
        answer.stShop.vItem = {*offer};
      }
      player.say(answer);
      return Fine;
    }),
};

}  // namespace server
