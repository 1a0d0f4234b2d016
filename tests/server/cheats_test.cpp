/*
 * Puts lists of impossible or unaffordable requests to the server and expects each to be refused
 * for its own reason. A test first sets up a base in which just the reason under test applies,
 * then hands its cases to areRefused, which runs them in order against the same player. Since no
 * case may change anything, one setup serves a whole list. Where a refusal needs work already
 * going on, the test starts that work between two lists.
 */
#include "gen/protocol/buildings.h"
#include "gen/protocol/commander.h"
#include "gen/protocol/items.h"
#include "gen/protocol/player.h"
#include "gen/protocol/session.h"
#include "gen/protocol/tasks.h"
#include "tests/server/Play.h"

/// Somebody who sends what no screen would. The base stands at its beginning, with nobody's help and few credits.
class Cheats : public PlayTest<> {
protected:
  // The request is kept as a function, so that areRefused can take its snapshot before the request
  // is made.
  struct Case {
    const char* what;
    Refusal refusal;
    std::function<Refusal()> ask;
  };
  template <class R>
  std::function<Refusal()> with(R request) {
    // The request is captured by value, because it is sent long after the expression that built it
    // has ended.
    return [this, request] { return ask(request); };
  }
  // The login is a real request and may change the player. It runs while the list of cases is
  // being built, hence before the first snapshot is taken.
  int recommended() {
    ask(CSPlayerLoginEndReq());
    return heard<SCPlayerTaskStatusResp>()->taskStatusLst.vPlayerTask.back().nCurrentTaskId;
  }
  void areRefused(const std::vector<Case>& cases) {
    for (auto& c : cases) {
      // Taken anew for each case, so that a case which does change the player fails alone and does
      // not drag the following ones along.
      auto before = player().snapshot();
      EXPECT_EQ(c.ask(), c.refusal) << c.what;
      // The refusal is the returned value; no packet may go out beside it, or the client would
      // show a change that did not happen.
      EXPECT_TRUE(told.empty()) << c.what;
      EXPECT_TRUE(player().snapshot() == before) << c.what;
    }
  }
  static constexpr int fighter = 90000001, frigate = 90000002, bestFighter = 90000071, trap = 90000005;
  // The value most is the largest 32-bit number, for amounts that would overflow once they are
  // multiplied by a price or added to a stock.
  static constexpr int mine = FirstMinePlace, station = FirstRepairPlace, center = CentrePlace,
                       dock = InterceptorDockPlace, most = INT32_MAX;
};

TEST_F(Cheats, getNothingFromTheBase) {
  int other = 0;
  // A countdown that really runs, but for somebody else. Its id must be unknown to this player, so
  // the expected answer is NoSuchCountdown and not a complaint about credits or items.
  change(another().pid, [&](Player& somebody) { other = somebody.start(Upgrade, mine, 1000).id; });
  // Without credits every paid shortcut must end in NoCredits. The 5 damaged ships set the bound
  // for repairs: 6 are too many, and 5 named twice are refused as a repetition, not added up to
  // 10. The 150 traps leave no room for 100 more.
  change([](Player& player) {
    player.basic().nRMB = 0;
    player.force(fighter).nInjured = 5;
    player.data.stData.stTrap.vTrap = {{.nID = trap, .nCnt = 150}};
  });
  build(mine, 1);
  build(DefensePlace, 1);
  build(dock, 1);
  int begun = 0;
  // The player's own upgrade can be sped up in principle, so only the missing credits stand in the
  // way.
  change([&](Player& player) { begun = player.start(Upgrade, AirdropPlace, 100).id; });
  // Both countdowns belong to the player, so they are found, but their kinds cannot be shortened:
  // the answer is NoSpeedUp, unlike for a foreign id.
  int shield = player().countdown(Buff, 1)->id;
  int day = player().countdown(NewDay, 0)->id;

  // Wraps a list of ships into a request, so that the repair cases differ only in their ships and
  // counts.
  auto repair = [&](std::vector<RepairItem> ships) { return with(CSRepairReq{.stInfo = {ships}}); };
  // The cases go from the building places over ships, stores and repairs to research and
  // countdowns. Bounds are tried from both sides where a number is sent, as with place -1, 0 and
  // the largest number.
  areRefused({
      {"a place below all", BadPosition, with(CSBudLevelUpReq{.nPos = -1})},
      {"the place that is none", BadPosition, with(CSBudLevelUpReq{.nPos = 0})},
      {"a place beyond all", BadPosition, with(CSBudLevelUpReq{.nPos = most})},
      {"a building whose time has not come", NeedsOtherLevel, with(CSBudLevelUpReq{.nPos = 31})},
      {"a building at once without credits", NoCredits, with(CSBldDirectLevelupReq{.nPos = center})},
      {"a robot for less than two days", BadDays, with(CSBuyBldPosReq{.nDay = 1})},
      {"a robot for days owed", BadDays, with(CSBuyBldPosReq{.nDay = -5})},
      {"a robot for ever", BadDays, with(CSBuyBldPosReq{.nDay = most})},

      {"no ships", InputOutOfRange, with(CSBdProduceReq{.nPos = dock, .nForceType = fighter, .nProdValue = 0})},
      {"ships owed", InputOutOfRange, with(CSBdProduceReq{.nPos = dock, .nForceType = fighter, .nProdValue = -9})},
      {"more ships than an order", InputOutOfRange,
       with(CSBdProduceReq{.nPos = dock, .nForceType = fighter, .nProdValue = most})},
      {"ships from a mine", BadPosition, with(CSBdProduceReq{.nPos = mine, .nForceType = fighter, .nProdValue = 1})},
      {"ships of another dock", NoSuchShip, with(CSBdProduceReq{.nPos = dock, .nForceType = frigate, .nProdValue = 1})},
      {"ships that this dock cannot build yet", NeedsOtherLevel,
       with(CSBdProduceReq{.nPos = dock, .nForceType = bestFighter, .nProdValue = 1})},
      {"a ship that there is not", NoSuchShip, with(CSBdProduceReq{.nPos = dock, .nForceType = -1, .nProdValue = 1})},
      {"more traps than find room", InputOutOfRange,
       with(CSBdProduceReq{.nPos = DefensePlace, .nForceType = trap, .nProdValue = 100})},
      {"ships that nobody built", NotNow, with(CSBdRejoinReq{.nPos = dock})},

      {"resources of a dock", BadPosition, with(CSHavestResReq{.nPos = dock})},
      {"resources that have just been taken", NothingToCollect, with(CSHavestResReq{.nPos = mine})},
      {"a faster dock", BadPosition, with(CSResBoostReq{.nBldPos = dock})},
      {"more ships repaired than are damaged", NotEnoughShips, repair({{fighter, 6}})},
      {"the same ships repaired twice", BadInput, repair({{fighter, 5}, {fighter, 5}})},
      {"ships repaired backwards", NotEnoughShips, repair({{fighter, -5}})},
      {"nothing repaired", BadInput, repair({})},
      {"ships repaired without credits", NoCredits, with(CSRepairDirectReq{.stInfo = {{{fighter, 5}}}})},
      {"a whole wall", NotNow, with(CSRepairWallDefenceReq())},
      {"a fire that does not burn", NotNow, with(CSWallOutFireReq())},

      {"a technology that there is not", BadInput, with(CSTechLevelupReq{.nID = -101})},
      {"a technology's second level first", BadInput, with(CSTechLevelupReq{.nID = 10102})},
      {"research without an Academy", NeedsOtherLevel, with(CSTechLevelupReq{.nID = 10101, .bRMB = 1})},

      {"the last minutes of a new building", NoCredits, with(CSUseGoldspeedToolReq{.nCDID = begun})},
      {"another player's building", NoSuchCountdown, with(CSUseGoldspeedToolReq{.nCDID = other})},
      {"another player's building with items", NoSuchCountdown,
       with(CSUseSpeedToolReq{.nCDID = other, .nItemID = 12101, .nCnt = 1})},
      {"tomorrow", NoSpeedUp, with(CSUseGoldspeedToolReq{.nCDID = day})},
      {"the end of the own shield", NoSpeedUp, with(CSUseSpeedToolReq{.nCDID = shield, .nItemID = 12101, .nCnt = 1})},
  });
}

TEST_F(Cheats, getNothingFromAGrownBase) {
  constexpr int shield = 13021;
  change([](Player& player) {
    // The casts give the braced list a single type, without which the loop could not deduce it.
    for (int place : {int(dock), int(FirstTurretPlace), int(AcademyPlace), int(DepotPlace)})
      player.building(place)->nLevel = 10;
    // Centre and wall stand higher than the rest, so that a turret is refused for its parts,
    // NoItem, and not for the level of another building.
    for (int place : {CentrePlace, WallPlace}) player.building(place)->nLevel = 30;
    player.addItem(shield, 2);
  });
  rich();
  areRefused({
      {"a turret without its parts", NoItem, with(CSBudLevelUpReq{.nPos = FirstTurretPlace})},
      {"two shields at once", BadInput, with(CSUseItemReq{.nItemID = shield, .nCnt = 2})},
  });
  // Both orders must succeed, for the next list depends on them: a study has to be running before
  // a second one can be refused, and the dock has to keep one builder busy so that further work
  // falls to the robot.
  ASSERT_EQ(ask(CSTechLevelupReq{.nID = 10101}), Fine);
  ASSERT_EQ(ask(CSBudLevelUpReq{.nPos = dock}), Fine);
  change([](Player& player) {
    auto& rent = *player.countdown(Robot, 0);
    // Takes off all but the last 60 seconds of the rent: with 1000 seconds left, 940 go. The
    // depot's upgrade takes longer than that, so the robot would leave before its end.
    player.speedUp(rent, rent.end() - player.now() - 60);
  });
  areRefused({
      {"a second study beside the first", AtWork, with(CSTechLevelupReq{.nID = 20101})},
      {"work for a robot that leaves before its end", RobotLeavesEarlier, with(CSBudLevelUpReq{.nPos = DepotPlace})},
  });
}

TEST_F(Cheats, getNothingFromTheStores) {
  // A few credits instead of none: the prices asked below are above 10, so NoCredits comes from
  // comparing with the price.
  change([](Player& player) { player.basic().nRMB = 10; });
  // The count is read beforehand so that the case asks for exactly what is owned. The refusal is
  // then BadInput, about the kind of item, and not NoItem for want of it.
  int dear = 12105, owned = 12101, ownedCount = player().items(owned);
  // Values such as the current name, portrait and gift number are read while the list is built.
  // They still hold when their case runs, because the cases before it leave the player as he was.
  // For the largest count InputOutOfRange is expected, not NoCredits: the number is turned down
  // before a price could be made of it.
  areRefused({
      {"an item that is not owned", NoItem, with(CSUseItemReq{.nItemID = dear, .nCnt = 1})},
      {"more of an item than is owned", NoItem, with(CSUseItemReq{.nItemID = 11501, .nCnt = 5})},
      {"an item used backwards", InputOutOfRange, with(CSUseItemReq{.nItemID = owned, .nCnt = -1})},
      {"an item that speeds nothing up by itself", BadInput, with(CSUseItemReq{.nItemID = owned, .nCnt = ownedCount})},
      {"an item without credits", NoCredits, with(CSShoppingReq{.nExcelId = dear, .nCount = 1})},
      {"an item without credits, to use at once", NoCredits, with(CSShoppingItemReq{.nItemId = 11101, .nCount = 1})},
      {"so many that the price turns over", InputOutOfRange, with(CSShoppingReq{.nExcelId = dear, .nCount = most})},
      {"an item sold back", InputOutOfRange, with(CSShoppingReq{.nExcelId = dear, .nCount = -1})},
      {"what is not for sale", NoItem, with(CSShoppingReq{.nExcelId = 4, .nCount = 1})},
      {"what is not for sale, to use at once", NoItem, with(CSShoppingItemReq{.nItemId = 100, .nCount = 1})},
      {"an offer that there is not", NotFound, with(CSSMShopBuyReq{.nID = 9})},
      {"new offers without credits", NoCredits, with(CSFlushSMShopReq())},

      {"a reward for credits that nobody bought", NotNow, with(CSMulativePurchaseBoxOpenReq{.nBoxID = 1})},
      {"the last of those rewards first", NotNow, with(CSMulativePurchaseBoxOpenReq{.nBoxID = 6})},
      {"a product that there is not", NotFound, with(CSGooglePlayFahuoReq{.productID = ""})},
      {"a wish before there is a platform", NotNow, with(CSWishingWellReq{.nType = GAME_RESOURCE_TYPE_CRYSTAL})},
      {"a wish for gas too early", BadResource, with(CSWishingWellReq{.nType = GAME_RESOURCE_TYPE_GAS})},
      {"a wish for credits", BadResource, with(CSWishingWellReq{.nType = GAME_RESOURCE_TYPE_RMB})},
      {"a rescue too early", NeedsOtherLevel, with(CSRescueReq{.nExcelId = 1, .nPos = 1, .nReqType = 2})},

      {"a quest that is not done", TaskNotDone, with(CSPlayerGetRewardRep{.nTaskId = recommended()})},
      {"the end of the list of quests", TaskNotOpen, with(CSPlayerGetRewardRep{.nTaskId = 99999})},
      {"a box that has not opened", TaskNotDone, with(CSDailyTaskRewardReq{.nExcelId = 1})},
      {"a gift before its time", NotNow, with(CSOnlineRewardGetReq{.nCount = data().stOnlineRI.nCounts})},
      {"a gift of a later day", NotNow, with(CSSevenDayRewardReq{.nId = 7})},

      {"no name", BadName, with(CSChangeNameReq{.strName = ""})},
      {"a name that breaks the line", BadName, with(CSChangeNameReq{.strName = "a\nb"})},
      {"a name that is no text", BadName, with(CSChangeNameReq{.strName = "\xff\xfe"})},
      {"the name that he has", DoneAlready, with(CSChangeNameReq{.strName = data().stBasic.strName})},
      {"the portrait that he has", DoneAlready, with(CSRepairIconReq{.nIcon = data().stBasic.nIconID})},
      {"a portrait that there is not", BadInput, with(CSRepairIconReq{.nIcon = 999, .nFirst = 1})},
      {"a country that there is not", BadInput, with(CSSetCountryReq{.country = "XX"})},
  });
}
