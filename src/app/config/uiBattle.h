#pragma once
#include "src/app/config/uiConfig.h"
// Chapters and levels.
namespace uiConfig {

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
