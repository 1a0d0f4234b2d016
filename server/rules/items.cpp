/*
 * Uses items, sells them, and keeps the timed buffs of a base. An item is used from the store or
 * straight from the shop, and both ways end in use(), which pays out gains, starts a buff or moves
 * the base. Each buff is an entry in stCityBuf.vBuf tied by nCdID to a countdown, whose end erases
 * it. The effects rule sums what running buffs add, and showStatus derives the status that the map
 * shows.
 */
#include "gen/protocol/items.h"
#include "common/Deeds.h"
#include "common/Items.h"
#include "common/Sums.h"
#include "gen/protocol/player.h"
#include "gen/tables/city_buff_sheet.h"
#include "gen/tables/items_Item.h"
#include "server/Buffs.h"
#include "server/Buildings.h"
#include "server/Parameters.h"
#include "server/Places.h"
#include "server/Prices.h"
#include "server/Rewards.h"
#include "server/Rules.h"

namespace server {

// These have a price function of their own; everything else in the shop goes by priceOf.
static constexpr int materials[] = {TurretMaterial, HallMaterial};

/// Which base buff an item kind brings; 0 for none.
static int buffOf(int itemKind) {
  for (auto& buff : tables::city_buff_sheet)
    if (buff.item_type == itemKind) return buff.id;
  return 0;
}

/// A new buff takes the place of the one that runs.
static void startBuff(Player& player, int buff, int item, int64_t seconds) {
  // One entry for each buff id, so time is replaced and not added: with one hour left, a new
  // eight-hour buff runs eight hours, not nine.
  auto& all = player.data.stData.stCityBuf.vBuf;
  auto found = std::ranges::find(all, buff, &CityBuffItem::nID);
  if (found == all.end()) found = all.insert(found, {.nID = buff});
  player.stop(found->nCdID);
  // The Buff rule finds the entry by this countdown id, so it has to be the new one; a stale id
  // would leave the buff in place for good.
  found->nCdID = player.start(Buff, buff, seconds).id;
  // The effects rule looks this item up for its enhancement; shield() passes 0, as no item brought
  // it.
  found->nItmExl = item;
}

/// Whether a shield covers the base, and whether it burns.
static void showStatus(Player& player) {
  auto& buffs = player.data.stData.stCityBuf.vBuf;
  bool shielded = std::ranges::find(buffs, buffOf(items::PeaceShield), &CityBuffItem::nID) != buffs.end();
  // Two digits in one number: tens for the shield, ones for the fire. A shielded base that burns
  // shows 11, an open one that burns shows 1.
  player.basic().nShipStatus = 10 * shielded + (player.data.stData.stWallStatusInfo.nCDID > 0);
}

void shield(Player& player, int64_t seconds) {
  startBuff(player, buffOf(items::PeaceShield), 0, seconds);
  showStatus(player);  // the next fleet may arrive in the same second
}

void dropShield(Player& player) {
  auto& buffs = player.data.stData.stCityBuf.vBuf;
  auto found = std::ranges::find(buffs, buffOf(items::PeaceShield), &CityBuffItem::nID);
  // No shield is no fault. Otherwise the countdown stops along with the entry, so that none is
  // left running for a buff that is gone.
  if (found == buffs.end()) return;
  player.stop(found->nCdID);
  buffs.erase(found);
}

/// What an item does when it is used, and what that brings.
static Refusal use(Player& player, const tables::items_ItemRow& item, int count, Gains& gains) {
  // Widened before the product, which two ints could overflow.
  int64_t amount = int64_t(item.para_changenum) * count;
  // Only notes the gain; give() at the end pays it, and the caller shows the same list to the
  // client.
  auto gain = [&](int code) { gains.push_back({code, onWire(amount)}); };
  switch (item.item_paratype) {
    case items::Credits: gain(rewards::Credits); break;
    case items::Experience: gain(rewards::Experience); break;
    // Goes straight to the player and not through gains, so the reply does not list it.
    case items::Energy: addTo(player.basic().nTili, amount); break;  // may pass the most
    case items::Honor: gain(rewards::Honor); break;
    case items::Crate:
      // Each crate is drawn for itself, and the draws are then summed: ten crates are ten chances,
      // not one prize ten times.
      for (int i = 0; i < count; i++)
        std::ranges::copy(draw(player.world, item.para_changenum), std::back_inserter(gains));
      gains = summed(gains);
      break;
    case items::RobotRent: return rentRobot(player, amount);
    case items::RandomRelocation:
      if (count != 1) return BadInput;
      return moveBase(player, freePlace(player.world));
    default: {
      if (int resource = items::resourceIn(item.item_paratype); resource >= 0) {
        gain(resource);
        player.did(Deed::UsedResources, resource, count);
        break;
      }
      int buff = buffOf(item.item_paratype);
      // A buff takes one item at a time, as a second would only replace the first. An unknown kind
      // ends here as well.
      if (!buff || count != 1) return BadInput;
      startBuff(player, buff, item.id, amount);
    }
  }
  give(player, gains);
  return Fine;
}

static const Rules rules{
    begins("shield", [](Player& player) { shield(player, parameter(FirstShieldSeconds)); }),
    ends(Buff,
         [](Player& player, const Countdown& buff) {
           // Sought by countdown and not by buff id, so an entry that has been given a newer
           // countdown stays.
           std::erase_if(player.data.stData.stCityBuf.vBuf, [&](auto& b) { return b.nCdID == buff.id; });
           player.stop(buff.id);
         }),
    effects([](const Player& player, int id) {
      int64_t sum = 0;
      // Bonuses of different buffs add up: two whose items enhance this id by 10 and 5 give 15. A
      // buff without an item adds nothing.
      for (auto& buff : player.data.stData.stCityBuf.vBuf)
        if (auto* item = tables::items_Item.find(buff.nItmExl); item && item->enhance == id) sum += item->enhance_value;
      return sum;
    }),
    derives(showStatus),

    answers([](Player& player, const CSUseItemReq& request) {
      auto* item = tables::items_Item.find(request.nItemID);
      if (!item) return NoItem;
      // Checked before anything is taken; it also bounds the loop that opens crates.
      if (request.nCnt < 1 || request.nCnt > prices::mostAtOnce) return InputOutOfRange;
      if (auto refusal = player.takeItem(item->id, request.nCnt)) return refusal;
      Gains gains;
      if (auto refusal = use(player, *item, request.nCnt, gains)) return refusal;
      player.say(SCUseItemResp{.nOk = 1, .nType = REWARD_TYPE_ITEM, .vItems = gains});
      return Fine;
    }),
    answers([](Player& player, const CSShoppingReq& request) {
      if (request.nCount < 1 || request.nCount > prices::mostAtOnce) return InputOutOfRange;
      bool material = std::ranges::find(materials, request.nExcelId) != std::end(materials);
      int64_t price =
          material ? prices::ofMaterial(request.nExcelId, request.nCount) : priceOf(request.nExcelId) * request.nCount;
      // A price of zero or less means that it is not for sale, so nothing can be had for free.
      if (price <= 0) return NoItem;
      if (auto refusal = player.payCredits(price)) return refusal;
      player.addItem(request.nExcelId, request.nCount);
      player.say(SCShoppingResp{.nOk = 1});
      return Fine;
    }),
    answers([](Player& player, const CSShoppingItemReq& request) {
      if (request.nCount < 1 || request.nCount > prices::mostAtOnce) return InputOutOfRange;
      int64_t price = priceOf(request.nItemId) * request.nCount;
      if (price <= 0) return NoItem;
      if (auto refusal = player.payCredits(price)) return refusal;
      Gains gains;
      // Bought and used in one step: the item never enters the store, and the reply does not list
      // what it brought.
      if (auto refusal = use(player, *tables::items_Item.find(request.nItemId), request.nCount, gains)) return refusal;
      player.say(SCShoppingItemResp{.nItemId = request.nItemId, .nOk = 1});
      return Fine;
    }),
};

}  // namespace server
