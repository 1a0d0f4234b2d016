#include "server/Rules.h"

static const Rules rules{
    answers([](Player& player, const CSServerListReq&) {
      auto& basic = player.basic();
      int country = basic.country.size() == 2 ? basic.country[0] << 8 | basic.country[1] : 0;
      player.say(SCServerListResp{.stList = {.nMyID = 1, .vItem = {{.ID = 1, .sName = "Galaxy [1]", .nCountry = country}}}});
      return Fine;
    }),
    answers([](Player& player, const CSPlayerLoginEndReq&) {
      for (auto& push : RuleBook::all().entered) push(player);
      player.say(SCPlayerLoginEndResp{.nOk = 1});
      return Fine;
    }),
};
