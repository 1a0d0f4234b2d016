#pragma once
#include "gen/tables/task_task.h"
#include "server/Player.h"

namespace server {

/// Of the campaign: where he was beaten last, until he has won there.
struct LostLevel {
  static constexpr auto name = "lost level";
  int id = 0;
  void fields(Fields& f) { f("id", id); }
};

/// What somebody finds now who lets himself be led to what a quest asks for.
enum class Way {
  Blocked,  // other work has to end first, or he would lose the fight
  TooDear,
  Open
};
Way wayTo(const Player&, const tables::task_taskRow& quest);

/// When the work in the base ends that a blocked quest waits for.
int64_t heldUpUntil(const Player&, const tables::task_taskRow& quest);

/// The dock that this quest wants to grow, when that only waits for a robot that comes soon; else 0.
int dockToGrow(const Player&, const tables::task_taskRow& quest);

int64_t traps(const Player&);  // of all kinds together
bool isWorn(const Player&);    // so much of the fleet is damaged that it should be repaired first

/// Whether any of it is left for him to do. Whoever has built, learned and filled everything is asked for no more.
bool isLeft(const Player&, Deed);

}  // namespace server
