#pragma once
#include "common/Buildings.h"
#include "src/app/config/uiConfig.h"
// The home base: its map, overlays and top bar.
namespace uiConfig {

// Zooming and scrolling to a building
inline constexpr float scaleTo = 1.6f, buildScaleTime = .5f;
// Where it comes to stand: zoomed, scrolled
inline constexpr Vec2 cityPos{display::centre.x, 720}, moveCityPos{display::centre.x, 500};
inline constexpr float buildMoveScrollTime = 1;
inline constexpr float menuMoveSrocllTime = .2f;

// Ships that move in the base, and their shadows
inline constexpr float ship_Idle_Time = 2;
inline constexpr Vec2 ship_Idle_Range{0, -3};
inline constexpr float shadow_offsetX = -40, shadow_offsetY = -20, shadow_opcaity = 50, shadow_scale = 1.2f;

// The chosen building darkens and brightens; places to build on pulse (0 to 1)
inline constexpr float build_select_R = .6f, build_select_G = .6f, build_select_B = .6f, build_anim_time = .5f;
inline constexpr float canBuild_Opcacity_min = .25f, canBuild_Opcacity_max = 1, canBuild_Opcacity_time = .75f;
// Arrows: it can be upgraded
inline constexpr float lvUpLayer_time = 1, lvUpLayer_move_y = 50, lvUpLayer_wait_time = .5f;

// Build queues
inline constexpr float par_Z_offset_x = 20, par_Z_offset_y = 20;
inline constexpr float robot_scale_size = 1.2f, robot_scale_Time = .2f, robot_scale_Wait_Time = .6f;
inline constexpr float free_scale_size = 1.1f, free_scale_Time = .25f;
inline constexpr float secondBuildFadeinTime = .3f, secondBuildWaitTimeTime = 2;

// Overlays over buildings
// The scaffold and the hammer, as it is finished
inline constexpr float buildingAnimFadeInTime = .5f, buildingAnimScaleSize = 1.5f;
inline constexpr float buildingSoundTime = 1;
inline constexpr float shouQuPercent = .2f;  // of the storage, from which resources can be collected
inline constexpr float res_move_time = 1, res_alpha_wait_time = .5f, res_move_distance = 40;
inline constexpr ById<Name, 4> res_move_Font{1,
                                             {"battle/font/rescollect_num1.fnt", "battle/font/rescollect_num2.fnt",
                                              "battle/font/rescollect_num3.fnt", "battle/font/rescollect_num4.fnt"}};
inline constexpr Vec2 handPosDiff(std::string_view scaffold) {  // where the finger points on it
  if (scaffold == "s_scaffold") return {-25, -25};
  if (scaffold == "b_scaffold") return {0, 20};
  return {};
}
/// Looks of the ten wall segments, 1 whole to 4 ruined, by quarter of the durability that is left.
inline constexpr std::array<std::array<int, 10>, 4> wallDamdage{{{4, 3, 2, 3, 4, 4, 3, 2, 3, 4},
                                                                 {4, 3, 2, 3, 2, 2, 3, 2, 3, 4},
                                                                 {3, 2, 1, 2, 2, 2, 2, 1, 2, 3},
                                                                 {2, 2, 1, 1, 1, 1, 1, 1, 2, 2}}};
/// Building types that move while they stand idle and while they produce.
constexpr bool buildingNeedSleepAnim(int type) { return buildings::isDock(type) || type == buildings::DefenseCenter; }
constexpr bool buildingNeedProAnim(int type) { return buildingNeedSleepAnim(type); }
/// Icons on the timer bars, by building type.
constexpr Name mainCityLayerCDBarIcon(int type) {
  return type == buildings::TeleportSite     ? "Rescuecenter_xtb09.png"
         : type == buildings::ActivityCenter ? "bulup_xtb13.png"
                                             : "";
}
constexpr Name mainCityLayerProduceCDBarIcon(int type) {
  switch (type) {
    case buildings::InterceptorDock: return "bulup_xtb09.png";
    case buildings::FrigateDock: return "bulup_xtb10.png";
    case buildings::CruiserDock: return "bulup_xtb08.png";
    case buildings::DestroyerDock: return "bulup_xtb11.png";
    case buildings::DefenseCenter: return "bulup_xtb12.png";
    case buildings::Academy: return "bulup_xtb07.png";
    case buildings::TeleportSite: return "Rescuecenter_xtb09.png";
    default: return "";
  }
}
/// What ready ships of a class sound like, in sound/; followed by 1 or 2 and ".wav".
inline constexpr ById<Name, 8> armySound{
    1,
    {"city_shipfinish_interceptor", "city_shipfinish_tropedo", "city_shipfinish_missile", "city_shipfinish_destoryer",
     "city_shipfinish_interceptor", "city_shipfinish_interceptor", "city_shipfinish_interceptor",
     "city_shipfinish_interceptor"}};
/// A slot's picture, by building type.
inline constexpr ById<Name, 13> IconMap{
    1,
    {"wm_map_cjtb06.png", "wm_map_cjtb04.png", "wm_map_cjtb05.png", "wm_map_cjtb07.png", "wm_map_cjtb09.png",
     "wm_map_cjtb07.png", "wm_map_cjtb07.png", "wm_map_cjtb08.png", "wm_map_cjtb08.png", "wm_map_cjtb08.png",
     "wm_map_cjtb08.png", "wm_map_cjtb07.png", "wm_map_cjtb07.png"}};
enum class buildIngUpState { canNotBuild = 1, canBuild, builded };

// Top bar
inline constexpr float resBar_move_distance = -40, resBar_move_time = 1, resBar_alpha_wait_time = .7f;
inline constexpr Color fontColorSub{255, 0, 0}, fontColorPlus{0, 255, 0};
inline constexpr float fontSize = 18;
inline constexpr float award_delay_appear = 1;
inline constexpr Beat powerScaleArray[] = {{.1f, 1.3f}, {.1f, 1}, {.1f, 1.3f}, {.1f, 1},
                                           {.1f, 1.3f}, {.1f, 1}, {.1f, 1.3f}, {.1f, 1}};
inline constexpr Beat expScaleArray[] = {{.1f, 1.2f}, {.1f, 1}, {.1f, 1.2f}, {.1f, 1}};
inline constexpr float powerMoveTime = .5f;
inline constexpr Beat powerNumStartScale{.1f, 1.5f};
inline constexpr float powerNumEndScaleTime = .1f;
inline constexpr float powerupdateNumTime = 1.5f;  // a gain is counted in 1 / this s, however large
inline constexpr Vec2 ship_power_add_pos{0, 120};
inline constexpr float exp_bar_anim_time = .2f;

// The finger that shows what to tap
inline constexpr Vec2 fingerPos{572, 184};  // on GO or CLAIM of the quest bar
inline constexpr float fingerPos_wait_time = 6, fingerPos_dispear_time = 4, fingerPos_fadeOut_time = .25f;
inline constexpr float Task_ImgBG_FadeTime = .5f;

// Lights that glide over the field
inline constexpr float Image_fieldeff_FadeTime = 1.5f;
inline constexpr Vec2 Image_fieldeff_pos{2425, 865}, Image_fieldeff_move_pos1{2545, 925},
    Image_fieldeff_move_pos2{2665, 985};
inline constexpr Vec2 Image_fieldeff0_pos{2665, 985}, Image_fieldeff0_move_pos1{2545, 925},
    Image_fieldeff0_move_pos2{2425, 865};

// The merchant's hint
inline constexpr float smFadeOutDelay = 2, smFadeJianGeDelay = 20;

}  // namespace uiConfig
