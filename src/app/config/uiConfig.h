#pragma once
#include <array>
#include <string_view>

#include "src/framework/display.h"
// How screens look and move: what the common dialogs and several rooms read. What one room reads stands in ui<Room>.h
// beside this. Seconds for times, points for places, opacity 0 to 255 unless a name says otherwise, scale 1 is natural
// size. Pictures are frames.
namespace uiConfig {

/// One value for each of some ids that follow one another. Any other id has an empty one.
template <class T, size_t n>
struct ById {
  int first;
  std::array<T, n> values;
  constexpr T operator[](int id) const {
    if (id >= first && id < first + int(n)) return values[size_t(id - first)];
    if constexpr (std::is_same_v<T, const char*>) return "";
    else return {};
  }
};
using Name = const char*;
struct Beat {  // one step of a bounce
  float seconds, scale;
};

// Screen
inline constexpr float mainCity_top_height = 60;  // the top bar over the base

// Toasts
inline constexpr float noticeBarScaleBigTime = .2f, noticeBarScaleSmallTime = .2f;
inline constexpr float noticeBarDisplayTime = 1.5f;
inline constexpr float noticeBarDisplayTime_upgraded = .5f, noticeBarDisplayTime_itemused = .5f,
                       noticeBarDisplayTime_cannotupgrade = .5f;
inline constexpr float ChapterNoticeBarScaleBigTime = .15f, ChapterNoticeBarScaleSmallTime = .15f,
                       ChapterNoticeBarDelayTime = 1;
inline constexpr float ChapterNoticeBarOffsetY = -150, ChapterNoticeBarIconScale = 1.3f;
inline constexpr float ChapterNoticeBarDelayTime_armyDaoda = 2;
/// From the middle of the stage: almost every toast; ships are ready; no reader; a fleet has arrived or is home.
inline constexpr ById<Vec2, 4> noticePos{1,
                                         {{{0, 0}, {0, -.25f * display::height}, {0, .3f * display::height}, {0, 0}}}};
inline constexpr Name dungeonNoticeIcon = "hint_upgrade_disabl.png";
inline constexpr Name armyDaoDaIcon = "wm_antb_10.png", armyGoHomeIcon = "wm_antb_08.png";

// Spinners turn in steps
inline constexpr float waitLoadLayerRotTime = .1f, waitLoadingRotAngle = 30;
inline constexpr float renderTexture_guide_mask_alpha = .7f;  // 0 to 1

// Resources that fly to the top bar
inline constexpr int per_greed_count = 1, max_greed_anim = 10;  // units an icon, icons at most
inline constexpr float res_delay_time = .2f;
inline constexpr float res_icon_scaleTime = .2f, res_icon_scaleBig = 1.5f, res_credit_icon_scaleBig = 1.2f;
inline constexpr float berizer_time = 1.3f;
/// Whole numbers to draw the two control points of the flight from.
struct Range {
  int from, to;
};
struct FlightCurve {
  Range x1, y1, x2, y2;
};
inline constexpr FlightCurve MapResBerizer{{20, 100}, {20, 50}, {20, 50}, {100, 130}};
inline constexpr Name res_anim_name = "city_res_collect";
/// By kind of animation.
inline constexpr ById<Name, 7> res_play_anim_name{
    1,
    {"res_crystal_collect", "res_elec_collect", "res_gas_collect", "res_anti_collect", "", "", "res_credit_collect"}};
/// The kind of animation, and so the place in the top bar, of a resource type or reward; 0: none.
int itemMapRes(int item);
inline constexpr Vec2 res_icon_start_offset{0, 125};  // from the building's anchor
inline constexpr float res_icon_dispear_x = 0, res_icon_dispear_y = 145;

// What was bought or won flies to the middle, rests, and flies on to the bag
inline constexpr float buyItemMoveTo1 = .5f, buyDisplayItemTime = 1;
inline constexpr float buyEndShowHintTime = .2f, buyShowHintTime = 1.5f;
inline constexpr float buyItemMoveTo2 = .3f, buyItemMoveTo2Scale = .7f;
inline constexpr float buyItemFadeOutTime = .3f, buyItemFadeOutScale = .1f;
inline constexpr float itemPropertyBuyConfirmDelayTime = 2, dailyItemRwardStopTime = 1;
inline constexpr float smShopMoveToBuyConfirm = .5f, smBuyDisplayItemTime = 1.5f, smBuyItemMoveTo2 = .3f,
                       smBuyItemMoveTo2Scale = 2;
inline constexpr float shopArrowMoveTime = .2f, shopArrowMoveOffetY = 10;

// Experience and power
inline constexpr float awardAnim_delay = .3f, awardAnim_fly_ball = .75f;
inline constexpr Vec2 powerParStartCenter = display::centre + Vec2{-125, 0};
inline constexpr Vec2 powerParStartPos1 = powerParStartCenter + Vec2{0, 30},
                      powerParStartPos2 = powerParStartCenter + Vec2{0, -30};

// Rewards of a quest
inline constexpr float task_tem_height = 275;
inline constexpr std::array<std::array<float, 5>, 5> taskRewadPos{
    {{320}, {255, 385}, {190, 320, 450}, {125, 255, 385, 515}, {60, 190, 320, 450, 580}}};  // by how many there are
inline constexpr float Task_item_move_time = 1, Task_item_end_Scale_size = .4f, Task_item_scale_small_time = .2f;
inline constexpr float Task_Exp_move_time = 1, Task_Exp_end_Scale_size = .4f, Task_Exp_scale_small_time = .2f;

// Boxes of the cumulative purchase
inline constexpr float MulFlyHeight = .7f * display::height, MulJiangeWidth = 50, MulMoveUpTime = 1;
inline constexpr Beat MulScaleAnimArray[] = {{.2f, 1.2f}, {.2f, .8f}, {.2f, 1}};
inline constexpr float MulDispearTime = 1, MulDispearSize = .2f;

// Icons and names by id
inline constexpr ById<Name, 4> noticeBarResIcon{
    0, {"items_tb04.png", "items_tb03.png", "items_tb01.png", "items_tb02.png"}};
inline constexpr ById<Name, 5> ResIconArray{
    0, {"xtb_05.png", "xtb_04.png", "xtb_01.png", "xtb_03.png", "eml_datb_01.png"}};
inline constexpr ById<int, 5> ResMapExcel{0, {4, 1, 2, 3, 5}};  // the resource type's row of resData_res
inline constexpr ById<Name, 8> shipJobIcon{
    1,
    {"fleetinfo_jztb01.png", "fleetinfo_jztb04.png", "fleetinfo_jztb03.png",
     "fleetinfo_jztb02.png",  // the ships' classes
     "fleetinfo_jztb05.png", "fleetinfo_jztb05.png", "fleetinfo_jztb05.png", "fleetinfo_jztb05.png"}};
inline constexpr ById<Name, 12> luoMaNumber{1,
                                            {"I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X", "XI", "XII"}};
inline constexpr ById<Name, 4> unionCareerIcon{
    1, {"alliance_xtb12.png", "alliance_xtb09.png", "alliance_xtb11.png", "alliance_xtb10.png"}};
inline constexpr ById<Name, 3> leaderBoardNumberIcon{1, {"top_xtb01.png", "top_xtb02.png", "top_xtb03.png"}};

// Glows that pulse for ever: down to the opacity with ease-out at its rate, and back with ease-in at its rate
struct Glow {
  float fadeIn, fadeOut, fadeOutRate, fadeInRate, opacity;
};
inline constexpr Glow itemChoiceEffect{1, 1, .5f, 2, 75};
inline constexpr Glow smRectEffect{.5f, .5f, .5f, 1, 125};
inline constexpr Glow itemRmbShop{1, 1, 1, 1, 0};
inline constexpr Glow rmbRectEffect{.5f, .5f, 1, 1, 200};
inline constexpr float techChoiceEffectFadeIn = 1, techChoiceEffectFadeOut = 1,
                       techChoiceEffectFadeOutOpacity = 75;  // circular

}  // namespace uiConfig
