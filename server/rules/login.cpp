#include "server/Rules.h"

namespace server {

static const Rules rules{
    answers([](Player& player, const CSServerListReq&) {
      auto& country = player.basic().country;
      int letters = country.size() == 2 ? country[0] << 8 | country[1] : 0;
      player.say(
          SCServerListResp{.stList = {.nMyID = 1, .vItem = {{.ID = 1, .sName = "Galaxy [1]", .nCountry = letters}}}});
      return Fine;
    }),
    answers([](Player& player, const CSPlayerLoginEndReq&) {
      for (auto& enter : RuleBook::all().enters) enter(player);
      player.say(SCPlayerLoginEndResp{.nOk = 1});
      return Fine;
    }),
};

}  // namespace server
