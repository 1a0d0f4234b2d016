/*
 * Sends chat messages through the server and checks who receives them, what is refused and what is
 * kept. The fixture replaces the world's tell hook and sorts outgoing packets by player, chat
 * lines into heard and letters as a count into mailed. A test therefore sees what others receive,
 * not only the answer to the sender. Both maps gather until they are cleared, so a test that
 * counts afresh has to clear them first.
 */
#include "gen/protocol/chat.h"
#include "gen/protocol/mail.h"
#include "tests/server/Play.h"

class Talk : public PlayTest<> {
protected:
  Talk() {
    // Everybody counts as present, so messages go out to players who never logged in here.
    world->isHere = [](int) { return true; };
    world->tell = [this](const Player& player, const std::vector<Packet>& packets) {
      for (auto& packet : packets)
        if (auto* logs = packet.as<SCGetChatLogsResp>())
          heard[player.pid].insert(heard[player.pid].end(), logs->vChatLogs.begin(), logs->vChatLogs.end());
        else if (auto* mails = packet.as<SCGetEmailListResp>()) mailed[player.pid] += int(mails->stList.vEmail.size());
    };
    other = another().pid;
    // Creating the players may itself send packets; clearing comes last so that the tests count
    // only their own.
    pass(10);
    heard.clear(), mailed.clear();
  }
  Refusal say(int channel, int to, const std::string& text) {
    return ask(CSSendChatReq{.nSendType = channel, .nChatID = to, .strText = text});
  }
  int other = 0;
  // Hides the heard function of the base class, which is why a test has to write ServerPlay::heard
  // to reach it.
  std::map<int, std::vector<ChatLog>> heard;
  std::map<int, int> mailed;
};

TEST_F(Talk, reachesEverybodyAndIsKept) {
  EXPECT_EQ(say(CHAT_TYPE_WORLD, -1, "Hello"), Fine);
  for (int who : {pid, other}) {
    ASSERT_EQ(heard[who].size(), 1u);
    EXPECT_EQ(heard[who][0].text, "Hello");
    EXPECT_EQ(heard[who][0].pid, pid);
  }
  // The old world is gone before the new one opens, so the message can only come from what was
  // stored. The hooks went with it, and the one set below fills told again.
  world.reset();
  open();  // the server starts again
  world->tell = [this](const Player&, const std::vector<Packet>& packets) { told = packets; };
  EXPECT_EQ(ask(CSLogInChatRoom()), Fine);
  EXPECT_EQ(ServerPlay::heard<SCGetChatLogsResp>()->vChatLogs.back().text, "Hello");
}

TEST_F(Talk, refusesWhatNobodyShouldRead) {
  std::string longest;
  // 500 letters of two bytes each, 1000 bytes in all, are just accepted; a single "e" more is
  // refused.
  for (int i = 0; i < 500; i++) longest += "é";
  for (auto& [text, refusal] : std::vector<std::pair<std::string, Refusal>>{{"", BadInput},
                                                                            {" \n ", BadInput},
                                                                            {"\xff", BadInput},
                                                                            {longest + "e", InputOutOfRange},
                                                                            {longest, Fine},
                                                                            {"Some", Fine},
                                                                            {"in", Fine},
                                                                            {"a", Fine},
                                                                            {"row", Fine},
                                                                            {"are too many", NotNow}})
    EXPECT_EQ(say(CHAT_TYPE_WORLD, -1, text), refusal) << text;
  // Five messages in a row were accepted and the sixth was not; the four refused before them did
  // not count. Two seconds later there is room again, so the other player hears six in all.
  pass(2);
  EXPECT_EQ(say(CHAT_TYPE_UNION, -1, "Has no alliance"), BadInput);
  EXPECT_EQ(say(CHAT_TYPE_USR, pid, "To myself"), UnknownUser);
  EXPECT_EQ(say(CHAT_TYPE_USR, 5, "To nobody"), NoBaseHere);
  EXPECT_EQ(say(CHAT_TYPE_WORLD, -1, "Now"), Fine);
  EXPECT_EQ(heard[other].size(), 6u);
}

TEST_F(Talk, isPrivateBetweenTwo) {
  int third = another().pid;
  heard.clear(), mailed.clear();
  for (auto* text : {"Hi", "Are you there?"}) {
    EXPECT_EQ(say(CHAT_TYPE_USR, other, text), Fine);
    pass(2);
  }
  ASSERT_EQ(heard[pid].size(), 2u);
  ASSERT_EQ(heard[other].size(), 2u);
  EXPECT_EQ(heard[pid][0].chatID, other);  // each by whom he talks to
  EXPECT_EQ(heard[other][0].chatID, pid);
  EXPECT_TRUE(heard[third].empty());
  int first = heard[pid][0]._id;
  heard.clear();
  // The message with the id nBeginID is itself left out, so of the two only the second comes back.
  EXPECT_EQ(ask(CSGetChatReq{.nType = CHAT_TYPE_USR, .nChatID = other, .nBeginID = first, .nCnt = 20}), Fine);
  ASSERT_EQ(heard[pid].size(), 1u);
  EXPECT_EQ(heard[pid][0].text, "Are you there?");
  // Comparing the whole map also shows that neither the sender nor the third player got a letter.
  EXPECT_EQ(mailed, (std::map<int, int>{{other, 1}}));  // one for the whole conversation
  change([](Player& player) { player.basic().strName = "Nova"; });
  EXPECT_EQ(say(CHAT_TYPE_USR, other, "It is still me"), Fine);
  EXPECT_EQ(mailed[other], 2) << "with the new name";
}
