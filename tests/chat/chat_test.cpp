/*
 * Feeds chat lines from the server into the chat data and the chat windows, then checks which
 * lines are kept, how they are ordered and what becomes of a written text. Lines are told apart by
 * id, so a later message with a known id adds a translation instead of a new line. A text leaves
 * its field on sending, but it is held until the server has echoed or refused it. If it is refused
 * or lost, it returns to the talk it was written in, even when that window was covered, closed or
 * turned to another channel.
 */
#include "gen/protocol/chat.h"
#include "gen/protocol/session.h"
#include "src/app/data/ChatMgr.h"
#include "src/app/layers/chat/Screens.h"
#include "src/app/layers/commander/Screens.h"
#include "src/framework/RichText.h"
#include "tests/Client.h"
#include "tests/FullBase.h"

class Talks : public Client {
protected:
  Talks() { store().initPlayerData(fullBase()); }
  /// One a second from `first` on, each with its number as text.
  static void arrive(int first, int count, ChatLog like = {.nType = CHAT_TYPE_WORLD}) {
    SCGetChatLogsResp r;
    for (int i = first; i < first + count; i++) {
      like._id = i, like.nCreateTime = 1000 + i, like.nIconID = 1, like.text = std::to_string(i);
      r.vChatLogs.push_back(like);
    }
    std::ranges::reverse(r.vChatLogs);  // in whatever order they come
    networkManager->receive(r);
  }
  /// Ids and times, from below.
  std::string rows() {
    // Rows are sorted by height, so the lowest comes first whatever the order of the children. A
    // row without a bubble is a time line.
    std::vector<Node*> nodes;
    for (auto& node : at("ScrollView_chat").inside().children()) nodes.push_back(node.get());
    std::ranges::sort(nodes, {}, [](auto* node) { return node->pos.y; });
    std::string all;
    for (auto* node : nodes) {
      auto* text = findByPath(*node, "Panel_bubble/Text_msg");
      all += text ? dynamic_cast<Label&>(*text->children()[0]).text() + " " : "time ";
    }
    return all;
  }
};

TEST_F(Talks, keepsOrderAndTakesTranslations) {
  arrive(1, 25);
  auto logs = chatMgr->getChatListByType(CHAT_TYPE_WORLD);
  // Twenty of the 25 lines are handed out, the newest ones, so the list begins at 25 - 20 + 1 = 6.
  ASSERT_EQ(logs.size(), 20u);
  EXPECT_EQ(logs[0]._id, 6);
  EXPECT_EQ(chatMgr->getPublicNewContent()->_id, 25);

  networkManager->receive(
      SCGetChatLogsResp{.vChatLogs = {{._id = 25, .textTranslated = "Twenty-five", .nType = CHAT_TYPE_UNION}}});
  EXPECT_TRUE(chatMgr->getChatListByType(CHAT_TYPE_UNION).empty());
  EXPECT_EQ(chatMgr->getPublicNewContent()->textTranslated, "Twenty-five");
  EXPECT_EQ(chatMgr->getPublicNewContent()->text, "25");

  arrive(50, 2, {.chatID = 7, .nType = CHAT_TYPE_USR});
  arrive(60, 1, {.chatID = 8, .nType = CHAT_TYPE_USR});
  EXPECT_EQ(chatMgr->getUsrChatByID(7).size(), 2u);
  EXPECT_EQ(chatMgr->getUsrUnReadNum(), 3);
  EXPECT_EQ(chatMgr->getTempChatList()[0]._id, 51);
  // A start of -1 stands for the newest line known in that channel, which is why the request
  // begins at 25.
  chatMgr->getMoreChatInfo(CHAT_TYPE_WORLD, -1, 20);
  play(.1f);
  EXPECT_EQ(lastSent<CSGetChatReq>()->nBeginID, 25);
  chatMgr->_curChatType = CHAT_TYPE_UNION;
  EXPECT_FALSE(chatMgr->getPublicNewContent());
}

/// The bar on the base and the map tells of no other channel.
TEST_F(Talks, theBarFollowsTheChosenChannel) {
  ChatLog ally{.nType = CHAT_TYPE_UNION};
  arrive(1, 5), arrive(10, 1, ally);
  EXPECT_EQ(chatMgr->getPublicNewContent()->_id, 5);
  chatMgr->_curChatType = CHAT_TYPE_UNION;
  EXPECT_EQ(chatMgr->getPublicNewContent()->_id, 10);
}

TEST_F(Talks, showsNewLinesBelow) {
  arrive(1, 2);
  utils::createView1<ChatMainLayer>();
  play(.5f);
  EXPECT_EQ(rows(), "2 time 1 ");
  arrive(100, 3);
  networkManager->receive(SCGetChatLogsResp{.vChatLogs = {{._id = 101, .textTranslated = "T"}}});
  play(.5f);
  EXPECT_EQ(rows(), "102 time T 100 time 2 time 1 ");
  networkManager->receive(SCGetChatLogsResp{.vChatLogs = {{._id = 100, .textTranslated = "U"}}});
  play(.1f);
  EXPECT_EQ(rows(), "102 time T U time 2 time 1 ");
  // The button turns back to the original texts, so T and U become 101 and 100 again.
  tap("Panel_topbar/Button_msg_type");
  EXPECT_EQ(rows(), "102 time 101 100 time 2 time 1 ");
}

TEST_F(Talks, sendsWhatWasWritten) {
  utils::createView1<ChatUserLayer>(7, "Nova");
  play(.5f);
  // Opening the window may have sent requests of its own, and the check for an empty list below
  // must not see them.
  sent.clear();
  tap("Panel_bottom/Button_sendmsg");
  EXPECT_TRUE(sent.empty());
  at<Edit>("Panel_bottom/TextField_1").setText("Hello");
  tap("Panel_bottom/Button_sendmsg");
  ASSERT_TRUE(lastSent<CSSendChatReq>());
  EXPECT_EQ(*lastSent<CSSendChatReq>(), (CSSendChatReq{.nSendType = CHAT_TYPE_USR, .nChatID = 7, .strText = "Hello"}));
  auto& field = at<Edit>("Panel_bottom/TextField_1");
  EXPECT_EQ(field.text(), "");
  networkManager->receive(SCErrorMsg{});
  EXPECT_EQ(field.text(), "Hello") << "refused, it can be said again";

  auto mend = [] { networkManager->receive(SCPlayerLoginEndResp{}); };  // the server has told everything anew
  tap("Panel_bottom/Button_sendmsg");
  mend();
  EXPECT_EQ(field.text(), "Hello") << "the broken line has lost it";
  field.setText("Hi");
  tap("Panel_bottom/Button_sendmsg");
  // The server's echo with the player's own pid proves that the text has arrived, so the new login
  // must not put it back into the field.
  networkManager->receive(SCGetChatLogsResp{
      .vChatLogs = {{._id = 2, .chatID = 7, .text = "Hi", .nType = CHAT_TYPE_USR, .pid = player().pid}}});
  mend();
  EXPECT_EQ(field.text(), "") << "it has been heard";
}

TEST_F(Talks, keepsWhatIsRefusedWhileNobodyLooks) {
  auto write = [this] {
    at<Edit>("Panel_bottom/TextField_1").setText("Hello");
    tap("Panel_bottom/Button_sendmsg");
  };
  utils::createView1<ChatUserLayer>(7, "Nova");
  play(.5f);
  write();
  // The refusal comes while another layer covers the chat, so the text can show again only after
  // the return.
  utils::pushLayer<CommanderLayer>();
  networkManager->receive(SCErrorMsg{});
  utils::popLayer();
  play(.5f);
  EXPECT_EQ(at<Edit>("Panel_bottom/TextField_1").text(), "Hello") << "another screen lay over it";
  write();
  // This time the window is gone when the refusal comes; the text has to outlive it and appear in
  // a new window for the same talk.
  utils::popView();
  networkManager->receive(SCErrorMsg{});
  play(.5f);
  utils::createView1<ChatUserLayer>(7, "Nova");
  play(.5f);
  EXPECT_EQ(at<Edit>("Panel_bottom/TextField_1").text(), "Hello") << "it was closed";
}

TEST_F(Talks, writesNothingAgainInAnotherChannel) {
  playerData().stBasic.nGangID = 3;
  utils::createView1<ChatMainLayer>();
  play(.5f);
  auto& field = at<Edit>("Panel_bottom/TextField_1");
  tap("Button_alliancechannel");
  field.setText("We attack at nine");
  tap("Panel_bottom/Button_sendmsg");
  // The channel is changed before the refusal. The text must not appear in the field of the zone
  // channel, where it could be sent to the wrong readers.
  tap("Button_zonechannel");
  networkManager->receive(SCErrorMsg{});
  EXPECT_EQ(field.text(), "");
  tap("Button_alliancechannel");
  EXPECT_EQ(field.text(), "We attack at nine");
}

TEST_F(Talks, withoutAnAllianceLeadsToOne) {
  playerData().stBasic.nGangID = 0;
  // The remembered channel is no longer open to a player without an alliance, so the window has to
  // fall back to the world channel.
  chatMgr->_curChatType = CHAT_TYPE_UNION;  // has just left it
  utils::createView1<ChatMainLayer>();
  play(.5f);
  EXPECT_EQ(chatMgr->_curChatType, CHAT_TYPE_WORLD);
  tap("Button_alliancechannel");
  EXPECT_NE(top(), "ChatMainLayer");
  // The tap leads away to another screen and leaves the chosen channel alone, so coming back does
  // not end in a closed channel.
  EXPECT_EQ(chatMgr->_curChatType, CHAT_TYPE_WORLD);
}
