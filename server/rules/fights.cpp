/*
 * Settles fights and books what they cost. A Fighter is built for each side, allies are joined to
 * it, and clash then decides the outcome, takes the losses out of the records and shares out the
 * kills. side.ships holds the whole side, allies included, with the numbers from before the fight;
 * the losses are kept apart in fallen and hurt. Fights with aliens run through it from start to
 * end: aimAtAliens checks the goal and fills in the march, and reachAliens checks again on
 * arrival, fights and sends the fleet home.
 */
#include "gen/texts/fights.h"
#include "gen/texts/fleets.h"
#include "server/Fights.h"

#include "gen/protocol/mail.h"
#include "gen/protocol/player.h"
#include "gen/tables/battle_report_Sheet1.h"
#include "gen/tables/map_monster_map_monster.h"
#include "server/Buildings.h"
#include "server/Parameters.h"
#include "server/Power.h"
#include "server/Rules.h"

namespace server {

/// What falls in a fight.

/// All that research, items and buffs do for a class of ships.
static fleets::Bonuses bonusesOf(const Player& player, Against against) {
  return fleets::bonuses(against, [&](int effect) { return player.effect(effect); });
}

// Fills in who fights and the list of bonuses for show; the other overloads add the ships. clash
// does not read this list but side.bonus, so a change here leaves the outcome alone.
static Fighter fighterOf(Player& player) {
  auto& basic = player.basic();
  Fighter fighter{
      .name = basic.strName, .pid = player.pid, .icon = basic.nIconID, .tile = Tile(basic.nBasePos), .player = &player};
  constexpr int marchSize = 1000, jobs = 4;
  auto valueOf = [&](int effect) -> int64_t {
    // This id stands for no effect here, but for the fleet limit that was already derived.
    if (effect == marchSize) return basic.nFMUnitLimit;
    // One item effect serves all four classes, so it is added to each of the four ids that start
    // at ShipAttack or ShipDefense.
    int64_t byItem = effect >= ShipAttack && effect < ShipAttack + jobs     ? player.effect(AttackByItem)
                     : effect >= ShipDefense && effect < ShipDefense + jobs ? player.effect(DefenseByItem)
                                                                            : 0;
    return player.effect(effect) + byItem;
  };
  for (auto& row : tables::battle_report_Sheet1)
    if (int64_t value = valueOf(row.id)) fighter.bonuses.push_back({row.id, int32_t(value)});
  return fighter;
}

Fighter fighterOf(Player& player, March& march, Against against) {
  auto fighter = fighterOf(player);
  fighter.troop = &troopOf(player, march);
  fighter.side = {.ships = shipsOf(*fighter.troop), .bonus = bonusesOf(player, against)};
  // Against aliens the share that Fighter starts with stays in force.
  if (against != Against::Aliens) fighter.damaged = parameter(DamagedAway);
  return fighter;
}

// The player's own ships and traps, without guests. Traps share the map with the ships, so whoever
// counts losses later has to sort them out with isTrap.
Fighter garrisonOf(Player& player) {
  auto fighter = fighterOf(player);
  fighter.side = {.ships = shipsAtHome(player), .bonus = bonusesOf(player, Against::Attackers)};
  for (auto& trap : player.data.stData.stTrap.vTrap)
    if (trap.nCnt > 0) fighter.side.ships[trap.nID] = trap.nCnt;
  int64_t turrets = 0,
          better = player.effect(TurretAttack) + player.effect(TurretSpeed);  // they hit harder, and more often
  eachBuilding(player, [&](int, auto& row) {
    if (row.building_type != DefenseTurret) return;
    // Grows with the square of building_para1: with 500 thousandths more in all, 100 gives 15000
    // and 200 gives 60000.
    turrets += int64_t(row.building_para1) * row.building_para1 * (1000 + better + row.building_para2) / 1000;
    fighter.turrets.push_back(row.building_lv);
  });
  // The wall counts with its present defence, not with its maximum.
  fighter.side.works = works(player.data.stData.stWallStatusInfo.nDefValue, turrets);
  fighter.damaged = int(std::min<int64_t>(1000, parameter(DamagedAtHome) + player.effect(FirstAid)));
  return fighter;
}

Fighter defenderOf(Player& player) {
  auto fighter = garrisonOf(player);
  addGuests(player, fighter);
  return fighter;
}

// The player pointer stays unset, so fall works out the losses but writes them to no player's
// records. Works above 0 mark a base, which brings turrets and the damaged share of a defender at
// home.
Fighter fighterOf(const World& world, const Neighbour& n, const Side& side) {
  Fighter fighter{
      .name = nameOf(sky(world), n), .pid = n.pid, .icon = portraitOf(sky(world), n), .tile = n.tile, .side = side};
  if (side.works > 0)
    for (int level : turretsOf(n.level, n.pid)) fighter.turrets.push_back(level);
  if (side.bonus[1])
    for (int job = 1; job <= 4; job++) fighter.bonuses.push_back({ShipAttack + job - 1, int32_t(side.bonus[job])});
  fighter.damaged = parameter(side.works > 0 ? DamagedAtHome : DamagedAway);
  return fighter;
}

// Must come before clash. What was brought is copied, because the ally's own stacks shrink in the
// fight while ownShips and shareKills still need the first numbers.
void join(Fighter& fighter, Ally ally) {
  ally.brought = ally.ships ? *ally.ships : shipsOf(*ally.troop);
  for (auto& [id, number] : ally.brought) fighter.side.ships[id] += number;
  fighter.allies.push_back(std::move(ally));
}

// The member pointer chooses what to subtract: ships brought, kills, fallen or hurt. Of 100 with
// 40 from an ally 60 stay, and stacks that reach 0 are removed.
Ships withoutAllies(Ships all, const Fighter& fighter, Ships Ally::*theirs) {
  for (auto& ally : fighter.allies)
    for (auto& [id, number] : ally.*theirs) all[id] -= number;
  std::erase_if(all, [](auto& stack) { return !stack.second; });
  return all;
}
Ships ownShips(const Fighter& fighter) { return withoutAllies(fighter.side.ships, fighter, &Ally::brought); }

/// How many that fall come home damaged. Other commanders leave no more than the Repair Stations have room for.
static int hurtOf(const Fighter& fighter, const Player* owner, int fallen) {
  constexpr int all = 1000;
  int64_t hurt = int64_t(fallen) * fighter.damaged / all;
  // Without an owner, or when everything that falls comes home damaged, the room sets no limit.
  if (!owner || fighter.damaged >= all) return int(hurt);
  int64_t room = sum(*owner, RepairStation, &BuildingRow::building_para1) + owner->basic().nRepairNumCorPara;
  // Damaged ships from stacks already booked take up room too, so each stack has to go through
  // take before the next one is asked for. With 180 hurt and room for 100 the result is 100; with
  // no room left it is 0.
  for (auto& force : owner->data.stData.stForce.vForce) room -= force.nInjured;
  return int(std::clamp<int64_t>(room, 0, hurt));
}

// Ships that would have come home damaged but found no room: 300 fallen at a share of 600 make
// 180, and with 100 hurt 80 are scrapped. It rounds by stack as hurtOf does, so with room enough
// the result is 0.
int64_t scrapped(const Fighter& fighter, const Ships& fallen, const Ships& hurt) {
  int64_t all = -count(hurt);
  for (auto& [id, number] : fallen)
    if (!isTrap(id)) all += int64_t(number) * fighter.damaged / 1000;
  return std::max<int64_t>(0, all);
}

/// Out of a player's records and his fleet.
static void take(Player& player, Troop* troop, int ship, int fallen, int hurt) {
  auto& force = player.force(ship);
  force.nAlive -= fallen;
  force.nInjured += hurt;
  // The fleet must have a stack of this ship, as the result of the search is used untested. The
  // fallen are worked out from the same fleet's ships, which ensures it.
  if (troop) std::ranges::find(troop->stFM.vTroop, ship, &FMItem::nExlID)->nCount -= fallen;
}

/// Allies lose the same part of each stack.
static void fall(Fighter& fighter, Ally& ally, double part, bool beaten) {
  ally.fallen = fallen(ally.brought, part, beaten);
  // Adds to the totals of the side, so the other overload, which sets them anew, has to run first.
  fighter.powerLost += fleets::power(ally.fallen);
  for (auto& [id, number] : ally.fallen) {
    int hurt = ally.hurt[id] = hurtOf(fighter, ally.player, number);
    // An ally with ships of its own loses them there; any other must have a player and a fleet for
    // take.
    if (ally.ships) (*ally.ships)[id] -= number;
    else take(*ally.player, ally.troop, id, number, hurt);
    fighter.fallen[id] += number;
    fighter.hurt[id] += hurt;
  }
}

/// What falls is damaged or gone; a player's ships stand in his fleet and in his records.
static void fall(Fighter& fighter, double part, bool beaten) {
  // Allies are left out here, or their ships would fall twice.
  fighter.fallen = fallen(ownShips(fighter), part, beaten);
  auto* player = fighter.player;
  if (!player) {
    for (auto [id, number] : fighter.fallen)
      if (!isTrap(id)) fighter.hurt[id] = hurtOf(fighter, nullptr, number);
    fighter.powerLost = fleets::power(fighter.fallen);
    return;
  }
  // Taken before any loss is booked. The power lost is the difference in the records, so traps
  // that are saved cost nothing.
  int64_t before = power(*player).all();
  for (auto& [id, number] : fighter.fallen) {
    if (isTrap(id)) {
      // The number is a reference, so the list of the fallen shrinks as well: of 50 traps with 200
      // thousandths saved, 40 are lost.
      number = int(number * std::max<int64_t>(0, 1000 - player->effect(TrapsSaved)) / 1000);
      std::ranges::find(player->data.stData.stTrap.vTrap, id, &TrapItem::nID)->nCnt -= number;
      continue;
    }
    int hurt = fighter.hurt[id] = hurtOf(fighter, player, number);
    take(*player, fighter.troop, id, number, hurt);
  }
  fighter.powerLost = before - power(*player).all();
}

/// Each fleet has its part of what its kind of ships has killed.
static void shareKills(Fighter& fighter) {
  // Each part is taken from what is left, so rounding loses no kill. With 100 ships, 10 kills and
  // allies with 30 and 20, the first gets 3, the second 7 * 20 / 70 = 2, and 5 stay for the owner.
  Ships ships = fighter.side.ships, kills = fighter.kills;  // for those that follow
  for (auto& ally : fighter.allies)
    for (auto& [id, number] : ally.brought) {
      // Keeps an empty stack from dividing by 0.
      if (!number) continue;
      int part = ally.kills[id] = int(int64_t(kills[id]) * number / ships[id]);
      ships[id] -= number, kills[id] -= part;
    }
}

/// What the alliance has learned spares some of those who stand by a member's base.
static double partOfGuests(const Fighter& host, double part) {
  // A part of 0.5 with 200 thousandths spared becomes 0.4. Only the guests gain by this; the
  // host's own losses use the full part.
  if (!host.player) return part;
  return part * double(std::max<int64_t>(0, 1000 - host.player->effect(ReinforcedDefense))) / 1000;
}

/// Ships of the whole side that are gone for good. Traps count apart.
static int64_t destroyed(const Fighter& fighter) {
  // No trap is ever entered in hurt, so the subtraction touches ships alone: 100 fallen with 60
  // hurt leave 40.
  int64_t all = -count(fighter.hurt);
  for (auto& [id, number] : fighter.fallen)
    if (!isTrap(id)) all += number;
  return all;
}

bool clash(Fighter& attacker, Fighter& defender) {
  // Both strengths are worked out before anything falls, so neither side gains by being first. The
  // outcome is told from the attacker's view.
  auto outcome = fight(strength(attacker.side, defender.side), strength(defender.side, attacker.side));
  fall(attacker, outcome.attacker, !outcome.won);
  fall(defender, outcome.defender, outcome.won);
  // After the two calls above, since those set the totals of each side and these add to them.
  for (auto& ally : attacker.allies) fall(attacker, ally, outcome.attacker, !outcome.won);
  for (auto& ally : defender.allies) fall(defender, ally, partOfGuests(defender, outcome.defender), outcome.won);
  // Needs the losses of the whole other side, allies included. Damaged ships are not kills, and
  // the kills must be known before they are shared.
  attacker.kills = kills(attacker.side, destroyed(defender));
  defender.kills = kills(defender.side, destroyed(attacker));
  for (auto* fighter : {&attacker, &defender}) shareKills(*fighter);
  return outcome.won;
}

// Stores the slot and the position of the aliens, because reachAliens looks them up again by both
// when the fleet arrives.
Refusal aimAtAliens(const Player& player, Tile tile, March& march) {
  auto thing = sky(player.world).thingAt(tile, player.now());
  if (!thing || thing->kind != Thing::Aliens || thing->beaten) return Gone;
  march.task = Task::FightAliens;
  march.slot = thing->slot;
  march.energy = parameter(FightEnergy);
  march.flight.to = thing->tile.position();
  march.flight.toKind = RMAP_ITEM_TYPE_Monster;
  march.flight.fight = Flight::Ahead;
  return Fine;
}

News newsOfAliens(const Player& player, int aliens, Tile tile, const Fighter& fighter, const Side& enemy, bool won) {
  News news;
  auto lesson = lessonOf(fighter.side, enemy, false, won);
  auto* row = tables::map_monster_map_monster.find(aliens);
  int level = row ? row->map_monsterlv : 0;
  if (won && row) {
    news.aliens = level;
    news.gains = rewardList(row->map_monsteraward);
    // Looks through the recorded wins and also the news in the list, so a second victory at a
    // level is not taken for the first while the news of that one is still there.
    auto& fleets = player.own<Fleets>();
    bool isFirst =
        !fleets.wins.contains(level) && std::ranges::find(fleets.news, level, &News::aliens) == fleets.news.end();
    if (isFirst) {
      std::ranges::copy(rewardList(row->map_firstkillaward), std::back_inserter(news.gains));
      lesson = texts::fights::firstVictory() + " " + lesson;
    }
    news.gains = summed(news.gains);
  }
  // side.ships still holds the numbers from before the fight, so those alive are found by
  // subtraction.
  int64_t fallen = count(fighter.fallen);
  MonsterReport report{.x = tile.x,
                       .y = tile.y,
                       .MonsterID = aliens,
                       .Level = level,
                       .Win = won,
                       .Damage = int32_t(fallen),
                       .Power = int32_t(-fighter.powerLost),
                       .Alive = int32_t(count(fighter.side.ships) - fallen)};
  for (auto& gain : news.gains) report.dropGroup.vItems.push_back({gain.nItemID, gain.nCnt});
  news.mail = {.nType = EMAIL_TYPE_MonsterReport, .title = std::move(lesson), .text = toJson(report)};
  return news;
}

/// An alien fleet that is beaten leaves its place to others; one that has won is as strong as before.
void reachAliens(Player& player, March& march) {
  // The slot may hold other aliens by now, so the position is compared as well. If it differs, the
  // fleet turns away without a fight.
  auto thing = sky(player.world).thingIn(march.slot, player.now());
  if (!thing || thing->beaten || thing->tile.position() != march.flight.to)
    return turnAway(player, march, texts::fleets::foughtNobody(), texts::fleets::aliensGone());
  auto fighter = fighterOf(player, march, Against::Aliens);
  Fighter enemy{.side = aliens(thing->id)};
  bool won = clash(fighter, enemy);
  if (won) clearSpot(player.world, *thing, fightSeconds, parameter(AliensPause));
  tellLater(player, newsOfAliens(player, thing->id, thing->tile, fighter, enemy.side, won));
  turnBack(player, march, won ? Flight::Won : Flight::Lost);
}

}  // namespace server
