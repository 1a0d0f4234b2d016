/*
 * Plays out the dealings between a commander and the neighbours that the server makes up around
 * him: scouting and robbing them, being raided, chatting, and what another player's client hears
 * when he moves or sends ships. The tests send requests, let the clock run with pass() or
 * arrive(), and then read the packets in told or othersTold. These are cleared before the step
 * that matters, so that older news is not mistaken for its result. Raids need a Veteran, since a
 * plain Commander is spared as a beginner.
 */
#include "server/Neighbours.h"
#include "gen/protocol/battle.h"
#include "gen/protocol/chat.h"
#include "gen/protocol/commander.h"
#include "gen/protocol/map.h"
#include "gen/tables/building_data_building_order.h"
#include "server/Buffs.h"
#include "server/Fights.h"
#include "tests/sky/Commander.h"

namespace {

/// Somebody who can look after himself, among neighbours.
class Veteran : public Commander {
protected:
  // Level 16 puts him above whomever victim() picks, and 20000 ships cover two fleets of 10000.
  Veteran() {
    change([](Player& player) {
      for (auto& place : tables::building_data_building_order) player.building(place.id)->nLevel = 16;
      player.force(strong).nAlive = 20000;
    });
  }
  /// A neighbour who may be attacked; the time goes on until there is one.
  Neighbour victim() {
    // Shields and tenants change with time, so each round asks again, an hour later; finding a
    // victim is the only way out.
    for (;; pass(3600))
      for (auto& n : sky(*world).neighbours({home()}, player().now()))
        if (!isShielded(*world, n) && n.level < 16) return n;
  }
  static constexpr int strong = 90000031;
};

}  // namespace

TEST_F(Veteran, robsANeighbourOnceInAWhile) {
  auto n = victim();
  ASSERT_EQ(ask(CSCheckCommanderInfoReq{.nResPos = n.tile.position()}), Fine);
  EXPECT_EQ(heard<SCOtherCommanderInfoResp>()->pid, n.pid);
  EXPECT_EQ(heard<SCOtherCommanderInfoResp>()->strName, nameOf(sky(*world), n));

  ASSERT_EQ(ask(CSDetectReq{.nTargetPos = n.tile.position()}), Fine);
  EXPECT_LT(data().stBasic.nShipStatus, 10);  // his own shield has gone
  told.clear();
  // The first arrive() is at the target, where the report is written; the second, further down,
  // brings the ships home.
  arrive();
  auto scout = reports(EMAIL_TYPE_FIGHT).at(0);
  int64_t stock = 0;
  for (auto& unit : scout["resData"]["vResUnit"]) stock += unit["had"].get<int64_t>();
  EXPECT_GT(stock, 0);
  EXPECT_GT(scout["vProperty"]["vProperty"].size(), 2u);
  arrive();

  int64_t before = player().has(GAME_RESOURCE_TYPE_CRYSTAL);
  ASSERT_EQ(send(n.tile.position(), TroopOutType_Player, {{strong, 10000}}), Fine);
  // Scouting and fighting send the same type of mail, so the old report must go before at(0) can
  // mean the fight.
  told.clear();
  arrive();
  pass(11);
  auto fight = reports(EMAIL_TYPE_FIGHT).at(0);
  EXPECT_EQ(fight["isWin"], 1);
  EXPECT_EQ(fight["enemyInfo"]["name"], nameOf(sky(*world), n));
  arrive();
  EXPECT_GT(player().has(GAME_RESOURCE_TYPE_CRYSTAL), before);
  EXPECT_EQ(send(n.tile.position(), TroopOutType_Player, {{strong, 10000}}), IsShielded);  // he has a shield now
}

/// However many are after somebody: the first who comes finds the most.
TEST_F(Veteran, losesNoMoreThanAnHourOfMiningADay) {
  // With so much in stock, the hour's mining is what limits the loot, not what he owns.
  change([](Player& player) { player.gain(GAME_RESOURCE_TYPE_CRYSTAL, 100'000'000); });
  auto n = victim();
  int64_t hourly = data().stResouce.vRes[GAME_RESOURCE_TYPE_CRYSTAL].nBasePdu;
  double usual = double(incomeOf(n.level, n.pid)[GAME_RESOURCE_TYPE_CRYSTAL]);
  auto loot = [&] { return lootOf(player()).at(GAME_RESOURCE_TYPE_CRYSTAL); };
  auto neighbours = [&] { return double(lootOf(*world, n).at(GAME_RESOURCE_TYPE_CRYSTAL)) / usual; };
  EXPECT_EQ(loot(), hourly);
  EXPECT_NEAR(neighbours(), 1, .6) << "he saves, or has spent it";
  for (int raid = 0; raid < 3; raid++) {
    // Both sides are robbed empty, and what can be taken grows back evenly over a day. After 8 of
    // 24 hours it is a third: with 3000 mined an hour, 1000. Three raids in a day thus take one
    // hour's worth together.
    change([&](Player& player) { loseBase(player), beat(player, n, true); });
    EXPECT_EQ(loot(), 0);
    EXPECT_EQ(neighbours(), 0);
    pass(8 * 3600);
    EXPECT_EQ(loot(), hourly / 3);
    EXPECT_NEAR(neighbours(), 1 / 3., .2);
  }
}

TEST_F(Veteran, isRaidedOnceADayWhileHePlays) {
  // Raids come while he plays, so he counts as online for the whole month.
  world->isHere = [](int) { return true; };
  std::vector<int64_t> attacks;
  int fights = 0;
  for (int hour = 0; hour < 30 * 24; hour++) {
    // Cleared each hour, so that a raid is counted once, in the hour that announces it.
    told.clear();
    pass(3600);
    if (auto* list = heard<SCBatIngListResp>()) {
      attacks.push_back(player().now());
      auto& attack = list->stInfo.vBattle.at(0);
      EXPECT_GE(attack.nEndTime - attack.nStartTime, 600);
      EXPECT_FALSE(attack.stAttk.strName.empty());
      EXPECT_EQ(attack.vAttInfo.size(), 1u);  // the Radar Station counts them
    }
    fights += int(reports(EMAIL_TYPE_FIGHT).size());
  }
  EXPECT_GT(attacks.size(), 15u);
  // Each raid that was announced has to end in exactly one report.
  EXPECT_EQ(attacks.size(), size_t(fights));
  for (size_t i = 1; i < attacks.size(); i++) EXPECT_GE(attacks[i] - attacks[i - 1], 19 * 3600);

  world->isHere = [](int) { return false; };
  change([](Player& player) {
    for (auto& go : RuleBook::all().goes) go(player);
  });
  // Whatever was still under way when he left may end first; the ships are noted after that, as a
  // copy to compare with.
  pass(13 * 3600);
  told.clear();
  auto ships = data().stForce;
  for (int day = 0; day < 30; day++) pass(86400);
  EXPECT_TRUE(data().stForce == ships);  // a month away costs nothing
}

TEST_F(Commander, isNeverRaidedAsABeginner) {
  // Online like the veteran above, so it is not absence that spares him.
  world->isHere = [](int) { return true; };
  for (int day = 0; day < 60; day++) {
    pass(86400);
    EXPECT_FALSE(heard<SCBatIngListResp>());
    EXPECT_TRUE(reports(EMAIL_TYPE_FIGHT).empty());
  }
}

TEST_F(Veteran, losesABattleAtHomeAndMendsTheWall) {
  change([](Player& player) {
    player.data.stData.stForce.vForce.clear();
    loseBase(player);
  });
  // A reference, so the checks below see the wall as it is after each pass().
  auto& wall = data().stWallStatusInfo;
  EXPECT_EQ(wall.nDefValue, wall.nMaxDefValue - wall.nMaxDefValue / 10);
  EXPECT_EQ(data().stBasic.nShipStatus, 11);  // it burns, under a shield
  pass(1800);
  // Fire takes it from 90% to about 60% in half an hour, near 1% a minute; only later is it
  // mended.
  EXPECT_NEAR(wall.nDefValue, wall.nMaxDefValue * .6, wall.nMaxDefValue * .02);
  pass(2 * 3600);
  EXPECT_EQ(wall.nDefValue, wall.nMaxDefValue);
  pass(6 * 3600);
  EXPECT_EQ(data().stBasic.nShipStatus, 0);
}

TEST_F(Commander, getsAnAnswerFromANeighbour) {
  int to = sky(*world).neighbours({home()}, player().now()).at(0).pid;
  EXPECT_EQ(ask(CSSendChatReq{.nSendType = CHAT_TYPE_USR, .nChatID = to, .strText = "Hello there!"}), Fine);
  // His own line comes back first, filed under the neighbour's number; the answer follows within
  // 90 seconds.
  EXPECT_EQ(heard<SCGetChatLogsResp>()->vChatLogs.at(0).chatID, to);
  told.clear();
  pass(90);
  auto& answer = heard<SCGetChatLogsResp>()->vChatLogs.at(0);
  EXPECT_EQ(answer.pid, to);
  EXPECT_TRUE(answer.text.starts_with("Hello yourself") || answer.text.starts_with("Good to hear")) << answer.text;
}

/// Clients show neither when a base lands.
TEST_F(Commander, isToldAgainWithHisShieldAfterHeHasMoved) {
  int other = another().pid;
  change([](Player& player) { shield(player, 3600), player.addItem(14001, 1); });
  // Having loaded this part of the map, the other player is told what changes on it.
  ASSERT_EQ(ask(other, CSLoadRMapReq{.nPos = home().position()}), Fine);
  othersTold.clear();
  Tile next = home();
  while (!sky(*world).isFree(next, world->now(), home())) next.x++;
  ASSERT_EQ(ask(CSMoveCityReq{.nPos = next.position()}), Fine);
  pass(11);
  std::vector<int> news;
  for (auto& packet : othersTold[other])
    if (auto* more = packet.as<SCLoadRMapResp>())
      for (auto& base : more->stInfo.vShip)
        if (base.nID == pid && base.nStatus == 10) news.push_back(more->nDataType);
  // Exactly two packets show his base with its shield (status 10), of type 3 and then of type 2;
  // one more, or another order, fails.
  EXPECT_EQ(news, (std::vector{3, 2}));
}

TEST_F(Commander, isSeenByOthersWhereverHeMoves) {
  int other = another().pid;
  ASSERT_EQ(ask(other, CSLoadRMapReq{.nPos = home().position()}), Fine);
  // Searches the packets anew at each call, so after a clear() it finds only lines sent since.
  auto line = [&]() -> const RMap_Line* {
    for (auto& packet : othersTold[other])
      if (auto* more = packet.as<SCLoadRMapResp>())
        for (auto& line : more->stInfo.vLine)
          if (line.sName == player().basic().strName) return &line;
    return nullptr;
  };
  ASSERT_EQ(send(aliens(1), TroopOutType_Mon, {{sparrowhawk, 400}}), Fine);
  ASSERT_TRUE(line());
  // The flags are decimal digits of one number: with a place value of 100, 2100 / 100 is 21, and %
  // 10 leaves 1.
  EXPECT_EQ(line()->nTpFlag / LINE_TROOPFLAG_FIGHT % 10, 1);
  othersTold.clear();
  arrive();
  EXPECT_TRUE(heard<SCPushBatRelt>(other));
  EXPECT_FALSE(line());  // the client turns it by itself
  othersTold.clear();
  // Now the ships are home, and the others must be told to remove the line.
  arrive();
  EXPECT_TRUE(std::ranges::any_of(othersTold[other], [](auto& packet) {
    auto* gone = packet.template as<SCRMapDelete>();
    return gone && !gone->vLine.empty();
  }));
}
