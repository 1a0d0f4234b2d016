/*
 * Checks the player's bag: how its rows are laid out, how they follow changes of the stock, and
 * what the use button does for different items. open() fills the item manager and shows the bag;
 * from then on the tests tap widgets by their path and play the server's part by handing messages
 * to networkManager. What counts is the view on top, the texts shown and the request last sent.
 */
#include "gen/protocol/changes.h"
#include "gen/protocol/items.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "src/app/data/CDMgr.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/layers/base/Screens.h"
#include "src/app/layers/shop/Screens.h"
#include "tests/Client.h"
#include "tests/FullBase.h"

class Bag : public Client {
protected:
  void open(const std::vector<itemData>& items) {
    itemMgr->initData(items);
    utils::createView1<PackageLayer>();
    play(1);
  }
  // Rows and columns count from 1, with four cells to a row. The panel that opens below a chosen
  // item is a Panel_row as well, so it takes a number and the rows under it move up by one.
  Widget& cell(int row, int column) {
    return at("ScrollView_item/Panel_row#" + std::to_string(row) + "/Panel_cell" + std::to_string(column));
  }
  std::string count(int row, int column) {
    return utils::find<Text>(cell(row, column), "FileNode_item/Panel_item/item_num").text();
  }
  // A count of 0 goes out as a deletion. Other counts are the new total, not the difference.
  static void change(int item, int count) {
    networkManager->receive(SCPlayerInfoChange{
        .vItems = {{.nType = count ? ITEM_CHANGE_COUNT : ITEM_CHANGE_DEL, .nID = item, .nChangeTo = count}}});
  }
  static constexpr int crystal = 11101, relocation = 14001, toLeader = 14003;
};

TEST_F(Bag, tellsBelowTheChosenItemUntilItIsUsedUp) {
  store().initPlayerData(fullBase());
  utils::screens().createLayer(utils::makeScreen<MainCityLayer>());
  // Five items, so that the last one stands alone in the second row and shows when rows or cells
  // move.
  open({{crystal, 1}, {11102, 2}, {11103, 3}, {11104, 4}, {toLeader, 5}});
  EXPECT_EQ(count(2, 1), "5");
  tap(cell(1, 1));
  ASSERT_TRUE(at("ScrollView_item/Panel_row#2/Panel_use").visible);
  EXPECT_EQ(count(3, 1), "5") << "the rows below make room";
  tap("ScrollView_item/Panel_row#2/Panel_use/Button_use");
  EXPECT_EQ(top(), "UseItemLayer");
  utils::popView(false);
  play(.1f);

  change(crystal, 0);
  EXPECT_FALSE(at("ScrollView_item/Panel_row/Panel_use").visible);
  EXPECT_EQ(count(1, 4), "5") << "the others close up";
  // Its id, 14001, is lower than 14003 in the cell before it, so the place comes from the order of
  // arrival and not from the id.
  change(relocation, 7);
  EXPECT_EQ(count(2, 1), "7") << "what is new comes last";

  utils::pushLayer<EarnCreditLayer>();
  play(.1f);
  // The store covers the bag when this arrives. The bag must have taken note by the time it is on
  // top again.
  change(14002, 8);
  utils::popLayer();
  play(.1f);
  EXPECT_EQ(count(2, 2), "8") << "also what was bought over it";
}

/// Nothing else shows what a Blind Jump has done.
TEST_F(Bag, tellsWhereTheBaseStandsOnceItHasMoved) {
  open({{14002, 1}});
  // A position is x * 10000 + y, so 3000400 reads as 300, 400.
  networkManager->receive(SCMoveCityResp{.nOK = 1, .nPos = 3000400});
  EXPECT_EQ(top(), "NoticeLayer");
  EXPECT_EQ(text("Panel_item/Text_des"), "Your Base now stands at 300, 400.");
}

TEST_F(Bag, asksBeforeOneShieldReplacesAnother) {
  constexpr int shield = 13021, peace = 1, countdown = 7;
  open({{shield, 3}});
  store()._cdMgr->cdList[countdown].nLeftTime = 60;
  // The buff names the countdown that runs for it. With 60 seconds left there, a shield counts as
  // active and using another has to be confirmed.
  store().nCityBuff[peace] = countdown;
  tap(cell(1, 1));
  tap("ScrollView_item/Panel_row#2/Panel_use/Button_use");
  ASSERT_EQ(top(), "MessageBoxView");
  EXPECT_FALSE(lastSent<CSUseItemReq>());
  tap("Panel_confirmspeedup/Button_upgradenow");
  EXPECT_TRUE(lastSent<CSUseItemReq>());
}

TEST_F(Bag, usesEachItemInItsOwnWay) {
  constexpr int shield = 13021;
  open({{shield, 3}, {relocation, 1}, {toLeader, 1}});
  // The three items share the first row, so the panel with the button is the second row whichever
  // of them is chosen.
  auto use = [this](int column) -> Widget& {
    tap(cell(1, column));
    return at("ScrollView_item/Panel_row#2/Panel_use/Button_use");
  };
  tap(use(1));
  ASSERT_TRUE(lastSent<CSUseItemReq>());
  EXPECT_EQ(lastSent<CSUseItemReq>()->nCnt, 1) << "one, without a question";
  EXPECT_FALSE(use(2).visible) << "the star map uses it";
  tap(use(3));
  EXPECT_TRUE(lastSent<CSGangBossPosReq>());
}
