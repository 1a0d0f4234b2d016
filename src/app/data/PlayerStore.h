#pragma once
#include "gen/Protocol.h"
#include "src/app/data/BuildingMgr.h"
#include "src/app/data/CDMgr.h"
#include "src/app/Events.h"

/// What the server has told about the player, and the events that tell of its changes.
class PlayerStore : public Owner, public EventSource {
public:
  void update(float /*seconds*/) {}                   // every frame, with the true time

  PlayerData _playerData;
  double _curTime = 0;                                // the server's, in seconds
  std::unique_ptr<CDMgr> _cdMgr = std::make_unique<CDMgr>();
  std::unique_ptr<BuildingMgr> _buildMgr = std::make_unique<BuildingMgr>();
};
