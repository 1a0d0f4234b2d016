/*
 * Three countdowns drive what happens without a request. NewDay and Upkeep begin with the player,
 * and each starts its successor when it ends. Energy runs only while some is missing: deriving the
 * player's state starts it, and its end adds one.
 */
#include "common/Upkeep.h"
#include "gen/protocol/player.h"
#include "gen/tables/ship_ship.h"
#include "server/Buildings.h"
#include "server/Parameters.h"
#include "server/Prices.h"
#include "server/Rules.h"

namespace server {

/// What happens by itself: days begin, energy comes back, fleets use electricity.

namespace {
struct Fed {
  static constexpr auto name = "fed";
  int64_t made = -1;  // of electricity, when the fleet was fed last; -1: it never was
  void fields(Fields& f) { f("made", made); }
};
}  // namespace

// Reaches to the next multiple of a day. Exactly on the boundary it is a whole day, never 0.
static void startDay(Player& player) { player.start(NewDay, 0, day - player.now() % day); }

/// The fleet is fed from what lies outside the depot, and gets nothing of plants that stand still.
static void payUpkeep(Player& player) {
  // The new total is stored as the old one is read, so that the next hour counts only what was
  // made since.
  int64_t made = madeSoFar(player, GAME_RESOURCE_TYPE_ELEC), before = std::exchange(player.own<Fed>().made, made);
  // The first feeding has nothing to compare with and counts no income; nor does a total that has
  // fallen.
  int64_t income = before < 0 ? 0 : std::max<int64_t>(0, made - before);
  int64_t upkeep = 0;
  for (auto& force : player.data.stData.stForce.vForce)
    if (auto* ship = tables::ship_ship.find(force.nExlID)) upkeep += int64_t(ship->upkeep) * force.nAlive;
  upkeep = upkeepOf(upkeep, player.basic().nElecConsumption, income);
  Amounts price{};
  // With 300 unprotected and an upkeep of 500, 300 are taken and the rest is not noted as a debt.
  price[GAME_RESOURCE_TYPE_ELEC] = std::clamp<int64_t>(unprotected(player, GAME_RESOURCE_TYPE_ELEC), 0, upkeep);
  takeUnasked(player, price);
}

static const Rules rules{
    begins("time",
           [](Player& player) {
             startDay(player);
             player.start(Upkeep, 0, hour);
           }),
    ends(NewDay,
         [](Player& player, const Countdown& ended) {
           player.stop(ended.id);
           for (auto& begin : RuleBook::all().days) begin(player);
           startDay(player);
         }),
    shows([](const Player& player, SCUserData& data) {
      data.stData.stDaily.nFlushTime = int32_t(day - player.now() % day);
    }),

    ends(Upkeep,
         [](Player& player, const Countdown& ended) {
           player.stop(ended.id);
           payUpkeep(player);
           player.start(Upkeep, 0, hour);
         }),

    derives([](Player& player) {
      auto& basic = player.basic();
      // The effect counts in thousandths: 600 seconds with an effect of 200 become 500. A
      // countdown that runs already is kept, or each derivation would begin it anew.
      if (basic.nTili < basic.nTiliMax && !player.countdown(Energy, 0))
        player.start(Energy, 0, int64_t(parameter(EnergySeconds)) * 1000 / (1000 + player.effect(EnergyRecovery)));
    }),
    ends(Energy,
         [](Player& player, const Countdown& ended) {
           player.stop(ended.id);
           auto& basic = player.basic();
           // Asked again, because the energy may be full by now and must not pass its limit here.
           if (basic.nTili < basic.nTiliMax) basic.nTili++;
         }),
};

}  // namespace server
