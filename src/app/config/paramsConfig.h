#pragma once
#include <array>

#include "engine/core/Geometry.h"
#include "src/app/config/ringMenu.h"

enum class SpeedUp { none, build, training, research, repair, defence };

namespace paramsConfig {

/// Item types of what speeds a countdown up.
enum itemType {
  common_speedup = 21,
  build_speedup,
  repair_speedup,
  tech_Research_Speedup,
  training_Speedup,
  Defence_Building_Speedup
};
/// The item types that a kind of countdown takes: those for all, and its own.
constexpr std::array<int, 2> accerateType(SpeedUp kind) {
  switch (kind) {
    case SpeedUp::build: return {common_speedup, build_speedup};
    case SpeedUp::training: return {common_speedup, training_Speedup};
    case SpeedUp::research: return {common_speedup, tech_Research_Speedup};
    case SpeedUp::repair: return {common_speedup, repair_speedup};
    default: return {};
  }
}

/// A burst `time` seconds after the round began, at a point that may be off by w and h. The next round begins with the
/// last burst.
struct FireWork {
  float posx, posy, time;
  int w = 25, h = 25;
};
inline constexpr FireWork fireWorksArray[] = {{100, 400, 0},    {500, 300, .4f},  {200, 800, 1.4f},
                                              {400, 400, 1.8f}, {500, 700, 2.2f}, {200, 300, 3}};

/// What a quest of that type wants of a building: these buttons of its ring pulse.
uiConfig::Menu taskMenuMap(int questType);
inline constexpr float taskMenuScaleSize = 1.2f, taskMenuAnimTime = .8f;  // the time is half a pulse
inline constexpr Color taskMenuColor{225, 128, 0};

}  // namespace paramsConfig
