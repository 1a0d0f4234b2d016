/*
 * Holds the timings, scales and frame names for missions, quests and the merchant, and declares
 * the picture lookups for the first two. The constants are inline, so every source file that
 * includes them shares one object. Tables by id answer an unknown id with an empty name, and
 * dailyTaskPanelImgList does the same for a type without a panel.
 */
#pragma once
#include <string>

#include "common/Deeds.h"
#include "src/app/config/uiConfig.h"
// Daily missions, quests, the merchant, the bag.
namespace uiConfig {

// Daily missions
inline constexpr float dailyTaskPointScaleTime = .75f, dailyTaskPointScale = .7f;
inline constexpr float dailyTaskCompleteGouMoveOffsetY = 30, dailyTaskCompleteGouMoveTime = 1;
// Swells to three times its size, dips to .8 and settles, .6 s in all. The last scale has to be 1,
// or the text would stay resized.
inline constexpr Beat dailyTaskTextCompleteScale[] = {{.4f, 3}, {.1f, .8f}, {.1f, 1}};
inline constexpr float dailyTaskGouDelayTime = 3, dailytaskParticleMoveTime = 1;
inline constexpr float daiyTaskRewardItemFadeInTime = .3f, daiyTaskRewardItemDelayTime = 1.5f;
inline constexpr float daiyTaskRewardItemMoveUpTime = 1, daiyTaskRewardItemMoveUpOffset = 50;

/// Pictures by type and parameter; empty: it shows none.
std::string dailyTaskIconList(int type, int parameter);
std::string taskIconList(int type, int parameter);
/// The panel that a mission's row shows; empty: none.
constexpr Name dailyTaskPanelImgList(int type) {
  // Several types may share a panel, as the first three do.
  switch (Deed(type)) {
    case Deed::MetCargoShip:
    case Deed::Wished:
    case Deed::UsedResources: return "Panel_produceres";
    case Deed::BuiltShips: return "Panel_train";
    case Deed::Upgraded: return "Panel_upgrade";
    case Deed::RepairedShips: return "Panel_repair";
    case Deed::Gathered: return "Panel_gather";
    case Deed::Researched: return "Panel_research";
    case Deed::BoughtFromMerchant: return "Panel_merchant";
    case Deed::BuiltTraps: return "Panel_buildtrap";
    default: return "";
  }
}

// The merchant: frames by an item's quality
inline constexpr float smShopSmallTime = .25f, smShopSmallSize = .1f, smShopRefreshJianGe = .1f;
// Starts at quality 3: qualities 1 and 2 give an empty name here and in guangyunQuity, though
// smShopRectQuity has a frame for them.
inline constexpr ById<Name, 3> haloQuity{
    3, {"businessman_bjg01b.png", "businessman_bjg01c.png", "businessman_bjg01d.png"}};
inline constexpr ById<Name, 3> guangyunQuity{
    3, {"businessman_bjk02c.png", "businessman_bjk02a.png", "businessman_bjk02b.png"}};
inline constexpr ById<Name, 5> smShopRectQuity{
    1,
    {"businessman_bjk01e.png", "businessman_bjk01e.png", "businessman_bjk01c.png", "businessman_bjk01b.png",
     "businessman_bjk01d.png"}};
inline constexpr Color canBuyColor{255, 255, 255}, canotBuyColor{255, 0, 0};
// By resource type, counted from 0.
inline constexpr ById<Name, 4> resPng{
    0, {"assistance_xtb04.png", "assistance_xtb03.png", "assistance_xtb01.png", "assistance_xtb02.png"}};

inline constexpr float Maintainice_tips_fadein_time = .5f, Maintainice_tips_delay_time = .5f,
                       Maintainice_tips_fadeout_time = .5f;

}  // namespace uiConfig
