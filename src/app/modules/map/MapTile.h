#pragma once
#include <optional>

#include "common/Tile.h"

/// The base may move near the alliance's leader without an item: his base, and the place that is offered.
struct MoveNear {
  TilePos leader, place;
};

inline constexpr int wormholeType = 5;  // of map_resource_data, after the resources

/// How the star map is entered.
struct MapEntry {
  std::optional<TilePos> mainPos;    // none: the player's base
  bool clickPos = false;             // the tile's menu opens at once
  std::optional<MoveNear> moveNear;  // that place is offered at once
};

/// What the map knows about a tile that something stands on.
struct MapTile {
  enum class Kind { empty, resource, wormhole, base, monster };
  enum class Occupant { none, other, ally, newAlly, self };  // newAlly: came while the point was seen
  Kind resType = Kind::empty;
  Occupant tileType = Occupant::none;
  int nPos = 0;       // of the tile that the object is anchored to
  int resPng = 0;     // resource type of a resource point
  int localData = 0;  // its row of map_resource_data, or of map_monster_map_monster
  struct Detail {     // as the server last told, counted on since
    double resCount = 0, timeLeft = 0, nAllLeft = 0, nResBegin = 0, nResMined = 0, nYijiLeft = 0;
  };
  std::optional<Detail> detail;
};

/// A march that an item recalls or speeds up.
struct MarchLine {
  int troop = 0, line = 0, rally = 0;  // rally: a member on the way to it
  bool outbound = true;
};
MarchLine lineOf(const struct OwnTroop&);  // in MarchWay.cpp
