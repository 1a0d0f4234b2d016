#pragma once
#include "server/Fields.h"
#include "server/Spans.h"

namespace server {

/// What a countdown does. The client knows the first four by name; those from Hidden on it never hears of.
enum CountdownKind : int {
  Upgrade = CDFUN_TYPE_BLDLVUP,
  Train = CDFUN_TYPE_TRAIN,
  Research = CDFUN_TYPE_TECH,
  Repair = CDFUN_TYPE_REPAIR,
  FillStore,  // of a mine
  Boost,
  Buff,
  Robot,  // the second one is hired
  Fire,   // on the wall
  Rescue,
  AllianceResearch,
  Donation,  // the pause after one
  Hidden = 100,
  NewDay,
  Energy,
  Upkeep,
  Merchant,
  Offer,       // of a bundle in the store
  Arrival,     // of a fleet, where it flies, or the end of its work there
  FightShown,  // by the clients
  RaidPlanned,
  RaidArrives,
  WallMinute,
  TalkPause,     // of neighbours
  Letter,        // that one of them answers
  AllianceWork,  // what neighbours do for theirs; a world's countdown, by alliance
  Recruit,       // a neighbour comes to one of players
  Invited,       // a neighbour answers
  AllyHelps,
  AllyAsks,
  AllyTalk,
  GuestComes,
  GuestLeaves,
  RallyJoined,  // a world's countdown, as those that follow, by rally
  RallyLeaves,
  RallyArrives,
  AllyRally,    // neighbours begin one; by alliance
  SiegeOpens,   // these three are the world's as well
  SiegeBegins,  // where neighbours lead
  SiegeCloses,
  SiegeWave,
  GuestHome,
};

struct Countdown {
  int id = 0, kind = 0, pos = 0;  // pos: a building's place, or what the kind needs
  int what = 0;                   // what is made by it: an item, a ship
  int64_t start = 0;              // Unix time
  int seconds = 0;
  int askedHelp = 0;  // 1: the alliance may be asked, 2: it has been
  bool over = false;  // has run out, and waits for whoever deletes it
  int64_t end() const { return start + seconds; }
  bool operator==(const Countdown&) const = default;
  void fields(Fields& f) {
    f("id", id), f("kind", kind), f("pos", pos), f("what", what), f("start", start), f("seconds", seconds);
    f("askedHelp", askedHelp), f("over", over);
  }
};

}  // namespace server
