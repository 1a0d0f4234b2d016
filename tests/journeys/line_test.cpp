// A line that breaks, is slow or loses answers, and a player who always gets on.
#include "gen/protocol/session.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/HandOver.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/util/OnStage.h"
#include "tests/Play.h"

class BadLine : public Play {
protected:
  int any(int below) { return int(random() % unsigned(below)); }
  void frames(int count) {
    for (; count > 0; count--) frame();
  }
  /// Taps what asks him, as soon as it is there, until he is back in his base and the server hears him.
  void getsHome(const std::string& after) {
    auto home = [this] {
      if (auto* ok = utils::onStage("MessageBoxView/Panel_confirmspeedup/Button_upgradenow"); ok && ok->seen())
        director->tap(ok->toWorld(ok->size * .5f));
      if (top() == "BattleResultLayer") director->tap({320, 200});
      return top() == "MainCityLayer" && networkManager->isConnected() && handOver.waiting.expired();
    };
    ASSERT_TRUE(until(home, 180)) << "after " << after << ": " << director->scene()->name << ", " << top();
  }
  static void fight() { levelMgr->openDun(levelMgr->_curDunID, store().fleets->getForceData()); }

  std::mt19937 random{1};
};

TEST_F(BadLine, breaksAtAnyFrame) {
  auto breaks = [this](int within) {
    int first = any(within), second = any(2) * any(60);
    frames(first);
    cut();
    frames(second);
    if (second) cut();
    getsHome(std::to_string(first) + " frames, and " + std::to_string(second));
  };
  for (int i = 0; i < 40 && !HasFailure(); i++) {
    start();
    breaks(250);
    if (any(2)) cut();  // the client does not know it yet
    fight();
    breaks(600);
  }
}

/// The way home is black for a moment: who is told of the loss there has to hear of it again.
TEST_F(BadLine, isToldOfUntilThePlayerHasReadIt) {
  getsHome("the start");
  start();
  ASSERT_TRUE(until([] { return director->scene()->name == "emptyScene"; }));
  auto connect = std::exchange(networkManager->connect, [](auto&, int) { return std::make_unique<TcpSocket>("", 0); });
  cut();
  ASSERT_TRUE(reaches("MainScene"));
  EXPECT_EQ(top(), "MessageBoxView");
  utils::pushLayer<ResStationLayer>();
  play(.5f);
  EXPECT_EQ(top(), "MessageBoxView");
  shot("line-lost");
  networkManager->connect = connect;
  getsHome("the loss");
}

TEST_F(BadLine, isSlow) {
  lag = [this] { return 3.f + float(any(12)); };
  start();
  getsHome("the login");
  int level = levelMgr->_curDunID;
  fight();
  play(1);
  getsHome("a battle");
  EXPECT_EQ(levelMgr->_curDunID, level + 1);
  networkManager->send2Socket(CSSetCountryReq{.country = "FR"});
  EXPECT_TRUE(until([] { return player().country == "FR"; }));
}

TEST_F(BadLine, losesEachAnswerOnce) {
  expected = "no answer to ";
  swallows = firstOfEach();
  start();
  getsHome("the login");
  fight();
  play(1);
  getsHome("a battle");
  for (int again = 0; again < 2; again++) {
    networkManager->send2Socket(CSSetCountryReq{.country = "FR"});
    EXPECT_FALSE(handOver.waiting.expired());
    bool told = false;
    EXPECT_TRUE(until([&] {
      told |= top() == "ServerErrorView";
      return handOver.waiting.expired();
    }));
    play(.5f);
    EXPECT_EQ(told || top() == "ServerErrorView", again == 0);
    if (again == 0) shot("line-no-answer");
    play(4);
  }
}
