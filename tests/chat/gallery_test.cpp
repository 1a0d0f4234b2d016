// Talks with long lines and long names: GALLERY=DIR build/dev/test_chat --gtest_filter='Gallery*'
#include "tests/Gallery.h"
#include "gen/protocol/chat.h"
#include "src/app/data/ChatMgr.h"
#include "src/app/layers/chat/Screens.h"

TEST_F(Gallery, talks) {
  static const std::string name = "WWWWWWWWWWWWWWWWWWWW";
  // One text can be wrapped at its spaces and the other cannot: word is 500 letters without a
  // break. The loop below makes 60 * 10 = 600 characters, which are cut to 500.
  std::string words, word(500, 'W');
  for (int i = 0; i < 60; i++) words += "a line of ";
  SCGetChatLogsResp r;
  int id = 0;
  // Five texts from two senders in two channels make 20 lines. The third holds markup, percent
  // signs and a line break, which should appear as they were written.
  for (auto& text : {std::string("Hi"), words.substr(0, 500), std::string("<img=x.png> 100% %s\nsecond line"), word,
                     std::string("Привет, 你好, 😀 ok?")})
    for (int pid : {player().pid, 77})
      for (int channel : {CHAT_TYPE_WORLD, CHAT_TYPE_USR})
        r.vChatLogs.push_back({._id = ++id,
                               .chatID = 77,
                               .sender = name,
                               .nIconID = 1 + id % 10,
                               .text = text,
                               .nCreateTime = 1767258245 + 30 * id,
                               .nType = channel,
                               .pid = pid});
  networkManager->receive(r);
  utils::createView1<ChatMainLayer>();
  play(2);
  shot("chat_world");
  at<Scroll>("ScrollView_chat").scrollTo({0, 45});
  play(.5f);
  shot("chat_world_middle");
  at<Scroll>("ScrollView_chat").scrollTo({0, 0});
  play(.5f);
  shot("chat_world_top");
  // A text of 500 characters is put into the field to show how the bottom bar copes with it.
  at<Edit>("Panel_bottom/TextField_1").setText(words.substr(0, 500));
  play(.5f);
  shot("chat_typed");
  utils::clearViews();
  utils::createView1<ChatUserLayer>(77, name);
  play(2);
  shot("chat_private");
  utils::clearViews();
  // Talk 78 has no lines, since those above went to talk 77.
  utils::createView1<ChatUserLayer>(78, "Nova");
  play(1);
  shot("chat_empty");
}
