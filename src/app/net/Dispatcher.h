#pragma once
#include <optional>
#include <string>

/// What the dispatcher answers: which game this player has and where it is, and what the client must do before.
struct DispatcherAnswer {
  std::string UserToken;            // whose game; one that was never seen before begins a new one
  std::string ServerIP, ServerIP2;  // a name or an address; the address to take when the name is unknown
  int ServerPort = 0;
  std::string sGameServer, sTKEventName;
  int bTingfu = 1, bWhitelist = 1;  // closed for maintenance; sent on to another dispatcher. Missing counts as yes
  std::string GameVer;              // of the data that the game asks for, and where they are
  int GameVerCounter = 0;
  std::string CheckIP, FileIP, FileIP2, FileIP3;

  std::string refusal;  // what the player is to read in place of all that

  static std::optional<DispatcherAnswer> read(const std::string& text);  // nothing when it is no object
  bool namesAGame() const { return !UserToken.empty() && !ServerIP.empty() && ServerPort > 0 && ServerPort < 65536; }
};

/// By this the server that is asked finds the player again when his token is lost. No other server can use it.
std::string deviceKey();
/// The question to that host, with who and what this client is. The token is the last one that it has given.
std::string dispatcherQuery(const std::string& host, const std::string& token);
