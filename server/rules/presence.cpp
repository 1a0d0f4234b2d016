/*
 * Runs two kinds of gifts for being there. The gifts of the week move on by at most one per
 * calendar day, on arrival or when the day changes during play, and wait until they are fetched.
 * The gift for playing is drawn in advance, shown with the time it is due, and replaced by the
 * next as soon as it is fetched. Its clock is moved on by longer absences, so that it measures
 * time spent in the game.
 */
#include "common/Deeds.h"
#include "gen/protocol/player.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/onlinereward_duration.h"
#include "gen/tables/sevendayreward_Sheet1.h"
#include "server/Accounts.h"
#include "server/Parameters.h"
#include "server/Rewards.h"
#include "server/Rules.h"
#include "server/Supplies.h"

namespace server {

/// What players get for being there: a gift a day for seven days, and one now and then while they play.

static constexpr int supplyCrate = 310001;  // what the gifts of the second kind are drawn from at first
enum DayState { Ahead, Ready, Taken };

namespace {
// The day of -1 equals no real day, so the very first sign-in always counts. A left of 0 means
// that no departure is noted.
struct Presence {
  static constexpr auto name = "presence";
  int64_t day = -1;  // of the last sign-in, counted from 1970
  int64_t left = 0;  // when the player went
  void fields(Fields& f) { f("day", day), f("left", left); }
};
}  // namespace

// Also serves as the first filling, when a player begins.
static void newWeek(Player& player) {
  auto& week = player.data.stData.stSevenDR.vRewards;
  week.clear();
  for (auto& row : tables::sevendayreward_Sheet1) week.push_back({.nId = row.id});
}

static void signIn(Player& player) {
  auto& last = player.own<Presence>().day;
  int64_t today = player.now() / day;
  // Stores today and compares with the old value in one step, so arriving several times on a day,
  // or staying over midnight, advances the week once.
  if (std::exchange(last, today) == today) return;
  auto& week = player.data.stData.stSevenDR.vRewards;
  // An empty week satisfies all_of as well and is filled here.
  if (std::ranges::all_of(week, [](auto& d) { return d.nState == Taken; })) newWeek(player);
  // A gift that still waits holds up the week: with day 2 Ready but not fetched, tomorrow's
  // sign-in leaves day 3 Ahead. Days missed cost nothing but time, as the week does not start
  // over.
  bool waits = std::ranges::find(week, int(Ready), &SevenDayRewardItem::nState) != week.end();
  if (auto next = std::ranges::find(week, int(Ahead), &SevenDayRewardItem::nState); !waits && next != week.end())
    next->nState = Ready;
}

/// The pause grows with every gift of the day.
static int pause(int count) {
  // Grows in a straight line from mintime to maxtime within the row. With counts 1 to 5 and 60 to
  // 300 seconds, the third gift waits 60 + 240 * 2 / 4 = 180. The end is taken as 20 at most, so a
  // row with a far end still reaches maxtime at 20, and max(1, ...) prevents a division by zero in
  // a row for a single count.
  for (auto& row : tables::onlinereward_duration)
    if (count >= row.starttime && count <= row.endtime)
      return row.mintime + (row.maxtime - row.mintime) * (count - row.starttime) /
                               std::max(1, std::min(row.endtime, 20) - row.starttime);
  return parameter(NextOnlineRoundSeconds);
}

static void nextGift(Player& player) {
  auto& gift = player.data.stData.stOnlineRI;
  // Raised before the pause is looked up, so the first gift of a day uses count 1. The number also
  // identifies the gift when the client asks for it.
  gift.nCounts++;
  gift.nNextTime = int32_t(player.now() + std::min(pause(gift.nCounts), parameter(NextOnlineRoundSeconds)));
  constexpr Version knowsCrate{0, 5, 0, 49};  // an older client could not say what comes
  bool isCrate = player.baseLevel() >= firstCrateLevel && !playsBefore(player, knowsCrate);
  auto drawn = isCrate ? Gains{{quartermasterCrate, 1}} : draw(player.world, supplyCrate);
  // The gift is fixed now and handed out later, so the player gets what he was shown.
  if (!drawn.empty()) gift.rewardDes = {drawn[0].nItemID, drawn[0].nCnt};
}

static const Rules rules{
    begins("presence",
           [](Player& player) {
             newWeek(player);
             nextGift(player);
           }),
    goes([](Player& player) { player.own<Presence>().left = player.now(); }),
    comes([](Player& player) {
      signIn(player);
      int64_t away = player.now() - player.own<Presence>().left;
      auto& next = player.data.stData.stOnlineRI.nNextTime;
      // Shifts the due time by the absence if the gift was not yet due at departure: with 10
      // minutes to go and 5 hours away, 10 minutes are still to go. A gift already due stays due,
      // and after a short absence the clock has simply run on. Without a noted departure, exchange
      // returns 0 and nothing moves.
      if (std::exchange(player.own<Presence>().left, 0) && away > parameter(ShortAbsence) && next > player.now() - away)
        next += int32_t(away);
    }),
    days([](Player& player) {
      player.data.stData.stOnlineRI.nCounts = 0;  // the next one is soon again
      // Whoever is away signs in when he comes; doing it here would give him days on which he did
      // not play.
      if (!player.world.isHere(player.pid)) return;
      signIn(player);
      player.say(SCSevenDayRewardResp{.nOk = 1, .sevenDayRewardInfo = player.data.stData.stSevenDR});
    }),

    answers([](Player& player, const CSSevenDayRewardReq& request) {
      auto& week = player.data.stData.stSevenDR;
      auto today = std::ranges::find(week.vRewards, request.nId, &SevenDayRewardItem::nId);
      auto* row = tables::sevendayreward_Sheet1.find(request.nId);
      if (today == week.vRewards.end() || !row) return BadInput;
      if (today->nState != Ready) return today->nState == Taken ? DoneAlready : NotNow;
      today->nState = Taken;
      player.did(Deed::SignedIn, 0);
      give(player, {{row->itemid, row->quantity}},
           REWARD_TYPE_SEVENDAY);  // first: the popup forgets the day with the week
      player.say(SCSevenDayRewardResp{.nOk = 1, .sevenDayRewardInfo = week});
      return Fine;
    }),
    answers([](Player& player, const CSOnlineRewardGetReq& request) {
      auto& gift = player.data.stData.stOnlineRI;
      // A repeated request carries the old count, which nextGift has raised since, and so gets
      // nothing twice.
      if (request.nCount != gift.nCounts) return DoneAlready;
      if (player.now() < gift.nNextTime) return NotNow;
      Gains gains{{gift.rewardDes.nExlID, gift.rewardDes.nCnt}};
      if (gift.rewardDes.nExlID == quartermasterCrate) give(player, gains, REWARD_TYPE_ITEM);  // tells what was in it
      else give(player, gains);
      player.did(Deed::MetCargoShip, 0);
      // Has to follow give, since it overwrites the count and usually the description of the gift
      // just fetched.
      nextGift(player);
      player.say(SCOnlineRewardGetResp{.nOk = 1, .onlineRewardInfo = gift});
      return Fine;
    }),
};

}  // namespace server
