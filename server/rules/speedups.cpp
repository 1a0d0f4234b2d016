#include "common/Alliances.h"
#include "gen/protocol/buildings.h"
#include "gen/tables/items_Item.h"
#include "server/Buildings.h"
#include "server/Parameters.h"
#include "server/Prices.h"
#include "server/Rules.h"

namespace server {

/// Whether an item may shorten what a countdown does. 21 shortens everything.
static bool fits(const Countdown& work, int itemKind) {
  switch (work.kind) {
    case Upgrade:
    case Rescue: return itemKind == 21 || itemKind == 22;
    case Repair: return itemKind == 21 || itemKind == 23;
    case Research: return itemKind == 21 || itemKind == 24;
    case Train: return itemKind == 21 || itemKind == 25 || itemKind == 26;
    default: return false;
  }
}

static const Rules rules{
    answers([](Player& player, const CSUseSpeedToolReq& request) {
      auto* work = player.countdown(request.nCDID);
      auto* item = tables::items_Item.find(request.nItemID);
      if (!work || work->over) return NoSuchCountdown;
      if (!item || !fits(*work, item->item_paratype) || item->para_changenum < 1) return NoSpeedUp;
      if (request.nCnt < 1) return InputOutOfRange;
      if (player.items(item->id) < request.nCnt) return NoItem;
      int64_t left = work->end() - player.now();
      int64_t count = std::min<int64_t>(request.nCnt,
                                        (left + item->para_changenum - 1) / item->para_changenum);  // no more than help
      if (auto refusal = player.takeItem(item->id, count)) return refusal;
      player.speedUp(*work, count * item->para_changenum);
      player.say(SCUseSpeedToolResp{.nOK = 1});
      return Fine;
    }),
    answers([](Player& player, const CSUseGoldspeedToolReq& request) {
      auto* work = player.countdown(request.nCDID);
      if (!work || work->over) return NoSuchCountdown;
      if (!fits(*work, 21) && work->kind != Donation) return NoSpeedUp;
      int64_t left = work->end() - player.now();
      bool free = work->kind == Upgrade && player.levelAt(work->pos) && left <= parameter(FreeSeconds);
      int64_t price = work->kind == Donation ? alliances::priceOfPause(left) : prices::toSkip(double(left));
      if (auto refusal = player.payCredits(free ? 0 : price)) return refusal;
      player.speedUp(*work, left);
      player.say(SCUseGoldspeedToolResp{.nOk = 1});
      return Fine;
    }),
};

}  // namespace server
