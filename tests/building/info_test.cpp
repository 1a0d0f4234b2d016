/*
 * Opens the information on a building and compares the texts of its rows with values from the
 * building manager and the player's data. The tests change levels, bonuses or timers, some before
 * the view opens and some while it is open, since part of it follows changes at once and part
 * waits until it is opened again. The pictures also cover the table of levels.
 */
#include "gen/ProtocolConst.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/util/Format.h"
#include "tests/Base.h"

class Info : public Base {
protected:
  // Old views go first, so that a path cannot find a row of the building shown before.
  void open(int slot) {
    utils::clearViews();
    utils::createView<BuildingInfoMenuView>(slot);
    play(.1f);
  }
  // Rows share one name; the number after # picks among them, and part is the column, "basic" or
  // "plus".
  std::string row(int number, const char* part) {
    return text("Panel_info/ScrollView_info/Panel_build_info_res#" + std::to_string(number) + "/Text_res_income_" +
                part);
  }
};

TEST_F(Info, addsWhatTheDepotsBonusesBring) {
  change({}, {{BUILDING_CGN_LEVEL, depot, 10}});
  auto capacity = store._buildMgr->slot(depot)->buildingData->building_para1;
  // The percentage counts in thousandths, so 1000 adds nothing and 1100 adds a tenth of the
  // capacity. Adding 9 before dividing by 10 rounds that tenth up. The number is added as it is.
  struct Case {
    int percent, number;
    int bonus;
  } cases[] = {{1000, 0, 0}, {1100, 0, (capacity + 9) / 10}, {1000, 500, 500}};
  for (auto& c : cases) {
    playerData().stBasic.nWarehousePercentPara = c.percent;
    playerData().stBasic.nWarehouseNumCorPara = c.number;
    open(depot);
    EXPECT_EQ(row(1, "plus"), "+" + utils::toDiamondChar(c.bonus));
  }
}

TEST_F(Info, tellsWhatMakesTheDocksFasterBesideTheAddOns) {
  constexpr int addOn = 48;
  change({}, {{BUILDING_CGN_LEVEL, addOn, 9}});
  int speed = store._buildMgr->getProduceCountAdd().speed;
  for (int others : {0, 200}) {
    // This is a factor of time, the inverse of speed in thousandths. The screen has to invert it
    // and take off the add-ons' share: with 200 from elsewhere, 20 percent remain.
    playerData().stBasic.nPrdSpeed = 1'000'000 / (1000 + speed + others);
    open(addOn);
    // The integer division above loses a little, so the decimals are not compared.
    EXPECT_EQ(row(4, "plus").substr(0, 3), others ? "+20" : "+0.");
  }
}

TEST_F(Info, saysWhyABuildingHasNoUpgrade) {
  change({}, {{BUILDING_CGN_STATE, academy, BUILIDSTATE_PROD}, {BUILDING_PRODU_PdCDID, academy, 5}});
  begin(5, CDFUN_TYPE_TRAIN, academy, 9);
  open(academy);
  auto says = [this] {
    // With 9 seconds begun, this start of the time fits whatever second is being shown.
    return text("Panel_info/ScrollView_info/Text_work").find("is researching. 00:00:0") != std::string::npos;
  };
  EXPECT_TRUE(says());
  picture("info-busy");
  end(5);
  play(1.1f);
  EXPECT_FALSE(says());
}

TEST_F(Info, followsItsOwnBuildingOnly) {
  open(mine);
  auto before = row(1, "basic");
  change({}, {{BUILDING_CGN_LEVEL, solar, 10}});
  EXPECT_EQ(row(1, "basic"), before);
  change({}, {{BUILDING_CGN_LEVEL, mine, 9}});
  EXPECT_NE(row(1, "basic"), before);
  EXPECT_EQ(text("Panel_info/Text_level"), "LEVEL 9");
}

TEST_F(Info, showsWhatHasBecomeKnownWhenItIsOpenedAgain) {
  auto tellsOfAntimatter = [this] { return at("Panel_info/ScrollView_info/Panel_build_info_res#4").visible; };
  change({}, {{BUILDING_CGN_LEVEL, depot, 10}});
  open(depot);
  // The levels rise while the view is open. The additional row may appear only after reopening.
  change({}, {{BUILDING_CGN_LEVEL, centre, 15}, {BUILDING_CGN_LEVEL, depot, 11}});
  EXPECT_FALSE(tellsOfAntimatter());
  open(depot);
  EXPECT_TRUE(tellsOfAntimatter());
}

TEST_F(Info, pictures) {
  change({}, {{BUILDING_CGN_LEVEL, dock, 3},
              {BUILDING_CGN_LEVEL, radar, 4},
              {BUILDING_CGN_LEVEL, depot, 29},
              {BUILDING_CGN_LEVEL, 48, 9}});
  for (int slot : {mine, centre, depot, dock, 48, 44}) {
    open(slot);
    picture("info-" + std::to_string(slot));
    // This view lies over the first one; the next open() clears both away.
    utils::createView<BuildingInfoView>(slot);
    picture("levels-" + std::to_string(slot));
  }
  utils::createView<BuildingInfoView>(radar);
  picture("levels-radar");
}
