#include "server/Buildings.h"
#include "server/Fleets.h"
#include "server/Rules.h"

namespace server {

/// Quests on the star map are offered once players can open it: until the client has its screens, nobody is asked for
/// what he cannot do.
static constexpr bool isOpen = false;

static const Rules rules{[](RuleBook& book) {
  if (!isOpen) return;
  measures(4, [](const Player& player, int) { return deeds(player, Deed::WonAttack); })(book);
  measures(7, [](const Player& player, int) { return deeds(player, Deed::HeldBase); })(book);
  measures(8, [](const Player& player, int) { return int64_t(player.own<Fleets>().winsFrom(1)); })(book);
  measures(9, [](const Player& player, int level) { return int64_t(player.own<Fleets>().winsFrom(level)); })(book);
  measures(14, [](const Player& player, int mine) {
    return isMine(mine) ? deeds(player, Deed::Gathered, resourceOf(mine)) : 0;
  })(book);
}};

}  // namespace server
