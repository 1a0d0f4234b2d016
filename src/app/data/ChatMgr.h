#pragma once
#include <map>

#include "engine/core/Core.h"
#include "gen/Protocol.h"

/// What has been said in each channel since the start. The server owns it: also the player's own words come back from there.
class ChatMgr : public Owner {
public:
  ChatMgr();
  int _curChatType = CHAT_TYPE_WORLD;                 // the public channel that the player reads
  bool isTranslate = true;                            // shows translations where there are any

  // The newest 20, in the order in which they were said.
  std::vector<ChatLog> getChatListByType(int channel) const;
  std::vector<ChatLog> getUsrChatByID(int player) const;      // the private ones with that player
  const ChatLog* getPublicNewContent() const;         // the last one of the current public channel; null when there is none
  int getUsrUnReadNum() const;

  void sendChat(int channel, int player, const std::string& text) const;   // player: -1, unless it is private
  void joinChat() const;
  void leaveChat() const;
  void clearChat(int channel) { _container.erase(channel); }
  void forget() { _container.clear(); }               // another player has logged in

private:
  void add(const ChatLog&);
  std::map<int, std::vector<ChatLog>> _container;     // by channel, the oldest comes first
};
