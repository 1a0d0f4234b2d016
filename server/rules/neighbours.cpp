#include "gen/ProtocolConst.h"
#include "server/Fights.h"
#include "server/Rules.h"

namespace server {

/// What neighbours do, and what players have done to them. Who was robbed when is kept of players too.

static constexpr int64_t keptFor = 72 * hour, stayIn = 8 * hour;

namespace {
struct Met {
  int64_t robbed = 0, shield = 0;  // Unix time: when, and until when nobody may attack him
  void fields(Fields& f) { f("robbed", robbed), f("shield", shield); }
};
struct Acquaintances {
  static constexpr auto name = "neighbours";
  std::map<int, Met> met;  // by neighbour
  void fields(Fields& f) { f("met", met); }
};
}  // namespace

static Met met(const World& world, int pid) {
  auto& all = world.own<Acquaintances>().met;
  auto found = all.find(pid);
  return found == all.end() ? Met() : found->second;
}
static Met& meet(World& world, int pid) {
  auto& all = world.own<Acquaintances>().met;
  std::erase_if(
      all, [&](auto& entry) { return std::max(entry.second.robbed, entry.second.shield) < world.now() - keptFor; });
  return all[pid];
}

int64_t sinceRobbed(const World& world, int pid) { return world.now() - met(world, pid).robbed; }
void noteRobbed(World& world, int pid) { meet(world, pid).robbed = world.now(); }

bool isShielded(const World& world, const Neighbour& n) { return n.shielded || met(world, n.pid).shield > world.now(); }

/// Two hours of work, when nobody has robbed him for a day. Some days he has spent it, on others he saves.
Amounts stockOf(const World& world, const Neighbour& n) {
  constexpr int savings = 1100;  // what the dice are thrown for
  double sinceRaid = double(std::min(day, sinceRobbed(world, n.pid))) / double(day);
  Amounts stock{};
  auto income = incomeOf(n.level, n.pid);
  for (size_t resource = 0; resource < income.size(); resource++) {
    double saved = .4 + 1.2 * sky(world).share(savings, n.pid, world.now() / day, resource);
    stock[resource] = int64_t(2 * double(income[resource]) * sinceRaid * saved);
  }
  return stock;
}

void beat(Player& player, const Neighbour& n, bool robbed) {
  auto& world = player.world;
  meet(world, n.pid).shield = world.now() + stayIn;
  if (robbed) noteRobbed(world, n.pid);
  world.stir(Sky::blockOf(n.tile));
  anger(player, n);
}

/// Out in the first minutes, back in the last: for a point four hours, for aliens half an hour.
std::optional<Outing> outingOf(const World& world, const Neighbour& n) {
  bool gathers = n.day == Neighbour::Gathers;
  if ((!gathers && n.day != Neighbour::Hunts) || met(world, n.pid).shield > world.now()) return {};
  auto& sky = world.own<Sky>();
  int64_t now = world.now(), span = gathers ? 4 * hour : hour / 2, begins = now / span * span;
  std::optional<Thing> target;
  if (gathers) target = sky.pointOf(n, now);
  else {
    auto prey = sky.things(Sky::blockOf(n.tile), now);
    std::erase_if(prey, [](auto& thing) { return thing.kind != Thing::Aliens; });
    if (!prey.empty()) target = prey[sky.dice(n.pid, begins) % prey.size()];
  }
  if (!target) return {};

  int64_t way = std::max<int64_t>(5, int64_t(neighboursSpeed * distance(n.tile, target->tile)));
  Outing outing{.target = *target, .arrives = begins + way, .leaves = begins + (gathers ? span - way : way)};
  outing.flight = {.id = n.pid * 10 + int(begins / span % 10),
                   .kind = gathers ? Flight::Gatherer : Flight::Fleet,
                   .fight = gathers ? Flight::None : Flight::Ahead,
                   .from = n.tile.position(),
                   .to = target->tile.position(),
                   .toKind = gathers ? RMAP_ITEM_TYPE_Resource : RMAP_ITEM_TYPE_Monster,
                   .begun = begins,
                   .ends = outing.arrives,
                   .rows = gathers ? 0 : rowsOf(marchOf(n.level, 1))};
  if (now >= outing.leaves) {
    auto& flight = outing.flight;
    std::swap(flight.from, flight.to);
    std::swap(flight.fromKind, flight.toKind);
    flight.back = true;
    flight.begun = outing.leaves;
    flight.ends = outing.leaves + way;
    if (!gathers) flight.fight = Flight::Lost, flight.ends += fightSeconds;  // whom he hunts is there for everybody
  }
  outing.flies = now >= outing.flight.begun && now < outing.flight.ends;
  return outing;
}

std::optional<Neighbour> gathererAt(const World& world, const Thing& point) {
  for (auto& n : sky(world).neighbours(Sky::blockOf(point.tile), world.now()))
    if (n.day == Neighbour::Gathers)
      if (auto outing = outingOf(world, n); outing && outing->target.slot == point.slot && outing->isThere(world.now()))
        return n;
  return {};
}

}  // namespace server
