#pragma once
#include <span>
#include <string_view>
#include <vector>

// What a tap on a building of the base opens: the ring of buttons around it, and what the building screens tell of it.
// Labels are keys of the table of texts, see getText; pictures are frames.
namespace uiConfig {

/// What a tap on a button of the ring does.
enum class Act {
  details,
  upgrade,
  buffs,
  baseInfo,
  boost,    // a mine, with an item
  boosted,  // shows how long that lasts
  boostForCredits,
  collect,
  speedUp,  // any work, with items
  speedUpRescue,
  finishForCredits,  // any work
  train,
  traps,
  repair,
  research,
  radar,
  wall,
  wishes,
  dailyMissions,
  signIn,
  rescue,
};

/// One button of the ring. The tour points at these very objects.
struct ButtonTemplate {
  const char* icon;
  const char* text;
  std::string_view textType;  // its widget's name
  Act act;
};
namespace mapCityMenuButtonTemplate {
inline constexpr ButtonTemplate DETAILS{"bulup_antb01.png", "mapCityMenuButtonTemplate_details", "DETAILS",
                                        Act::details},
    UPGRADE{"bulup_antb04.png", "mapCityMenuButtonTemplate_upgrade", "UPGRADE", Act::upgrade},
    CITY_BUFF{"bulup_antb02.png", "mapCityMenuButtonTemplate_city_buff", "BASE BUFF", Act::buffs},
    CITY_INFO{"bulup_antb03.png", "mapCityMenuButtonTemplate_city_info", "BASE INFO", Act::baseInfo},
    RES_ITEM_ACC_CRY{"bulup_antb14.png", "mapCityMenuButtonTemplate_item_acc", "BOOST", Act::boost},
    RES_ITEM_ACC_ELE{"bulup_antb10.png", "mapCityMenuButtonTemplate_item_acc", "BOOST", Act::boost},
    RES_ITEM_ACC_GAS{"bulup_antb18.png", "mapCityMenuButtonTemplate_item_acc", "BOOST", Act::boost},
    RES_ITEM_ACC_ANI{"bulup_antb16.png", "mapCityMenuButtonTemplate_item_acc", "BOOST", Act::boost},
    RES_ITEM_ACC_CRY_CDING{"bulup_antb14.png", "mapCityMenuButtonTemplate_item_acc", "BOOST", Act::boosted},
    RES_ITEM_ACC_ELE_CDING{"bulup_antb10.png", "mapCityMenuButtonTemplate_item_acc", "BOOST", Act::boosted},
    RES_ITEM_ACC_GAS_CDING{"bulup_antb18.png", "mapCityMenuButtonTemplate_item_acc", "BOOST", Act::boosted},
    RES_ITEM_ACC_ANI_CDING{"bulup_antb16.png", "mapCityMenuButtonTemplate_item_acc", "BOOST", Act::boosted},
    RES_CREDIT_ACC{"bulup_antb09.png", "mapCityMenuButtonTemplate_item_acc", "BOOST", Act::boostForCredits},
    COLLECT_CRYSTAL{"bulup_antb15.png", "mapCityMenuButtonTemplate_item_collect", "COLLECT", Act::collect},
    COLLECT_ELEC{"bulup_antb11.png", "mapCityMenuButtonTemplate_item_collect", "COLLECT", Act::collect},
    COLLECT_GAS{"bulup_antb19.png", "mapCityMenuButtonTemplate_item_collect", "COLLECT", Act::collect},
    COLLECT_ANTIMATTER{"bulup_antb17.png", "mapCityMenuButtonTemplate_item_collect", "COLLECT", Act::collect},
    BUILDING_ACC{"bulup_antb05.png", "mapCityMenuButtonTemplate_item_speedUp", "SPEED UP", Act::speedUp},
    BUILDING_GOLD_ACC{"bulup_antb07.png", "mapCityMenuButtonTemplate_item_speedUp", "SPEED UP", Act::finishForCredits},
    TRAINING{"bulup_antb08.png", "mapCityMenuButtonTemplate_item_training", "TRAINING", Act::train},
    TRAINING_ITEM_ACC{"bulup_antb05.png", "mapCityMenuButtonTemplate_item_speedUp", "BOOST", Act::speedUp},
    TRAINING_CREDIT_ACC{"bulup_antb07.png", "mapCityMenuButtonTemplate_item_speedUp", "BOOST", Act::finishForCredits},
    SHIP_REPAIRING{"bulup_antb20.png", "mapCityMenuButtonTemplate_item_repair", "REPAIR", Act::repair},
    REPAIRING_BOOST{"bulup_antb05.png", "mapCityMenuButtonTemplate_item_speedUp", "SPEED UP", Act::speedUp},
    REPAIRING_GOLD_ACC{"bulup_antb07.png", "mapCityMenuButtonTemplate_item_speedUp", "SPEED UP", Act::finishForCredits},
    MILITARY_INFO{"bulup_antb03.png", "mapCityMenuButtonTemplate_item_military", "MILITARY INFO", Act::radar},
    WALL_REPAIR{"bulup_antb_wall.png", "mapCityMenuButtonTemplate_item_wall", "BASE DEFENSE", Act::wall},
    AIRSUPPLY{"assistance_tb02.png", "mapCityMenuButtonTemplate_item_airsupply", "AIR SUPPLY", Act::wishes},
    PRODUCE{"bulup_antb21.png", "mapCityMenuButtonTemplate_item_produce", "TRAPS", Act::traps},
    PRODUCE_ITEM_ACC{"bulup_antb05.png", "mapCityMenuButtonTemplate_item_acc", "BOOST", Act::speedUp},
    PRODUCE_CREDIT_ACC{"bulup_antb07.png", "mapCityMenuButtonTemplate_item_acc", "BOOST", Act::finishForCredits},
    RESEARCH{"science_xtb03.png", "mapCityMenuButtonTemplate_item_research", "RESEARCH", Act::research},
    RESEARCH_ITEM_ACC{"bulup_antb05.png", "mapCityMenuButtonTemplate_item_acc", "BOOST", Act::speedUp},
    RESEARCH_CREDIT_ACC{"bulup_antb07.png", "mapCityMenuButtonTemplate_item_acc", "BOOST", Act::finishForCredits},
    BAR_INFO{"dailytask_xtb06.png", "mapCityMenuButtonTemplate_item_bar", "DAILY QUEST", Act::dailyMissions},
    TELEPORT_INFO{"Rescuecenter_xtb08.png", "mapCityMenuButtonTemplate_item_teleport", "TELEPORT", Act::rescue},
    TELEPORT_ACC{"bulup_antb05.png", "mapCityMenuButtonTemplate_item_acc", "BOOST", Act::speedUpRescue},
    SEVEN_DAY{"7day_xtb02.png", "mapCityMenuButtonTemplate_item_sevenday", "SIGN IN", Act::signIn};
}  // namespace mapCityMenuButtonTemplate
using Menu = std::vector<const ButtonTemplate*>;

struct InfoRow {
  const char* icon;
  const char* text;
};
enum class Display { plain, thousands, perMille };  // perMille: 125 reads "12.5%"
struct Column {
  std::string_view cType;  // column of building_data_building_data
  Display cDisplayType;
  float x;  // points
  const char* text;
  float cWidth = 0;  // wraps at it
};

/// What a building type offers. What is empty it has not.
struct BuildingMenu {
  Menu menu;                               // at rest
  Menu speedUpmenu, noSpeedItemmenu;       // while its production is boosted; while the bag holds no boost for it
  Menu upmenu;                             // while it is built or upgraded; empty: commonUpMenu
  Menu trainingUpmenu, repairMenu;         // while it produces, or repairs
  int job = 0;                             // the ship class that it trains; 5: traps
  float title_diff = 0;                    // how much higher its name stands over the ring
  std::vector<InfoRow> info;               // details: rows
  const char* infotext_list = nullptr;     // or one text instead
  const char* details_title = nullptr;     // heading of the rows
  std::vector<Column> details;             // table of its levels
  std::vector<const char*> upInfo;         // upgrade: panels that compare the levels
  const char* upInfoText_title = nullptr;  // or a line to fill with what is unlocked next
  const char* upInfoText = nullptr;        // or a text
};
/// By building type, 1 to 27. Any other has an empty menu.
const BuildingMenu& mapCityMenuArray(int type);

Menu commonUpMenu();

/// Item type of the production boost of a resource building, 1 to 4; 0 for the others.
int buildingSpeedTool(int type);
/// The table of a technology's levels.
inline constexpr Column ResearchDetails[] = {{"Level", Display::plain, 30, "mapCityMenuArrayText_1"},
                                             {"BuffValue", Display::plain, 60, ""},
                                             {"Power", Display::plain, 430, "mapCityMenuArrayText_4"}};
}  // namespace uiConfig
