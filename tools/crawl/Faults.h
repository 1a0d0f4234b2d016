#pragma once
#include "tools/crawl/Game.h"
#include "tools/crawl/Stage.h"

struct Finding {
  std::string kind, id, what;
  std::vector<Rect> marked;
};

/// What is wrong with a screen as it stands there now: in its layout, and in its picture.
std::vector<Finding> faultsOf(BasicLayer* screen, Game&);
