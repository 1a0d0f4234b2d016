#include "server/Places.h"
#include "common/Parameters.h"

#include "gen/Tables.h"
#include "server/Rules.h"
#include "server/StarMap.h"

namespace server {

static constexpr int relocationItem = 14001, priceRow = 28;

bool isFree(const World& world, int position) {
  return position >= 0 && sky(world).isFree(Tile(position), world.now());
}

int freePlace(World& world) {
  auto& areas = tables::map_born_Sheet1;
  for (;;) {  // a third of the map is free
    auto& area = *std::next(areas.begin(), world.random().whole(0, int(areas.size()) - 1));
    Tile tile(world.random().whole(area.Xmin, area.Xmax), world.random().whole(area.Ymin, area.Ymax));
    if (isFree(world, tile.position())) return tile.position();
  }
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
