#pragma once
#include "src/app/config/uiConfig.h"
// The star map: what stands on it, its camera, its fleets. Points are those of the map, whose tiles are 256 by 128.
namespace mapConfig {

// What stands there
inline constexpr float mapObjectFadeInTime = .3f;
inline constexpr Color resColor{184, 255, 251}, monsterColor{255, 50, 0}, warmHoleColor{225, 50, 225};  // their names
inline constexpr Color monsterOutline{255, 232, 214}, warmHoleOutline{255, 226, 255};  // dark names need light ones
inline constexpr Color mainCityColor{250, 250, 250}, myMainCityColor{255, 255, 0}, myUnionColor{0, 255, 255};
/// Who gathers there: 1 somebody, 2 an ally, 3 the player.
inline constexpr uiConfig::ById<uiConfig::Name, 3> resGetIcon{
    1, {"wm_map_xtb01a.png", "wm_map_xtb01b.png", "wm_map_xtb01c.png"}};

// Camera
inline constexpr float scrollSpeedTime = 1.5f;  // of a fling, and of a flight to a tile
inline constexpr float screen_arrow_Bottom_diff = 50, screen_arrow_top_diff = 50;

// A base that is being moved by hand
inline constexpr float screenTouchMoveSide = 128, screenTouchMoveEnd = 256;  // at the stage's edges the map moves on
inline constexpr float city_camera_press_offset = 10;                        // so far a frame
inline constexpr Vec2 city_camera_col_rect{512, 256};                        // what a finger grabs
// The stage keeps so much free of it, for bars and its buttons
inline constexpr float screen_moveCity_Bottom_diff = 325, screen_moveCity_top_diff = 225;
inline constexpr float moveCityStartAnimTime = .2f;

// A base that leaves by teleport, and one that arrives
struct Warp {
  float sound, flash;  // seconds until they begin
  float moves, moveTime, fadeTime, height;
};
inline constexpr Warp leaving{.5f, 1.5f, 3, 2.5f, 1.5f, 100}, arriving{1, 1.5f, 3, 2.5f, 1.5f, 100};

/// Rows of a marching fleet, as its troop flag counts them digit by digit from the lowest.
enum Line { modelLine = 1, greedLine, heroLine, gunLine, tropedoLine, missileLine, laserLine, dectLine };

inline constexpr float lineSpeed = 40.f / 7680;  // of their lines: so much of an arrow's length a frame

// Battles on the map
// Control points of a ship that circles its target
inline constexpr Vec2 battleBerizer1{200, 30}, battleBerizer2{100, 120};
inline constexpr uiConfig::FlightCurve MapBattleMissleBerizer{{20, 100}, {-50, -20}, {20, 50}, {-130, -100}};
// How far a missile may land beside its target, both ways
inline constexpr uiConfig::Range bullet_attack_range{-40, 20};

// Texts
inline constexpr std::string_view attackMCTips =
    "This Base has activated the Peace Shield. You cannot attack or scout it.";
inline constexpr std::string_view breakshieldwarningTips =
    "This action will remove the Peace Shield. Are you sure you want to do it?";
inline constexpr std::string_view gatherGasLVTips = "Gas can't be gathered until the Base reaches Lv.%d";
inline constexpr std::string_view gatherAniLVTips = "Antimatter can't be gathered until the Base reaches Lv.%d";
inline constexpr std::string_view Res_instruction_title = "%s Gathering Instructions";
inline constexpr std::string_view Res_normal_instruction =
    "When your Fleets march to and conquer this Resource Point, they can start to Gather resources. If the Gathered "
    "resources exceed your Fleets' Load, the fleets will return home and bring the resources back with them. You can "
    "increase your Fleets' Load by Adding ships and Research. Higher level Resource Points have more resources "
    "available.";
inline constexpr std::string_view Res_credit_instruction =
    "Conquer this Credits Vault to start hacking Credits. Each 1 Credit requires 800 Load and takes 10 minutes to "
    "transfer. Technological Research can accelerate Gathering Speed. If your Marching Fleets have less than "
    "800 Load, they won't be able to gather any Credits.";
inline constexpr std::string_view noEnoughTroop_1 = "Your Marching Armies are full.\nMaximum: %d!";
inline constexpr std::string_view noEnoughTroop_2 =
    "Get extra Marching Armies by Researching certain technology in the Academy.";
inline constexpr std::string_view noEnoughTroopButton = "Go to the Academy";
inline constexpr std::string_view noEnoughTroopAndNoXueyuan_2 =
    "Build the Academy in your Base and research certain technology to get extra Marching Armies.";
inline constexpr std::string_view noEnoughTroopAndNoXueyuanButton = "Confirm";
inline constexpr std::string_view ResReturnStr = "Are you sure you want to return?";

}  // namespace mapConfig
