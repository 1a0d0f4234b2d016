#pragma once
#include <functional>
#include <map>
#include <string>

#include "engine/core/Core.h"
#include "src/app/Services.h"

/// Tells an analytics service what the player does, on phones.
class AnalyticsMgr : public Owner {
public:
  using Values = std::map<std::string, std::string>;
  void onStart(const std::string& channel);
  void setAccount(const std::string& account);  // the player's number, never a token
  void setLevel(int level);                     // of the command centre
  void setGameServer(const std::string& name);
  // On Android only
  void onEvent(const std::string& name, const Values& = {});
  void beginMission(const std::string& name);
  void endMission(const std::string& name);
  void failedMission(const std::string& name);

  /// The service: its start, for the application that the key names, and what has happened. The one that comes with the
  /// client is the log.
  std::function<void(const std::string& key, const std::string& channel)> start;
  std::function<void(const std::string& what, const Values&)> service;
  AnalyticsMgr();

private:
  void record(const std::string& what, const Values&, bool androidOnly = false) const;
};
