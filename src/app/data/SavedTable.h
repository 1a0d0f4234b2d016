#pragma once
#include <map>
#include <optional>
#include <string>

#include "src/app/Services.h"

/// The little that survives a run, kept enciphered in one file of the writable directory.
/// Change a field, then `save()`. A damaged file is kept aside, and the client goes on with the defaults.
class SavedTable {
public:
  SavedTable() { initGameData(); }
  void initGameData();   // loads, and fills in what is absent
  void resetGameData();  // leaves the account for a new one
  void returnToGame();   // when there is no room for a new one
  bool save();

  std::string userToken;              // of the account on this server
  std::string gameServer, ServerIP2;  // from the dispatcher: name or address, and the address if the name is unknown
  std::string version;                // of the data that is installed
  int versionCount = 0;
  int apkVersionCode = 1;                   // the installed build that was seen last
  int Seq = 0;                              // highest step of the current guide that analytics knows; 0 at every start
  int TotorialSeq = 0;                      // 1 once the opening story has begun
  int NowDay = 0;                           // when the daily offer was shown last
  std::map<std::string, std::string> more;  // whatever else the file holds, and what managers keep there: JSON by name

private:
  void load();
  std::string findToken();
  std::map<std::string, std::string> _tokens;  // by server: none is told to another one
};
