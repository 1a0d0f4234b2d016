/*
 * Follows letters from their arrival to their end: gifts, reading, deleting, pages and old age.
 * box() plays a login and returns the letters that a client is told of then, and the tests take
 * from it the ids for their requests. Gifts get the most care, since they may be given only once
 * and must not be lost with their letter.
 */
#include "server/Mail.h"
#include "gen/protocol/changes.h"
#include "gen/protocol/mail.h"
#include "tests/server/Play.h"

class Mail : public PlayTest<> {
protected:
  /// All that a client is told when it logs in.
  std::vector<EMail> box() {
    // Cleared first, so that mails() finds only what this login tells.
    told.clear();
    change([](Player& player) {
      for (auto& enter : RuleBook::all().enters) enter(player);
    });
    return mails();
  }
};

TEST_F(Mail, welcomesWithItemsThatAreGivenOnce) {
  auto mails = box();
  ASSERT_EQ(mails.size(), 1u);
  int id = mails[0]._id, before = player().items(12101);
  EXPECT_EQ(ask(CSGetEMailAttachmentsRewardReq{.id = id + 1}), NotFound);
  EXPECT_EQ(ask(CSGetEMailAttachmentsRewardReq{.id = id}), Fine);
  EXPECT_EQ(player().items(12101), before + 5);
  EXPECT_EQ(ask(CSGetEMailAttachmentsRewardReq{.id = id}), DoneAlready);
  EXPECT_EQ(player().items(12101), before + 5);

  EXPECT_EQ(ask(CSCheckEmailReq{.vEmails = {{id}, {77}}}), Fine);
  auto& changes = heard<SCPlayerInfoChange>()->vItems;
  EXPECT_TRUE(std::ranges::count(changes, ItemChangeItem{EMAIL_CHANGE_Del, 0, 77})) << "his client may still show it";
  EXPECT_EQ(box()[0].bRead, 1);
  // The same id twice is no error, though the letter is gone after the first.
  EXPECT_EQ(ask(CSDelEmailReq{.vEmails = {{id}, {id}}}), Fine);
  EXPECT_TRUE(box().empty());
}

TEST_F(Mail, leavesItsGiftToItsOwnerWhenItGoes) {
  int before = player().items(12101);
  pass(29 * 86400);
  EXPECT_EQ(player().items(12101), before);
  // After 29 + 3 = 32 days the letter has run out, and its five items came to him without a
  // request.
  pass(3 * 86400);
  EXPECT_EQ(player().items(12101), before + 5);
}

TEST_F(Mail, keepsAGiftInAFullBox) {
  // The id is taken before the 250 letters arrive, as the welcome may no longer be among the
  // newest.
  int gift = box().at(0)._id;
  change([](Player& player) {
    for (int i = 0; i < 250; i++) sendMail(player, {.nType = EMAIL_TYPE_SYSTEM, .title = "News"});
  });
  EXPECT_EQ(ask(CSGetEMailAttachmentsRewardReq{.id = gift}), Fine);
}

TEST_F(Mail, comesInPagesAndDoesNotPileUp) {
  change([](Player& player) {
    std::string report(4000, 'x');  // 32 of them are too much for one packet
    for (int i = 0; i < 250; i++)
      sendMail(player, {.nType = EMAIL_TYPE_EVENT, .title = std::to_string(i), .text = report});
  });
  auto mails = box();
  ASSERT_EQ(mails.size(), size_t(EMAIL_LIST_LEN) + 1);
  EXPECT_EQ(ask(CSGetEMailAttachmentsRewardReq{.id = mails[0]._id}), Fine);  // the first letter still has its gift
  EXPECT_EQ(mails[1].title, "249");
  // Goes on below the last letter that was shown. The login brought 32 reports, 249 down to 218,
  // so this page begins with 217.
  EXPECT_EQ(ask(CSGetMoreEmailReq{.nCnt = 20, .nType = EMAIL_TYPE_EVENT, .nBeginEmailID = mails.back()._id}), Fine);
  auto more = this->mails();
  ASSERT_EQ(more.size(), 20u);
  EXPECT_EQ(more[0].title, "217");
  EXPECT_EQ(ask(CSGetMoreEmailReq{.nCnt = 1000000, .nType = EMAIL_TYPE_EVENT, .nBeginEmailID = INT32_MAX}),
            InputOutOfRange);
  EXPECT_EQ(ask(CSDelEmailReq{.vEmails = std::vector<EmailItem>(EMAIL_DEL_LEN + 1)}), InputOutOfRange);
  pass(31 * 86400);
  EXPECT_TRUE(std::ranges::none_of(box(), [](auto& mail) { return mail.text.size() > 3000; }));
}

TEST_F(Mail, tellsOfAConversationThatGoesOnAfterManyOthers) {
  change([](Player& player) {
    // The loop includes EMAIL_LIST_LEN and so begins one conversation more than a login shows of
    // them. The one with 0 is the oldest and would be left out, unless new words bring it to the
    // front again.
    for (int who = 0; who <= EMAIL_LIST_LEN; who++) mailWords(player, {.text = "Hi", .pid = who});
    mailWords(player, {.text = "Still there?", .pid = 0});
  });
  EXPECT_TRUE(std::ranges::count(box(), "Still there?", &EMail::title));
}
