#pragma once
#include <array>

#include "gen/Tables.h"

namespace excelConfig {
/// The tables that the login loads ahead, one a frame. What features read in the middle of play is among them.
inline const std::array<tables::AnyTable*, 26> app_preload{
    &tables::dungeon_dungeon,
    &tables::monster_monster,
    &tables::ship_ship,
    &tables::actor_battle_skill,
    &tables::map_resource_data,
    &tables::map_monster_map_monster_appearence,
    &tables::items_Item,
    &tables::map_monster_map_monster,
    &tables::building_data_building_data,
    &tables::building_data_building_index,
    &tables::building_data_building_order,
    &tables::task_task,
    &tables::commander_lv_Sheet1,
    &tables::chapter_Sheet1,
    &tables::para_client_client,
    &tables::nation_flags,
    &tables::dailymission_dailymission,
    &tables::technology_data,
    &tables::base_appearance_base_appearance,
    &tables::dailymission_points,
    &tables::reward_reward,
    &tables::rescuemission_rescuemission,
    &tables::alliance_store_Store,
    &tables::alliance_rank_rights_rights,
    &tables::alliance_badges_badges,
    &tables::technology_index,
};
}  // namespace excelConfig
