#include "common/Quests.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/ship_ship.h"
#include "server/Buildings.h"
#include "server/Doable.h"
#include "server/Fleets.h"
#include "server/Quests.h"
#include "server/Rewards.h"
#include "server/Rules.h"
#include "server/Strength.h"

namespace server {

enum Kind { Recommended = 1, Normal };

namespace {

std::string key(Deed deed, int what) { return std::to_string(int(deed)) + "." + std::to_string(what); }

int64_t secondBest(const Player& player, int building) {
  int best = 0, second = 0;
  eachBuilding(player, [&](int, auto& row) {
    if (row.building_type != building) return;
    second = std::max(second, std::min(best, row.building_lv));
    best = std::max(best, row.building_lv);
  });
  return second;
}

/// Of a kind, and of the better ones from the same building: there the best one is offered first.
int64_t built(const Player& player, int kind) {
  int64_t sum = 0;
  for (auto& ship : tables::ship_ship) {
    if (ship.id < kind || isTrap(ship.id) != isTrap(kind)) continue;
    if (isTrap(kind)) sum += deeds(player, Deed::BuiltTraps, ship.id);
    else if (ship.Job == tables::ship_ship[kind].Job) sum += deeds(player, Deed::BuiltShips, ship.id);
  }
  return sum;
}

/// What a quest compares with its Y. Nothing for one of another version.
std::optional<int64_t> measure(const Player& player, int type, int x) {
  auto isDone = [&](Deed deed) { return !isLeft(player, deed); };
  switch (quests::Type(type)) {
    case quests::Upgrade: return player.bestLevel(x);
    case quests::UpgradeSecond: return secondBest(player, x);
    case quests::Build: {
      int64_t count = 0;
      eachBuilding(player, [&](int, auto& row) { count += row.building_type == x; });
      return count;
    }
    case quests::Produce:
      if (isTrap(x) && isDone(Deed::BuiltTraps)) return INT64_MAX;
      return built(player, x);
    case quests::Research: return player.knownLevel(x);
    case quests::Repair: return !isWorn(player);
    case quests::GrowBase: return player.baseLevel();
    case quests::Collect: return isMine(x) ? deeds(player, Deed::Collected, resourceOf(x)) : 0;
    case quests::Gather: return isMine(x) ? deeds(player, Deed::Gathered, resourceOf(x)) : 0;
    case quests::Hunt: return player.own<Fleets>().winsFrom(x);
    case quests::HuntAny: return player.own<Fleets>().winsFrom(1);
    case quests::WinLevel: return player.data.stData.stDun.nCurDunID > x;
    case quests::WinAttacks: return deeds(player, Deed::WonAttack);
    case quests::HoldBase: return deeds(player, Deed::HeldBase);
    case quests::JoinAlliance: return player.basic().nJoinedGang;
    case quests::HelpAllies: return deeds(player, Deed::HelpedAlly);
    case quests::Donate: return isDone(Deed::Donated) ? INT64_MAX : deeds(player, Deed::Donated);
  }
  return {};
}

bool isComplete(const Quests::Open& open) { return open.value >= tables::task_task.find(open.id)->Y; }

PlayerOnlineTaskStatus record(const Quests::Open& open) {
  return {.nCurrentTaskId = open.id,
          .nTaskStatus = isComplete(open),
          .nCurrentValue = open.value,
          .nEndValue = tables::task_task.find(open.id)->Y,
          .nTaskType = open.kind};
}

/// Measures the open ones anew. What was reached stays.
template <class F>
void measureOpen(Player& player, F hasRisen) {
  for (auto& open : player.own<Quests>().open) {
    int value = int(progress(player, *tables::task_task.find(open.id)).value_or(0));
    if (value <= open.value) continue;
    open.value = value;
    hasRisen(open);
  }
}

/// Shows the recommended quest that leads on now, and all normal ones that have opened since.
void openNew(Player& player, SCPlayerGetRewardResp& news) {
  auto& quests = player.own<Quests>();
  auto add = [&](const Quest& quest, int kind) {
    quests.open.push_back({quest.id, int(*progress(player, quest)), kind});
    news.newTaskLst.vPlayerTask.push_back(record(quests.open.back()));
  };
  for (auto& quest : tables::task_task)
    if (!quests::isRecommended(quest.id) && quest.id != quests::endOfList && !quests.rewarded.contains(quest.id) &&
        !quests.isOpen(quest.id) && progress(player, quest) && reached(player, quest.UnlockTask1) &&
        reached(player, quest.UnlockTask2))
      add(quest, Normal);

  auto shown = std::ranges::find(quests.open, int(Recommended), &Quests::Open::kind);
  bool isShown = shown != quests.open.end();
  if (isShown && isComplete(*shown) && isKnownTo(player, *tables::task_task.find(shown->id))) return;
  auto next = nextInLine(player);
  auto* chosen = choose(player, next, isShown ? shown->id : 0);
  if (!chosen || quests.isOpen(chosen->id)) return;
  if (isShown) {
    news.delQueue.vTaskQueue.push_back(shown->id);
    quests.waiting.insert(shown->id);
    quests.open.erase(shown);
  }
  for (auto* quest : next) {
    if (quest == chosen) break;
    quests.waiting.insert(quest->id);
  }
  add(*chosen, Recommended);
}

/// The same without a claim: as its answer the client would take it for that of a claim under way. What the line has
/// left is of no kind any more, so that no screen shows it.
SCPlayerTaskStatusResp unasked(const SCPlayerGetRewardResp& news) {
  SCPlayerTaskStatusResp told;
  auto& all = told.taskStatusLst.vPlayerTask;
  for (int left : news.delQueue.vTaskQueue) all.push_back({.nCurrentTaskId = left});
  all.insert(all.end(), news.newTaskLst.vPlayerTask.begin(), news.newTaskLst.vPlayerTask.end());
  return told;
}

Gains rewardOf(const Quest& quest) {
  return filled({{quest.RewardType1, quest.RewardQuantity1},
                 {quest.RewardType2, quest.RewardQuantity2},
                 {quest.RewardType3, quest.RewardQuantity3},
                 {quest.RewardType4, quest.RewardQuantity4},
                 {quest.RewardType5, quest.RewardQuantity5}});
}

}  // namespace

std::optional<int64_t> progress(const Player& player, const Quest& quest) {
  auto value = measure(player, quest.Type, quest.X);
  if (value) value = std::clamp<int64_t>(*value, 0, quest.Y);
  return value;
}

bool reached(const Player& player, int id) {
  auto* quest = tables::task_task.find(id);
  return !quest || progress(player, *quest).value_or(quest->Y) >= quest->Y;
}

int64_t deeds(const Player& player, Deed deed, int what) {
  auto& all = player.own<Quests>().deeds;
  auto found = all.find(key(deed, what));
  return found == all.end() ? 0 : found->second;
}

int64_t deeds(const Player& player, Deed deed) {
  int64_t sum = 0;
  for (auto& [name, count] : player.own<Quests>().deeds)
    if (name.starts_with(std::to_string(int(deed)) + ".")) sum += count;
  return sum;
}

static const Rules rules{
    counts([](Player& player, Deed deed, int what, int64_t count) {
      player.own<Quests>().deeds[key(deed, what)] += count;
    }),

    comes([](Player& player) {  // quests that the game no longer has
      std::erase_if(player.own<Quests>().open, [](auto& open) { return !tables::task_task.find(open.id); });
    }),
    enters([](Player& player) {
      measureOpen(player, [](auto&) {});
      SCPlayerGetRewardResp news;
      openNew(player, news);
      SCPlayerTaskStatusResp all;
      for (auto& open : player.own<Quests>().open) all.taskStatusLst.vPlayerTask.push_back(record(open));
      player.say(all);
    }),
    derives([](Player& player) {
      if (!player.world.isHere(player.pid)) return;  // measured when he comes
      measureOpen(player, [&](auto& open) {
        player.note(STATE_TASK_PROGRESS_CHANGED, open.id, open.value);
        if (isComplete(open)) player.note(STATE_TASK_STATUS_CHANGED, open.id, 1);
      });
      SCPlayerGetRewardResp news;
      openNew(player, news);
      if (!news.newTaskLst.vPlayerTask.empty()) player.say(unasked(news));
    }),

    answers([](Player& player, const CSPlayerGetRewardRep& request) {
      auto& quests = player.own<Quests>();
      auto open = std::ranges::find(quests.open, request.nTaskId, &Quests::Open::id);
      if (open == quests.open.end()) return TaskNotOpen;
      if (!isComplete(*open)) return TaskNotDone;
      Gains gains;
      SCPlayerGetRewardResp answer;
      auto claim = [&](int id) {
        for (auto& gain : rewardOf(*tables::task_task.find(id))) gains.push_back(gain);
        if (tables::task_task.find(id)->Type != quests::Repair) quests.rewarded.insert(id);  // that comes again
        quests.waiting.erase(id);
        std::erase_if(quests.open, [&](auto& other) { return other.id == id; });
        answer.delQueue.vTaskQueue.push_back(id);
        openNew(player, answer);
      };
      bool goesOn = player.basic().nGuideID2 >= tourDone;  // the tour goes step by step
      // All that is done is claimed with it: the others of the list, or what the line would ask for next.
      auto isNext = [kind = open->kind](auto& other) { return other.kind == kind && isComplete(other); };
      claim(request.nTaskId);
      while (goesOn) {
        auto next = std::ranges::find_if(quests.open, isNext);
        goesOn = next != quests.open.end();
        if (goesOn) claim(next->id);
      }
      std::erase_if(answer.newTaskLst.vPlayerTask, [&](auto& quest) { return !quests.isOpen(quest.nCurrentTaskId); });
      give(player, summed(gains), REWARD_TYPE_TASK);
      player.say(answer);
      return Fine;
    }),
};

}  // namespace server
