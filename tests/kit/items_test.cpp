/*
 * Follows items from the shop through the choice of a number to the message about what was gained.
 * No server plays along: own() and the tests feed its messages into receive(), and lastSent()
 * shows what the client would have asked of it. Screens are reached through on(), which looks in
 * the topmost one, so the order of opening and closing matters.
 */
#include "gen/protocol/items.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/player.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "tests/Client.h"

class Items : public Client {
protected:
  Items() {
    SCUserData player;
    player.stData.stResouce.vRes.resize(4);
    player.stData.stBuilding.vItem.resize(52);
    // The list has to be sized before this index is used. Level 10 is also what makes the gas
    // button visible in the first test.
    player.stData.stBuilding.vItem[26].nLevel = 10;  // the command centre
    store().initPlayerData(player);
  }
  void own(int id, int count) {
    networkManager->receive(SCPlayerInfoChange{.vItems = {{ITEM_CHANGE_COUNT, id, count}}});
    play(.1f);
  }
  // Searches the topmost screen at the time of the call, so the same path can mean another widget
  // after a tap.
  Widget& on(const std::string& path) { return utils::find(utils::screens().top()->widget(), path); }
};

TEST_F(Items, whatIsMissingIsBoughtWhatIsOwnedIsUsed) {
  utils::pushLayer<ResStationLayer>();
  EXPECT_TRUE(on("Panel_lable/Button_war").visible);  // gas from level 10
  EXPECT_FALSE(on("Panel_lable/Button_buff").visible);
  EXPECT_TRUE(on("Panel_list/ScrollView_shop/Panel_shelf/Button_buy").visible);
  own(11101, 3);
  EXPECT_FALSE(on("Panel_list/ScrollView_shop/Panel_shelf/Button_buy").visible);
  tap(on("Panel_list/ScrollView_shop/Panel_shelf/Button_use"));
  EXPECT_EQ(top(), "UseItemLayer");
}

TEST_F(Items, asManyAreUsedAsWereChosen) {
  // With one item there is nothing to choose and 1 is sent. With 250 the choice starts at 1, and a
  // single tap on + makes it 2.
  for (int owned : {1, 250}) {
    own(11101, owned);
    utils::createView1<UseItemLayer>(11101);
    play(.1f);
    EXPECT_EQ(on("Panel_use/Panel_count").visible, owned > 1);
    if (owned > 1) tap(on("Panel_use/Panel_count/Button_+"));
    tap(on("Panel_use/Button_use"));
    auto* request = lastSent<CSUseItemReq>();
    ASSERT_TRUE(request);
    EXPECT_EQ(request->nItemID, 11101);
    EXPECT_EQ(request->nCnt, owned > 1 ? 2 : 1);
    EXPECT_EQ(top(), "");
  }
  // The answer is fed in by hand, and three gains come back so that the list has a third row to
  // look at.
  networkManager->receive(SCUseItemResp{.nOk = 1, .nType = REWARD_TYPE_ITEM, .vItems = {{1, 500}, {2, 500}, {3, 500}}});
  play(.4f);
  EXPECT_EQ(top(), "UseSuccessLayer");
  EXPECT_EQ(utils::find<Text>(on("Panel_result/ScrollView_list"), "Panel_item#3/Text_itemcount").text(), "+500");
  tap({320, 1100});
  EXPECT_EQ(top(), "");
}

TEST_F(Items, onlyResourcesAreSaidToBeStored) {
  // Crystal and antimatter are said to be stored; credits and speed-ups end with a full stop after
  // the name. Only this part of the sentence is compared.
  for (auto& [gain, told] : {std::pair{itemData{1, 500}, "500 Crystal and it has been stored"},
                             {itemData{0, 20}, "20 Antimatter and it has been stored"},
                             {itemData{100, 500}, "500 Credits."},
                             {itemData{12101, 2}, "2 Speed-Up 5 min."}}) {
    networkManager->receive(SCUseItemResp{.nOk = 1, .nType = REWARD_TYPE_ITEM, .vItems = {gain}});
    play(.1f);
    auto* bar = dynamic_cast<Text*>(&on("Panel_item/Text_des"));
    EXPECT_NE(bar->text().find(told), std::string::npos) << bar->text();
  }
}
