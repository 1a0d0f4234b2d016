#pragma once
#include "engine/core/Geometry.h"

/// The stage that every screen is laid out for. The window fits it into whatever the device has, with bars beside it.
namespace display {
inline constexpr float width = 640, height = 1136;
inline constexpr Vec2 size{width, height}, centre{width / 2, height / 2};
}  // namespace display
