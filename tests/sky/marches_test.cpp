/*
 * Checks what fleets do on the star map: gathering, fighting aliens, exploring wormholes, being
 * hurried or called back, and being refused. A march goes through legs, out, at work where there
 * is work, and back, and arrive() takes it to the end of the current one. Goods are credited when
 * the fleet is home, so balances are compared after the last leg. Some tests bring in further
 * players through another() to see who gets a target that two of them want.
 */
#include "common/Gathering.h"
#include "gen/protocol/commander.h"
#include "gen/protocol/items.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "gen/protocol/session.h"
#include "tests/sky/Commander.h"

TEST_F(Commander, gathersWhatFitsInAndIsLeft) {
  // The speeds are per hour. 3600 makes one crystal a second, so amount and seconds are equal; 6
  // makes one credit in 600 seconds, so five take 3000.
  const PlayerBasicInfo owner{.nResWeightPara = 1000, .nMineSpeed_Crystal = 3600, .nMineSpeed_RMB = 6};
  const Ships ships{{sparrowhawk, 700}, {pike, 300}};
  const int64_t cargo = fleets::cargo(ships, owner);
  const struct {
    const char* what;
    int resource;
    int64_t left, amount, seconds;
  } cases[] = {{"more than fits in", GAME_RESOURCE_TYPE_CRYSTAL, 1'000'000, cargo, cargo},
               {"nearly empty", GAME_RESOURCE_TYPE_CRYSTAL, 3, 3, 3},
               {"credits take long", GAME_RESOURCE_TYPE_RMB, 5, 5, 3000},
               {"nothing", GAME_RESOURCE_TYPE_CRYSTAL, 0, 0, 0}};
  for (auto& c : cases) {
    SCOPED_TRACE(c.what);
    auto gathering = fleets::gathering(ships, owner, c.resource, c.left);
    EXPECT_EQ(gathering.amount, c.amount);
    EXPECT_EQ(gathering.seconds, c.seconds);
  }
}

TEST_F(Commander, seesHisSurroundings) {
  auto all = look();
  EXPECT_GT(all.vMons.size(), 100u);
  EXPECT_GT(all.vRes.size(), 80u);
  EXPECT_GT(all.vShip.size(), 5u);
  // His own base is among the ships on the map, and it is there once.
  EXPECT_EQ(std::ranges::count(all.vShip, player().basic().strName, &RMap_Ship::sName), 1);
  EXPECT_TRUE(look() == all);
  EXPECT_EQ(ask(CSLoadRMapReq{.nPos = -1}), NotOnMap);
  // A position is x * 10000 + y. This one is x = 1000 and the next y = 1000, both just outside the
  // map, while 0 is its corner and still valid.
  EXPECT_EQ(ask(CSLoadRMapReq{.nPos = 10000000}), NotOnMap);
  EXPECT_EQ(ask(CSLoadRMapReq{.nPos = 1000}), NotOnMap);
  EXPECT_EQ(ask(CSLoadRMapReq{.nPos = 0}), Fine);
}

TEST_F(Commander, gathersWhatHisFleetCarries) {
  int point = mine();
  int64_t crystal = player().has(GAME_RESOURCE_TYPE_CRYSTAL);
  ASSERT_EQ(send(point, TroopOutType_Res, {{sparrowhawk, 100}}), Fine);
  EXPECT_TRUE(heard<SCTroopGoOutResp>());
  EXPECT_EQ(heard<SCPushAddTroop>()->stTroop.nTargetPos, point);
  EXPECT_EQ(heard<SCLoadRMapResp>()->stInfo.vLine.at(0).nPos2, point);
  // One fleet is out already, so a second one is refused although its ships are free.
  EXPECT_EQ(send(mine(), TroopOutType_Res, {{pike, 1}}), FleetsOut);
  arrive();
  EXPECT_EQ(troop().nState, TROOP_STATE_MINE);
  ask(CSRMapResDetailReq{.nPos = point});
  auto detail = heard<SCRMapResDetailResp>()->stInfo;
  // What the point holds now, less what will remain when the fleet leaves, is the fleet's load:
  // 100 ships with nine each.
  EXPECT_EQ(detail.nResLeft - detail.nAllLeft, 900);  // nine for each ship
  EXPECT_GT(detail.nTimeLeft, 0);
  told.clear();
  // Ends the work. The next arrive() brings the fleet home, and the 900 are in the balance after
  // that.
  arrive();
  EXPECT_EQ(troop().nState, TROOP_STATE_BACK);
  arrive();
  EXPECT_TRUE(data().stTroop.vTroop.empty());
  EXPECT_EQ(player().has(GAME_RESOURCE_TYPE_CRYSTAL), crystal + 900);
  EXPECT_EQ(reports(EMAIL_TYPE_ResReport).at(0)["Gain"], 900);
  ask(CSRMapResDetailReq{.nPos = point});
  EXPECT_EQ(heard<SCRMapResDetailResp>()->stInfo.nResLeft, detail.nResBegin - 900);
}

TEST_F(Commander, beatsAliensAndHearsOfItWhenTheFightIsOver) {
  int fleet = aliens(1);
  ASSERT_EQ(send(fleet, TroopOutType_Mon, {{sparrowhawk, 400}}), Fine);
  // The attack has cost five of 100 energy, taken when the fleet sets out.
  EXPECT_EQ(data().stBasic.nTili, 95);
  told.clear();
  arrive();
  EXPECT_EQ(troop().nState, TROOP_STATE_BACK);
  EXPECT_EQ(force(sparrowhawk).nInjured, 10);  // twice as strong: a fortieth
  EXPECT_EQ(force(sparrowhawk).nAlive, 990);
  // The result of the battle goes out at once, for the client to show the fight. The mail would
  // give the end away, so it follows some seconds later.
  EXPECT_TRUE(heard<SCPushBatRelt>());
  EXPECT_TRUE(reports(EMAIL_TYPE_MonsterReport).empty());
  pass(11);
  auto report = reports(EMAIL_TYPE_MonsterReport).at(0);
  EXPECT_EQ(report["Win"], 1);
  EXPECT_EQ(report["Damage"], 10);
  EXPECT_EQ(report["Alive"], 390);
  EXPECT_EQ(player().items(11208), 3);
  pass(10);
  // Depending on the distance the fleet may still be on its way home. Then the answer is
  // FleetsOut, even though the target is gone as well.
  EXPECT_EQ(send(fleet, TroopOutType_Mon, {{sparrowhawk, 400}}),
            player().data.stData.stTroop.vTroop.empty() ? Gone : FleetsOut);
}

TEST_F(Commander, beatsAFleetOfAliensOnce) {
  constexpr int reward = 11208;
  int fleet = aliens(1), second = another().pid, third = another().pid;
  // Writes ships and base straight into the data of both players. Three tiles from the first base
  // they can reach the same aliens in about the same time.
  for (int who : {second, third})
    change(who, [&](Player& player) {
      player.force(sparrowhawk).nAlive = 1000;
      player.basic().nBasePos = Tile(home().x + 3, home().y).position();
    });
  CSTroopGoOutReq attack{.nTargetPos = fleet, .nType = TroopOutType_Mon, .stFM = {.vTroop = {{sparrowhawk, 400}}}};
  ASSERT_EQ(ask(attack), Fine);
  // A short head start, so that both fleets are under way at once.
  pass(2);
  ASSERT_EQ(ask(second, attack), Fine);
  // Counts the news waiting for a player. Stepping a second at a time stops the loop right after
  // the first win, while the news is still being held back.
  auto won = [&](int who) { return player(who).own<Fleets>().news.size(); };
  while (!won(pid) && !won(second)) pass(1);
  EXPECT_EQ(std::ranges::count(look().vMons, fleet, &RMap_Monster::nPos), 1) << "clients still show the fight";
  EXPECT_EQ(ask(third, attack), Gone);
  pass(60);
  auto& other = player(second);
  // Who arrives first depends on the distances, so the sums are checked. One of the two gets the 3
  // items, and the energy is 95 and 100: the winner has paid and the other has been paid back.
  EXPECT_EQ(player().items(reward) + other.items(reward), 3);
  EXPECT_EQ(player().basic().nTili + other.basic().nTili, 195) << "who came too late has his energy back";
}

TEST_F(Commander, turnsFleetsAroundAndHurriesThem) {
  // 14013 calls a fleet back from its way, 11902 halves the time it still needs.
  change([](Player& player) { player.addItem(14013, 1), player.addItem(11902, 1); });
  int point = mine();
  ASSERT_EQ(send(point, TroopOutType_Res, {{sparrowhawk, 100}}), Fine);
  int id = troop().nID, way = troop().nAllTime;
  pass(2);
  EXPECT_EQ(ask(CSTroopSpeedToolReq{.nLineID = id, .nExlID = 11902}), Fine);
  // The start of the leg stays and its length is cut. With a way of 40 seconds, 2 have passed and
  // half of the other 38 remain, which makes 21.
  EXPECT_EQ(troop().nAllTime, 2 + (way - 2) / 2);
  EXPECT_EQ(player().items(11902), 0);
  pass(1);
  EXPECT_EQ(ask(CSTroopCallBackReq{.nType = 0, .nID = id}), NotNow);  // only those at work come for nothing
  EXPECT_EQ(ask(CSTroopCallBackReq{.nType = 1, .nID = id}), Fine);
  EXPECT_EQ(player().items(14013), 0);
  // Two seconds and one more have gone by since it set out, so the way back takes 3, not the full
  // way.
  EXPECT_EQ(troop().nAllTime, 3);
  pass(3);
  EXPECT_TRUE(data().stTroop.vTroop.empty());
  EXPECT_EQ(ask(CSTroopCallBackReq{.nType = 1, .nID = id}), NotFound);

  ASSERT_EQ(send(point, TroopOutType_Res, {{sparrowhawk, 1000}}), Fine);
  arrive();
  // 1000 ships carry 9000, and half of the time gathers about half of that. The tolerance covers
  // seconds lost in the division.
  pass(troop().nAllTime / 2);
  EXPECT_EQ(ask(CSTroopCallBackReq{.nType = 0, .nID = troop().nID}), Fine);
  // Read before the fleet is home, because its load is credited when it gets there.
  int64_t before = player().has(GAME_RESOURCE_TYPE_CRYSTAL);
  arrive();
  EXPECT_NEAR(double(player().has(GAME_RESOURCE_TYPE_CRYSTAL) - before), 4500, 20);
}

TEST_F(Commander, isKnownByHisNewNameWhereHeGathers) {
  // The point lies in another block than the base. His new name changes the base too, and in the
  // same block both could come in one message; this way the message is about the point.
  int point = nearest<RMap_Res>(look().vRes, [&](auto& point) {
    bool isMine = tables::map_resource_data.find(point.nID)->mapres_type == GAME_RESOURCE_TYPE_CRYSTAL;
    return isMine && point.sName.empty() && Sky::blockOf(Tile(point.nPos)) != Sky::blockOf(home());
  });
  ASSERT_EQ(send(point, TroopOutType_Res, {{sparrowhawk, 100}}), Fine);
  arrive();
  ASSERT_EQ(ask(CSChangeNameReq{.strName = "Zorro"}), Fine);
  auto* change = heard<SCLoadRMapResp>();
  ASSERT_TRUE(change);
  ASSERT_EQ(change->stInfo.vRes.size(), 1u);
  EXPECT_EQ(change->stInfo.vRes[0].sName, "Zorro");
}

TEST_F(Commander, gathersFasterFromTheMomentOfABoost) {
  constexpr int boost = 13091;  // half as fast again
  change([](Player& player) { player.addItem(boost, 1); });
  ASSERT_EQ(send(mine(), TroopOutType_Res, {{sparrowhawk, 1000}}), Fine);
  arrive();
  // The speed is noted before the boost, to compare with the one after it.
  int seconds = troop().nAllTime, plain = player().basic().nMineSpeed_Crystal;
  pass(seconds / 2);
  ASSERT_EQ(ask(CSUseItemReq{.nItemID = boost, .nCnt = 1}), Fine);
  int left = int(troop().nCurTime + troop().nAllTime - player().now());
  // The load that is still missing is gathered at the new speed. If 600 seconds are left and he is
  // half as fast again, 600 / 1.5 = 400 remain.
  EXPECT_NEAR(left, seconds / 2. * plain / player().basic().nMineSpeed_Crystal, 2);
  EXPECT_NEAR(heard<SCRMapResDetailResp>()->stInfo.nTimeLeft, left, 1) << "his page counts on";
  // Two seconds before the end the fleet still works; three more take it one second past it.
  pass(left - 2);
  EXPECT_EQ(troop().nState, TROOP_STATE_MINE);
  pass(3);
  EXPECT_EQ(troop().nState, TROOP_STATE_BACK);
}

TEST_F(Commander, exploresWormholes) {
  auto all = look().vRes;
  int hole = nearest<RMap_Res>(all, [](auto& point) { return point.nID == 41; });
  // A wormhole needs a length of stay. With 0 the request is refused.
  EXPECT_EQ(send(hole, TroopOutType_Res, {{pike, 1}}, 0), InputOutOfRange);
  ask(CSRMapResDetailReq{.nPos = hole});
  int left = heard<SCRMapResDetailResp>()->stInfo.nYijiLeft;
  ASSERT_GT(left, 3600);
  // 300 ships bring home two crates, a single ship still one.
  for (auto [ships, crates] : {std::pair{300, 2}, {1, 1}}) {
    int before = player().items(31001);
    hole = nearest<RMap_Res>(look().vRes, [](auto& point) { return point.nID == 41; });
    ASSERT_EQ(send(hole, TroopOutType_Res, {{sparrowhawk, ships}}, 2), Fine);
    for (int leg = 0; leg < 3; leg++) arrive();
    EXPECT_EQ(player().items(31001), before + crates) << "half of a full march would have had room for three";
  }
  constexpr int longest = 4, heavy = 31002, commanders = 35001;
  // The stay of type 4 needs a hole that lasts long enough, so the details of the points are asked
  // for one by one. look() returned a copy, which these requests don't disturb.
  hole = nearest<RMap_Res>(look().vRes, [&](auto& point) {
    ask(CSRMapResDetailReq{.nPos = point.nPos});
    return point.nID == 41 && heard<SCRMapResDetailResp>()->stInfo.nYijiLeft > 8 * 3600;
  });
  const CSTroopGoOutReq request{
      .nTargetPos = hole, .nType = TroopOutType_Res, .stFM = {.vTroop = {{sparrowhawk, 1}}}, .nYijiTimeType = longest};
  ASSERT_EQ(ask(request), Fine);
  // The first fleet is at the hole now, and from then on it is closed to the other player.
  arrive();
  int other = another().pid;
  change(other, [](Player& player) { player.force(sparrowhawk).nAlive = 1; });
  EXPECT_EQ(ask(other, request), IsExplored);
  // The way out is done, so two legs remain: the exploring and the way home.
  for (int leg = 0; leg < 2; leg++) arrive();
  EXPECT_EQ(player().items(heavy), 1);
  EXPECT_EQ(player().items(commanders), 0) << "one ship brings a part, not the best of all";

  hole = nearest<RMap_Res>(look().vRes, [](auto& point) { return point.nID == 41; });
  ASSERT_EQ(send(hole, TroopOutType_Res, {{sparrowhawk, 1}}, 1), Fine);
  pass(2);
  // On the way to a wormhole a fleet can be called back for nothing. Calling it a second time is
  // answered with Fine and changes nothing: the way home stays at the 2 seconds it had been out.
  for (auto* when : {"on its way", "when it comes home already"}) {
    EXPECT_EQ(ask(CSTroopCallBackReq{.nType = 0, .nID = troop().nID}), Fine) << when;
    EXPECT_EQ(troop().nState, TROOP_STATE_BACK) << when;
    EXPECT_EQ(troop().nAllTime, 2) << when;
  }
}

TEST_F(Commander, isRefusedWhatMakesNoSense) {
  int neighbour = 0;
  // 0 stands for not found yet. Time goes on by four hours until a base other than his own has a
  // status of 10 or more, which the cases below take as shielded.
  while (!neighbour) {
    pass(4 * 3600);
    for (auto& base : look().vShip)
      if (base.nID != pid && base.nStatus >= 10) neighbour = base.nPos;
  }
  int point = mine(), fleet = aliens(1);
  std::vector<FMItem> one{{sparrowhawk, 1}};
  struct Case {
    const char* what;
    Refusal refusal;
    int position, type;
    std::vector<FMItem> ships;
  };
  // The limits are tried from just outside: 101 of 100 pikes, or 1000 ships and one more. Two
  // entries of 60 pikes would each pass alone but make 120 together, so a kind may not appear
  // twice.
  for (auto& c :
       std::vector<Case>{{"beyond the map", NotOnMap, 10000001, TroopOutType_Res, one},
                         {"below it", NotOnMap, -5, TroopOutType_Mon, one},
                         {"below its lower edge", NotOnMap, 1000, TroopOutType_Mon, one},
                         {"no ships", BadInput, point, TroopOutType_Res, {}},
                         {"ships owed", InputOutOfRange, point, TroopOutType_Res, {{sparrowhawk, -1}}},
                         {"more than there are", NotEnoughShips, point, TroopOutType_Res, {{pike, 101}}},
                         {"ships of nobody", NoSuchShip, point, TroopOutType_Res, {{90000071, 1}}},
                         {"traps", NoSuchShip, point, TroopOutType_Res, {{90000005, 1}}},
                         {"the same ships twice", BadInput, point, TroopOutType_Res, {{pike, 60}, {pike, 60}}},
                         {"too many", FleetTooLarge, point, TroopOutType_Res, {{sparrowhawk, 1000}, {pike, 1}}},
                         {"aliens at a mine", Gone, point, TroopOutType_Mon, one},
                         {"a mine of aliens", Gone, fleet, TroopOutType_Res, one},
                         {"a base of aliens", Gone, fleet, TroopOutType_Player, one},
                         {"the own base", BadInput, home().position(), TroopOutType_Player, one},
                         {"a shielded base", IsShielded, neighbour, TroopOutType_Player, one},
                         {"help for allies", NoAlly, neighbour, TroopOutType_GiveTroop, one},
                         {"gas too early", NeedsOtherLevel, mine(GAME_RESOURCE_TYPE_GAS), TroopOutType_Res, one}}) {
    // A refusal must leave the player as he was: no ships taken, no energy spent.
    auto before = player().snapshot();
    EXPECT_EQ(send(c.position, c.type, c.ships), c.refusal) << c.what;
    EXPECT_TRUE(player().snapshot() == before) << c.what;
  }
  EXPECT_EQ(ask(CSTroopSpeedToolReq{.nLineID = 1, .nExlID = 11901}), NotFound);
  EXPECT_EQ(ask(CSDetectReq{.nTargetPos = neighbour}), IsShielded);
  rich();
  EXPECT_EQ(ask(CSMoveCityReq{.nPos = point}), PlaceTaken);
}

TEST_F(Commander, comesBackWholeWhenTheTargetHasGone) {
  int fleet = aliens(2);
  ASSERT_EQ(send(fleet, TroopOutType_Mon, {{sparrowhawk, 500}}), Fine);
  // Clears the spot in a turn of the world, behind the back of the fleet that is on its way there.
  world->turn([&] {  // somebody else was faster
    auto thing = sky(*world).thingAt(Tile(fleet), world->now());
    clearSpot(*world, *thing, 0, 3600);
    return Fine;
  });
  arrive();
  // The energy is back as soon as the fleet finds the place empty, before it is home.
  EXPECT_EQ(data().stBasic.nTili, 100);
  arrive();
  EXPECT_TRUE(data().stTroop.vTroop.empty());
  EXPECT_EQ(force(sparrowhawk).nAlive, 1000);
}

TEST_F(Commander, fightsForNoMineThatWasFreeWhenHisFleetSetOut) {
  int point = mine(), other = another().pid;
  change(other, [&](Player& player) {
    player.force(sparrowhawk).nAlive = 1000;
    // The other base is two tiles from the point, so a fleet that sets out later can still be
    // there first.
    player.basic().nBasePos = Tile(Tile(point).x + 2, Tile(point).y).position();
  });
  ASSERT_EQ(send(point, TroopOutType_Res, {{sparrowhawk, 100}}), Fine);
  EXPECT_EQ(
      ask(other,
          CSTroopGoOutReq{.nTargetPos = point, .nType = TroopOutType_Res, .stFM = {.vTroop = {{sparrowhawk, 500}}}}),
      Fine);
  arrive();
  // The point was free when he sent his ships and is taken when they arrive. They turn round
  // without a fight, which 100 against 500 would have cost them ships.
  EXPECT_EQ(troop().nState, TROOP_STATE_BACK);
  EXPECT_EQ(force(sparrowhawk).nAlive, 1000);
}

TEST_F(Commander, hearsWhatLiesInAnotherStarZoneAndWhoLivesThere) {
  // From here on the map requests are about zone 2, not the one his base is in.
  ASSERT_EQ(ask(CSEnterServerReq{.nID = 2}), Fine);
  ASSERT_EQ(ask(CSLoadRMapReq{.nPos = Tile(500, 500).position()}), Fine);
  auto all = heard<SCLoadRMapResp>()->stInfo;
  // The first entry of both lists is used below, so neither may be empty.
  ASSERT_FALSE(all.vRes.empty() || all.vShip.empty());
  EXPECT_EQ(ask(CSRMapResDetailReq{.nPos = all.vRes[0].nPos}), Fine);
  // The id comes from the map of the other zone. The name in the answer must be the one that map
  // shows for it.
  EXPECT_EQ(ask(CSCheckCommanderInfoReq{.pid = all.vShip[0].nID}), Fine);
  EXPECT_EQ(heard<SCOtherCommanderInfoResp>()->strName, all.vShip[0].sName);
}
