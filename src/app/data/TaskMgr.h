#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "common/QuestPlaces.h"
#include "engine/core/Core.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/player.h"
#include "gen/protocol/tasks.h"
#include "src/app/Services.h"

struct BuildingSlot;

/// The player's quests, and the day's missions with their point boxes.
class TaskMgr : public Owner {
public:
  using Quest = PlayerOnlineTaskStatus;
  enum { recommended = 1, normal = 2 };   // nTaskType
  enum { inProgress, complete };          // nTaskStatus
  enum { shortOfPoints, ready, opened };  // nState of a box

  std::map<int, Quest> _containers;
  std::map<int, Quest> _addContainers;  // those that have followed claimed ones since the quest screen took them
  std::map<int, DailyTaskItem> _dailyContainers;
  std::map<int, DailyTaskRewardItem> _dailyAwardBoxs;  // ids from 1 on

  TaskMgr();
  void initDailyData(const DailyTask&);                           // of the login snapshot
  void forget() { _containers.clear(), _addContainers.clear(); }  // a login has begun

  std::vector<Quest> getNormalTaskList();
  std::vector<Quest> getNewTask();
  std::optional<Quest> getRecommondTask() const;
  std::string getRecommondTitle() const;          // empty when there is none
  std::optional<Quest> getRecommdReward() const;  // claims it when it is complete
  int getTotalFinishNum() const;
  void getRewardByID(int quest) const;

  /// Where a quest is done in the base, which shows the building with the buttons for the quest's type. The star map
  /// and the campaign open by themselves, after the screen that asks has closed if it wants so. This is the work of
  /// layers/task/GoTo.cpp.
  std::optional<quests::Place> getRecommndTaskPos(int quest, bool closeFirst = false) const;

  void getBoxAward(int box) const;
  void sendCompeteAnimation(int mission) const;  // its completion has been shown
  int getDailyScoreInfo() const;                 // as shown: a last step counts once its completion has been seen
  std::vector<itemData> getAwardList(int box) const;
  bool isHaveDailyReward() const;

private:
  void keep(const Quest&);
  void change(const ItemChangeItem&);
};
