/*
 * Ties quest kinds to the functions that measure a player's progress in them: some read deed
 * counts, others ask Fleets for its wins.
 */
#include "server/Buildings.h"
#include "server/Fleets.h"
#include "server/Rules.h"

namespace server {

/// What quests count on the star map.
static const Rules rules{
    measures(quests::WinAttacks, [](const Player& player, int) { return deeds(player, Deed::WonAttack); }),
    measures(quests::HoldBase, [](const Player& player, int) { return deeds(player, Deed::HeldBase); }),
    measures(quests::HuntAny, [](const Player& player, int) { return int64_t(player.own<Fleets>().winsFrom(1)); }),
    measures(quests::Hunt,
             [](const Player& player, int level) { return int64_t(player.own<Fleets>().winsFrom(level)); }),
    measures(quests::Gather,
             [](const Player& player, int mine) {
               // A number that is no mine counts as 0 and never reaches resourceOf.
               return isMine(mine) ? deeds(player, Deed::Gathered, resourceOf(mine)) : 0;
             }),
};

}  // namespace server
