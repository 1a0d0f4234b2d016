/*
 * Tells which alliances exist and who belongs to them, for players and for neighbours alike. An
 * alliance is either drawn from the sky, anew for each hour, or kept, which means stored in the
 * world since its first change. Readers go through alliance(), which prefers the kept one; writers
 * go through change(), which stores a copy if needed, applies the edit and then brings members'
 * records, fleets, map blocks and clients into line. A player's record repeats his alliance and
 * rank, so a member list edited outside change() would no longer agree with it.
 */
#include "server/Alliances.h"

#include <cctype>

#include "common/Sums.h"
#include "gen/protocol/alliance.h"
#include "gen/tables/alliance_rank_rights_rights.h"
#include "gen/tables/alliance_technology_index.h"
#include "gen/texts/alliance.h"
#include "server/Rules.h"

namespace server {

/// Which alliances there are, and who belongs to them.

namespace {

// Drawn alliances have the ids from 1 up to their number, and those that players found have ids
// above Alliance::founded. The drawn list and its hour are missing from fields() because they can
// be worked out again from born and the time.
struct Alliances {
  static constexpr auto name = "alliances";
  int64_t born = 0;  // when the world's alliances began to count
  int last = Alliance::founded;
  std::set<int> kept;  // those that players have touched
  void fields(Fields& f) { f("born", born), f("last", last), f("kept", kept); }
  mutable std::vector<Alliance> drawn;  // all of neighbours, as they were then
  mutable int64_t drawnAt = 0;
};

}  // namespace

// People

Person personOf(const Sky& sky, const Neighbour& n) {
  return {n.pid, nameOf(sky, n), portraitOf(sky, n), n.level, powerOf(n), killsOf(n), n.tile};
}

// Players are looked up before neighbours, and the result is empty if the pid is neither. Only a
// player's Person gets the pointer to him here, by which change() tells the two apart.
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
  constexpr int64_t pause = hour;
  auto& all = world.own<Alliances>();
  // Rounded down to the hour, so that the list stays the same within it: with an hour of 3600
  // seconds, 7300 becomes 7200.
  int64_t now = world.now() / pause * pause;
  // The exchange stores the new hour while comparing it with the old. A redraw replaces the list,
  // so a reference to a drawn alliance must not be held beyond it.
  if (std::exchange(all.drawnAt, now) != now || all.drawn.empty()) all.drawn = drawAlliances(sky(world), all.born, now);
  return all.drawn;
}

const std::set<int>& touchedAlliances(const World& world) { return world.own<Alliances>().kept; }

bool isAlliance(const World& world, int id) {
  return world.own<Alliances>().kept.contains(id) || (id > 0 && id <= int(drawn(world).size()));
}

std::vector<int> alliances(const World& world) {
  // A changed alliance is both kept and drawn; the set lists its id once and puts the ids in
  // ascending order.
  std::set<int> all = world.own<Alliances>().kept;
  for (auto& one : drawn(world)) all.insert(one.id);
  return {all.begin(), all.end()};
}

// The id must be one that isAlliance accepts, as 0 or an unknown one would index outside the list.
// Drawn alliance 1 is at index 0.
const Alliance& alliance(const World& world, int id) {
  if (world.own<Alliances>().kept.contains(id)) return world.own<Alliance>(id);
  return drawn(world)[size_t(id - 1)];
}

// The kept member lists are asked first, since a neighbour may have been taken into another
// alliance than his home.
int allianceOf(const World& world, const Neighbour& n) {
  auto& kept = world.own<Alliances>().kept;
  for (int id : kept)
    if (world.own<Alliance>(id).member(n.pid)) return id;
  int home = homeOf(world.own<Sky>(), n);
  // If his home is kept and he was not found in its list, he has left it or was put out, so he
  // belongs nowhere. A home that nobody has changed still has him.
  return kept.contains(home) ? 0 : home;
}

int allianceOf(const World& world, int pid) {
  if (auto* player = world.find(pid)) return player->basic().nGangID;
  auto n = world.own<Sky>().neighbour(pid, world.now());
  return n ? allianceOf(world, *n) : 0;
}

// Without the test for 0, two players who are in no alliance would count as allies.
bool belongsTo(const Player& player, int id) { return id && player.basic().nGangID == id; }
bool hasPlayers(const World& world, int id) {
  return std::ranges::any_of(world.players(), [&](auto& player) { return belongsTo(player, id); });
}
bool isSomebodyHere(const World& world, int id) {
  return std::ranges::any_of(world.players(),
                             [&](auto& player) { return belongsTo(player, id) && world.isHere(player.pid); });
}
bool areAllies(const Player& a, const Player& b) { return belongsTo(a, b.basic().nGangID); }
bool areAllies(const Player& player, const Neighbour& n) { return belongsTo(player, allianceOf(player.world, n)); }

bool isLedByNeighbour(const World& world, const Alliance& all) { return !world.find(all.leader()); }

// Sums up power and kills of the members and remembers them for a minute, as each summary needs
// them. Weighed at 1000, an alliance keeps its sums at 1059 and is counted again at 1060. Members
// who can't be found add nothing.
void weigh(const World& world, const Alliance& alliance) {
  constexpr int64_t pause = 60;
  if (alliance.weighed > world.now() - pause) return;
  alliance.power = alliance.kills = 0;
  for (auto& member : alliance.members)
    if (auto person = personOf(world, member.pid)) alliance.power += person->power, alliance.kills += person->kills;
  alliance.weighed = world.now();
}

std::string nameOf(const World& world, int pid) {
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
  // Posts count from 0 here and from 1 for the client. A vacant post holds pid 0 and is sent with
  // an empty name.
  for (size_t post = 0; post < alliance.posts.size(); post++)
    info.careerInfos.vCareers.push_back({int32_t(post) + 1, nameOf(world, alliance.posts[post])});
  return info;
}

/// Players know by themselves where they belong, and what they are there.
static void enroll(World& world, int pid, int id, int rank) {
  // An id of 0 takes the player out. nJoinedGang is set on joining and not cleared on leaving. A
  // neighbour has no record of his own to write to, so stirring his block of the map is enough.
  if (auto* player = world.find(pid)) {
    auto& basic = player->basic();
    basic.nGangID = id, basic.nGangRLevel = rank;
    if (id) basic.nJoinedGang = 1;
    stirFleets(*player);
  } else if (auto n = std::as_const(world).own<Sky>().neighbour(pid, world.now())) world.stir(Sky::blockOf(n->tile));
}

// The one way to edit an alliance. The edit itself touches just the Alliance; what follows from it
// is found by comparing the state before and after.
void change(World& world, int id, const std::function<void(Alliance&)>& how) {
  const World& here = world;
  if (!here.own<Alliances>().kept.contains(id)) {
    // Drawn alliances are copied, because the drawn list is replaced with the next hour and an
    // edit in it would be lost. A newly founded one starts empty with its id.
    world.own<Alliance>(id) = id > Alliance::founded ? Alliance{.id = id} : Alliance(drawn(here)[size_t(id - 1)]);
    world.own<Alliances>().kept.insert(id);
  }
  auto& all = world.own<Alliance>(id);
  // Both the copy and its summary must be taken before the edit: the loops below and tellChange
  // compare against them.
  auto before = all;
  auto was = summaryOf(here, before);
  how(all);

  for (auto& member : before.members)
    if (!all.member(member.pid)) {
      enroll(world, member.pid, 0, 0);
      // Who has left can't keep a post; 0 makes it vacant.
      std::ranges::replace(all.posts, member.pid, 0);
    }
  // Newcomers and those with another rank are enrolled; for the others nothing has changed.
  for (auto& member : all.members)
    if (auto* old = before.member(member.pid); !old || old->rank != member.rank)
      enroll(world, member.pid, id, member.rank);
  if (before.tag != all.tag || before.badge != all.badge)  // they stand beside each base
    for (auto& member : all.members)
      if (auto person = personOf(here, member.pid)) {
        world.stir(Sky::blockOf(person->tile));
        if (person->player) stirFleets(*person->player);
      }
  // Sums of the old member list are no longer true, so the next summary counts anew instead of
  // waiting out the minute.
  if (before.members.size() != all.members.size()) all.weighed = 0;
  tellChange(world, before, was, all);
  // When the last member has left, the record is emptied and its id forgotten. This comes after
  // tellChange, which still needs the alliance as it was and as it is.
  if (!all.members.empty()) return;
  all = {};
  world.own<Alliances>().kept.erase(id);
}

void takeName(Player& player, const std::string& name) {
  auto& world = player.world;
  // The new name is in place before the note and the summary are made, and the old one is held
  // back for the note.
  auto was = std::exchange(player.basic().strName, name);
  stirFleets(player);
  int id = player.basic().nGangID;
  if (!id) return;
  change(world, id,
         [&](Alliance& all) { all.note(Alliance::Announced, texts::alliance::isRenamed(was, name), player.now()); });
  // Summaries contain the names of the leader and of those in posts, so every player gets this one
  // again, whatever his alliance.
  SCGAlianInfoResp summary{.galianceInfo = {.vAliances = {summaryOf(world, alliance(world, id))}}};
  for (auto& other : std::as_const(world).players()) other.say(summary);
}

int found(Player& leader, const std::string& title, const std::string& slogan) {
  auto& world = leader.world;
  // The number only goes up, so an id is not given out again after its alliance has dissolved.
  int id = ++world.own<Alliances>().last;
  std::string tag;
  // Takes the first three ASCII letters or digits as capitals: "Red Star" gives RED.
  for (unsigned char c : title)
    if (c < 0x80 && std::isalnum(c) && tag.size() < 3) tag += char(std::toupper(c));
  constexpr std::string_view signs = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ";
  // Runs if the title had too few signs or the tag is in use. The first letter stays, or is A if
  // there is none, and the number follows as two digits in base 36: with number 1, RED becomes
  // R01, then R02; number 36 gives R10.
  for (size_t number = size_t(id - Alliance::founded); tag.size() < 3 || allianceWithTag(world, tag); number++) {
    tag.resize(1, 'A');
    tag += signs[number / signs.size() % signs.size()], tag += signs[number % signs.size()];
  }
  // A new alliance begins with the rank names that alliance 1 has at this moment.
  auto ranks = alliance(world, 1).ranks;
  change(world, id, [&](Alliance& all) {
    all.title = title, all.slogan = slogan, all.tag = tag, all.ranks = ranks;
    // change() finds the founder missing from the empty list before the edit, and so writes
    // alliance and rank into his record.
    all.members.push_back({.pid = leader.pid, .rank = Alliance::Leader, .since = world.now()});
    for (auto& technology : tables::alliance_technology_index) all.technologies.push_back({.UnitID = technology.id});
    all.grown = world.now();
    all.note(Alliance::Joined, texts::alliance::founded(leader.basic().strName), world.now());
  });
  return id;
}

// The caller names the right as a column of the table, such as &Rights::allancehelp, and 1 in the
// row of the player's rank grants it. A rank without a row is treated like having no alliance.
Refusal may(const Player& player, int Rights::*right) {
  auto* rank = tables::alliance_rank_rights_rights.find(player.basic().nGangRLevel);
  if (!player.basic().nGangID || !rank) return HasNoAlliance;
  return rank->*right == 1 ? Fine : RankTooLow;
}

static const Rules rules{
    begins("alliances", [](World& world) { world.own<Alliances>().born = world.now(); }),
    enters([](Player& player) {
      std::vector<AlianceMainInfo> all;
      for (int id : alliances(player.world)) all.push_back(summaryOf(player.world, alliance(player.world, id)));
      player.sayList(all, [](auto part) { return SCGAlianInfoResp{.galianceInfo = {.vAliances = part}}; });
    }),
    effects([](const Player& player, int id) {
      // Ids are compared by their thousands: if AllianceMembership were 5001, ids 5000 to 5999
      // would be asked of the alliance. Other ids, and players without an alliance, get 0.
      bool isOurs = id == BuildingSpeed || id / 1000 == AllianceMembership / 1000;
      return isOurs && player.basic().nGangID ? alliance(player.world, player.basic().nGangID).effect(id) : 0;
    }),
};

}  // namespace server
