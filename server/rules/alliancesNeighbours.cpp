#include "gen/tables/alliance_store_Store.h"
#include "gen/texts/alliance.h"
#include "server/Alliances.h"
#include "server/Rules.h"

namespace server {

/// What neighbours do for an alliance that players have touched, also after the last of them has left it.

static constexpr int64_t pause = 600;  // seconds

/// Neighbours first: no player has to lead because one of them has left.
static void replaceLeader(const World& world, Alliance& all) {
  if (all.leader() || all.members.empty()) return;
  std::ranges::max_element(all.members, {}, [&](auto& member) {
    auto person = personOf(world, member.pid);
    return std::tuple(!world.find(member.pid), member.rank, person ? person->power : 0);
  })->rank = Alliance::Leader;
}

/// Some have left the star zone, and others live there now. Loners stay what they are, whatever the next version makes
/// of those who come: somebody has to be there to raid.
static void moveMembers(const World& world, Alliance& all) {
  auto& here = sky(world);
  auto members = all.members;
  for (auto& member : members) {
    if (personOf(world, member.pid)) continue;
    all.note(Alliance::Left, texts::alliance::left(former(here, member.pid)), world.now());
    std::erase_if(all.members, [&](auto& m) { return m.pid == member.pid; });
  }
  if (all.id > Alliance::founded) return;
  for (auto& n : neighboursOf(here, all.id, world.now()))
    if (!all.member(n.pid) && !here.neighbour(n.pid, all.grown) && !all.sentAway.contains(n.pid) &&
        int(all.members.size()) < all.room() && !allianceOf(world, n)) {
      all.members.push_back({.pid = n.pid, .since = world.now()});
      all.note(Alliance::Joined, texts::alliance::joined(nameOf(here, n)), world.now());
    }
}

void fillStore(const World& world, Alliance& all) {
  int today = int(world.now() / day);
  if (!isLedByNeighbour(world, all) || std::exchange(all.stocked, today) == today) return;
  for (auto& entry : tables::alliance_store_Store)
    all.stock[entry.id] = std::max(all.stock[entry.id], int(sky(world).dice(all.id, today, entry.id) % 4));
}

/// Up to now, and again after a while as long as somebody is there to see it.
static void tend(World& world, int id) {
  const World& here = world;
  if (auto* work = world.countdown(AllianceWork, id)) world.stop(work->id);
  if (!touchedAlliances(here).contains(id)) return;
  change(world, id, [&](Alliance& all) {
    moveMembers(here, all);
    replaceLeader(here, all);
    int givers = int(std::ranges::count_if(all.members, [&](auto& member) { return !here.find(member.pid); }));
    grow(all, givers, isLedByNeighbour(here, all), world.now());
    fillStore(here, all);
  });
  if (std::ranges::none_of(here.players(), [&](auto& player) { return here.isHere(player.pid); })) return;
  auto& all = here.own<Alliance>(id);
  world.start(AllianceWork, id, all.studied ? std::min(pause, all.learned - world.now()) : pause);
}

static const Rules rules{
    comes([](Player& player) {
      for (int id : std::set(touchedAlliances(player.world)))  // one ends when its last neighbour leaves
        if (belongsTo(player, id) || !player.world.countdown(AllianceWork, id)) tend(player.world, id);
    }),
    happens(AllianceWork, [](World& world, Countdown work) { tend(world, work.pos); }),
    derives([](Player& player) {
      int id = player.basic().nGangID;
      if (id && player.world.isHere(player.pid) && !player.world.countdown(AllianceWork, id))
        player.world.start(AllianceWork, id, pause);
    }),
};

}  // namespace server
