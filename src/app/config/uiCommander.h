#pragma once
#include "src/app/config/uiConfig.h"
// The commander's level-up.
namespace uiConfig {

/// Waits, grows and settles.
struct Pop {
  float starttime, scaletime, scale;
};
inline constexpr Pop commanderLvUp_show_lv{.4f, .15f, 1.2f}, commanderLvUp_show_lvup{.2f, .15f, 2};
inline constexpr Pop commanderLvUp_show_growth{.7f, .1f, 1.2f};
inline constexpr float commanderLvUp_show_eff_fadetime = .5f, commanderLvUp_show_eff_Opacity = 225;

// Closing: the rewards rise, bounce and fly to the bag
inline constexpr float commanderLvUp_p1_movetime = .15f, commanderLvUp_p1_offsety = 80, commanderLvUp_p1_endscale = 1;
inline constexpr Beat commanderLvUp_ScaleArray[] = {{.1f, .8f}, {.1f, .95f}, {.1f, .8f}};
inline constexpr float commanderLvUpDelayTime = .4f, commanderLvUp_p3_timegap = .1f;
inline constexpr float commanderLvUpMoveToTime = .5f, commanderLvUp_p3_endscale = .1f;
inline constexpr float commanderLvUp_p3_bgfadestart = .35f, commanderLvUp_p3_bgfadetime = .15f;
inline constexpr float btnBagScaleTime = .1f, btnBagScale = 1.1f;

}  // namespace uiConfig
