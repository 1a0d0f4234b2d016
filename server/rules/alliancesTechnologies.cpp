/*
 * Lets members donate to technologies, starts the study of one that is ready, ranks members by
 * what they gave and raises the diligent in rank. The offers for a technology follow from the
 * player, the technology and the number of his donations, and are stored nowhere: offersOf works
 * them out again for the client's question, for the donation and for the answer to it. So donate
 * has to read the offer before it raises that number. What is given is booked to the technology,
 * the alliance and the member, where ranking and promote find it.
 */
#include "common/Deeds.h"
#include "common/Sums.h"
#include "gen/protocol/allianceWork.h"
#include "gen/tables/alliance_technology_group.h"
#include "gen/tables/alliance_technology_index.h"
#include "server/Alliances.h"
#include "server/Doable.h"
#include "server/Parameters.h"
#include "server/Rewards.h"
#include "server/Rules.h"

namespace server {

/// Members donate, and the alliance learns.

static constexpr int week = 7;  // days

namespace {

using Unit = tables::alliance_technology_indexRow;
enum Throw { Offer = 900, Twice };  // what the dice are thrown for

struct Donor {
  static constexpr auto name = "donations";
  int count = 0;  // each is followed by new offers
  void fields(Fields& f) { f("count", count); }
};

// Points into the alliance's own list, so it holds only while that list is left alone. Null when
// the technology is not in it.
GangTechItem* find(Alliance& all, int technology) {
  auto found = std::ranges::find(all.technologies, technology, &GangTechItem::UnitID);
  return found == all.technologies.end() ? nullptr : &*found;
}
// The cast only shares the search above: nothing is written, and the result is const again.
const GangTechItem* find(const Alliance& all, int technology) { return find(const_cast<Alliance&>(all), technology); }

/// The first is always there, the others for goods, for credits or not at all.
GangTechDetailItem offersOf(const Player& player, const Unit& unit) {
  // The Group of each unit needs a row in this table, as the result is used untested.
  auto& group = *tables::alliance_technology_group.find(unit.Group);
  struct Tier {
    int resource, cost, chance, credits, creditChance, points, honor;
  };
  // In the order of nPos, which counts from 1. The first has a chance of 100, and draws end at 99,
  // so it cannot fail.
  const Tier tiers[] = {
      {unit.Res1, unit.Cost1, 100, 0, 0, group.PointsGet1, group.HonorGet1},
      {unit.Res2, unit.Cost2, unit.Chance2, unit.Gems2, unit.GemsChance2, group.PointsGet2, group.HonorGet2},
      {unit.Res3, unit.Cost3, unit.Chance3, unit.Gems3, unit.GemsChance3, group.PointsGet3, group.HonorGet3}};
  static_assert(std::size(tiers) == GANG_GONGXIANBUTTON_NUM);
  int64_t more = player.effect(MoreForDonations);
  GangTechDetailItem offers{.xlsid = unit.id};
  for (size_t i = 0; i < std::size(tiers); i++) {
    auto& tier = tiers[i];
    // The same values give the same draw, so the client is charged for just what it was shown
    // until the count goes up.
    int drawn = int(player.world.own<Sky>().dice(Offer, player.pid, unit.id, player.own<Donor>().count, i) % 100);
    GangTechGongXianItem offer{.nResType = GAME_RESOURCE_TYPE_NULL};
    // One draw decides between both kinds: with a chance of 40 and a creditChance of 20, 0 to 39
    // asks for goods, 40 to 59 for credits, and 60 to 99 leaves no offer.
    if (drawn < tier.chance) offer = {.nResType = tier.resource, .nValue = tier.cost};
    else if (drawn < tier.chance + tier.creditChance)
      offer = {.nResType = GAME_RESOURCE_TYPE_RMB, .nValue = tier.credits};
    if (offer.nResType != GAME_RESOURCE_TYPE_NULL) {
      // The effect is in thousandths: 250 makes 50 points out of 40. Honor is not raised by it.
      offer.nPlayerGet = int32_t(tier.points * (1000 + more) / 1000);
      offer.nGangGet = tier.honor;
    }
    // An empty offer is kept too, since donate finds the chosen one by its position.
    offers.vGongxianRes.push_back(offer);
  }
  return offers;
}

/// Half an hour more with each donation. Ten of them want to be waited for.
void pauseAfter(Player& player) {
  auto* pause = player.countdown(Donation, 0);
  if (pause) player.prolong(*pause, parameter(DonationPause));
  else pause = &player.start(Donation, 0, parameter(DonationPause));
  // With a pause of 30 minutes and ten in a row this is 270 minutes. Nine donations at once reach
  // it exactly and are still fine, the tenth goes beyond. The mark is set only here, so time
  // passing does not lift it: the whole countdown has to run out.
  int64_t most = int64_t(parameter(DonationPause)) * (parameter(DonationsInARow) - 1);
  pause->what = pause->end() - player.now() > most;
}

void note(Alliance::Member& member, int64_t today, int64_t points, int64_t honor) {
  // Keeps today and the six days before: on day 100, day 93 goes and day 94 stays.
  std::erase_if(member.gifts, [&](auto& entry) { return entry.first <= today - week; });
  // Has to come before the next line, which creates today's entry. Only the first gift of a day
  // counts here.
  if (!member.gifts.contains(int(today))) member.days++;
  for (auto* gifts : {&member.gifts[int(today)], &member.all}) gifts->points += points, gifts->honor += honor;
}

Refusal donate(Player& player, const CSTechGongxianReq& request) {
  int id = player.basic().nGangID;
  auto* unit = tables::alliance_technology_index.find(request.UnitID);
  if (!id) return HasNoAlliance;
  if (!unit || request.nPos < 1 || request.nPos > GANG_GONGXIANBUTTON_NUM) return BadInput;
  auto& all = alliance(player.world, id);
  auto* technology = find(all, unit->id);
  if (!isOpen(all, unit->id)) return NeedsOtherLevel;
  // Nothing can be added to a technology that is not listed, has no further level, is ready to be
  // studied or is being studied.
  if (!technology || !nextLevel(*technology) || isReady(*technology) || all.studied == unit->id) return DoneAlready;
  if (auto* pause = player.countdown(Donation, 0); pause && pause->what) return NotNow;

  auto offer = offersOf(player, *unit).vGongxianRes[size_t(request.nPos - 1)];
  if (offer.nResType == GAME_RESOURCE_TYPE_NULL) return NotNow;
  Amounts price{};
  price[size_t(offer.nResType)] = offer.nValue;
  if (auto refusal = player.pay(price)) return refusal;

  // Raised only after payment, so a refusal leaves the offers as they were. The doubling is drawn
  // with the new count and in thousandths: an effect of 50 doubles one donation in twenty.
  int count = ++player.own<Donor>().count;
  bool isTwice = int64_t(player.world.own<Sky>().dice(Twice, player.pid, count) % 1000) < player.effect(DoubleDonation);
  int64_t points = int64_t(offer.nPlayerGet) * (isTwice ? 2 : 1);
  // Doubled points count for the technology, the alliance and the member alike, while honor stays
  // single.
  change(player.world, id, [&](Alliance& all) {
    addPoints(*find(all, unit->id), points);
    all.points += points;
    note(*all.member(player.pid), player.now() / day, points, offer.nGangGet);
  });
  addTo(player.basic().nGangHonor, offer.nGangGet);
  pauseAfter(player);
  player.did(Deed::Donated, 0);
  // The count has gone up, so these are already the next offers.
  player.say(SCTechGongxianResp{.stInfo = offersOf(player, *unit)});
  return Fine;
}

Refusal begin(Player& player, int technology) {
  if (auto refusal = may(player, &Rights::researchtech)) return refusal;
  int id = player.basic().nGangID;
  auto& all = alliance(player.world, id);
  auto* wanted = find(all, technology);
  if (!wanted) return BadInput;
  // Only one technology is studied at a time.
  if (all.studied || !isReady(*wanted)) return NotNow;
  change(player.world, id, [&](Alliance& all) { study(all, technology, player.now()); });
  player.say(SCGangTechLevelUpResp{.nOK = 1});
  return Fine;
}

/// What neighbours donate follows from how long they have been there.
Alliance::Gifts giftsOf(const World& world, const Alliance::Member& member, int64_t days) {
  constexpr int points = 40, honor = 200;
  if (world.find(member.pid)) {
    if (!days) return member.all;
    Alliance::Gifts sum;
    // Today counts as a day: on day 100, one day takes only day 100, and seven take 94 to 100,
    // which is all that note keeps.
    for (auto& [when, gifts] : member.gifts)
      if (when > world.now() / day - days) sum.points += gifts.points, sum.honor += gifts.honor;
    return sum;
  }
  int64_t seconds = world.now() - member.since;
  // The same span as for players: at noon, seven days are six and a half. Whoever joined later
  // counts from then on.
  if (days) seconds = std::min(seconds, (days - 1) * day + world.now() % day);
  // The dice depend on the pid alone, so each neighbour keeps his own pace, from 0.5 to 1.499
  // times giftsADay. Dividing last leaves whole gifts without losing the parts before.
  int64_t gifts = giftsADay * int64_t(500 + world.own<Sky>().dice(member.pid) % 1000) * seconds / day / 1000;
  return {gifts * points, gifts * honor};
}

SCGetGangPointAndHonorRankResp ranking(const World& world, const Alliance& all, int64_t days) {
  std::vector<MemberPointAndHonorDisplay> list;
  for (auto& member : all.members) {
    auto gifts = giftsOf(world, member, days);
    // Whoever has no points in this span is left out, as is a neighbour of whom nothing is known.
    auto person = gifts.points ? personOf(world, member.pid) : std::nullopt;
    if (person) list.push_back({member.pid, person->name, person->icon, onWire(gifts.points), onWire(gifts.honor)});
  }
  std::ranges::stable_sort(list, std::greater(), &MemberPointAndHonorDisplay::nGangPoint);
  // Cut only after sorting, or the best might be missing.
  if (list.size() > GANG_RANKDISPLAY_PLAYERMAX) list.resize(GANG_RANKDISPLAY_PLAYERMAX);
  return {.nNextRefreshTime = int32_t((world.now() / day + 1) * day), .vRankDisplayArray = std::move(list)};
}

/// Where neighbours lead, whoever donates on most days rises.
void promote(Player& player) {
  static constexpr int waits[] = {3, 10, 30};  // days until the next rank
  auto& world = player.world;
  int id = player.basic().nGangID;
  if (!id || !isLedByNeighbour(world, alliance(world, id))) return;
  auto& member = *alliance(world, id).member(player.pid);
  if (member.rank >= Alliance::Officer) return;
  int64_t days = (world.now() - member.since) / day;
  // Days count from joining, not from the last rise. At rank 1 after 10 days, the wait of 3 is
  // over, and 6 days with gifts are enough but 5 are not. The index needs ranks from 1 up, with at
  // most three below Officer.
  if (days < waits[member.rank - 1] || member.days * 2 <= days) return;
  change(world, id, [&](Alliance& all) { all.member(player.pid)->rank++; });
}

}  // namespace

static const Rules rules{
    days(promote),
    ends(Donation, [](Player& player, const Countdown& pause) { player.stop(pause.id); }),

    answers([](Player& player, const CSGangTechDetailReq& request) {
      auto* unit = tables::alliance_technology_index.find(request.UnitID);
      if (!player.basic().nGangID) return HasNoAlliance;
      if (!unit) return BadInput;
      // Offers are shown even for a technology that is not open yet; donate is what refuses it.
      player.say(SCGangTechDetailResp{.stInfo = offersOf(player, *unit)});
      return Fine;
    }),
    answers(donate),
    answers([](Player& player, const CSGangTechLevelUpReq& request) { return begin(player, request.UnitID); }),
    answers([](Player& player, const CSGetGangPointAndHonorRankReq& request) {
      int id = player.basic().nGangID;
      if (!id) return HasNoAlliance;
      int64_t days = 0;  // all of them
      if (request.nRankType == EVERYDAY_GANGAPOIT_HONOR_RANKINGS) days = 1;
      else if (request.nRankType == SEVENDAYS_GANGAPOIT_HONOR_RANKINGS) days = week;
      else if (request.nRankType != HISTORY_GANGAPOIT_HONOR_RANKINGS) return BadInput;
      player.say(ranking(player.world, alliance(player.world, id), days));
      return Fine;
    }),
};

}  // namespace server
