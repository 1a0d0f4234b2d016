/*
 * Answers what a tapped building offers, by building type: the buttons of its ring in each state,
 * and the rows, table columns and texts of its detail and upgrade screens. It all rests in one
 * table that is filled once at start-up and never changes, so global initialisers in other files
 * must not read it. Entries that differ only in a few values come from small builders, the rest
 * are written out. Menus hold the addresses of the shared button templates rather than copies, so
 * a button can be recognised by its pointer.
 */
#include "src/app/config/ringMenu.h"

#include <array>

#include "common/Items.h"

namespace uiConfig {
using namespace mapCityMenuButtonTemplate;

// Stands in for an `upmenu` that is left empty, so most entries below need none. Each call builds
// a new vector, so a caller may change its copy, though the buttons it points at are shared.
Menu commonUpMenu() { return {&DETAILS, &BUILDING_GOLD_ACC, &BUILDING_ACC}; }

namespace {
// The Command Center alone uses `big`. The mines, Bar, Teleport Site and Dock Add-on set neither
// and keep 0.
constexpr float big = 50, medium = 25;  // title_diff
// Every table of levels below begins with this column, so a change of its x or label reaches them
// all.
constexpr Column level{"building_lv", Display::plain, 30, "mapCityMenuArrayText_1"};
// Literals live as long as the program, which matters because `cType` is only a view of the name
// and owns nothing.
constexpr const char* paras[] = {"building_para1", "building_para2", "building_para3",
                                 "building_para4", "building_para5", "building_para6"};
// A numeric column of the building table; n must be 1 to 6. For example, `para<2>(250, text,
// Display::perMille)` reads `building_para2`, stands at x 250 and shows a stored 125 as "12.5%".
// Pass `Display::plain` for small counts, as the Prison does.
template <int n>
constexpr Column para(float x, const char* text, Display shown = Display::thousands) {
  // The array counts from 0 and the columns from 1, hence n - 1. `cWidth` isn't given and stays 0.
  return {paras[n - 1], shown, x, text};
}
// Fits tables whose last column stands at 480. The Radar Station and the Dock Add-on spell the
// same column out, because they need it at 100 and 420. The Airdrop Platform has another column at
// 480 and leaves it out.
constexpr Column power{"building_power", Display::thousands, 480, "mapCityMenuArrayText_4"};

// Entry of a resource building. `boost` and `boosted` look the same and differ in their act: one
// spends an item, the other shows how long the boost lasts. The menus keep the addresses of the
// buttons passed in, so pass only the global templates, never a temporary.
BuildingMenu mine(const ButtonTemplate& boost, const ButtonTemplate& boosted, const ButtonTemplate& collect,
                  const char* icon, const char* storeText) {
  // At rest both ways to boost are offered. While a boost runs, `boosted` replaces the two, and
  // with no item in the bag only the one for credits remains. Designated initialisers must follow
  // the order of the fields in `BuildingMenu`; those left out keep their defaults.
  return {.menu = {&boost, &RES_CREDIT_ACC, &DETAILS, &UPGRADE, &collect},
          .speedUpmenu = {&boosted, &DETAILS, &UPGRADE, &collect},
          .noSpeedItemmenu = {&RES_CREDIT_ACC, &DETAILS, &UPGRADE, &collect},
          .info = {{icon, "mapCityMenuArrayText_5"}, {icon, "mapCityMenuArrayText_6"}},
          .details = {level, para<1>(100, "mapCityMenuArrayText_2"), para<2>(220, storeText), power},
          .upInfo = {"mapCityMenuArrayText_5", "mapCityMenuArrayText_6"}};
}
// Entry of a dock. The four calls pass 1 to 4 for building types 8 to 11, so the job is the type
// less 7: type 10 trains class 3. Job 5, the traps, belongs to the Defense Center, which has its
// own entry.
BuildingMenu dock(int job) {
  // While ships are in production, UPGRADE gives way to the two ways of speeding up, but TRAINING
  // stays. `upInfo` is left empty because the upgrade screen gets a line about what is unlocked
  // next instead of panels that compare numbers.
  return {.menu = {&DETAILS, &UPGRADE, &TRAINING},
          .trainingUpmenu = {&DETAILS, &TRAINING_CREDIT_ACC, &TRAINING_ITEM_ACC, &TRAINING},
          .job = job,
          .title_diff = medium,
          .info = {{"train_antb01.png", "mapCityMenuArrayText_19"}},
          .details = {level, {"building_des1", Display::plain, 120, "mapCityMenuArrayText_18"}, power},
          .upInfoText_title = "mapCityMenuArrayText_19"};
}

// The position is the building type, so entries can't be reordered, and a new type goes at the end
// with the array's size raised. Too many entries don't compile, but too few leave empty menus at
// the end without a warning. Entry 0 is the empty one that unknown types get. The Academy uses
// `trainingUpmenu` for its research and keeps job 0, as it trains no ship class. The outer braces
// are those of `std::array`, the inner ones those of the array within it.
const std::array<BuildingMenu, 28> menus{{
    {},
    // 1 to 4: Crystal Mine, Solar Plant, Gas Refinery, Antimatter Collector
    mine(RES_ITEM_ACC_CRY, RES_ITEM_ACC_CRY_CDING, COLLECT_CRYSTAL, "xtb_04.png", "mapCityMenuArrayText_3"),
    mine(RES_ITEM_ACC_ELE, RES_ITEM_ACC_ELE_CDING, COLLECT_ELEC, "xtb_01.png", "mapCityMenuArrayText_6"),
    mine(RES_ITEM_ACC_GAS, RES_ITEM_ACC_GAS_CDING, COLLECT_GAS, "xtb_03.png", "mapCityMenuArrayText_3"),
    mine(RES_ITEM_ACC_ANI, RES_ITEM_ACC_ANI_CDING, COLLECT_ANTIMATTER, "xtb_05.png", "mapCityMenuArrayText_6"),
    // 5: Repair Station
    {.menu = {&DETAILS, &UPGRADE, &SHIP_REPAIRING},
     .repairMenu = {&DETAILS, &REPAIRING_GOLD_ACC, &REPAIRING_BOOST},
     .title_diff = medium,
     .info = {{"wm_xtb_01.png", "mapCityMenuArrayText_7"}, {"wm_xtb_01.png", "mapCityMenuArrayText_8"}},
     .details = {level, para<1>(120, "mapCityMenuArrayText_7"), power},
     .upInfo = {"mapCityMenuArrayText_9"}},
    // 6: Command Center
    {.menu = {&DETAILS, &UPGRADE, &CITY_INFO, &CITY_BUFF},
     .upmenu = {&DETAILS, &BUILDING_GOLD_ACC, &BUILDING_ACC, &CITY_BUFF},
     .title_diff = big,
     .infotext_list = "mapCityMenuArrayText_12",
     .details_title = "",
     .details = {level, para<1>(60, "mapCityMenuArrayText_10"), para<2>(260, "mapCityMenuArrayText_11"), power}},
    // 7: Depot
    {.menu = {&DETAILS, &UPGRADE},
     .title_diff = medium,
     .info = {{"xtb_04.png", "mapCityMenuArrayText_13"},
              {"xtb_01.png", "mapCityMenuArrayText_14"},
              {"xtb_03.png", "mapCityMenuArrayText_15"},
              {"xtb_05.png", "mapCityMenuArrayText_16"}},
     .details_title = "mapCityMenuArrayText_17",
     .details = {level, para<1>(60, "mapCityMenuArrayText_13"), para<2>(160, "mapCityMenuArrayText_14"),
                 para<3>(260, "mapCityMenuArrayText_15"), para<4>(360, "mapCityMenuArrayText_16"), power},
     .upInfo = {"mapCityMenuArrayText_13", "mapCityMenuArrayText_14", "mapCityMenuArrayText_15",
                "mapCityMenuArrayText_16"}},
    // 8 to 11: the docks for Interceptors, Frigates, Cruisers and Destroyers
    dock(1),
    dock(2),
    dock(3),
    dock(4),
    // 12: Supply Depot
    {.menu = {&DETAILS, &UPGRADE},
     .title_diff = medium,
     .info = {{"wm_xtb_01.png", "mapCityMenuArrayText_20"}},
     .details = {level, para<1>(120, "mapCityMenuArrayText_21"), power},
     .upInfo = {"mapCityMenuArrayText_20"}},
    // 13: Radar Station
    {.menu = {&DETAILS, &UPGRADE, &MILITARY_INFO},
     .title_diff = medium,
     .infotext_list = "mapCityMenuArrayText_23",
     .details = {level,
                 {"building_power", Display::thousands, 100, "mapCityMenuArrayText_4"},
                 {"building_des1", Display::plain, 200, "mapCityMenuArrayText_22", 350}},
     .upInfoText_title = "mapCityMenuArrayText_24"},
    // 14: Defense Turret
    {.menu = {&DETAILS, &UPGRADE},
     .title_diff = medium,
     .info = {{"train_antb01.png", "mapCityMenuArrayText_25"}, {"train_antb01.png", "mapCityMenuArrayText_26"}},
     .details = {level, power, para<1>(100, "mapCityMenuArrayText_25"),
                 para<2>(250, "mapCityMenuArrayText_26", Display::perMille)},
     .upInfo = {"mapCityMenuArrayText_25", "mapCityMenuArrayText_26"}},
    // 15: Market
    {.menu = {&DETAILS, &UPGRADE},
     .title_diff = medium,
     .info = {{"wm_xtb_01.png", "mapCityMenuArrayText_27"}, {"wm_xtb_01.png", "mapCityMenuArrayText_28"}},
     .details = {level, power, para<1>(100, "mapCityMenuArrayText_27"),
                 para<2>(280, "mapCityMenuArrayText_28", Display::perMille)},
     .upInfo = {"mapCityMenuArrayText_27", "mapCityMenuArrayText_28"}},
    // 16: Hall of War
    {.menu = {&DETAILS, &UPGRADE},
     .title_diff = medium,
     .info = {{"wm_xtb_01.png", "mapCityMenuArrayText_29"}},
     .details = {level, power, para<1>(120, "mapCityMenuArrayText_29")},
     .upInfo = {"mapCityMenuArrayText_29"}},
    // 17: Prison
    {.menu = {&DETAILS, &UPGRADE},
     .title_diff = medium,
     .infotext_list = "mapCityMenuArrayText_30",
     .details_title = "",
     .details = {level, para<1>(60, "mapCityMenuArrayText_31", Display::plain),
                 para<2>(190, "mapCityMenuArrayText_32", Display::plain),
                 para<3>(340, "mapCityMenuArrayText_33", Display::plain), power},
     .upInfo = {"mapCityMenuArrayText_34", "mapCityMenuArrayText_35"}},
    // 18: Embassy
    {.menu = {&DETAILS, &UPGRADE},
     .title_diff = medium,
     .info = {{"wm_xtb_01.png", "mapCityMenuArrayText_36"},
              {"wm_xtb_01.png", "mapCityMenuArrayText_37"},
              {"wm_xtb_01.png", "mapCityMenuArrayText_38"}},
     .details = {level, para<1>(60, "mapCityMenuArrayText_36", Display::plain),
                 para<2>(190, "mapCityMenuArrayText_39", Display::plain), para<3>(340, "mapCityMenuArrayText_38"),
                 power},
     .upInfo = {"mapCityMenuArrayText_36", "mapCityMenuArrayText_37", "mapCityMenuArrayText_38"}},
    // 19: Defense Center
    {.menu = {&DETAILS, &UPGRADE, &PRODUCE},
     .trainingUpmenu = {&DETAILS, &PRODUCE_CREDIT_ACC, &PRODUCE_ITEM_ACC, &PRODUCE},
     .job = 5,
     .title_diff = medium,
     .info = {{"train_antb01.png", "mapCityMenuArrayText_19"}},
     .details = {level, power, {"building_des1", Display::plain, 100, "mapCityMenuArrayText_18"}},
     .upInfoText_title = "mapCityMenuArrayText_19"},
    // 20: Academy
    {.menu = {&DETAILS, &UPGRADE, &RESEARCH},
     .trainingUpmenu = {&DETAILS, &RESEARCH_CREDIT_ACC, &RESEARCH_ITEM_ACC, &RESEARCH},
     .title_diff = medium,
     .infotext_list = "mapCityMenuArrayText_40",
     .details_title = "",
     .details = {level, power},
     .upInfoText = "mapCityMenuArrayText_41"},
    // 21: Clone Center
    {.menu = {&DETAILS, &UPGRADE},
     .title_diff = medium,
     .details = {level, power, {"building_des1", Display::plain, 30, "mapCityMenuArrayText_18"}}},
    // 22: Energy Shield
    {.menu = {&DETAILS, &UPGRADE, &WALL_REPAIR},
     .title_diff = medium,
     .info = {{"wm_xtb_01.png", "commanderInfoTitle2"}, {"wm_xtb_01.png", "mapCityMenuArrayText_42"}},
     .details = {level, power, para<1>(80, "commanderInfoTitle2"), para<2>(220, "mapCityMenuArrayText_42")},
     .upInfo = {"commanderInfoTitle2", "mapCityMenuArrayText_42"}},
    // 23: Airdrop Platform
    {.menu = {&DETAILS, &UPGRADE, &AIRSUPPLY},
     .title_diff = medium,
     .info = {{"xtb_04.png", "mapCityMenuArrayText_13"},
              {"xtb_01.png", "mapCityMenuArrayText_14"},
              {"xtb_03.png", "mapCityMenuArrayText_15"},
              {"xtb_05.png", "mapCityMenuArrayText_16"},
              {"wm_xtb_01.png", "DailyFreeSupplies"}},
     .details = {level, para<1>(60, "mapCityMenuArrayText_13"), para<2>(160, "mapCityMenuArrayText_14"),
                 para<3>(260, "mapCityMenuArrayText_15"), para<4>(360, "mapCityMenuArrayText_16"),
                 para<6>(480, "mapCityMenuArrayText_43", Display::plain)},
     .upInfoText = "mapCityMenuArrayText_44"},
    // 24: Armory
    {.menu = {&DETAILS, &UPGRADE},
     .title_diff = medium,
     .info = {{"wm_xtb_01.png", "mapCityMenuArrayText_45"}},
     .details = {level, para<1>(300, "mapCityMenuArrayText_45", Display::perMille)},
     .upInfo = {"mapCityMenuArrayText_45"}},
    // 25: Bar
    {.menu = {&BAR_INFO, &SEVEN_DAY}},
    // 26: Teleport Site
    {.menu = {&TELEPORT_INFO}, .upmenu = {&BUILDING_GOLD_ACC, &TELEPORT_ACC, &TELEPORT_INFO}},
    // 27: Dock Add-on
    {.menu = {&DETAILS, &UPGRADE},
     .upmenu = {&DETAILS, &BUILDING_GOLD_ACC, &BUILDING_ACC},
     .info = {{"wm_xtb_01.png", "mapCityMenuArrayText_46"},
              {"wm_xtb_01.png", "mapCityMenuArrayText_47"},
              {"wm_xtb_01.png", "mapCityMenuArrayText_48"},
              {"wm_xtb_01.png", "mapCityMenuArrayText_49"}},
     .details = {level,
                 para<1>(80, "mapCityMenuArrayText_50"),
                 para<2>(250, "mapCityMenuArrayText_47", Display::perMille),
                 {"building_power", Display::thousands, 420, "mapCityMenuArrayText_4"}},
     .upInfo = {"mapCityMenuArrayText_50", "mapCityMenuArrayText_47"}},
}};
}  // namespace

// The reference points into the constant table and stays valid while the program runs, so callers
// needn't copy the entry.
const BuildingMenu& mapCityMenuArray(int type) {
  // The size is cast to int so that the comparison stays signed. Type 27 gets the last entry; 0,
  // -1 and 28 all get the empty entry 0, so no index leaves the table.
  return menus[type > 0 && type < int(menus.size()) ? size_t(type) : 0];
}

// Callers can take 0 as "this building has no production boost".
int buildingSpeedTool(int type) {
  // The leading 0 pads the array so that the type is the index: type 3, the Gas Refinery, gives
  // `GasBoost`. The order must match that of the mines in `menus`.
  constexpr int types[] = {0, items::CrystalBoost, items::ElectricityBoost, items::GasBoost, items::AntimatterBoost};
  return type >= 1 && type <= 4 ? types[type] : 0;
}

}  // namespace uiConfig
