#include "server/Measure.h"

namespace server {

namespace {
struct Measured {
  static constexpr auto name = "measured";
  std::map<int, int64_t> until;  // Unix time until which each act is used up
  void fields(Fields& f) { f("until", until); }
};
}  // namespace

static bool fits(Measured& measured, Act act, int64_t now) {
  auto [pause, inARow] = measureOf(act);
  auto& until = measured.until[int(act)];
  if (std::max(until, now) + pause > now + inARow * pause) return false;
  until = std::max(until, now) + pause;
  return true;
}

bool measured(Player& player, Act act) { return fits(player.own<Measured>(), act, player.now()); }

}  // namespace server
