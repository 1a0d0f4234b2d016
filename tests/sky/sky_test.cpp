/*
 * Checks the map that Sky works out from a seed and a moment, where only the players' homes and
 * the spots they touched are kept as state. Each test builds its own Sky and passes the time in,
 * so nothing has to run in between. They ask for neighbours and things by region, tile or number
 * and check that the answers agree, that nothing overlaps, and that homes and touched spots change
 * the result.
 */
#include "server/Neighbours.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/core/Files.h"
#include "server/Spans.h"

using namespace server;

namespace {

/// A world of that seed on some day, with its first players in their places.
Sky skyOf(int seed, int players = 0) {
  files().setRoots({}, ".");
  Sky sky{.seed = seed};
  // One by one, so that each birthplace is chosen with the earlier homes already on the map.
  for (int i = 0; i < players; i++) sky.homes.push_back({sky.birthplace(seed * day)});
  return sky;
}
/// What a screen shows of it at its widest.
Region viewOf(Tile tile) { return {tile, 3.85, 13.65}; }

}  // namespace

TEST(Sky, putsNothingOnAnythingElse) {
  auto sky = skyOf(3, 6);
  sky.homes[0].shift = 7;
  Region somewhere{sky.homes[0].tile, 80, 80};
  // Eight moments; the odd 1234 keeps them from falling on the same time of day.
  for (int64_t now = 0; now < 40 * day; now += 5 * day + 1234) {
    std::set<int> taken;
    // A base or wormhole covers four tiles, its own and those one less in x, y or both: (10,10)
    // also takes (9,10), (10,9) and (9,9).
    auto take = [&](Tile tile, bool four) {
      for (int i = 0; i < (four ? 4 : 1); i++)
        ASSERT_TRUE(taken.insert(Tile(tile.x - i % 2, tile.y - i / 2).position()).second)
            << tile.position() << " at " << now;
    };
    for (auto& home : sky.homes) take(home.tile, true);
    for (auto& n : sky.neighbours(somewhere, now)) take(n.tile, true);
    for (auto& thing : sky.things(somewhere, now)) take(thing.tile, thing.kind == Thing::Wormhole);
    // An empty map would pass the checks above.
    EXPECT_GT(taken.size(), 300u);
  }
}

TEST(Sky, surroundsEveryNewcomer) {
  for (int seed = 1; seed <= 5; seed++) {
    auto sky = skyOf(seed, 40);
    for (auto& home : sky.homes) {
      // The one added is the newcomer's own base, so at least two neighbours are in view.
      auto bases = sky.neighbours(viewOf(home.tile), seed * day).size() + 1;
      EXPECT_GE(bases, 3u);
      EXPECT_GE(sky.things(viewOf(home.tile), seed * day).size() + bases, 9u);
    }
  }
}

TEST(Sky, keepsStillWhileNothingEnds) {
  auto sky = skyOf(2, 1);
  Region region{sky.homes[0].tile};
  int64_t now = 20000ll * day;
  auto before = sky.things(region, now);
  ASSERT_GT(before.size(), 200u);
  for (auto& thing : before) {
    EXPECT_GT(thing.ends, now);
    // The last moment before it ends still has to show the same thing in the same slot.
    auto same = sky.thingAt(thing.tile, thing.ends - 1);
    ASSERT_TRUE(same);
    EXPECT_EQ(same->slot, thing.slot);
    EXPECT_EQ(same->id, thing.id);
  }
}

TEST(Sky, sendsStrongerAliensToWhomTheOthersBore) {
  auto sky = skyOf(2, 1);
  int64_t now = 20000ll * day;
  // Alien ids start from 10000, so 10015 means level 15.
  auto best = [&](Tile tile) {
    int id = 0;
    for (auto& thing : sky.things({tile, 20, 20}, now))
      if (thing.kind == Thing::Aliens) id = std::max(id, thing.id);
    return id - 10000;
  };
  EXPECT_EQ(best(sky.homes[0].tile), 10);
  sky.homes[0].shift = 5;
  EXPECT_EQ(best(sky.homes[0].tile), 15);
  // Far from his home the shift changes nothing.
  EXPECT_EQ(best({500, 500}), 10);
}

TEST(Sky, knowsNeighboursByTheirNumbers) {
  auto sky = skyOf(4);
  int64_t now = 20000ll * day;
  auto all = sky.neighbours(now);
  EXPECT_GT(all.size(), 2250u);
  std::map<int, int> levels;
  for (auto& n : all) {
    levels[n.level / 10]++;
    auto same = sky.neighbour(n.pid, now);
    ASSERT_TRUE(same);
    EXPECT_EQ(same->tile, n.tile);
    // One tile to the left is still part of the same base.
    EXPECT_EQ(sky.neighbourAt({n.tile.x - 1, n.tile.y}, now)->pid, n.pid);
    EXPECT_FALSE(sky.neighbour(n.pid, n.leaves));  // somebody else lives there
    // A base placed there would reach back onto this one's tile.
    EXPECT_FALSE(sky.isFree({n.tile.x + 1, n.tile.y}, now));
  }
  auto late = std::ranges::find(all, Sky::lotsInArea, &Neighbour::lot);
  // A player's home on the spot makes this neighbour vanish, under his number as well as on the
  // map.
  sky.homes = {{late->tile}};  // a player was there before him
  EXPECT_FALSE(sky.neighbour(late->pid, now) || sky.neighbourAt(late->tile, now));
  sky.homes.clear();
  for (int stage : {0, 1, 2}) EXPECT_GT(levels[stage], 100);  // beginners and veterans never run out
  for (int pid : {0, -1, 100001, 999999, INT32_MAX, INT32_MIN}) EXPECT_FALSE(sky.neighbour(pid, now));
}

TEST(Sky, remembersWhatPlayersTouched) {
  auto sky = skyOf(1);
  int64_t now = 20000ll * day;
  auto aliens = sky.things({{500, 500}}, now);
  auto& victim = *std::ranges::find(aliens, Thing::Aliens, &Thing::kind);
  // As if the aliens were beaten now: the slot stays empty for 600 seconds.
  sky.spots[victim.slot] = {.next = now + 600, .until = victim.ends, .again = 1};
  // Looks by slot and in a wide region, because the successor appears on another tile.
  auto find = [&](int64_t time) -> std::optional<Thing> {
    for (auto& thing : sky.things({{500, 500}, 60, 60}, time))
      if (thing.slot == victim.slot) return thing;
    return {};
  };
  EXPECT_FALSE(find(now + 1));
  // Otherwise the victim's own time would have run out before the 600 seconds are over.
  if (victim.ends > now + 600) {
    auto next = find(now + 600);
    ASSERT_TRUE(next);
    EXPECT_NE(next->tile, victim.tile);
  }
}

TEST(Neighbours, areEachSomebody) {
  auto sky = skyOf(4);
  int64_t now = 20000ll * day;
  std::set<std::string> names;
  auto all = sky.neighbours(now);
  for (auto& n : all) {
    names.insert(nameOf(sky, n));
    EXPECT_LE(nameOf(sky, n).size(), 20u);
  }
  // A set drops duplicates, so equal sizes mean that no two share a name.
  EXPECT_EQ(names.size(), all.size());
}
