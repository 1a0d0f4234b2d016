#include <set>

#include "common/battle/Battle.h"
#include "common/Deeds.h"
#include "gen/protocol/battle.h"
#include "gen/protocol/player.h"
#include "gen/tables/dungeon_dungeon.h"
#include "server/Doable.h"
#include "server/Fleets.h"
#include "server/Mail.h"
#include "server/Rewards.h"
#include "server/Rules.h"

namespace server {

namespace {

/// The battle that the player's client shows. It has been fought and paid for since it was opened, so whatever becomes
/// of the client, nothing is lost. Until it is reported, the outcome is told as often as the client asks.
struct Campaign {
  static constexpr auto name = "campaign";
  Formation fleet;  // empty: none is shown
  DunResultInfo outcome;
  void fields(Fields& f) { f("fleet", fleet), f("outcome", outcome); }
};

/// Where somebody has found more than resources today. Before midnight there is no more: on some planets lies more
/// Energy than a visit takes.
struct Searched {
  static constexpr auto name = "searched levels";
  std::set<int> today;
  void fields(Fields& f) { f("today", today); }
};

/// Planets can be visited again, all else is fought once.
Refusal check(const Player& player, const tables::dungeon_dungeonRow& level) {
  int current = player.data.stData.stDun.nCurDunID;
  if (level.id > current || (level.id < current && !level.Starshow)) return NotNow;
  return player.data.stData.stBasic.nTili < level.Energy_cost ? NoEnergy : Fine;
}

/// The first of the next chapter after the last of one. Whoever has won them all stands behind the last.
int next(int level) {
  int chapter = level / 100 * 100 + 101;
  return !tables::dungeon_dungeon.find(level + 1) && tables::dungeon_dungeon.find(chapter) ? chapter : level + 1;
}

/// Whoever has won a nebula gets a letter, which tells where the story goes on.
void congratulate(Player& player, int level) {
  if (tables::dungeon_dungeon.find(level + 1)) return;
  int chapter = level / 100 % 100;
  sendLetter(player, SystemLetter(int(SystemLetter::NebulaWon) + chapter - 1));
}

Gains reward(Player& player, const tables::dungeon_dungeonRow& level) {
  auto gains = filled({{GAME_RESOURCE_TYPE_CRYSTAL, level._drop_crystal},
                       {GAME_RESOURCE_TYPE_ELEC, level._drop_elec},
                       {GAME_RESOURCE_TYPE_GAS, level._drop_gas},
                       {GAME_RESOURCE_TYPE_ANTIMASTER, level._drop_antimatter}});
  if (!player.own<Searched>().today.insert(level.id).second) return gains;
  auto loot = draw(player.world, level.LogicDropID);
  gains.insert(gains.end(), loot.begin(), loot.end());
  return gains;
}

/// Says how much of the fleet has fallen, in per cent: at least one when any ship has.
int countLosses(Player& player, int64_t sent, const battle::Battle& battle) {
  auto losses = battle::losses(battle);
  for (auto& [id, count] : losses.damaged) {
    player.force(id).nAlive -= count;
    player.force(id).nInjured += count;
  }
  int64_t lost = count(losses.fallen);
  return lost ? int(std::max<int64_t>(1, 100 * lost / sent)) : 0;
}

/// By the rules that the client shows it by, and with the same chance: both come to the same end.
Refusal fight(Player& player, int id, const Formation& fleet) {
  auto* level = tables::dungeon_dungeon.find(id);
  if (!level) return NoSuchLevel;
  if (auto refusal = check(player, *level)) return refusal;
  Ships ships;
  if (auto refusal = readFleet(player, fleet, ships)) return refusal;
  if (ships.size() > battle::slots) return BadInput;
  player.basic().nTili -= level->Energy_cost;

  auto battle = battle::campaign(player.pid, fleet, id, player.basic().nFMUnitLimit);
  battle.playOut();
  DunResultInfo outcome{
      .nDunID = id, .nLoss = countLosses(player, count(ships), battle), .nSrvWin = battle.isWin(battle::Side::enemy)};
  for (int slot = 1; slot <= battle::slots; slot++)
    if (auto* enemy = battle.findTargetByPos(battle::Side::enemy, slot)) outcome.nEnemyNum += enemy->count;
  player.own<LostLevel>().id = outcome.nSrvWin ? 0 : id;
  player.did(outcome.nSrvWin ? Deed::WonBattle : Deed::LostBattle, 0);
  if (outcome.nSrvWin) {
    auto gains = reward(player, *level);
    give(player, gains);
    for (auto& gain : gains) outcome.stReword.vReward.push_back({gain.nItemID, gain.nCnt});
    auto& current = player.data.stData.stDun.nCurDunID;
    if (id == current) {
      current = next(id);
      congratulate(player, id);
    }
  }
  player.own<Campaign>() = {fleet, outcome};
  return Fine;
}

}  // namespace

static const Rules rules{
    days([](Player& player) { player.own<Searched>() = {}; }),
    // Whoever begins anew has no scene any more that would show what the last one came to.
    enters([](Player& player) { player.own<Campaign>() = {}; }),
    answers([](Player& player, const CSOpenDungeonReq& request) {
      if (auto refusal = fight(player, request.nDunID, request.stFM)) return refusal;
      player.say(SCOpenDungeonResp{.stResult = player.own<Campaign>().outcome});
      return Fine;
    }),
    answers([](Player& player, const CSDunResultReq& request) {
      auto& shown = player.own<Campaign>();
      // Another one than is shown: the request that opened it got lost with the connection.
      if (shown.fleet != request.stFM || shown.outcome.nDunID != request.nDunID)
        if (auto refusal = fight(player, request.nDunID, request.stFM)) return refusal;
      player.say(SCDunResultResp{.stResult = shown.outcome});
      return Fine;
    }),
    answers([](Player& player, const CSReportDunResultReq& request) {
      auto& shown = player.own<Campaign>();
      // A client of another version may know other enemies, and take the next level for open.
      if (request.bWin && player.data.stData.stDun.nCurDunID <= request.nDunID)
        player.note(PlayInfoChange_CurDunID, 0, player.data.stData.stDun.nCurDunID);
      if (shown.outcome.nDunID == request.nDunID) shown = {};
      player.say(SCReportDunResultResp{.nOK = 1});
      return Fine;
    }),
};

}  // namespace server
