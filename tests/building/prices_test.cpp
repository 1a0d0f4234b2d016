/*
 * Compares the diamond prices of time, resources and materials with figures worked out beforehand,
 * including a mixed sum and a discount for quantity.
 */
#include "src/app/util/Prices.h"
#include "gen/ProtocolConst.h"
#include "tests/Base.h"

TEST_F(Base, pricesFollowTheirLines) {
  using namespace utils;
  struct Case {
    double got, price;
  } cases[] = {
      {prices::ofTime(0), 0},
      {prices::ofTime(30), 1.5},
      {prices::ofTime(600), 25.42},
      {prices::ofTime(3600), 150},
      {prices::ofTime(2 * 86400), 5000},
      {prices::ofTime(2 * 604800), 29000},
      {prices::ofResource(GAME_RESOURCE_TYPE_CRYSTAL, 20000), 70},
      {prices::ofResource(GAME_RESOURCE_TYPE_GAS, 830000), 10001},
      {prices::ofResource(GAME_RESOURCE_TYPE_ANTIMASTER, 840), 70},
  };
  for (auto& c : cases) EXPECT_NEAR(c.got, c.price, .01) << c.price;
  // Time costs 25.42 and the missing crystal 70; 95.42 is rounded up to 96. The gas is positive, a
  // surplus, and costs nothing.
  EXPECT_EQ(computeImmDiamondNeed(600, {{GAME_RESOURCE_TYPE_CRYSTAL, -20000}, {GAME_RESOURCE_TYPE_GAS, 500}}), 96);
  EXPECT_EQ(computeImmDiamondNeed(3600, {}), 150);  // no error of rounding adds one
}

TEST_F(Base, materialsAreCheaperByTheDozen) {
  itemMgr->initData({{.nItemID = 14009, .nCnt = 5}});
  // Five are in stock, so needing 14 means buying 9 at 15 each. From ten bought the price is 12
  // for all of them, so ten cost 120 and nine cost 135.
  for (auto [needed, price] : {std::pair{5, 0}, {14, 9 * 15}, {15, 10 * 12}, {25, 20 * 12}})
    EXPECT_EQ(utils::computeItemNeedDiamond(14009, needed), price) << needed;
}
