/*
 * Keeps the state of quests, daily missions and point boxes as the server tells it, and sends the
 * player's claims. Replies and pushed changes arrive through the listeners of the constructor,
 * update the maps and then send refresh events, upon which screens can ask again. Claims change
 * nothing here by themselves: the maps follow when the server answers. initDailyData has to fill
 * the daily maps before changes to them can take effect, because changes for unknown ids are
 * dropped.
 */
#include "src/app/data/TaskMgr.h"

#include "gen/tables/dailymission_dailymission.h"
#include "gen/tables/reward_reward.h"
#include "gen/tables/task_task.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/Events.h"
#include "src/app/net/NetworkManager.h"

using tables::dailymission_dailymission;
constexpr int never = 99;  // a command centre level that nobody reaches

// Gives copies in the order of the ids, so a caller may keep them while the map changes.
static std::vector<TaskMgr::Quest> ofType(const std::map<int, TaskMgr::Quest>& quests, int type) {
  std::vector<TaskMgr::Quest> found;
  for (auto& [id, quest] : quests)
    if (quest.nTaskType == type) found.push_back(quest);
  return found;
}

TaskMgr::TaskMgr() {
  auto on = [this](auto event, auto handle) { eventMgr->addEventListener(event, this, handle, "taskMgr"); };
  on(onSCPlayerTaskStatusResp, [this](const SCPlayerTaskStatusResp& r) {
    for (auto& quest : r.taskStatusLst.vPlayerTask) keep(quest);
    eventMgr->sendMessage(REFRESH_TASK_TIPS);
  });
  on(onSCPlayerGetRewardResp, [this](const SCPlayerGetRewardResp& r) {
    // Claimed quests go before the new ones come, so an id that is in both lists stays.
    for (int id : r.delQueue.vTaskQueue) _containers.erase(id);
    for (auto& quest : r.newTaskLst.vPlayerTask) {
      keep(quest);
      _addContainers[quest.nCurrentTaskId] = quest;
    }
    eventMgr->sendMessage(REFRESH_TASK);
    eventMgr->sendMessage(REFRESH_TASK_TIPS);
  });
  on(onSCPlayDailyMoveResp, [this](const SCPlayDailyMoveResp& r) {
    auto mission = _dailyContainers.find(r.nExcelId);
    // Only a confirmed answer marks the mission as seen, which lets getDailyScoreInfo count its
    // last step.
    if (r.nOk != 1 || mission == _dailyContainers.end()) return;
    mission->second.bPlay = 1;
    eventMgr->sendMessage(REFRESH_DAILY_TASK);
  });
  on(onSCPlayerInfoChange, [this](const SCPlayerInfoChange& push) {
    for (auto& item : push.vItems) change(item);
  });
}

// A quest that is not known yet is stored as it came. For a known one, type 0 resets only type and
// status and keeps the other values; with that type, the lists of normal and recommended quests
// leave it out.
void TaskMgr::keep(const Quest& quest) {
  auto [known, fresh] = _containers.try_emplace(quest.nCurrentTaskId, quest);
  if (fresh) return;
  if (quest.nTaskType) known->second = quest;
  else known->second.nTaskType = 0, known->second.nTaskStatus = inProgress;  // it waits, and still wants the same
}

// Missions without a table row, or with an unlock level of 99 or more, are left out.
// getDailyScoreInfo relies on this when it uses the row without a check.
void TaskMgr::initDailyData(const DailyTask& daily) {
  _dailyContainers.clear(), _dailyAwardBoxs.clear();
  for (auto& mission : daily.taskInfo.vTask)
    if (auto* row = dailymission_dailymission.find(mission.nExlID); row && row->UnlockLevel < never)
      _dailyContainers[mission.nExlID] = mission;
  for (auto& box : daily.taskRewardInfo.vRewardState) _dailyAwardBoxs[box.nExlID] = box;
}

void TaskMgr::change(const ItemChangeItem& change) {
  // Writes the new value, which is a total and not a difference, and tells whether the id was
  // known. No entry is created for an unknown id.
  auto set = [&](auto& map, auto member) {
    auto found = map.find(change.nID);
    if (found == map.end()) return false;
    found->second.*member = change.nChangeTo;
    return true;
  };
  switch (change.nType) {
    case STATE_TASK_STATUS_CHANGED:
      if (set(_containers, &Quest::nTaskStatus)) eventMgr->sendMessage(REFRESH_TASK_TIPS);
      break;
    case STATE_TASK_PROGRESS_CHANGED:
      if (!set(_containers, &Quest::nCurrentValue)) break;
      eventMgr->sendMessage(REFRESH_TASK_TIPS);
      eventMgr->sendMessage(REFRESH_TASK);
      break;
    case DAILY_TASK_TASK_NUMS_CHANGE:
      // Only reaching the maximum is announced: with nMax 3, changes to 1 and 2 are stored
      // silently. The test of set comes first, since operator[] would create a mission for an
      // unknown id.
      if (set(_dailyContainers, &DailyTaskItem::nCur) && change.nChangeTo == _dailyContainers[change.nID].nMax)
        eventMgr->sendMessage(REFRESH_DAILY_TASK);
      break;
    case DAILY_TASK_REWARD_STATE_CHANGE:
      if (set(_dailyAwardBoxs, &DailyTaskRewardItem::nState)) eventMgr->sendMessage(REFRESH_DAILY_TASK);
      break;
  }
}

// The caller now has the full list, so getNewTask shall give only what follows from here on.
std::vector<TaskMgr::Quest> TaskMgr::getNormalTaskList() {
  _addContainers.clear();
  return ofType(_containers, normal);
}
// Empties the collection while reading it, so each new quest is handed out once.
std::vector<TaskMgr::Quest> TaskMgr::getNewTask() { return ofType(std::exchange(_addContainers, {}), normal); }

// If there are several, the one with the lowest id is taken.
std::optional<TaskMgr::Quest> TaskMgr::getRecommondTask() const {
  auto found = ofType(_containers, recommended);
  return found.empty() ? std::nullopt : std::optional(found.front());
}
std::string TaskMgr::getRecommondTitle() const {
  auto quest = getRecommondTask();
  return quest ? tables::task_task[quest->nCurrentTaskId].Title : "";
}
// The quest is returned whether or not it is claimed, with the status it has now. It stays in
// _containers until the server's reply removes it.
std::optional<TaskMgr::Quest> TaskMgr::getRecommdReward() const {
  auto quest = getRecommondTask();
  if (quest && quest->nTaskStatus == complete) getRewardByID(quest->nCurrentTaskId);
  return quest;
}
// Counts complete quests whatever their type.
int TaskMgr::getTotalFinishNum() const {
  return int(std::ranges::count_if(_containers, [](auto& entry) { return entry.second.nTaskStatus == complete; }));
}
void TaskMgr::getRewardByID(int quest) const { networkManager->send2Socket(CSPlayerGetRewardRep{.nTaskId = quest}); }

void TaskMgr::getBoxAward(int box) const { networkManager->send2Socket(CSDailyTaskRewardReq{.nExcelId = box}); }
void TaskMgr::sendCompeteAnimation(int mission) const {
  networkManager->send2Socket(CSPlayDailyMoveReq{.nExcelId = mission});
}

int TaskMgr::getDailyScoreInfo() const {
  int score = 0;
  for (auto& [id, mission] : _dailyContainers) {
    // A full mission whose completion has not been shown lacks one step: with nCur and nMax 3 and
    // integral 10 it adds 20, and 30 once bPlay is set.
    bool unseen = mission.nCur == mission.nMax && !mission.bPlay;
    score += (mission.nCur - unseen) * dailymission_dailymission.find(id)->integral;
  }
  return score;
}

std::vector<itemData> TaskMgr::getAwardList(int box) const {
  int level = buildMgr().levelOf(buildings::CommandCenter);
  std::vector<itemData> items;
  // The row's key joins box and command centre level: box 2 at level 7 is 100207. Without such a
  // row the list is empty, and of two lists of unequal length the shorter one decides.
  if (auto* row = tables::reward_reward.find(100000 + box * 100 + level))
    for (size_t i = 0; i < std::min(row->dis.size(), row->num.size()); ++i)
      items.push_back({.nItemID = row->dis[i], .nCnt = row->num[i]});
  return items;
}
bool TaskMgr::isHaveDailyReward() const {
  return std::ranges::any_of(_dailyAwardBoxs, [](auto& entry) { return entry.second.nState == ready; });
}
