/*
 * Lets members of an alliance shorten each other's countdowns. A player's requests are in his
 * Help; other players answer them by hand, and neighbours do so by a timer while he is here, or in
 * one go for the time he was away. The other way round, neighbours' requests are thrown with dice
 * from the alliance and the half hour, and helping them earns the same honor. After changes,
 * derives drops finished requests, keeps both timers going and lets show() send the client what
 * differs from its last list.
 */
#include "common/Deeds.h"
#include "common/Sums.h"
#include "gen/protocol/allianceWork.h"
#include "gen/tables/technology_index.h"
#include "server/Alliances.h"
#include "server/Buildings.h"
#include "server/Rules.h"

namespace server {

/// Members shorten each other's countdowns. Neighbours ask and help as well.

static constexpr int helpHonor = 20;

namespace {

// tidy() turns New into Offered, and the player's request turns Offered into Asked. Leaving the
// alliance leads back from Asked to Offered.
enum { New, Offered, Asked };  // nAskedHelp of a countdown

// Requests refer to a countdown by its id and hold no copy of it, so one can outlast its countdown
// until tidy() drops it. Look the countdown up and test it before use.
struct Help {
  static constexpr auto name = "alliance help";
  struct Request {
    int countdown = 0;
    std::set<int> helpers;
    void fields(Fields& f) { f("countdown", countdown), f("helpers", helpers); }
  };
  std::vector<Request> asked;
  int64_t until = 0;                   // when neighbours have last helped
  std::vector<GangCDListItem> allies;  // what neighbours ask
  std::set<int> given;                 // of these, to whom he has given help
  std::vector<GangCDListItem> shown;   // as his client has them
  void fields(Fields& f) {
    f("asked", asked), f("until", until), f("allies", allies), f("given", given), f("shown", shown);
  }
};

const buildings::Row* embassyOf(const Player& player) { return buildings::row(Embassy, player.bestLevel(Embassy)); }
// Without an Embassy this is 0, which tidy() takes as helped enough, so such a player's requests
// are dropped.
int mostHelps(const Player& player) {
  auto* embassy = embassyOf(player);
  return embassy ? int(embassy->building_para1 + player.effect(HelpingTimes)) : 0;
}
int64_t secondsOf(const Player& player) {
  auto* embassy = embassyOf(player);
  return embassy ? embassy->building_para2 + player.effect(HelpingTime) : 0;
}

/// A row of the table that says what is made.
int subjectOf(const Player& player, const Countdown& work) {
  // An upgrade is named by the level it leads to: type 12 at level 3 gives 12004.
  if (work.kind == Upgrade) return player.typeAt(work.pos) * 1000 + player.levelAt(work.pos) + 1;
  // Other work is named by what the place is producing. Repairs, and places without a record, give
  // 0.
  for (auto& record : player.data.stData.stBuInfo.stProd.vItem)
    if (record.nPos == work.pos && work.kind != Repair) return record.nPdExlID;
  return 0;
}

// The countdown must still exist, as it is used without a test; requestsFor() checks it first.
GangCDListItem itemOf(const Player& owner, const Help::Request& request) {
  auto& work = *owner.countdown(request.countdown);
  return {.cdid = work.id,
          .nCDType = work.kind,
          .nPos = subjectOf(owner, work),
          .nIcon = owner.basic().nIconID,
          .nHelpNum = int32_t(request.helpers.size()),
          .nHelpMax = mostHelps(owner),
          .strName = owner.basic().strName};
}

// Relies on the order of the kinds: those up to Repair can be helped. It accepts null, so the
// result of a lookup can be passed straight in.
bool canBeHelped(const Countdown* work) { return work && work->kind <= Repair && !work->over; }

/// Open requests: his own, and those that he can still help.
std::vector<GangCDListItem> requestsFor(const Player& player) {
  std::vector<GangCDListItem> all;
  if (!player.basic().nGangID) return all;
  // The player counts as his own ally here, which is how his own requests get into the list. Those
  // that he has already helped are left out.
  for (auto& owner : player.world.players())
    if (areAllies(owner, player))
      for (auto& request : owner.own<Help>().asked)
        if (canBeHelped(owner.countdown(request.countdown)) && !request.helpers.contains(player.pid))
          all.push_back(itemOf(owner, request));
  auto& help = player.own<Help>();
  for (auto& ally : help.allies)
    if (!help.given.contains(ally.cdid)) all.push_back(ally);
  // Neighbours' requests were added last, so they are the first to be cut off.
  if (all.size() > GANG_CDLISTMAX) all.resize(GANG_CDLISTMAX);
  return all;
}

// Sends the difference between the list that the client has and the one it should have, then
// remembers the new one.
void show(Player& player) {
  auto& was = std::as_const(player).own<Help>().shown;
  auto is = requestsFor(player);
  // Counts what he could do for others: items whose countdown is his own are left out.
  player.basic().nNeedGangHelp =
      int32_t(std::ranges::count_if(is, [&](auto& item) { return !player.countdown(item.cdid); }));
  if (was == is) return;
  SCGangCDListChange change;
  auto find = [](auto& list, int id) { return std::ranges::find(list, id, &GangCDListItem::cdid); };
  for (auto& item : was)
    if (find(is, item.cdid) == is.end()) change.vDels.push_back(item.cdid);
  for (auto& item : is) {
    auto old = find(was, item.cdid);
    auto same = old == was.end() ? GangCDListItem() : *old;
    // The copy of the old item takes over the new number of helps, so the comparison below sees
    // differences in anything else. If just the number went from 1 to 2, the short form with id
    // and 2 is enough.
    bool helped = std::exchange(same.nHelpNum, item.nHelpNum) != item.nHelpNum;
    if (same != item) change.vAdds.push_back(item);  // new, or its owner has another name or Embassy by now
    else if (helped) change.vChange.push_back({item.cdid, item.nHelpNum});
  }
  // Lists that differ in nothing but their order get this far with an empty change, and nothing is
  // sent.
  if (change != SCGangCDListChange()) player.say(change);
  player.own<Help>().shown = std::move(is);
}

void showAll(Player& player) {
  auto list = requestsFor(player);
  player.say(SCPushGangCDList{.list = {.vCD = list}});
  // From here on show() sends differences against this list, so it has to be what was just sent.
  player.own<Help>().shown = std::move(list);
}

void showAllies(Player& player) {
  for (auto& other : std::as_const(player.world).players())
    if (areAllies(other, player) && &other != &player) show(*player.world.find(other.pid));
}

// Adding the helper does two things: it counts towards the most helps, and it keeps him from
// helping this request again. The caller must have checked that the countdown is there.
void help(Player& owner, Help::Request& request, int helper, const std::string& name) {
  auto& work = *owner.countdown(request.countdown);
  owner.say(CSGangCDNotify{.info = {.nCDType = work.kind, .nPos = subjectOf(owner, work), .strName = name}});
  request.helpers.insert(helper);
  owner.speedUp(work, secondsOf(owner));
}

/// So many of his neighbours in the alliance have time for each of his requests.
void letAlliesHelp(Player& player, int64_t times) {
  auto& world = player.world;
  // The player must be in an alliance, since there is none with id 0; both callers test it.
  auto& all = alliance(world, player.basic().nGangID);
  for (auto& request : player.own<Help>().asked) {
    // Each request has its own count, so helpers used for one are not missing for the next.
    int64_t left = times;
    for (auto& member : all.members) {
      if (left <= 0 || int(request.helpers.size()) >= mostHelps(player)) break;
      // Looked up again for every member, because the help before may have brought the work to its
      // end.
      auto* work = player.countdown(request.countdown);
      if (!canBeHelped(work) || work->end() <= player.now()) break;
      // Players among the members are passed over: they decide for themselves whom they help.
      if (world.find(member.pid) || request.helpers.contains(member.pid)) continue;
      if (auto ally = personOf(world, member.pid)) help(player, request, ally->pid, ally->name), left--;
    }
  }
  // This time is now used up; the next return counts from here.
  player.own<Help>().until = player.now();
}

/// Drops what is done or has been helped enough, and lets clients offer to ask for the rest. Another alliance can be
/// asked anew.
void tidy(Player& player) {
  auto& asked = std::as_const(player).own<Help>().asked;
  auto isOver = [&](auto& request) {
    return !player.basic().nGangID || !canBeHelped(player.countdown(request.countdown)) ||
           int(request.helpers.size()) >= mostHelps(player);
  };
  bool changed = std::ranges::any_of(asked, isOver);
  for (auto& work : player.countdowns) {
    // Outside an alliance, Asked doesn't count and becomes Offered again. Inside one it stays,
    // even when the request is dropped for having enough helpers, so the same work can't be asked
    // for twice.
    bool isAsked = player.basic().nGangID && work.askedHelp == Asked;
    if (canBeHelped(&work) && !isAsked) work.askedHelp = Offered;
  }
  if (!changed) return;
  std::erase_if(player.own<Help>().asked, isOver);
  showAllies(player);
}

// What neighbours ask

enum Throw { Asks = 800, Kind, Subject };  // what the dice are thrown for

// The dice depend on the id, so the same id asks for the same kind of work each time. The member's
// level and name are those of the moment.
GangCDListItem requestOf(const World& world, const Person& ally, int id) {
  auto& here = world.own<Sky>();
  static constexpr int buildingTypes[] = {CrystalMine, SolarPlant,  RepairStation, CommandCenter,
                                          Depot,       SupplyDepot, DefenseTurret, Embassy};
  GangCDListItem item{.cdid = id, .nIcon = ally.icon, .nHelpMax = 1, .strName = ally.name};
  uint64_t r = here.dice(Subject, id);
  // One of four kinds in a row, beginning with Upgrade. A kind without a branch below leaves nPos
  // unset.
  item.nCDType = Upgrade + int(here.dice(Kind, id) % 4);
  // Built like subjectOf() does it: type 12 for an ally of level 7 gives 12007.
  if (item.nCDType == Upgrade) item.nPos = buildingTypes[r % std::size(buildingTypes)] * 1000 + ally.level;
  if (item.nCDType == Train) item.nPos = marchOf(ally.level, 1).begin()->first + int(r % 4);
  if (item.nCDType == Research) {
    auto& all = tables::technology_index;
    item.nPos = std::next(all.begin(), long(r % all.size()))->id * 100 + 1;
  }
  if (auto* embassy = buildings::row(Embassy, ally.level)) item.nHelpMax = embassy->building_para1;
  return item;
}

/// Six every half hour, each open for two hours at most. Others help them as well.
void hearAllies(Player& player) {
  constexpr int64_t slot = 1800, slots = 4;
  constexpr int requests = 6, firstId = 1'000'000'000;
  auto& world = player.world;
  auto& mine = player.own<Help>();
  auto before = std::exchange(mine.allies, {});
  int id = player.basic().nGangID;
  if (!id) return;
  auto& all = alliance(world, id);
  int64_t now = player.now() / slot;
  std::set<int> open;
  // Covers the present half hour and the three before. At second 9000 the slot is 5, so slots 2 to
  // 5 are open, and the oldest began 5400 seconds ago.
  for (int64_t when = now - slots + 1; when <= now; when++)
    for (int i = 0; i < requests; i++) {
      // Slot 5 gives 1000000050 to 1000000055. Ten ids are set aside for each slot, so requests
      // must not exceed 10 or slots would share ids. The remainder keeps the sum within an int.
      int cdid = firstId + int(when % 1'000'000) * 10 + i;
      auto& member = all.members[world.own<Sky>().dice(Asks, id, cdid) % all.members.size()];
      auto known = std::ranges::find(before, cdid, &GangCDListItem::cdid);
      // If the dice hit a player, or a member who joined after the slot began, the place stays
      // empty, so there can be fewer than six.
      auto ally = world.find(member.pid) || member.since > when * slot ? std::nullopt : personOf(world, member.pid);
      if (!ally) continue;
      // A request heard before is kept as it was, so it doesn't change when its owner grows or
      // takes another name.
      auto item = known == before.end() ? requestOf(world, *ally, cdid) : *known;
      // Grows with age as if others were helping: of 10 helps, 7 are done after 5400 of the 7200
      // seconds. An open request is always younger than that, so the most is not reached.
      item.nHelpNum = int32_t((player.now() - when * slot) * item.nHelpMax / (slots * slot));
      mine.allies.push_back(item);
      open.insert(cdid);
    }
  // Forgets the help given to requests that have closed, so that the set doesn't grow without end.
  std::erase_if(mine.given, [&](int given) { return !open.contains(given); });
}

// Helps with one countdown, or with everything on his list if wanted is 0. His own requests are
// passed over. The loop runs over a copy of the list, so helping may change the lists it was made
// from.
Refusal helpOthers(Player& player, int wanted) {
  auto& world = player.world;
  int helped = 0;
  for (auto& item : requestsFor(player)) {
    if ((wanted && item.cdid != wanted) || player.countdown(item.cdid)) continue;
    auto& mine = player.own<Help>();
    if (std::ranges::find(mine.allies, item.cdid, &GangCDListItem::cdid) != mine.allies.end()) {
      // Behind a neighbour's request there is no countdown to shorten; noting the id takes it off
      // the player's list.
      mine.given.insert(item.cdid);
      helped++;
      continue;
    }
    for (auto& other : std::as_const(world).players()) {
      if (!other.countdown(item.cdid)) continue;
      auto& owner = *world.find(other.pid);
      auto& asked = owner.own<Help>().asked;
      // The search can't come up empty, since requestsFor() took the item from this very list.
      help(owner, *std::ranges::find(asked, item.cdid, &Help::Request::countdown), player.pid, player.basic().strName);
      showAllies(owner);
      helped++;
    }
  }
  if (!helped) return NoHelpWanted;
  player.did(Deed::HelpedAlly, 0, helped);
  // Honor is for each request: three helped at once give 60.
  addTo(player.basic().nGangHonor, helped * helpHonor);
  return Fine;
}

}  // namespace

static const Rules rules{
    answers([](Player& player, const CSGangCDAddHelpReq& request) {
      auto* work = player.countdown(request.nCDID);
      if (!player.basic().nGangID) return HasNoAlliance;
      if (!canBeHelped(work)) return NoSuchCountdown;
      // Passes only what tidy() has offered; work that has been asked for, or is not offered yet,
      // is refused.
      if (work->askedHelp != Offered) return DoneAlready;
      work->askedHelp = Asked;
      auto& help = player.own<Help>();
      help.asked.push_back({.countdown = work->id});
      // Time away is counted from here, so the time before the request brings no help.
      help.until = player.now();
      showAllies(player);
      player.say(SCGangCDAddHelpResp{.nOK = 1});
      return Fine;
    }),
    answers([](Player& player, const CSGangCDDoHelpReq& request) {
      if (auto refusal = may(player, &Rights::allancehelp)) return refusal;
      if (auto refusal = helpOthers(player, request.nCDID)) return refusal;
      player.say(SCGangCDDoHelpResp{.nOK = 1});
      return Fine;
    }),
    answers([](Player& player, const CSPushGangCDListReq&) {
      showAll(player);
      return Fine;
    }),

    comes([](Player& player) {
      constexpr int64_t pause = 120;
      auto& help = std::as_const(player).own<Help>();
      // Makes up for the time away, one neighbour for each full two minutes and for each request:
      // after 300 seconds, two. The rest of the division is lost, as the count starts anew.
      if (player.basic().nGangID && !help.asked.empty()) letAlliesHelp(player, (player.now() - help.until) / pause);
    }),
    enters([](Player& player) {
      if (!player.basic().nGangID) return;
      // Neighbours are heard first, so that the full list that follows already has their requests.
      hearAllies(player);
      showAll(player);
    }),
    derives([](Player& player) {
      constexpr int64_t listens = 600, atLeast = 60, atMost = 180;
      // Comes first, so that neither the timer nor the list below deals with requests that are
      // over.
      tidy(player);
      auto& help = std::as_const(player).own<Help>();
      bool isMember = player.basic().nGangID && player.world.isHere(player.pid);
      // This countdown is just a timer: while it runs, the neighbours' requests are not drawn
      // again, so they are refreshed about every ten minutes for a player who is here.
      if (isMember && !player.countdown(AllyAsks, 0)) {
        hearAllies(player);
        player.start(AllyAsks, 0, listens);
      }
      if (!player.basic().nGangID) {
        if (!help.allies.empty()) player.own<Help>().allies.clear();
        if (auto* asks = player.countdown(AllyAsks, 0)) player.stop(asks->id);  // he listens at once when he is back
      }
      // Runs only while there is something to help with, and the random length keeps the helps
      // from coming at an even beat.
      if (isMember && !help.asked.empty() && !player.countdown(AllyHelps, 0))
        player.start(AllyHelps, 0, player.world.random().whole(atLeast, atMost));
      // Last, since each step above may have changed the list.
      show(player);
    }),
    ends(AllyAsks, [](Player& player, const Countdown& asks) { player.stop(asks.id); }),  // and listens again
    ends(AllyHelps,
         [](Player& player, const Countdown& helps) {
           // Stopped first, so that derives can start the next one with a new length. If the
           // player is away, nothing is done here, because his return makes up for that time.
           player.stop(helps.id);
           if (player.basic().nGangID && player.world.isHere(player.pid)) letAlliesHelp(player, 1);
         }),
};

}  // namespace server
