#pragma once
#include "server/World.h"

namespace server {

/// By what a client proves whose player it plays.
struct Account {
  static constexpr auto name = "account";
  std::string token, device;
  std::string version;  // of the client, at the last login
  void fields(Fields& f) { f("token", token), f("device", device), f("version", version); }
};

/// The token for whoever holds this one or plays on this device; a new one for everybody else, good for a new player.
std::string tokenFor(World&, const std::string& token, const std::string& device);
/// Whose token it is; a player is made for one that was just given out. Null for a token that nobody gave out.
Player* playerOf(World&, const std::string& token);

}  // namespace server
