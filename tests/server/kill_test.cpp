/*
 * Stops a world at bad moments, changes its files and opens it again, to see what is left and what
 * the player is told. The order matters: world.reset() lets go of the files, then the folder is
 * changed, then open() reads it. Other tests open a second world on the same file, or one where
 * nothing can be written.
 */
#include <fstream>

#include "gen/protocol/mail.h"
#include "tests/server/Settler.h"

class Kill : public PlayTest<Settler> {};

/// What a killed program leaves in its files is what they hold while it runs.
TEST_F(Kill, losesNothingThatWasConfirmed) {
  for (int minute = 0; minute < 30; minute++) Settler::minute(), pass(60);
  auto known = player().snapshot();
  auto quest = recommended();
  auto left = folder.string() + "-left";
  // Copied while the world is still open, because world.reset() closes it in good order and may
  // leave other files than a kill would.
  std::filesystem::copy(folder, left);
  world.reset();
  clock.advance(-3600);  // somebody sets the clock back
  std::filesystem::remove_all(folder);
  std::filesystem::rename(left, folder);
  open();
  EXPECT_EQ(toJson(player().snapshot()), toJson(known));
  EXPECT_EQ(recommended(), quest);
  pass(86400);  // and goes on
  EXPECT_FALSE(data().stBasic.stBuildPos1.nFunCD);
}

/// Of a log with a damaged byte only the beginning can be read.
TEST_F(Kill, tellsWhatADamagedLogHasLost) {
  for (int turn = 0; turn < 100; turn++) change([](Player& player) { player.gain(GAME_RESOURCE_TYPE_CRYSTAL, 1); });
  int64_t crystal = player().has(GAME_RESOURCE_TYPE_CRYSTAL);
  auto left = folder.string() + "-left";
  std::filesystem::copy(folder, left);
  world.reset();
  logSink = nullptr;
  for (auto& [damage, isTold] : {std::pair(false, false), {true, true}}) {
    // Each round begins with the same copy, since the round before has written to the folder. The
    // first round does no damage and shows that nothing is lost without it.
    std::filesystem::remove_all(folder);
    std::filesystem::copy(left, folder);
    // Opened for reading and writing, the file keeps its other bytes. Opened for writing alone, it
    // would be emptied.
    if (damage)
      std::fstream(folder / "world-wal", std::ios::in | std::ios::out | std::ios::binary).seekp(5000) << '\x5a';
    open();
    EXPECT_NEAR(double(player().has(GAME_RESOURCE_TYPE_CRYSTAL)), double(crystal), isTold ? 40 : 0);
    ask(CSPlayerLoginEndReq());
    EXPECT_EQ(std::ranges::count(mails(), "Some moments are missing", &EMail::title), isTold);
    EXPECT_EQ(std::filesystem::exists(folder / "world-wal.damaged"), isTold);
    world.reset();
  }
  std::filesystem::remove_all(left);
}

TEST_F(Kill, leavesAWorldToOneProgramAtATime) {
  logSink = nullptr;  // it says that the file is locked
  World second(clock, folder / "world");
  // The turn is refused although its own function returns Fine, and the new player is not kept.
  EXPECT_EQ(second.turn([&] { return second.newPlayer(), Fine; }), PlayedElsewhere);
  EXPECT_TRUE(second.players().empty());
  world.reset();  // the first window closes
  EXPECT_EQ(second.turn([&] { return second.find(pid) ? Fine : UnknownUser; }), Fine);
}

TEST_F(Kill, tellsWhoeverMayNotWriteThere) {
  logSink = nullptr;
  // /dev/null is no directory, so no file can be made below it, whoever runs the test.
  EXPECT_EQ(World(clock, "/dev/null/world").turn([] { return Fine; }), NotWritable);
}

TEST_F(Kill, putsADamagedWorldAside) {
  world.reset();
  logSink = nullptr;
  std::ofstream(folder / "world") << std::string(10000, 'x');
  open();
  EXPECT_TRUE(world->players().empty());
  EXPECT_EQ(world->turn([&] { return world->newPlayer(), Fine; }), Fine);
  EXPECT_TRUE(std::filesystem::exists(folder / "world.damaged"));
}
