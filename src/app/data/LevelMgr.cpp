/*
 * Tracks how far the player has come in the campaign and carries a battle's outcome from the
 * server to the screen. sendFightResult asks for the outcome, result puts the reply into run, and
 * endRun uses it up when the battle is over, reports the ending and may move progress on. Login,
 * push and victory all change the current level through goOnTo, so the refresh and the new-chapter
 * flag are handled in one place.
 */
#include "src/app/data/LevelMgr.h"

#include <algorithm>
#include <set>

#include "common/Changes.h"
#include "gen/protocol/changes.h"
#include "gen/tables/dungeon_dungeon.h"
#include "gen/tables/monster_monster.h"
#include "src/app/data/AnalyticsMgr.h"
#include "src/app/data/GuideManager.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/Events.h"
#include "src/app/HandOver.h"
#include "src/app/net/NetworkManager.h"

LevelMgr::LevelMgr() {
  auto on = [this](auto event, auto handle) { eventMgr->addEventListener(event, this, handle, "levelMgr"); };
  on(onSCOpenDungeonResp, [this](const SCOpenDungeonResp& r) { result(r.stResult); });
  on(onSCDunResultResp, [this](const SCDunResultResp& r) {
    forgetRequest();
    result(r.stResult);
  });
  on(onSCPlayerInfoChange, [this](const SCPlayerInfoChange& push) {
    changes::each(push, [this](const ItemChangeItem& change) {
      if (change.nType == DUNGEON_CHANGE_STAR) stars[change.nID] = change.nChangeTo;
      if (change.nType == PlayInfoChange_CurDunID) goOnTo(change.nChangeTo);
    });
  });
}

void LevelMgr::initNetWorkData(const DungeonInfo& progress) {
  stars.clear();
  for (auto& level : progress.vDuns) stars[level.nID] = level.nStar;
  goOnTo(progress.nCurDunID);
  // Has to follow goOnTo: at a first login that leaves chapter 0 for a real one and sets the flag,
  // though nothing was won. Only a battle noted in handOver lets the flag stand.
  isNewChapter = isNewChapter && handOver.curDunID;  // the line broke while the battle ran
}

void LevelMgr::goOnTo(int level) {
  // openNewDun may already have moved on when the server's push names the same level; the second
  // call ends here without another refresh.
  if (level == _curDunID) return;
  if (chapterOf(level) != chapterOf(_curDunID)) isNewChapter = true;
  _curDunID = level;
  eventMgr->sendMessage(REFRESH_LEVEL_LIST);
}

void LevelMgr::judgeGuide() {
  // Needs initNetWorkData first: until then _curDunID is 0 and the condition below cannot hold.
  int guide = player().nGuideID2;
  if (!guideManager->GuideOver() && guide == guideConfig::mainCityStartArray && _curDunID > firstLevel)
    store().foretell(&PlayerBasicInfo::nGuideID2, guide + 1);
}

std::vector<const LevelMgr::Level*> LevelMgr::getLevelList(int chapter) const {
  std::vector<const Level*> levels;
  for (auto& row : tables::dungeon_dungeon)
    if (chapterOf(row.id) == chapter) levels.push_back(&row);
  std::ranges::sort(levels, {}, &Level::id);
  return levels;
}

std::vector<const LevelMgr::Chapter*> LevelMgr::getChapterList() const {
  std::vector<const Chapter*> chapters;
  for (auto& row : tables::chapter_Sheet1) chapters.push_back(&row);
  std::ranges::sort(chapters, {}, &Chapter::id);
  return chapters;
}

std::vector<std::string> LevelMgr::enemiesOf(const Level& level) {
  // The set merges ships named twice and puts the highest type first. Types without a row in the
  // monster table are skipped below.
  std::set<int, std::greater<>> kinds{level.Monster_type1, level.Monster_type2, level.Monster_type3,
                                      level.Monster_type4, level.Monster_type5, level.Monster_type6};
  std::vector<std::string> pictures;
  for (int kind : kinds)
    if (auto* row = tables::monster_monster.find(kind)) pictures.push_back("battleship_" + row->Animation + ".png");
  return pictures;
}

LevelMgr::Done LevelMgr::getChapterTotalStar(int chapter) const {
  int now = chapterOf(_curDunID);
  // Counts levels, not the values in stars. At 110312 chapter 2 has 12 won, chapter 3 has 11 and
  // chapter 4 none. The clamp covers the time before a login, when place 0 would give -1.
  int won = chapter < now ? levelsInChapter : chapter > now ? 0 : placeOf(_curDunID) - 1;
  return {std::clamp(won, 0, levelsInChapter), levelsInChapter};
}

static void report(const char* step, int level) { analyticsMgr->onEvent("guide", {{step, std::to_string(level)}}); }
void LevelMgr::enterLevelSData(int level) const { report("dungeon_startLevel_enter_battle", level); }
void LevelMgr::endBattleTData(int level) const { report("dungeon_startLevel_end_battle", level); }

void LevelMgr::sendFightResult(int level) {
  CSDunResultReq request{.stFM = run.stFM, .nDunID = level, .nStar = -1};
  networkManager->send2Socket(request);
  // Held even if sending worked, as the line may break before the reply; forgetRequest lets go of
  // it.
  networkManager->needSendMsg = request;
}

/// Or a reconnect hours later would fight that battle again.
void LevelMgr::forgetRequest() {
  auto& held = networkManager->needSendMsg;
  // Only a request for an outcome is dropped. A report that endRun left here for the next
  // connection stays.
  if (held && held->as<CSDunResultReq>()) held.reset();
}

void LevelMgr::endRun(int level, std::optional<bool> won) {
  forgetRequest();
  // Read before the reset below. Progress moves on here only if the server's outcome was a win
  // too.
  bool counts = run.dunData && run.dunData->nSrvWin == 1;  // a server of another version may know other enemies
  run.dunData.reset();
  if (!won) return;
  CSReportDunResultReq report{.nDunID = level, .bWin = *won};
  if (!networkManager->send2Socket(report) && !networkManager->isConnected()) networkManager->needSendMsg = report;
  if (*won && counts) openNewDun(level);
}

void LevelMgr::result(const DunResultInfo& outcome) {
  guideManager->endLevelGuideManager();
  run.dunData = outcome;
}

void LevelMgr::openNewDun(int level) {
  // Winning an earlier level again changes nothing. After 110112 the next number is 110113;
  // without such a row the step to the next chapter is left to the server's push or a login.
  if (level == _curDunID && tables::dungeon_dungeon.find(level + 1)) goOnTo(level + 1);
}
