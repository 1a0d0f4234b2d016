/*
 * Plays whole battles and takes pictures of them on the way, then of their results. The test
 * itself plays the server, whose outcome it hands in under way.
 */
#include "tests/Gallery.h"
#include "gen/protocol/battle.h"
#include "src/app/data/LevelMgr.h"

/// A battle of each kind, a picture every half second: GALLERY=DIR build/dev/test_battle
/// --gtest_filter='BattleGallery*'
class BattleGallery : public Gallery {
protected:
  void fight(int level, const std::map<int, int>& fleet, const std::string& name) {
    levelMgr->openDun(level, fleet);
    // At most 160 half seconds, so a battle that never shows its result ends after 80 s.
    for (int i = 0; top() != "BattleResultLayer" && i < 160; i++) {
      play(.5f);
      // Three digits keep the pictures in order: 1000 + 7 becomes "007".
      auto number = std::to_string(1000 + i).substr(1);
      shot(name + "_" + number);
      // The outcome comes 4.5 s into the battle.
      if (i == 8) networkManager->receive(SCDunResultResp{outcome(level)});
    }
    for (int i = 0; i < 5; i++) play(.5f), shot(name + "_result" + std::to_string(i));
    play(1);
    tap("Panel_next");
    play(1);
  }
  static DunResultInfo outcome(int level) {
    SDunReward rewards{.vReward = {{1, 1300}, {2, 1600}, {3, 420}, {4, 3}, {11501, 2}, {31001, 1}, {5, 1}}};
    return {.nDunID = level, .stReword = rewards, .nLoss = 6, .nEnemyNum = 493, .nSrvWin = 1};
  }
};

TEST_F(BattleGallery, showsEachKindOfBattle) {
  levelMgr->_curDunID = 111612;
  fight(110206, {{90000041, 150}, {90000042, 130}, {90000043, 120}, {90000044, 100}}, "won");
  fight(110312, {{90000001, 60}, {90000012, 50}}, "lost");
}
