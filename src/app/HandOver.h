#pragma once
#include <array>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Geometry.h"

/// What screens hand to one another across time. Whoever reads a value that is meant once clears it.
struct HandOver {
  /// A chat's channel and whom he talks to; 0 and whose board; -1 and whose announcement; -2 and a field of a form.
  using Place = std::pair<int, int>;
  std::map<Place, std::string> drafts;  // what was refused, or not sent when the connection was lost
  bool sessionEnded = false;            // by the server: the login waits until the player wants on
  // Base
  std::optional<int> mainCityBuildingPos;     // a slot to scroll to when the base shows again
  int mainCityQuest = 0;                      // the type of the quest that is done there, 0: none
  std::vector<int> curCommanderLevelUpValue;  // new commander levels that wait to be shown
  bool canTouchSM = true;                     // the merchant may be tapped
  // Where rewards fly to, on the stage
  Vec2 PackagePos, HeadPos;  // the bag's button; the commander's experience
  /// Top bar icons by kind: 1 crystal, 2 electricity, 3 gas, 4 antimatter, 7 premium.
  std::array<std::weak_ptr<class Node>, 8> resPos;
  struct {
    double time = -1;
    Vec2 at;
  } spent;  // the last tap that has cost premium currency or items
  // Star map
  bool isInResMap = false;  // it is open
  int nowServerID = 0;      // the star zone that it shows
  // Campaign
  int curDunID = 0;                           // the level being fought, 0: none
  bool isBattleBack = false;                  // the battle scene is being left
  std::vector<std::function<void()>> untold;  // what waits until the player is home again
  // Over all screens, while they are up
  std::weak_ptr<class Node> waiting;    // blocks the stage until an answer comes
  std::weak_ptr<class Node> guideMask;  // dims the stage for the guided tour
};
inline HandOver handOver;
