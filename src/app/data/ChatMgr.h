#pragma once
#include "engine/core/Core.h"
#include "gen/Protocol.h"

/// Chat channels and their logs.
class ChatMgr : public Owner {
public:
  struct Line { std::string sender, text; int icon = 0; };   // icon: of player_protrait_potrait
  int _curChatType = CHAT_TYPE_WORLD;                 // the channel that the player reads
  std::optional<Line> getPublicNewContent() const { return {}; }   // its newest line; none until it keeps them
};
