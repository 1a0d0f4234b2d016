/*
 * Runs a wishing well that turns a free or paid wish into a resource, times a random multiple.
 * Wishes holds the day's counters, which a new day resets. Wishes left, amounts and prices are
 * derived from them and the building's row, and the request checks against these derived numbers
 * but writes only the counters.
 */
#include "common/Deeds.h"
#include "common/Gathering.h"
#include "gen/protocol/items.h"
#include "server/Buildings.h"
#include "server/Parameters.h"
#include "server/Rewards.h"
#include "server/Rules.h"

namespace server {

namespace {

struct Wishes {
  static constexpr auto name = "wishes";
  int free = 0, paid = 0;  // made today
  void fields(Fields& f) { f("free", free), f("paid", paid); }
};

// Tickets 1 to 70 give 1, 71 to 90 give 2, 91 to 98 give 5, and 99 and 100 give 10.
int multiple(Random& random) {
  int ticket = random.whole(1, 100);
  return ticket <= 70 ? 1 : ticket <= 90 ? 2 : ticket <= 98 ? 5 : 10;
}

}  // namespace

static const Rules rules{
    begins("wishes",
           [](Player& player) {
             // The vector gets its full length here, because derives and the request index it
             // without growing it.
             player.data.stData.stWishingWellIInfo.vWishingWellItemBaseInfo.resize(GAME_RESOURCE_TYPE_RMB);
           }),
    days([](Player& player) { player.own<Wishes>() = {}; }),
    derives([](Player& player) {
      auto& well = player.data.stData.stWishingWellIInfo;
      auto& made = player.own<Wishes>();
      auto* row = buildings::row(AirdropPlatform, player.levelAt(AirdropPlace));
      if (!row) return;
      well.wishingWellUseInfo.nFreeWishNums = std::max(0, row->building_para6 - made.free);
      // Free wishes use up the daily limit: with 3 free and a limit of 10, 7 remain to be paid
      // for.
      well.wishingWellUseInfo.nShopingWishNums =
          std::max(0, parameter(PaidWishesADay) - row->building_para6 - made.paid);
      // Indexed by resource, so 0 takes building_para4; the loop below must not run past these
      // four.
      int amounts[] = {row->building_para4, row->building_para1, row->building_para2, row->building_para3};
      for (int resource = 0; resource < GAME_RESOURCE_TYPE_RMB; resource++)
        well.vWishingWellItemBaseInfo[resource] = {amounts[resource],
                                                   parameter(FirstWishPrice) + made.paid * parameter(WishPriceStep)};
    }),

    answers([](Player& player, const CSWishingWellReq& request) {
      auto& well = player.data.stData.stWishingWellIInfo;
      int resource = request.nType;
      if (resource < 0 || resource >= GAME_RESOURCE_TYPE_RMB || player.baseLevel() < fleets::levelFor(resource))
        return BadResource;
      if (!player.levelAt(AirdropPlace)) return NotNow;
      auto& [amount, price] = well.vWishingWellItemBaseInfo[resource];
      // Free wishes go first. A paid one is counted only after payCredits succeeds, so a refusal
      // leaves the counter alone.
      if (well.wishingWellUseInfo.nFreeWishNums) player.own<Wishes>().free++;
      else if (!well.wishingWellUseInfo.nShopingWishNums) return NotNow;
      else if (auto refusal = player.payCredits(price)) return refusal;
      else player.own<Wishes>().paid++;
      int times = multiple(player.world.random());
      player.gain(resource, int64_t(amount) * times);
      player.did(Deed::Wished, resource);
      player.say(SCWishingWellResp{.nOk = 1, .nRewardType = resource, .nValue = amount * times, .nMultiple = times});
      return Fine;
    }),
};

}  // namespace server
