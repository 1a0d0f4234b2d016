/*
 * Compares what was known of an alliance with what is so now, and sends the difference. tellChange
 * gets the alliance from before and after a change: it tells everybody the public part, and
 * members about ranks, stock and the log. What concerns a member's own view goes another way: a
 * rule builds it with infoOf, compares it with the copy in Told and then replaces that copy.
 * Research countdowns are brought in line before this, because their ids are part of the view.
 */
#include "common/Changes.h"
#include "common/Sums.h"
#include "gen/protocol/alliance.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/changes.h"
#include "gen/tables/alliance_technology_index.h"
#include "gen/texts/alliance.h"
#include "server/Alliances.h"
#include "server/Mail.h"
#include "server/Rules.h"
#include "server/Warnings.h"

namespace server {

/// What players hear of alliances: all of them what everybody may know, and members the rest.

namespace {

/// What a player's client knows of his alliance.
struct Told {
  // The info as of the last comparison. An _id of 0 stands for no alliance.
  static constexpr auto name = "alliance told";
  GangGroupInfo info;
  void fields(Fields& f) { f("info", info); }
};

}  // namespace

/// What has become another, to everybody who knows the alliance.
static SCPlayerInfoChange differences(const AlianceMainInfo& was, const AlianceMainInfo& is) {
  SCPlayerInfoChange all;
  for (auto& [type, value] : changes::allianceValues)
    if (was.*value != is.*value) all.vItems.push_back({type, is._id, is.*value});
  auto text = [&](int type, const std::string& before, const std::string& now) {
    if (before != now) all.vStrs.push_back({is._id, type, now});
  };
  for (auto& [type, value] : changes::allianceTexts) text(type, was.*value, is.*value);
  // The change types of the names follow one another, so the third rank has the first type plus 2.
  // The old summary needs as many names as the new one, even for a new alliance, as tellChange
  // compares before it looks whether there was one.
  for (size_t i = 0; i < is.stGangName.vRame.size(); i++)
    text(GALIANCE_RNAME_1_CHANGE + int(i), was.stGangName.vRame[i].strName, is.stGangName.vRame[i].strName);
  for (size_t i = 0; i < is.careerInfos.vCareers.size(); i++)
    text(GALIANCE_CAREER_1_CHANGE + int(i), was.careerInfos.vCareers[i].strName, is.careerInfos.vCareers[i].strName);
  return all;
}

/// Also who was not there to see it learns what he is now.
static void tellRank(World& world, Alliance& all, const Alliance::Member& member) {
  auto* player = world.find(member.pid);
  bool leads = member.rank == Alliance::Leader;
  // Of neighbours only a new leader is worth a line; their other ranks change silently.
  if (!leads && !player) return;
  auto name = nameOf(world, member.pid);
  all.note(Alliance::Announced,
           leads ? texts::alliance::leadsNow(name) : texts::alliance::hasRankNow(name, member.rank), world.now());
  if (leads && player)
    sendLetter(*player, EMAIL_TYPE_UNION, texts::alliance::youLeadTitle(all.title),
               {.content = texts::alliance::youLeadLetter()});
}

/// Nobody looks for what waits: a letter says that a technology has all its stars, and that nothing else is studied.
static void askToStudy(World& world, Alliance& all) {
  auto ready = std::ranges::find_if(all.technologies, isReady);
  bool waits = !all.studied && ready != all.technologies.end() && !isLedByNeighbour(world, all);
  // Remembers the present state and goes on only when waiting has just begun. A second technology
  // that becomes ready meanwhile brings no further letter, but once a study has begun, the next
  // wait does.
  if (std::exchange(all.asked, waits) || !waits) return;
  for (auto& member : all.members)
    if (auto* player = world.find(member.pid); player && may(*player, &Rights::researchtech) == Fine)
      sendLetter(*player, EMAIL_TYPE_UNION, texts::alliance::researchWaitsTitle(),
                 {.content = texts::alliance::researchWaitsLetter(
                      tables::alliance_technology_index.find(ready->UnitID)->Name)});
}

/// What has happened, to members who may be reading the log.
static void tellLog(const World& world, const Alliance& before, const Alliance& all) {
  SCGetGangOptLogResp news;
  // Lines are compared by content, so it does not matter where they stand in either log.
  for (auto line = all.log.rbegin(); line != all.log.rend(); ++line)  // the newest first, as in a page
    if (std::ranges::find(before.log, *line) == before.log.end()) news.log.vInfo.push_back(*line);
  if (news.log.vInfo.empty()) return;
  for (auto& member : all.members)
    if (auto* player = world.find(member.pid)) player->say(news);
}

void tellChange(World& world, const Alliance& before, const AlianceMainInfo& was, Alliance& all) {
  // Looking somebody up through this one does not touch him, unlike the lookup of members further
  // down.
  const World& here = world;
  // Neighbours are not found in the world and so stay out. Being a set, it has those who stayed
  // only once.
  std::set<int> players;  // who were members, or are
  for (const auto* some : {&before, &std::as_const(all)})
    for (auto& member : some->members)
      if (here.find(member.pid)) players.insert(member.pid);
  // True only if a player is in one of the two lists and not in the other. Neighbours who come or
  // go change nothing here.
  bool playersMove = std::ranges::any_of(players, [&](int pid) { return !before.member(pid) != !all.member(pid); });
  if (playersMove)  // whoever has come shares their fights now, and whoever has gone no longer
    for (int pid : players) tellFights(*here.find(pid));
  // Without members the alliance is gone. Everybody is told so by its old id, and there is nothing
  // left to sum up.
  if (all.members.empty()) {
    for (auto& player : here.players()) player.note(GALIANCE_MEMEBER_DEL_CHANGE, was._id, 0);
    return;
  }

  // Collected first, because each remaining player gets all of them. Somebody new makes no note
  // here, having no old rank to compare.
  std::vector<ItemChangeItem> notes;
  for (auto& member : before.members)
    if (!all.member(member.pid)) notes.push_back({CHANG_GANG_MEM_DEL, member.pid, 0});
  for (auto& member : all.members)
    if (auto* old = before.member(member.pid); old && old->rank != member.rank) {
      notes.push_back({CHANG_GANG_R, member.pid, member.rank});
      tellRank(world, all, member);
    }
  // Whoever has left is in the set as well, but must not hear of the members any more.
  for (int pid : players)
    if (auto* player = all.member(pid) ? world.find(pid) : nullptr) {  // touched: what he knows of it follows
      for (auto& note : notes) player->note(note.nType, note.nID, note.nChangeTo);
      if (before.stock != all.stock) player->say(SCGangShopListResp{.stShop = stockOf(all)});
    }
  // Both come after the ranks, so that what tellRank notes on the alliance is there when the logs
  // are compared.
  askToStudy(world, all);
  tellLog(here, before, all);

  auto is = summaryOf(here, all);
  auto news = differences(was, is);
  // An alliance that had no members before is new to all and goes out whole. Otherwise only
  // differences do, and none when only inner matters have changed.
  for (auto& player : here.players())
    if (before.members.empty()) player.sayFirst(SCGAlianInfoResp{.galianceInfo = {.vAliances = {is}}});
    else if (news != SCPlayerInfoChange()) player.say(news);
}

// Members and their own

static GangGroupInfo infoOf(const Player& player) {
  // Without an alliance the info is empty, which tellInfo can compare like any other.
  int id = player.basic().nGangID;
  if (!id) return {};
  auto& all = alliance(player.world, id);
  weigh(player.world, all);
  auto *research = player.countdown(AllianceResearch, 0), *pause = player.countdown(Donation, 0);
  return {._id = id,
          .nKillEnemy = onWire(all.kills),
          .nGangPoint = onWire(all.points),
          .nTechLeveupCDID = research ? research->id : 0,
          .nTechLeveupDataID = all.studied,
          .nTechGongxianCDID = pause ? pause->id : 0,
          .nTechGongxianCDRed = pause && pause->what,
          .stTech = {.vTech = all.technologies},
          .nModifyShotNameNum = all.tagChanges};
}

// Gives each member a countdown of his own for the one study of the alliance. If learned is 5000
// and it is 4400 now, it runs for 600 seconds. A time that is past, or no alliance, counts as 0
// and takes the countdown away.
static void showResearch(Player& player) {
  int id = player.basic().nGangID;
  int64_t ends = id ? alliance(player.world, id).learned : 0;
  if (ends <= player.now()) ends = 0;
  auto* shown = player.countdown(AllianceResearch, 0);
  // An unchanged end leaves the countdown alone. A new one might have another id, which infoOf
  // would pass on as a change.
  if ((shown ? shown->end() : 0) == ends) return;
  if (shown) player.stop(shown->id);
  if (ends) player.start(AllianceResearch, 0, ends - player.now());
}

// Here was refers to the stored info itself, so that is replaced only after the last comparison.
static void tellInfo(Player& player) {
  auto& was = std::as_const(player).own<Told>().info;
  auto is = infoOf(player);
  if (was == is) return;
  // A changed count sends everything at once. Otherwise single values are noted, but only within
  // the same alliance: values of two different ones are not compared.
  if (was.nModifyShotNameNum != is.nModifyShotNameNum)
    player.sayFirst(SCGetGangInfoResp{.info = is});  // no change record carries that
  else if (was._id == is._id) {
    for (auto& [type, value] : changes::groupValues)
      if (was.*value != is.*value) player.note(type, 0, is.*value);
    for (auto& now : is.stTech.vTech) {
      auto old = std::ranges::find(was.stTech.vTech, now.UnitID, &GangTechItem::UnitID);
      // A technology that the old info lacks is told with all its values. The test for the end has
      // to come first, as there is nothing to read there.
      for (auto& [type, value] : changes::allianceTechnologyValues)
        if (old == was.stTech.vTech.end() || (*old).*value != now.*value) player.note(type, now.UnitID, now.*value);
    }
  }
  player.own<Told>().info = is;
}

static const Rules rules{
    enters([](Player& player) {
      if (player.basic().nGangID) player.say(SCGetGangInfoResp{.info = infoOf(player)});
    }),
    ends(AllianceResearch, [](Player& player, const Countdown& research) { player.stop(research.id); }),
    derives([](Player& player) {
      // Has to come first: infoOf takes the id of the countdown that is started or stopped here.
      showResearch(player);
      if (player.world.isHere(player.pid)) tellInfo(player);  // whoever comes hears all of it
    }),
    answers([](Player& player, const CSGetGangInfoReq& request) {
      // The second test is for players without an alliance, whose own id of 0 would match a
      // request for 0.
      if (request.nGangID != player.basic().nGangID || !request.nGangID) return NoAlliance;
      auto& all = alliance(player.world, request.nGangID);
      player.say(SCGetGangInfoResp{.info = infoOf(player)});
      // infoOf does not fill in the power, so it follows as a note.
      player.note(GALIANCE_POWER_CHANGE, request.nGangID, onWire(all.power));
      return Fine;
    }),
    answers([](Player&, const CSGangLevelUI&) { return Fine; }),  // the screen has closed
};

}  // namespace server
