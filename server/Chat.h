#pragma once
#include "gen/protocol/chat.h"
#include "server/World.h"

namespace server {

/// What somebody says whom the server plays. Its number is given here.
void sayToAll(World&, ChatLog);
void sayToAlliance(World&, int alliance, ChatLog);
void whisper(Player& to, ChatLog);  // `pid` and `sender` tell who it is
void welcome(const Player&);        // a new one who has a name

/// What a player says, with its line breaks as blanks when there are too many. Refused when there is nothing to read in
/// it, or too much, or when he has said a lot just now.
Refusal listen(Player&, std::string& text);

/// A player writes to a neighbour, who answers after a while (neighboursTalk.cpp).
bool isNeighbour(const World&, int pid);
void hear(Player& from, int neighbour, const std::string& text);

}  // namespace server
