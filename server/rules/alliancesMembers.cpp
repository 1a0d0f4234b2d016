/*
 * Lists members and lets those with the right to it change ranks, posts, name, tag, badge,
 * announcement, rank titles and joining conditions. The handlers refuse first, take payment where
 * there is a price, and alter the alliance last, inside change, so a refusal leaves it as it was.
 * Rights come from may, and below adds that the other member must rank lower. The member list
 * takes its times from lastSeen, which reads what was stored when a player went and rolls dice for
 * neighbours.
 */
#include "common/Names.h"
#include "common/Sums.h"
#include "engine/net/Bytes.h"
#include "gen/protocol/alliance.h"
#include "gen/tables/alliance_badges_badges.h"
#include "gen/texts/alliance.h"
#include "server/Alliances.h"
#include "server/Mail.h"
#include "server/Parameters.h"
#include "server/Rules.h"

namespace server {

/// Members, their ranks and posts; and what leaders settle.

namespace {
struct Seen {
  static constexpr auto name = "seen";
  int64_t last = 0;  // Unix time when he went
  void fields(Fields& f) { f("last", last); }
};
}  // namespace

/// One neighbour in four is there, the others have been within the last day.
int64_t lastSeen(const World& world, const Person& person) {
  enum { IsThere = 600, Went };
  // Zero means here now, both in this result and in what record sends.
  if (person.player) return world.isHere(person.pid) ? 0 : person.player->own<Seen>().last;
  auto& here = world.own<Sky>();
  int64_t hours = world.now() / hour;
  if (here.dice(IsThere, person.pid, hours) % 4 == 0) return 0;
  // The roll takes the day, not the hour. In hour 1000 a roll of 30 gives 30 % 24 = 6, so he was
  // last seen in hour 994; the result is a Unix time on the full hour.
  return (hours - int64_t(here.dice(Went, person.pid, hours / 24) % 24)) * hour;
}

// A post is a place in all.posts that holds a pid, so whoever stands in the first place gets
// nCareer 1. The time last seen is raised to the time of joining, so that nobody seems to have
// been gone since before he came; the 0 for those present stays 0.
static GangMember record(const World& world, const Alliance& all, const Alliance::Member& member,
                         const Person& person) {
  auto post = std::ranges::find(all.posts, member.pid);
  int64_t seen = lastSeen(world, person);
  return {.pid = member.pid,
          .nPos = person.tile.position(),
          .nFP = onWire(person.power),
          .nIcon = person.icon,
          .nR = member.rank,
          .nOnlineTime = int32_t(seen ? std::max(seen, member.since) : 0),
          .nCareer = post == all.posts.end() ? int(GANG_CAREER_NULL) : int(post - all.posts.begin()) + 1,
          .strName = person.name};
}

/// Another member of the player's alliance, whom he may command.
static Refusal below(const Player& player, int pid) {
  // Looks up the alliance without checking that there is one, so callers test that or ask may
  // first. Equal ranks are refused, which also keeps a player from acting on himself.
  auto* member = alliance(player.world, player.basic().nGangID).member(pid);
  if (!member) return NoMember;
  return member->rank < player.basic().nGangRLevel ? Fine : RankTooLow;
}

static Refusal changeRank(Player& player, const CSGangRankOperReq& request) {
  int id = player.basic().nGangID, own = player.basic().nGangRLevel;
  if (!id) return HasNoAlliance;
  if (auto refusal = below(player, request.pid)) return refusal;
  int rank = alliance(player.world, id).member(request.pid)->rank;
  // The new rank has to stay below his own: someone of rank 4 can raise others to 3 at most.
  // Leadership therefore does not pass this way but through handOver.
  if (request.nR < Alliance::Newcomer || request.nR >= own) return RankTooLow;
  if (request.nR == rank) return DoneAlready;
  // Raising and lowering are separate rights, so the present rank has to be known before the right
  // can be checked.
  if (auto refusal = may(player, request.nR > rank ? &Rights::promotemember : &Rights::demotemember)) return refusal;
  change(player.world, id, [&](Alliance& all) { all.member(request.pid)->rank = request.nR; });
  player.say(SCGangRankOperResp{.pid = request.pid, .nRChangeTo = request.nR});
  return Fine;
}

static Refusal changePost(Player& player, const CSSetGangCareerReq& request) {
  if (auto refusal = may(player, &Rights::changebanner)) return refusal;
  if (request.nCareerType < GANG_CAREER_NULL || request.nCareerType > GANG_CAREERMAX) return InputOutOfRange;
  int id = player.basic().nGangID;
  if (!alliance(player.world, id).member(request.pid)) return NoMember;
  change(player.world, id, [&](Alliance& all) {
    // His old post is cleared first, so a member holds one post at most. Type 0 stops after that
    // and merely takes the post away.
    std::ranges::replace(all.posts, request.pid, 0);
    if (!request.nCareerType) return;
    // Whoever held this post before is overwritten and loses it.
    all.posts[size_t(request.nCareerType - 1)] = request.pid;
    auto post = getText("unionCareerName" + std::to_string(request.nCareerType));
    all.note(Alliance::Announced, texts::alliance::hasPostNow(personOf(player.world, request.pid)->name, post),
             player.now());
  });
  player.say(SCSetGangCareerResp{.pid = request.pid, .nCareerType = request.nCareerType});
  return Fine;
}

static Refusal sendAway(Player& player, int pid) {
  if (auto refusal = may(player, &Rights::kickout)) return refusal;
  if (auto refusal = below(player, pid)) return refusal;
  auto name = nameOf(player.world, pid);
  if (auto* other = player.world.find(pid))
    sendLetter(*other, SystemLetter::SentAway, {alliance(player.world, player.basic().nGangID).title});
  change(player.world, player.basic().nGangID, [&](Alliance& all) {
    std::erase_if(all.members, [&](auto& member) { return member.pid == pid; });
    // Remembered for neighbours alone, so that neither recruit nor moveMembers brings them back on
    // their own. An invitation still can, because consider does not look at this set.
    if (!player.world.find(pid)) all.sentAway.insert(pid);
    all.note(Alliance::Left, texts::alliance::wasSentAway(name), player.now());
  });
  player.say(SCGangMgrKickingResp{.nOk = 1, .nPid = pid});
  return Fine;
}

static Refusal handOver(Player& player, int pid) {
  if (auto refusal = may(player, &Rights::transfercommandership)) return refusal;
  if (auto refusal = below(player, pid)) return refusal;
  // Both ranks change within one change call, so the moment between the two lines is not left
  // behind as a state of its own. The former leader starts again as Newcomer.
  change(player.world, player.basic().nGangID, [&](Alliance& all) {
    all.member(player.pid)->rank = Alliance::Newcomer;
    all.member(pid)->rank = Alliance::Leader;
  });
  player.say(SCGangMgrTtransferResp{.nOk = 1, .nPid = pid});
  return Fine;
}

// Settings

static Refusal rename(Player& player, const std::string& name) {
  if (auto refusal = may(player, &Rights::changename)) return refusal;
  if (utils::judgeName(name) != utils::validName) return BadName;
  // A match with his own alliance is allowed, so that he can alter the capitals of its name. The
  // -1 for a reserved name differs from his id and is refused.
  if (int other = allianceCalled(player.world, name); other && other != player.basic().nGangID) return NameTaken;
  // Asked before paying, so that sending the present name again costs nothing.
  if (alliance(player.world, player.basic().nGangID).title == name) return DoneAlready;
  if (auto refusal = player.payCredits(utils::getParaValue(AllianceNamePrice))) return refusal;
  change(player.world, player.basic().nGangID, [&](Alliance& all) { all.title = name; });
  return Fine;
}

/// The first change is free.
static Refusal changeTag(Player& player, const std::string& tag) {
  if (auto refusal = may(player, &Rights::changenickname)) return refusal;
  // The size counts bytes and the test wants ASCII, so "é1", which is three bytes in UTF-8, fails,
  // while "aB3" passes. The unsigned char keeps the argument of isalnum in its valid range.
  auto fits = [](unsigned char c) { return c < 0x80 && std::isalnum(c); };
  if (tag.size() != 3 || !std::ranges::all_of(tag, fits)) return BadInput;
  int id = player.basic().nGangID;
  if (int other = allianceWithTag(player.world, tag); other && other != id) return NameTaken;
  auto& now = alliance(player.world, id);
  if (now.tag == tag) return DoneAlready;
  // tagChanges goes up with each change that succeeds: at 0 the price is 0, from 1 on it is
  // AllianceTagPrice.
  bool pays = now.tagChanges > 0;
  if (auto refusal = player.payCredits(pays ? utils::getParaValue(AllianceTagPrice) : 0)) return refusal;
  change(player.world, id, [&](Alliance& all) {
    all.tag = tag;
    all.tagChanges++;
  });
  return Fine;
}

static Refusal changeBadge(Player& player, int badge) {
  if (auto refusal = may(player, &Rights::changebanner)) return refusal;
  if (!tables::alliance_badges_badges.find(badge)) return BadInput;
  int id = player.basic().nGangID;
  // The present badge is turned down before payment, so choosing it again is free.
  if (alliance(player.world, id).badge == badge) return DoneAlready;
  if (auto refusal = player.payCredits(utils::getParaValue(AllianceBadgePrice))) return refusal;
  change(player.world, id, [&](Alliance& all) { all.badge = badge; });
  return Fine;
}

static Refusal announce(Player& player, const std::string& text) {
  if (auto refusal = may(player, &Rights::editannouncement)) return refusal;
  if (!isUtf8(text)) return BadInput;
  if (text.size() >= GANGDECLARARION_STRLEN) return InputOutOfRange;
  change(player.world, player.basic().nGangID, [&](Alliance& all) {
    all.slogan = text;
    // An empty text clears the slogan and leaves no note.
    if (!text.empty()) all.note(Alliance::Announced, text, player.now());
  });
  return Fine;
}

static Refusal edit(Player& player, const CSGangMgrModifyNoticeReq& request) {
  // Stands as the answer if nType matches none of the cases.
  auto refusal = BadInput;
  switch (request.nType) {
    case GangMgrModifyNotice_TYPE_GName: refusal = rename(player, request.sNotice); break;
    case GangMgrModifyNotice_TYPE_GNickname: refusal = changeTag(player, request.sNotice); break;
    case GangMgrModifyNotice_TYPE_Announcement: refusal = announce(player, request.sNotice); break;
    case GangMgrModifyNotice_TYPE_Emblem: refusal = changeBadge(player, request.nValue); break;
  }
  // The reply repeats the request, and it goes out only after the chosen change has succeeded.
  if (!refusal)
    player.say(SCGangMgrModifyNoticeResp{.sNotice = request.sNotice, .nValue = request.nValue, .nType = request.nType});
  return refusal;
}

static const Rules rules{
    goes([](Player& player) { player.own<Seen>().last = player.now(); }),
    answers([](Player& player, const CSGetGangMemReq& request) {
      auto& world = player.world;
      if (!isAlliance(world, request.nGangID)) return NoAlliance;
      auto& all = alliance(world, request.nGangID);
      SCGetGangMemResp list;
      // Members for whom no person is found are left out of the list.
      for (auto& member : all.members)
        if (auto person = personOf(world, member.pid)) list.list.vMem.push_back(record(world, all, member, *person));
      player.say(list);
      return Fine;
    }),
    answers(changeRank),
    answers(changePost),
    answers([](Player& player, const CSGangMgrKickingReq& request) { return sendAway(player, request.nPid); }),
    answers([](Player& player, const CSGangMgrTtransferReq& request) { return handOver(player, request.nPid); }),

    answers(edit),
    answers([](Player& player, const CSModifyGangJoinConReq& request) {
      if (auto refusal = may(player, &Rights::changeopenrecruitment)) return refusal;
      if (request.nFp < 0 || request.nCommandLevel < 0) return InputOutOfRange;
      change(player.world, player.basic().nGangID, [&](Alliance& all) {
        // Level and power are stored even when the condition is off; welcomes looks at them only
        // while selects is set.
        all.selects = request.bTurnOnJoinCond == 1;
        all.joinLevel = request.nCommandLevel;
        all.joinPower = request.nFp;
      });
      player.say(SCModifyGangJoinConResp{request.nFp, request.nCommandLevel, request.bTurnOnJoinCond, request.nType});
      return Fine;
    }),
    answers([](Player& player, const CSModifyRNameReq& request) {
      constexpr ptrdiff_t longest = 20;
      if (auto refusal = may(player, &Rights::changeranktitle)) return refusal;
      auto& titles = request.grnames.vRame;
      if (titles.size() != GANG_RLEVEL_NUM) return BadInput;
      // Every title is checked before the first is stored, so one bad title leaves the old ones
      // untouched.
      for (auto& title : titles) {
        if (!isUtf8(title.strName) || title.strName.find('\n') != title.strName.npos) return BadInput;
        // Counts characters, not bytes: UTF-8 continuation bytes have the form 10xxxxxx and are
        // skipped. "für" has 4 bytes and counts as 3.
        auto characters = std::ranges::count_if(title.strName, [](unsigned char c) { return (c & 0xC0) != 0x80; });
        if (characters > longest) return InputOutOfRange;
      }
      change(player.world, player.basic().nGangID, [&](Alliance& all) {
        for (size_t i = 0; i < titles.size(); i++) all.ranks[i] = titles[i].strName;
      });
      player.say(SCModifyRNameResp{.grnames = request.grnames});
      return Fine;
    }),
};

}  // namespace server
