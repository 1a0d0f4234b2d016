/*
 * Checks small helpers that need no answer from a server: the grid of servers, the rules for
 * names, versions, time texts and analytics. Several of them read global state instead of taking
 * an argument, so the tests set GlobalVar, store() or device() before the call. Where a test has a
 * table of cases, a new case is one more row.
 */
#include "gen/protocol/session.h"
#include "src/app/data/AnalyticsMgr.h"
#include "src/app/data/Version.h"
#include "src/app/GlobalVar.h"
#include "src/app/util/Names.h"
#include "src/app/util/ServerGrid.h"
#include "src/app/util/Times.h"
#include "tests/Client.h"

class Helpers : public Client {};

TEST_F(Helpers, serversWindAroundTheFirst) {
  // Makes servers with ids 1 to count and turns the grid into plain rows, with 0 for an empty
  // cell. Rows and columns of the grid count from 1.
  auto grid = [](int count) {
    std::vector<ServerItem> servers;
    for (int id = 1; id <= count; id++) servers.push_back({.ID = id});
    auto made = utils::getServerList(servers);
    std::vector<std::vector<int>> rows;
    for (int row = 1; row <= made.side; row++) {
      rows.emplace_back();
      for (int col = 1; col <= made.side; col++)
        rows.back().push_back(made.find(row, col) ? made.find(row, col)->ID : 0);
    }
    return rows;
  };
  using Rows = std::vector<std::vector<int>>;
  // Server 7 lies in row 4, column 4 of the grid of 25, which is what mcRow and mcCol must say
  // afterwards.
  GlobalVar->ConnectServerID = 7;
  // Server 1 sits in the centre, 2 to its left, and the rest wind clockwise: 3 above 2, then 4 and
  // 5 to the right, 6 and 7 downwards.
  EXPECT_EQ(
      grid(25),
      (Rows{{13, 14, 15, 16, 17}, {12, 3, 4, 5, 18}, {11, 2, 1, 6, 19}, {10, 9, 8, 7, 20}, {25, 24, 23, 22, 21}}));
  EXPECT_EQ(GlobalVar->mcRow, 4);
  EXPECT_EQ(GlobalVar->mcCol, 4);
  // Four servers would fit into 2 by 2, but a centre needs an odd side, so the side is 3 and five
  // cells stay empty.
  EXPECT_EQ(grid(4), (Rows{{3, 4, 0}, {2, 1, 0}, {0, 0, 0}}));
  EXPECT_EQ(grid(1), (Rows{{1}}));
  // No servers still make one empty cell, and an id that is not in the grid gives row -1.
  EXPECT_EQ(grid(0), (Rows{{0}}));
  EXPECT_EQ(utils::getRowAndCol(utils::getServerList({}), 1).row, -1);
}

// 1 accepts a name, -1 means too short, -2 too long and -3 characters that are not allowed. Length
// counts UTF-8 bytes, from 3 to 20: "él" has three and passes, while seven Chinese characters of
// three bytes make 21 and fail. A variation selector alone is too short in spite of its three
// bytes.
TEST_F(Helpers, checksNames) {
  struct {
    const char* name;
    int result;
  } cases[] = {{"_x_", 1},
               {"ABCDEFGHIJKLMNOPQRST", 1},
               {"\xC3\xA9l", 1},
               {"", -1},
               {"ab", -1},
               {"ABCDEFGHIJKLMNOPQRSTU", -2},
               {"\xE5\xA4\xA9\xE5\xA4\xA9\xE5\xA4\xA9\xE5\xA4\xA9\xE5\xA4\xA9\xE5\xA4\xA9\xE5\xA4\xA9", -2},
               {"a b c", -3},
               {"abc\n", -3},
               {"abc\xFF", -3},
               {"a{b}c", -3},
               // one script each, with its marks
               {"Ωμέγα", 1},
               {"Орион", 1},
               {"Հայաստ", 1},
               {"თბილი", 1},
               {"אוריון", 1},
               {"عُمَر٣", 1},
               {"ไทย๒ดี", 1},
               {"ລາວ", 1},
               {"ខ្មែរ", 1},
               {"မြန်မာ", 1},
               {"नमस्ते", 1},
               {"বাংলা", 1},
               {"ਪੰਜਾਬ", 1},
               {"ગુજ", 1},
               {"ଓଡ଼ିଆ", 1},
               {"தமிழ்", 1},
               {"తెలుగు", 1},
               {"ಕನ್ನಡ", 1},
               {"മലയാ", 1},
               {"ᱥᱟᱱ", 1},
               {"ꯃꯩꯇꯩ", 1},
               {"བོད་ཡིག", -2},
               {"བོད་པ", 1},
               {"ᠮᠣᠩ", 1},
               {"ⵣⵉⵔⵉ", 1},
               {"ᐃᓄᒃ", 1},
               {"李白カの한", 1},
               {"ラーメン", 1},
               {"ﾗｰﾒﾝ", 1},
               {"马克·思", 1},
               {"O’Brien", 1},
               {"Việt_7", 1},
               // pictures
               {"Rigel⭐", 1},
               {"Rigel❤️", 1},
               {"Rigel☀️", 1},
               {"👍🏽Bob", 1},
               {"❤️", 1},
               {"\uFE0F", -1},
               // two scripts, what nobody sees, marks on nothing, letters that the game lacks
               {"Օrion", -3},
               {"FleetCօmmand", -3},
               {"Оrion", -3},
               {"李Orion", -3},
               {"Orion٣", -3},
               {"Orion\U0001D173", -3},
               {"\U0001D173", -3},
               {"Orion\u200D", -3},
               {"\u3164\u3164", -3},
               {"\u2800\u2800", -3},
               {"Orion\u0323", -3},
               {"Orion\u0E34", -3},
               {"\u0E34ไทย", -3},
               {"ดีี", -3},
               {"···", -3},
               {"ꓳꓣꓲꓳꓠ", -3}};
  for (auto& c : cases) EXPECT_EQ(int(utils::checkStr(c.name)), c.result) << c.name;
  // The check does more than return a number: it also puts up a notice for the player.
  EXPECT_EQ(top(), "NoticeLayer");
}

TEST_F(Helpers, comparesVersionsAsAWhole) {
  GlobalVar->Version = "0.5.0.45";
  for (auto* older : {"0.5.0.44", "0.5.0.45", "0.4.9.99"}) EXPECT_TRUE(utils::compareVersion(older)) << older;
  for (auto* newer : {"0.5.0.46", "0.5.0.100", "0.5.1.40", "1.0.0.0", "", "0.5", "0.5.0.44.1", "0.5.0.x"})
    EXPECT_FALSE(utils::compareVersion(newer)) << newer;
  EXPECT_EQ(utils::convertToVersionStr("0.5.0.45"), "0.5.0(45)");
}

// Units are rounded down: three hours less a minute are 10740 s and read "2h". A time 60 s ahead
// reads like one 60 s ago. Below a minute the text differs by a space.
TEST_F(Helpers, tellsHowLongAgo) {
  store()._curTime = 1'000'000;
  struct {
    int seconds;
    const char* text;
  } cases[] = {{59, "1 m ago"}, {60, "1m ago"}, {-60, "1m ago"}, {3 * 3600 - 60, "2h ago"}, {3 * 86400, "3d ago"}};
  for (auto& c : cases) EXPECT_EQ(utils::computeOffsetStrTime(1'000'000 - c.seconds), c.text);
}

TEST_F(Helpers, countsForTheAnalyticsService) {
  std::vector<std::string> told;
  // Keeps the event's name and its first value only.
  analyticsMgr->service = [&](auto& what, auto& values) { told.push_back(what + " " + values.begin()->second); };
  analyticsMgr->setGameServer("");
  EXPECT_TRUE(told.empty());  // not on this machine
  device().platform = "ios";
  analyticsMgr->setGameServer("");
  // Leaves no entry in `told`. The same call further down, with sTKEventName set, goes out under
  // that name instead of "guide".
  analyticsMgr->onEvent("guide", {{"step", "1"}});
  device().platform = "android";
  GlobalVar->sTKEventName = "all";
  GlobalVar->strFormat = "01_02";
  analyticsMgr->onEvent("guide", {{"step", "1"}});
  // The mission equals strFormat, so the failure is put down to the net, and strFormat is emptied.
  analyticsMgr->failedMission("01_02");
  EXPECT_EQ(told, (std::vector<std::string>{"server G11", "all 1", "failed net error"}));
  EXPECT_EQ(GlobalVar->strFormat, "");
}
