/*
 * Two requests shorten a countdown, one with items and one with credits. Both look the countdown
 * up, check that its kind allows it, take the payment and only then speed it up, so a refusal
 * leaves it as it was.
 */
#include "common/Alliances.h"
#include "common/Items.h"
#include "gen/protocol/buildings.h"
#include "gen/tables/items_Item.h"
#include "server/Buildings.h"
#include "server/Parameters.h"
#include "server/Prices.h"
#include "server/Rules.h"

namespace server {

/// Whether an item may shorten what a countdown does.
static bool fits(const Countdown& work, int item) {
  // A Donation falls to the default and takes no item; only the request with credits lets it in.
  bool any = item == items::AnySpeedUp;
  switch (work.kind) {
    case Upgrade:
    case Rescue: return any || item == items::BuildingSpeedUp;
    case Repair: return any || item == items::RepairSpeedUp;
    case Research: return any || item == items::ResearchSpeedUp;
    case Train: return any || item == items::ShipSpeedUp || item == items::TrapSpeedUp;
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
      // Rounded up, so that the last item may be used in part: with 250 seconds left and 60 an
      // item, 10 asked become 5, while 3 asked stay 3.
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
      // Asked with AnySpeedUp, fits tests nothing but the kind of work.
      if (!fits(*work, items::AnySpeedUp) && work->kind != Donation) return NoSpeedUp;
      int64_t left = work->end() - player.now();
      // With 300 seconds left, the client's number counts as 299 or 300, whatever it sends.
      int64_t read = std::clamp<int64_t>(request.nLeftTime, left - 1, left);  // he saw no more than whole seconds
      // A first construction, where the level is still 0, is not free.
      bool free = work->kind == Upgrade && player.levelAt(work->pos) && read <= parameter(FreeSeconds);
      int64_t price = work->kind == Donation ? alliances::priceOfPause(read) : prices::toSkip(double(read));
      if (auto refusal = player.payCredits(free ? 0 : price)) return refusal;
      // Price and freedom follow what he read, but the whole rest is skipped.
      player.speedUp(*work, left);
      player.say(SCUseGoldspeedToolResp{.nOk = 1});
      return Fine;
    }),
};

}  // namespace server
