#pragma once
#include <algorithm>

#include "src/app/config/uiConfig.h"
// The screens of the base's buildings.
namespace uiConfig {

// Ship training
inline constexpr float shipChoiceOpacity = 100, shipChoiceFadeInTime = .2f;
/// What fills the attribute bars: attack, shield, hull, range, speed, cargo, upkeep, power; 1st to 3rd and the last two
/// in thousands. A little more than the best ship has.
inline constexpr std::array<float, 8> shipDataMax{35, 60, 160, 20, 10, 25, 2.5f, 9};

inline constexpr int Day2Mills = 86400;

// Wall
inline constexpr float wallDefenseFadeTime = .75f, wallDefenseOpacity = 125;
inline constexpr float wallDefenseFadeTime2 = .5f, wallDefenseDamageOpacity = 100;

// Air supply
inline constexpr float wishingAnimationDelayTime = .1f;
inline constexpr float wishingLabelScaleToTime1 = .2f, wishingLabelScaleAddPercent = .5f,
                       wishingLabelScaleToTime2 = .1f;
inline constexpr float wishingDelayTime = 1.5f, wishingFadeOutTime = .2f, wishingMoveByOffsetY = 50;
inline constexpr float wishingCriStartScale = 10, wishingCriScaleToTime1 = .2f, wishingCriAddPercent = -.5f,
                       wishingCriScaleToTime2 = .1f;
inline constexpr float wishingCriDelayTime = 1.4f, wishingCriFadeOutTime = .2f;
inline constexpr float wishingImgBgScale = 1.1f, wishingImgBgScaleTime = .15f;
inline constexpr float wishingImgEffectStartOpacity = 175, wishingImgEffectScaleTime = .25f,
                       wishingImgEffectEndOpacity = 0;
inline constexpr float wishingImgEffectMiddleScaleX = 1.5f, wishingImgEffectMiddleScaleY = 1.5f;
inline constexpr float wishingImgEffectFinalScaleX = 2, wishingImgEffectFinalScaleY = .5f;
constexpr int wishingAwardItemCount(int multiple) { return 3 * std::clamp(multiple, 1, 10); }  // icons that fly
inline constexpr Range wishingAwardItemJumpRangeX{0, 175}, wishingAwardItemJumpRangeY{0, 60};
inline constexpr float wishingAwardItemMinDelayTime = .5f;
inline constexpr float wishingPanelChoiceScale = .97f;

// Rescue station, by the mission's colour
inline constexpr ById<Name, 6> rescueTitleColor{
    1,
    {"Rescuecenter_bjt00.png", "Rescuecenter_bjt01.png", "Rescuecenter_bjt02.png", "Rescuecenter_bjt03.png",
     "Rescuecenter_bjt04.png", "Rescuecenter_bjt05.png"}};
inline constexpr ById<Name, 6> rescueBallColor{
    1,
    {"Rescuecenter_xtb00.png", "Rescuecenter_xtb01.png", "Rescuecenter_xtb02.png", "Rescuecenter_xtb03.png",
     "Rescuecenter_xtb04.png", "Rescuecenter_xtb05.png"}};
inline constexpr float rescueDelayTime = .1f, rescueScaleToTime = .3f;

}  // namespace uiConfig
