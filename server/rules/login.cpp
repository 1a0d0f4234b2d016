/*
 * Runs every enter rule when a login ends, and only then sends the confirmation.
 */
#include "gen/protocol/session.h"
#include "server/Rules.h"

namespace server {

static const Rules rules{
    answers([](Player& player, const CSPlayerLoginEndReq&) {
      for (auto& enter : RuleBook::all().enters) enter(player);
      player.say(SCPlayerLoginEndResp{.nOk = 1});
      return Fine;
    }),
};

}  // namespace server
