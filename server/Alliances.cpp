/*
 * Builds the alliances of neighbours from the sky and works out how technologies rise through
 * donations. drawAlliances groups the neighbours by homeOf and hands each group to draw, which
 * names the alliance, ranks its members and replays its donations since the founding through grow.
 * There, gifts go to what neediest picks until that isReady; study then starts its research and
 * learn ends it. The two alternate, because learn looks up what study has put into `studied`.
 */
#include "server/Alliances.h"

#include "common/Alliances.h"
#include "gen/tables/alliance_badges_badges.h"
#include "gen/tables/alliance_technology_group.h"
#include "gen/tables/alliance_technology_index.h"
#include "gen/tables/neighbour_alliances.h"
#include "gen/texts/alliance.h"
#include "server/Parameters.h"
#include "server/Spans.h"

namespace server {

/// Alliances by themselves: what they learn, and those of neighbours.

const Alliance::Member* Alliance::member(int pid) const {
  auto found = std::ranges::find(members, pid, &Member::pid);
  return found == members.end() ? nullptr : &*found;
}

int Alliance::leader() const {
  auto found = std::ranges::find(members, int(Leader), &Member::rank);
  return found == members.end() ? 0 : found->pid;
}

// Rows are keyed by technology times 100 plus level: technology 203 at level 4 is row 20304. A
// level without a row adds nothing.
int64_t Alliance::effect(int id) const {
  int64_t sum = 0;
  for (auto& technology : technologies) {
    auto* row = tables::alliance_technology_data.find(technology.UnitID * 100 + technology.nLevel);
    if (row && row->BffType == id) sum += alliances::effect(technology.UnitID, technology.nLevel);
  }
  return sum;
}

int Alliance::room() const {
  return int(std::min<int64_t>(GANG_PLAYERMAX, parameter(AllianceMembers) + effect(AllianceMembership)));
}

/// Whoever comes and goes again and again fills two lines, and all who do leave room for the rest.
void Alliance::note(Event event, std::string text, int64_t time) {
  constexpr ptrdiff_t most = 50;  // of each sort
  auto moves = [](int kind) { return kind == Joined || kind == Left; };
  auto isSame = [&](auto& line) { return moves(line.nType) == moves(event); };
  if (moves(event)) std::erase_if(log, [&](auto& line) { return line.nType == event && line.text == text; });
  // Lines are appended, so the first match is the oldest of its sort. Comings and goings thus
  // cannot push out other news, nor the reverse.
  if (std::ranges::count_if(log, isSame) >= most) log.erase(std::ranges::find_if(log, isSame));
  log.push_back({std::move(text), event, int32_t(time)});
}

// Technologies

const tables::alliance_technology_dataRow* nextLevel(const GangTechItem& technology) {
  return tables::alliance_technology_data.find(technology.UnitID * 100 + technology.nLevel + 1);
}

bool isReady(const GangTechItem& technology) {
  auto* next = nextLevel(technology);
  return next && technology.nCurGongxian >= next->Points;
}

// The levels of all technologies count together, not just those of the group. The group is the
// number without its last two digits: 203 lies in group 2.
bool isOpen(const Alliance& alliance, int technology) {
  auto* group = tables::alliance_technology_group.find(technology / 100);
  int levels = 0;
  for (auto& known : alliance.technologies) levels += known.nLevel;
  return group && levels >= group->Unlock;
}

/// The star that is being filled is lit as well.
void addPoints(GangTechItem& technology, int64_t points) {
  auto* next = nextLevel(technology);
  if (!next) return;
  auto* row = tables::alliance_technology_index.find(technology.UnitID);
  int stars = row ? row->Star : 1;
  // What exceeds the need of the next level is dropped. With 1000 points needed and five stars,
  // 300 points light 1 + 300 * 5 / 1000 = 2; at 1000 the sum would be 6, hence the cap.
  technology.nCurGongxian = int32_t(std::min<int64_t>(next->Points, technology.nCurGongxian + points));
  technology.nStar = int32_t(std::min<int64_t>(stars, 1 + int64_t(technology.nCurGongxian) * stars / next->Points));
}

// The technology must be in the list and have a next level: neither is checked here.
void study(Alliance& alliance, int id, int64_t now) {
  auto technology = std::ranges::find(alliance.technologies, id, &GangTechItem::UnitID);
  alliance.studied = id;
  alliance.learned = now + nextLevel(*technology)->Time;
}

// Needs a technology under research. The log line bears the time at which the research was due,
// not that of the call, so that a late replay still dates it properly.
void learn(Alliance& alliance) {
  auto technology = std::ranges::find(alliance.technologies, std::exchange(alliance.studied, 0), &GangTechItem::UnitID);
  technology->nLevel++;
  auto& name = tables::alliance_technology_index.find(technology->UnitID)->Name;
  alliance.note(Alliance::Announced, texts::alliance::technologyRose(name, technology->nLevel),
                std::exchange(alliance.learned, 0));
  technology->nCurGongxian = technology->nStar = 0;
}

/// The lowest level that still wants donations.
static GangTechItem* neediest(Alliance& alliance) {
  GangTechItem* lowest = nullptr;
  // Among equal levels the first in the list wins. The one under research is left out, since learn
  // sets its points back to zero.
  for (auto& technology : alliance.technologies)
    if ((!lowest || technology.nLevel < lowest->nLevel) && technology.UnitID != alliance.studied &&
        nextLevel(technology) && !isReady(technology) && isOpen(alliance, technology.UnitID))
      lowest = &technology;
  return lowest;
}

// Goes from one event to the next: a research ends, a technology is filled, or `until` is reached.
// Between two events the rate of giving is constant, so a long absence takes few steps.
void grow(Alliance& alliance, int givers, bool leads, int64_t until) {
  while (alliance.grown < until) {
    if (alliance.studied && alliance.learned <= alliance.grown) learn(alliance);
    auto ready = std::ranges::find_if(alliance.technologies, isReady);
    if (leads && !alliance.studied && ready != alliance.technologies.end())
      study(alliance, ready->UnitID, alliance.grown);
    // At least one second passes in each round, even if a research takes no time; otherwise the
    // loop would not end.
    int64_t next = alliance.studied ? std::clamp(alliance.learned, alliance.grown + 1, until) : until;
    if (auto* technology = givers ? neediest(alliance) : nullptr) {
      auto* group = tables::alliance_technology_group.find(technology->UnitID / 100);
      int64_t rate = givers * giftsADay * group->PointsGet1;  // a day
      int64_t missing = nextLevel(*technology)->Points - technology->nCurGongxian;
      // Rounded up, so that the points given by then cover what is missing: 5000 missing at 20000
      // a day take a quarter of a day.
      next = std::min(next, alliance.grown + (missing * day + rate - 1) / rate);
      int64_t points = std::min(missing, rate * (next - alliance.grown) / day);
      addPoints(*technology, points);
      alliance.points += points;
    }
    alliance.grown = next;
  }
  // The loop stops at `until` without looking at a research that ends by then.
  if (alliance.studied && alliance.learned <= until) learn(alliance);
}

// Neighbours

namespace {

enum Throw { Belongs = 400, Named, Age, Since };  // what the dice are thrown for

constexpr int row = (Sky::areas - 2 * Sky::wild) / 2;  // each has two by two areas
constexpr int families = row * row;                    // a row of neighbour_alliances for each

}  // namespace

// Numbers the squares of two by two areas row by row from 1. With seven to a row, an area 3 down
// and 5 across from the wild margin gives 1 + 1 * 7 + 2 = 10. 0 means a loner.
int homeOf(const Sky& sky, const Neighbour& n) {
  if (n.lot >= Sky::lotsInArea || sky.dice(Belongs, n.pid) % 8 < 3) return 0;  // players find somebody to attack nearby
  return 1 + (n.area / Sky::areas - Sky::wild) / 2 * row + (n.area % Sky::areas - Sky::wild) / 2;
}

// Reverses the numbering of homeOf to visit just the blocks of that square; homeOf then sifts out
// the loners.
std::vector<Neighbour> neighboursOf(const Sky& sky, int id, int64_t now) {
  constexpr int area = Sky::areaSide / Sky::blockSide, side = 2 * area;  // blocks of one area, and of two
  int x = Sky::wild * area + (id - 1) % row * side, y = Sky::wild * area + (id - 1) / row * side;
  std::vector<Neighbour> all;
  for (int i = 0; i < side * side; i++)
    for (auto& n : sky.neighbours((y + i / side) * Sky::blocks + x + i % side, now))
      if (homeOf(sky, n) == id) all.push_back(n);
  return all;
}

std::string former(const Sky& sky, int pid) { return nameOf(sky, Sky::anyNeighbour(pid)); }

static Alliance draw(const Sky& sky, int id, std::vector<Neighbour>& people, int64_t born, int64_t now) {
  Alliance all{.id = id};
  // With 49 families, steps of 11 reach each row once, as the two share no factor: no two
  // alliances get the same name.
  if (auto* named = tables::neighbour_alliances.find(1 + int((size_t(id - 1) * 11 + sky.dice(Named)) % families)))
    all.title = named->Title, all.tag = named->Tag, all.slogan = named->Slogan;
  all.badge = 1 + int(sky.dice(Named, id) % tables::alliance_badges_badges.size());
  for (auto& rank : tables::alliance_rank_rights_rights)
    all.ranks[size_t(rank.id - 1)] = rank.Name.substr(0, rank.Name.find_last_not_of(' ') + 1);

  std::vector<std::pair<int64_t, const Neighbour*>> order;
  for (auto& n : people) order.emplace_back(powerOf(n), &n);
  // Strongest first; equal power is settled by pid, as the order of pointers would mean nothing.
  std::ranges::sort(order, std::greater(), [](auto& entry) { return std::pair(entry.first, entry.second->pid); });
  constexpr size_t officers = 5, captains = 13;
  for (size_t i = 0; i < order.size(); i++) {
    auto& [power, n] = order[i];
    // Of 33 members, one leads, four are officers, eight have rank 3, and the other twenty are
    // halved between ranks 2 and 1.
    int rank = i == 0 ? 5 : i < officers ? 4 : i < captains ? 3 : i < (captains + order.size()) / 2 ? 2 : 1;
    int64_t since = now / day * day - int64_t(sky.dice(Since, n->pid) % (30 * day));
    all.members.push_back({.pid = n->pid, .rank = rank, .since = since});
    if (rank == Alliance::Officer) all.posts[i - 1] = n->pid;
    all.power += power;
    all.kills += killsOf(*n);
  }
  all.weighed = now;

  for (auto& technology : tables::alliance_technology_index) all.technologies.push_back({.UnitID = technology.id});
  // Founded 20 to 120 days before `born`; grow then catches up from level zero, as if today's
  // members had always been giving.
  all.grown = born - int64_t(20 + sky.dice(Age, id) % 101) * day;
  grow(all, int(people.size()), true, now);
  all.points %= 500'000;  // the rest has been spent
  return all;
}

std::vector<Alliance> drawAlliances(const Sky& sky, int64_t born, int64_t now) {
  std::vector<std::vector<Neighbour>> people(families);
  for (auto& n : sky.neighbours(now))
    if (int id = homeOf(sky, n)) people[size_t(id - 1)].push_back(n);
  std::vector<Alliance> all;
  for (size_t i = 0; i < people.size(); i++) all.push_back(draw(sky, int(i) + 1, people[i], born, now));
  return all;
}

}  // namespace server
