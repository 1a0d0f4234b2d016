/*
 * Checks the mail box and its screens from both ends: server packets are fed in through
 * networkManager, and requests are read back from what the client has sent. Mails arrive first, a
 * screen is opened, buttons are tapped, and change packets then confirm what was asked for. It is
 * these confirmations, not the taps, that alter the held mails. Short plays in between give
 * packets and screens time to act.
 */
#include <numeric>

#include "gen/protocol/changes.h"
#include "gen/protocol/mail.h"
#include "src/app/data/EmailMgr.h"
#include "src/app/Events.h"
#include "src/app/layers/mail/Screens.h"
#include "tests/Client.h"
#include "tests/FullBase.h"

/// The mail box, and the screens that show it.
class Mail : public Client {
protected:
  Mail() { store().initPlayerData(fullBase()); }
  /// Mails with the ids from `first` on, the last one is the newest.
  static void arrive(int first, int count, EMail like) {
    SCGetEmailListResp r;
    for (int i = 0; i < count; i++) {
      // Time rises with the id, so mail 3 is dated 1003 and sorts before mail 2 in the lists.
      like._id = first + i, like.nCreateTime = 1000 + first + i;
      r.stList.vEmail.push_back(like);
    }
    networkManager->receive(r);
  }
  // What the numbers mean depends on the type: for read and deleted mails the mail's id goes into
  // `to` and `id` is 0, while for attachments and invitations `id` is the mail and `to` its new
  // state.
  static void change(int type, int id, int to) {
    networkManager->receive(SCPlayerInfoChange{.vItems = {{type, id, to}}});
  }
  // Gives the number of mails in each delete request, in the order sent. It also forgets all
  // packets sent so far, so other requests have to be counted before this is called.
  std::vector<size_t> deletions() {
    std::vector<size_t> sizes;
    for (auto& packet : sent)
      if (auto* request = packet.as<CSDelEmailReq>()) sizes.push_back(request->vEmails.size());
    sent.clear();
    return sizes;
  }
  size_t rows() { return at<List>("ScrollView_mailtype").inner().children().size(); }
  void open(int id) {
    utils::createView1<EmailSystemInfoLayer>(id);
    play(.3f);
  }
  // A plain pointer, so it is made a std::string before a name is added to it.
  static constexpr const char* body = "Panel_text/ScrollView_initation/";
};

// The raw literal keeps both backslashes, so JSON yields a backslash and an n; the letter's screen
// has to turn these into a line break.
static const EMail letter{
    .nType = EMAIL_TYPE_SYSTEM,
    .sender = "Fleet Command",
    .title = "Thanks",
    .text =
        R"({"subType":2,"content":"First\\nSecond","isCanGet":1,"rewords":{"nCnt":1,"vRewards":[{"nExlID":11101,"nCnt":12345678}]}})"};

TEST_F(Mail, deletesInBatches) {
  // A request takes up to 100 mails, so 250 go out as 100, 100 and 50, and an empty list sends
  // nothing.
  for (auto& [count, batches] : std::map<int, std::vector<size_t>>{{0, {}}, {100, {100}}, {250, {100, 100, 50}}}) {
    reconnect();
    std::vector<int> mails(size_t(count), 0);
    std::iota(mails.begin(), mails.end(), 1);
    emailMgr->sendDelEmailList(mails);
    play(.1f);
    EXPECT_EQ(deletions(), batches) << count;
  }
  auto locked = letter;
  locked.bLock = 1;
  arrive(1, 2, locked);
  // Both mails are locked, so the request still goes out but names none.
  emailMgr->sendDelAllEmail(EMAIL_TYPE_SYSTEM);
  play(.1f);
  EXPECT_EQ(deletions(), (std::vector<size_t>{0}));
}

TEST_F(Mail, changesReachTheirMail) {
  arrive(1, 3, letter);
  EXPECT_EQ(emailMgr->getTotalUnreadNum(), 3);
  // Mail 3 is read and mail 2 deleted, which leaves 1 as the unread one and 3 as the newest.
  change(EMAIL_CHANGE_READED, 0, 3);
  change(EMAIL_CHANGE_Del, 0, 2);
  change(EMAIL_CHANGE_Del, 0, 99);  // never held
  EXPECT_EQ(emailMgr->getEmailUnReadNum(EMAIL_TYPE_SYSTEM), 1);
  EXPECT_EQ(emailMgr->getEmailListByType(EMAIL_TYPE_SYSTEM)[0]._id, 3);
  // Set well past the letters' times, 1001 to 1003, before the text comes in; the mail made from
  // it is expected at the front.
  store()._curTime = 9999;
  networkManager->receive(SCPlayerInfoChange{.vStrs = {{1, CHANGE_STRMAX, "Hello"}}});
  EXPECT_EQ(emailMgr->getEmailListByType(EMAIL_TYPE_SYSTEM)[0].title, "Hello");

  emailMgr->getMoreEmail(EMAIL_TYPE_EVENT, 20);  // none to begin from
  play(.1f);
  EXPECT_TRUE(sent.empty());
  // The request names the oldest mail held, here 1, to continue from.
  emailMgr->getMoreEmail(EMAIL_TYPE_SYSTEM, 20);
  play(.1f);
  EXPECT_EQ(lastSent<CSGetMoreEmailReq>()->nBeginEmailID, 1);
}

TEST_F(Mail, listsSelectAndDelete) {
  arrive(1, 3, letter);
  utils::createView1<EmailSystemListLayer>();
  play(.3f);
  EXPECT_EQ(rows(), 3u);
  tap("Panel_topbar/Button_newmail");
  EXPECT_TRUE(at("Panel_bottom/Button_clean").grey) << "nothing to delete";
  // Rows run from the newest, so the second of three is mail 2.
  tap("ScrollView_mailtype/Panel_system_mail#2/CheckBox");
  EXPECT_FALSE(at("Panel_bottom/Button_clean").grey);
  tap("Panel_bottom/Button_clean");
  tap("Panel_buy_confirm/Button_confirm");
  ASSERT_TRUE(lastSent<CSDelEmailReq>());
  EXPECT_EQ(lastSent<CSDelEmailReq>()->vEmails, (std::vector<EmailItem>{{2}}));
  // The row goes when the server confirms the deletion.
  change(EMAIL_CHANGE_Del, 0, 2);
  play(.3f);
  EXPECT_EQ(rows(), 2u);
  EXPECT_FALSE(at("Panel_bottom").visible) << "any news of mails ends the selection";
  arrive(3, 2, letter);  // one of them is there already
  play(.3f);
  EXPECT_EQ(rows(), 3u);

  // The earlier delete request would otherwise be counted again below.
  sent.clear();
  tap("Panel_topbar/Button_confirmcheck");
  tap("Panel_topbar/Button_newmail");
  tap("Panel_bottom/CheckBox_all");
  tap("Panel_bottom/Button_clean");
  tap("Panel_buy_confirm/Button_confirm");
  EXPECT_EQ(sentOf<CSGetMoreEmailReq>(), 1) << "the next ones, or the box would seem to be empty";
  EXPECT_EQ(deletions(), (std::vector<size_t>{3}));
}

TEST_F(Mail, whatArrivesStandsAtTheEndOfAnOpenList) {
  std::vector<int> shown;
  arrive(10, 3, letter);
  // The first call fills the list and reports nothing new. Later ones return true for newer mails,
  // which are appended in the order they came, while an older page follows newest first.
  EXPECT_FALSE(emailMgr->updateList(shown, EMAIL_TYPE_SYSTEM));
  arrive(13, 2, letter);
  EXPECT_TRUE(emailMgr->updateList(shown, EMAIL_TYPE_SYSTEM));
  arrive(8, 2, letter);
  EXPECT_FALSE(emailMgr->updateList(shown, EMAIL_TYPE_SYSTEM)) << "an older page";
  EXPECT_EQ(shown, (std::vector{12, 11, 10, 13, 14, 9, 8}));
}

TEST_F(Mail, reportsStaySelectedUntilSomeAreDeleted) {
  const EMail report{.nType = EMAIL_TYPE_FIGHT, .text = "{}"};
  arrive(1, 3, report);
  utils::createView1<EmailBattleLayer>();
  play(.5f);
  tap("Panel_topbar/Button_newmail");
  tap("Panel_bottom/CheckBox_all");
  // Mail 4 comes after all were ticked, so the request names the three chosen before. Unlike in
  // the letters' list, an arrival does not end the selection; a deletion does.
  arrive(4, 1, report);
  tap("Panel_bottom/Button_clean");
  EXPECT_EQ(deletions(), (std::vector<size_t>{3}));
  change(EMAIL_CHANGE_Del, 0, 2);
  tap("Panel_bottom/Button_clean");
  EXPECT_TRUE(deletions().empty());
}

TEST_F(Mail, olderPagesComeOneByOne) {
  // Returns the number of requests sent so far in the test, not those of this pull.
  auto pull = [&] {
    at<Scroll>("ScrollView_mailtype").onScroll(ScrollEvent::toBottom);
    play(.1f);
    return sentOf<CSGetMoreEmailReq>();
  };
  arrive(100, 20, letter);
  utils::createView1<EmailSystemListLayer>();
  play(.3f);
  EXPECT_EQ(pull(), 1);
  EXPECT_EQ(pull(), 1) << "the first is under way";
  arrive(80, 20, letter);
  // The page alone is not the end of a request: this answer comes before the next pull, which may
  // then ask again, from 80.
  networkManager->receive(SCGetMoreEmailResp{.nOK = 1});
  EXPECT_EQ(pull(), 2);
  EXPECT_EQ(lastSent<CSGetMoreEmailReq>()->nBeginEmailID, 80);
}

TEST_F(Mail, reportsAreReadOnceAndTheHomeCountsThem) {
  const EMail gain{.nType = EMAIL_TYPE_ResReport, .text = R"({"ResouceType":1,"Gain":5})"};
  arrive(1, 2, gain);
  utils::createView1<EmailLayer>();
  EXPECT_EQ(text("ScrollView_mailtype/Panel_Resrep/Text_newnum"), "2");
  tap("ScrollView_mailtype/Panel_Resrep");
  play(.5f);
  networkManager->receive(SCCheckEmailResp{.nOK = 1});  // but nothing changes: they have gone
  play(.5f);
  EXPECT_EQ(sentOf<CSCheckEmailReq>(), 1);
  arrive(3, 1, gain);
  play(.1f);
  EXPECT_EQ(sentOf<CSCheckEmailReq>(), 1) << "one that comes meanwhile is read next time";
  // Just the two mails that were there on opening are marked read, so mail 3 remains as the one
  // the home counts.
  for (int id : {1, 2}) change(EMAIL_CHANGE_READED, 0, id);
  tap("Panel_topbar/Button_back");
  play(.5f);
  EXPECT_EQ(text("ScrollView_mailtype/Panel_Resrep/Text_newnum"), "1");
}

TEST_F(Mail, olderReportsFollowThoseThatGo) {
  arrive(1, 2, {.nType = EMAIL_TYPE_ResReport, .text = "{}"});
  utils::createView1<EmailResMonsterLayer>(int(EMAIL_TYPE_ResReport));
  play(.5f);
  // No selection is made first: the button takes all reports of the type.
  tap("Panel_bottom/Button_clean");
  EXPECT_EQ(sentOf<CSGetMoreEmailReq>(), 1);
  EXPECT_EQ(deletions(), (std::vector<size_t>{2}));
}

TEST_F(Mail, itemsAreClaimedOnce) {
  arrive(5, 1, letter);
  open(5);
  ASSERT_TRUE(lastSent<CSCheckEmailReq>());  // it has been read now
  EXPECT_EQ(text(std::string(body) + "Panel_content/Text_content"), "First\nSecond");
  shot("letter");
  tap(std::string(body) + "Button_receive");
  ASSERT_TRUE(lastSent<CSGetEMailAttachmentsRewardReq>());
  // The answer comes first and the new state after it. While the letter stays open its items are
  // dimmed; once reopened, it no longer lists them.
  networkManager->receive(SCGetEMailAttachmentsRewardResp{.nOk = 1});
  change(Email_Attachments_OPEN_STATE_CHANGE, 5, 0);
  play(.3f);
  EXPECT_FALSE(at(std::string(body) + "Button_receive").visible);
  EXPECT_EQ(at(std::string(body) + "panel_rewardList").opacity, 135);
  utils::popView(false);
  open(5);
  EXPECT_FALSE(at(std::string(body) + "panel_rewardList").visible);
}

TEST_F(Mail, theHomeTellsOfAGiftUntilItIsClaimed) {
  // The home is built anew on each call, so the mark is read from the mails as they are now.
  // Reading the letter must not clear it.
  auto marked = [this] {
    utils::clearViews();
    utils::createView1<EmailLayer>();
    return at("ScrollView_mailtype/Panel_System/Image_attach").visible;
  };
  EXPECT_FALSE(marked());
  arrive(5, 1, letter);
  change(EMAIL_CHANGE_READED, 0, 5);
  EXPECT_TRUE(marked());
  change(Email_Attachments_OPEN_STATE_CHANGE, 5, 0);
  EXPECT_FALSE(marked());
}

TEST_F(Mail, newVersionsKeepTheirItemsForThoseWhoHaveThem) {
  // A version above the client's own blocks the items, a lower one does not, and neither does a
  // text that is no version at all.
  for (auto& [version, blocked] :
       std::map<std::string, bool>{{"0.0.0.1", false}, {"99.0.0.0", true}, {"soon", false}}) {
    EmailServerVersionUpdateLog news{.content = "A new version is out.",
                                     .isCanGet = 1,
                                     .rewords = {.vRewards = {{12101, 5}}},
                                     .strVersion = version,
                                     .strUpdateLog = "Faster ships\\nLouder engines"};
    // The same id is used in each round, so the mail has to take over the new text.
    arrive(9, 1, {.nType = EMAIL_TYPE_STUDIO, .sender = "The team", .title = "New version", .text = toJson(news)});
    utils::createView1<EmailUpdateInfoLayer>(9);
    play(.3f);
    EXPECT_EQ(at(std::string(body) + "Button_receive").grey, blocked) << version;
    shot("news");
    utils::popView(false);
    play(.1f);
  }
}

TEST_F(Mail, invitationIsAnsweredOnce) {
  InvitationJoinNotice asked{.UnionName = "WWWWWWWWWWWWWWWWWWWW <img=x.png>",
                             .commander = "Alexandra the Great",
                             .unionPower = 98765432,
                             .curNum = 48,
                             .totalNum = 50};
  arrive(7, 1, {.nType = EMAIL_TYPE_UNION, .sender = "Alexandra", .title = "Join us", .text = toJson(asked)});
  utils::createView1<EmailInviteLayer>(7);
  play(.3f);
  shot("invitation");
  tap("Button_join");
  ASSERT_TRUE(lastSent<CSInvitationJoinNoticeReq>());
  EXPECT_EQ(lastSent<CSInvitationJoinNoticeReq>()->nJoin, 1);
  change(INVITATION_JOIN_OPT_STATE_CHANGE, 7, 1);
  EXPECT_EQ(top(), "EmailInviteLayer") << "it stays open";
  // The answer to the invitation changes nothing on top; it is the news of the membership that
  // brings the notice. The three seconds after it let the notice go, so that popView closes the
  // invitation.
  eventMgr->sendMessage(UNION_CHANGE, {.id = 5});
  EXPECT_EQ(top(), "NoticeLayer") << "and says that he is a member";
  play(3);
  utils::popView(false);
  utils::createView1<EmailInviteLayer>(7);
  play(.3f);
  EXPECT_FALSE(at("Button_join").visible);
}

TEST_F(Mail, textThatIsNoRecordIsAnEmptyLetter) {
  expected = "json";
  // The record breaks off after its first key. The screen must open all the same, with nothing to
  // claim.
  arrive(1, 1, {.nType = EMAIL_TYPE_SYSTEM, .title = "Broken", .text = "{\"content\":"});
  open(1);
  EXPECT_EQ(top(), "EmailSystemInfoLayer");
  EXPECT_FALSE(at(std::string(body) + "Button_receive").visible);
}

TEST_F(Mail, aGiftIsNotDeletedUnasked) {
  arrive(5, 2, letter);
  // A tap on the button may send nothing before the question is confirmed. ASSERT_EQ leaves just
  // this lambda, which therefore has to return void.
  auto deletes = [this](const char* button) {
    tap(button);
    EXPECT_TRUE(deletions().empty());
    ASSERT_EQ(top(), "CommonConfirmView");
    tap("Panel_buy_confirm/Button_confirm");
    EXPECT_EQ(deletions().size(), 1u);
  };
  open(5);
  deletes("Panel_bottom/Button_clean");
  play(.5f);
  EXPECT_FALSE(shows("EmailSystemInfoLayer"));
  utils::createView1<EmailSystemListLayer>();
  play(.3f);
  tap("Panel_topbar/Button_newmail");
  tap("Panel_bottom/CheckBox_all");
  deletes("Panel_bottom/Button_clean");
}
