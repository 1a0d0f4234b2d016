#pragma once
#include "engine/core/Core.h"

/// Progress in the campaign.
class LevelMgr : public Owner {
public:
  void judgeGuide();          // at login: who has won the first level needs no guide to it
  bool isNewChapter = false;  // the level just won opened one
};
