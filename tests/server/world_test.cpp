/*
 * Checks how state is written and read back, and how a world behaves over time: countdowns, news
 * for those who look, failed requests, a full disk, a clock set back and a damaged file. Most
 * tests put rules of their own into the shared RuleBook, move time with pass(), send requests with
 * ask() and then compare the player's state. Where a test calls world.reset() and open(), the
 * world is built again from its folder, so what is still there afterwards had been saved.
 */
#include <sys/resource.h>

#include <csignal>
#include <fstream>

#include "gen/protocol/buildings.h"
#include "gen/protocol/map.h"
#include "gen/protocol/session.h"
#include "tests/server/Play.h"

namespace {

/// Rules for one test: the book is as it was when the test is over.
class WorldTest : public PlayTest<> {
protected:
  // The book is shared by the whole process, and some rules capture locals of a test body by
  // reference. One left behind could run in a later test, when those locals are gone.
  ~WorldTest() override { RuleBook::all() = before; }
  template <class F>
  void rule(F add) {
    add(RuleBook::all());
  }
  void mayWarn() { logSink = nullptr; }
  // A copy, taken before a test body can add to the book. A reference would show the added rules
  // too and restore nothing.
  const RuleBook before = RuleBook::all();
};

struct Meadow {
  static constexpr auto name = "meadow";
  std::map<int, std::vector<RMap_Monster>> aliens;
  std::map<std::string, int64_t> deeds;
  std::set<int> seen;
  bool wild = false;
  void fields(Fields& f) { f("aliens", aliens), f("deeds", deeds), f("seen", seen), f("wild", wild); }
  bool operator==(const Meadow&) const = default;
};

constexpr auto Rain = CountdownKind(900);

}  // namespace

TEST(Fields, readWhatTheyWriteAndOlderForms) {
  // Chosen for what is easy to lose: a key with quotes in it, a number that needs more than 32
  // bits, and an empty list under key 9.
  Meadow meadow{
      .aliens = {{7, {{.nPos = 5, .nID = 3}}}, {9, {}}}, .deeds = {{"a \"b\"", -1LL << 40}}, .seen = {1}, .wild = true};
  Meadow read;
  EXPECT_TRUE(Fields::read(Fields::write(meadow), read));
  EXPECT_TRUE(read == meadow) << Fields::write(meadow);
  // read still holds the meadow from above, which shows what a gap in the text does. wild is not
  // mentioned and stays true, seen has the wrong type and ends up empty, and aliens are replaced,
  // not merged, so key 7 is gone.
  EXPECT_TRUE(Fields::read(R"({"deeds": {"3.1": 5}, "aliens": [[4, [{"nPos": 8}]]], "seen": "much"})", read));
  EXPECT_TRUE(read == (Meadow{.aliens = {{4, {{.nPos = 8}}}}, .deeds = {{"3.1", 5}}, .wild = true}))
      << Fields::write(read);
  EXPECT_FALSE(Fields::read("{", read));
}

TEST_F(WorldTest, hasTimeOfItsOwn) {
  std::vector<int64_t> rained;
  // The rule starts the next countdown itself, twice: after the first and the second rain the
  // count is below 3, after the third it is not.
  rule(happens(Rain, [&](World& world, const Countdown& rain) {
    rained.push_back(world.now());
    world.own<Meadow>(rain.pos).seen.insert(int(rained.size()));
    if (rained.size() < 3) world.start(Rain, rain.pos, 100);
  }));
  rule(begins("rain", [](World& world) { world.start(Rain, 8, 100); }));
  world.reset(), open();  // it begins for a world that is older
  int64_t began = world->now();
  // At 150 seconds the first rain has fallen and the second, due at 200, is still running. The
  // reopened world has to know both the countdown and what seen holds.
  pass(150);
  world.reset(), open();
  // One long pass goes beyond both remaining rains, yet they are noted at 200 and 300: inside a
  // rule now() is the time the countdown was due.
  pass(1000);
  EXPECT_EQ(rained, (std::vector{began + 100, began + 200, began + 300}));
  EXPECT_EQ(std::as_const(*world).own<Meadow>(8).seen, (std::set{1, 2, 3}));
  EXPECT_TRUE(std::as_const(*world).own<Meadow>(9).seen.empty());
}

TEST_F(WorldTest, tellsThoseWhoLookWhatChangesThere) {
  // at() throws for a region without an entry, so the first put() comes before the player looks at
  // region 3.
  rule(sees(
      [](const World& world, int region) { return RMap_LoadInfo{.vMons = world.own<Meadow>().aliens.at(region)}; }));
  // told is emptied first, so that what is heard afterwards comes from this turn alone.
  auto put = [&](std::vector<RMap_Monster> aliens) {
    told.clear();
    world->turn([&] {
      world->own<Meadow>().aliens[3] = aliens;
      world->stir(3);
      return Fine;
    });
  };
  put({{.nPos = 1}, {.nPos = 2}});
  change([&](Player& player) { world->look(player, {3}); });
  EXPECT_FALSE(heard<SCLoadRMapResp>());
  // From {1, 2} to {2, 4}: 4 is told as new, 1 as deleted, and 2 is not mentioned because it
  // stayed the same.
  put({{.nPos = 2}, {.nPos = 4}});
  ASSERT_TRUE(heard<SCLoadRMapResp>());
  EXPECT_EQ(heard<SCLoadRMapResp>()->stInfo.vMons, (std::vector<RMap_Monster>{{.nPos = 4}}));
  EXPECT_EQ(heard<SCRMapDelete>()->vMon, (std::vector<RMapDeleteChangeItem>{{1}}));
  change([&](Player& player) { world->look(player, {}); });
  put({});
  EXPECT_TRUE(told.empty());
}

TEST_F(WorldTest, forgetsWhatThrows) {
  mayWarn();
  // Three kinds of state are touched before the throw: a resource, the player's own Meadow and the
  // world's list of players. The checks below want all three undone.
  rule(answers([](Player& player, const CSSetRateValueReq&) -> Refusal {
    player.gain(GAME_RESOURCE_TYPE_RMB, 5);
    player.own<Meadow>().wild = true;
    player.world.newPlayer();
    throw std::runtime_error("a mistake");
  }));
  auto before = player().snapshot();
  EXPECT_EQ(ask(CSSetRateValueReq()), DataFailed);
  EXPECT_TRUE(player().snapshot() == before);
  EXPECT_FALSE(player().own<Meadow>().wild);
  EXPECT_EQ(world->players().size(), 1u);

  // Rain throws after 10 seconds, the upgrade is due after 20. Three passes of 10 go beyond both,
  // so the upgrade must finish despite the earlier exception.
  rule(ends(Rain, [](Player&, const Countdown&) { throw std::runtime_error("another"); }));
  change([](Player& player) { player.start(Rain, 0, 10), player.start(Upgrade, 1, 20); });
  for (int i = 0; i < 3; i++) pass(10);
  EXPECT_EQ(player().levelAt(1), before.stData.stBuilding.vItem[1].nLevel + 1);  // the world goes on
}

TEST_F(WorldTest, losesNothingToAFullDisk) {
  mayWarn();
  // Writing beyond RLIMIT_FSIZE raises SIGXFSZ, which by default ends the process. When it is
  // ignored the write fails with an error instead, much like on a full disk.
  std::signal(SIGXFSZ, SIG_IGN);
  rlimit free{}, full{};
  getrlimit(RLIMIT_FSIZE, &free);
  // The soft limit stays 0, so no file can grow. The hard limit is kept, since an ordinary process
  // could not raise it again and the disk would stay full for good.
  full.rlim_max = free.rlim_max;
  int mine = 1;
  build(mine, 1);
  pass(3600);
  int64_t crystal = player().has(GAME_RESOURCE_TYPE_CRYSTAL);
  change([](Player& player) { player.start(Upgrade, 2, 10); });
  int level = player().levelAt(2);
  setrlimit(RLIMIT_FSIZE, &full);
  EXPECT_EQ(ask(CSHavestResReq{.nPos = mine}), NotSaved);
  EXPECT_EQ(player().has(GAME_RESOURCE_TYPE_CRYSTAL), crystal);
  // The upgrade is due now but cannot be saved, so the level stays. It is not lost either: the
  // next pass after the limit is lifted completes it.
  pass(10);
  EXPECT_EQ(player().levelAt(2), level);
  setrlimit(RLIMIT_FSIZE, &free);
  pass(10);
  EXPECT_EQ(player().levelAt(2), level + 1);
  EXPECT_EQ(ask(CSHavestResReq{.nPos = mine}), Fine);
}

TEST_F(WorldTest, beginsWhatIsNewOnceForAnOldPlayer) {
  int begun = 0;
  rule(begins("weather", [&](Player&) { begun++; }));
  // The world is opened anew between the logins, so the count can stay at 1 only if it was saved
  // that this player has had his beginning.
  for (int login = 0; login < 2; login++) {
    change([&](Player& player) { world->begin(player); });
    world.reset(), open();
  }
  EXPECT_EQ(begun, 1);
  another();
  EXPECT_EQ(begun, 2);
}

TEST_F(WorldTest, goesOnAfterTheClockStoodAhead) {
  constexpr int month = 30 * 86400;
  pass(month);
  // The clock is now a month behind the latest time this world has lived through. If the world
  // waited for it to catch up, the upgrade of 450 seconds would stand still for 30 days; the 3600
  // seconds while it is closed must count.
  pass(-month);
  change([](Player& player) { player.start(Upgrade, 1, 450); });
  int64_t then = world->now();
  world.reset();
  clock.advance(3600);
  open();
  pass(0);
  EXPECT_EQ(world->now(), then + 3600);
  EXPECT_FALSE(player().countdown(Upgrade, 1));
}

TEST_F(WorldTest, isPutAsideWhenAPageIsDamaged) {
  mayWarn();
  rich();
  world.reset();
  auto size = std::filesystem::file_size(folder / "world");
  ASSERT_GT(size, 5 * 4096u);
  std::fstream file(folder / "world", std::ios::in | std::ios::out | std::ios::binary);
  // The integer division finds the start of a page in the middle: with 10 pages, 10 / 2 * 4096 =
  // 20480. The world is closed before this, and the flush brings the bytes into the file before it
  // opens again.
  file.seekp(std::streamoff(size / 4096 / 2 * 4096));
  file << std::string(4096, '\x5a') << std::flush;
  open();
  EXPECT_TRUE(world->players().empty());
  // pid named a player of the damaged world, so it is set to one who exists in the new one.
  pid = another().pid;
  EXPECT_GT(pid, 0);
  EXPECT_TRUE(std::filesystem::exists(folder / "world.damaged"));
}
