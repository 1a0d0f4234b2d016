// What happens between two runs and between two lives of the services.
#include "engine/core/Files.h"
#include "gen/protocol/session.h"
#include "src/app/data/GlobalMgr.h"
#include "src/app/data/SavedTable.h"
#include "src/app/Events.h"
#include "src/app/GlobalVar.h"
#include "src/app/HandOver.h"
#include "tests/Client.h"

class Start : public Client {
protected:
  /// As the next start would find it.
  SavedTable loaded() { return SavedTable(); }
};

TEST_F(Start, savesWhatSurvives) {
  EXPECT_EQ(GameData->userToken, "");
  EXPECT_EQ(GameData->version, GlobalVar->Version);
  GameData->userToken = "t\xC3\xB6ken";
  GameData->Seq = 7;
  GameData->NowDay = 31;
  GameData->more["tempChatList"] = R"([1,{"a":"b"}])";
  ASSERT_TRUE(GameData->save());
  auto again = loaded();
  EXPECT_EQ(again.userToken, "t\xC3\xB6ken");
  // The 7 set above does not come back, while NowDay, set beside it, does.
  EXPECT_EQ(again.Seq, 0);  // at every start
  EXPECT_EQ(again.NowDay, 31);
  EXPECT_EQ(again.more["tempChatList"], R"([1,{"a":"b"}])");
  EXPECT_EQ(readFile(data / "pyx.config")->find("NowDay"), std::string::npos);  // nothing stands there in plain text
  // Saves by itself: the token is gone from the next load without a call of save here. The day
  // outlasts the reset.
  GameData->resetGameData();
  EXPECT_EQ(loaded().userToken, "");
  EXPECT_EQ(loaded().NowDay, 31);
}

TEST_F(Start, keepsADamagedSaveFileAside) {
  GameData->userToken = "mine";
  GameData->save();
  auto bytes = *readFile(data / "pyx.config");
  expected = "damaged";
  // Four kinds of damage: empty, cut early, one byte short, and one byte changed at the same
  // length. The last shows that the content is checked and not just the size. Each time the file
  // must be found aside byte for byte.
  for (auto& bad : {std::string(), bytes.substr(0, 20), bytes.substr(0, bytes.size() - 1),
                    std::string(bytes).replace(40, 1, "x")}) {
    writeFile(data / "pyx.config", bad);
    EXPECT_EQ(loaded().userToken, "");
    EXPECT_EQ(readFile(data / "pyx.config.damaged"), bad);
  }
}

TEST_F(Start, aTestTokenIsNotSaved) {
  GameData->userToken = "mine";
  GameData->save();
  // Goes before the saved token when loading but leaves the file alone, so "mine" is back as soon
  // as it is cleared.
  GlobalVar->testUsrToken = "test";
  EXPECT_EQ(loaded().userToken, "test");
  GlobalVar->testUsrToken.clear();
  EXPECT_EQ(loaded().userToken, "mine");
}

TEST_F(Start, restartsFromWithinAHandler) {
  Owner me;
  eventMgr->addEventListener(REFRESH_TASK, &me, [] {
    // The services are replaced later, not inside this call: the bus that is still sending has to
    // live until its sender returns. The exception thrown after it must not get out of sendMessage
    // either.
    restart();
    throw std::runtime_error("late");
  });
  auto* before = eventMgr.get();
  GlobalVar->strFormat = "01_02";
  expected = "late";
  eventMgr->sendMessage(REFRESH_TASK);
  EXPECT_EQ(eventMgr.get(), before);  // whoever called may go on
  play(.05f);
  // With this cleared, a listener that had survived the restart would throw an error no longer
  // expected.
  expected.clear();
  eventMgr->sendMessage(REFRESH_TASK);  // a new bus: nobody listens
  EXPECT_EQ(GlobalVar->strFormat, "");
}

TEST_F(Start, takesNoWaitAlong) {
  networkManager->send2Socket(CSSetCountryReq{.country = "FR"});
  // Holds the answer weakly, so the copy itself does not keep it alive and can show whether the
  // restart let go of it.
  auto answer = handOver.waiting;
  ASSERT_FALSE(answer.expired());
  restart();
  play(.1f);
  EXPECT_TRUE(answer.expired());
}

TEST_F(Start, preloadsOneThingAStep) {
  GlobalMgr::Progress at{};
  int steps = 0;
  // Ends with the first step past the total, here the 42nd call; 100 is there in case that never
  // comes. A further call goes on counting.
  do at = globalManager->appPreload();
  while (++steps < 100 && at.step <= at.total);
  EXPECT_EQ(steps, 42);
  EXPECT_EQ(globalManager->appPreload().step, 43);
}
