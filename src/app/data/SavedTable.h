#pragma once
#include <map>
#include <optional>
#include <string>

#include "src/app/Services.h"

/// The little that survives a run, kept enciphered in one file of the writable directory.
/// Change a field, then `save()`. A damaged file is kept aside, and the client goes on with the defaults.
class SavedTable {
public:
  SavedTable();                                       // loads
  bool save();
  void resetGameData();                               // forgets the account

  std::string userToken;                              // of the account
  std::string gameServer, ServerIP2;                  // from the dispatcher: name or address, and the address if the name is unknown
  std::string version;                                // of the data that is installed
  int versionCount = 0;
  int apkVersionCode = 1;                             // the installed build that was seen last
  int Seq = 0;                                        // highest step of the current guide that analytics knows; 0 at every start
  std::optional<int> TotorialSeq;                     // set once the opening story has begun
  int NowDay = 0;                                     // when the daily offer was shown last
  std::map<std::string, std::string> more;            // whatever else it holds, and what managers add: JSON by name

private:
  bool load();
};
