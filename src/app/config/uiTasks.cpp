/*
 * Turns the type and parameter of a mission or quest into a picture's name, and the type of a
 * quest into menu buttons. Missions go through dailyTaskIconList, which settles some types case by
 * case and looks up the rest in a table. Quests go through lookOf, which builds picture and
 * buttons together; taskIconList then keeps the one and taskMenuMap the other. Numbers that fit no
 * table or case end as an empty name, meaning no picture.
 */
#include "src/app/config/uiTasks.h"

#include "common/Buildings.h"
#include "common/Quests.h"
#include "src/app/config/paramsConfig.h"

namespace uiConfig {
namespace {
// Indexed by building type from 1, so the order must follow the types in buildings. The ship cases
// below also count on the four docks standing side by side.
constexpr ById<Name, 27> buildingIcons{1, {"rewards_citymap_crystalmine.png",   "rewards_citymap_solarplant.png",
                                           "rewards_citymap_gasmine.png",       "rewards_citymap_antimatter.png",
                                           "rewards_citymap_repair.png",        "rewards_citymap_commandcenter.png",
                                           "rewards_citymap_depot.png",         "rewards_citymap_interceptor_depot.png",
                                           "rewards_citymap_tropedo_depot.png", "rewards_citymap_curiser_depot.png",
                                           "rewards_citymap_destory_depot.png", "rewards_citymap_supplycenter.png",
                                           "rewards_citymap_radar.png",         "rewards_citymap_turret.png",
                                           "rewards_citymap_market.png",        "rewards_citymap_hallofwar.png",
                                           "rewards_citymap_prison.png",        "rewards_citymap_embassy.png",
                                           "rewards_citymap_defense.png",       "rewards_citymap_academy.png",
                                           "rewards_citymap_clone.png",         "rewards_citymap_shield.png",
                                           "rewards_citymap_airdrop.png",       "rewards_citymap_armory.png",
                                           "rewards_citymap_bar.png",           "rewards_citymap_teleport.png",
                                           "rewards_citymap_dockaddon.png"}};

/// dailytask_icon_Taskitem_p07.png
std::string taskItem(int number) {
  // Pads to two digits: 7 gives p07, 16 gives p16.
  return std::string("dailytask_icon_Taskitem_p") + (number < 10 ? "0" : "") + std::to_string(number) + ".png";
}
}  // namespace

std::string dailyTaskIconList(int type, int parameter) {
  // In this table and the next, 0 means no picture and has to be tested before taskItem, which
  // would make p00 of it. Type 1 gives p10, type 4 none.
  constexpr ById<int, 18> byType{1, {10, 7, 15, 0, 0, 0, 11, 0, 14, 5, 17, 17, 13, 9, 12, 8, 0, 6}};
  constexpr ById<int, 4> byResource{0, {4, 2, 1, 3}};
  // Resources count from 0 here, antimatter first. The table of the same name in lookOf counts
  // from 1 with antimatter last, so the two can't be swapped.
  constexpr ById<Name, 4> onStarMap{0,
                                    {"rewards_starmap_antimatter.png", "rewards_starmap_crystal.png",
                                     "rewards_starmap_elec.png", "rewards_starmap_gas.png"}};
  switch (Deed(type)) {
    case Deed::BuiltShips:
      // Parameter 1 is the InterceptorDock itself and 4 the third type after it. Without the range
      // check, other numbers would pick the icons of unrelated buildings.
      return parameter >= 1 && parameter <= 4 ? buildingIcons[buildings::InterceptorDock - 1 + parameter] : "";
    case Deed::Upgraded: return buildingIcons[buildings::CommandCenter];
    case Deed::RepairedShips: return buildingIcons[buildings::RepairStation];
    case Deed::Gathered: return onStarMap[parameter];
    case Deed::BoostedMine: return byResource[parameter] ? taskItem(byResource[parameter]) : "";
    case Deed::BuiltTraps: return parameter == 5 ? taskItem(16) : "";
    // Reached only by types without a case above, so a byType entry for one of those has no
    // effect.
    default: return byType[type] ? taskItem(byType[type]) : "";
  }
}

/// Of a quest: its picture, and the buttons that it wants of a building.
struct Look {
  std::string picture;
  Menu buttons = {};
};
// The buttons depend on the type alone and the parameter x shapes only the picture; taskMenuMap
// relies on this when it passes 0.
static Look lookOf(int type, int x) {
  using namespace mapCityMenuButtonTemplate;
  constexpr ById<Name, 4> onStarMap{1,
                                    {"rewards_starmap_crystal.png", "rewards_starmap_elec.png",
                                     "rewards_starmap_gas.png", "rewards_starmap_antimatter.png"}};
  switch (quests::Type(type)) {
    case quests::Upgrade: return {buildingIcons[x], {&UPGRADE, &BUILDING_ACC}};
    case quests::UpgradeSecond:
    case quests::Build: return {buildingIcons[x]};
    case quests::Produce: {
      // Only the last digit counts: 103 gives class 3, and so the icon two types after
      // InterceptorDock. Classes 5 to 8 share one trap picture; 0 and 9 have none.
      int job = x % 10;  // the class of the ship, or of the trap
      std::string trap = job >= 5 && job <= 8 ? taskItem(16) : "";
      return {job >= 1 && job <= 4 ? buildingIcons[buildings::InterceptorDock - 1 + job] : trap, {&TRAINING, &PRODUCE}};
    }
    case quests::Repair: return {buildingIcons[buildings::RepairStation]};
    // The upper limit keeps out the other buildings in the table; below 1 the table itself answers
    // with an empty name.
    case quests::Collect: return {x <= 4 ? buildingIcons[x] : ""};
    // The files count from 0: x 1 gives SmallCommand0.png and x 20 gives SmallCommand19.png.
    case quests::Hunt: return {x >= 1 && x <= 20 ? "SmallCommand" + std::to_string(x - 1) + ".png" : ""};
    case quests::Gather: return {onStarMap[x]};
    case quests::WinLevel: return {taskItem(18)};
    case quests::WinAttacks:
    case quests::GrowBase:
    case quests::HoldBase:
    case quests::HuntAny:
    case quests::JoinAlliance:
    case quests::HelpAllies:
    case quests::Donate:
    case quests::Research: return {};
  }
  // Catches type numbers that match no case; they get neither picture nor buttons.
  return {};
}
std::string taskIconList(int type, int parameter) { return lookOf(type, parameter).picture; }

}  // namespace uiConfig

uiConfig::Menu paramsConfig::taskMenuMap(int questType) { return uiConfig::lookOf(questType, 0).buttons; }
