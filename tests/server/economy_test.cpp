#include "common/Costs.h"
#include "common/Prices.h"
#include "gen/ProtocolConst.h"
#include "gen/tables/building_data_building_order.h"
#include "server/Neighbours.h"
#include "tests/server/Settler.h"

class Economy : public PlayTest<Settler> {};

/// Full plants make nothing, so that whoever stays away for days loses nothing to his fleet.
TEST_F(Economy, feedsFleetsOnHalfOfWhatIsMade) {
  change([](Player& player) {
    for (auto& place : tables::building_data_building_order) player.building(place.id)->nLevel = 10;
    player.force(90000001).nAlive = 100'000'000;
    player.gain(GAME_RESOURCE_TYPE_ELEC, 100'000'000);
  });
  pass(5 * 3600);
  collect();
  int64_t before = player().has(GAME_RESOURCE_TYPE_ELEC), stores = 0;
  for (auto& mine : data().stBuInfo.stRes.vItem)
    if (player().typeAt(mine.nPos) == SolarPlant) stores += mine.nResMax;
  pass(10 * 86400);
  collect();
  EXPECT_NEAR(double(player().has(GAME_RESOURCE_TYPE_ELEC) - before), double(stores) / 2, double(stores) / 50);
}

/// What studies, or builds and repairs ships, never stands in the way of the base's next level.
TEST_F(Economy, letsTheCommandCenterGrowWhateverElseGoesOn) {
  for (int level = 3; level <= 30; level++) {
    int needed = buildings::row(CommandCenter, level)->upgrade_requestbuilding;
    EXPECT_FALSE(isDock(needed) || needed == Academy || needed == DefenseCenter || needed == RepairStation) << level;
  }
}

/// The stores of a young base are worth a tap again and again.
TEST_F(Economy, fillsStoresWithinHours) {
  for (auto [level, hours] : {std::pair{1, 1.}, {11, 2.}, {30, 3.9}}) {
    SCOPED_TRACE(level);
    change([&](Player& player) {
      for (auto& place : tables::building_data_building_order) player.building(place.id)->nLevel = level;
    });
    collect();
    auto crystal = [&] { return player().has(GAME_RESOURCE_TYPE_CRYSTAL); };
    int64_t before = crystal(), full = 0;
    for (auto& mine : data().stBuInfo.stRes.vItem)
      if (player().typeAt(mine.nPos) == CrystalMine) full += mine.nResMax;
    pass(hours * 1800);
    collect();
    EXPECT_NEAR(double(crystal() - before), double(full) / 2, double(full) / 50) << "half of the time";
  }
}

/// Whoever reads whole seconds sees one less now and then.
TEST_F(Economy, sellsTimeAtThePriceThatWasRead) {
  int seconds = 600, id = 0;
  while (prices::toSkip(seconds) == prices::toSkip(seconds - 1)) seconds++;
  rich();
  change([&](Player& player) { id = player.start(Train, 28, seconds).id; });
  int before = data().stBasic.nRMB;
  ASSERT_EQ(ask(CSUseGoldspeedToolReq{.nCDID = id, .nLeftTime = seconds - 1}), Fine);
  EXPECT_EQ(before - data().stBasic.nRMB, prices::toSkip(seconds - 1));
}

/// The mines alone bring every base to its next level, though its fleets want to be fed.
TEST_F(Economy, letsEveryBaseGrow) {
  for (int level : {8, 12, 15, 18, 22, 26, 29}) {
    change([&](Player& player) {
      for (auto& place : tables::building_data_building_order) player.building(place.id)->nLevel = level;
      player.data.stData.stForce.vForce.clear();
      for (auto [ship, count] : marchOf(level, 2)) player.force(ship).nAlive = count;
      for (int resource = 0; resource < GAME_RESOURCE_TYPE_RMB; resource++) player.gain(resource, 100'000'000);
    });
    auto before = data().stResouce.vRes;
    for (int visit = 0; visit < 3; visit++) pass(8 * 3600), collect();
    auto costs = costsOf(*buildings::row(CommandCenter, level + 1));
    for (int resource = 0; resource < GAME_RESOURCE_TYPE_RMB; resource++) {
      int64_t made = player().has(resource) - before[size_t(resource)].nValue;
      EXPECT_LE(costs[size_t(resource)], 10 * made) << "resource " << resource << " at level " << level;
    }
  }
}
