#pragma once
#include "gen/protocol/chat.h"
#include "server/World.h"

namespace server {

/// What somebody says whom the server plays. Its number is given here.
void sayToAll(World&, ChatLog);
void sayToAlliance(World&, int alliance, ChatLog);
void whisper(Player& to, ChatLog);  // `pid` and `sender` tell who it is

/// Refused: nothing to read in it, or too much.
Refusal checkLine(const std::string&);

/// A player writes to a neighbour, who answers after a while (neighboursTalk.cpp).
bool isNeighbour(const World&, int pid);
void hear(Player& from, int neighbour, const std::string& text);

}  // namespace server
