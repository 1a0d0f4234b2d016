#pragma once
#include <optional>
#include <set>

#include "common/Deeds.h"
#include "gen/tables/task_task.h"
#include "server/Player.h"

namespace server {

using Quest = tables::task_taskRow;

/// Where a player is with the quests.
struct Quests {
  static constexpr auto name = "quests";
  struct Open {
    int id = 0, value = 0, kind = 0;
    void fields(Fields& f) { f("id", id), f("value", value), f("kind", kind); }
  };
  std::vector<Open> open;  // as the client knows them
  std::set<int> rewarded;
  std::set<int> waiting;  // recommended ones that the line has passed, since nobody could go on with them
  std::map<std::string, int64_t> deeds;  // all that was ever done, by deed and what
  void fields(Fields& f) { f("open", open), f("rewarded", rewarded), f("waiting", waiting), f("deeds", deeds); }
  bool isOpen(int id) const { return std::ranges::find(open, id, &Open::id) != open.end(); }
};

/// How much of a quest's Y is done. Nothing for one of another version.
std::optional<int64_t> progress(const Player&, const Quest&);
bool reached(const Player&, int quest);

/// An older client has no words for a quest that its table lacks, and leads nowhere.
bool isKnownTo(const Player&, const Quest&);
/// The recommended quests that come next, in the order of their line: those that may wait while it leads on, and behind
/// them what is left to do when all of these wait.
std::vector<const Quest*> nextInLine(const Player&);
/// The one of these that is shown now, when `shown` was until now (0: none). Null when there is nothing left to do.
const Quest* choose(const Player&, const std::vector<const Quest*>& next, int shown);

}  // namespace server
