#include "server/Buildings.h"
#include "server/Fights.h"
#include "server/Rules.h"

namespace server {

/// Who is attacked knows it before. How much he knows grows with his Radar Station.

void warn(const Player& target, const Flight& flight, const BattleIngSide& attacker, const Ships& ships) {
  enum Radar { Warns = 1, Who = 3, HowMany = 12, WhichShips = 18 };
  int radar = target.bestLevel(RadarStation);
  if (radar < Warns) return;
  auto& basic = target.basic();
  BattleIngItem attack{._id = flight.id,
                       .nType = TroopOutType_Player,
                       .nStartTime = int32_t(flight.begun),
                       .nEndTime = int32_t(flight.ends),
                       .apid = radar >= Who ? attacker.pid : 0,
                       .dpid = target.pid,
                       .stAttk = radar >= Who ? attacker : BattleIngSide{.strName = "Unknown fleet", .nIconID = 1},
                       .stDef = {.pid = target.pid,
                                 .nGangId = basic.nGangID,
                                 .nBasePos = basic.nBasePos,
                                 .strName = basic.strName,
                                 .nLevel = target.baseLevel(),
                                 .nIconID = basic.nIconID}};
  std::vector<SAttUint> units;
  if (radar >= WhichShips)
    for (auto& [id, number] : ships) units.push_back({number, id});
  else if (radar >= HowMany && !ships.empty()) units = {{int32_t(count(ships)), ships.begin()->first}};  // of some kind
  if (!units.empty()) attack.vAttInfo = {{.stShipInfo = {.vAttInfo = units}}};
  target.say(SCBatIngListResp{.bPlayer = 1, .stInfo = {.vBattle = {attack}}});
}

void warn(const Player& attacker, const March& march) {
  auto* target = std::as_const(attacker.world).find(march.target);
  if (!target) return;
  auto& basic = attacker.basic();
  warn(*target, march.flight,
       {.pid = attacker.pid,
        .nGangId = basic.nGangID,
        .nBasePos = basic.nBasePos,
        .strName = basic.strName,
        .nLevel = attacker.baseLevel(),
        .nIconID = basic.nIconID},
       shipsOf(troopOf(attacker, march)));
}

void warnNoMore(const Player& target, const Flight& flight) { target.note(BattleIngInfo_DEL, flight.id, 0); }

static const Rules rules{
    enters([](Player& player) {
      warnOfRaid(player);
      for (auto& other : player.world.players())
        for (auto& march : other.own<Fleets>().marches)
          if (march.target == player.pid && march.task == Task::FightBase && !march.flight.back) warn(other, march);
    }),
};

}  // namespace server
