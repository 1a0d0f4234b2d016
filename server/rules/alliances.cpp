#include "server/Alliances.h"

#include <cctype>

#include "common/Changes.h"
#include "common/Sums.h"
#include "gen/protocol/alliance.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/changes.h"
#include "gen/tables/alliance_rank_rights_rights.h"
#include "gen/tables/alliance_store_Store.h"
#include "gen/tables/alliance_technology_index.h"
#include "server/Mail.h"
#include "server/Parameters.h"
#include "server/Rules.h"
#include "server/Warnings.h"

namespace server {

/// Which alliances there are, who belongs to them, and who is told of what.

static constexpr int founded = 1000;  // those of players have higher numbers

namespace {

struct Alliances {
  static constexpr auto name = "alliances";
  int64_t born = 0;  // when the world's alliances began to count
  int last = founded;
  std::set<int> kept;  // those that players have touched
  void fields(Fields& f) { f("born", born), f("last", last), f("kept", kept); }
  mutable std::vector<Alliance> drawn;  // all of neighbours, as they were then
  mutable int64_t drawnAt = 0;
};

/// What a player's client knows of his alliance.
struct Told {
  static constexpr auto name = "alliance told";
  GangGroupInfo info;
  void fields(Fields& f) { f("info", info); }
};

}  // namespace

// People

Person personOf(const Sky& sky, const Neighbour& n) {
  return {n.pid, nameOf(sky, n), portraitOf(sky, n), n.level, powerOf(n), killsOf(n), n.tile};
}

std::optional<Person> personOf(const World& world, int pid) {
  if (auto* player = world.find(pid)) {
    auto& basic = player->basic();
    return Person{pid,       basic.strName,    basic.nIconID,        player->baseLevel(),
                  basic.nFP, basic.nKillEnemy, Tile(basic.nBasePos), player};
  }
  auto& here = world.own<Sky>();
  auto n = here.neighbour(pid, world.now());
  if (!n) return {};
  return personOf(here, *n);
}

// Alliances

static const std::vector<Alliance>& drawn(const World& world) {
  constexpr int64_t pause = 3600;
  auto& all = world.own<Alliances>();
  int64_t now = world.now() / pause * pause;
  if (std::exchange(all.drawnAt, now) != now || all.drawn.empty()) all.drawn = drawAlliances(sky(world), all.born, now);
  return all.drawn;
}

bool isAlliance(const World& world, int id) {
  return world.own<Alliances>().kept.contains(id) || (id > 0 && id <= int(drawn(world).size()));
}

std::vector<int> alliances(const World& world) {
  std::set<int> all = world.own<Alliances>().kept;
  for (auto& one : drawn(world)) all.insert(one.id);
  return {all.begin(), all.end()};
}

const Alliance& alliance(const World& world, int id) {
  if (world.own<Alliances>().kept.contains(id)) return world.own<Alliance>(id);
  return drawn(world)[size_t(id - 1)];
}

int allianceOf(const World& world, const Neighbour& n) {
  auto& kept = world.own<Alliances>().kept;
  for (int id : kept)
    if (world.own<Alliance>(id).member(n.pid)) return id;
  int home = homeOf(world.own<Sky>(), n);
  return kept.contains(home) ? 0 : home;
}

int allianceOf(const World& world, int pid) {
  if (auto* player = world.find(pid)) return player->basic().nGangID;
  auto n = world.own<Sky>().neighbour(pid, world.now());
  return n ? allianceOf(world, *n) : 0;
}

bool belongsTo(const Player& player, int id) { return id && player.basic().nGangID == id; }
bool isSomebodyHere(const World& world, int id) {
  return std::ranges::any_of(world.players(),
                             [&](auto& player) { return belongsTo(player, id) && world.isHere(player.pid); });
}
bool areAllies(const Player& a, const Player& b) { return belongsTo(a, b.basic().nGangID); }
bool areAllies(const Player& player, const Neighbour& n) { return belongsTo(player, allianceOf(player.world, n)); }

static void weigh(const World& world, const Alliance& alliance) {
  constexpr int64_t pause = 60;
  if (alliance.weighed > world.now() - pause) return;
  alliance.power = alliance.kills = 0;
  for (auto& member : alliance.members)
    if (auto person = personOf(world, member.pid)) alliance.power += person->power, alliance.kills += person->kills;
  alliance.weighed = world.now();
}

static std::string nameOf(const World& world, int pid) {
  auto person = pid ? personOf(world, pid) : std::nullopt;
  return person ? person->name : "";
}

AlianceMainInfo summaryOf(const World& world, const Alliance& alliance) {
  weigh(world, alliance);
  AlianceMainInfo info{._id = alliance.id,
                       .nMemMax = alliance.room(),
                       .nMemNum = int32_t(alliance.members.size()),
                       .nFP = onWire(alliance.power),
                       .nIcon = alliance.badge,
                       .nJoinLevel = alliance.joinLevel,
                       .nJoinFP = alliance.joinPower,
                       .bTurnOnJoinCond = alliance.selects,
                       .strName = alliance.title,
                       .sShortName = alliance.tag,
                       .strDeclare = alliance.slogan,
                       .strLeader = nameOf(world, alliance.leader())};
  for (auto& rank : alliance.ranks) info.stGangName.vRame.push_back({rank});
  for (size_t post = 0; post < alliance.posts.size(); post++)
    info.careerInfos.vCareers.push_back({int32_t(post) + 1, nameOf(world, alliance.posts[post])});
  return info;
}

/// Whether a neighbour does.
static bool leads(const World& world, const Alliance& all) { return !world.find(all.leader()); }

/// What has become another, to everybody who knows the alliance.
static SCPlayerInfoChange differences(const AlianceMainInfo& was, const AlianceMainInfo& is) {
  SCPlayerInfoChange all;
  for (auto& [type, value] : changes::allianceValues)
    if (was.*value != is.*value) all.vItems.push_back({type, is._id, is.*value});
  auto text = [&](int type, const std::string& before, const std::string& now) {
    if (before != now) all.vStrs.push_back({is._id, type, now});
  };
  for (auto& [type, value] : changes::allianceTexts) text(type, was.*value, is.*value);
  for (size_t i = 0; i < is.stGangName.vRame.size(); i++)
    text(GALIANCE_RNAME_1_CHANGE + int(i), was.stGangName.vRame[i].strName, is.stGangName.vRame[i].strName);
  for (size_t i = 0; i < is.careerInfos.vCareers.size(); i++)
    text(GALIANCE_CAREER_1_CHANGE + int(i), was.careerInfos.vCareers[i].strName, is.careerInfos.vCareers[i].strName);
  return all;
}

/// Players know by themselves where they belong, and what they are there.
static void enroll(World& world, int pid, int id, int rank) {
  if (auto* player = world.find(pid)) {
    auto& basic = player->basic();
    bool isNew = std::exchange(basic.nGangID, id) != id;
    basic.nGangRLevel = rank;
    if (isNew) tellFights(*player);
    if (id) basic.nJoinedGang = 1;
  } else if (auto n = std::as_const(world).own<Sky>().neighbour(pid, world.now())) world.stir(Sky::blockOf(n->tile));
}

/// Also who was not there to see it learns what he is now.
static void tellRank(World& world, Alliance& all, const Alliance::Member& member) {
  auto* player = world.find(member.pid);
  bool leads = member.rank == Alliance::Leader;
  if (!leads && !player) return;
  all.note(
      Alliance::Announced,
      nameOf(world, member.pid) + (leads ? " leads the Alliance now" : " is R" + std::to_string(member.rank) + " now"),
      world.now());
  if (leads && player)
    sendLetter(
        *player, EMAIL_TYPE_UNION, "You now lead " + all.title,
        {.content = "The Alliance follows you from now on.\\n\\nBegin its research when a technology has all its "
                    "stars, keep the store in stock, and choose your officers.\\n\\nWho leads cannot leave. Tap a "
                    "member to hand over the command."});
}

/// Nobody looks for what waits: a letter says that a technology has all its stars, and that nothing else is studied.
static void askToStudy(World& world, Alliance& all) {
  auto ready = std::ranges::find_if(all.technologies, isReady);
  bool waits = !all.studied && ready != all.technologies.end() && !leads(world, all);
  if (std::exchange(all.asked, waits) || !waits) return;
  for (auto& member : all.members)
    if (auto* player = world.find(member.pid); player && !may(*player, &Rights::researchtech))
      sendLetter(*player, EMAIL_TYPE_UNION, "Research can begin",
                 {.content = tables::alliance_technology_index.find(ready->UnitID)->Name +
                             " has all its stars, and your Alliance studies nothing else.\\n\\nBegin the research "
                             "under Technology, on your Alliance's page."});
}

void tellMembers(const World& world, int alliance, const std::string& words, int but) {
  for (auto& player : world.players())
    if (belongsTo(player, alliance) && player.pid != but) player.say(PushWords{.text = words});
}

/// What has happened, to members who may be reading the log. Of players who come and go all hear wherever they are.
static void tellLog(const World& world, const Alliance& before, const Alliance& all, bool playersMove) {
  SCGetGangOptLogResp news;
  for (auto line = all.log.rbegin(); line != all.log.rend(); ++line)  // the newest first, as in a page
    if (std::ranges::find(before.log, *line) == before.log.end()) news.log.vInfo.push_back(*line);
  if (news.log.vInfo.empty()) return;
  for (auto& member : all.members)
    if (auto* player = world.find(member.pid)) {
      player->say(news);
      if (playersMove && before.member(member.pid)) player->say(PushWords{.text = news.log.vInfo[0].text});
    }
}

void change(World& world, int id, const std::function<void(Alliance&)>& how) {
  const World& here = world;
  if (!here.own<Alliances>().kept.contains(id)) {
    world.own<Alliance>(id) = id > founded ? Alliance{.id = id} : Alliance(drawn(here)[size_t(id - 1)]);
    world.own<Alliances>().kept.insert(id);
  }
  auto& all = world.own<Alliance>(id);
  auto before = all;
  auto was = summaryOf(here, before);
  how(all);

  std::vector<ItemChangeItem> notes;
  for (auto& member : before.members)
    if (!all.member(member.pid)) {
      enroll(world, member.pid, 0, 0);
      std::ranges::replace(all.posts, member.pid, 0);
      notes.push_back({CHANG_GANG_MEM_DEL, member.pid, 0});
    }
  for (auto& member : all.members) {
    auto* old = before.member(member.pid);
    if (!old || old->rank != member.rank) enroll(world, member.pid, id, member.rank);
    if (!old || old->rank == member.rank) continue;
    notes.push_back({CHANG_GANG_R, member.pid, member.rank});
    tellRank(world, all, member);
  }
  auto isWith = [&](const Alliance& some) { return [&](auto& m) { return some.member(m.pid) || !here.find(m.pid); }; };
  bool playersMove =
      !std::ranges::all_of(all.members, isWith(before)) || !std::ranges::all_of(before.members, isWith(all));
  if (playersMove)
    for (auto& member : before.members)  // fights of who has come are theirs now, those of who has gone no longer
      if (auto* player = all.member(member.pid) ? here.find(member.pid) : nullptr) tellFights(*player);
  if (before.tag != all.tag || before.badge != all.badge)  // they stand beside each base
    for (auto& member : all.members)
      if (auto person = personOf(here, member.pid)) world.stir(Sky::blockOf(person->tile));
  if (before.members.size() != all.members.size()) all.weighed = 0;
  for (auto& member : all.members)
    if (auto* player = world.find(member.pid)) {  // who is touched is told what he knows of it: see below
      for (auto& note : notes) player->note(note.nType, note.nID, note.nChangeTo);
      if (before.stock != all.stock) player->say(SCGangShopListResp{.stShop = stockOf(all)});
    }

  if (all.members.empty()) {
    for (auto& player : here.players()) player.note(GALIANCE_MEMEBER_DEL_CHANGE, id, 0);
    all = {};
    world.own<Alliances>().kept.erase(id);
    return;
  }
  askToStudy(world, all);
  tellLog(here, before, all, playersMove);
  auto is = summaryOf(here, all);
  if (before.members.empty()) {
    for (auto& player : here.players()) player.sayFirst(SCGAlianInfoResp{.galianceInfo = {.vAliances = {is}}});
    return;
  }
  auto told = differences(was, is);
  if (told != SCPlayerInfoChange())
    for (auto& player : here.players()) player.say(told);
}

void takeName(Player& player, const std::string& name) {
  auto& world = player.world;
  auto was = std::exchange(player.basic().strName, name);
  int id = player.basic().nGangID;
  if (!id) return;
  change(world, id,
         [&](Alliance& all) { all.note(Alliance::Announced, was + " is called " + name + " now", player.now()); });
  SCGAlianInfoResp summary{.galianceInfo = {.vAliances = {summaryOf(world, alliance(world, id))}}};
  for (auto& other : std::as_const(world).players()) other.say(summary);
}

int found(Player& leader, const std::string& title, const std::string& slogan) {
  auto& world = leader.world;
  int id = ++world.own<Alliances>().last;
  std::string letters;
  for (unsigned char c : title)
    if (c < 0x80 && std::isalnum(c) && letters.size() < 3) letters += char(std::toupper(c));
  for (int number = id; letters.size() < 3 || allianceWithTag(world, letters); number++) {
    letters.resize(1, 'A');
    letters += char('0' + number / 10 % 10), letters += char('0' + number % 10);
  }
  auto ranks = alliance(world, 1).ranks;
  change(world, id, [&](Alliance& all) {
    all.title = title, all.slogan = slogan, all.tag = letters, all.ranks = ranks;
    all.members.push_back({.pid = leader.pid, .rank = Alliance::Leader, .since = world.now()});
    for (auto& technology : tables::alliance_technology_index) all.technologies.push_back({.UnitID = technology.id});
    all.grown = world.now();
    all.note(Alliance::Joined, leader.basic().strName + " founded the Alliance", world.now());
  });
  return id;
}

Refusal may(const Player& player, int Rights::*right) {
  auto* rank = tables::alliance_rank_rights_rights.find(player.basic().nGangRLevel);
  if (!player.basic().nGangID || !rank) return NoAlliance;
  return rank->*right == 1 ? Fine : RankTooLow;
}

// What neighbours do for an alliance that players know

/// Neighbours first: no player has to lead because one of them has left.
static void replaceLeader(const World& world, Alliance& all) {
  if (all.leader() || all.members.empty()) return;
  std::ranges::max_element(all.members, {}, [&](auto& member) {
    auto person = personOf(world, member.pid);
    return std::tuple(!world.find(member.pid), member.rank, person ? person->power : 0);
  })->rank = Alliance::Leader;
}

/// Some have left the star zone, and others live there now.
static void moveMembers(const World& world, Alliance& all) {
  auto& here = sky(world);
  auto members = all.members;
  for (auto& member : members) {
    if (personOf(world, member.pid)) continue;
    all.note(Alliance::Left, former(here, member.pid) + " left the Alliance", world.now());
    std::erase_if(all.members, [&](auto& m) { return m.pid == member.pid; });
  }
  replaceLeader(world, all);
  if (all.id > founded) return;
  for (auto& n : neighboursOf(here, all.id, world.now()))
    if (!all.member(n.pid) && !all.sentAway.contains(n.pid) && int(all.members.size()) < all.room() &&
        !allianceOf(world, n)) {
      all.members.push_back({.pid = n.pid, .since = world.now()});
      all.note(Alliance::Joined, nameOf(here, n) + " joined the Alliance", world.now());
    }
}

void fillStore(const World& world, Alliance& all) {
  int today = int(world.now() / 86400);
  if (!leads(world, all) || std::exchange(all.stocked, today) == today) return;
  for (auto& entry : tables::alliance_store_Store)
    all.stock[entry.id] = std::max(all.stock[entry.id], int(sky(world).dice(all.id, today, entry.id) % 4));
}

static constexpr int64_t pause = 600;  // seconds

/// Up to now, and again after a while as long as somebody is there to see it.
static void tend(World& world, int id) {
  const World& here = world;
  if (auto* work = world.countdown(AllianceWork, id)) world.stop(work->id);
  if (!here.own<Alliances>().kept.contains(id)) return;
  change(world, id, [&](Alliance& all) {
    moveMembers(here, all);
    int givers = int(std::ranges::count_if(all.members, [&](auto& member) { return !here.find(member.pid); }));
    grow(all, givers, leads(here, all), world.now());
    fillStore(here, all);
  });
  if (!isSomebodyHere(here, id)) return;
  auto& all = here.own<Alliance>(id);
  world.start(AllianceWork, id, all.studied ? std::min(pause, all.learned - world.now()) : pause);
}

// What players know of their own

static GangGroupInfo infoOf(const Player& player) {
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

static void showResearch(Player& player) {
  int id = player.basic().nGangID;
  int64_t ends = id ? alliance(player.world, id).learned : 0;
  if (ends <= player.now()) ends = 0;
  auto* shown = player.countdown(AllianceResearch, 0);
  if ((shown ? shown->end() : 0) == ends) return;
  if (shown) player.stop(shown->id);
  if (ends) player.start(AllianceResearch, 0, ends - player.now());
}

static void tellInfo(Player& player) {
  auto& was = std::as_const(player).own<Told>().info;
  auto is = infoOf(player);
  if (was == is) return;
  if (was.nModifyShotNameNum != is.nModifyShotNameNum)
    player.sayFirst(SCGetGangInfoResp{.info = is});  // no change record carries that
  else if (was._id == is._id) {
    for (auto& [type, value] : changes::groupValues)
      if (was.*value != is.*value) player.note(type, 0, is.*value);
    for (auto& now : is.stTech.vTech) {
      auto old = std::ranges::find(was.stTech.vTech, now.UnitID, &GangTechItem::UnitID);
      for (auto& [type, value] : changes::allianceTechnologyValues)
        if (old == was.stTech.vTech.end() || (*old).*value != now.*value) player.note(type, now.UnitID, now.*value);
    }
  }
  player.own<Told>().info = is;
}

static const Rules rules{
    measures(quests::JoinAlliance, [](const Player& player, int) { return int64_t(player.basic().nJoinedGang); }),
    begins("alliances", [](World& world) { world.own<Alliances>().born = world.now(); }),
    comes([](Player& player) {
      if (int id = player.basic().nGangID) tend(player.world, id);
    }),
    happens(AllianceWork, [](World& world, Countdown work) { tend(world, work.pos); }),
    enters([](Player& player) {
      std::vector<AlianceMainInfo> all;
      for (int id : alliances(player.world)) all.push_back(summaryOf(player.world, alliance(player.world, id)));
      player.sayList(all, [](auto part) { return SCGAlianInfoResp{.galianceInfo = {.vAliances = part}}; });
      if (player.basic().nGangID) player.say(SCGetGangInfoResp{.info = infoOf(player)});
    }),
    ends(AllianceResearch, [](Player& player, const Countdown& research) { player.stop(research.id); }),
    derives([](Player& player) {
      int id = player.basic().nGangID;
      if (id && player.world.isHere(player.pid) && !player.world.countdown(AllianceWork, id))
        player.world.start(AllianceWork, id, pause);
      showResearch(player);
      if (player.world.isHere(player.pid)) tellInfo(player);  // who comes hears all of it
    }),
    effects([](const Player& player, int id) {
      constexpr int buildingSpeed = 3001, first = 5000;
      bool isOurs = id == buildingSpeed || id / 1000 * 1000 == first;
      return isOurs && player.basic().nGangID ? alliance(player.world, player.basic().nGangID).effect(id) : 0;
    }),

    answers([](Player& player, const CSGetGangInfoReq& request) {
      if (request.nGangID != player.basic().nGangID || !request.nGangID) return NoAlliance;
      auto& all = alliance(player.world, request.nGangID);
      player.say(SCGetGangInfoResp{.info = infoOf(player)});
      player.note(GALIANCE_POWER_CHANGE, request.nGangID, onWire(all.power));
      return Fine;
    }),
    answers([](Player&, const CSGangLevelUI&) { return Fine; }),  // the screen has closed
};

}  // namespace server
