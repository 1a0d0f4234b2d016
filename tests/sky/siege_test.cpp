/*
 * Takes the alien siege through its rounds: the announcement, the start by an alliance's leader,
 * waves that injure ships and add to the damage figures, and letters with rewards by level and
 * rank. SiegeTest offers a commander fit to take part and helpers that ask the server afresh at
 * each call. The passes of time in a test build on each other, so changing one shifts all that
 * come after it. The last test stands apart: it follows the advice of a fight report and checks
 * that this would have won.
 */
#include "server/Siege.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/mail.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/activity_Alien_Defense.h"
#include "gen/tables/building_data_building_order.h"
#include "server/Fights.h"
#include "server/Rewards.h"
#include "tests/sky/Commander.h"

namespace {

/// A commander whose alliance is led by a neighbour, or by himself.
class SiegeTest : public Commander {
protected:
  // In seconds, as pass() counts.
  static constexpr int64_t hour = 3600;
  SiegeTest() {
    change([](Player& player) {
      for (auto& place : tables::building_data_building_order) player.building(place.id)->nLevel = 12;
      player.force(90000031).nAlive = 6000;
    });
  }
  // Puts him straight into an alliance that exists already; number 20 is led by a neighbour, who
  // begins the siege without being asked.
  void join(int alliance) {
    changeAlliance(alliance, [&](Alliance& all) { all.members.push_back({.pid = pid}); });
  }
  SCAliensInvadeInfoResp info() {
    EXPECT_EQ(ask(CSAliensInvadeInfoReq{.nOk = 1}), Fine);
    return *heard<SCAliensInvadeInfoResp>();
  }
  GActivtyItem event() {
    EXPECT_EQ(ask(CSGetGActivtyInfoReq{.nOk = 1}), Fine);
    return heard<SCGetGActivtyInfoResp>()->gactivtyInfo.vGActivty.at(0);
  }
  int64_t damaged() {
    int64_t all = 0;
    for (auto& ships : data().stForce.vForce) all += ships.nInjured;
    return all;
  }
  // Keeps the event mails only, so fight reports don't disturb the counts and positions.
  std::vector<EMail> letters() {
    auto all = mails();
    std::erase_if(all, [](auto& mail) { return mail.nType != EMAIL_TYPE_EVENT; });
    return all;
  }
};

}  // namespace

// Counted from the start of the test, the letter comes by hour 72, the siege opens at 73 and
// closes at 84, and the next is due 85 hours later, 96 after the first.
TEST_F(SiegeTest, runsFromItsAnnouncementToItsRewards) {
  join(20);
  auto waiting = event();
  EXPECT_EQ(waiting.nState, 0);
  EXPECT_EQ(waiting.nNextTime - player().now(), 73 * hour) << "when its leader begins, a neighbour";
  told.clear();
  pass(72 * hour);
  ASSERT_EQ(letters().size(), 1u);
  EXPECT_EQ(letters()[0].title, "The aliens are coming");
  EXPECT_EQ(event().nState, 0);
  EXPECT_FALSE(info().nOpened);

  pass(hour);
  EXPECT_TRUE(info().nOpened);
  EXPECT_EQ(event().nState, 1);
  EXPECT_EQ(event().nEndTime - player().now(), 11 * hour);
  int64_t ships = force(90000031).nAlive;
  // One second more than five minutes, enough for the first wave and its 100 points.
  pass(301);
  EXPECT_EQ(info().nPlayerDmg, 100);
  told.clear();
  pass(3 * hour);
  auto report = reports(EMAIL_TYPE_AlienInvade).at(0);
  auto& ship = force(90000031);
  // Ships that fall are only injured, so both counts together stay the same. Of 6000, fewer than
  // 400 may still be injured at the end.
  EXPECT_EQ(ship.nAlive + ship.nInjured, ships) << "none is lost";
  EXPECT_LT(ship.nInjured, ships / 15) << "most are patched up";
  EXPECT_GT(damaged(), 0);
  EXPECT_EQ(report["nDamage"], damaged());
  auto figures = info();
  EXPECT_EQ(report["nKills"], figures.nPlayerDmg);
  EXPECT_GT(figures.nPlayerDmg, 30000);
  EXPECT_GT(figures.nGangDmg, 4'000'000);

  told.clear();
  // The 301 seconds from above are taken off, so this stops exactly 11 hours after the opening.
  pass(8 * hour - 301);
  int tier = siege::tierOf(figures.nPlayerDmg, figures.nGangDmg);
  EXPECT_GE(tier, 3);
  ASSERT_FALSE(letters().empty());
  auto prize = letters()[0];
  EXPECT_EQ(prize.title, "Siege: reward level " + std::to_string(tier));
  // A level pays its own row and all below it: level 3 pays 811001, 811002 and 811003. Item 12101
  // stands for the rest here.
  int64_t owed = 0;
  for (int row = 811001; row <= 811000 + tier; row++)
    for (auto& gain : rewardList(row))
      if (gain.nItemID == 12101) owed += gain.nCnt;
  int64_t had = player().items(12101);
  EXPECT_EQ(ask(CSGetEMailAttachmentsRewardReq{.id = prize._id}), Fine);
  EXPECT_EQ(player().items(12101) - had, owed);

  EXPECT_EQ(event().nState, 0);
  EXPECT_EQ(event().nNextTime - player().now(), 85 * hour);
  EXPECT_EQ(info().nPlayerDmg, figures.nPlayerDmg) << "until the next one";
  // An hour before the next opening the old figures are wiped, though the siege is not open yet.
  pass(84 * hour);
  EXPECT_EQ(info().nPlayerDmg, 0);
  EXPECT_FALSE(info().nOpened);
}

TEST_F(SiegeTest, isBegunByWhoMay) {
  EXPECT_EQ(ask(CSOpenActivtyReq{.nID = 1}), HasNoAlliance);
  int id = 0;
  change([&](Player& player) { id = found(player, "Own Alliance", ""); });
  EXPECT_EQ(ask(CSOpenActivtyReq{.nID = 1}), NotNow);
  // An hour past the time when a neighbour would have begun; a player has to do it himself.
  pass(74 * hour);
  EXPECT_FALSE(info().nOpened) << "a player leads, and has not begun";
  EXPECT_EQ(ask(CSOpenActivtyReq{.nID = 2}), BadInput);
  EXPECT_EQ(ask(CSOpenActivtyReq{.nID = 1}), Fine);
  EXPECT_EQ(heard<SCOpenActivtyResp>()->nOK, 1);
  EXPECT_EQ(ask(CSOpenActivtyReq{.nID = 1}), DoneAlready);
  // Two waves: the first brought 100, the second 200 more.
  pass(601);
  EXPECT_EQ(info().nPlayerDmg, 300);
  // Without members he is in no alliance any more. His waves stop, but the damage he has done
  // stays on record.
  changeAlliance(id, [](Alliance& all) { all.members.clear(); });
  told.clear();
  pass(12 * hour);
  EXPECT_EQ(info().nPlayerDmg, 300) << "no more waves came";
  EXPECT_TRUE(reports(EMAIL_TYPE_AlienInvade).empty());
}

TEST_F(SiegeTest, mendsWhatFellWithOthers) {
  auto openOwn = [&](const char* name) {
    change([&](Player& player) { found(player, name, ""); });
    EXPECT_EQ(ask(CSOpenActivtyReq{.nID = 1}), Fine);
  };
  // Must come before openOwn(), as a siege can't be opened earlier.
  pass(74 * hour);
  openOwn("First");
  while (damaged() < 50 && player().countdown(SiegeWave, 0)) pass(300);
  // At least 50 if the wave countdown still runs, since the loop ends only on one or the other.
  // That leaves room for a fifth of it, 10 or more.
  int64_t before = damaged();
  ASSERT_TRUE(player().countdown(SiegeWave, 0)) << "it still goes on";
  // Leaves the first siege in the middle, with ships still injured; opening the second must mend
  // most of them.
  changeAlliance(data().stBasic.nGangID, [](Alliance& all) { all.members.clear(); });
  openOwn("Second");
  EXPECT_LT(damaged(), before / 5);
}

TEST_F(SiegeTest, countsOnNobodyWhoHasBeenGoneForAMonth) {
  join(20);
  // Logs him out properly; isHere then keeps him away for good.
  world->turn([&] { return world->go(pid), Fine; });
  world->isHere = [](int) { return false; };
  pass(10 * 86400);
  int64_t round = player().own<siege::Stand>().round;
  EXPECT_GT(round, 0);
  pass(60 * 86400);
  // The round is a time in seconds. If he were still taken along, it would have moved on by nearly
  // 60 days.
  EXPECT_LT(player().own<siege::Stand>().round - round, 30 * 86400);
}

/// All 45 rows: 25 for damage, ten for alliances, ten for commanders.
TEST_F(SiegeTest, paysEveryRow) {
  join(20);
  pass(74 * hour);
  std::set<std::string> titles;
  for (int row = 1; row <= 25; row++) {
    auto* tier = tables::activity_Alien_Defense.find(row);
    // Both thresholds must be met: one point less of either gives the row below, and for row 1
    // that is 0, no reward.
    EXPECT_EQ(siege::tierOf(tier->commandordamage, tier->alliancedamage), row);
    EXPECT_EQ(siege::tierOf(tier->commandordamage - 1, tier->alliancedamage), row - 1);
    EXPECT_EQ(siege::tierOf(tier->commandordamage, tier->alliancedamage - 1), row - 1);
  }
  // Sets his damage by hand and pays at once, so the letters returned are from this payment alone.
  auto paid = [&](int64_t damage) {
    change([&](Player& player) { player.own<siege::Stand>().damage = damage; });
    told.clear();
    change([this](Player&) { siege::pay(*world); });
    return letters();
  };
  auto best = paid(2'000'000'000);
  ASSERT_EQ(best.size(), 3u);
  EXPECT_EQ(best[0].title, "Siege: reward level 25");
  EXPECT_EQ(best[1].title, "Siege: your Alliance is number 1");
  EXPECT_EQ(best[2].title, "Siege: you are number 1");
  for (auto& [mail, rows] :
       {std::pair{best[0], std::pair{811001, 811025}}, {best[1], {812001, 812001}}, {best[2], {813001, 813001}}}) {
    std::map<int, int64_t> owed, given;
    for (int row = rows.first; row <= rows.second; row++)
      for (auto& gain : rewardList(row)) owed[gain.nItemID] += gain.nCnt;
    auto letter = fromJson<EmailAttachments>(mail.text).value();
    // Assigned, not added: a letter that lists an item twice would differ from the sum owed, so
    // equal items have to be merged.
    for (auto& reward : letter.rewords.vRewards) given[reward.nExlID] = reward.nCnt;
    EXPECT_EQ(owed, given) << mail.title;
  }
}

/// Whoever does as the report says wins.
TEST(Lessons, areTrue) {
  files().setRoots({}, ".");
  struct Case {
    Ships mine, theirs;
    bool defends;
    double works = 0;  // of whoever defends
  };
  for (auto& [mine, theirs, defends, works] :
       {Case{{{sparrowhawk, 300}}, {{sparrowhawk, 500}}, false}, Case{{{sparrowhawk, 300}}, {{sparrowhawk, 301}}, true},
        Case{{{pike, 700}}, {{90000003, 1000}}, false}, Case{{{90000004, 700}}, {{sparrowhawk, 2500}}, true},
        Case{{{sparrowhawk, 300}}, {{sparrowhawk, 900}}, true, 200},
        Case{{{sparrowhawk, 300}}, {{sparrowhawk, 100}}, false, 500}}) {
    // The works go to whoever defends, so the lesson may speak of their wall only when he attacks.
    Side a{.ships = mine, .works = defends ? works : 0}, b{.ships = theirs, .works = defends ? 0 : works};
    auto lesson = lessonOf(a, b, defends, false);
    EXPECT_LT(lesson.size(), size_t(EMAIL_TITLE_LEN)) << lesson;
    EXPECT_EQ(lesson.find("thanks to their wall") != lesson.npos, b.works > 0) << lesson;
    // Otherwise stoi() would stop at the comma and read 1,200 as 1.
    std::erase(lesson, ',');  // of its numbers
    static constexpr const char* classes[] = {"interceptors", "frigates", "cruisers", "destroyers"};
    int ship = mine.begin()->first, number = mine.begin()->second;
    // The place in the list gives the ship's number: frigates, the second, are 90000002. If no
    // class is named, he keeps his own.
    for (int job = 1; job <= 4; job++)
      if (lesson.find(classes[job - 1]) != lesson.npos) ship = 90000000 + job;
    // Reads the number before the words: with "250 more such", 300 ships become 550.
    if (auto at = lesson.find(" more such"); at != lesson.npos)
      number += std::stoi(lesson.substr(lesson.rfind(' ', at - 1) + 1));
    a.ships = {{ship, number}};
    EXPECT_GT(strength(a, b), strength(b, a)) << lesson;
  }
  Side few{.ships = {{sparrowhawk, 10}}}, many{.ships = {{sparrowhawk, 1000}}};
  for (bool atHome : {true, false})  // it covers no fleet that gathers
    EXPECT_EQ(lessonOf(few, many, true, false, atHome).find("shield") != std::string::npos, atHome);
}
