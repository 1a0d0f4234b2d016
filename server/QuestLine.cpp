// Which recommended quest leads on.
#include <span>

#include "common/QuestPlaces.h"
#include "common/Quests.h"
#include "server/Accounts.h"
#include "server/Buildings.h"
#include "server/Doable.h"
#include "server/Quests.h"
#include "server/Rules.h"

namespace server {

static constexpr size_t nearest = 8, farthest = 150;  // of these one goes on, or of so many when the nearest wait

/// Recommended ones from that number on are new with that version.
bool isKnownTo(const Player& player, const Quest& quest) {
  static constexpr std::pair<int, Version> firstNew[] = {{11608, {0, 5, 0, 47}},
                                                         {12146, {0, 5, 0, 49}},
                                                         {12156, {0, 5, 0, 50}},
                                                         {12322, {0, 5, 0, 51}},
                                                         {12381, {0, 5, 0, 52}}};
  return std::ranges::none_of(
      firstNew, [&](auto& first) { return quest.id >= first.first && playsBefore(player, first.second); });
}

/// How far the recommended ones have led, as `Propity`: most before it are done, and most after it are not. New ones
/// that an update puts before lead nobody back, and an old one that it moves far ahead takes nobody with it.
static int wayBehind(const Quests& quests) {
  std::vector<int> line, done;  // the numbers that order the line; places in it, counted from 1
  for (auto& quest : tables::task_task)
    if (quests::isInLine(quest)) line.push_back(quest.Propity);
  std::ranges::sort(line);
  line.erase(std::unique(line.begin(), line.end()), line.end());
  for (int id : quests.rewarded)
    if (auto* quest = tables::task_task.find(id); quest && quests::isRecommended(id))
      done.push_back(int(std::ranges::upper_bound(line, quest->Propity) - line.begin()));
  std::ranges::sort(done);
  int way = 0, most = 0;
  for (int count = 0; int place : done)
    if (int sum = 3 * ++count - place; sum >= most)  // two for each done, less one for each left out
      most = sum, way = place;
  return way ? line[size_t(way) - 1] : 0;
}

/// A worn fleet is repaired before it fights in the campaign.
std::vector<const Quest*> nextInLine(const Player& player) {
  bool isOnTour = player.basic().nGuideID2 < tourDone;  // which counts on their order
  auto& quests = player.own<Quests>();
  int behind = wayBehind(quests);
  std::vector<const Quest*> line, passed, next;
  for (auto& quest : tables::task_task)
    if (quests::isInLine(quest) && !quests.rewarded.contains(quest.id) &&
        (quest.Propity >= behind || quests.waiting.contains(quest.id) || quests.isOpen(quest.id)))
      line.push_back(&quest);
  std::ranges::stable_sort(line, {}, &Quest::Propity);
  auto opens = [&](int former) {
    if (reached(player, former) || quests.rewarded.contains(former)) return true;
    auto* left = tables::task_task.find(former);  // it waits, or was left out when the line led on elsewhere
    return quests::isRecommended(former) && (left->Propity < behind || std::ranges::find(passed, left) != passed.end());
  };
  bool hasFight = false;  // one level of the campaign can be fought: the others wait for it, and take nobody's place
  for (auto* quest : line) {
    if (next.size() == (isOnTour ? 1 : farthest)) break;
    if (!progress(player, *quest) || !opens(quest->UnlockTask1) || !opens(quest->UnlockTask2)) continue;
    passed.push_back(quest);
    if (!isKnownTo(player, *quest)) continue;
    bool isFight = quest->Type == quests::WinLevel && !reached(player, quest->id);
    if (!isFight || !hasFight) next.push_back(quest);
    hasFight |= isFight;
  }
  if (!isOnTour && isWorn(player)) {
    auto fight = std::ranges::find(next, quests::WinLevel, &Quest::Type);
    for (auto& quest : tables::task_task)
      if (quest.Type == quests::Repair && isKnownTo(player, quest)) fight = next.insert(fight, &quest);
  }
  return next;
}

static bool isInBase(const Quest* quest) { return quests::groundOf(quest->Type) == quests::Ground::base; }

static bool isDockToGrow(const Player& player, const Quest& quest) {
  if (quest.Type != quests::Upgrade || !isDock(quest.X)) return false;
  auto place = quests::placeInBase(player, quest.Type, quest.X);
  return place && !place->comesFirst;
}

/// The one that is shown stays while it can be gone on with, now or in a moment. Only a dock that the line has passed
/// while it built ships takes its place: whoever orders the next ones at once would never let it grow.
static const Quest* goOn(const Player& player, std::span<const Quest* const> first, int shown) {
  constexpr int64_t moment = 15;
  bool saves = false;
  for (auto* quest : first) {
    bool isShown = quest->id == shown;
    if (!isShown && (saves || !isInBase(quest))) continue;
    auto way = wayTo(player, *quest);
    if (way == Way::Open && (isShown || isDockToGrow(player, *quest))) return quest;
    if (isShown && way == Way::Blocked && heldUpUntil(player, *quest) <= player.now() + moment) return quest;
    if (isShown) break;
    saves |= way == Way::TooDear;
  }
  return nullptr;
}

/// What is done comes first. Else it goes on, or gives way to the first that can be gone on with. Whoever saves for one
/// is sent to fight meanwhile, not to spend. When all have to wait, the one that goes on first leads to the work that
/// it waits for, which speed-ups help.
const Quest* choose(const Player& player, const std::vector<const Quest*>& next, int shown) {
  auto first = std::span(next).first(std::min(nearest, next.size()));
  for (auto* quest : next)
    if (reached(player, quest->id)) return quest;
  if (auto* quest = goOn(player, first, shown)) return quest;
  const Quest* dear = nullptr;
  std::set<int> kept;  // docks that would begin a long order just before they can grow
  for (auto* quest : first)
    if (quest->Type == quests::Upgrade && wayTo(player, *quest) == Way::Blocked)
      kept.insert(dockToGrow(player, *quest));
  for (auto* quest : next) {
    if (dear && isInBase(quest)) continue;
    if (quest->Type == quests::Produce && kept.contains(makerOf(quest->X))) continue;
    auto way = wayTo(player, *quest);
    if (way == Way::Open) return quest;
    if (way == Way::TooDear) dear = quest;
  }
  if (dear || next.empty()) return dear;
  auto goesOn = std::ranges::min_element(next, {}, [&](auto* quest) { return heldUpUntil(player, *quest); });
  if (isInBase(*goesOn)) return *goesOn;
  auto busy = std::ranges::find_if(next, isInBase);
  return busy == next.end() ? next[0] : *busy;
}

}  // namespace server
