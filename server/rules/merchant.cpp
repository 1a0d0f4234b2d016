#include "common/Merchant.h"
#include "common/Costs.h"
#include "common/Deeds.h"
#include "common/Items.h"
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
  int64_t changed = 0;          // Unix time when he last brought other goods by himself
  std::map<int, int64_t> sold;  // since then by offers of the day, by resource
  void fields(Fields& f) { f("changed", changed), f("sold", sold); }
};
}  // namespace

static SMShopItem drawOffer(Player& player, int slot) {
  std::vector<const tables::SM_Shop_dataRow*> rows;
  std::vector<int> weights;
  int level = std::max(1, player.baseLevel());  // he may come before a new base stands
  auto& shown = player.data.stData.stSmShop.vItem;
  for (auto& row : tables::SM_Shop_data) {
    if (level < row.StartLevel || level > row.EndLevel) continue;
    if (std::ranges::any_of(shown, [&](auto& other) {
          return other.nID != slot && other.nItemID == row.ID1 && other.nCnt == row.Cnt1;
        }))
      continue;
    rows.push_back(&row), weights.push_back(row.DrawQuanzhong);
  }
  if (rows.empty()) return {.nID = slot};
  auto& row = *rows[draw(player.world, weights)];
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

/// The largest package of a resource that holds no more than that, or the smallest. The given one is the largest of
/// all.
static const tables::items_ItemRow& packageOf(int64_t most, const tables::items_ItemRow& given) {
  auto* best = &given;
  for (auto& item : tables::items_Item) {
    if (item.item_lable < 0 || item.item_paratype != given.item_paratype || item.para_changenum > given.para_changenum)
      continue;
    bool isMore = item.para_changenum > best->para_changenum;
    if (best->para_changenum > most ? !isMore : isMore && item.para_changenum <= most) best = &item;
  }
  return *best;
}

/// The offer of the day grows with the base: all of a visit hold a few times what the next Command Center costs, so
/// that whoever buys them still has to choose what to build.
static void newSpecial(Player& player) {
  constexpr int times = 3;
  int level = player.baseLevel();
  auto* next = buildings::row(CommandCenter, level + 1);
  auto costs = costsOf(next ? *next : *buildings::row(CommandCenter, level));
  std::vector<std::pair<const tables::SM_specialitem_Sheet1Row*, const tables::items_ItemRow*>> offers;
  for (auto& row : tables::SM_specialitem_Sheet1)  // what the next level does not need is of no use yet
    if (auto* item = tables::items_Item.find(row.ItemID))
      if (int resource = items::resourceIn(item->item_paratype); resource >= 0 && costs[resource])
        offers.emplace_back(&row, item);
  if (offers.empty()) return;
  auto [row, given] = offers[size_t(player.world.random().whole(0, int(offers.size()) - 1))];
  int resource = items::resourceIn(given->item_paratype);
  auto& item = packageOf(times * costs[resource] - player.own<Visit>().sold[resource], *given);
  int before = item.item_baseprice * row->Cnt;
  player.data.stData.stSmShop.vSupverItem = {{.nID = specialOffer,
                                              .nItemID = item.id,
                                              .nCnt = row->Cnt,
                                              .nPrice = before * row->Price / row->Price_origin,
                                              .nBfPrice = before,
                                              .nResType = GAME_RESOURCE_TYPE_RMB,
                                              .nQuanlity = 5}};
}

static void newVisit(Player& player) {
  player.own<Visit>().sold.clear();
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
        if (auto* item = tables::items_Item.find(offer->nItemID))
          player.own<Visit>().sold[items::resourceIn(item->item_paratype)] +=
              int64_t(item->para_changenum) * offer->nCnt;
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
