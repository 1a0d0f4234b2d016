#pragma once
#include "src/app/data/PlayerStore.h"
#include "src/app/Services.h"

/// Owns the player store, loads ahead what every player needs, and runs what goes on in every frame.
class GlobalMgr : public Owner {
public:
  GlobalMgr();
  std::unique_ptr<PlayerStore> playerinfoMgr;

  struct Progress { int step = 1, total = 0; };       // done when step > total
  Progress appPreload();                              // one table or one picture
  void globalUpdate(float seconds);                   // every frame, once the preload is done

private:
  int _loadingCount = 1;
};
