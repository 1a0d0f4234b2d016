/*
 * Asks for a commander's attributes by pid and by base position, and checks that lines with an
 * nExclID below 6000 come only when he asks about himself.
 */
#include "gen/protocol/commander.h"
#include "tests/server/Play.h"

class Profile : public PlayTest<> {};

TEST_F(Profile, othersSeeDeedsAndNotWhatHelpsThePlayer) {
  int stranger = another().pid;
  auto effects = [&](const CSCheckCommanderInfoReq& request) {
    EXPECT_EQ(ask(request), Fine);
    return std::ranges::count_if(heard<SCOtherCommanderInfoResp>()->attrs.vAttr,
                                 [](auto& line) { return line.nExclID < 6000; });
  };
  EXPECT_GT(effects({.pid = pid}), 0);
  EXPECT_EQ(heard<SCOtherCommanderInfoResp>()->attrs.vAttr[0].nValue, data().stBasic.nFP);
  EXPECT_EQ(effects({.pid = stranger}), 0);
  EXPECT_EQ(effects({.nResPos = player(stranger).basic().nBasePos}), 0);
  // The last request named only a position, so this pid shows that the position led to the right
  // commander.
  EXPECT_EQ(heard<SCOtherCommanderInfoResp>()->pid, stranger);
  EXPECT_EQ(ask(CSCheckCommanderInfoReq{.pid = 5}), UnknownUser);
  EXPECT_EQ(ask(CSCheckCommanderInfoReq{.nResPos = -1}), Gone);
}
