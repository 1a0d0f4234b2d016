// Attacks, alliances and the campaign, as the server tells of them.
#include "common/Alliances.h"
#include "gen/protocol/alliance.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/battle.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/player.h"
#include "gen/protocol/tasks.h"
#include "src/app/data/BattleDataMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/data/TaskMgr.h"
#include "src/app/data/UnionMgr.h"
#include "tests/Base.h"

// Adds to Base a record of event names, so that a test can check which events came and in what
// order. Nothing here clears told, so it grows over the whole test. The pid 7 stands for the
// player himself wherever an attack, a unit or a member must be his.
class Managers : public Base {
protected:
  /// What has been told since, in its order.
  template <class P>
  void note(Event<P> event) {
    // The lambda keeps its own copy of event, because the parameter is gone once note() returns
    // while the listener lives on. Several noted events share told, which is what lets a test
    // compare their order with each other.
    eventMgr->addEventListener(event, &me, [this, event] { told.push_back(event.name); });
  }
  std::vector<std::string> told;
  Owner me;
  static constexpr int pid = 7;
};

static BattleIngItem attack(int id, int attacker, int defender) {
  return {._id = id, .stAttk = {.pid = attacker}, .stDef = {.pid = defender}};
}

// Walks the list of battles through adding, deleting, the guide's own attack and a reset. Being
// attacked depends on the defender's pid alone: in the first list the player attacks once and two
// others fight each other, so the answer is still no.
TEST_F(Managers, knowWhoIsAttacked) {
  auto& war = *battleDataMgr;
  networkManager->receive(SCBatIngListResp{.stInfo = {.vBattle = {attack(1, pid, 9), attack(2, 9, 8)}}});
  EXPECT_FALSE(war.isBeAttacking());
  networkManager->receive(SCBatIngListResp{.stInfo = {.vBattle = {attack(3, 9, pid)}}});
  EXPECT_TRUE(war.isBeAttacking());
  EXPECT_EQ(war.getBeAttackingData().size(), 1u);
  // A list without bReset is added to what is held: the two battles from before and the new one
  // make three.
  EXPECT_EQ(war._containers.size(), 3u);
  war.GuideAttack(true);
  // Battle 3 was the last real attack on the player. That he still counts as attacked afterwards
  // is due to the guide alone.
  change({}, {{BattleIngInfo_DEL, 3}});
  EXPECT_TRUE(war.isBeAttacking());
  war.GuideAttack(false);  // takes away its own attack only
  EXPECT_FALSE(war.isBeAttacking());
  // Battles 1 and 2 are left: 3 went by the push, and the guide's attack leaves no entry behind.
  EXPECT_EQ(war._containers.size(), 2u);
  networkManager->receive(SCBatIngListResp{.bReset = 1});
  EXPECT_TRUE(war._containers.empty());
}

// Follows one rally from its listing to its end. Units come and go on both sides by push, while
// state and end time arrive through the general change message.
TEST_F(Managers, followRallies) {
  networkManager->receive(SCBatIngListResp{.stInfo = {.vRally = {{._id = 4, .stDef = {.vUnit = {{.nTpID = 1}}}}}}});
  // This reference is used across the pushes below, so they must alter the rally where it lies.
  // Once the rally is deleted it must not be touched, which is why the last check looks it up
  // again.
  auto& rally = *battleDataMgr->rally(4);
  // Types as the checks below bear them out: 1 adds a unit, 2 removes the one with the same nTpID,
  // 3 replaces its details. The flag attacks picks the side, and nCurShipNum becomes the ship
  // count of that side.
  auto push = [](int type, int troop, bool attacks, int owner) {
    networkManager->receive(PushRallyCellChange{.nRallyID = 4,
                                                .bAttk = attacks,
                                                .nChangeType = type,
                                                .nCurShipNum = 50,
                                                .nTpID = troop,
                                                .stInfo = {.nTpID = troop, .nPid = owner}});
  };
  push(1, 2, true, 9);
  EXPECT_EQ(rally.stAttk.vUnit.size(), 1u);
  EXPECT_EQ(rally.stAttk.nCurShipNum, 50);
  // Unit 1 was listed without an owner. Now it is the player's, and having a unit among the
  // defenders is enough to count as attacked.
  push(3, 1, false, pid);
  EXPECT_TRUE(battleDataMgr->isBeAttacking());
  push(2, 1, false, pid);
  EXPECT_TRUE(rally.stDef.vUnit.empty());
  // Entries of the second list hold a type, an id and a value. The last one names rally 5, which
  // is not held, and must pass without effect on rally 4.
  change({}, {{RallyChange_State, 4, RALLYSTATE_GOOUT}, {BattleRallyCDEndTime, 4, 99}, {RallyChange_State, 5, 1}});
  EXPECT_EQ(rally.nState, RALLYSTATE_GOOUT);
  EXPECT_EQ(rally.nEndTime, 99);
  change({}, {{BattleRallyInfo_DEL, 4}});
  push(1, 3, true, 9);  // it is over: nothing happens
  EXPECT_EQ(battleDataMgr->rally(4), nullptr);
}

// Ann sends 5 and Bo 7 of the same ship, together 12. Her second ship has a count of 0 and must
// not appear in the map at all. Deleting id 1 takes away Ann's 5 and leaves 7.
TEST_F(Managers, countTheShipsThatAlliesHaveSent) {
  networkManager->receive(
      SCGetReinforcementResp{{{{"Ann", 1, {{{90000001, 5}, {90000002, 0}}}}, {"Bo", 2, {{{90000001, 7}}}}}}});
  auto all = battleDataMgr->getTotalReinfoceList();
  EXPECT_EQ(all.total, 12);
  EXPECT_EQ(all.ships, (std::map<int, int>{{90000001, 12}}));
  change({{REINFORCEMENT_DEL, 1}});
  EXPECT_EQ(battleDataMgr->getTotalReinfoceList().total, 7);
}

/// What was claimed, dissolved or sent home while the line was broken is no part of what the server tells then.
TEST_F(Managers, beginAnewWithEachLogin) {
  networkManager->receive(SCPlayerTaskStatusResp{.taskStatusLst = {{{.nCurrentTaskId = 1001, .nTaskType = 1}}}});
  networkManager->receive(SCGetReinforcementResp{{{{"Ann", 1, {{{90000001, 5}}}}}}});
  networkManager->receive(SCGAlianInfoResp{{{{._id = 3}}}});
  // The login repeats the player's data as it stands, so whatever vanishes below was held by the
  // managers beside it. Each of them has been given something first, or the checks would prove
  // nothing.
  SCUserData login{.stData = store._playerData};
  networkManager->receive(login);
  store.initPlayerData(login);
  EXPECT_FALSE(taskMgr->getRecommondTask());
  EXPECT_EQ(battleDataMgr->getTotalReinfoceList().total, 0);
  EXPECT_EQ(unionMgr->getUnionBasicData(3), nullptr);
}

// An alliance with room left, 5 of 20 places taken, so that a later change can fill it. The five
// rank names and the single career of type 2 are there to be renamed or given a holder.
static AlianceMainInfo alliance(int id, const std::string& name) {
  return {._id = id,
          .nMemMax = 20,
          .nMemNum = 5,
          .stGangName = {{{"a"}, {"b"}, {"c"}, {"d"}, {"e"}}},
          .strName = name,
          .careerInfos = {{{.nCareerType = 2}}}};
}

// Each change of the alliance's id must come with its reason. The id alone cannot tell joining
// from founding, so the answers received before it decide.
TEST_F(Managers, tellWhenTheAllianceIsAnotherOne) {
  networkManager->receive(SCGAlianInfoResp{{{alliance(3, "Owls")}}});
  std::vector<UnionChange::How> hows;
  eventMgr->addEventListener(UNION_CHANGE, &me, [&](const UnionChange& change) { hows.push_back(change.how); });
  unionMgr->joinUnion(3);
  networkManager->receive(SCJoinGangResp{1});
  // The rank comes before the id in this push. The alliance's name can be shown at once because
  // alliance 3 was listed at the start.
  change({{GANG_RLEVEL, 1}, {GANGID_CHANGE, 3}});
  EXPECT_EQ(unionMgr->mine()->strName, "Owls");
  EXPECT_TRUE(shows("NoticeLayer"));
  change({{GANGID_CHANGE, 0}});
  EXPECT_EQ(unionMgr->mine(), nullptr);
  networkManager->receive(SCCreateGangResp{1});
  change({{GANGID_CHANGE, 8}});  // not heard of yet
  change({{GANGID_CHANGE, 9}});  // he was moved
  using enum UnionChange::How;
  // One reason for each id: 3 after the answer to joining, 0 for none, 8 after the answer to
  // founding, and 9 straight from 8 with no answer before it.
  EXPECT_EQ(hows, (std::vector{joined, left, founded, other}));
}

TEST_F(Managers, keepAlliancesUpToDate) {
  networkManager->receive(SCGAlianInfoResp{{{alliance(3, "Owls"), alliance(4, "Cats")}}});
  // Numbers are sent as type, id, value, but texts as id, type, text. Alliance 3 gets its
  // twentieth member, which fills it; 99 is not held and is passed over; 4 is removed.
  networkManager->receive(SCPlayerInfoChange{.vItems = {{GALIANCE_CURRENT_MEMBER_CHANGE, 3, 20},
                                                        {GALIANCE_POWER_CHANGE, 99, 1},
                                                        {GALIANCE_MEMEBER_DEL_CHANGE, 4}},
                                             .vStrs = {{3, GALIANCE_RNAME_5_CHANGE, "Owl"},
                                                       {3, GALIANCE_RNAME_1_CHANGE, "Egg"},
                                                       {3, GALIANCE_CAREER_2_CHANGE, "Ann"},
                                                       {3, GALIANCE_CAREER_4_CHANGE, "nobody"},
                                                       {3, GALIANCE_DECLARE_CHANGE, "Hoo"},
                                                       {3, CHANGE_STRMAX, "a mail's title"}}});
  auto& owls = *unionMgr->getUnionBasicData(3);
  // Rank names are numbered from 1 in the change types and from 0 in the vector: 5 goes to index
  // 4, and 1 to index 0.
  EXPECT_EQ(owls.stGangName.vRame[4].strName + owls.stGangName.vRame[0].strName, "OwlEgg");
  // A career is found by its nCareerType and not by its place, so the change for career 2 lands at
  // index 0. Career 4 has no entry here, and its text is dropped.
  EXPECT_EQ(owls.careerInfos.vCareers[0].strName, "Ann");
  // The name is still Owls: a text of a type that does not concern alliances must not end up in
  // one of their fields, even if its id matches.
  EXPECT_EQ(owls.strDeclare + owls.strName, "HooOwls");
  EXPECT_TRUE(unionMgr->getRecommndUnionList().empty());  // one is full, one is gone
}

TEST_F(Managers, knowTheAlliancesTechnologies) {
  networkManager->receive(SCGetGangInfoResp{{._id = 3, .stTech = {{{.UnitID = 101, .nLevel = 2}, {.UnitID = 9}}}}});
  note(REFRESH_UNION_STORE), note(REFRESH_UNION_BASIC_INFO);
  change({{GANG_Honor, 40}, {GANGTECH_GangPoint, 70}}, {{GANGTECH_STAR, 101, 3}, {GANGTECH_CURPOINT, 101, 5}});
  // Held across the second info message below, so the entry for 101 has to stay in the map and be
  // reset in place.
  auto& technology = unionMgr->_stTechInfo.at(101).netdata;
  // Star and points come from the push, while level 2 is still that of the full info: a change
  // touches its own field and leaves the others.
  EXPECT_EQ(technology, (GangTechItem{.UnitID = 101, .nLevel = 2, .nCurGongxian = 5, .nStar = 3}));
  EXPECT_EQ(player().nGangHonor, 40);
  EXPECT_EQ(unionMgr->_ganginfo.nGangPoint, 70);
  // Four changes give three events. The one for the store is told twice and not gathered into one.
  EXPECT_EQ(told, (std::vector<std::string>{"REFRESH_UNION_STORE", "REFRESH_UNION_STORE", "REFRESH_UNION_BASIC_INFO"}));
  networkManager->receive(SCGetGangInfoResp{{._id = 3}});
  // An info without technologies sets 101 back to its defaults with just the UnitID left, so no
  // level of an earlier answer lingers.
  EXPECT_EQ(technology, GangTechItem{.UnitID = 101});
}

TEST_F(Managers, addUpWhatEachLevelGives) {
  // Level 4 therefore gives 4 times 5, which is 20.
  EXPECT_EQ(alliances::effect(101, 4), 20);  // of two technologies for the same: five members more a level
  EXPECT_EQ(alliances::effect(301, 5), 25);
  EXPECT_EQ(alliances::effect(103, 5), 25);  // told as a sum
  EXPECT_EQ(alliances::effect(101, 0), 0);
}

// Rights need an alliance as well as a rank, and a higher number allows more. Rank 5 may expel
// member 8 but not himself; rank 4 may still buy in the shop but no longer change careers.
TEST_F(Managers, knowWhatARankMayDo) {
  EXPECT_FALSE(unionMgr->isCanInvite());
  change({{GANG_RLEVEL, 5}, {GANGID_CHANGE, 3}});
  EXPECT_TRUE(unionMgr->isCanKickOut(8));
  EXPECT_FALSE(unionMgr->isCanKickOut(pid));
  change({{GANG_RLEVEL, 4}});
  EXPECT_TRUE(unionMgr->isCanBuyShopItem());
  EXPECT_FALSE(unionMgr->isCanChangeCareer());
}

// Requests for help always count here, battles and rallies just for a member: 3 before he joins,
// then 3 + 1 battle + 1 rally = 5. The battle is between two others and counts all the same.
// Marking as seen takes off those two and leaves the requests.
TEST_F(Managers, countWhatTheAllianceHasNotShownYet) {
  networkManager->receive(SCBatIngListResp{.stInfo = {.vBattle = {attack(1, 9, 8)}, .vRally = {{._id = 2}}}});
  change({{CHANGE_nNeedGangHelp, 3}});
  EXPECT_EQ(unionMgr->getTotalNoticeNum(), 3);
  change({{GANGID_CHANGE, 3}});
  EXPECT_EQ(unionMgr->getTotalNoticeNum(), 5);
  battleDataMgr->markSeen();
  EXPECT_EQ(unionMgr->getTotalNoticeNum(), 3);
}

TEST_F(Managers, tellWhoAsksForHelpInOrder) {
  networkManager->receive(SCPushGangCDList{{{{.cdid = 1}, {.cdid = 2}}}});
  // Looks at the list while the deletion is being told: entry 3 must not be in it yet. Deletions
  // are thus applied and told before additions are applied, not merely told first.
  eventMgr->addEventListener(DEL_UNION_CD, &me, [&] { EXPECT_FALSE(unionMgr->_gangCDLIst.contains(3)); });
  note(ADD_UNION_CD), note(DEL_UNION_CD), note(CHANGE_UNION_COUNT);
  // Count 4 goes to entry 2. Entry 99 is not in the list, so it is skipped and adds no second
  // CHANGE_UNION_COUNT.
  networkManager->receive(SCGangCDListChange{.vDels = {1}, .vAdds = {{.cdid = 3}}, .vChange = {{2, 4}, {99, 1}}});
  EXPECT_EQ(told, (std::vector<std::string>{"DEL_UNION_CD", "ADD_UNION_CD", "CHANGE_UNION_COUNT"}));
  EXPECT_EQ(unionMgr->_gangCDLIst.at(2).nHelpNum, 4);
}

TEST_F(Managers, followTheCampaign) {
  auto& campaign = *levelMgr;
  using Done = LevelMgr::Done;
  // Chapter 3 begins at 110301, so 110305 is its fifth level and the one still to be won. Four are
  // behind it: 4 of 12 here, all 12 in chapter 2 and none in chapter 4.
  campaign.initNetWorkData({.nCurDunID = 110305});
  EXPECT_EQ(campaign.getChapterTotalStar(2), (Done{12, 12}));
  EXPECT_EQ(campaign.getChapterTotalStar(3), (Done{4, 12}));
  EXPECT_EQ(campaign.getChapterTotalStar(4), (Done{0, 12}));
  EXPECT_TRUE(campaign.isChapterUnlock(3));
  EXPECT_FALSE(campaign.isChapterUnlock(4));
  EXPECT_EQ(campaign.getLevelList(3).front()->id, 110301);
  EXPECT_EQ(campaign.getChapterList().size(), 16u);
  // A level behind the current one has been won before, so winning it again moves nothing. Winning
  // the current one moves on by one, to 110306.
  campaign.openNewDun(110304);
  EXPECT_EQ(campaign._curDunID, 110305);
  campaign.openNewDun(110305);
  EXPECT_EQ(campaign._curDunID, 110306);
  change({{PlayInfoChange_CurDunID, 110312}});
  campaign.openNewDun(110312);  // the next chapter is the server's to open
  EXPECT_EQ(campaign._curDunID, 110312);
  EXPECT_FALSE(campaign.isNewChapter);
  change({{PlayInfoChange_CurDunID, 110401}});
  EXPECT_TRUE(campaign.isNewChapter);
}

// Opening the same level twice, as a double tap would, must send one request and one result. A
// second result would have the same fight counted anew.
TEST_F(Managers, fightALevelOnce) {
  levelMgr->openDun(110101, {{90000001, 5}, {90000002, 6}, {90000003, 7}});
  levelMgr->openDun(110101, {{90000001, 5}, {90000002, 6}, {90000003, 7}});
  EXPECT_EQ(sentOf<CSOpenDungeonReq>(), 1);
  // Stops the test here on failure, because the next line dereferences the message that was sent.
  ASSERT_EQ(sentOf<CSDunResultReq>(), 1);
  EXPECT_EQ(lastSent<CSDunResultReq>()->stFM.vTroop.size(), 3u);
  EXPECT_TRUE(networkManager->needSendMsg);  // should the connection be lost now
  networkManager->receive(SCDunResultResp{{.nDunID = 110101, .nSrvWin = 1}});
  EXPECT_FALSE(networkManager->needSendMsg);  // it has been fought
  EXPECT_EQ(levelMgr->run.dunData->nSrvWin, 1);
}

TEST_F(Managers, findAMarchOnTheStarMap) {
  constexpr int target = 5000500;
  auto& fleets = *store.fleets;
  auto at = [&](int state, int passed) {
    // The fleet keeps the id 1, so each call replaces the one before, and the lookup finds the
    // state just given. With nAllTime 100, passed reads as a percentage of the way.
    fleets.add({.nID = 1, .nState = state, .nAllTime = 100, .nCurTime = passed, .nTargetPos = target});
    return fleets.getTroopPostion(fleets.nTroopdata.at(1));
  };
  auto home = TilePos(player().nBasePos), there = TilePos(target);
  EXPECT_EQ(at(TROOP_STATE_MOVE, 0).tile, home);
  EXPECT_EQ(at(TROOP_STATE_MOVE, 100).tile, there);
  EXPECT_EQ(at(TROOP_STATE_BACK, 0).tile, there);
  // Half way out and half way back are the same spot. The points are compared and not the tiles,
  // since a tile would hide a small difference.
  EXPECT_EQ(at(TROOP_STATE_BACK, 50).point, at(TROOP_STATE_MOVE, 50).point);
  // A fleet that waits stands at its target, however much of its time has passed: 30 of 100 must
  // not put it on the road.
  for (int waits : {TROOP_STATE_MINE, TROOP_STATE_RallyWaiting}) EXPECT_EQ(at(waits, 30).tile, there);

  constexpr int leader = 5100500;  // his rally sets out from there
  // The unit's nTpID is the fleet's nID, 1. That is what ties the fleet to the rally, so its march
  // is drawn from the leader's place and not from the player's base.
  BattleIngRallyItem rally{._id = 3, .nState = RALLYSTATE_GOOUT, .stAttk = {.nPos = leader, .vUnit = {{.nTpID = 1}}}};
  networkManager->receive(SCBatIngListResp{.stInfo = {.vRally = {rally}}});
  EXPECT_EQ(at(TROOP_STATE_MOVE, 0).tile, TilePos(leader));
}
