/*
 * War between players is played out here over requests: reinforcements, scouting, attacks,
 * rallies, gathering and the warnings and letters that go with them. A typical test sends a fleet,
 * passes the travel time that the fleet itself reports, and then checks troop states, ship counts
 * and what each side was told. Reports of a fight are read after a further fightSeconds, so tests
 * clear told and othersTold first and look at what arrives afterwards. Some tests skip the flight
 * and call clash directly to check the arithmetic of losses. Bases start out shielded, so whoever
 * is to be scouted or attacked has to lose his shield first.
 */
#include "common/Deeds.h"
#include "common/Scouting.h"
#include "gen/protocol/alliance.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/battle.h"
#include "gen/protocol/items.h"
#include "gen/protocol/mail.h"
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "gen/protocol/session.h"
#include "gen/tables/building_data_building_order.h"
#include "gen/tables/map_resource_data.h"
#include "server/Buffs.h"
#include "server/Fights.h"
#include "server/Places.h"
#include "server/Rallies.h"
#include "server/Siege.h"
#include "server/Warnings.h"
#include "tests/allies/Allies.h"

// Gives pid and other equal bases and fleets before it joins them in one alliance. Level 10 of
// CentrePlace matters: a base at level 6 counts as a beginner's, and the two kinds may not attack
// each other. The helpers read a player's state afresh on each call, since requests and passing
// time change it.
class War : public Allies {
protected:
  static constexpr int market = 36, hall = 37, gyrfalcon = 90000071;
  War() {
    for (int who : {pid, other})
      change(who, [](Player& player) {
        player.building(market)->nLevel = player.building(hall)->nLevel = 5;
        player.building(CentrePlace)->nLevel = 10;
        player.force(gyrfalcon).nAlive = 3000;
      });
    foundTogether();
  }
  static Formation fleet(int ships) { return {.vTroop = {{gyrfalcon, ships}}}; }
  // Ships that are out are counted as well, and losses come off at once, while the fleet is still
  // on its way home. The cast is there because player gives a const view; nothing is written
  // through it.
  int shipsOf(int who) const { return const_cast<Player&>(player(who)).force(gyrfalcon).nAlive; }
  // The first troop, or null when none is out. It points into the player's own list, so ask again
  // after a request or a pass instead of keeping it.
  const Troop* troop(int who) const {
    auto& all = player(who).data.stData.stTroop.vTroop;
    return all.empty() ? nullptr : &all[0];
  }
  /// What somebody has read about fights and scouts since the last request.
  template <class Report>
  std::vector<Report> reportsOf(int who) {
    // Each letter is parsed as a Report, and value() insists on success. Clear the older packets
    // before the step that brings the reports, so that no other kind of letter is among them.
    std::vector<Report> all;
    for (auto& mail : mails(who)) all.push_back(fromJson<Report>(mail.text).value());
    return all;
  }
  // The title of the first letter, or an empty string when none came, which lets a test check for
  // silence too.
  std::string newLetter(int who) {
    auto all = mails(who);
    return all.empty() ? "" : all[0].title;
  }
  // A further player outside the alliance, at the same level as the two allies so that the
  // beginners' rule does not stop an attack. His own shield stays up.
  int raider(int ships) {
    int who = another().pid;
    change(who, [=](Player& player) {
      player.building(CentrePlace)->nLevel = 10;
      player.force(gyrfalcon).nAlive = ships;
    });
    return who;
  }
  // Takes the lowest level from 5 to 9 in the area around pid's base. At least one neighbour there
  // has to fit, as the smallest element is used without a check.
  Neighbour victim() {  // weak, open, and nobody's ally
    auto all = sky(*world).neighbours({Tile(basic(pid).nBasePos), 200, 200}, world->now());
    std::erase_if(all, [&](auto& n) { return n.level < 5 || n.level > 9 || isShielded(*world, n); });
    return *std::ranges::min_element(all, {}, &Neighbour::level);
  }
};

TEST_F(War, aFleetStandsByAnAllyAndFightsForHim) {
  ASSERT_EQ(ask(other, CSYuanJunInfoReq{.nPid = pid}), Fine);
  auto room = *heard<SCYuanJunInfoResp>(other);
  EXPECT_EQ(room.nMax, 2000);
  CSTroopGoOutReq help{.nTargetPos = room.nPos, .nType = TroopOutType_GiveTroop, .stFM = fleet(200)};
  ASSERT_EQ(ask(other, help), Fine);
  // Forgets what came with the departure, so that the checks below see the arrival.
  told.clear();
  pass(troop(other)->nAllTime);
  EXPECT_EQ(troop(other)->nState, TROOP_STATE_GangGivenOver);
  ASSERT_TRUE(heard<SCGetReinforcementResp>());
  EXPECT_EQ(heard<SCGetReinforcementResp>()->reinforcementinfo.vAliances[0].forrcesInfo.vTroopForces[0].nCount, 200);
  EXPECT_EQ(newLetter(pid), "A fleet from an ally");
  ASSERT_EQ(ask(other, CSYuanJunInfoReq{.nPid = pid}), Fine);
  EXPECT_EQ(heard<SCYuanJunInfoResp>(other)->nCur, 200);

  int raider = another().pid;
  change(raider, [](Player& player) {
    // Level 21 shows the raider much, but the facilities take 25. The report then carries an entry
    // that names the missing part and the level needed for it.
    for (auto& place : tables::building_data_building_order) player.building(place.id)->nLevel = 21;
    player.force(gyrfalcon).nAlive = 300;
  });
  // A shield stops scouts as well as attacks.
  change(dropShield);
  ASSERT_EQ(ask(raider, CSDetectReq{.nTargetPos = basic(pid).nBasePos}), Fine);
  pass(troop(raider)->nAllTime);
  auto report = reportsOf<EmailDetectPara>(raider).at(0);
  auto& unseen = report.vProperty.vProperty.back();
  EXPECT_EQ(unseen.id, scouting::unseen + scouting::Facilities);
  EXPECT_EQ(unseen.value, 25) << "the level that it takes";
  auto& scouted = report.vforces.vForces;
  ASSERT_EQ(scouted.size(), 2u);
  EXPECT_EQ(scouted[0].vTeam.back().nValue, 3000);
  EXPECT_EQ(scouted[1].vTeam.at(0).nValue, 200) << "reinforcements";
  // The scout flies home first, so that troop(raider) shows the attack afterwards.
  pass(troop(raider)->nAllTime);
  // All ships of the ally, 3,000 and not just the 200 that are with pid. The later sums work with
  // the difference.
  int guests = shipsOf(other);
  change([](Player& player) { player.force(gyrfalcon).nAlive = 0; });  // nobody else is at home
  CSTroopGoOutReq attack{.nTargetPos = basic(pid).nBasePos, .nType = TroopOutType_Player, .stFM = fleet(300)};
  ASSERT_EQ(ask(raider, attack), Fine);
  pass(troop(raider)->nAllTime);
  EXPECT_LT(shipsOf(raider), 300);
  EXPECT_LT(shipsOf(other), guests);
  // Both defenders share the credit, and together it must equal what the raider lost, with no ship
  // counted twice.
  EXPECT_EQ(basic(pid).nKillEnemy + basic(other).nKillEnemy, deeds(player(raider), Deed::LostShips));
  EXPECT_GT(basic(other).nKillEnemy, 0) << "his ships fought as well";
  EXPECT_EQ(deeds(player(other), Deed::LostShips) + player(other).data.stData.stForce.vForce.back().nInjured,
            guests - shipsOf(other));
  told.clear(), othersTold.clear();
  pass(fightSeconds + 1);
  for (int reader : {pid, other}) {
    auto report = reportsOf<CFightResultInfo>(reader).at(0);
    auto& ally = report.defenseDetail.vFormation.back();
    EXPECT_EQ(ally.name, basic(other).strName);
    EXPECT_EQ(ally.vFormationUnit.at(0).t, 200);
    // What is left of the 200. If he lost 50, shipsOf gives 2,950 and the sum is 200 - 3000 + 2950
    // = 150.
    EXPECT_EQ(ally.vFormationUnit.at(0).s, 200 - guests + shipsOf(other));
    EXPECT_GT(report.mineInfo.killNum, 0);
    // Seen from the defence, one side's kills are the other side's losses, and host and guest must
    // read the same balance.
    EXPECT_EQ(report.mineInfo.killNum, report.enemyInfo.lossNum);
    EXPECT_EQ(report.enemyInfo.killNum, report.mineInfo.lossNum);
    EXPECT_TRUE(changesOf(reader, STATE_nFightFailNum).size()) << "he may be reading his statistics";
  }

  ASSERT_EQ(ask(other, CSQuitGangReq{.nOK = 1}), Fine);  // whoever leaves the alliance takes his fleet along
  EXPECT_EQ(troop(other)->nState, TROOP_STATE_BACK);
  EXPECT_EQ(changesOf(pid, REINFORCEMENT_DEL).size(), 1u);
  EXPECT_EQ(newLetter(pid), "An ally's fleet has left");
  EXPECT_EQ(newLetter(other), "Your fleet flies home: " + basic(pid).strName + " is no ally any more");
}

TEST_F(War, whoStandsByAnAllyIsSparedByASiege) {
  ASSERT_EQ(
      ask(other,
          CSTroopGoOutReq{.nTargetPos = basic(pid).nBasePos, .nType = TroopOutType_GiveTroop, .stFM = fleet(1000)}),
      Fine);
  // Exactly the 1,000 ships that are away remain, so any loss in the siege would show in shipsOf.
  change(other, [](Player& player) {  // nothing else of his fights
    for (auto& force : player.data.stData.stForce.vForce)
      if (force.nExlID != gyrfalcon) force.nAlive = 0;
    player.force(gyrfalcon).nAlive = 1000;
  });
  pass(74 * 3600);  // the siege waits for an officer
  ASSERT_EQ(ask(CSOpenActivtyReq{.nID = 1}), Fine);
  // The siege's letter has to be the first one found below.
  othersTold.clear();
  pass(4 * 3600);
  EXPECT_EQ(shipsOf(other), 1000);
  auto report = heard<SCGetEmailListResp>(other)->stList.vEmail.at(0);
  EXPECT_NE(report.title.find("1,000 of your ships were out, and did not fight."), std::string::npos) << report.title;
  EXPECT_GT(siege::damageOf(player(pid)), siege::damageOf(player(other)));
}

TEST_F(War, learnedShieldsSpareThoseWhoStandByAnAlly) {
  constexpr int alliedShields = 404;
  // Without the technology a hopeless fight costs the guests 100 of 1,000 ships; at level 10 it
  // costs 90, a tenth less.
  for (auto& [level, survive] : {std::pair{0, 900}, {10, 910}}) {
    changeAlliance(basic(pid).nGangID, [&](Alliance& all) {
      std::ranges::find(all.technologies, alliedShields, &GangTechItem::UnitID)->nLevel = level;
    });
    // Lives outside the fight because join is given its address, and the losses are read from it
    // afterwards.
    Ships guests{{gyrfalcon, 1000}};
    change([&](Player& host) {
      // A million ships against one base leave no doubt about the outcome, so the loss is at its
      // full rate.
      Fighter raider{.side = {.ships = {{gyrfalcon, 1'000'000}}}}, base{.player = &host};
      join(base, {.ships = &guests});
      EXPECT_TRUE(clash(raider, base));
    });
    EXPECT_EQ(guests[gyrfalcon], survive);
  }
}

TEST_F(War, theRepairStationsTakeInWhatTheyHaveRoomFor) {
  change([&](Player& player) {
    // The test needs room below 300, or nothing would be left over for the letter to mention.
    auto room = sum(player, RepairStation, &BuildingRow::building_para1);
    for (int ship : {90000061, gyrfalcon}) player.force(ship).nAlive = 3000;
    Fighter raider{.side = {.ships = {{gyrfalcon, 1'000'000}}}};
    // Each kind loses a tenth, 300 of 3,000, so 600 in all. Half of them, 300, could be repaired,
    // which fits 500 as a rate per thousand; room of those are taken in and 300 - room are lost as
    // well.
    Fighter base{.side = {.ships = {{90000061, 3000}, {gyrfalcon, 3000}}}, .damaged = 500, .player = &player};
    EXPECT_TRUE(clash(raider, base));
    EXPECT_EQ(player.force(90000061).nInjured + player.force(gyrfalcon).nInjured, room);
    EXPECT_EQ(player.force(gyrfalcon).nAlive, 2700);
    auto why = "full, so " + std::to_string(300 - room) + " more ships were lost.";
    EXPECT_NE(reportOf(base, raider, true, false).title.find(why), std::string::npos);
    // The fight was run directly and not by an arriving fleet, so it is noted by hand before the
    // letter is waited for.
    noteFight(base, Deed::LostDefense);
  });
  pass(fightSeconds + 1);
  EXPECT_EQ(newLetter(pid), "Repair the Damaged");
}

TEST_F(War, goodsArriveWithoutTheTax) {
  int before = int(player(pid).has(GAME_RESOURCE_TYPE_CRYSTAL)), tax = basic(other).nResTax;
  // With no tax, the test would pass without showing anything.
  ASSERT_GT(tax, 0);
  CSTroopOutGiveResReq goods{.nTargetPos = basic(pid).nBasePos, .nCRYSTAL = 1001};
  int sent = int(player(other).has(GAME_RESOURCE_TYPE_CRYSTAL));
  ASSERT_EQ(ask(other, goods), Fine);
  EXPECT_EQ(sent - player(other).has(GAME_RESOURCE_TYPE_CRYSTAL), 1001);
  pass(troop(other)->nAllTime);
  // The tax is in thousandths and the rest is rounded up: with a tax of 50, 1001 * 950 + 999 =
  // 951,949, which gives 951. The receiver may have produced some crystal meanwhile, hence at
  // least.
  EXPECT_GE(player(pid).has(GAME_RESOURCE_TYPE_CRYSTAL) - before, (1001 * (1000 - tax) + 999) / 1000);
  EXPECT_EQ(newLetter(pid), "Goods from an ally");
  // The transport has to be home before the next request, so that the refusal is about the amount.
  pass(troop(other)->nAllTime);
  goods.nCRYSTAL = basic(other).nResGiveMax + 1;
  EXPECT_EQ(ask(other, goods), InputOutOfRange);
  goods = {.nTargetPos = victim().tile.position(), .nCRYSTAL = 1};
  EXPECT_EQ(ask(other, goods), NoAlly);
}

TEST_F(War, aRallyFliesAsOneAndSharesTheLoot) {
  auto n = victim();
  int ships = shipsOf(pid) + shipsOf(other);
  ASSERT_EQ(ask(CSRallyReq{.nMinuteType = 4, .nTargetPos = n.tile.position(), .stFM = fleet(300)}), Fine);
  ASSERT_TRUE(heard<SCBatIngListResp>(other));
  // A copy, as its end time and ship count are compared with later packets.
  auto rally = heard<SCBatIngListResp>(other)->stInfo.vRally[0];
  EXPECT_GE(rally.stAttk.nCurShipNum, 300);  // a neighbour may come as well
  // The leader's fleet is in the rally from the start, so he cannot join it a second time.
  EXPECT_EQ(ask(CSRallyAddUnitReq{.nRallyID = rally._id, .stFM = fleet(100)}), DoneAlready);
  ASSERT_EQ(ask(other, CSRallyAddUnitReq{.nRallyID = rally._id, .stFM = fleet(300)}), Fine);
  ASSERT_TRUE(heard<PushRallyCellChange>());
  EXPECT_EQ(heard<PushRallyCellChange>()->nCurShipNum, rally.stAttk.nCurShipNum + 300);
  pass(troop(other)->nAllTime);
  EXPECT_EQ(troop(other)->nState, TROOP_STATE_RallyWaiting);
  EXPECT_EQ(troop(other)->nAllTime, rally.nEndTime - world->now());  // until they leave
  // Calling off is the leader's right; for a member there is no such rally.
  EXPECT_EQ(ask(other, CSRallyQuitReq{.nRallyID = rally._id}), NotFound);

  pass(rally.nEndTime - double(world->now()));
  ASSERT_TRUE(troop(pid) && troop(other));
  EXPECT_EQ(troop(pid)->nState, TROOP_STATE_MOVE);
  // Both fleets fly on one line, which is what lets them be hurried or turned around together.
  EXPECT_EQ(troop(pid)->nLineID, troop(other)->nLineID);
  told.clear(), othersTold.clear();
  pass(troop(pid)->nAllTime);
  EXPECT_EQ(changesOf(other, BattleRallyInfo_DEL).size(), 1u);
  EXPECT_EQ(troop(other)->nState, TROOP_STATE_BACK);
  auto load = [&](int who) { return player(who).own<Fleets>().marches[0].load; };
  ASSERT_FALSE(load(pid).empty());
  ASSERT_EQ(load(pid).size(), load(other).size());
  // Equal fleets get equal shares, apart from one unit that cannot be divided.
  for (size_t i = 0; i < load(pid).size(); i++) EXPECT_NEAR(load(pid)[i].nCnt, load(other)[i].nCnt, 1);
  ASSERT_EQ(ask(other, CSGetGBattleHistoryInfoReq{.nSkip = 0, .nCnt = 20}), Fine);
  EXPECT_EQ(heard<SCGetGBattleHistoryInfoResp>(other)->retInfo.historyInfo[0].bAttackWin, 1);
  told.clear(), othersTold.clear();
  pass(fightSeconds + 1);
  for (int reader : {pid, other}) {
    auto fleets = reportsOf<CFightResultInfo>(reader).at(0).battleDetail.vFormation;
    // Each reader's report must name both members, and neither of them twice.
    for (int member : {pid, other})
      EXPECT_EQ(std::ranges::count(fleets, basic(member).strName, &FightFormation::name), 1);
  }
  pass(4000);
  EXPECT_FALSE(troop(pid) || troop(other));
  EXPECT_LE(shipsOf(pid) + shipsOf(other), ships);
}

TEST_F(War, aRallyBringsHomeAllThatItTakes) {
  changeAlliance(basic(pid).nGangID, [this](Alliance& all) {  // neighbours would have their part
    std::erase_if(all.members, [this](auto& member) { return !world->find(member.pid); });
  });
  constexpr int cargo = 204;  // a technology
  // More cargo room on one side, and 299 ships beside 300, make the shares uneven. A division that
  // drops a remainder would show in the totals.
  change(other, [](Player& player) { player.data.stData.stTech.vTech.push_back({.nUnit = cargo, .nLevel = 5}); });
  int target = another().pid;
  change(target, [](Player& player) {
    for (auto& place : tables::building_data_building_order) player.building(place.id)->nLevel = 10;
    // Far more than the fleets can carry, so the loot is limited by their room and not by the
    // target's stock.
    player.gain(GAME_RESOURCE_TYPE_CRYSTAL, 10'000'000);
    dropShield(player);
  });
  ASSERT_EQ(ask(CSRallyReq{.nMinuteType = 1, .nTargetPos = basic(target).nBasePos, .stFM = fleet(300)}), Fine);
  int id = heard<SCBatIngListResp>(other)->stInfo.vRally[0]._id;
  ASSERT_EQ(ask(other, CSRallyAddUnitReq{.nRallyID = id, .stFM = fleet(299)}), Fine);
  // A rally of type 1 gathers for 300 seconds and then departs.
  pass(300);
  auto crystal = [&](int who) { return player(who).has(GAME_RESOURCE_TYPE_CRYSTAL); };
  int64_t before = crystal(target), loot = 0, room = 0;
  pass(troop(pid)->nAllTime);
  // Measured after the fight, so that the room is that of the ships which came through it.
  for (int who : {pid, other}) room += plunderOf(player(who), *troop(who));
  for (int who : {pid, other})
    for (auto& load : player(who).own<Fleets>().marches.at(0).load)
      if (load.nItemID == GAME_RESOURCE_TYPE_CRYSTAL) loot += load.nCnt;
  EXPECT_EQ(loot, room);
  EXPECT_EQ(loot, before - crystal(target));
}

/// He is sent away while the rally flies, and finds new allies where it is going.
TEST_F(War, aRallyTakesNobodyAgainstHisOwnAllies) {
  // No ships at home, so the leader can win alone once the other has dropped out.
  int target = raider(0);
  change(target, [](Player& player) { player.gain(GAME_RESOURCE_TYPE_RMB, 10'000), dropShield(player); });
  ASSERT_EQ(ask(target, CSCreateGangReq{.sName = "Apart", .strDeclare = "Hello"}), Fine);
  ASSERT_EQ(ask(CSRallyReq{.nMinuteType = 1, .nTargetPos = basic(target).nBasePos, .stFM = fleet(300)}), Fine);
  int id = heard<SCBatIngListResp>(other)->stInfo.vRally[0]._id;
  ASSERT_EQ(ask(other, CSRallyAddUnitReq{.nRallyID = id, .stFM = fleet(300)}), Fine);
  pass(300);
  ASSERT_EQ(ask(CSGangMgrKickingReq{.nPid = other}), Fine);
  // From here on, his fleet is flying towards a base of his own alliance.
  ASSERT_EQ(ask(other, CSJoinGangReq{.nGangID = basic(target).nGangID}), Fine);
  told.clear(), othersTold.clear();
  pass(troop(pid)->nAllTime);
  EXPECT_EQ(newLetter(other), "Your rally had nobody to fight");
  EXPECT_EQ(troop(other)->nState, TROOP_STATE_BACK);
  EXPECT_EQ(deeds(player(other), Deed::WonAttack), 0);
  // A victory is counted for the one who fought and, as checked above, not for the one who turned
  // back.
  EXPECT_EQ(deeds(player(pid), Deed::WonAttack), 1) << "the others go on without him";
}

TEST_F(War, aLostAttackCostsShipsHoweverFewThereWere) {
  int attacker = raider(9);
  change(dropShield);
  ASSERT_EQ(
      ask(attacker, CSTroopGoOutReq{.nTargetPos = basic(pid).nBasePos, .nType = TroopOutType_Player, .stFM = fleet(9)}),
      Fine);
  pass(troop(attacker)->nAllTime);
  // A tenth of nine ships is 0.9, which would be none in whole ships. One is lost all the same, so
  // 9 becomes 8.
  EXPECT_EQ(shipsOf(attacker), 8);
  EXPECT_EQ(shipsOf(pid), 3000);
}

TEST_F(War, alliesHearOfAnAttackAndWhatItCostThem) {
  constexpr int radarStation = 33;
  int attacker = raider(1000);
  // Level 1 is enough for a warning, and the warning must reach the ally too.
  change(pid, [](Player& player) { player.building(radarStation)->nLevel = 1, dropShield(player); });
  ASSERT_EQ(
      ask(other,
          CSTroopGoOutReq{.nTargetPos = basic(pid).nBasePos, .nType = TroopOutType_GiveTroop, .stFM = fleet(200)}),
      Fine);
  pass(troop(other)->nAllTime);
  ASSERT_EQ(ask(attacker,
                CSTroopGoOutReq{.nTargetPos = basic(pid).nBasePos, .nType = TroopOutType_Player, .stFM = fleet(100)}),
            Fine);
  ASSERT_TRUE(heard<SCBatIngListResp>(other));
  pass(troop(attacker)->nAllTime);
  // Drops the letter about the arriving guests and the warnings, so that newLetter finds the one
  // about the fight.
  told.clear(), othersTold.clear();
  pass(fightSeconds + 1);
  EXPECT_TRUE(newLetter(other).starts_with("Your part: 200 ships, ")) << newLetter(other);
  EXPECT_TRUE(newLetter(pid).starts_with(basic(other).strName + " fought beside you. You were ")) << newLetter(pid);
}

TEST_F(War, anAllyWhoIsAtHomeComesToEachRally) {
  int target = victim().tile.position(), rallies = 0;
  Tile home(basic(pid).nBasePos);
  // A day passes between the rounds, so that the neighbours' days vary and with them who is at
  // home.
  for (int day = 0; day < 10; day++, pass(86400)) {
    ASSERT_EQ(ask(CSRallyReq{.nMinuteType = 2, .nTargetPos = target, .stFM = fleet(1)}), Fine);
    // This is the live rally and not a copy: units and arrival times change in it as time passes.
    // It is valid until the rally is called off at the end of the round.
    auto& rally = std::as_const(*world).own<Rallies>().all[0];
    // Repeats the rule for who comes: of the same alliance, at a time of day from Rests on, and
    // nearer than 40. The area is only a first, coarser choice.
    bool isSomebodyThere = std::ranges::any_of(sky(*world).neighbours({home, 80, 80}, world->now()), [&](auto& n) {
      return allianceOf(*world, n) == rally.alliance && n.day >= Neighbour::Rests && distance(n.tile, home) < 40;
    });
    rallies += isSomebodyThere;
    EXPECT_EQ(rally.units.size() > 1, isSomebodyThere) << "day " << day;
    if (isSomebodyThere) {
      constexpr int half = 11902;  // an item
      // The leader's own unit comes first, so the ally is the second.
      auto& ally = rally.units.at(1);
      int64_t left = ally.arrives - world->now();
      ASSERT_EQ(ask(CSTroopSpeedToolReq{.nTpID = ally.id, .nRallyID = rally.id, .nExlID = half}), Fine);
      // Whole seconds: of 301 that are left, 150 remain.
      EXPECT_EQ(ally.arrives - world->now(), left / 2);
      told.clear();
      pass(double(left / 2));
      ASSERT_TRUE(heard<PushRallyCellChange>());
      EXPECT_EQ(heard<PushRallyCellChange>()->stInfo.state, RALLYSTATE_DONE);
    }
    ASSERT_EQ(ask(CSRallyQuitReq{.nRallyID = rally.id}), Fine);
  }
  // Without one day on which somebody came, the checks inside the branch would never have run.
  EXPECT_GT(rallies, 0);
}

TEST_F(War, aRallyThatIsCalledOffBringsAllHome) {
  auto n = victim();
  int energy = basic(pid).nTili;
  ASSERT_EQ(ask(CSRallyReq{.nMinuteType = 2, .nTargetPos = n.tile.position(), .stFM = fleet(100)}), Fine);
  // The energy is taken when the rally is called, and comes back in full when it is called off
  // before departure.
  EXPECT_LT(basic(pid).nTili, energy);
  int id = heard<SCBatIngListResp>(other)->stInfo.vRally[0]._id;
  ASSERT_EQ(ask(other, CSRallyAddUnitReq{.nRallyID = id, .stFM = fleet(100)}), Fine);
  // The member has flown for two seconds, so the ten seconds below are plenty for his way back.
  pass(2);
  ASSERT_EQ(ask(CSRallyQuitReq{.nRallyID = id}), Fine);
  EXPECT_EQ(newLetter(pid), "");
  EXPECT_EQ(newLetter(other), basic(pid).strName + " has called off the rally");
  // His ships never left the base, so there is no way home to wait for.
  EXPECT_FALSE(troop(pid));
  EXPECT_EQ(basic(pid).nTili, energy);
  EXPECT_EQ(troop(other)->nState, TROOP_STATE_BACK);
  EXPECT_EQ(ask(other, CSRallyAddUnitReq{.nRallyID = id, .stFM = fleet(100)}), Gone);
  pass(10);
  EXPECT_FALSE(troop(other));
}

TEST_F(War, aRallyIsSeenAsFarAsTheRadarReaches) {
  constexpr int radarStation = 33;
  int target = another().pid;
  change(target, [](Player& player) { player.building(CentrePlace)->nLevel = 10; });
  // What the target learns at one level of his Radar Station. Level 1 shows neither name nor
  // place, 3 adds both and the news of who joins, 12 the number of ships, and 18 their types.
  struct Case {
    int level;
    std::string leader;
    bool countsShips;
    size_t types;
  };
  auto& name = basic(pid).strName;
  for (auto& c : std::vector<Case>{
           {1, "Unknown fleets", false, 0}, {3, name, false, 0}, {12, name, true, 0}, {18, name, true, 1}}) {
    SCOPED_TRACE(c.level);
    change(target, [&](Player& player) { player.building(radarStation)->nLevel = c.level, dropShield(player); });
    ASSERT_EQ(ask(CSRallyReq{.nMinuteType = 4, .nTargetPos = basic(target).nBasePos, .stFM = fleet(300)}), Fine);
    ASSERT_TRUE(heard<SCBatIngListResp>(target));
    auto rally = heard<SCBatIngListResp>(target)->stInfo.vRally.at(0);
    EXPECT_EQ(rally.stAttk.strName, c.leader);
    EXPECT_EQ(rally.stAttk.nPos, c.level < 3 ? 0 : basic(pid).nBasePos);
    // A hidden number must stay below the 300 that the leader certainly brought.
    EXPECT_EQ(rally.stAttk.nCurShipNum >= 300, c.countsShips);
    EXPECT_EQ(rally.stAttk.vUnit.empty() ? 0 : rally.stAttk.vUnit[0].stShipInfo.vAttInfo.size(), c.types);
    ASSERT_EQ(ask(other, CSRallyAddUnitReq{.nRallyID = rally._id, .stFM = fleet(200)}), Fine);
    auto* joined = heard<PushRallyCellChange>(target);
    ASSERT_EQ(joined != nullptr, c.level >= 3);
    if (joined) { EXPECT_EQ(joined->stInfo.stShipInfo.vAttInfo.size(), c.types); }
    ASSERT_EQ(ask(CSRallyQuitReq{.nRallyID = rally._id}), Fine);
    // Time for the member's fleet to get home before the next round sends it out again.
    pass(600);
  }

  int energy = basic(pid).nTili;
  ASSERT_EQ(ask(CSRallyReq{.nMinuteType = 1, .nTargetPos = basic(target).nBasePos, .stFM = fleet(300)}), Fine);
  // The shield goes up after the rally was called, so the request was valid and the obstacle is
  // met on arrival.
  change(target, [](Player& player) { shield(player, 86400); });
  pass(300);
  pass(troop(pid)->nAllTime);
  EXPECT_EQ(troop(pid)->nState, TROOP_STATE_BACK);
  // At least, since energy may also have grown back on the way.
  EXPECT_GE(basic(pid).nTili, energy) << "there was nobody to fight";
}

TEST_F(War, whoStandsByTheTargetOfARallyIsSeenAndCanBeSentHome) {
  int enemy = raider(300);
  // The raider helper leaves the hall alone, and this player is to lead a rally of his own.
  change(enemy, [](Player& player) { player.building(hall)->nLevel = 5; });
  ASSERT_EQ(ask(enemy, CSCreateGangReq{.sName = "Apart", .strDeclare = "Hello"}), Fine);
  build(33, 1);  // the Radar Station warns
  change(dropShield);
  ASSERT_EQ(ask(enemy, CSRallyReq{.nMinuteType = 4, .nTargetPos = basic(pid).nBasePos, .stFM = fleet(300)}), Fine);
  int rally = heard<SCBatIngListResp>()->stInfo.vRally.at(0)._id;

  CSTroopGoOutReq help{.nTargetPos = basic(pid).nBasePos, .nType = TroopOutType_GiveTroop, .stFM = fleet(200)};
  ASSERT_EQ(ask(other, help), Fine);
  told.clear(), othersTold.clear();
  pass(troop(other)->nAllTime);
  ASSERT_TRUE(heard<PushRallyCellChange>());
  // The defenders' side is counted here, so the number is that of the guests alone, without the
  // host's own ships.
  EXPECT_EQ(heard<PushRallyCellChange>()->nCurShipNum, 200);
  EXPECT_EQ(heard<PushRallyCellChange>()->stInfo.strName, basic(other).strName);
  EXPECT_FALSE(heard<PushRallyCellChange>(enemy)) << "he has to scout";

  CSRallyQianfanReq home{.nRallyID = rally, .nTpID = troop(other)->nID};
  // The same request from the attacker finds nothing: sending guests home is up to their host.
  EXPECT_EQ(ask(enemy, home), NotFound);
  ASSERT_EQ(ask(home), Fine);
  EXPECT_EQ(troop(other)->nState, TROOP_STATE_BACK);
  EXPECT_EQ(heard<PushRallyCellChange>()->nCurShipNum, 0);
}

TEST_F(War, aRallyIsHurriedAndTurnsAroundAsOne) {
  constexpr int half = 11902;  // an item
  ASSERT_EQ(ask(CSRallyReq{.nMinuteType = 1, .nTargetPos = victim().tile.position(), .stFM = fleet(300)}), Fine);
  auto rally = heard<SCBatIngListResp>(other)->stInfo.vRally[0];
  ASSERT_EQ(ask(other, CSRallyAddUnitReq{.nRallyID = rally._id, .stFM = fleet(300)}), Fine);
  ASSERT_EQ(ask(other, CSTroopSpeedToolReq{.nLineID = troop(other)->nLineID, .nExlID = half}), Fine);
  // Only the arrival should be heard below, and it must come before the rally departs.
  told.clear();
  pass(troop(other)->nAllTime);
  ASSERT_TRUE(heard<PushRallyCellChange>());
  EXPECT_EQ(heard<PushRallyCellChange>()->stInfo.state, RALLYSTATE_DONE);

  pass(rally.nEndTime - double(world->now()));
  // Kept from before the item is used, to compare with later and to have a time that is long
  // enough for the way back.
  int line = troop(other)->nLineID, way = troop(pid)->nAllTime;
  // A troop's own id finds its line when the line's id is given as -1.
  ASSERT_EQ(ask(other, CSLineDetailReq{.nLnID = -1, .nTpID = troop(other)->nID}), Fine);
  EXPECT_EQ(heard<SCLineDetailResp>(other)->nLnID, line);
  // A single member's item halves the way for the whole rally, so the leader's time is checked.
  // The halves may differ by a second through rounding.
  ASSERT_EQ(ask(other, CSTroopSpeedToolReq{.nLineID = line, .nExlID = half}), Fine);
  EXPECT_NEAR(troop(pid)->nAllTime, way / 2, 1);
  EXPECT_EQ(changesOf(pid, BattleRallyCDEndTime)[0].nChangeTo, world->now() + troop(pid)->nAllTime);
  // Hurrying is open to members, turning around is not.
  EXPECT_EQ(ask(other, CSTroopCallBackReq{.nType = 1, .nID = line}), LeadsNoRally);
  pass(1);
  ASSERT_EQ(ask(CSTroopCallBackReq{.nType = 1, .nID = line}), Fine);
  for (int who : {pid, other}) EXPECT_EQ(troop(who)->nState, TROOP_STATE_BACK);
  pass(way);
  EXPECT_FALSE(troop(pid) || troop(other));
}

TEST_F(War, whoGathersHearsOfAnAttackAndCanLeaveInTime) {
  // The local variable hides the method of the same name, hence this.
  int raider = this->raider(300);
  auto things = sky(*world).things({Tile(basic(pid).nBasePos)}, world->now());
  // A crystal field where nobody gathers yet, so that pid can settle there without a fight.
  auto mine = std::ranges::find_if(things, [&](auto& thing) {
    return thing.kind == Thing::Resource && !gathererAt(*world, thing) &&
           tables::map_resource_data.find(thing.id)->mapres_type == GAME_RESOURCE_TYPE_CRYSTAL;
  });
  int point = mine->tile.position();
  CSTroopGoOutReq go{.nTargetPos = point, .nType = TroopOutType_Res, .stFM = fleet(300)};
  ASSERT_EQ(ask(go), Fine);
  pass(troop(pid)->nAllTime);
  // The same request now means an attack, because somebody is gathering at that point.
  ASSERT_EQ(ask(raider, go), Fine);
  int attack = troop(raider)->nID;
  for (int who : {pid, other}) {
    ASSERT_TRUE(heard<SCBatIngListResp>(who)) << "also without a Radar Station";
    auto& warning = heard<SCBatIngListResp>(who)->stInfo.vBattle.at(0);
    EXPECT_EQ(warning._id, attack);
    EXPECT_EQ(warning.stDef.pid, pid);
    EXPECT_EQ(warning.stDef.nBasePos, point);
  }
  // Loads the map anew each time, since the line's target alliance is expected to change while the
  // fleet is in flight.
  auto line = [&] {
    EXPECT_EQ(ask(CSLoadRMapReq{.nPos = point}), Fine);
    auto& all = heard<SCLoadRMapResp>()->stInfo.vLine;
    return *std::ranges::find(all, attack, &RMap_Line::nID);
  };
  EXPECT_EQ(line().nDestGang, basic(pid).nGangID);

  // With the gatherer gone, the fleet flies on but threatens nobody: the warning is withdrawn from
  // both allies and the line loses its target alliance.
  ASSERT_EQ(ask(CSTroopCallBackReq{.nType = 0, .nID = troop(pid)->nID}), Fine);
  for (int who : {pid, other}) EXPECT_EQ(changesOf(who, BattleIngInfo_DEL).at(0).nID, attack);
  EXPECT_EQ(line().nDestGang, 0);
  told.clear();
  // The withdrawn attack must be missing from the full list too, and not just be deleted on the
  // screen.
  change(tellFights);  // as after his next login
  EXPECT_TRUE(heard<SCBatIngListResp>()->stInfo.vBattle.empty());
  pass(troop(raider)->nAllTime);
  EXPECT_EQ(troop(raider)->nState, TROOP_STATE_MINE) << "he gathers where nobody is";
}

TEST_F(War, whoMovesAwayIsNoLongerUnderAttack) {
  int raider = this->raider(300);
  build(33, 10);  // the Radar Station
  change(dropShield);
  CSTroopGoOutReq attack{.nTargetPos = basic(pid).nBasePos, .nType = TroopOutType_Player, .stFM = fleet(300)};
  ASSERT_EQ(ask(raider, attack), Fine);
  ASSERT_TRUE(heard<SCBatIngListResp>());
  int id = heard<SCBatIngListResp>()->stInfo.vBattle.at(0)._id;
  // The attack is aimed at a place and not at a player, so it no longer concerns him once he has
  // moved.
  ASSERT_EQ(ask(CSMoveCityReq{.nPos = freePlace(*world)}), Fine);
  for (int who : {pid, other}) {
    ASSERT_EQ(changesOf(who, BattleIngInfo_DEL).size(), 1u);
    EXPECT_EQ(changesOf(who, BattleIngInfo_DEL)[0].nID, id);
  }
  told.clear(), othersTold.clear();
  for (int who : {pid, other}) {
    change(who, tellFights);  // as after his next login
    EXPECT_TRUE(heard<SCBatIngListResp>(who)->stInfo.vBattle.empty());
  }
}

TEST_F(War, onlyTheFirstOfTwoWhoArriveTogetherRobsABase) {
  Tile home(basic(pid).nBasePos);
  change([](Player& player) {
    dropShield(player);
    // With no defenders, either raider would win if he were let in, so a single report shows that
    // the second was not.
    player.force(gyrfalcon).nAlive = 0;
  });
  // The same distance on both sides and the same ships make the two fleets arrive at the same
  // time.
  for (int side : {-10, 10}) {
    int raider = this->raider(300);
    change(raider, [&](Player& player) { player.basic().nBasePos = Tile(home.x + side, home.y).position(); });
    ASSERT_EQ(
        ask(raider, CSTroopGoOutReq{.nTargetPos = home.position(), .nType = TroopOutType_Player, .stFM = fleet(300)}),
        Fine);
  }
  told.clear();
  pass(600);
  EXPECT_EQ(reportsOf<CFightResultInfo>(pid).size(), 1u);
}

TEST_F(War, whoScoutsAgainAndAgainFillsNoMailBox) {
  int scout = raider(300);
  change(dropShield);
  for (int i = 0; i < 3; i++) {
    ASSERT_EQ(ask(scout, CSDetectReq{.nTargetPos = basic(pid).nBasePos}), Fine);
    // Long enough for the scout to arrive and return before the next round.
    pass(1000);
  }
  // After this request mails holds the stored letters, and of the three scoutings one letter may
  // be left.
  ask(CSPlayerLoginEndReq());
  EXPECT_EQ(std::ranges::count(mails(), int(EMAIL_TYPE_FIGHT), &EMail::nType), 1);
}

TEST_F(War, beginnersAndOthersLeaveEachOtherAlone) {
  int beginner = raider(300);
  change(beginner, [](Player& player) { player.building(CentrePlace)->nLevel = 6; });
  // With both shields gone, each refusal below comes from the difference in level: 10 against 6.
  for (int who : {pid, beginner}) change(who, dropShield);
  CSTroopGoOutReq attack{.nTargetPos = basic(beginner).nBasePos, .nType = TroopOutType_Player, .stFM = fleet(300)};
  EXPECT_EQ(ask(attack), IsShielded);
  attack.nTargetPos = basic(pid).nBasePos;
  EXPECT_EQ(ask(beginner, attack), StillBeginner);
}

TEST_F(War, whoFindsNothingToDoSaysWhy) {
  constexpr int shield = 13021, jam = 13061;  // items
  int guest = raider(300);
  auto scout = [&] { return ask(guest, CSDetectReq{.nTargetPos = basic(pid).nBasePos}); };
  auto attack = [&] {
    return ask(guest,
               CSTroopGoOutReq{.nTargetPos = basic(pid).nBasePos, .nType = TroopOutType_Player, .stFM = fleet(300)});
  };
  auto use = [&](int item) {
    change([=](Player& player) { player.addItem(item, 1); });
    EXPECT_EQ(ask(CSUseItemReq{.nItemID = item, .nCnt = 1}), Fine);
  };
  auto move = [&] { EXPECT_EQ(ask(CSMoveCityReq{.nPos = freePlace(*world)}), Fine); };
  // One obstacle that appears while a fleet is in flight: the word that the letter must contain,
  // the request that sends the fleet, and what pid does before it arrives.
  struct Case {
    std::string obstacle;
    std::function<Refusal()> goes;
    std::function<void()> meanwhile;
  };
  for (auto& c : std::vector<Case>{{"Jammer", scout, [&] { use(jam); }},
                                   {"Shield", scout, [&] { use(shield); }},
                                   {"gone", scout, move},
                                   {"Shield", attack, [&] { use(shield); }},
                                   {"gone", attack, move}}) {
    // An earlier case may have left a shield, which would refuse the departure instead of meeting
    // the fleet on arrival.
    change(dropShield);
    ASSERT_EQ(c.goes(), Fine) << c.obstacle;
    c.meanwhile();
    othersTold.clear();
    pass(troop(guest)->nAllTime);
    ASSERT_TRUE(heard<SCGetEmailListResp>(guest)) << c.obstacle;
    auto text = heard<SCGetEmailListResp>(guest)->stList.vEmail[0].text;
    EXPECT_NE(text.find(c.obstacle), std::string::npos) << text;
    // The guest's fleet flies home, so that troop(guest) is the new one in the next case.
    pass(troop(guest)->nAllTime);
  }
}

TEST_F(War, neighboursFlyToTheAllyWhomTheyHelp) {
  ASSERT_EQ(ask(other, CSQuitGangReq{.nOK = 1}), Fine);
  ASSERT_EQ(ask(other, CSRecommendGangReq()), Fine);
  auto& found = heard<SCRecommendGangResp>(other)->list.vResult;
  // Ids below Alliance::founded belong to the neighbours' alliances, which keeps the one that pid
  // leads out of the choice.
  int id = std::ranges::find_if(found, [](auto& all) { return all._id < Alliance::founded; })->_id;
  ASSERT_EQ(ask(other, CSJoinGangReq{.nGangID = id}), Fine);
  auto ally = *personOf(*world, alliance(*world, id).leader());
  change(other, [&](Player& player) {
    // Puts the base three to eight tiles beside the leader, so that help has a short way. Every
    // free tile is taken in turn, and the last one stays.
    for (int x = 3; x < 9; x++)
      if (Tile tile(ally.tile.x + x, ally.tile.y); sky(*world).isFree(tile, world->now()))
        player.basic().nBasePos = tile.position();
  });
  int home = basic(other).nBasePos;
  // The alliance's lines on the map that lead to the base, or away from it when back is set.
  auto lines = [&](bool back) {
    EXPECT_EQ(ask(other, CSLoadRMapReq{.nPos = home}), Fine);
    auto all = heard<SCLoadRMapResp>(other)->stInfo.vLine;
    std::erase_if(all, [&](auto& line) { return (back ? line.nPos1 : line.nPos2) != home || line.nSrcGang != id; });
    return all;
  };
  constexpr int raid = 600, stay = 3600;
  // Each round asks again a second later and stops as soon as somebody is on the way.
  for (int i = 0; i < 20 && lines(false).empty(); i++) {  // half of them come
    pass(1);
    change(other, [](Player& player) { callAllies(player, raid); });
  }
  auto coming = lines(false);
  ASSERT_FALSE(coming.empty());
  pass(coming[0].nAllTime);
  EXPECT_TRUE(lines(false).empty());
  // Waits until raid and stay are both over: after a flight of 40 seconds, 600 + 3600 - 40 = 4,160
  // remain. As many must then leave as came.
  pass(raid + stay - coming[0].nAllTime);
  EXPECT_EQ(lines(true).size(), coming.size());
  pass(200);
  EXPECT_TRUE(lines(true).empty());
}
