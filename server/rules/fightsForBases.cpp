/*
 * Takes fleets through fights over bases and gathering points, against other players and against
 * neighbours, who have no Player behind them. aimAtBase checks the goal at the start, and
 * reachBase checks it again through obstacleAt before it picks the matching attack. Each fight
 * follows one path: build both fighters, let clash book the losses, then work out any loot, note
 * the deeds and send the reports. attack also turns the fleet back, while fightAtPoint leaves that
 * to its caller and returns who won.
 */
#include "common/Deeds.h"
#include "common/Gathering.h"
#include "common/Sums.h"
#include "gen/protocol/player.h"
#include "gen/texts/fleets.h"
#include "server/Alliances.h"
#include "server/Buildings.h"
#include "server/Fights.h"
#include "server/Mail.h"
#include "server/Parameters.h"
#include "server/Prices.h"
#include "server/Warnings.h"

namespace server {

/// Fleets attack bases, and fleets that gather.

/// A part of what lies open. But all who come within a day take together no more than the mines make in an hour: raids
/// pay, and the weak keep what they live on, however many are after them.
Amounts lootOf(const Player& player) {
  int64_t since = std::min(day, sinceRobbed(player.world, player.pid));
  Amounts loot{};
  for (int resource = 0; resource < GAME_RESOURCE_TYPE_RMB; resource++) {
    // The limit grows with the time since the last raid: after a quarter of a day it is a quarter
    // of nBasePdu, and after a whole day it stops growing.
    int64_t most = player.data.stData.stResouce.vRes[size_t(resource)].nBasePdu * since / day;
    // With 50000 open, a LootShare of 100 and a limit of 2000, the share would be 5000 but 2000
    // are taken.
    loot[resource] = std::clamp<int64_t>(unprotected(player, resource) * parameter(LootShare) / 1000, 0, most);
  }
  return loot;
}

// A neighbour gives the plain share of his stock, without the limit by time that protects players.
Amounts lootOf(const World& world, const Neighbour& n) {
  auto loot = stockOf(world, n);
  for (auto& amount : loot) amount = amount * parameter(LootShare) / 1000;
  return loot;
}

Amounts carried(const Amounts& loot, int64_t cargo) {
  int64_t weight = 0;
  for (int resource = 0; resource < GAME_RESOURCE_TYPE_RMB; resource++)
    weight += loot[resource] * fleets::weightOf(resource);
  Amounts taken{};
  // When the loot is too heavy, every resource shrinks by the same factor: 100 pieces of weight 1
  // and 100 of weight 4 weigh 500, so a cargo of 250 takes 50 of each. Rounding down keeps the
  // load within the cargo.
  for (int resource = 0; resource < GAME_RESOURCE_TYPE_RMB; resource++)
    taken[resource] = weight > cargo ? loot[resource] * cargo / weight : loot[resource];
  return taken;
}

// A sign of -1 shows the same amounts as a loss in the defender's report. Resources with 0 are
// left out, so no loot makes an empty list.
Gains gainsOf(const Amounts& amounts, int sign) {
  Gains gains;
  for (int resource = 0; resource < GAME_RESOURCE_TYPE_RMB; resource++)
    if (amounts[resource]) gains.push_back({resource, sign * int32_t(amounts[resource])});
  return gains;
}

Refusal aimAtBase(const Player& player, Tile tile, March& march) {
  if (auto* other = playerAt(player.world, tile)) {
    if (other == &player) return BadInput;
    if (areAllies(player, *other)) return IsAlly;
    // Beginners are held back only from other players; the branch for neighbours has no such test.
    if (isBeginner(player)) return StillBeginner;
    if (isShielded(*other)) return IsShielded;
    // The goal is kept by its pid besides its position, as arrival looks up the owner and not the
    // tile.
    march.target = other->pid;
    march.flight.to = other->basic().nBasePos;
  } else {
    auto n = sky(player.world).neighbourAt(tile, player.now());
    if (!n) return Gone;
    if (areAllies(player, *n)) return IsAlly;
    if (isShielded(player.world, *n)) return IsShielded;
    march.target = n->pid;
    march.flight.to = n->tile.position();
  }
  march.task = Task::FightBase;
  march.energy = parameter(FightEnergy);
  march.flight.fight = Flight::Ahead;
  return Fine;
}

// Call this after clash, when the fallen are already out of the troop, so that only survivors
// carry. A Plunder of 100 makes 1000 into 1100.
int64_t plunderOf(const Player& player, const Troop& troop) {
  return fleets::cargo(shipsOf(troop), player.basic()) * (1000 + player.effect(Plunder)) / 1000;
}

void noteFight(const Fighter& side, Deed outcome) {
  auto note = [&](Player& player, const Ships& kills, const Ships& fallen, const Ships& hurt) {
    addTo(player.basic().nKillEnemy, count(kills));
    int64_t ships = 0, damaged = count(hurt);
    for (auto [id, number] : fallen)
      if (!isTrap(id)) ships += number;
    // Counts ships gone for good. Traps are left out of the sum and are never in hurt, so the two
    // numbers match.
    if (ships > damaged) player.did(Deed::LostShips, 0, ships - damaged);
    if (auto lost = scrapped(side, fallen, hurt))
      tellLater(player, {.mail = letterOf(SystemLetter::StationsFull, {damaged, lost})});
  };
  for (auto& ally : side.allies)
    if (ally.player) note(*ally.player, ally.kills, ally.fallen, ally.hurt);
  // Allies are noted even when the host is a neighbour, but the outcome counts only for the side's
  // own player.
  if (!side.player) return;
  // The side's totals include the allies, who were noted above, so their parts come off first.
  note(*side.player, withoutAllies(side.kills, side, &Ally::kills), withoutAllies(side.fallen, side, &Ally::fallen),
       withoutAllies(side.hurt, side, &Ally::hurt));
  side.player->did(outcome, 0);
}

static void attack(Player& player, March& march, Player& other) {
  auto fighter = fighterOf(player, march, Against::Base), enemy = defenderOf(other);
  bool won = clash(fighter, enemy);
  Amounts taken{};
  if (won) {
    taken = carried(lootOf(other), plunderOf(player, *fighter.troop));
    // The same amounts leave the base and enter the load, so nothing is made or lost on the way.
    takeUnasked(other, taken);
    march.load = gainsOf(taken);
    loseBase(other);
  }
  noteFight(fighter, won ? Deed::WonAttack : Deed::LostAttack);
  noteFight(enemy, won ? Deed::LostDefense : Deed::HeldBase);
  remember(player.world, player.pid, other.pid, won);
  tellLater(player, {.mail = reportOf(fighter, enemy, false, won, march.load)});
  // After a lost attack the amounts are still all 0, and the defenders read of no loss.
  tellDefenders(other, enemy, fighter, !won, gainsOf(taken, -1));
  turnBack(player, march, won ? Flight::Won : Flight::Lost);
}

// Here the other side has no Player, so no deeds are noted for it and only the attacker gets a
// report.
static void attack(Player& player, March& march, const Neighbour& n) {
  auto fighter = fighterOf(player, march, Against::Base);
  auto enemy = fighterOf(player.world, n, homeOf(n.level, atHome(n), n.pid));
  bool won = clash(fighter, enemy);
  if (won) {
    march.load = gainsOf(carried(lootOf(player.world, n), plunderOf(player, *fighter.troop)));
    beat(player, n, true);
  }
  noteFight(fighter, won ? Deed::WonAttack : Deed::LostAttack);
  remember(player.world, player.pid, n.pid, won);
  tellLater(player, {.mail = reportOf(fighter, enemy, false, won, march.load)});
  turnBack(player, march, won ? Flight::Won : Flight::Lost);
}

// An empty string means the way is free. All is asked anew on arrival, because a base can move, be
// shielded or join the alliance during the flight.
std::string obstacleAt(const World& world, int alliance, int target, const Flight& flight) {
  auto* other = world.find(target);
  auto n = other ? std::nullopt : sky(world).neighbour(target, world.now());
  if (other ? !isAimedAt(world, target, flight) : !n) return texts::fleets::baseGone();
  // If there is no player, the neighbour is sure to be there, as the line above has returned
  // otherwise.
  if (other ? isShielded(*other) : isShielded(world, *n)) return texts::fleets::baseShielded();
  // An alliance of 0 is none, so two commanders without one are not taken for allies.
  return alliance && alliance == allianceOf(world, target) ? texts::fleets::baseOfAlly() : "";
}

void tellObstacle(Player& player, const Flight& flight, const std::string& title, const std::string& obstacle) {
  Tile there(flight.to);
  sendLetter(player, EMAIL_TYPE_SYSTEM, title, {.content = texts::fleets::turnedAway(there.x, there.y, obstacle)});
}

void reachBase(Player& player, March& march) {
  auto& world = player.world;
  auto obstacle = obstacleAt(world, player.basic().nGangID, march.target, march.flight);
  if (!obstacle.empty()) return turnAway(player, march, texts::fleets::foughtNobody(), obstacle);
  // obstacleAt has just found a player or a neighbour, so the neighbour can be used without
  // another test.
  if (auto* other = world.find(march.target)) attack(player, march, *other);
  else attack(player, march, *sky(world).neighbour(march.target, world.now()));
}

bool fightAtPoint(Player& player, March& march, Player& other, March& guard) {
  auto fighter = fighterOf(player, march, Against::Point), enemy = fighterOf(other, guard, Against::Point);
  enemy.tile = Tile(march.flight.to);  // not his base
  bool won = clash(fighter, enemy);
  noteFight(fighter, won ? Deed::WonAttack : Deed::LostAttack);
  noteFight(enemy, won ? Deed::LostDefense : Deed::HeldPoint);
  tellLater(player, {.mail = reportOf(fighter, enemy, false, won)});
  tellLater(other, {.mail = reportOf(enemy, fighter, true, !won)});
  // Only a beaten guard stops its work; one that held the point stays there with the ships it has
  // left.
  if (won) endWork(other, guard);
  return won;
}

bool fightAtPoint(Player& player, March& march, const Neighbour& n) {
  auto fighter = fighterOf(player, march, Against::Point);
  // Built only for its bonus. The ships come from marchOf instead, and the works of the base are
  // not passed on, as they do not help a fleet that is out.
  Side guard = homeOf(n.level, 0, n.pid);
  auto enemy = fighterOf(player.world, n, {.ships = marchOf(n.level, gatheringPart, n.pid), .bonus = guard.bonus});
  enemy.tile = Tile(march.flight.to);
  bool won = clash(fighter, enemy);
  if (won) beat(player, n, false);
  noteFight(fighter, won ? Deed::WonAttack : Deed::LostAttack);
  tellLater(player, {.mail = reportOf(fighter, enemy, false, won)});
  return won;
}

}  // namespace server
