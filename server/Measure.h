#pragma once
#include "server/World.h"

namespace server {

/// What players can do to one another without end has a measure, and all of them stand here.
enum class Act {
  Speak = 1,  // in chats, to somebody, on message boards
  Join = 3,   // an alliance, or found one
};
struct Measure {
  int64_t pause;   // seconds that each one needs
  int64_t inARow;  // so many may come at once
};
constexpr Measure measureOf(Act act) { return act == Act::Speak ? Measure{2, 5} : Measure{600, 10}; }

/// False when there was too much of it lately.
bool measured(Player&, Act);

// Mail has its own: makeRoomFor in rules/mail.cpp, and one open invitation of each alliance in rules/alliancesJoin.cpp.
constexpr ptrdiff_t postsOfMembers = 80, postsOfVisitors = 20;  // on a message board: neither pushes out the others'
constexpr int mostLines = 5;                                    // of what somebody says

// New players from one address. Friends may share one, and a machine may ask for ever: the others find room too.
constexpr int64_t arrivalSeconds = 150;
constexpr int mostArrivals = 10;   // in so many seconds
constexpr int alwaysFromOne = 20;  // Bases that an address may have in a small world; in a large one, half of them

// Connections
constexpr double strangerSeconds = 10;  // whoever has not logged in by then goes
constexpr size_t mostStrangers = 64;    // at once; the one who came first goes first

}  // namespace server
