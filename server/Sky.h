#pragma once
#include <map>
#include <optional>
#include <vector>

#include "common/Tile.h"
#include "server/Fields.h"

namespace server {

using Tile = TilePos;
double distance(Tile, Tile);  // as the crow flies

/// A stretch of the map as a screen shows it: narrow and high, while the map lies on its corner.
struct Region {
  Tile middle;
  double across = 15, along = 50;  // what a client keeps: at most so far in dx - dy, and in dx + dy
  bool holds(Tile t) const {
    int dx = t.x - middle.x, dy = t.y - middle.y;
    return std::abs(dx - dy) <= across && std::abs(dx + dy) <= along;
  }
};

/// What stands on the map beside bases.
struct Thing {
  enum Kind { Resource, Aliens, Wormhole };
  Kind kind = Resource;
  int id = 0;  // row of map_resource_data, or of map_monster_map_monster
  Tile tile;
  int slot = 0;
  int64_t ends = 0;     // Unix time: then it is gone,
  int64_t renews = 0;   // and then the slot holds something new in any case
  bool beaten = false;  // there only because clients still show the fight
  bool covers(Tile t) const { return kind == Wormhole ? tile.coversAsFour(t) : tile == t; }
};

/// Somebody whom the server plays.
struct Neighbour {
  enum Day { Gathers, Hunts, Rests, Guards };  // what he does for four hours
  int pid = 0;
  Tile tile;                        // of his base
  int area = 0, lot = 0, zone = 0;  // zones are counted from the rim
  int64_t leaves = 0;               // Unix time: then somebody else lives there
  int level = 1;                    // of his base
  Day day = Rests;
  bool shielded = false;
};

/// What players have made of a slot. It counts before what the slot would hold by itself.
struct Spot {
  int position = 0, id = 0;  // what stands there
  int64_t gone = 0;          // Unix time: from then on nothing does,
  int64_t next = 0;          // until something new comes
  int64_t until = 0;         // then all this is forgotten
  int again = 0;             // how often something new has come already
  int left = 0;              // of a resource point that has been worked; 0: all of it
  int player = 0;            // whose fleet is there
  bool beaten = false;       // it is shown until it has gone, and no more
  void fields(Fields& f) {
    f("position", position), f("id", id), f("gone", gone), f("next", next), f("until", until), f("again", again);
    f("left", left), f("player", player), f("beaten", beaten);
  }
};

/// The star map as a function of its seed, place and time: the same question has the same answer, and nothing is kept
/// but what players have touched.
class Sky {
public:
  /// A player's base, and by how many levels some aliens around it are stronger, and some resource points richer.
  struct Home {
    Tile tile;
    int shift = 0, riches = 0;
  };
  static constexpr auto name = "sky";
  int seed = 0;
  std::map<int, Spot> spots;        // by slot
  mutable std::vector<Home> homes;  // not kept: told before anything is asked
  void fields(Fields& f) { f("seed", seed), f("spots", spots); }

  static constexpr int blockSide = 25, blocks = Tile::side / blockSide;  // tiles of a block, and blocks of the map
  static constexpr int areaSide = 50, areas = Tile::side / areaSide;     // bases are dealt to areas, things to blocks
  static constexpr int lotsInArea = 12;  // for bases. Neighbours are numbered by them, so it has to stay
  /// More of them, for loners of lower levels, who join nobody unless they are asked: so players find somebody to raid.
  /// They came when there were worlds already.
  static constexpr int lateLots = 2;
  /// So many rings of areas along the rim have no neighbours; newcomers begin in the next one.
  static constexpr int wild = 3;
  static int blockOf(Tile t) { return t.y / blockSide * blocks + t.x / blockSide; }
  static std::vector<int> blocksOf(const Region&);
  std::vector<Thing> things(int block, int64_t now) const;
  std::vector<Thing> things(const Region&, int64_t now) const;
  std::vector<Neighbour> neighbours(int block, int64_t now) const;
  std::vector<Neighbour> neighbours(const Region&, int64_t now) const;
  std::vector<Neighbour> neighbours(int64_t now) const;  // all of them
  std::optional<Thing> thingAt(Tile, int64_t now) const;
  std::optional<Thing> thingIn(int slot, int64_t now) const;
  std::optional<Neighbour> neighbourAt(Tile, int64_t now) const;
  std::optional<Neighbour> neighbour(int pid, int64_t now) const;  // none when he has left
  static Neighbour anyNeighbour(int pid);  // also one who has left: his area and lot, and nothing else
  std::optional<Thing> pointOf(const Neighbour&, int64_t now) const;  // where he gathers when he does
  /// For a base. Whoever moves may stand on tiles that he leaves.
  bool isFree(Tile, int64_t now, std::optional<Tile> leaving = {}) const;
  Tile birthplace(int64_t now) const;  // of the next player

  /// Chance, but always the same for the same values.
  template <class... T>
  uint64_t dice(T... values) const {
    uint64_t all = uint64_t(seed);
    ((all = mix(all ^ uint64_t(values))), ...);
    return all;
  }
  /// The same from 0 to 1.
  template <class... T>
  double share(T... values) const {
    return double(dice(values...) >> 11) / double(1ull << 53);
  }

private:
  static constexpr uint64_t mix(uint64_t x) {
    x += 0x9E3779B97F4A7C15;
    x = (x ^ (x >> 30)) * 0xBF58476D1CE4E5B9;
    x = (x ^ (x >> 27)) * 0x94D049BB133111EB;
    return x ^ (x >> 31);
  }
  struct Block;
  Block block(int number) const;
  std::optional<Thing> thing(const Block&, int index, int64_t now) const;
  std::vector<Tile> lots(int area) const;
  Neighbour neighbour(int area, int lot, Tile, int64_t now) const;
  bool isTaken(Tile, std::optional<Tile> leaving = {}) const;
};

}  // namespace server
