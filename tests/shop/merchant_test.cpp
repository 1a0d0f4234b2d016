/*
 * Checks the merchant's screen: buying, refreshing his goods, and what happens when the goods
 * change under an open question. In the MerchantScreen tests stock() plays the server and sends
 * new goods, while taps and play() stand for the player and for passing time. New goods appear on
 * the screen with a delay, so many tests tap or look in between, when what is shown and what is on
 * sale differ. The last test uses the Play fixture instead and waits for its purchase to arrive
 * rather than writing the answer itself.
 */
#include "common/Merchant.h"
#include "gen/protocol/items.h"
#include "gen/protocol/player.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/data/Offers.h"
#include "src/app/layers/base/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "tests/FullBase.h"
#include "tests/Play.h"

class MerchantScreen : public Client {
protected:
  static int& credits() { return playerData().stBasic.nRMB; }
  static void stock(std::vector<SMShopItem> offers, int cost = 0) {
    networkManager->receive(
        SCFlushSMShop{.stShop = {.nFlushTime = 60, .nFlushCost = cost, .vItem = std::move(offers)}});
  }
  // The slot is also the id that a purchase names. The price is 100 credits throughout, so tests
  // set the balance around that number.
  static SMShopItem offer(int slot, int item, int quality = 1) {
    return {.nID = slot,
            .nItemID = item,
            .nCnt = 1,
            .nPrice = 100,
            .nResType = GAME_RESOURCE_TYPE_RMB,
            .nQuanlity = quality};
  }
  // Slot 1 differs from the other three, so its name tells whether it has changed. best is the
  // quality of slot 4, which decides whether a refresh needs a question.
  void open(int best = 1) {
    store().initPlayerData(fullBase());
    stock({offer(1, peace), offer(2, crystal), offer(3, crystal), offer(4, crystal, best)});
    utils::screens().createLayer(utils::makeScreen<MainCityLayer>());
    utils::pushLayer<SmShopLayer>();
    play(1);
    // Drops what was sent while the screen was built, so that later checks of sent are about the
    // taps.
    sent.clear();
  }
  // Reads from the layer and not from the view on top, so the name can be had while a question
  // covers the goods.
  std::string sold() { return utils::find<Text>(utils::screens().layer()->widget(), "Panel_slot1/Text_name").text(); }
  static constexpr int peace = 13022, crystal = 11101;
};

TEST_F(MerchantScreen, onlyWhatWasAskedForIsBought) {
  open();
  // Exactly the price is not enough here; one credit more is.
  credits() = 100;
  tap("Panel_slot1/Button_buy");
  ASSERT_EQ(top(), "BuySmConfirmLayer");
  play(.5f);
  tap("Panel_buyconfirm/Button_buy");
  EXPECT_TRUE(sent.empty()) << "he wants to see more than that";
  credits() = 101;
  play(3);
  tap("Panel_buyconfirm/Button_buy");
  ASSERT_TRUE(lastSent<CSSMShopBuyReq>());
  std::string before = sold();
  networkManager->receive(SCSMShopBuyResp{.nOk = 1});
  // The new goods are known from here on, but the slot keeps its old name for at least a second
  // and changes within the next three.
  stock({offer(1, crystal)});
  play(1);
  EXPECT_EQ(sold(), before) << "until the goods have flown off";
  play(3);
  EXPECT_EQ(top(), "SmShopLayer");
  EXPECT_NE(sold(), before);

  tap("Panel_slot1/Button_buy");
  play(.5f);
  tap("Panel_buyconfirm/Button_buy");
  stock({offer(1, peace)});
  play(1);
  // Takes the views away while the goods of this second purchase may still be on the move. The
  // slot must show its new goods nevertheless.
  utils::clearViews();  // his alliance has sent him away
  play(1);
  EXPECT_EQ(sold(), before) << "what he has bought is sold no more";

  stock({offer(1, crystal)});
  play(1);
  tap("Panel_slot1/Button_buy");
  play(.5f);
  stock({offer(1, peace)});  // somebody else's doing: the question is about nothing
  play(1);
  EXPECT_EQ(top(), "SmShopLayer");
  EXPECT_EQ(sold(), before);
}

/// His goods have changed while the line was broken.
TEST_F(MerchantScreen, asksForNothingThatIsGone) {
  open();
  std::string before = sold();
  tap("Panel_slot1/Button_buy");
  ASSERT_EQ(top(), "BuySmConfirmLayer");
  auto all = fullBase();
  // Slot 1 now has other goods than the open question is about. They come with the login data
  // instead of a stock message, and the question has to close all the same.
  all.stData.stSmShop.vItem = {offer(1, crystal)};
  networkManager->receive(SCWeakLoginData{.stData = all.stData, .ver = GlobalVar->Version});
  play(1);
  EXPECT_EQ(top(), "SmShopLayer");
  EXPECT_NE(sold(), before);
}

TEST_F(MerchantScreen, theOfferOfTheDayIsForSale) {
  open();
  // The offer of the day comes in a list of its own. It is bought under the id specialOffer, not
  // under the 1 that offer() puts into it.
  networkManager->receive(SCFlushSMShop{.stShop = {.vSupverItem = {offer(1, peace, 5)}}});
  play(1);
  credits() = 1000;
  shot("merchant");
  tap("Panel_super/Button_buy");
  ASSERT_EQ(top(), "BuySmConfirmLayer");
  play(.5f);
  tap("Panel_buyconfirm/Button_buy");
  ASSERT_TRUE(lastSent<CSSMShopBuyReq>());
  EXPECT_EQ(lastSent<CSSMShopBuyReq>()->nID, specialOffer);
  // No purchase response is sent here: a changed offer of the day is enough for the client to take
  // the purchase as done.
  networkManager->receive(SCFlushSMShop{.stShop = {.vSupverItem = {offer(1, crystal, 5)}}});
  play(.5f);
  EXPECT_EQ(top(), "NoticeLayer") << "it is his";
  play(4);
  EXPECT_EQ(top(), "SmShopLayer");
}

TEST_F(MerchantScreen, asksBeforeTheBestOfferGoes) {
  // Quality 4 is refreshed at once, quality 5 brings a question first. In both cases the tap on
  // slot 1 must not open a purchase.
  for (int best : {4, 5}) {
    open(best);
    tap("Panel_refresh/Button_refresh");
    EXPECT_EQ(bool(lastSent<CSFlushSMShopReq>()), best < 5);
    EXPECT_EQ(top() == "MessageBoxView", best == 5);
    tap("Panel_slot1/Button_buy");
    EXPECT_NE(top(), "BuySmConfirmLayer") << "of goods that are about to go";
    networkManager->receive(SCFlushSMShop{});
  }
}

TEST_F(MerchantScreen, sellsNothingThatIsAboutToChange) {
  open();
  // The screen still shows the old goods for a moment, and slot 4 is the last to change. A tap
  // then would ask about something else than what he sees, so it does nothing until a second has
  // passed.
  stock({offer(1, crystal), offer(2, peace), offer(3, peace), offer(4, peace)});
  tap("Panel_slot4/Button_buy");  // the last one to go
  EXPECT_EQ(top(), "SmShopLayer");
  play(1);
  tap("Panel_slot4/Button_buy");
  EXPECT_EQ(top(), "BuySmConfirmLayer");
}

TEST_F(MerchantScreen, paysForNoOthersWhenTheyHaveComeByThemselves) {
  open(5);
  tap("Panel_refresh/Button_refresh");
  ASSERT_EQ(top(), "MessageBoxView");
  // The offer of quality 5 that the question was about has gone by itself. Confirming now must
  // send nothing, or he would give up new goods he has not seen.
  stock({offer(1, crystal), offer(2, peace), offer(3, crystal), offer(4, crystal)});
  play(2);
  tap("Panel_confirmspeedup/Button_upgradenow");
  EXPECT_TRUE(sent.empty());
  tap("Panel_refresh/Button_refresh");
  EXPECT_TRUE(lastSent<CSFlushSMShopReq>());
}

TEST_F(MerchantScreen, refreshesNothingUnseen) {
  open();
  tap("Panel_refresh/Button_refresh");
  stock({offer(1, crystal), offer(2, crystal), offer(3, crystal), offer(4, crystal)});
  // The answer to the first refresh is there, but its goods are not on the screen yet. This tap is
  // ignored, so the count stays at 1 until a second has passed.
  tap("Panel_refresh/Button_refresh");
  EXPECT_EQ(sentOf<CSFlushSMShopReq>(), 1);
  play(1);
  tap("Panel_refresh/Button_refresh");
  EXPECT_EQ(sentOf<CSFlushSMShopReq>(), 2);
}

TEST_F(Play, buysFromTheMerchant) {
  ASSERT_TRUE(reaches("MainScene"));
  auto& player = ::store();
  auto offer = std::ranges::find_if(player.offers->nSmShopData, [&](auto& slot) {
    auto& [id, goods] = slot;
    // Strictly less, since the merchant wants to see more than the price. Credits are kept apart
    // from the other resources and are read from the basic data.
    return goods.nPrice < (goods.nResType == GAME_RESOURCE_TYPE_RMB ? player._playerData.stBasic.nRMB
                                                                    : player.resource(goods.nResType));
  });
  ASSERT_NE(offer, player.offers->nSmShopData.end());
  // A copy, as the purchase may change the list of offers while the goods are still needed below.
  auto goods = offer->second;
  utils::pushLayer<SmShopLayer>();
  play(1);
  tap("Panel_slot" + std::to_string(goods.nID) + "/Button_buy");
  play(1);
  tap("Panel_buyconfirm/Button_buy");
  EXPECT_TRUE(until([&] { return itemMgr->getItemCountByID(goods.nItemID) >= goods.nCnt; }, 5));
  EXPECT_TRUE(shows("SmShopLayer"));
}
