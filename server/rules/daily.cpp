/*
 * Turns what players do in a day into mission steps, steps into score, and score into boxes that
 * open once. The counting rule adds to the tally in Today and hands the steps reached to advance,
 * which raises the score and makes boxes Ready; the answers then give out what is in them. newDay
 * builds the whole state again from the tables. At a change of day keepBoxes has to run first,
 * since it reads the tally and the boxes that newDay wipes.
 */
#include "common/Deeds.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/player.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/dailymission_dailymission.h"
#include "gen/tables/dailymission_points.h"
#include "gen/tables/ship_ship.h"
#include "server/Buildings.h"
#include "server/Doable.h"
#include "server/Mail.h"
#include "server/Rewards.h"
#include "server/Rules.h"
#include "server/Supplies.h"

namespace server {

/// The missions of a day, and the boxes that their points open.

enum BoxState { Closed, Ready, Opened };

namespace {
// The remainder must survive between deeds: with a Param3 of 100, two deeds of 60 make 120 and so
// one step, where dividing each alone would give none.
struct Today {  // done today by mission, before it is divided into steps
  static constexpr auto name = "today";
  std::map<int, int64_t> done;
  void fields(Fields& f) { f("done", done); }
};
}  // namespace

/// Whether a mission counts this. Those about ships want a class, those about resources a type.
static bool counted(const tables::dailymission_dailymissionRow& mission, Deed deed, int what) {
  if (mission.DailyTaskType != int(deed)) return false;
  auto* ship = deed == Deed::BuiltShips ? tables::ship_ship.find(what) : nullptr;
  if (ship) return ship->Job == mission.Param2;
  return (deed != Deed::Gathered && deed != Deed::BoostedMine) || mission.Param2 == what;
}

// Pays only for the difference, so the same steps twice add nothing: from 2 to 5 with an integral
// of 10 adds 30. The mission must have a row in the table.
static void advance(DailyTask& daily, DailyTaskItem& task, int steps) {
  daily.nScore += (steps - task.nCur) * tables::dailymission_dailymission.find(task.nExlID)->integral;
  task.nCur = steps;
  // Opened boxes are passed over, or a rising score would make them Ready again.
  for (auto& box : daily.taskRewardInfo.vRewardState)
    if (auto* row = tables::dailymission_points.find(box.nExlID);
        row && box.nState == Closed && daily.nScore >= row->Score)
      box.nState = Ready;
}

// Box 3 at base level 12 reads list 100312. The level is that of the moment of opening or mailing,
// not of when the box became Ready.
static Gains contentOf(const Player& player, const DailyTaskRewardItem& box) {
  return rewardList(100000 + box.nExlID * 100 + player.baseLevel());
}

/// What was reached yesterday and not opened comes by mail.
static void keepBoxes(Player& player) {
  // newDay can make boxes Ready by itself, so without this test someone with no counted deed could
  // still get a letter.
  if (std::as_const(player).own<Today>().done.empty()) return;  // he was not there
  Gains all;
  for (auto& box : player.data.stData.stDaily.taskRewardInfo.vRewardState)
    if (box.nState == Ready)
      for (auto& gain : contentOf(player, box)) all.push_back(gain);
  if (!all.empty()) sendLetter(player, SystemLetter::BoxesKept, {}, unpacked(player, summed(all)));
}

/// What nobody could do any more is done from the beginning, so that all boxes can be opened.
static void newDay(Player& player) {
  auto& daily = player.data.stData.stDaily;
  player.own<Today>() = {};
  daily = {};
  for (auto& mission : tables::dailymission_dailymission)
    daily.taskInfo.vTask.push_back({.nExlID = mission.id, .nMax = mission.ParamNums});
  for (auto& box : tables::dailymission_points) daily.taskRewardInfo.vRewardState.push_back({.nExlID = box.id});
  // The boxes must be listed by now, as advance looks through them.
  for (auto& task : daily.taskInfo.vTask)
    if (!isLeft(player, Deed(tables::dailymission_dailymission.find(task.nExlID)->DailyTaskType)))
      advance(daily, task, task.nMax);
}

static const Rules rules{
    begins("daily", newDay),
    days([](Player& player) {
      keepBoxes(player);
      newDay(player);
      player.say(SCPlayerInfoChange{.vOnlines = {{DAILY_TASK_FLASH_TIME_CHANGE, day}}});
    }),
    counts([](Player& player, Deed deed, int what, int64_t count) {
      auto& daily = player.data.stData.stDaily;
      for (auto& task : daily.taskInfo.vTask) {
        auto* mission = tables::dailymission_dailymission.find(task.nExlID);
        if (!mission || !counted(*mission, deed, what)) continue;
        int64_t done = player.own<Today>().done[task.nExlID] += count;
        // A Param3 of 0 counts as 1. The limit is applied in 64 bits, before the cast to int.
        int steps = int(std::min<int64_t>(task.nMax, done / std::max(1, mission->Param3)));
        // Missions that newDay filled start with an empty tally; without the maximum their steps
        // would fall and advance would take score away.
        advance(daily, task, std::max(task.nCur, steps));
      }
    }),

    answers([](Player& player, const CSDailyTaskRewardReq& request) {
      auto& boxes = player.data.stData.stDaily.taskRewardInfo.vRewardState;
      auto box = std::ranges::find(boxes, request.nExcelId, &DailyTaskRewardItem::nExlID);
      if (box == boxes.end()) return NotFound;
      if (box->nState != Ready) return box->nState == Opened ? DoneAlready : TaskNotDone;
      // Set before anything is given, so a second request gets DoneAlready.
      box->nState = Opened;
      give(player, contentOf(player, *box), REWARD_TYPE_TASK);
      player.say(SCDailyTaskRewardResp{.nExcelId = request.nExcelId, .nOk = 1});
      return Fine;
    }),
    answers([](Player& player, const CSPlayDailyMoveReq& request) {
      auto& missions = player.data.stData.stDaily.taskInfo.vTask;
      auto mission = std::ranges::find(missions, request.nExcelId, &DailyTaskItem::nExlID);
      if (mission == missions.end() || mission->nCur < mission->nMax) return NotFound;
      mission->bPlay = 1;
      player.say(SCPlayDailyMoveResp{.nExcelId = request.nExcelId, .nOk = 1});
      return Fine;
    }),
};

}  // namespace server
