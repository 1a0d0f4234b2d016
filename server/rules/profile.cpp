#include "server/Buildings.h"
#include "server/Power.h"
#include "server/Rules.h"

namespace server {

/// What players may know about themselves and about others.

static CommanderAttrItem line(int id, int64_t value) {
  return {.nExclID = id, .nValue = int32_t(std::clamp<int64_t>(value, INT32_MIN, INT32_MAX))};
}

/// Rows of characterInfo that everybody may see.
static std::vector<CommanderAttrItem> deedsOf(const Player& player) {
  auto might = power(player);
  int64_t won = deeds(player, Deed::WonAttack), held = deeds(player, Deed::HeldBase);
  return {line(6001, might.all()),
          line(6002, might.commander),
          line(6003, might.ships),
          line(6004, might.buildings),
          line(6005, might.research),
          line(6006, might.traps),
          line(6008, deeds(player, Deed::BeatAliens)),
          line(7001, won + held),
          line(7003, won),
          line(7005, held),
          line(7008, player.data.stData.stBasic.nKillEnemy),
          line(7010, deeds(player, Deed::RepairedShips))};
}

/// What speeds the player's own work up; a row's number is that of its effect.
static void addEffects(const Player& player, std::vector<CommanderAttrItem>& lines) {
  constexpr int fleetSize = 1001, lastOwn = 4999;
  for (auto& row : tables::characterInfo_characterInfo)
    if (row.id <= lastOwn)
      lines.push_back(
          line(row.id, row.id == fleetSize ? player.data.stData.stBasic.nFMUnitLimit : player.effect(row.id)));
}

static const Player* ownerOf(const World& world, const CSCheckCommanderInfoReq& request) {
  if (request.pid) return world.find(request.pid);
  for (auto& player : world.players())
    if (player.basic().nBasePos == request.nResPos) return &player;
  return nullptr;
}

static const Rules rules{
    answers([](Player& player, const CSCheckCommanderInfoReq& request) {
      auto* other = ownerOf(player.world, request);
      if (!other) return UnknownUser;
      auto& basic = other->data.stData.stBasic;
      auto& level = other->data.stData.stLevelup.vItem[LEVEUP_TYPE_LEVEL];
      auto lines = deedsOf(*other);
      if (other == &player) addEffects(player, lines);
      player.say(SCOtherCommanderInfoResp{.strName = basic.strName,
                                          .pid = other->pid,
                                          .nGangId = basic.nGangID,
                                          .nIconID = basic.nIconID,
                                          .nLevel = level.nLevel,
                                          .nExp = level.nValue,
                                          .nExpMax = level.nMax,
                                          .attrs = {.vAttr = std::move(lines)}});
      return Fine;
    }),
};

}  // namespace server
