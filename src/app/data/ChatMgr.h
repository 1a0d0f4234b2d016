#pragma once
#include <map>
#include <optional>

#include "engine/core/Core.h"
#include "gen/protocol/chat.h"
#include "src/app/Services.h"

/// What has been said in each channel since the start. The server owns it: also the player's own words come back from
/// there.
class ChatMgr : public Owner {
public:
  ChatMgr();
  int _curChatType = CHAT_TYPE_WORLD;  // the public channel that the player reads
  bool isTranslate = true;             // shows translations where there are any

  const std::vector<ChatLog>& getWorldChat() const { return all(CHAT_TYPE_WORLD); }
  const std::vector<ChatLog>& getUnionChat() const { return all(CHAT_TYPE_UNION); }
  // The newest 20, in the order in which they were said.
  std::vector<ChatLog> getChatListByType(int channel) const;
  std::vector<ChatLog> getUsrChatByID(int player) const;  // the private ones with that player
  const ChatLog* getPublicNewContent() const;  // the last one of the current public channel; null when there is none
  std::map<int, std::vector<ChatLog>> getUsrChatList() const;  // the private ones by player
  std::vector<ChatLog> getTempChatList() const;  // the last one of each conversation; the first such list is saved
  int getUsrUnReadNum() const;

  bool sendChat(int channel, int player, const std::string& text) const;  // player: -1, unless it is private
  void getChat(int channel, int player, int begin,
               int count) const;  // asks for those after the one with the id `begin`
  void getMoreChatInfo(int channel, int player, int count,
                       std::optional<int> begin = {}) const;  // or after the newest that is here
  void joinChat() const;
  void leaveChat() const;
  void clearChat(int channel) { _container.erase(channel); }
  void forget() { _container.clear(); }  // a login has begun

  std::map<int, PushNotifyMsg> _curNewContent;  // what was announced last, by channel

private:
  void add(const ChatLog&);
  const std::vector<ChatLog>& all(int channel) const;
  std::map<int, std::vector<ChatLog>> _container;  // by channel, the oldest comes first
};
