/*
 * Fills a player's shop when he begins and keeps it up to date. Bundles are offered for a limited
 * time, each with an Offer countdown that carries its id; when that ends, the bundle is offered
 * anew or withdrawn. Other products stay for good. Each delivery adds its credits to a sum, and
 * that sum lets the player open the purchase boxes one after another.
 */
#include "common/Items.h"
#include "gen/protocol/items.h"
#include "gen/protocol/player.h"
#include "gen/tables/cumulative_purchase_reward_sheet.h"
#include "gen/tables/productid_data.h"
#include "gen/texts/fleetCommand.h"
#include "server/Buildings.h"
#include "server/Rewards.h"
#include "server/Rules.h"

/// The store for real money. No billing service can be asked from here whether somebody has paid: nothing is delivered,
/// unless the world gives everything away for a test.

namespace server {

using Product = tables::productid_dataRow;
// Whatever lists items is a bundle and goes to vPkg; a product of credits alone goes to vSell.
static bool isBundle(const Product& product) { return !product.idis.empty(); }
static constexpr int once = 1;  // a bundle that is offered to beginners only

// Serves the first offer and each renewal: an entry that exists is filled up again instead of
// being added twice. The countdown's position is the bundle's id, by which the other rules find
// it.
static void offer(Player& player, const Product& bundle) {
  auto& all = player.data.stData.stShop.vPkg;
  auto offered = std::ranges::find(all, bundle.id, &RMBShopPkgItem::nExlID);
  if (offered == all.end()) offered = all.insert(offered, {.nExlID = bundle.id});
  offered->nCanBuyCnt = bundle.buy_maxcount;
  player.start(Offer, bundle.id, bundle.clientcd);
  player.note(RMBSHOP_PKG_CDTIME, bundle.id, bundle.clientcd);
}

static void withdraw(Player& player, int bundle) {
  std::erase_if(player.data.stData.stShop.vPkg, [&](auto& offered) { return offered.nExlID == bundle; });
  // After a sale the countdown still runs and has to go too, or its end would offer a bundle of
  // larger buy_maxcount again. When it has just ended, there is none left to stop.
  if (auto* time = player.countdown(Offer, bundle)) player.stop(time->id);
}

// The extra credits come with the first purchase only, and a negative plus counts as none: 500
// with a plus of 100 give 600 once and 500 later. An item without a number, or a number without an
// item, is dropped.
static Gains contents(const Product& product, bool first) {
  Gains gains{{rewards::Credits, product.credits + (first ? std::max(0, product.plus) : 0)}};
  for (size_t i = 0; i < std::min(product.idis.size(), product.num.size()); i++)
    gains.push_back({product.idis[i], product.num[i]});
  return gains;
}

static const Rules rules{
    begins("store",
           [](Player& player) {
             for (auto& product : tables::productid_data)
               if (isBundle(product)) offer(player, product);
               else player.data.stData.stShop.vSell.push_back({.nExlID = product.id});
           }),
    ends(Offer,
         [](Player& player, const Countdown& time) {
           player.stop(time.id);
           auto* bundle = tables::productid_data.find(time.pos);
           // A bundle that the table doesn't know any more goes as well.
           if (!bundle || bundle->buy_maxcount == once) withdraw(player, time.pos);
           else offer(player, *bundle);
         }),
    derives([](Player& player) {
      auto& shop = player.data.stData.stShop;
      bool canHave = player.world.givesProducts && !shop.vPkg.empty();  // else nobody is pressed to buy
      shop.nTuijian = canHave ? shop.vPkg.front().nExlID : 0;
    }),
    shows([](const Player& player, SCUserData& data) {
      // The time left is worked out from the countdowns for the data that is sent.
      for (auto& time : player.countdowns)
        for (auto& bundle : data.stData.stShop.vPkg)
          if (time.kind == Offer && time.pos == bundle.nExlID) bundle.nLeftTime = int32_t(time.end() - player.now());
    }),

    answers([](Player& player, const CSGooglePlayFahuoReq& request) {
      auto& all = tables::productid_data;
      auto product = std::ranges::find_if(
          all, [&](auto& p) { return p.productid == request.productID || p.ItemID == request.productID; });
      if (product == all.end()) return NotFound;
      if (!player.world.givesProducts) {
        player.say(SCGooglePlayFahuoResp{.strErr = texts::fleetCommand::noStore(), .productID = request.productID});
        return Fine;
      }
      auto& shop = player.data.stData.stShop;
      auto pack = std::ranges::find(shop.vSell, product->id, &RMBShopSellItem::nExlID);
      auto bundle = std::ranges::find(shop.vPkg, product->id, &RMBShopPkgItem::nExlID);
      // A bundle that was withdrawn is in neither list and can't be delivered.
      if (pack == shop.vSell.end() && bundle == shop.vPkg.end()) return NotFound;
      // Has to come before nBuyed is set below, as that decides whether this is the first
      // purchase. For a bundle it never is.
      give(player, contents(*product, pack != shop.vSell.end() && !pack->nBuyed));
      // Without the extra credits of a first purchase.
      player.basic().nBuyDiamondSum += product->credits;
      if (pack != shop.vSell.end()) pack->nBuyed = 1;
      else if (bundle->nCanBuyCnt > 0 && !--bundle->nCanBuyCnt) withdraw(player, product->id);
      player.say(SCGooglePlayFahuoResp{.nOk = 1, .productID = request.productID});
      return Fine;
    }),
    answers([](Player& player, const CSMulativePurchaseBoxOpenReq& request) {
      auto& basic = player.basic();
      auto* box = tables::cumulative_purchase_reward_sheet.find(request.nBoxID);
      if (!box) return NotFound;
      if (box->id <= basic.nMulativePurchaseBoxOpened) return DoneAlready;
      // After box 3 only box 4 can be opened, and only when the sum has reached its threshold; box
      // 5 has to wait even if the sum would do.
      if (box->id != basic.nMulativePurchaseBoxOpened + 1 || basic.nBuyDiamondSum < box->credit_purchase) return NotNow;
      basic.nMulativePurchaseBoxOpened = box->id;
      give(player, filled({{box->item1, box->itemCount1},
                           {box->item2, box->itemCount2},
                           {box->item3, box->itemCount3},
                           {box->item4, box->itemCount4}}));
      player.say(SCMulativePurchaseBoxOpenResp{.nBoxID = box->id});
      return Fine;
    }),
};

}  // namespace server
