#include "server/Buildings.h"
#include "server/Fleets.h"
#include "server/Rules.h"

namespace server {

/// What quests count on the star map.
static const Rules rules{
    measures(4, [](const Player& player, int) { return deeds(player, Deed::WonAttack); }),
    measures(7, [](const Player& player, int) { return deeds(player, Deed::HeldBase); }),
    measures(8, [](const Player& player, int) { return int64_t(player.own<Fleets>().winsFrom(1)); }),
    measures(9, [](const Player& player, int level) { return int64_t(player.own<Fleets>().winsFrom(level)); }),
    measures(14, [](const Player& player,
                    int mine) { return isMine(mine) ? deeds(player, Deed::Gathered, resourceOf(mine)) : 0; }),
};

}  // namespace server
