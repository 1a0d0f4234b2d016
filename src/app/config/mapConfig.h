#pragma once
#include "src/app/config/uiConfig.h"
// The star map: its fleets and what moves on it.
namespace mapConfig {

/// Rows of a marching fleet, as its troop flag counts them digit by digit from the lowest.
enum Line { modelLine = 1, greedLine, heroLine, gunLine, tropedoLine, missileLine, laserLine, dectLine };

inline constexpr float mapObjectFadeInTime = .3f;

// Battles on the map
inline constexpr Vec2 battleBerizer1{200, 30},
    battleBerizer2{100, 120};  // control points of a ship that circles its target
inline constexpr uiConfig::FlightCurve MapBattleMissleBerizer{{20, 100}, {-50, -20}, {20, 50}, {-130, -100}};
inline constexpr uiConfig::Range bullet_attack_range{-40,
                                                     20};  // how far a missile may land beside its target, both ways

}  // namespace mapConfig
