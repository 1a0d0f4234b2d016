#pragma once
#include <map>
#include <optional>
#include <vector>

#include "engine/core/Core.h"
#include "gen/protocol/battle.h"
#include "gen/protocol/player.h"
#include "gen/tables/chapter_Sheet1.h"
#include "gen/tables/dungeon_dungeon.h"
#include "src/app/Services.h"

/// Progress in the campaign, and the way into its battles. A level is 11, chapter and place in two digits each: 110312.
class LevelMgr : public Owner {
public:
  using Level = tables::dungeon_dungeonRow;
  using Chapter = tables::chapter_Sheet1Row;
  static constexpr int firstLevel = 110101, levelsInChapter = 12;
  static constexpr int chapterOf(int level) { return level / 100 % 100; }
  static constexpr int placeOf(int level) { return level % 100; }

  LevelMgr();
  int _curDunID = 0;          // the one to fight next: those before it are won, those behind it locked
  std::map<int, int> stars;   // by level, as the server keeps them
  bool isNewChapter = false;  // the level just won opened one

  void initNetWorkData(const DungeonInfo&);  // of a login
  void judgeGuide();                         // at login: whoever has won the first level needs no guide to it

  std::vector<const Level*> getLevelList(int chapter) const;
  std::vector<const Chapter*> getChapterList() const;
  static std::vector<std::string> enemiesOf(const Level&);  // pictures, one of each kind, the largest ships first
  bool isChapterUnlock(int chapter) const { return chapter <= chapterOf(_curDunID); }
  struct Done {
    int won, total;
    bool operator==(const Done&) const = default;
  };
  Done getChapterTotalStar(int chapter) const;

  /// The battle under way. Its outcome comes as soon as the server has it, often before the first shot is shown.
  struct Run {
    Formation stFM;
    std::optional<DunResultInfo> dunData;
  } run;
  void openDun(int level, const std::map<int, int>& troops);  // ships by type; in BattleScene.cpp
  void sendFightResult(int level);                            // asks for the outcome, also after a lost connection
  void endRun(int level, std::optional<bool> won);            // told to the server; none: nobody knows how it ended
  void openNewDun(int level);                                 // it was won
  void enterLevelSData(int level) const;                      // analytics: the battle is shown, and over
  void endBattleTData(int level) const;

private:
  static void forgetRequest();
  void result(const DunResultInfo&);
  void goOnTo(int level);
};
