/*
 * Checks which stories come by mail, when they come and what they say. A test sets up a base, lets
 * hours pass and calls visit(), which runs the rules for coming, entering and going in this order
 * and returns the titles of the new stories. The words of the last one stay in text for a closer
 * look. Visits also divide the time: waiting and absence are measured between them, so an extra
 * call can change what comes next.
 */
#include "common/Deeds.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/mail.h"
#include "server/Mail.h"
#include "server/StarMap.h"
#include "tests/server/Play.h"

/// What friends write, by whoever comes and goes.
class Post : public PlayTest<> {
protected:
  static constexpr int hour = 3600;
  Post() {
    change([](Player& player) { player.basic().nGuideID2 = tourDone; });
  }
  /// Somebody comes, looks and goes again: the stories that have come meanwhile.
  std::vector<std::string> visit() {
    told.clear();
    auto& book = RuleBook::all();
    for (auto* rules : {&book.comes, &book.enters, &book.goes})
      change([rules](Player& player) {
        for (auto& rule : *rules) rule(player);
      });
    std::vector<std::string> titles;
    for (auto& mail : mails())
      if (auto letter = fromJson<StoryLetter>(mail.text); letter && letter->story && !_known.contains(mail._id)) {
        // A letter is told again at later visits, so its id is kept to return each story once.
        _known.insert(mail._id);
        titles.push_back(mail.title);
        text = letter->content;
      }
    return titles;
  }
  using Titles = std::vector<std::string>;
  std::string text;  // of the last one

private:
  std::set<int> _known;
};

TEST_F(Post, comesNowAndThenAndLeadsToWhatIsNew) {
  EXPECT_EQ(visit(), Titles());
  pass(35 * hour);
  EXPECT_EQ(visit(), Titles()) << "he has enough to do";
  // Nothing comes after 35 hours, but after 35 + 2 = 37 it does. The other tests wait 37 hours at
  // once for the same reason.
  pass(2 * hour);
  EXPECT_EQ(visit(), Titles{"A hole in the sky"});
  int x = 0, y = 0;
  ASSERT_EQ(std::sscanf(text.c_str() + text.find("X:"), "X:%d Y:%d", &x, &y), 2) << text;
  auto hole = sky(*world).thingAt({x, y}, player().now());
  EXPECT_TRUE(hole && hole->kind == Thing::Wormhole);
  EXPECT_EQ(visit(), Titles());
  change([](Player& player) {
    player.did(Deed::Gathered, GAME_RESOURCE_TYPE_RMB);  // he has found a vault by himself
    // The story that answers this letter comes at the very next visit, without any wait. The 35
    // and 2 hours below are then counted anew.
    sendLetter(player, SystemLetter::NebulaWon);
  });
  EXPECT_EQ(visit(), Titles{"No hard feelings"});
  pass(35 * hour);
  EXPECT_EQ(visit(), Titles());
  pass(2 * hour);
  EXPECT_EQ(visit(), Titles{"Greetings from his mother"});
}

TEST_F(Post, leadsToTheMissionsThatNobodyHasTried) {
  build(CentrePlace, 4);
  pass(37 * hour);
  EXPECT_EQ(visit(), Titles{"Somebody should pick up"});
}

TEST_F(Post, leadsToLargerOrdersOfShips) {
  build(CentrePlace, 11);
  // With a rescue done, the story about the missions is no longer due and the one about larger
  // orders gets its turn.
  change([](Player& player) { player.did(Deed::Rescued, 0); });
  pass(37 * hour);
  EXPECT_EQ(visit(), Titles{"The crane does its best"});
}

TEST_F(Post, tellsWhenASiegeComesByTheClockOfTheDevice) {
  changeAlliance(20, [&](Alliance& all) { all.members.push_back({.pid = pid}); });
  pass(60 * hour);
  clock.sleep(-3 * hour);  // somebody has set it back
  pass(0);
  EXPECT_EQ(visit(), Titles{"A long row of lamps"});
  // Counted from the clock after it was set back, as the letter has to name the time that the
  // device shows. If first were 50,700, the hour would be 14 and the minute 845 % 60 = 5, so the
  // text would say 14:05.
  int64_t first = clock.unixTime() + (12 + 1) * hour + 300;
  EXPECT_NE(text.find(texts::fill("at %02d:%02d (UTC)", {first / hour % 24, first / 60 % 60})), text.npos) << text;
}

TEST_F(Post, tellsWhoeverWasAwayWhatHasBecomeOfHisBase) {
  rich();
  build(CentrePlace, 3), build(DepotPlace, 1);
  ASSERT_EQ(ask(CSBudLevelUpReq{.nPos = DepotPlace}), Fine);
  // His absence begins with this visit. The depot is still being built then, so its new level
  // belongs to what he has missed.
  visit();
  change([](Player& player) { player.force(90000001).nInjured = 1; });
  pass(7 * 24 * hour);
  EXPECT_EQ(visit(), Titles{"Welcome back"});
  EXPECT_NE(text.find("away for 7 days"), text.npos) << text;
  EXPECT_NE(text.find("Nobody took anything. 1 ship waits for a repair.\n\nReady: Depot 2."), text.npos) << text;
  pass(hour);
  EXPECT_EQ(visit(), Titles());

  ASSERT_EQ(ask(CSBudLevelUpReq{.nPos = DepotPlace}), Fine);
  // Six days of work outlast the four that he is away, so the letter must not call this level
  // ready. The visit after it begins the new absence.
  change([](Player& player) { player.countdown(Upgrade, DepotPlace)->seconds = 6 * 24 * hour; });
  visit();
  pass(4 * 24 * hour);
  EXPECT_EQ(visit(), Titles{"Welcome back"});
  EXPECT_EQ(text.find("Depot 3"), text.npos) << "it is not ready yet: " << text;
}
