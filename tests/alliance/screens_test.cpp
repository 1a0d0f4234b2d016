/*
 * Tests how the alliance screens behave over time: what they ask the server for, how they take
 * late, repeated, empty or refused answers, and what survives a lost connection. The tests send
 * answers and single changes into an open screen and compare the visible texts and the recorded
 * requests with what the player should meet. Many change the data between a question and its
 * confirmation, since a dialog must judge by the state at the tap and not at its opening. Rank and
 * membership come from the fixture and are altered first where a case needs others.
 */
#include "src/app/layers/alliance/Screens.h"
#include "common/Parameters.h"
#include "gen/protocol/alliance.h"
#include "gen/protocol/allianceWork.h"
#include "gen/protocol/commander.h"
#include "gen/protocol/session.h"
#include "src/app/layers/building/Screens.h"
#include "src/app/layers/commander/Screens.h"
#include "tests/alliance/Allied.h"

class Alliance : public Allied {};

TEST_F(Alliance, keepsItsLogInOrderAndFetchesTheRest) {
  open<UnionLayer>();
  // Makes count entries whose text equals their time, falling from newest, and then turns them
  // round: the screen gets the oldest first and has to sort them itself.
  auto page = [](int newest, int count) {
    SCGetGangOptLogResp r;
    for (int i = 0; i < count; i++) r.log.vInfo.push_back({std::to_string(newest - i), 1 + i % 9, newest - i});
    std::ranges::reverse(r.log.vInfo);
    networkManager->receive(r);
  };
  page(100, 20);
  EXPECT_EQ(text("Panel_log/Panel_log_announce/Text_log"), "100");
  tap("Panel_log");
  auto& list = at<List>("Panel_log_expand/Panel_log/ScrollView_log");
  // Pulling at the end of the list asks for the next page, and nSkip is the number of entries
  // already there.
  list.onScroll(ScrollEvent::toTop);
  play(.1f);
  ASSERT_TRUE(lastSent<CSGetGangOptLogReq>());
  EXPECT_EQ(lastSent<CSGetGangOptLogReq>()->nSkip, 20);
  // 100 to 81 are known and the page holds 82 to 63, so 82 and 81 must be dropped as known and
  // eighteen entries are added.
  page(82, 20);  // meanwhile two things have happened, so that two are told again
  list.scrollTo({0, 100});
  play(.1f);
  EXPECT_NE(rows("Panel_log_expand/Panel_log/ScrollView_log", "Text_log").find("66 65 64 63 "), std::string::npos);
  sent.clear();
  // An empty page does not mark the end for good: two pulls, each after an empty answer, send two
  // requests.
  page(0, 0);
  list.onScroll(ScrollEvent::toTop);
  page(0, 0);
  list.onScroll(ScrollEvent::toTop);
  play(.1f);
  EXPECT_EQ(sentOf<CSGetGangOptLogReq>(), 2) << "there may be more by now";

  // Its time is later than 100, but it answers the pull for older entries, so the headline keeps
  // what it shows.
  networkManager->receive(SCGetGangOptLogResp{.log = {{{"late", 1, 200}}}});
  EXPECT_EQ(text("Panel_log/Panel_log_announce/Text_log"), "100") << "a further page stands below";
  // Another layer covers the screen and goes again. On return the log is asked for from the
  // beginning, with nSkip 0, and not continued where it stood.
  utils::pushLayer<CityBuffLayer>();
  utils::popLayer();
  play(.1f);
  EXPECT_EQ(lastSent<CSGetGangOptLogReq>()->nSkip, 0);
  page(102, 20);
  EXPECT_EQ(text("Panel_log/Panel_log_announce/Text_log"), "102") << "it has happened while he was away";
  // Nobody has asked for this one; a single entry pushed by the server goes straight to the
  // headline.
  page(103, 1);
  EXPECT_EQ(text("Panel_log/Panel_log_announce/Text_log"), "103") << "it happens while he looks";
}

TEST_F(Alliance, opensNothingBelowWhatADoubleTapHasClosed) {
  open<UnionLayer>();
  tap("Panel_log");
  // The log must be fully open first; then the first tap closes it and the second lands on a
  // button that lies beneath.
  play(1);
  for (int i = 0; i < 2; i++) director->tap({84, 54});  // closes the log, and lies on MAIL ALL
  play(.3f);
  EXPECT_FALSE(seen("Panel_log_expand"));
  EXPECT_EQ(top(), "UnionLayer");
}

TEST_F(Alliance, endsWithAllItsScreens) {
  open<UnionLayer>();
  tap("Panel_bottom/Panel_manage");
  tap("Panel_menu/Button_quit");
  tap("Panel_buy_confirm/Button_confirm");
  EXPECT_TRUE(lastSent<CSQuitGangReq>());
  // Going back uncovers the main screen, which asks for the log whenever it returns. After a
  // request to quit it must not, so the quit stays the last request sent.
  tap("Panel_topbar/Button_back");
  EXPECT_TRUE(lastSent<CSQuitGangReq>()) << "whoever leaves may not ask for news any more";
  // An id of 0 means that the player has no alliance now: all its screens close together, and just
  // a notice remains.
  changes(GANGID_CHANGE, 0, 0);
  play(.3f);
  EXPECT_FALSE(shows("UnionLayer"));
  EXPECT_FALSE(shows("UnionManagerLayer"));
  EXPECT_EQ(top(), "NoticeLayer");
}

// A leader may not leave others behind. When he is the last member, the same button disbands the
// alliance instead.
TEST_F(Alliance, isLedByOneWhoMayOnlyLeaveLast) {
  changes(GANG_RLEVEL, 0, 5);
  open<UnionManagerLayer>(own);
  tap("Panel_menu/Button_quit");
  EXPECT_EQ(top(), "NoticeLayer");
  play(3);
  changes(GALIANCE_CURRENT_MEMBER_CHANGE, own, 1);
  EXPECT_EQ(text("Panel_menu/Button_quit/Text_title"), "Disband Alliance");
  tap("Panel_menu/Button_quit");
  EXPECT_EQ(top(), "CommonConfirmView");
  // The question was asked for one member and is confirmed with two. The number is checked again
  // at the tap, so nothing is sent.
  changes(GALIANCE_CURRENT_MEMBER_CHANGE, own, 2);
  tap("Panel_buy_confirm/Button_confirm");
  EXPECT_EQ(sentOf<CSQuitGangReq>(), 0) << "somebody has joined meanwhile";
  changes(GALIANCE_CURRENT_MEMBER_CHANGE, own, 1);
  play(3);
  tap("Panel_menu/Button_quit");
  tap("Panel_buy_confirm/Button_confirm");
  EXPECT_EQ(sentOf<CSQuitGangReq>(), 1);
}

TEST_F(Alliance, thatHasEndedHasNoPage) {
  // No summary is known for id 99, so the page depends on the answer, and an error closes it.
  utils::createView1<ViewUnionLayer>(99, true);
  play(.3f);
  networkManager->receive(SCErrorMsg{});
  play(.3f);
  EXPECT_FALSE(shows("ViewUnionLayer"));
}

TEST_F(Alliance, showsOnlyWhatTheRankMayDo) {
  open<UnionManagerLayer>(own);
  EXPECT_TRUE(seen("Panel_menu/Button_alliance setting"));
  EXPECT_FALSE(seen("Panel_menu/Button_viewbanner"));
  // The rank drops while the screen is open: the buttons have to follow without its being opened
  // again, and quitting stays possible for everybody.
  changes(GANG_RLEVEL, 0, 2);
  play(.3f);
  EXPECT_FALSE(seen("Panel_menu/Button_alliance setting"));
  EXPECT_TRUE(seen("Panel_menu/Button_quit"));
}

TEST_F(Alliance, isFoundedForMoneyByASmallBase) {
  playerData().stBasic.nGangID = 0;
  // Level 6 founds free of charge. Level 5 is asked to pay, which succeeds with 5000 credits and
  // fails with 10.
  for (auto [level, price, credits] : {std::tuple{6, false, 0}, {5, true, 5000}, {5, true, 10}}) {
    SCOPED_TRACE(std::to_string(level) + " " + std::to_string(credits));
    playerData().stBasic.nRMB = credits;
    changes(BUILDING_CGN_LEVEL, 26, level);
    open<SearchUnionLayer>();
    tap("Panel_bottom/Button_creatalliance");
    tap("Panel_creatalliance_bg/Panel_create/Button_create");
    EXPECT_TRUE(sent.empty()) << "it has no name";
    write("Panel_creatalliance_bg/Panel_create/TextField_1", "Vega_7");
    tap("Panel_creatalliance_bg/Panel_create/Button_create");
    if (price) tap("Panel_buy_confirm/Button_now");
    // The comparison gives 0 or 1, which is just the number of requests expected.
    EXPECT_EQ(sentOf<CSCreateGangReq>(), !price || credits >= utils::getParaValue(para::AlliancePrice));
    networkManager->receive(SCCreateGangResp{.nOK = 3});
  }
}

TEST_F(Alliance, wipesWhatCanBeNoName) {
  open<UnionManageChangeInfoLayer>(own);
  for (auto& [head, wrong, why] : {std::tuple{"Panel_changename", "iron teapot", "illegal"},
                                   {"Panel_changenick", "AB", "too short"},
                                   {"Panel_changenick", "A_B", "illegal"}}) {
    SCOPED_TRACE(wrong);
    auto path = std::string("ScrollView_menu/") + head + "_content";
    // Tapping the head of an open section would fold it. The second nickname case finds its
    // section still open from the first.
    if (!seen(path)) tap(std::string("ScrollView_menu/") + head);
    write(path + "/TextField_1", wrong);
    // Names may contain an underscore, as Vega_7 does elsewhere, but the short tag may not.
    if (wrong == std::string("A_B")) tap(path + "/Button_change");  // it would do for a name
    EXPECT_EQ(top(), "NoticeLayer");
    EXPECT_NE(text("Panel_item/Text_des_build").find(why), std::string::npos);
    EXPECT_EQ(at<Edit>(path + "/TextField_1").text(), "");
    play(4);
  }
  EXPECT_EQ(sentOf<CSGangMgrModifyNoticeReq>(), 0);
}

TEST_F(Alliance, tellsWhetherItsNameIsFree) {
  playerData().stBasic.nGangID = 0;
  open<SearchUnionLayer>();
  tap("Panel_bottom/Button_creatalliance");
  const std::string form = "Panel_creatalliance_bg/Panel_create/";
  write(form + "TextField_1", "Vega");
  // For the name, type 0, an answer of 2 means refused and 1 means free. The later answer has to
  // remove the earlier mark, or both would be shown.
  networkManager->receive(SCGangCheckDunNameResp{.nType = 0, .nOK = 2});
  EXPECT_TRUE(seen(form + "Image_invalid"));
  networkManager->receive(SCGangCheckDunNameResp{.nType = 0, .nOK = 1});
  EXPECT_TRUE(seen(form + "Image_valid"));
  EXPECT_FALSE(seen(form + "Image_invalid"));
}

TEST_F(Alliance, endsWithItsPage) {
  playerData().stBasic.nGangID = 0;
  open<SearchUnionLayer>();
  tap("ScrollView_menu/Panel_alliance#2");
  ASSERT_TRUE(shows("ViewUnionLayer"));
  // The last member has gone, so the alliance no longer exists: its page closes, and the notice
  // still knows its name.
  changes(GALIANCE_MEMEBER_DEL_CHANGE, other, 0);
  play(1);
  EXPECT_EQ(text("Panel_item/Text_des_build"), "Iron has come to an end.");
  EXPECT_FALSE(shows("ViewUnionLayer"));
}

TEST_F(Alliance, isJoinedFromItsPage) {
  playerData().stBasic.nGangID = 0;
  open<SearchUnionLayer>();
  networkManager->receive(SCSearchGangResp{{{{._id = 99, .strName = "Unheard_of"}}}});
  // A change to an alliance outside the search result must not bring the former list back; the
  // next tap still has to hit number 99.
  changes(GALIANCE_POWER_CHANGE, other, 5);
  play(.5f);
  tap("ScrollView_menu/Panel_alliance");
  EXPECT_TRUE(at("Panel_function/Button_contact").grey) << "the leader's id is not known yet";
  networkManager->receive(SCGetPlayerGangInfoResp{{._id = 99, .strName = "Unheard_of", .nLeardPid = 5}});
  EXPECT_FALSE(at("Panel_function/Button_contact").grey);
  EXPECT_EQ(text("Panel_info/Text_alliancename"), "Unheard_of");
  tap("Panel_bottom/Button_join");
  ASSERT_TRUE(lastSent<CSJoinGangReq>());
  EXPECT_EQ(lastSent<CSJoinGangReq>()->nGangID, 99);
  networkManager->receive(SCJoinGangResp{.nOK = 1});
  // The summary arrives before the change of id, so the main screen that opens on it can already
  // show the name.
  networkManager->receive(SCGAlianInfoResp{{{summary(99, "Unheard_of")}}});
  changes(GANGID_CHANGE, 0, 99);
  play(.3f);
  EXPECT_TRUE(shows("UnionLayer"));
  EXPECT_EQ(text("Panel_info/Text_alliancename"), "Unheard_of");
}

TEST_F(Alliance, listsMembersByRankThoseWhoAreHereFirst) {
  open<UnionMemberLayer>(own, false);
  // One leader, three of rank 3 and the player himself in rank 4. An nOnlineTime other than 0
  // means that somebody is away.
  networkManager->receive(SCGetGangMemResp{{{{.pid = 1, .nFP = 10, .nR = 5, .strName = "Orion"},
                                             {.pid = 2, .nFP = 900, .nR = 3, .nOnlineTime = 1, .strName = "Away"},
                                             {.pid = 3, .nFP = 100, .nR = 3, .strName = "Here"},
                                             {.pid = 4, .nFP = 50, .nR = 3, .strName = "Small"},
                                             {.pid = me, .nR = 4, .strName = "Nova"}}}});
  auto names = [this] { return rows("ScrollView_menu", "Panel_user/Text_username"); };
  auto counts = [this] { return rows("ScrollView_menu", "num_user"); };
  // All groups start folded: no names can be read, but the heads count the members of ranks 5 down
  // to 1.
  EXPECT_EQ(names(), "");
  EXPECT_EQ(counts(), "1 1 3 0 0 ");
  tap("ScrollView_menu/Panel_head#3");
  tap("ScrollView_menu/Panel_head");
  // rows reads the first name of each row. Rank 3 is sorted as Here, Small, Away, since presence
  // goes before power; Small is second in its row and therefore missing from the string.
  EXPECT_EQ(names(), "Orion Here Away ") << "two in a row";
  networkManager->receive(SCGangRankOperResp{.pid = 4, .nRChangeTo = 2});
  EXPECT_EQ(names(), "");
  EXPECT_EQ(counts(), "1 1 2 1 0 ");
  eventMgr->sendMessage(REFRESH_UNION_DELETE, {2});
  EXPECT_EQ(counts(), "1 1 1 1 0 ");
  // The player hands over the leadership: Nova falls from rank 4 to 1 and Here rises from 3 to 5,
  // while Orion stays where he is. This gives 2 0 0 1 1.
  networkManager->receive(SCGangMgrTtransferResp{.nOk = 1, .nPid = 3});
  EXPECT_EQ(counts(), "2 0 0 1 1 ");
  EXPECT_EQ(player().nGangRLevel, 1);
}

/// What a member's card offers, by the ranks of both.
TEST_F(Alliance, letsHigherRanksDecideOnLowerOnes) {
  // Visible and usable are two things here: offers lists the buttons shown, while a 0 means that
  // the button is shown but cannot be touched.
  struct Case {
    int mine, his;
    const char* offers;
    int promotion, demotion;  // what is sent; 0: nothing
  };
  // A promotion has to end below one's own rank: 4 may raise 2 to 3, but not 3 to 4. A demotion
  // ends at rank 1, so 3 on 1 has nowhere to go down to.
  for (auto& [mine, his, offers, promotion, demotion] : {Case{5, 4, "transfer up down kick appoint", 0, 3},
                                                         {4, 3, "up down kick", 0, 2},
                                                         {4, 2, "up down kick", 3, 1},
                                                         {4, 5, "kick", 0, 0},
                                                         {3, 1, "up down", 2, 0},
                                                         {1, 1, "", 0, 0}}) {
    SCOPED_TRACE(std::to_string(mine) + " on " + std::to_string(his));
    changes(GANG_RLEVEL, 0, mine);
    auto card = [&] { open<UnionMemberManageLayer>(GangMember{.pid = 5, .nR = his, .strName = "Vega"}, own); };
    card();
    std::string seen;
    for (auto& [button, name] : {std::pair{"Button_commandertransfer", "transfer"},
                                 {"Button_increaserank", "up"},
                                 {"Button_decreaserank_0", "down"},
                                 {"Button_kick", "kick"},
                                 {"Panel_officerappoint", "appoint"}})
      if (at(std::string("Panel_member/ScrollView_menu/") + button).visible)
        seen += (seen.empty() ? "" : " ") + std::string(name);
    EXPECT_EQ(seen, offers);
    for (auto& [button, rank] : {std::pair{"Button_increaserank", promotion}, {"Button_decreaserank_0", demotion}}) {
      // The card is opened anew for each button, as the request confirmed before would otherwise
      // still affect it.
      card();
      auto& offered = at(std::string("Panel_member/ScrollView_menu/") + button);
      if (!offered.visible) continue;
      EXPECT_EQ(offered.touchable, rank > 0) << "nobody is asked about a rank that there is not";
      if (!rank) continue;
      tap(std::string("Panel_member/ScrollView_menu/") + button);
      tap("Panel_buy_confirm/Button_confirm");
      auto* request = lastSent<CSGangRankOperReq>();
      EXPECT_EQ(request ? request->nR : 0, rank);
      networkManager->receive(SCGangRankOperResp{});
    }
  }
}

// The question was for a rise from 1 to 2. By the time it is confirmed Vega has rank 4, and
// sending the 2 would lower him.
TEST_F(Alliance, promotesNobodyToALowerRank) {
  changes(GANG_RLEVEL, 0, 5);
  open<UnionMemberManageLayer>(GangMember{.pid = 5, .nR = 1, .strName = "Vega"}, own);
  tap("Panel_member/ScrollView_menu/Button_increaserank");
  changes(CHANG_GANG_R, 5, 4);  // by another officer
  tap("Panel_buy_confirm/Button_confirm");
  EXPECT_EQ(sentOf<CSGangRankOperReq>(), 0);
  EXPECT_EQ(text("Panel_member/Panel_icon/Text_rank"), "R4");
}

TEST_F(Alliance, showsItsAnnouncementAgainOnceItIsSaved) {
  open<UnionManageChangeInfoLayer>(own);
  const std::string form = "ScrollView_menu/Panel_changeslogan_content/";
  tap("ScrollView_menu/Panel_changeslogan");
  tap(form + "Button_edit");
  auto& field = at<Edit>(form + "TextField_1");
  field.setText("Tonight");
  // A change elsewhere and an answer about a name both reach the form while he writes; neither may
  // overwrite the field.
  changes(GALIANCE_CURRENT_MEMBER_CHANGE, other, 41);
  networkManager->receive(SCGangCheckDunNameResp{.nOK = 1});
  EXPECT_EQ(field.text(), "Tonight") << "he still writes it";
  tap(form + "Button_save");
  ASSERT_TRUE(lastSent<CSGangMgrModifyNoticeReq>());
  EXPECT_EQ(lastSent<CSGangMgrModifyNoticeReq>()->sNotice, "Tonight");
  // The field stays until the server confirms, so a refusal would not cost the text. After that
  // the saved announcement takes its place.
  EXPECT_TRUE(field.visible);
  networkManager->receive(SCGangMgrModifyNoticeResp{.nType = GangMgrModifyNotice_TYPE_Announcement});
  EXPECT_FALSE(field.visible);
  EXPECT_EQ(field.text(), text(form + "label_content"));
}

TEST_F(Alliance, keepsAnAnnouncementThatIsWrittenWhenTheConnectionIsLost) {
  const std::string form = "ScrollView_menu/Panel_changeslogan_content/";
  open<UnionManageChangeInfoLayer>(own);
  tap("ScrollView_menu/Panel_changeslogan");
  tap(form + "Button_edit");
  at<Edit>(form + "TextField_1").setText("Tonight");
  const std::string name = "ScrollView_menu/Panel_changename_content/TextField_1";
  // This section is still folded; its field can be filled all the same, and its draft must survive
  // like the one in the open section.
  at<Edit>(name).setText("Nightfall");
  networkManager->close();
  // The screens themselves are destroyed here, so the drafts have to be kept somewhere that
  // outlives them.
  utils::clearViews();
  play(.1f);
  reconnect();
  open<UnionManageChangeInfoLayer>(own);
  EXPECT_EQ(at<Edit>(form + "TextField_1").text(), "Tonight");
  EXPECT_EQ(at<Edit>(name).text(), "Nightfall");
  EXPECT_TRUE(seen(form + "TextField_1"));
}

TEST_F(Alliance, keepsWhatANewOneIsToBeCalledWhenTheConnectionIsLost) {
  const std::string form = "Panel_creatalliance_bg/Panel_create/";
  playerData().stBasic.nGangID = 0;
  open<SearchUnionLayer>();
  tap("Panel_bottom/Button_creatalliance");
  at<Edit>(form + "TextField_1").setText("Together");
  at<Edit>(form + "TextField_slogan").setText("Never alone");
  networkManager->close();
  utils::clearViews();
  play(.1f);
  reconnect();
  open<SearchUnionLayer>();
  // The form opens by itself, without another tap on the button, because it holds unsent words.
  EXPECT_TRUE(seen("Panel_creatalliance_bg"));
  EXPECT_EQ(at<Edit>(form + "TextField_1").text() + at<Edit>(form + "TextField_slogan").text(), "TogetherNever alone");
}

TEST_F(Alliance, takesOnlyWholeConditions) {
  open<UnionManageChangeInfoLayer>(own);
  tap("ScrollView_menu/Panel_changeopenrecruitment");
  const std::string form = "ScrollView_menu/Panel_changeopen_content/";
  tap(form + "Image_switch/Image_open");
  // A fraction, an empty field and a number beyond 2,147,483,647 are refused; 20000 is taken. The
  // check at the top of each turn judges the input of the turn before.
  for (auto* typed : {"1.5", "", "99999999999", "20000"}) {
    EXPECT_EQ(sentOf<CSModifyGangJoinConReq>(), 0);
    write(form + "input_power", typed);
    tap(form + "Button_save");
  }
  ASSERT_TRUE(lastSent<CSModifyGangJoinConReq>());
  // The level was not touched, yet it goes along: the request carries both conditions and the
  // switch together.
  EXPECT_EQ(*lastSent<CSModifyGangJoinConReq>(),
            (CSModifyGangJoinConReq{.nFp = 20000, .nCommandLevel = 5, .bTurnOnJoinCond = 1, .nType = 2}));
}

TEST_F(Alliance, changesItsBadgeForMoney) {
  changes(GANG_RLEVEL, 0, 5);
  open<UnionViewBannerLayer>(own);
  tap("Panel_badgeselect/Button_change");
  EXPECT_EQ(top(), "UnionViewBannerLayer") << "it has this one";
  tap("Panel_badgeselect/ScrollView/Panel_badge#3");
  tap("Panel_badgeselect/Button_change");
  tap("Panel_buy_confirm/Button_now");
  ASSERT_TRUE(lastSent<CSGangMgrModifyNoticeReq>());
  EXPECT_EQ(lastSent<CSGangMgrModifyNoticeReq>()->nValue, 3);
  // The confirmation alone does not close the screen, nor does a new badge of another alliance. It
  // closes when the change of the own badge arrives.
  networkManager->receive(SCGangMgrModifyNoticeResp{});
  changes(GALIANCE_ICON_CHANGE, other, 3);
  EXPECT_TRUE(shows("UnionViewBannerLayer"));
  changes(GALIANCE_ICON_CHANGE, own, 3);
  play(.3f);
  EXPECT_FALSE(shows("UnionViewBannerLayer"));
}

TEST_F(Alliance, invitesWhomTheRankAllows) {
  for (int rank : {3, 4}) {
    changes(GANG_RLEVEL, 0, rank);
    open<SearchPlayerLayer>(own);
    networkManager->receive(SCRecommendPlayerToGangResp{{{{.pid = 1}, {.pid = 2}, {.pid = 3}}}});
    play(.1f);
    // Two players share a box, so the first in the second box is the third player, pid 3.
    tap("ScrollView_menu/Panel_user_box#2/Panel_user");
    tap("Panel_buy_confirm/Button_confirm");
    EXPECT_EQ(sentOf<CSGangInvitedToToinReq>(), rank == 4);
  }
  EXPECT_EQ(lastSent<CSGangInvitedToToinReq>()->nPid, 3);
  networkManager->receive(SCSearchPlayerResp{});
  EXPECT_TRUE(seen("Text_nobody"));
  networkManager->receive(SCGangInvitedToToinResp{.nOk = 1});
  play(.3f);
  EXPECT_FALSE(shows("SearchPlayerLayer"));
  open<SearchPlayerLayer>(own);
  // The screen is a new one, but the invitation of pid 3 is remembered; he is now second in the
  // first box.
  networkManager->receive(SCRecommendPlayerToGangResp{{{{.pid = 1}, {.pid = 3}}}});
  play(.1f);
  EXPECT_EQ(text("ScrollView_menu/Panel_user_box/Panel_user/text_logstatus"), "Tap to invite");
  EXPECT_EQ(text("ScrollView_menu/Panel_user_box/Panel_user#2/text_logstatus"), "Invited");
}

TEST_F(Alliance, listsMorePlayersAfterASearch) {
  open<SearchPlayerLayer>(own);
  auto page = [](int first) {
    SCRecommendPlayerToGangResp r;
    for (int i = 0; i < 20; i++) r.list.vResult.push_back({.pid = first + i});
    networkManager->receive(r);
  };
  auto pull = [&] {
    reconnect();
    sent.clear();
    // The requests were cleared just before, so the result counts what this one pull has sent.
    at<Scroll>("ScrollView_menu").onScroll(ScrollEvent::toTop);
    play(.1f);
    return sentOf<CSRecommendPlayerToGangReq>();
  };
  page(1);
  EXPECT_EQ(pull(), 1);
  page(21);
  networkManager->receive(SCSearchPlayerResp{{{{.pid = 99, .strName = "Vega"}}}});
  EXPECT_EQ(pull(), 1);
  // Two pages of 20 make 40. The player found by the search is listed too, but he is not part of
  // the recommendations and must not shift the count.
  EXPECT_EQ(lastSent<CSRecommendPlayerToGangReq>()->nBeginPs, 40);
  page(41);
  EXPECT_EQ(text("ScrollView_menu/Panel_user_box/Panel_user/Text_username"), "Vega") << "who was found stays on top";
  // Searching for nothing returns to the recommendations, which begin again with the first page.
  tap("Panel_search/Button_search");
  page(1);  // the field is empty
  EXPECT_EQ(pull(), 1);
  networkManager->receive(SCRecommendPlayerToGangResp{});
  EXPECT_EQ(pull(), 1) << "there may be more by now";
}

TEST_F(Alliance, saysWhomItTakes) {
  playerData().stBasic.nGangID = 0;
  // The fixture's player meets level 5 but not 11. Two billion is more power than he has and still
  // fits into a 32-bit int.
  for (auto& [level, power, fits] : {std::tuple{5, 0, true}, {11, 0, false}, {5, 2'000'000'000, false}}) {
    auto all = summary(other, "Iron");
    all.bTurnOnJoinCond = 1, all.nJoinLevel = level, all.nJoinFP = power;
    networkManager->receive(SCGAlianInfoResp{{{all}}});
    open<ViewUnionLayer>(other, true);
    EXPECT_TRUE(seen("Panel_conditions"));
    shot("conditions");
    // A condition that is not met is told by the colour of its label, so the style is compared
    // with that of the theme.
    auto lacks = [this](const char* label) {
      return at<Text>(std::string("Panel_conditions/") + label).style().color == themeText("lack").color;
    };
    EXPECT_EQ(lacks("Text_level") || lacks("Text_power"), !fits) << level << " " << power;
    // The conditions warn but do not block: the button stays usable even if one of them fails.
    EXPECT_TRUE(at("Panel_bottom/Button_join").touchable) << "the server decides";
  }
}

TEST_F(Alliance, isOpenedFromThePagesOfItsMembers) {
  // The order matters: the commander without an alliance lies on top, and the tap on Back below
  // leads to the one who has one.
  for (int his : {int(other), 0}) {
    utils::pushLayer<CommanderOtherLayer>(SCOtherCommanderInfoResp{.strName = "Vega", .pid = 5, .nGangId = his});
    play(.3f);
    EXPECT_EQ(seen("Panel_commanderinfo/Button_alliance"), his > 0);
  }
  tap("Panel_topbar/Button_back");
  tap("Panel_commanderinfo/Button_alliance");
  EXPECT_EQ(top(), "ViewUnionLayer");
  changes(GALIANCE_MEMEBER_DEL_CHANGE, other, 0);
  play(.3f);
  EXPECT_FALSE(shows("ViewUnionLayer")) << "nobody can join what has come to an end";
}

TEST_F(Alliance, hasABoardForAnyWords) {
  open<UnionBBSLayer>(other);
  networkManager->receive(SCGetGangLeavContentResp());
  EXPECT_TRUE(seen("Text_nothing"));
  at<Edit>("Panel_bottom/TextField_1").setText("Hello");
  tap("Panel_bottom/Button_sendmsg");
  networkManager->receive(SCErrorMsg{});
  EXPECT_TRUE(seen("Text_nothing"));
  // The refused post has been put back into the field, so it is emptied before the next steps.
  at<Edit>("Panel_bottom/TextField_1").setText("");
  // Markup and format characters in a post are the words of a player and must be shown as typed,
  // not interpreted.
  const std::string markup = "<color=255,0,0,255>%s</color>";
  GangLeaveTextItem first{.text = markup, .nTime = 5, .nIcon = 1, .nIconType = 1};
  networkManager->receive(SCGetGangLeavContentResp{{{first}}});
  play(.1f);
  EXPECT_EQ(rows("ScrollView_chat", "Text_content"), markup + " ");
  EXPECT_FALSE(seen("Text_nothing"));
  at<Scroll>("ScrollView_chat").onScroll(ScrollEvent::toTop);
  EXPECT_EQ(lastSent<CSGetGangLeavContentReq>()->nSkip, 1);
  // The page repeats the post already known; it must be listed once, with the older one after it.
  networkManager->receive(SCGetGangLeavContentResp{{{first, {.text = "Older", .nTime = 4}}}});
  play(.1f);
  EXPECT_EQ(rows("ScrollView_chat", "Text_content"), markup + " Older ");
  sent.clear();
  tap("Panel_bottom/Button_sendmsg");
  EXPECT_TRUE(sent.empty());
  auto& field = at<Edit>("Panel_bottom/TextField_1");
  field.setText("Hello");
  tap("Panel_bottom/Button_sendmsg");
  EXPECT_EQ(*lastSent<CSSetGangLeavContentReq>(), (CSSetGangLeavContentReq{.text = "Hello", .nGangId = other}));
  EXPECT_EQ(field.text(), "");
  auto post = [&](const char* text) {
    field.setText(text);
    tap("Panel_bottom/Button_sendmsg");
  };
  // "Hello" has not been answered yet, so two posts are under way. Answers are matched in the
  // order of sending: the error belongs to "Hello" and the success after it to "There".
  post("There");
  networkManager->receive(SCErrorMsg{});
  EXPECT_EQ(field.text(), "Hello") << "the first one was refused";
  networkManager->receive(SCSetGangLeavContentResp{});
  field.setText("");
  // Of three posts one is confirmed, "Is". The end of the new login shows that no answer will come
  // for the other two, and they return to the field one at a time, the second after the first has
  // been sent again.
  post("Is"), post("anybody"), post("here?");
  networkManager->receive(SCSetGangLeavContentResp{});
  reconnect();
  networkManager->receive(SCPlayerLoginEndResp{});  // the broken line has lost the rest
  EXPECT_EQ(field.text(), "anybody");
  tap("Panel_bottom/Button_sendmsg");
  EXPECT_EQ(field.text(), "here?");
}

TEST_F(Alliance, helpsItsMembers) {
  open<UnionCDList>();
  EXPECT_FALSE(seen("Text_emptymessage")) << "nobody knows yet";
  EXPECT_FALSE(seen("Panel_bottom"));
  // Type 99 is none that the screen knows: it must show "error" and carry on. The player's own
  // request comes first and has no button, as nobody helps himself.
  GangCDListItem lyra{.cdid = 1, .nCDType = CDFUN_TYPE_REPAIR, .nHelpNum = 3, .nHelpMax = 5, .strName = "Lyra"},
      mine{.cdid = 2, .nCDType = 99, .strName = "Nova"};
  networkManager->receive(SCPushGangCDList{{{lyra, mine}}});
  play(.1f);
  auto names = [this] { return rows("ScrollView_menu", "Text_alliancename"); };
  EXPECT_EQ(names(), "Nova Lyra ");
  EXPECT_EQ(text("ScrollView_menu/Panel_alliancehelp/Text_commander"), "error");
  EXPECT_FALSE(seen("ScrollView_menu/Panel_alliancehelp/Button_help"));
  tap("ScrollView_menu/Panel_alliancehelp#2/Button_help");
  EXPECT_EQ(lastSent<CSGangCDDoHelpReq>()->nCDID, 1);
  // The pair is the id and the new number of helps: 3 of 5 becomes 4 of 5 without a new list.
  networkManager->receive(SCGangCDListChange{.vChange = {{1, 4}}});
  EXPECT_EQ(text("ScrollView_menu/Panel_alliancehelp#2/Image_countingbar_bg/Text_count"), "Help 4/5");
  networkManager->receive(SCGangCDListChange{.vDels = {1}});
  play(.1f);
  EXPECT_EQ(names(), "Nova ");
  // Only his own request is left, so there is nobody to help and the bar at the bottom stays away.
  EXPECT_FALSE(seen("Panel_bottom"));
}

TEST_F(Alliance, boardsShowTheirOwnPosts) {
  utils::createView1<UnionBBSLayer>(int(other));
  play(.3f);
  // The first board is closed before its answer has come, so two requests are open when the second
  // one appears.
  utils::clearViews();
  utils::createView1<UnionBBSLayer>(int(own));
  play(.3f);
  // Answers come in the order of the requests: this one belongs to the closed board and must be
  // dropped, not shown as a post of the own alliance.
  networkManager->receive(SCGetGangLeavContentResp{{{{.text = "Theirs", .nTime = 5}}}});
  networkManager->receive(SCGetGangLeavContentResp{{{{.text = "Ours", .nTime = 6}}}});
  play(.1f);
  EXPECT_EQ(rows("ScrollView_chat", "Text_content"), "Ours ");
}
