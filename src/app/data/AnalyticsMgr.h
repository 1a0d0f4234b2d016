#pragma once
#include <map>
#include <string>

#include "engine/core/Core.h"

/// Tells an analytics service what the player does, on phones. Without such a service it is only logged.
class AnalyticsMgr : public Owner {
public:
  using Values = std::map<std::string, std::string>;
  void onStart(const std::string& channel);
  void setAccount(const std::string& account);
  void setLevel(int level);                           // of the command centre
  void setGameServer(const std::string& name);
  // On Android only
  void onEvent(const std::string& name, const Values& = {});
  void beginMission(const std::string& name);
  void endMission(const std::string& name);
  void failedMission(const std::string& name);
};
