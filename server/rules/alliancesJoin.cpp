/*
 * Brings people and alliances together: lists alliances for those who look, lets players found,
 * join and leave one, and draws neighbours in. The paths for joining, recruiting and invited
 * neighbours end in comeIn, which does the adding but leaves the checks to them. Two countdowns
 * carry work forward: Recruit repeats for an alliance while a player leads it, and Invited delays
 * a neighbour's answer. An invited player gets a mail instead, whose text also stores his answer.
 */
#include "common/Alliances.h"
#include "common/Names.h"
#include "common/Sums.h"
#include "engine/net/Bytes.h"
#include "gen/protocol/alliance.h"
#include "gen/protocol/mail.h"
#include "gen/texts/alliance.h"
#include "server/Alliances.h"
#include "server/Mail.h"
#include "server/Measure.h"
#include "server/Parameters.h"
#include "server/Rewards.h"
#include "server/Rules.h"

namespace server {

/// How players find an alliance, found one, come in and leave; and how neighbours come to theirs.

enum Free { IsFree = 1, IsTaken };

static GangSearchItem itemOf(const World& world, int id) {
  auto& found = alliance(world, id);
  auto item = alliances::about(summaryOf(world, found));
  item.nLeardPid = found.leader();
  return item;
}

/// The client opens an alliance's page by its summary: that comes first.
static GangSearchResult show(const Player& player, const std::vector<int>& ids) {
  GangSearchResult result;
  GAlianceInfo summaries;
  for (int id : ids) {
    result.vResult.push_back(itemOf(player.world, id));
    summaries.vAliances.push_back(summaryOf(player.world, alliance(player.world, id)));
  }
  // This runs while the caller is still building its own reply, so the summaries go out ahead of
  // the list. Without ids there is nothing to send.
  if (!ids.empty()) player.say(SCGAlianInfoResp{.galianceInfo = std::move(summaries)});
  return result;
}

// Gives the id of an alliance whose title looks the same, -1 if isOurs claims a title that no
// alliance bears, and 0 if the title is free. Callers test for nonzero, so -1 counts as taken.
int allianceCalled(const World& world, const std::string& title) {
  auto looks = utils::looksOf(title);
  for (int id : alliances(world))
    if (utils::looksOf(alliance(world, id).title) == looks) return id;
  return isOurs(title) ? -1 : 0;
}

// Takes and returns the same types as allianceCalled, so that the name check can pick either of
// the two; here 0 alone means that nobody has the tag.
int allianceWithTag(const World& world, const std::string& tag) {
  auto looks = utils::looksOf(tag);
  for (int id : alliances(world))
    if (utils::looksOf(alliance(world, id).tag) == looks) return id;
  return 0;
}

// Room is checked first because join lets an invited player past the other refusal but not past
// NoRoom. Unless the alliance selects, level and power do not count.
static Refusal welcomes(const Alliance& all, const Person& person) {
  if (int(all.members.size()) >= all.room()) return NoRoom;
  bool fits = !all.selects || (person.level >= all.joinLevel && person.power >= all.joinPower);
  return fits ? Fine : NeedsOtherLevel;
}

/// Those whom he may join come first, and of these the nearest.
static std::vector<int> recommended(const Player& player) {
  auto& world = player.world;
  auto me = *personOf(world, player.pid);
  // The key is the refusal, then the distance. False sorts before true, so an alliance 80 away
  // that takes him precedes one 5 away that does not. Without a known leader, Tile::side stands in
  // for the distance; equal keys go by id.
  std::vector<std::pair<std::pair<bool, double>, int>> order;
  for (int id : alliances(world)) {
    auto& all = alliance(world, id);
    auto leader = personOf(world, all.leader());
    order.push_back({{bool(welcomes(all, me)), leader ? distance(leader->tile, me.tile) : Tile::side}, id});
  }
  std::ranges::sort(order);
  std::vector<int> ids;
  for (auto& entry : order)
    if (ids.size() < GANG_SEARCH_RESULT_NUM) ids.push_back(entry.second);
  return ids;
}

// Checks nothing itself: the caller has to know that there is room, that pid belongs to nobody yet
// and that such a person exists, since personOf is dereferenced here.
static void comeIn(World& world, int id, int pid) {
  change(world, id, [&](Alliance& all) {
    all.members.push_back({.pid = pid, .since = world.now()});
    all.note(Alliance::Joined, texts::alliance::joined(personOf(world, pid)->name), world.now());
    fillStore(world, all);  // a player finds something there
  });
}

/// Gifts for whoever belongs to an alliance for the first time.
static void greet(Player& player, bool isFirst, SystemLetter letter) {
  constexpr int credits = 200;
  if (!isFirst) return;
  give(player, {{GAME_RESOURCE_TYPE_RMB, credits}}, REWARD_TYPE_ITEM);
  sendLetter(player, letter);
}

/// Whoever was invited needs room, and nothing else.
static Refusal join(Player& player, int id, bool invited) {
  auto& world = player.world;
  if (player.basic().nGangID) return HasAlliance;
  if (!isAlliance(world, id)) return NoAlliance;
  auto& all = alliance(world, id);
  // A full alliance refuses everybody, while one that wants another level or more power refuses
  // only those who come uninvited.
  if (auto refusal = welcomes(all, *personOf(world, player.pid)); refusal == NoRoom || (refusal && !invited))
    return refusal;
  if (!measured(player, Act::Join)) return NotNow;
  // Read before comeIn, so that the joining under way cannot pass for an earlier one and cost the
  // player his gifts.
  bool isFirst = !player.basic().nJoinedGang;
  player.sayFirst(SCJoinGangResp{.nOK = 1});
  comeIn(world, id, player.pid);
  greet(player, isFirst, SystemLetter::JoinedAlliance);
  return Fine;
}

// Neighbours

/// One who belongs to nobody, the nearest first.
static std::vector<Neighbour> loners(const World& world, Tile home) {
  constexpr int reach = 100;
  // The area asked for measures 200 by 200; the next line drops those farther than 100 from home
  // and those who have an alliance.
  auto all = sky(world).neighbours({home, 2 * reach, 2 * reach}, world.now());
  std::erase_if(all, [&](auto& n) { return distance(n.tile, home) > reach || allianceOf(world, n); });
  std::ranges::sort(all, {}, [&](auto& n) { return distance(n.tile, home); });
  return all;
}

// Adds one neighbour at most, then starts its own countdown again. The chain ends when the
// alliance is gone or its leader is no longer a player.
static void recruit(World& world, int id) {
  constexpr int64_t soon = 20 * minute, later = 4 * hour;
  constexpr int first = 4;  // members, with the founder
  const World& here = world;
  if (!isAlliance(world, id)) return;
  auto& all = alliance(world, id);
  auto* leader = here.find(all.leader());
  if (!leader) return;  // neighbours lead it now, and others live there
  // The nearest who fits is taken. Unlike an invited neighbour, he has to meet the joining
  // conditions, and one who was sent away is passed over.
  for (auto& n : loners(world, Tile(leader->basic().nBasePos)))
    if (n.lot < Sky::lotsInArea && !all.sentAway.contains(n.pid) && !welcomes(all, personOf(sky(world), n))) {
      comeIn(world, id, n.pid);
      break;
    }
  // It goes on even if nobody came or there is no room, as members may leave later. With 3 members
  // the next try comes after 20 minutes, with 4 after 4 hours.
  world.start(Recruit, id, int(all.members.size()) < first ? soon : later);
}

/// He thinks about it, likes to be among his equals, and writes what he will do.
static void consider(Player& player, int pid) {
  enum { Likes = 500 };
  auto& world = player.world;
  auto n = sky(world).neighbour(pid, player.now());
  // The alliance that counts is the player's when the answer falls due, which need not be the one
  // he had when he invited.
  int id = player.basic().nGangID;
  if (!n || !id) return;
  int his = allianceOf(world, *n);
  auto& all = alliance(world, id);
  bool isFree = !his && int(all.members.size()) < all.room();
  // With a base of level 10, neighbours up to level 12 come for certain if they are free; from 13
  // on the roll has to be odd.
  bool comes = isFree && (n->level <= player.baseLevel() + 2 || sky(world).dice(Likes, pid, player.now()) % 2);
  if (comes) comeIn(world, id, pid);
  // One who is in this alliance already, perhaps through recruit in the meantime, also answers
  // yes, but is not added again.
  replyToInvitation(player, *n, comes || his == id);
}

// Invitations

static PlayerSearchInfo infoOf(const Person& person) {
  return {.pid = person.pid, .nFP = onWire(person.power), .nIcon = person.icon, .strName = person.name};
}

static Refusal invite(Player& player, int pid) {
  auto& world = player.world;
  if (auto refusal = may(player, &Rights::sendallianceinvitation)) return refusal;
  if (!personOf(world, pid)) return UnknownUser;
  if (allianceOf(world, pid)) return IsMember;
  auto& all = alliance(world, player.basic().nGangID);
  // Another player gets a mail he can answer, and no second one while hasInvitation finds the
  // first. A neighbour has no mailbox here: a countdown of 1 to 10 minutes stands for his
  // thinking, and a repeated invitation leaves a running one as it is.
  if (auto* other = world.find(pid)) {
    if (hasInvitation(*other, all.id)) return DoneAlready;
    InvitationJoinNotice notice{.UnionName = all.title,
                                .commander = player.basic().strName,
                                .unionPower = summaryOf(world, all).nFP,
                                .gangID = all.id,
                                .curNum = int32_t(all.members.size()),
                                .totalNum = all.room()};
    sendMail(*other, {.nType = EMAIL_TYPE_UNION,
                      .sender = player.basic().strName,
                      .title = texts::alliance::invitationTitle(all.title),
                      .text = toJson(notice),
                      .nIconID = player.basic().nIconID});
  } else if (!player.countdown(Invited, pid)) player.start(Invited, pid, world.random().whole(minute, 10 * minute));
  player.say(SCGangInvitedToToinResp{.nOk = 1});
  return Fine;
}

static Refusal answerInvitation(Player& player, const CSInvitationJoinNoticeReq& request) {
  enum { Joined = 1, Declined };
  auto* mail = findMail(player, request.nEMailId);
  // The mail's text holds the invitation as JSON. A missing mail, or one of another type, gives
  // nullopt before its text is read.
  auto notice = mail && mail->nType == EMAIL_TYPE_UNION ? fromJson<InvitationJoinNotice>(mail->text) : std::nullopt;
  if (!notice || !notice->gangID) return NotFound;
  if (notice->nOpt) return DoneAlready;
  // If joining is refused, the function returns before nOpt is set, so the same mail can be
  // answered again later, for example once there is room.
  if (request.nJoin)
    if (auto refusal = join(player, notice->gangID, true)) return refusal;
  notice->nOpt = request.nJoin ? Joined : Declined;
  // The mail is looked up again because join may have sent a letter to this player, after which
  // the earlier pointer need not hold.
  findMail(player, request.nEMailId)->text = toJson(*notice);
  player.note(INVITATION_JOIN_OPT_STATE_CHANGE, request.nEMailId, notice->nOpt);
  player.say(SCInvitationJoinNoticeResp{.nOk = 1});
  return Fine;
}

static Refusal foundOne(Player& player, const CSCreateGangReq& request) {
  auto& world = player.world;
  if (player.basic().nGangID) return HasAlliance;
  if (utils::judgeName(request.sName) != utils::validName) return BadName;
  if (!isUtf8(request.strDeclare)) return BadInput;
  if (request.strDeclare.size() >= GANGDECLARARION_STRLEN) return InputOutOfRange;
  // A taken name is answered with IsTaken in the ordinary reply instead of a refusal, the same
  // value the name check gives.
  if (allianceCalled(world, request.sName)) {
    player.say(SCCreateGangResp{.nOK = IsTaken});
    return Fine;
  }
  if (!measured(player, Act::Join)) return NotNow;
  bool isFree = player.baseLevel() >= utils::getParaValue(FreeAllianceLevel);
  // Paying is the last step that can refuse, so a founding that fails an earlier check costs
  // nothing. From FreeAllianceLevel on the price is 0.
  if (auto refusal = player.payCredits(isFree ? 0 : utils::getParaValue(AlliancePrice))) return refusal;
  player.sayFirst(SCCreateGangResp{.nOK = 1});
  // Comes before found, so that nJoinedGang still tells whether the player had an alliance
  // earlier.
  greet(player, !player.basic().nJoinedGang, SystemLetter::FoundedAlliance);
  // The first recruiting happens at once, which may give the founder a member straight away, and
  // it starts the countdown for the next.
  recruit(world, found(player, request.sName, request.strDeclare));
  return Fine;
}

static const Rules rules{
    answers([](Player& player, const CSRecommendGangReq&) {
      player.say(SCRecommendGangResp{.list = show(player, recommended(player))});
      return Fine;
    }),
    answers([](Player& player, const CSSearchGangReq& request) {
      if (request.sName.empty()) return BadInput;
      std::vector<int> found;
      // Both sides are lowered, so capitals do not matter. Part of a title is enough, but a tag
      // has to match whole: "iron" finds "The Iron Hand", while "ab" does not find the tag "ABC".
      auto wanted = utils::lowered(request.sName);
      for (int id : alliances(player.world)) {
        auto& all = alliance(player.world, id);
        bool fits = utils::lowered(all.title).find(wanted) != std::string::npos || utils::lowered(all.tag) == wanted;
        if (fits && found.size() < GANG_SEARCH_RESULT_NUM) found.push_back(id);
      }
      player.say(SCSearchGangResp{.list = show(player, found)});
      return Fine;
    }),
    answers([](Player& player, const CSGetPlayerGangInfoReq& request) {
      if (!isAlliance(player.world, request.nGngId)) return NoAlliance;
      player.say(SCGetPlayerGangInfoResp{.gangInfo = itemOf(player.world, request.nGngId)});
      return Fine;
    }),
    answers([](Player& player, const CSGangCheckDunNameReq& request) {
      // A nonzero nType asks about a tag, zero about a title. A reserved title gives -1, which is
      // not his own id and so is reported as taken.
      int taken = (request.nType ? allianceWithTag : allianceCalled)(player.world, request.strName);
      bool isOwn = taken && taken == player.basic().nGangID;  // he may want other capitals
      player.say(SCGangCheckDunNameResp{.nType = request.nType, .nOK = taken && !isOwn ? IsTaken : IsFree});
      return Fine;
    }),
    answers(foundOne),
    answers([](Player& player, const CSJoinGangReq& request) { return join(player, request.nGangID, false); }),
    answers([](Player& player, const CSQuitGangReq&) {
      int id = player.basic().nGangID;
      if (!id) return HasNoAlliance;
      // A leader may leave only when he is the last member; otherwise he has to use handOver
      // before.
      if (player.basic().nGangRLevel == Alliance::Leader && alliance(player.world, id).members.size() > 1)
        return NotNow;  // somebody else has to lead first
      change(player.world, id, [&](Alliance& all) {
        std::erase_if(all.members, [&](auto& member) { return member.pid == player.pid; });
        all.note(Alliance::Left, texts::alliance::left(player.basic().strName), player.now());
      });
      player.say(SCQuitGangResp{.nOK = 1});
      return Fine;
    }),

    answers([](Player& player, const CSRecommendPlayerToGangReq& request) {
      if (request.nCnt < 1 || request.nCnt > GANG_SEARCH_RESULT_NUM || request.nBeginPs < 0) return InputOutOfRange;
      if (!player.basic().nGangID) return HasNoAlliance;
      std::vector<PlayerSearchInfo> all;
      auto& world = player.world;
      // Players without an alliance come first, then lone neighbours by distance, and nBeginPs
      // counts through both. With 30 such players, nBeginPs 28 and nCnt 4 give the last two
      // players and the first two neighbours.
      for (auto& other : std::as_const(world).players())
        if (!other.basic().nGangID) all.push_back(infoOf(*personOf(world, other.pid)));
      for (auto& n : loners(world, Tile(player.basic().nBasePos))) all.push_back(infoOf(personOf(sky(world), n)));
      // Dropping more than there is leaves an empty part, so a page past the end is answered with
      // an empty list.
      auto part = all | std::views::drop(request.nBeginPs) | std::views::take(request.nCnt);
      player.say(SCRecommendPlayerToGangResp{.list = {.vResult = {part.begin(), part.end()}}});
      return Fine;
    }),
    answers([](Player& player, const CSGangInvitedToToinReq& request) { return invite(player, request.nPid); }),
    answers(answerInvitation),
    ends(Invited,
         [](Player& player, const Countdown& invited) {
           // Copied before stop, since invited refers to the countdown that is being ended.
           int pid = invited.pos;
           player.stop(invited.id);
           consider(player, pid);
         }),
    happens(Recruit, [](World& world, Countdown recruited) { recruit(world, recruited.pos); }),
};

}  // namespace server
