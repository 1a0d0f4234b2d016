#pragma once
#include <array>
#include <string>
#include <vector>

#include "engine/scene/Label.h"

/// Frame time, our own work in it, draws, nodes and listeners: over the stage, and as medians at the end.
class Stats {
public:
  Stats();
  void frame(double seconds, double work);  // seconds each
  std::string medians() const;

private:
  enum { frameTime, ownTime, draws, nodes, listeners, kinds };
  std::array<std::vector<float>, kinds> _samples;  // milliseconds, and counts
  std::shared_ptr<Label> _label;
};
