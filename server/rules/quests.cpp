#include <set>

#include "gen/protocol/tasks.h"
#include "gen/tables/task_task.h"
#include "server/Buildings.h"
#include "server/Rewards.h"
#include "server/Rules.h"

namespace server {

using Quest = tables::task_taskRow;
static constexpr int endOfList = 99999;
enum Kind { Recommended = 1, Normal };

namespace {

/// Where a player is with the quests.
struct Quests {
  static constexpr auto name = "quests";
  struct Open {
    int id = 0, value = 0, kind = 0;
    void fields(Fields& f) { f("id", id), f("value", value), f("kind", kind); }
  };
  std::vector<Open> open;  // as the client knows them
  std::set<int> rewarded;
  std::map<std::string, int64_t> deeds;  // all that was ever done, by deed and what
  void fields(Fields& f) { f("open", open), f("rewarded", rewarded), f("deeds", deeds); }
};

std::string key(Deed deed, int what) { return std::to_string(int(deed)) + "." + std::to_string(what); }

/// How far a player is. Nothing while no rule of the game can bring such a quest to its end.
std::optional<int64_t> progress(const Player& player, const Quest& quest) {
  auto& measures = RuleBook::all().measures;
  auto measure = measures.find(quest.Type);
  if (measure == measures.end()) return {};
  return std::clamp<int64_t>(measure->second(player, quest.X), 0, quest.Y);
}
bool reached(const Player& player, int id) {
  auto* quest = tables::task_task.find(id);
  return !quest || progress(player, *quest).value_or(quest->Y) >= quest->Y;
}

PlayerOnlineTaskStatus record(const Quests::Open& open) {
  int end = tables::task_task.find(open.id)->Y;
  return {.nCurrentTaskId = open.id,
          .nTaskStatus = open.value >= end,
          .nCurrentValue = open.value,
          .nEndValue = end,
          .nTaskType = open.kind};
}

/// Measures the open ones anew. What was reached stays.
template <class F>
void measureOpen(Player& player, F hasRisen) {
  for (auto& open : player.own<Quests>().open) {
    auto& quest = *tables::task_task.find(open.id);
    int value = int(progress(player, quest).value_or(0));
    if (value <= open.value) continue;
    open.value = value;
    hasRisen(open, quest);
  }
}

/// How far the recommended ones have led: most before it are done, and most after it are not. New ones that an update
/// puts before lead nobody back, and an old one that it moves far ahead takes nobody with it.
int wayBehind(const Quests& quests) {
  std::vector<int> done;  // their places in the line, counted from 1
  for (int id : quests.rewarded)
    if (auto* quest = tables::task_task.find(id); quest && quests::isRecommended(quest->id))
      done.push_back(quest->Propity);
  std::ranges::sort(done);
  int way = 0, most = 0;
  for (int count = 0; int place : done)
    if (int sum = 3 * ++count - place; sum >= most)  // two for each done, less one for each left out
      most = sum, way = place;
  return way;
}

/// Those that have opened since: all normal ones, and the first of the recommended when none is shown.
std::vector<PlayerOnlineTaskStatus> openNew(Player& player) {
  auto& quests = player.own<Quests>();
  std::vector<PlayerOnlineTaskStatus> added;
  auto add = [&](const Quest& quest, int kind) {
    added.push_back(record(quests.open.emplace_back(Quests::Open{quest.id, int(*progress(player, quest)), kind})));
  };
  const Quest* next = nullptr;
  bool recommends = std::ranges::find(quests.open, int(Recommended), &Quests::Open::kind) != quests.open.end();
  int behind = recommends ? 0 : wayBehind(quests);
  auto opens = [&](const Quest& quest, int former) {
    auto* left = tables::task_task.find(former);  // out, when the line led on elsewhere
    return reached(player, former) ||
           (quests::isRecommended(quest.id) && quests::isRecommended(left->id) && left->Propity < behind);
  };
  for (auto& quest : tables::task_task) {
    bool leads = quests::isRecommended(quest.id);
    if (quest.id == endOfList || quests.rewarded.contains(quest.id) ||
        (leads && (recommends || quest.Propity < behind || (next && next->Propity <= quest.Propity))))
      continue;
    if (std::ranges::find(quests.open, quest.id, &Quests::Open::id) != quests.open.end() || !progress(player, quest))
      continue;
    if (!opens(quest, quest.UnlockTask1) || !opens(quest, quest.UnlockTask2)) continue;
    if (leads) next = &quest;
    else add(quest, Normal);
  }
  if (next) add(*next, Recommended);
  return added;
}

}  // namespace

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

    measures(quests::Upgrade, [](const Player& player, int type) { return int64_t(player.bestLevel(type)); }),
    measures(quests::Build,
             [](const Player& player, int type) {
               int64_t count = 0;
               eachBuilding(player, [&](int, auto& row) { count += row.building_type == type; });
               return count;
             }),
    measures(quests::Produce,
             [](const Player& player, int ship) {
               return deeds(player, Deed::BuiltShips, ship) + deeds(player, Deed::BuiltTraps, ship);
             }),
    measures(quests::Collect,
             [](const Player& player, int type) {
               return isMine(type) ? deeds(player, Deed::Collected, resourceOf(type)) : 0;
             }),
    measures(quests::GrowBase, [](const Player& player, int) { return int64_t(player.baseLevel()); }),
    measures(quests::UpgradeSecond,
             [](const Player& player, int type) {
               int best = 0, second = 0;
               eachBuilding(player, [&](int, auto& row) {
                 if (row.building_type != type) return;
                 second = std::max(second, std::min(best, row.building_lv));
                 best = std::max(best, row.building_lv);
               });
               return int64_t(second);
             }),

    comes([](Player& player) {  // quests that the game no longer has
      std::erase_if(player.own<Quests>().open, [](auto& open) { return !tables::task_task.find(open.id); });
    }),
    enters([](Player& player) {
      measureOpen(player, [](auto&, auto&) {});
      openNew(player);
      SCPlayerTaskStatusResp all;
      for (auto& open : player.own<Quests>().open) all.taskStatusLst.vPlayerTask.push_back(record(open));
      player.say(all);
    }),
    derives([](Player& player) {
      if (!player.world.isHere(player.pid)) return;  // measured when he comes
      measureOpen(player, [&](auto& open, auto& quest) {
        player.note(STATE_TASK_PROGRESS_CHANGED, open.id, open.value);
        if (open.value >= quest.Y) player.note(STATE_TASK_STATUS_CHANGED, open.id, 1);
      });
      if (auto added = openNew(player); !added.empty()) player.say(SCPlayerTaskStatusResp{.taskStatusLst = {added}});
    }),

    answers([](Player& player, const CSPlayerGetRewardRep& request) {
      auto& quests = player.own<Quests>();
      auto open = std::ranges::find(quests.open, request.nTaskId, &Quests::Open::id);
      if (open == quests.open.end()) return TaskNotOpen;
      auto& quest = *tables::task_task.find(open->id);
      if (open->value < quest.Y) return TaskNotDone;
      quests.rewarded.insert(quest.id);
      quests.open.erase(open);
      give(player,
           filled({{quest.RewardType1, quest.RewardQuantity1},
                   {quest.RewardType2, quest.RewardQuantity2},
                   {quest.RewardType3, quest.RewardQuantity3},
                   {quest.RewardType4, quest.RewardQuantity4},
                   {quest.RewardType5, quest.RewardQuantity5}}),
           REWARD_TYPE_TASK);
      player.say(SCPlayerGetRewardResp{.delQueue = {{quest.id}}, .newTaskLst = {openNew(player)}});
      return Fine;
    }),
};

}  // namespace server
