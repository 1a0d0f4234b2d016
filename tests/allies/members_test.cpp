/*
 * Plays through the life of alliances: founding, joining, ranks, invitations, letters, the log,
 * and what neighbours do by themselves as time passes. Tests send requests with `ask`, let time
 * run with `pass`, and use `changeAlliance` to set up states that play would reach slowly or not
 * at all. They then compare the alliance in the world with the packets pushed to each player.
 * Pushes are read right after the request that caused them, as `told.front()` is the answer to the
 * latest request and not to an earlier one.
 */
#include "gen/protocol/alliance.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/chat.h"
#include "gen/protocol/commander.h"
#include "gen/protocol/mail.h"
#include "gen/tables/alliance_technology_index.h"
#include "server/Buffs.h"
#include "tests/allies/Allies.h"

TEST_F(Allies, neighboursHaveAlliancesThatAreAlwaysTheSame) {
  auto ids = alliances(*world);
  // Draws the alliances a second time, as of the start of the current hour: a time of 7300 gives
  // 7200. The same sky and times have to lead to what the world already holds.
  auto all = drawAlliances(sky(*world), world->now(), world->now() / 3600 * 3600);
  ASSERT_EQ(ids.size(), 49u);
  std::set<std::string> names, tags;
  for (int id : ids) {
    auto& one = alliance(*world, id);
    names.insert(one.title), tags.insert(one.tag);
    EXPECT_GE(one.members.size(), 20u) << one.title;
    EXPECT_LE(int(one.members.size()), one.room()) << one.title;
    EXPECT_TRUE(one.leader());
    // Ids start at 1 and the drawn list at 0, so alliance 1 is compared with all[0]. The JSON of
    // both summaries makes any differing field in them show.
    EXPECT_EQ(toJson(summaryOf(*world, one)), toJson(summaryOf(*world, all[size_t(id - 1)])));
  }
  EXPECT_EQ(names.size(), 49u);
  EXPECT_EQ(tags.size(), 49u);
}

TEST_F(Allies, whoJoinsIsTheirsAndEverybodyHears) {
  ASSERT_EQ(ask(CSRecommendGangReq()), Fine);
  auto list = heard<SCRecommendGangResp>()->list.vResult;
  ASSERT_EQ(list.size(), 20u);
  // The size is noted before joining, since the push, the member list and the state after quitting
  // are all measured against it.
  int id = list[0]._id, members = list[0].nMemNum;
  ASSERT_EQ(ask(CSJoinGangReq{.nGangID = id}), Fine);
  EXPECT_EQ(basic(pid).nGangID, id);
  EXPECT_EQ(basic(pid).nGangRLevel, 1);
  EXPECT_TRUE(told.front().as<SCJoinGangResp>());  // the client then knows how the new number has come
  auto counts = changesOf(other, GALIANCE_CURRENT_MEMBER_CHANGE);
  ASSERT_EQ(counts.size(), 1u);
  EXPECT_EQ(counts[0].nID, id);
  EXPECT_EQ(counts[0].nChangeTo, members + 1);

  EXPECT_EQ(ask(CSJoinGangReq{.nGangID = id}), HasAlliance);
  ASSERT_EQ(ask(CSGetGangMemReq{.nGangID = id}), Fine);
  EXPECT_EQ(int(heard<SCGetGangMemResp>()->list.vMem.size()), members + 1);
  ASSERT_EQ(ask(CSGetGangOptLogReq{.nSkip = 0, .nCnt = 20, .nGangId = id}), Fine);
  // The page starts with the newest entry, so with nSkip 0 the joining just done is the first
  // line.
  EXPECT_EQ(heard<SCGetGangOptLogResp>()->log.vInfo[0].text, basic(pid).strName + " joined the Alliance");

  ASSERT_EQ(ask(CSQuitGangReq{.nOK = 1}), Fine);
  EXPECT_EQ(basic(pid).nGangID, 0);
  EXPECT_EQ(int(alliance(*world, id).members.size()), members);
}

TEST_F(Allies, membersHearOfTheFightsOfWhoComesAndGoes) {
  constexpr int gyrfalcon = 90000071, radarStation = 33;
  int raider = another().pid;
  change(raider, [](Player& player) {
    player.building(CentrePlace)->nLevel = 10;
    player.force(gyrfalcon).nAlive = 300;
  });
  // The coming attack is aimed at this player, so his shield goes first.
  change(other, [](Player& player) {
    player.building(radarStation)->nLevel = player.building(CentrePlace)->nLevel = 10;
    dropShield(player);
  });
  ASSERT_EQ(ask(CSCreateGangReq{.sName = "Together", .strDeclare = "Hello"}), Fine);
  // The fleet leaves before `other` joins. The founder is no party to this fight and can learn of
  // it only through the new member.
  ASSERT_EQ(ask(raider, CSTroopGoOutReq{.nTargetPos = basic(other).nBasePos,
                                        .nType = TroopOutType_Player,
                                        .stFM = {.vTroop = {{gyrfalcon, 300}}}}),
            Fine);
  // Replays the pushed lists as a client would: a list with bReset empties the count, others add
  // to it. One list with a single battle gives 1, and a reset after it gives 0.
  auto attacks = [this] {
    size_t all = 0;
    for (auto& packet : told)
      if (auto* list = packet.as<SCBatIngListResp>()) all = list->bReset ? 0 : all + list->stInfo.vBattle.size();
    return all;
  };
  ASSERT_EQ(ask(other, CSJoinGangReq{.nGangID = basic(pid).nGangID}), Fine);
  EXPECT_EQ(attacks(), 1u);
  ASSERT_EQ(ask(other, CSQuitGangReq{.nOK = 1}), Fine);
  // Without this check, a count of 0 could also mean that no list was sent at all.
  ASSERT_TRUE(heard<SCBatIngListResp>());
  EXPECT_EQ(attacks(), 0u);
}

TEST_F(Allies, onlyOneTakesTheLastPlace) {
  int id = 1;
  // Fills up to one place below the limit: with room for 50 it stops at 49. The entries share one
  // pid, which is enough because only their number matters here.
  changeAlliance(id, [&](Alliance& all) {
    while (int(all.members.size()) < all.room() - 1) all.members.push_back({.pid = 5, .since = 0});
  });
  EXPECT_EQ(ask(other, CSJoinGangReq{.nGangID = id}), Fine);
  EXPECT_EQ(ask(CSJoinGangReq{.nGangID = id}), NoRoom);
  EXPECT_EQ(basic(pid).nGangID, 0);
}

TEST_F(Allies, aFounderLeadsUntilHeHandsOver) {
  build(CentrePlace, 5);
  int credits = basic(pid).nRMB;
  ASSERT_EQ(ask(CSCreateGangReq{.sName = "Together", .strDeclare = "<color=255,0,0,255>Привет</color>"}), Fine);
  int id = basic(pid).nGangID;
  EXPECT_EQ(credits, basic(pid).nRMB);  // its price is what the first alliance brings
  EXPECT_EQ(basic(pid).nGangRLevel, 5);
  auto* first = told.front().as<SCCreateGangResp>();
  ASSERT_TRUE(first);
  EXPECT_EQ(first->nOK, 1);
  ASSERT_TRUE(heard<SCGAlianInfoResp>(other));
  // The tag comes from the name, its first three letters in capitals, as the request gave none.
  EXPECT_EQ(heard<SCGAlianInfoResp>(other)->galianceInfo.vAliances[0].sShortName, "TOG");

  ASSERT_EQ(ask(other, CSCreateGangReq{.sName = "Together"}), Fine);
  // A taken name is no refusal of the request: it is answered with Fine, and nOK says 2 instead of
  // 1. No alliance comes of it, which is why `other` can still join below.
  EXPECT_EQ(heard<SCCreateGangResp>(other)->nOK, 2);
  EXPECT_EQ(ask(other, CSCreateGangReq{.sName = "To gether"}), BadName);
  ASSERT_EQ(ask(other, CSJoinGangReq{.nGangID = id}), Fine);
  // Whoever leads cannot simply go while there is another member. After the transfer below the
  // same request is Fine.
  EXPECT_EQ(ask(CSQuitGangReq{.nOK = 1}), NotNow);

  ASSERT_EQ(ask(CSGangMgrTtransferReq{.nPid = other}), Fine);
  EXPECT_EQ(basic(pid).nGangRLevel, 1);
  EXPECT_EQ(basic(other).nGangRLevel, 5);
  // The new leader's name is pushed once, so the list has exactly one text.
  EXPECT_EQ(textsOf(other, GALIANCE_LEADER_NAME_CHANGE), std::vector{basic(other).strName});
  EXPECT_EQ(ask(CSGangMgrTtransferReq{.nPid = other}), RankTooLow);  // a right that went while the dialog was open
  EXPECT_EQ(ask(CSGangMgrKickingReq{.nPid = other}), RankTooLow);
  ASSERT_EQ(ask(CSQuitGangReq{.nOK = 1}), Fine);
}

TEST_F(Allies, lettersTellWhatHappensToThem) {
  // Shows the first letter of the list pushed to this player, or a blank one if no list came. An
  // empty title therefore means that nothing was sent.
  auto letter = [&](int who) {
    auto* list = heard<SCGetEmailListResp>(who);
    return list ? list->stList.vEmail[0] : EMail();
  };
  ASSERT_EQ(ask(CSCreateGangReq{.sName = "Together"}), Fine);
  EXPECT_EQ(letter(pid).title, "Alliance Creation Reward");
  ASSERT_EQ(ask(other, CSJoinGangReq{.nGangID = basic(pid).nGangID}), Fine);
  EXPECT_EQ(letter(other).title, "Alliance Membership Reward");
  EXPECT_EQ(letter(other).nType, EMAIL_TYPE_UNION);
  // The letter's attachment is credited when it is claimed, not when the letter arrives, so the
  // count is taken in between.
  int before = player(other).items(14003);
  ASSERT_EQ(ask(other, CSGetEMailAttachmentsRewardReq{.id = letter(other)._id}), Fine);
  EXPECT_EQ(player(other).items(14003), before + 1);

  pass(74 * 3600);
  ASSERT_EQ(ask(CSOpenActivtyReq{.nID = 1}), Fine);
  EXPECT_EQ(letter(other).title, "Alien Siege Defense Available");

  ASSERT_EQ(ask(CSGangMgrKickingReq{.nPid = other}), Fine);
  EXPECT_EQ(letter(other).title, "Quitting Alliance Notification");
  // He is out of the alliance by now, so the letter itself has to carry its name.
  EXPECT_NE(letter(other).text.find("Together"), std::string::npos);
  ASSERT_EQ(ask(other, CSJoinGangReq{.nGangID = basic(pid).nGangID}), Fine);
  EXPECT_EQ(letter(other).title, "");  // gifts come once
}

TEST_F(Allies, neighboursComeToAPlayersAlliance) {
  build(CentrePlace, 8);
  ASSERT_EQ(ask(CSCreateGangReq{.sName = "Together"}), Fine);
  pass(3600);
  // The founder counts too: three neighbours have come within the hour, and six more by the end of
  // the next day.
  EXPECT_EQ(ours().members.size(), 4u);
  pass(86400);
  EXPECT_EQ(ours().members.size(), 10u);
  // Index 0 is the founder, so the next one is a neighbour who came by himself.
  int member = ours().members[1].pid;
  ASSERT_EQ(ask(CSGangMgrKickingReq{.nPid = member}), Fine);
  pass(86400);
  // A day would be time enough for him to come back, but one who was kicked stays away.
  EXPECT_FALSE(ours().member(member));

  ASSERT_EQ(ask(CSRecommendPlayerToGangReq{.nCnt = 20}), Fine);
  auto list = heard<SCRecommendPlayerToGangResp>()->list.vResult;
  ASSERT_GT(list.size(), 2u);
  // The other real player heads the list. The loop below starts at 1 to pass him over, so only
  // neighbours are invited and nobody has to answer by hand.
  EXPECT_EQ(list[0].pid, other);
  for (auto& found : list) EXPECT_EQ(allianceOf(*world, found.pid), 0);
  size_t before = ours().members.size();
  for (size_t i = 1; i < list.size(); i++) EXPECT_EQ(ask(CSGangInvitedToToinReq{.nPid = list[i].pid}), Fine);
  // Drops what the invitations themselves have brought, so that only the next 600 seconds are
  // counted.
  told.clear();
  pass(600);
  EXPECT_GT(ours().members.size(), before);
  size_t answers = 0;  // from each, whether he comes or not
  for (auto& packet : told)
    if (auto* lines = packet.as<SCGetChatLogsResp>())
      answers += size_t(std::ranges::count(lines->vChatLogs, CHAT_TYPE_USR, &ChatLog::nType));
  // With 20 found, 19 are invited and 19 chat lines must come, also from those who decline.
  EXPECT_EQ(answers, list.size() - 1);
}

TEST_F(Allies, aPlayerAcceptsAnInvitationOnce) {
  ASSERT_EQ(ask(CSCreateGangReq{.sName = "Together"}), Fine);
  ASSERT_EQ(ask(CSGangInvitedToToinReq{.nPid = other}), Fine);
  ASSERT_TRUE(heard<SCGetEmailListResp>(other));
  int mail = heard<SCGetEmailListResp>(other)->stList.vEmail[0]._id;
  ASSERT_EQ(ask(other, CSInvitationJoinNoticeReq{.nEMailId = mail, .nJoin = 1}), Fine);
  EXPECT_EQ(basic(other).nGangID, basic(pid).nGangID);
  EXPECT_EQ(changesOf(other, INVITATION_JOIN_OPT_STATE_CHANGE).size(), 1u);
  ASSERT_EQ(ask(other, CSQuitGangReq{.nOK = 1}), Fine);
  // The invitation is used up by the first acceptance, even though he has left again and the
  // letter's id is still known.
  EXPECT_EQ(ask(other, CSInvitationJoinNoticeReq{.nEMailId = mail, .nJoin = 1}), DoneAlready);
}

TEST_F(Allies, ranksMayWhatTheirTableSays) {
  foundTogether();
  auto credits = basic(pid).nRMB;
  // One request serves several kinds of edit: names and notices travel in the text, the emblem in
  // the number.
  auto edit = [&](int who, int type, const std::string& text, int value = 0) {
    return ask(who, CSGangMgrModifyNoticeReq{.sNotice = text, .nValue = value, .nType = type});
  };
  // Whoever joins starts at rank 1, too low for this; rank 4 below may change the announcement but
  // still not the name.
  EXPECT_EQ(edit(other, GangMgrModifyNotice_TYPE_Announcement, "No"), RankTooLow);
  EXPECT_EQ(ask(other, CSGangRankOperReq{.pid = pid, .nR = 1}), RankTooLow);
  ASSERT_EQ(ask(CSGangRankOperReq{.pid = other, .nR = 4}), Fine);
  EXPECT_EQ(edit(other, GangMgrModifyNotice_TYPE_Announcement, "Yes"), Fine);
  EXPECT_EQ(textsOf(pid, GALIANCE_DECLARE_CHANGE), std::vector<std::string>{"Yes"});
  EXPECT_EQ(edit(other, GangMgrModifyNotice_TYPE_GName, "Others"), RankTooLow);
  EXPECT_EQ(edit(pid, GangMgrModifyNotice_TYPE_GName, "Others"), Fine);
  EXPECT_EQ(edit(pid, GangMgrModifyNotice_TYPE_GNickname, "A_1"), BadInput);
  EXPECT_EQ(edit(pid, GangMgrModifyNotice_TYPE_GNickname, "AB1"), Fine);  // the first is free
  EXPECT_EQ(edit(pid, GangMgrModifyNotice_TYPE_Emblem, "", 3), Fine);
  // The new name and the emblem cost 1500 together, the first tag nothing.
  EXPECT_EQ(credits - basic(pid).nRMB, 1500);
  EXPECT_EQ(edit(pid, GangMgrModifyNotice_TYPE_GNickname, "AB2"), Fine);
  EXPECT_EQ(edit(pid, GangMgrModifyNotice_TYPE_GNickname, "AB2"), DoneAlready);
  EXPECT_EQ(edit(pid, GangMgrModifyNotice_TYPE_GName, "Others"), DoneAlready);
  // The second tag adds 200, from 1500 to 1700. The two requests that change nothing are refused
  // and cost nothing.
  EXPECT_EQ(credits - basic(pid).nRMB, 1700);
  int equal = another().pid;
  ASSERT_EQ(ask(equal, CSJoinGangReq{.nGangID = ours().id}), Fine);
  ASSERT_EQ(ask(CSGangRankOperReq{.pid = equal, .nR = 4}), Fine);
  // Kicking needs a higher rank than the other has: 4 against 4 is refused.
  EXPECT_EQ(ask(other, CSGangMgrKickingReq{.nPid = equal}), RankTooLow);
  EXPECT_EQ(ask(CSGangRankOperReq{.pid = equal, .nR = 5}), RankTooLow) << "there is one leader";

  // Length counts in characters, not bytes: 20 of these take 60 bytes in UTF-8 and fit, while one
  // more character is too long. A lone \xff is no valid UTF-8 and is refused as bad, not as long.
  std::string longest;
  for (int i = 0; i < 20; i++) longest += "星";
  for (auto& [title, refusal] : {std::pair{longest, Fine}, {longest + "!", InputOutOfRange}, {"\xff", BadInput}}) {
    CSModifyRNameReq titles;
    titles.grnames.vRame.assign(5, {title});
    EXPECT_EQ(ask(titles), refusal) << title;
  }

  ASSERT_EQ(ask(CSSetGangCareerReq{.pid = other, .nCareerType = 2}), Fine);
  EXPECT_EQ(textsOf(other, GALIANCE_CAREER_2_CHANGE), std::vector{basic(other).strName});
  ASSERT_EQ(ask(CSGangMgrKickingReq{.nPid = other}), Fine);
  // Careers count from 1 and posts from 0, so career 2 is posts[1]. Kicking its holder leaves 0
  // there and not a stranger's pid.
  EXPECT_EQ(ours().posts[1], 0);
  EXPECT_EQ(basic(other).nGangID, 0);
}

TEST_F(Allies, aMonthPassesAndIsKept) {
  ASSERT_EQ(ask(CSRecommendGangReq()), Fine);
  int id = heard<SCRecommendGangResp>()->list.vResult[0]._id;
  ASSERT_EQ(ask(CSJoinGangReq{.nGangID = id}), Fine);
  for (int day = 0; day < 31; day++) {
    // On days 0 and 1 he counts as present, later as away, though he still donates daily. The day
    // is captured by value because the world keeps the function beyond this line.
    world->isHere = [day](int) { return day < 2; };  // then he only looks in
    // Stops at the first technology that takes a donation, so there is one successful donation a
    // day, whichever technology is open at the time.
    EXPECT_TRUE(std::ranges::any_of(tables::alliance_technology_index, [&](auto& technology) {
      return ask(CSTechGongxianReq{.UnitID = technology.id, .nPos = 1}) == Fine;
    })) << day;
    pass(86400);
  }
  EXPECT_EQ(basic(pid).nGangRLevel, 4);  // by diligence
  // Runs what the rules do when a player comes, so that the state compared below includes it.
  change([](Player& player) {
    for (auto& come : RuleBook::all().comes) come(player);
  });
  auto members = ours().members.size();
  EXPECT_GT(members, 20u);
  EXPECT_FALSE(ours().fights.empty());  // rallies of neighbours
  auto before = Fields::write(ours());
  // The old world has to be gone before `open`, so that the alliance is read from what was stored.
  // Comparing its written fields catches any that are not kept.
  world.reset();
  open();
  EXPECT_EQ(Fields::write(ours()), before);
  pass(30);
  EXPECT_EQ(ask(CSGetGangMemReq{.nGangID = id}), Fine);
  EXPECT_EQ(heard<SCGetGangMemResp>()->list.vMem.size(), members);
}

/// Who belongs nowhere can change from one version to the next.
TEST_F(Allies, lonersNextDoorStayStrangers) {
  ASSERT_EQ(ask(CSRecommendGangReq()), Fine);
  ASSERT_EQ(ask(CSJoinGangReq{.nGangID = heard<SCRecommendGangResp>()->list.vResult[0]._id}), Fine);
  int loner = ours().members[1].pid;
  // Takes him out of the list without kicking him, so he still lives next door but belongs
  // nowhere. A day later he must exist and still not be counted as a member.
  changeAlliance(ours().id,
                 [&](Alliance& all) { std::erase_if(all.members, [&](auto& m) { return m.pid == loner; }); });
  pass(86400);
  EXPECT_TRUE(personOf(*world, loner));
  EXPECT_FALSE(ours().member(loner));
}

TEST_F(Allies, theInvitedNeedOnlyRoom) {
  ASSERT_EQ(ask(CSCreateGangReq{.sName = "Together"}), Fine);
  int id = basic(pid).nGangID;
  ASSERT_EQ(ask(CSModifyGangJoinConReq{.nCommandLevel = 12, .bTurnOnJoinCond = 1}), Fine);
  // The condition holds for those who ask by themselves. The invitation below lets the same player
  // in at the same level.
  EXPECT_EQ(ask(other, CSJoinGangReq{.nGangID = id}), NeedsOtherLevel);
  ASSERT_EQ(ask(CSGangInvitedToToinReq{.nPid = other}), Fine);
  int mail = heard<SCGetEmailListResp>(other)->stList.vEmail[0]._id;
  EXPECT_EQ(ask(other, CSInvitationJoinNoticeReq{.nEMailId = mail, .nJoin = 1}), Fine);
  EXPECT_EQ(basic(other).nGangID, id);
}

TEST_F(Allies, nobodyLeadsWithoutBeingTold) {
  foundTogether();
  ASSERT_EQ(ask(CSGangMgrTtransferReq{.nPid = other}), Fine);
  ASSERT_TRUE(heard<SCGetEmailListResp>(other));
  EXPECT_EQ(heard<SCGetEmailListResp>(other)->stList.vEmail[0].title, "You now lead Together");
  // The stored log has its newest entry at the back, the reverse of the page that clients get.
  EXPECT_EQ(ours().log.back().text, basic(other).strName + " leads the Alliance now");
}

/// Where a neighbour leads, others follow him: a player does not have to, and finds a store with something in it.
TEST_F(Allies, neighboursLeadTheirOwn) {
  ASSERT_EQ(ask(CSJoinGangReq{.nGangID = 7}), Fine);
  EXPECT_FALSE(ours().stock.empty());
  // Makes the player an officer and then gives the leader's entry a pid that belongs to nobody.
  // The place is empty with a player of high rank at hand, and still a neighbour has to take it.
  changeAlliance(7, [&](Alliance& all) {
    all.member(pid)->rank = Alliance::Officer;
    all.member(all.leader())->pid = 999'999'999;  // he has left the star zone
  });
  pass(601);
  EXPECT_NE(ours().leader(), pid);
  EXPECT_TRUE(personOf(*world, ours().leader()));
}

TEST_F(Allies, whoWasAwayForLongDoesNotLead) {
  ASSERT_EQ(ask(CSJoinGangReq{.nGangID = 7}), Fine);
  changeAlliance(7, [&](Alliance& all) {
    // Leaves the player as the only member, with no leader beside him.
    std::erase_if(all.members, [&](auto& member) { return member.pid != pid; });  // they have left the star zone
    // Puts `grown` back by two years, 63,072,000 seconds, so the alliance has that much to catch
    // up on. Neighbours fill it again, and one of them leads rather than the player who was there
    // first.
    all.grown -= 2 * 365 * 86400;                                                 // and others have come
  });
  pass(601);
  EXPECT_GT(ours().members.size(), 1u);
  EXPECT_NE(ours().leader(), pid);
}

TEST_F(Allies, neighboursGoOnWithoutPlayers) {
  ASSERT_EQ(ask(CSJoinGangReq{.nGangID = 7}), Fine);
  ASSERT_EQ(ask(CSQuitGangReq{.nOK = 1}), Fine);
  // This reference is read again after both rounds of changes, so the alliance has to stay the
  // same object in the world.
  auto& left = alliance(*world, 7);
  // The leader is replaced in two ways: while somebody is here, as time passes; while nobody is,
  // at the moment a player comes. The second round therefore lets no time pass after the loss.
  for (bool stays : {true, false}) {
    world->isHere = [=](int) { return stays; };
    pass(1200);
    changeAlliance(7, [](Alliance& all) { all.member(all.leader())->pid = 999'999'999; });  // he has left the star zone
    if (stays) pass(601);
    else change([](Player& player) { player.world.come(player); });
    EXPECT_TRUE(personOf(*world, left.leader())) << stays;
    // The entry of the lost leader has to go as well, not just his rank.
    EXPECT_FALSE(left.member(999'999'999)) << stays;
  }
}

/// Their page, list and log are open while it happens.
TEST_F(Allies, membersHearWhoComesGoesAndChangesHisName) {
  // Gives the newest line of the log page pushed to this player, or an empty text if none was.
  // Nobody asks for the page here, so it has to arrive by itself.
  auto lastLine = [&](int who) {
    auto* page = heard<SCGetGangOptLogResp>(who);
    return page ? page->log.vInfo.front().text : "";
  };
  foundTogether();
  EXPECT_EQ(lastLine(pid), basic(other).strName + " joined the Alliance");
  // Kept before the change, since the log line names both the old and the new name.
  auto before = basic(pid).strName;
  ASSERT_EQ(ask(CSChangeNameReq{.strName = "Bert"}), Fine);
  ASSERT_TRUE(heard<SCGAlianInfoResp>(other));
  EXPECT_EQ(heard<SCGAlianInfoResp>(other)->galianceInfo.vAliances[0].strLeader, "Bert");
  EXPECT_EQ(lastLine(other), before + " is called Bert now");
  ASSERT_EQ(ask(other, CSQuitGangReq{.nOK = 1}), Fine);
  EXPECT_EQ(lastLine(pid), basic(other).strName + " left the Alliance");
}

TEST_F(Allies, aStrangerDoesNotWipeTheLog) {
  foundTogether();
  int stranger = another().pid, joined = 0;
  changeAlliance(basic(pid).nGangID, [&](Alliance& all) {
    for (int i = 0; i < 40; i++) all.note(Alliance::Announced, std::to_string(i), world->now());
  });
  size_t before = ours().log.size();
  for (int i = 0; i < 80; i++) {
    // Counts only the joinings that succeed: of 80 tries 10 do. After a refused one there is
    // nothing to quit, so the result of the next request is not looked at.
    joined += ask(stranger, CSJoinGangReq{.nGangID = basic(pid).nGangID}) == Fine;
    ask(stranger, CSQuitGangReq{.nOK = 1});
  }
  EXPECT_EQ(joined, 10);
  // Ten joinings and ten departures would make 20 lines, but they add only two to the log.
  EXPECT_EQ(ours().log.size(), before + 2);
  // Here the names differ, so these are 200 separate entries, more than the log keeps.
  for (int i = 0; i < 200; i++)
    changeAlliance(basic(pid).nGangID,
                   [&](Alliance& all) { all.note(Alliance::Joined, "Crowd " + std::to_string(i), world->now()); });
  EXPECT_EQ(std::ranges::count(ours().log, int(Alliance::Announced), &GangOptItem::nType), 40);
  // The log holds 90 lines. The 40 announcements survive the crowd, which leaves 50 for the rest.
  EXPECT_EQ(ours().log.size(), 90u);
}

TEST_F(Allies, nobodyWasSeenBeforeHeJoined) {
  build(CentrePlace, 8);
  ASSERT_EQ(ask(CSCreateGangReq{.sName = "Together"}), Fine);
  pass(3600);
  ASSERT_EQ(ask(CSGetGangMemReq{.nGangID = basic(pid).nGangID}), Fine);
  ASSERT_EQ(heard<SCGetGangMemResp>()->list.vMem.size(), 4u);
  // A time of 0 is allowed. Any other must not lie before the member's own joining, which for
  // neighbours falls within the hour just passed.
  for (auto& member : heard<SCGetGangMemResp>()->list.vMem)
    EXPECT_TRUE(!member.nOnlineTime || member.nOnlineTime >= ours().member(member.pid)->since) << member.strName;
}
