#pragma once
#include "server/World.h"

namespace server {

/// By what a client proves whose player it plays.
struct Account {
  static constexpr auto name = "account";
  std::string token;
  std::vector<std::string> given;  // tokens since: the first one that logs in takes the place of all others
  std::string key;                 // of his device, for this server and the week in which he came last: common/Keys.h
  std::string device;   // its id, as older clients tell it. Others have heard it, too: it goes when a key comes
  std::string version;  // of the client, at the last login
  void fields(Fields& f) {
    f("token", token), f("given", given), f("key", key), f("device", device), f("version", version);
  }
};

/// What somebody shows who asks for his game.
struct Caller {
  std::string token, key, device;
  std::function<bool(const std::string& device)> proves = [](auto&) { return false; };  // that this was his id
};

/// A new token for whoever is known by what he shows, or for a new player. Refused when there are too many of these.
Refusal tokenFor(World&, const Caller&, std::string& token);
/// Whose token it is; a player is made for one that was just given out. Null for a token that nobody gave out.
Player* playerOf(World&, const std::string& token);

}  // namespace server
