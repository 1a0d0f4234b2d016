#include <fstream>

#include "tests/server/Settler.h"

class Kill : public PlayTest<Settler> {};

/// What a killed program leaves in its files is what they hold while it runs.
TEST_F(Kill, losesNothingThatWasConfirmed) {
  for (int minute = 0; minute < 30; minute++) Settler::minute(), pass(60);
  auto known = player().snapshot();
  auto quest = recommended();
  auto left = folder.string() + "-left";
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

TEST_F(Kill, leavesAWorldToOneProgramAtATime) {
  logSink = nullptr;  // it says that the file is locked
  World second(clock, folder / "world");
  EXPECT_EQ(second.turn([&] { return second.newPlayer(), Fine; }), PlayedElsewhere);
  EXPECT_TRUE(second.players().empty());
  world.reset();  // the first window closes
  EXPECT_EQ(second.turn([&] { return second.find(pid) ? Fine : UnknownUser; }), Fine);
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
