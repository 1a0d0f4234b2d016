/*
 * Guards and sends the orders that spend premium currency or use items. The time and place of the
 * last spending tap lie in handOver.spent: costDiamond, useItem and useSpeedUpTools first turn
 * away a repeated tap, then record the present one and act. buyAndUse leaves both to costDiamond,
 * and finishCountdown merely sends.
 */
#include "src/app/util/Premium.h"

#include <cmath>

#include "engine/core/Clock.h"
#include "engine/scene/Director.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/items.h"
#include "gen/Texts.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/Player.h"
#include "src/app/HandOver.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Navigation.h"
#include "src/framework/DoubleTap.h"

/// The same finger has spent there a moment ago. What one tap buys may ask here twice.
static bool isSecondTap() {
  constexpr double sameTap = .05;  // seconds
  auto& [time, at] = handOver.spent;
  double ago = gameClock().seconds() - time;
  auto* tap = director->handled();
  // An order .02 seconds later belongs to the same tap and passes. After .05 seconds, one that is
  // near enough is held back until doubleTapSeconds are over. When no tap is being handled,
  // nothing is held back.
  return tap && ago > sameTap && ago < doubleTapSeconds && (tap->at - at).length() < doubleTapReach;
}
static void remember() {
  if (auto* tap = director->handled()) handOver.spent = {gameClock().seconds(), tap->at};
}

/// What was ordered just before may take resources for which credits would have to stand in: nobody knows the price.
static bool isUnsettled() {
  auto& net = *networkManager;
  return net.ordered<CSBudLevelUpReq>() || net.ordered<CSBdProduceReq>() || net.ordered<CSRepairReq>();
}

void utils::costDiamond(int price, const Callback<>& action) {
  if (isSecondTap() || isUnsettled()) return;
  // Checked before the tap is remembered, so a purchase that was refused for lack of credits does
  // not make the next tap look like a repetition.
  if (price > player().nRMB)
    return void(createView<CommonConfirmView>(texts::notEnoughGold(), [] { pushLayer<EarnCreditLayer>(); }));
  remember();
  action();
}

bool utils::finishCountdown(int id) {
  auto* running = cdMgr().getCDByID(id);
  // The time is rounded up to whole seconds, so .3 is sent as 1. A countdown that is gone gives
  // false, and no request goes out.
  return running && networkManager->send2Socket(
                        CSUseGoldspeedToolReq{.nCDID = id, .nLeftTime = int(std::ceil(running->nLeftTime))});
}

void ItemMgr::useItem(int id, int count) {
  if (isSecondTap()) return;
  remember();
  networkManager->send2Socket(CSUseItemReq{.nItemID = id, .nCnt = count});
}

bool ItemMgr::useSpeedUpTools(int countdown, int id, int count) {
  // For the caller a repeated tap looks like an order that was not sent.
  if (isSecondTap()) return false;
  remember();
  return networkManager->send2Socket(CSUseSpeedToolReq{.nCDID = countdown, .nItemID = id, .nCnt = count});
}

void ItemMgr::buyAndUse(int id, int count) {
  auto* row = tables::items_Item.find(id);
  if (!row) return warn("bag", "nothing to buy under the id " + std::to_string(id));
  utils::costDiamond(row->item_baseprice, Callback(this, [id, count] {
                       networkManager->send2Socket(CSShoppingItemReq{.nItemId = id, .nCount = count});
                     }));
}
