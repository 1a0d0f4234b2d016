/*
 * Keeps the past fights of alliances and hands them out in pages. For a fight, remember builds one
 * record and puts a copy into the attacker's and the defender's alliance; the request handler
 * reads the list of the player's own alliance from its end. New fights go to the back, and both
 * the trimming and the paging rely on that order.
 */
#include "gen/protocol/allianceWork.h"
#include "gen/texts/alliance.h"
#include "server/Alliances.h"
#include "server/Fights.h"
#include "server/Rules.h"

namespace server {

/// Which fights alliances remember.

static GBattlePlayerInfo infoOf(const World& world, int pid) {
  int id = allianceOf(world, pid);
  return {.strGangNickName = id ? alliance(world, id).tag : "", .strPName = nameOf(world, pid)};
}

void remember(World& world, int attacker, int defender, bool won) {
  constexpr size_t most = 100;
  int ours = allianceOf(world, attacker), theirs = allianceOf(world, defender);
  GBattleHistoryInfo fight{.bAttackWin = won,
                           .nType = TroopOutType_Player,
                           .nTime = int32_t(world.now()),
                           .nDefGangId = theirs,
                           .nAttackGangId = ours,
                           .defInfo = infoOf(world, defender),
                           .attckInfo = infoOf(world, attacker)};
  // The set keeps a fight within one alliance from being stored there twice.
  for (int id : std::set{ours, theirs}) {
    if (!hasPlayers(world, id)) continue;
    change(world, id, [&](Alliance& all) {
      all.fights.push_back(fight);
      // The oldest fight stands at the front, so the 101st pushes out the first.
      if (all.fights.size() > most) all.fights.erase(all.fights.begin());
      // The note is for the defender's alliance alone, and only if the attacker won.
      if (id != theirs || !won) return;
      auto& [tag, name] = fight.attckInfo;
      Tile tile = personOf(world, defender).value_or(Person()).tile;
      all.note(Alliance::Robbed,
               texts::alliance::wasRobbed(fight.defInfo.strPName, tile.x, tile.y,
                                          (tag.empty() ? "" : "[" + tag + "]") + name),
               world.now());
    });
  }
}

static const Rules rules{
    answers([](Player& player, const CSGetGBattleHistoryInfoReq& request) {
      constexpr int most = 20;
      int id = player.basic().nGangID;
      if (!id) return HasNoAlliance;
      if (request.nSkip < 0 || request.nCnt < 1 || request.nCnt > most) return InputOutOfRange;
      auto& fights = alliance(player.world, id).fights;
      SCGetGBattleHistoryInfoResp page;
      // Newest first: with 100 fights, nSkip 20 and nCnt 10, i runs from 79 down to 70. The index
      // is signed, so an nSkip past the end makes it negative and the page stays empty.
      for (auto i = std::ssize(fights) - 1 - request.nSkip;
           i >= 0 && std::ssize(page.retInfo.historyInfo) < request.nCnt; i--)
        page.retInfo.historyInfo.push_back(fights[size_t(i)]);
      player.say(page);
      return Fine;
    }),
};

}  // namespace server
