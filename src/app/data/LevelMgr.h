#pragma once
#include "engine/core/Core.h"

/// Progress in the campaign.
class LevelMgr : public Owner {
public:
  bool isNewChapter = false;                          // the level just won opened one
};
