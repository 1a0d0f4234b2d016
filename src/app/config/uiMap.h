#pragma once
#include "src/app/config/uiConfig.h"
// The star map's own screens. The map itself reads mapConfig.
namespace uiConfig {

// Minimap of a star zone
inline constexpr float OrginScaleSize = 1.2f, OrginScaleTime = 1.2f;
inline constexpr float EndScaleSize = 1.2f, EndScaleTime = 1.2f, GotoBigMap = 1;
inline constexpr Beat BigMapScale{.2f, 1.2f};  // the camera's marker pulses

// Grid of the servers
inline constexpr float worldMapWidth = 320, worldMapHeight = 320, jiangeWidth = 200, jiangeHeight = 200;

inline constexpr Vec2 shipClickArea{150, 200};

}  // namespace uiConfig
