/*
 * When a siege has closed, this pays everybody who did damage in it, by letters. Each fighter
 * first gets the letter of the tier he reached, or one that tells what he lacked, and then one
 * more for a high rank of his alliance and of himself. Players are ranked together with
 * neighbours, whose damage is computed here. So pay collects all sums before it writes the first
 * letter.
 */
#include "gen/tables/activity_Alien_Defense.h"
#include "gen/texts/siege.h"
#include "server/Mail.h"
#include "server/Rewards.h"
#include "server/Siege.h"

namespace server {

/// What a siege pays, by mail, when it has closed.

using namespace siege;

// Tier or rank is added to the base: the third alliance is paid from row 812003.
enum { TierRows = 811000, AllianceRows = 812000, CommanderRows = 813000 };  // of reward_reward
static constexpr int ranks = 10;

// A row counts only when both damages reach it. The highest level wins whatever the order of the
// table; 0 means that no tier was reached.
int siege::tierOf(int64_t commander, int64_t alliance) {
  int reached = 0;
  for (auto& tier : tables::activity_Alien_Defense)
    if (commander >= tier.commandordamage && alliance >= tier.alliancedamage)
      reached = std::max(reached, tier.rewardlevel);
  return reached;
}

// Both ends are included. Tier 3 passes 811001 to 811003 and so is paid the lower tiers too, while
// a rank passes its one row twice.
static void mail(Player& player, const std::string& title, const std::string& content, int first, int last) {
  EmailAttachments letter{.content = content, .isCanGet = 1};
  Gains all;
  for (int row = first; row <= last; row++) std::ranges::copy(rewardList(row), std::back_inserter(all));
  for (auto& gain : summed(all)) letter.rewords.vRewards.push_back({gain.nItemID, gain.nCnt});
  sendLetter(player, EMAIL_TYPE_EVENT, title, letter);
}

static void tellWhatLacked(Player& player, int64_t own, int64_t all) {
  auto& first =
      *std::ranges::min_element(tables::activity_Alien_Defense, {}, &tables::activity_Alien_DefenseRow::rewardlevel);
  sendLetter(player, EMAIL_TYPE_EVENT, texts::siege::noRewardTitle(),
             {.content = texts::siege::noRewardLetter(first.commandordamage, first.alliancedamage, own, all)});
}

/// 1 for the highest.
static int rankOf(int64_t damage, const std::vector<int64_t>& all) {
  // Equal damage shares a rank: 50, 50 and 30 give 1, 1 and 3. The one who is ranked may be in the
  // list himself, as nobody exceeds himself.
  return 1 + int(std::ranges::count_if(all, [=](int64_t other) { return other > damage; }));
}

void siege::pay(World& world) {
  const World& here = world;
  std::vector<int> fighters;
  for (auto& player : here.players())
    if (damageOf(player)) fighters.push_back(player.pid);
  if (fighters.empty()) return;  // to rank all neighbours takes long, and whoever comes back after a year waits for it
  Neighbours neighbours;
  std::map<int, int64_t> alliances;
  std::vector<int64_t> sums, commanders;
  for (int id : server::alliances(here)) {
    auto& all = alliance(here, id);
    int64_t begun = begunAt(here, all);
    if (!begun) continue;
    sums.push_back(alliances[id] = damageOf(here, all, neighbours));
    // Members who are players are left out here, because those who fought are added below and
    // would count twice.
    for (auto& member : all.members)
      if (auto person = here.find(member.pid) ? std::nullopt : personOf(here, member.pid))
        commanders.push_back(neighbours.damageOf(person->level, here.now() - begun));
  }
  for (int pid : fighters) commanders.push_back(damageOf(*here.find(pid)));

  for (int pid : fighters) {
    auto& player = *world.find(pid);
    // An alliance without a sum gives 0, which the test of its rank below turns away.
    int64_t own = damageOf(player), all = alliances[std::as_const(player).own<Stand>().alliance];
    if (int tier = tierOf(own, all))
      mail(player, texts::siege::levelRewardTitle(tier), texts::siege::levelRewardLetter(), TierRows + 1,
           TierRows + tier);
    else tellWhatLacked(player, own, all);
    if (int rank = rankOf(all, sums); all && rank <= ranks)
      mail(player, texts::siege::allianceRewardTitle(rank), texts::siege::allianceRewardLetter(), AllianceRows + rank,
           AllianceRows + rank);
    if (int rank = rankOf(own, commanders); rank <= ranks)
      mail(player, texts::siege::ownRewardTitle(rank), texts::siege::ownRewardLetter(), CommanderRows + rank,
           CommanderRows + rank);
  }
}

}  // namespace server
