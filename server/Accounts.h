#pragma once
#include "common/Version.h"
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
  bool isHome = false;  // this world lies in his own folder
  std::string from;     // the address from which he came last
  int64_t began = 0;    // Unix time
  int64_t leaves = 0;   // since then his device may begin a new game in place of this one, if it comes without a token
  void fields(Fields& f) {
    f("token", token), f("given", given), f("key", key), f("device", device), f("version", version),
        f("isHome", isHome), f("from", from), f("began", began), f("leaves", leaves);
  }
};

/// Whether his client is older than that version.
bool playsBefore(const Player&, const Version&);

/// What somebody shows who asks for his game.
struct Caller {
  std::string token, key, device;
  std::string otherKey;  // the same device's, for another spelling of this server's address
  std::function<bool(const std::string& device)> proves = [](auto&) { return false; };  // that this was his id
  bool isHome = false;                                                                  // this world is in his folder
  std::string from;                                                                     // his address
};

/// A new token for whoever is known by what he shows, or for a new player. Refused when there is no room for one.
Refusal tokenFor(World&, const Caller&, std::string& token);
/// Whose token it is; a player is made for one that was just given out. Refused is a token that nobody gave out.
Refusal playerOf(World&, const std::string& token, const std::string& from, Player*&);
/// He wants a new game. His Base stays his until that has begun: whoever has only copied his token gets neither.
Refusal beginAnew(Player&);

}  // namespace server
