#pragma once
#include "src/app/data/PlayerStore.h"
#include "src/app/Services.h"

/// Owns the player store, loads ahead what every player needs, and runs what goes on in every frame.
class GlobalMgr : public Owner {
public:
  std::unique_ptr<PlayerStore> playerinfoMgr = std::make_unique<PlayerStore>();

  struct Progress {
    int step, total;  // done when step > total
  };
  Progress appPreload();             // one table or one picture
  void globalUpdate(float seconds);  // every frame, with the true time; rests until the preload is done

private:
  int _loadingCount = 1;
};
