// What all battles of the campaign cost when the rules fight them alone.
#include "bench/Bench.h"
#include "common/battle/Battle.h"
#include "engine/core/Files.h"
#include "gen/protocol/player.h"
#include "gen/tables/dungeon_dungeon.h"

// The program succeeds only if the time keeps to its limit and isWin(enemy) held at least once, as
// && binds tighter than ?:.
int main() {
  files().setRoots({}, ".");
  Formation fleet{{{90000031, 4000}, {90000032, 4000}, {90000033, 4000}, {90000034, 4000}}};
  std::vector<double> times;
  int won = 0;
  for (int run = 0; run < 20; run++) {
    double start = threadSeconds();
    for (auto& level : tables::dungeon_dungeon) {
      auto battle = battle::campaign(run, fleet, level.id, 16000);
      battle.playOut();
      won += battle.isWin(battle::Side::enemy);
    }
    // One entry covers the whole campaign; of the 20, quiet() takes the third smallest.
    times.push_back(threadSeconds() - start);
  }
  return keeps("all battles", quiet(times), 1.2) && won ? 0 : 1;
}
