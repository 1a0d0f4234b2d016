/*
 * Sets up the state of the base with changes and timers, opens its screens, taps their buttons and
 * counts the requests that go out. The wall's cases share one view, while the buff list is opened
 * anew for each case. The last test takes pictures of buffs and income.
 */
#include "tests/Base.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/items.h"
#include "src/app/data/Fleets.h"
#include "src/app/layers/building/Screens.h"

/// The screens of the base as a whole: its buffs, its income, its shield.
class WholeBase : public Base {
protected:
  // The repair time is stored as a moment, so the seconds of rest are subtracted from the current
  // time. A fire of 0 means that nothing burns.
  void wall(int durability, int secondsSinceRepair, int fire) {
    change({{STATE_WALL_DEFENCE_VALUE_CHANGED, durability},
            {STATE_WALL_DEFENCE_MAX_VALUE_CHANGED, 4000},
            {STATE_WALL_REPAIR_TIME_CHANGED, int(store._curTime) - secondsSinceRepair},
            {STATE_WALL_CDID_CHANGED, fire}});
  }
};

TEST_F(WholeBase, mendsTheShieldOnlyWhenItIsDamagedAndRested) {
  utils::createView<WallLayer>();
  play(.1f);
  // Repair needs both damage and rest: 60 seconds are too few, 9999 are enough. A fire does not
  // prevent it.
  struct Case {
    int durability, sinceRepair, fire;
    bool repair, extinguish;
  } cases[] = {{4000, 9999, 0, false, false},
               {3000, 9999, 0, true, false},
               {3000, 60, 0, false, false},
               {3000, 9999, 9, true, true}};
  for (auto& c : cases) {
    wall(c.durability, c.sinceRepair, c.fire);
    reconnect();
    // Cleared after the reconnection, so that what is counted comes from the two taps.
    sent.clear();
    tap("Panel_function/Panel_repair/Button_repair");
    tap("Panel_function/Panel_extinguish/Button_extinguish");
    EXPECT_EQ(sentOf<CSRepairWallDefenceReq>(), c.repair) << c.durability << " " << c.sinceRepair;
    EXPECT_EQ(sentOf<CSWallOutFireReq>(), c.extinguish);
  }
  wall(3000, 60, 9);
  picture("wall-burning");
}

TEST_F(WholeBase, asksBeforeABuffReplacesOneThatRuns) {
  constexpr int shield = 1, item = 38;
  auto* row = ItemMgr::getItemBytype(item);
  ASSERT_TRUE(row);
  itemMgr->initData({{.nItemID = row->id, .nCnt = 2}});
  begin(7, CDFUN_TYPE_BLDLVUP, 0, 1000);
  for (bool runs : {false, true}) {
    // The buff runs once its entry names a timer, here the one begun above with id 7.
    if (runs) store.nCityBuff[shield] = 7;
    utils::createView<CityBuffListLayer>(shield);
    play(.3f);
    if (runs) shot("buff-items");
    sent.clear();
    tap("ScrollView_shop/Panel_shelf/Button_use");
    // The bool is compared with a count: one request when nothing runs, none when the message box
    // has to ask first. The list closes in both cases.
    EXPECT_EQ(sentOf<CSUseItemReq>(), !runs);
    EXPECT_EQ(shows("MessageBoxView"), runs);
    EXPECT_FALSE(shows("CityBuffListLayer"));
  }
}

TEST_F(WholeBase, pictures) {
  begin(7, CDFUN_TYPE_BLDLVUP, 0, 10000, 4000);
  store.nCityBuff[1] = 7;
  utils::pushLayer<CityBuffLayer>();
  picture("buffs");
  utils::popLayer();
  playerData().stResouce.vRes[GAME_RESOURCE_TYPE_ELEC].nBasePdu = 1200;
  store.fleets->nForceData[90000001] = {.nExlID = 90000001, .nAlive = 90000};
  utils::pushLayer<CommandcenterBaseinfo>();
  picture("income");
}
