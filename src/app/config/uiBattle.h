#pragma once
#include "src/app/config/uiConfig.h"
// Chapters, levels and the numbers that float over a battle.
namespace uiConfig {

/// Damage, healing, shield and critical hits.
namespace actor {
inline constexpr float offy_number_effect = -20;
inline constexpr float dt_number_effect_stay = .5f, dt_number_effect_stay_crit = .7f, dt_number_effect = 1,
                       distance_number_effect = 130;
inline constexpr float cri_number_scale_dt1 = .1f, cri_number_scale_size1 = 2, cri_number_scale_dt2 = .1f,
                       cri_number_scale_size2 = 1;
inline constexpr float cri_font_offX = 5, cri_font_offY = 20;
inline constexpr float cri_font_scale_size1 = .1f, cri_font_scale_dt = .1f, cri_font_scale_size2 = 1.2f;
inline constexpr float cri_font_scale_dt_2 = .1f, cri_font_scale_size2_2 = .8f;
inline constexpr float cri_font_stay_dt = 1, cri_font_fade_dt = .2f, cri_font_fade_value = 0;
}  // namespace actor

// Chapters
inline constexpr float chapterMoveToTime = .3f, chapterOpacity = 125, chapterOutScale = .01f, chapterOutScaleTime = .3f;
inline constexpr float chapterEffectScaleTime = 2.75f, chapterEffectScale = 1.5f, chapterEffectOpacity = 100;
inline constexpr float chapterEffectRotateTime = 2.5f, chapterEffectRotateValue = 30;

// Levels
inline constexpr float dungeonMonsterOffsetR = 40, dungeonBossOffsetR = 30, dungeonMonsterOffsetY = 0,
                       dungeonBossOffsetY = 75;
inline constexpr float dungeonScrollViewTopOffset = 75, dungeonScrollViewBottomOffset = 150;
// Seconds a degree; below 0 it turns the other way.
inline constexpr float dungeonMonsterRotateSpeed1 = .03f, dungeonMonsterRotateSpeed2 = -.03f;
inline constexpr float dungeonBossRotateSpeed = .3f, dungeonPanelSelectionSpeed = -.3f;
inline constexpr float dungeonChapterMoveRange = 80, dungeonMonsterCompleteOpacity = 130;
inline constexpr float dungeonImgHintScale = .01f, dungeonImgHintScaleTime = 1, dungeonImgHintScaleEnd = 7,
                       dungeonImgHintScaleEnd2 = 4;
inline constexpr float dungeonImgHintDelayTime = .5f, dungeonImgTipDelayTime = 1;

/// Folder in sound/ of how a ship of that class ends.
inline constexpr ById<Name, 4> jobSound{1, {"self_gun", "self_tropedo", "self_missile", "self_laser"}};

}  // namespace uiConfig
