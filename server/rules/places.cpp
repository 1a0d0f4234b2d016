#include "server/Places.h"
#include "common/Parameters.h"

#include "gen/Tables.h"
#include "server/Rules.h"

namespace server {

static constexpr int mapSize = 1000, baseSize = 2, room = 5;
static constexpr int relocationItem = 14001, priceRow = 28;

/// Whether no base stands closer than so many tiles.
static bool isClear(const World& world, int x, int y, int distance) {
  return std::ranges::none_of(world.players(), [&](auto& player) {
    int base = player.basic().nBasePos;
    return std::abs(base / 10000 - x) < distance && std::abs(base % 10000 - y) < distance;
  });
}

bool isFree(const World& world, int position) {
  int x = position / 10000, y = position % 10000;
  return position >= 0 && x > 0 && y > 0 && x < mapSize && y < mapSize && isClear(world, x, y, baseSize);
}

int freePlace(World& world) {
  int x = 0, y = 0;
  for (auto& area : tables::map_born_Sheet1)
    for (int tries = 0; tries < 20; tries++) {
      x = world.random().whole(area.Xmin, area.Xmax), y = world.random().whole(area.Ymin, area.Ymax);
      if (isClear(world, x, y, room)) return x * 10000 + y;
    }
  return x * 10000 + y;
}

Refusal moveBase(Player& player, int position) {
  if (!isFree(player.world, position)) return BadPosition;
  if (!player.data.stData.stTroop.vTroop.empty()) return NotNow;  // fleets would not find home
  player.basic().nBasePos = position;
  player.say(SCMoveCityResp{.nOK = 1, .nPos = position});
  return Fine;
}

static const Rules rules{
    answers([](Player& player, const CSMoveCityReq& request) {
      if (request.bGang) return NotNow;  // nobody leads an alliance here yet
      if (auto refusal = player.items(relocationItem) ? player.takeItem(relocationItem, 1)
                                                      : player.payCredits(utils::getParaValue(priceRow)))
        return refusal;
      return moveBase(player, request.nPos);
    }),
};

}  // namespace server
