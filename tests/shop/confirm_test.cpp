/*
 * Checks the views that ask before credits are spent: for ending a countdown, for a general offer
 * and for goods of the shop. The tests write the balance and the countdowns straight into the
 * client's store, let a view play, tap its buttons and look at the price, the request sent and the
 * view that remains. A price can change while its view is open, and much here is about what a tap
 * means then.
 */
#include "gen/protocol/buildings.h"
#include "gen/protocol/items.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/GlobalVar.h"
#include "src/app/layers/shop/Screens.h"
#include "src/app/util/Prices.h"
#include "tests/Client.h"

class Purchases : public Client {
protected:
  Purchases() {
    GlobalVar->initParamsClient();
    credits() = 500;
  }
  // A reference, so a test sets the balance by assigning to it. The constructor leaves 500 for
  // those that don't.
  static int& credits() { return playerData().stBasic.nRMB; }
  std::string price(const std::string& button) { return text(button + "/num_gold"); }
  static constexpr int item = 14001;  // for 2000
};

TEST_F(Purchases, theEndOfACountdownGetsCheaper) {
  constexpr int id = 7;
  // The view is given the id alone, so writing to this countdown changes what an open view shows
  // and charges.
  auto& running = store()._cdMgr->cdList[id];
  running.nLeftTime = 3600.9;
  utils::createView<BuyConfirmCDCreditLayer>(id);
  play(.3f);
  EXPECT_EQ(price("Panel_buy_confirm/Button_confirm"), "150");
  running.nLeftTime = 6.5;
  play(.1f);
  EXPECT_EQ(price("Panel_buy_confirm/Button_confirm"), "1");
  tap("Panel_buy_confirm/Button_confirm");
  auto* asked = lastSent<CSUseGoldspeedToolReq>();
  ASSERT_TRUE(asked);
  EXPECT_EQ(asked->nCDID, id);
  // 6.5 seconds are reported as 6: the fraction is dropped, not rounded up.
  EXPECT_EQ(asked->nLeftTime, 6);
  EXPECT_EQ(top(), "");

  utils::createView<BuyConfirmCDCreditLayer>(id);
  running.nLeftTime = 5;  // about to end by itself
  play(.1f);
  EXPECT_EQ(top(), "");
}

TEST_F(Purchases, paysOnceTheBalanceCoversIt) {
  int done = 0;
  Owner me;
  // One credit more than the balance of 500. The first tap leads to the store and leaves this view
  // open beneath it; with 501, exactly the price, the same button pays.
  utils::createView1<BuyConfirmCommonView>("Now?", "Yes", 501, Callback(&me, [&] { done++; }));
  tap("Panel_buy_confirm/Button_now");
  EXPECT_EQ(top(), "CommonConfirmView");  // the store is offered
  utils::popView(false);
  play(.1f);
  credits() = 501;
  tap("Panel_buy_confirm/Button_now");
  EXPECT_EQ(done, 1);
  EXPECT_EQ(top(), "");
}

TEST_F(Purchases, nobodyPaysForACountdownThatIsGone) {
  store()._cdMgr->cdList[7].nLeftTime = 60;
  utils::createView1<BuyConfirmCommonView>("Now?", "Yes", utils::offerToEnd(7), Callback<>());
  play(1.2f);
  EXPECT_EQ(text("Panel_buy_confirm/Text_time"), "Time Remaining: 00:01:00");
  // The offer depends on the countdown. Once that is gone there is nothing left to sell, and the
  // view closes without a tap.
  store()._cdMgr->cdList.clear();
  play(1.2f);
  EXPECT_EQ(top(), "");
}

/// What is confirmed is what happens: a price that has risen wants to be read first.
TEST_F(Purchases, followsItsOfferUntilThereIsNone) {
  // The view asks for the terms again through a lambda that reads this variable, so assigning to
  // it changes the offer under an open view. Empty means that there is no offer any more.
  std::optional<Terms> offer = Terms{100};
  int done = 0;
  Owner me;
  Callback<> paid(&me, [&] { done++; });
  const std::string button = "Panel_buy_confirm/Button_now";
  utils::createView1<BuyConfirmCommonView>(
      "Now?", "Yes", [&] { return offer; }, paid);
  play(.3f);
  offer = Terms{300};
  // Calls the button directly, as the price has gone from 100 to 300 with no frame between. The
  // press shows the new price and pays nothing; a tap .3 seconds later is still too early.
  at(button).onRelease();  // before a frame has shown it
  EXPECT_EQ(price(button), "300");
  play(.3f);
  tap(button);
  EXPECT_EQ(done, 0);
  play(1);
  // A price that falls, from 300 to 200, needs no second reading: the tap pays at once.
  offer = Terms{200};
  tap(button);
  EXPECT_EQ(done, 1);

  utils::createView1<BuyConfirmCommonView>(
      "Now?", "Yes", [&] { return offer; }, paid);
  offer = {};
  at(button).onRelease();
  play(.3f);
  EXPECT_EQ(top(), "");
  EXPECT_EQ(done, 1);
}

TEST_F(Purchases, severalOfAnItemAreAskedForTwice) {
  credits() = 9000;  // for four
  utils::createView1<BuyConfirmLayer>(item, Vec2{500, 60});
  auto& more = at("Panel_buyconfirm/Panel_buy_count/Slider_useitem/Button_+");
  EXPECT_EQ(price("Panel_buyconfirm/Button_buy"), "2,000");
  // 9000 credits buy four at 2000. Five taps from one would make six, but the count stops at four.
  for (int i = 0; i < 5; i++) tap(more);
  EXPECT_EQ(price("Panel_buyconfirm/Button_buy"), "8,000");
  tap("Panel_buyconfirm/Button_buy");
  ASSERT_EQ(top(), "BuyConfirmAgainView");
  EXPECT_TRUE(sent.empty());
  tap("Panel_buy_confirm/Button_now");
  auto* asked = lastSent<CSShoppingReq>();
  ASSERT_TRUE(asked);
  EXPECT_EQ(asked->nCount, 4);
  // A refusal leaves the question open, so that he can try again. The success below closes it.
  networkManager->receive(SCShoppingResp{.nOk = 0});
  EXPECT_EQ(top(), "BuyConfirmAgainView");
  networkManager->receive(SCShoppingResp{.nOk = 1});
  EXPECT_EQ(top(), "BuyConfirmLayer");  // it shows what was bought
  play(3);
  EXPECT_EQ(top(), "");
}

TEST_F(Purchases, oneItemIsUsedAtOnce) {
  // Exactly the price of one. The request goes out with the first tap, without the second question
  // that several items bring.
  credits() = 2000;
  utils::createView1<BuyConfirmLayer>(item);
  tap("Panel_buyconfirm/Button_buy");
  auto* asked = lastSent<CSShoppingItemReq>();
  ASSERT_TRUE(asked);
  EXPECT_EQ(asked->nCount, 1);
}
