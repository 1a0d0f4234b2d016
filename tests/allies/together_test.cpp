/*
 * Two players, pid and other, go through alliance life over the game's own requests: chat, notice
 * board, help with upgrades, research and shop. A test sends a request with ask and checks its
 * refusal code, then reads the packets that reached either player or looks straight into the
 * world's state. Time moves when a test calls pass, in seconds, so end times and cooldowns can be
 * compared exactly. State that would take long to earn is set directly with build, change and
 * changeAlliance.
 */
#include "gen/protocol/alliance.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/buildings.h"
#include "gen/protocol/chat.h"
#include "gen/protocol/commander.h"
#include "gen/protocol/mail.h"
#include "gen/tables/alliance_store_Store.h"
#include "tests/allies/Allies.h"

static constexpr int station = 21;  // a place

TEST_F(Allies, membersChatAndWriteToAll) {
  foundTogether();
  ASSERT_EQ(ask(CSSendChatReq{.nSendType = CHAT_TYPE_UNION, .nChatID = -1, .strText = "Hello"}), Fine);
  ASSERT_TRUE(heard<SCGetChatLogsResp>(other));
  // The long first line presses on the title's length: the title must keep the ending "(To All)"
  // and still be shorter than EMAIL_TITLE_LEN.
  std::string words(200, 'x');
  ASSERT_EQ(ask(CSSendChatReq{.nSendType = SEND_EMIAL_TYPE_MASS, .nChatID = -1, .strText = words + "\n (To All)"}),
            Fine);
  ASSERT_TRUE(heard<SCGetEmailListResp>(other));
  auto mail = heard<SCGetEmailListResp>(other)->stList.vEmail[0];
  EXPECT_EQ(mail.nType, EMAIL_TYPE_USR);
  EXPECT_TRUE(mail.title.ends_with("(To All)"));
  EXPECT_LT(mail.title.size(), size_t(EMAIL_TITLE_LEN));
  ASSERT_EQ(ask(other, CSQuitGangReq{.nOK = 1}), Fine);
  EXPECT_EQ(ask(other, CSSendChatReq{.nSendType = SEND_EMIAL_TYPE_MASS, .nChatID = -1, .strText = "x"}), HasNoAlliance);
}

TEST_F(Allies, visitorsWriteOnTheBoard) {
  ASSERT_EQ(ask(CSCreateGangReq{.sName = "Together"}), Fine);
  int id = basic(pid).nGangID;
  EXPECT_EQ(ask(other, CSSetGangLeavContentReq{.text = " \n", .nGangId = id}), BadInput);
  ASSERT_EQ(ask(other, CSSetGangLeavContentReq{.text = "<b>你好</b>", .nGangId = id}), Fine);
  // A second between the two posts gives them a clear order; the older one is expected first.
  pass(1);
  ASSERT_EQ(ask(CSSetGangLeavContentReq{.text = "Hello", .nGangId = id}), Fine);
  ASSERT_EQ(ask(other, CSGetGangLeavContentReq{.nSkip = 0, .nCnt = 20, .nGangId = id}), Fine);
  auto posts = heard<SCGetGangLeavContentResp>(other)->textInfo.vInfo;
  ASSERT_EQ(posts.size(), 2u);
  EXPECT_EQ(posts[0].text, "<b>你好</b>");
  EXPECT_EQ(posts[0].nGangMember, 0);
  EXPECT_EQ(posts[1].text, "Hello");
  EXPECT_EQ(posts[1].nGangMember, 1);
}

TEST_F(Allies, noNeighborRepeatsAnotherOnABoard) {
  ASSERT_EQ(ask(CSRecommendGangReq{}), Fine);
  // Copied, because the requests inside the loop bring new packets while the list is still being
  // walked.
  for (auto& all : std::vector(heard<SCRecommendGangResp>()->list.vResult)) {
    ASSERT_EQ(ask(CSGetGangLeavContentReq{.nSkip = 0, .nCnt = 20, .nGangId = all._id}), Fine);
    // A new set for each board: two alliances may share a text, but one board may not show it
    // twice.
    std::set<std::string> said;
    for (auto& post : heard<SCGetGangLeavContentResp>()->textInfo.vInfo)
      EXPECT_TRUE(said.insert(post.text).second) << post.text;
    EXPECT_FALSE(said.empty());
  }
}

TEST_F(Allies, noNeighborRepeatsWhatAnotherHasJustSaid) {
  ASSERT_EQ(ask(CSRecommendGangReq{}), Fine);
  ASSERT_EQ(ask(CSJoinGangReq{.nGangID = int(heard<SCRecommendGangResp>()->list.vResult[0]._id)}), Fine);
  // A text heard for the first time starts at 0, so its whole time stamp counts as the gap and
  // passes.
  std::map<std::string, int> said;  // and when
  // Twenty rounds of 1,200 seconds move the clock by 24,000, more than the 18,000 that must lie
  // between two uses of a text, so there is time for a text to come back.
  for (int i = 0; i < 20; i++) {
    // Taking the packets out of told makes each count once. A line read twice would be compared
    // with itself, a gap of 0.
    for (auto& packet : std::exchange(told, {}))
      if (auto* news = packet.as<SCGetChatLogsResp>())
        for (auto& line : news->vChatLogs) {
          if (line.nType != CHAT_TYPE_UNION) continue;
          int& last = said[line.text];
          EXPECT_GE(line.nCreateTime - last, 5 * 3600) << line.text;
          last = line.nCreateTime;
        }
    pass(20 * 60);
  }
  EXPECT_GE(said.size(), 5u);
}

TEST_F(Allies, memberShortensAnothersWork) {
  foundTogether();
  build(CentrePlace, 20), build(station, 12);
  ASSERT_EQ(ask(CSBudLevelUpReq{.nPos = station}), Fine);
  int work = player(pid).countdown(Upgrade, station)->id;
  // This is 1 before help has been asked for, so the value does not mean that a request is out.
  EXPECT_EQ(player(pid).countdown(work)->askedHelp, 1);
  // The end is an absolute time, so it moves through help and not through the clock.
  int64_t end = player(pid).countdown(work)->end();
  ASSERT_EQ(ask(CSGangCDAddHelpReq{.nCDID = work}), Fine);
  EXPECT_EQ(ask(CSGangCDAddHelpReq{.nCDID = work}), DoneAlready);
  // The number counts what others want from a player, so his own request does not raise his own.
  EXPECT_EQ(basic(pid).nNeedGangHelp, 0);
  EXPECT_EQ(basic(other).nNeedGangHelp, 1);
  ASSERT_EQ(ask(CSChangeNameReq{.strName = "Bert"}), Fine);
  ASSERT_TRUE(heard<SCGangCDListChange>(other));
  EXPECT_EQ(heard<SCGangCDListChange>(other)->vAdds.at(0).strName, "Bert") << "he may be looking at the list";

  ASSERT_EQ(ask(other, CSGangCDDoHelpReq{.nCDID = work}), Fine);
  EXPECT_EQ(end - player(pid).countdown(work)->end(), 60);
  ASSERT_TRUE(heard<CSGangCDNotify>());
  EXPECT_EQ(heard<CSGangCDNotify>()->info.strName, basic(other).strName);
  ASSERT_TRUE(heard<SCGangCDListChange>());
  EXPECT_EQ(heard<SCGangCDListChange>()->vChange[0].nHelpNum, 1);
  EXPECT_EQ(basic(other).nNeedGangHelp, 0);
  EXPECT_EQ(basic(other).nGangHonor, 20);
  EXPECT_EQ(ask(other, CSGangCDDoHelpReq{.nCDID = work}), NoHelpWanted);

  // The upgrade runs on under the same id while its owner changes alliance. A mark kept for the
  // countdown alone would answer DoneAlready here, as it did above.
  ASSERT_EQ(ask(CSGangMgrTtransferReq{.nPid = other}), Fine);
  ASSERT_EQ(ask(CSQuitGangReq{.nOK = 1}), Fine);
  ASSERT_EQ(ask(CSCreateGangReq{.sName = "Another"}), Fine);
  EXPECT_EQ(ask(CSGangCDAddHelpReq{.nCDID = work}), Fine) << "these have not been asked yet";
}

TEST_F(Allies, neighboursHelpAndAskForIt) {
  ASSERT_EQ(ask(CSRecommendGangReq()), Fine);
  ASSERT_EQ(ask(CSJoinGangReq{.nGangID = heard<SCRecommendGangResp>()->list.vResult[0]._id}), Fine);
  build(CentrePlace, 20), build(station, 12);
  ASSERT_EQ(ask(CSBudLevelUpReq{.nPos = station}), Fine);
  ASSERT_EQ(ask(CSGangCDAddHelpReq{.nCDID = player(pid).countdown(Upgrade, station)->id}), Fine);
  int64_t end = player(pid).countdown(Upgrade, station)->end();
  for (int minute = 0; minute < 20; minute++) pass(60);
  // Five helps, each worth 60 seconds plus effect 5005: with an effect of 0 the end moves by 300
  // seconds.
  EXPECT_EQ(end - player(pid).countdown(Upgrade, station)->end(),
            5 * (60 + player(pid).effect(5005)));  // as often as the Embassy takes it

  pass(2 * 3600);
  // No time passes between leaving and coming back, so the same number must return.
  int wanted = basic(pid).nNeedGangHelp, id = basic(pid).nGangID;
  EXPECT_GT(wanted, 5);
  ASSERT_EQ(ask(CSQuitGangReq{.nOK = 1}), Fine);
  EXPECT_EQ(basic(pid).nNeedGangHelp, 0);
  ASSERT_EQ(ask(CSJoinGangReq{.nGangID = id}), Fine);
  EXPECT_EQ(basic(pid).nNeedGangHelp, wanted) << "they still want it";
  // An id of 0 helps with everything that is open. With 6 requests waiting, that earns 6 * 20 =
  // 120 honor.
  ASSERT_EQ(ask(CSGangCDDoHelpReq{.nCDID = 0}), Fine);
  EXPECT_EQ(basic(pid).nNeedGangHelp, 0);
  EXPECT_EQ(basic(pid).nGangHonor, wanted * 20);
}

TEST_F(Allies, donationsBecomeResearchForAll) {
  foundTogether();
  auto letters = [this] {  // since the last request
    return std::ranges::count(mails(), "Research can begin", &EMail::title);
  };
  constexpr int legion = 104;
  // Leaves the technology 60 points short of its next level, if it had none before. One donation
  // must not fill it, and two must.
  changeAlliance(basic(pid).nGangID, [&](Alliance& all) {
    for (auto& technology : all.technologies)
      if (technology.UnitID == legion) addPoints(technology, nextLevel(technology)->Points - 60);
  });
  ASSERT_EQ(ask(other, CSTechGongxianReq{.UnitID = legion, .nPos = 1}), Fine);
  EXPECT_EQ(changesOf(pid, GANGTECH_CURPOINT).size(), 1u);  // the other member sees it grow
  // Neither rank nor points suffice here, and the rank is what gets reported. The leader, who has
  // the rank, hears NotNow.
  EXPECT_EQ(ask(other, CSGangTechLevelUpReq{.UnitID = legion}), RankTooLow);
  EXPECT_EQ(ask(CSGangTechLevelUpReq{.UnitID = legion}), NotNow);
  ASSERT_EQ(ask(CSTechGongxianReq{.UnitID = legion, .nPos = 1}), Fine);
  EXPECT_EQ(basic(pid).nGangHonor, 200);
  EXPECT_EQ(letters(), 1) << "now he can begin";
  // No request comes in between, so the first letter stays in the count and a repeated one would
  // make it 2.
  for (int hour = 0; hour < 5; hour++) {
    pass(3600);
    EXPECT_EQ(letters(), 1);
  }
  EXPECT_EQ(ask(CSTechGongxianReq{.UnitID = legion, .nPos = 1}), DoneAlready);  // full
  ASSERT_EQ(ask(CSGangTechLevelUpReq{.UnitID = legion}), Fine);
  auto countdown = changesOf(other, GANGTECHLEVUP_CDID);
  ASSERT_EQ(countdown.size(), 1u);
  EXPECT_TRUE(player(other).countdown(countdown[0].nChangeTo));
  EXPECT_EQ(changesOf(other, GANGTECHLEVUP_DATAID)[0].nChangeTo, legion);
  build(37, 1);  // the Hall of War
  // Read after the Hall is built, so the difference below comes from the research alone.
  int before = basic(pid).nRallyShipMax;
  pass(60600);
  // Changes nothing itself, but takes the player through the same path as a real change before his
  // figures are read.
  change([](Player&) {});
  EXPECT_EQ(basic(pid).nRallyShipMax - before, 10000);
  EXPECT_FALSE(player(other).countdown(AllianceResearch, 0));
}

TEST_F(Allies, tenDonationsWantToBeWaitedFor) {
  foundTogether();
  for (int i = 0; i < 10; i++) ASSERT_EQ(ask(CSTechGongxianReq{.UnitID = 102, .nPos = 1}), Fine) << i;
  EXPECT_EQ(ask(CSTechGongxianReq{.UnitID = 102, .nPos = 1}), NotNow);
  int credits = basic(pid).nRMB;
  ASSERT_EQ(ask(CSUseGoldspeedToolReq{.nCDID = player(pid).countdown(Donation, 0)->id}), Fine);
  // Five hours at that rate are 5 * 125 / 4 = 156.25, which fits 157 when rounded up.
  EXPECT_EQ(credits - basic(pid).nRMB, 157);  // 125 for each four hours
  EXPECT_EQ(ask(CSTechGongxianReq{.UnitID = 102, .nPos = 1}), Fine);
  ASSERT_EQ(ask(CSGetGangPointAndHonorRankReq{.nRankType = EVERYDAY_GANGAPOIT_HONOR_RANKINGS}), Fine);
  // Ten donations and the one after the wait; the refused one adds nothing.
  EXPECT_EQ(heard<SCGetGangPointAndHonorRankResp>()->vRankDisplayArray[0].nGangPoint, 11 * 40);
}

TEST_F(Allies, theLastPieceIsSoldOnce) {
  foundTogether();
  constexpr int entry = 1, price = 3000;
  // Both can afford the piece, so what stops the second buyer later is the stock and not his
  // honor.
  for (int who : {pid, other}) change(who, [](Player& player) { player.basic().nGangHonor = price; });
  EXPECT_EQ(ask(CSGangShopBuyReq{.nXlsID = entry, .nBuyType = 0, .nBuyCnt = 1}), NoResources);
  // One point more than the price, so that exactly 1 is left after the purchase.
  changeAlliance(basic(pid).nGangID, [](Alliance& all) { all.points = price + 1; });
  EXPECT_EQ(ask(other, CSGangShopBuyReq{.nXlsID = entry, .nBuyType = 0, .nBuyCnt = 1}), RankTooLow);
  ASSERT_EQ(ask(CSGangShopBuyReq{.nXlsID = entry, .nBuyType = 0, .nBuyCnt = 1}), Fine);
  EXPECT_EQ(ours().points, 1);
  int item = tables::alliance_store_Store.find(entry)->store_item_id, had = player(other).items(item);
  // Type 0 stocks the shop from the alliance's points and needs rank; type 1 takes the piece out
  // for a member's own honor.
  ASSERT_EQ(ask(other, CSGangShopBuyReq{.nXlsID = entry, .nBuyType = 1, .nBuyCnt = 1}), Fine);
  EXPECT_EQ(ask(CSGangShopBuyReq{.nXlsID = entry, .nBuyType = 1, .nBuyCnt = 1}), NotInStock);
  EXPECT_EQ(player(other).items(item), had + 1);
  EXPECT_EQ(basic(other).nGangHonor, 0);
  EXPECT_EQ(basic(pid).nGangHonor, price);
}
