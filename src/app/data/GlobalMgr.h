#pragma once
#include <map>

#include "src/app/data/PlayerStore.h"
#include "src/app/Services.h"

/// Owns the player store, loads ahead what every player needs, and runs what goes on in every frame.
class GlobalMgr : public Owner {
public:
  std::unique_ptr<PlayerStore> playerinfoMgr = std::make_unique<PlayerStore>();

  struct Progress { int step, total; };               // done when step > total
  Progress appPreload();                              // one table or one picture
  void globalUpdate(float seconds);                   // every frame, with the true time; rests until the preload is done

  /// What a building of that level can look forward to. Radars count what the level itself brings.
  struct NextUnlock {
    int unLockLevel = -1;                             // -1: nothing more
    int unlockShip = 0;
    std::string unlockDes;                            // of a radar's function
  };
  const NextUnlock& nextUnlock(int buildingType, int level);
  /// The building and its level from which a ship or trap can be made; type 0: none unlocks it.
  struct ShipUnlock { int unLockType = 0, unLockLevel = 0; };
  ShipUnlock shipUnlock(int ship);

private:
  void findUnlocks();
  int _loadingCount = 1;
  std::map<int, NextUnlock> _nextUnlocks;             // by row of building_data_building_data
  std::map<int, ShipUnlock> _shipUnlocks;
};
