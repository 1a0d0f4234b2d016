/*
 * Checks the store for credits: its pages of bundles, the list of packs, the view of one bundle
 * and the rewards for credits bought. open() builds a player with a known shop and shows the store
 * over the city. Changes then arrive as SCPlayerInfoChange messages, and the widgets must follow
 * while the store stays open.
 */
#include "gen/protocol/changes.h"
#include "gen/protocol/items.h"
#include "gen/tables/productid_data.h"
#include "src/app/layers/base/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "tests/Client.h"
#include "tests/FullBase.h"

class Store : public Client {
protected:
  void open() {
    auto data = fullBase();
    // Enough for the first two reward boxes. The next one is at 30,000, which is why the text
    // speaks of 27,400 more.
    data.stData.stBasic.nBuyDiamondSum = 2600;
    // newbie is listed second in vPkg but expected on the first page. It is also the bundle that
    // the popup shows when it is given no id.
    data.stData.stShop = {.nTuijian = newbie,
                          .vPkg = {{.nExlID = army, .nLeftTime = 90, .nCanBuyCnt = 3},
                                   {.nExlID = newbie, .nLeftTime = 60, .nCanBuyCnt = 1}},
                          .vSell = {{.nExlID = 1}, {.nExlID = 2}, {.nExlID = 3, .nBuyed = 1}}};
    store().initPlayerData(data);
    utils::screens().createLayer(utils::makeScreen<MainCityLayer>());
    utils::pushLayer<EarnCreditLayer>();
    play(.5f);
    sent.clear();
  }
  static constexpr int newbie = 100, army = 105;
};

TEST_F(Store, sellsWhatIsOnOffer) {
  open();
  EXPECT_EQ(text("PageView/Panel_page/Text_title"), "NEWBIE GIFT");
  EXPECT_EQ(text("PageView/Panel_page#2/Text_limit"), "3 left to buy");
  EXPECT_EQ(text("Panel_reward/Text_reward"), "Buy 27,400 more Credits and get the next reward");
  // One of the two packs with nBuyed 0 bears the mark and the other doesn't, so nBuyed alone does
  // not decide it.
  for (auto [row, first] : {std::pair{"", false}, {"#2", true}, {"#3", false}})
    EXPECT_EQ(at("ScrollView_pack/Panel_pack" + std::string(row) + "/Panel_first").visible, first) << row;
  tap("ScrollView_pack/Panel_pack#2/Button_buy");
  ASSERT_TRUE(lastSent<CSGooglePlayFahuoReq>());
  EXPECT_EQ(lastSent<CSGooglePlayFahuoReq>()->productID, tables::productid_data.find(2)->productid);

  networkManager->receive(SCPlayerInfoChange{.vItems = {{.nType = RMBSHOP_PKG_DEL, .nID = newbie}}});
  EXPECT_EQ(text("PageView/Panel_page/Text_title"), "LEGENDARY ARMY");
  EXPECT_EQ(at("Panel_dots").children().size(), 1u);
}

TEST_F(Store, turnsNoPageWhenAnotherBundleGoes) {
  open();
  // Pages count from 0 here, while the paths of widgets count from 1: this is the page of the
  // army.
  at<Pages>("PageView").turnTo(1, 0);
  networkManager->receive(
      SCPlayerInfoChange{.vItems = {{.nType = RMBSHOP_PKG_EXLID, .nID = newbie, .nChangeTo = 101}}});
  play(.1f);
  // The first bundle has been replaced by 101 and the army has moved to the front. The view goes
  // with it, from page 1 to page 0, so the player still sees the bundle he was looking at.
  EXPECT_EQ(at<Pages>("PageView").page(), 0u);
  EXPECT_EQ(text("PageView/Panel_page/Text_title"), "LEGENDARY ARMY");
}

TEST_F(Store, showsABundleInFull) {
  open();
  utils::createView1<ProductPopupView>();  // the recommended one
  play(.5f);
  EXPECT_EQ(text("Panel_product/Panel_title/Text_title"), "NEWBIE GIFT");
  EXPECT_EQ(text("Panel_product/Button_buy/Text_price"), "$0.99");
  EXPECT_EQ(text("Panel_product/Button_buy/Text_worth"), "$54.61");
  utils::clearViews();
  // 103 is not among the bundles in vPkg, so the view closes and leaves the store on top.
  utils::createView1<ProductPopupView>(103);
  play(.1f);
  EXPECT_EQ(top(), "EarnCreditLayer") << "not on offer";
}

TEST_F(Store, rewardsOpenOneAfterTheOther) {
  open();
  tap("Panel_reward/Button_reward");
  ASSERT_EQ(top(), "CMulativePurchaseLayer");
  auto button = [this](int box) -> Widget& {
    return at("ScrollView_box/Panel_box#" + std::to_string(box) + "/Button_collect");
  };
  EXPECT_TRUE(button(1).touchable);
  EXPECT_FALSE(button(2).touchable) << "reached, but not its turn";
  tap(button(1));
  ASSERT_TRUE(lastSent<CSMulativePurchaseBoxOpenReq>());
  // The number is how many boxes have been opened. At 1 the first button disappears and the second
  // box has its turn; the third stays closed for want of credits.
  networkManager->receive(SCPlayerInfoChange{.vOnlines = {{CHANGE_nMulativePurchaseBoxOpened, 1}}});
  EXPECT_FALSE(button(1).visible);
  EXPECT_TRUE(button(2).touchable);
  EXPECT_FALSE(button(3).touchable) << "out of reach";
}
