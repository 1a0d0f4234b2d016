/*
 * Spreads the loading of shared tables and pictures over many calls, then passes the frame time on
 * to the player store. One counter governs both: appPreload() raises it by a step per call, and
 * globalUpdate() returns at once until it has passed the total. The caller therefore has to keep
 * calling appPreload() until the step it returns is greater than the total, or the store's clocks
 * stand still.
 */
#include "src/app/data/GlobalMgr.h"

#include "engine/scene/Sprite.h"
#include "gen/tables/actor_battle_skill.h"
#include "gen/tables/alliance_badges_badges.h"
#include "gen/tables/alliance_rank_rights_rights.h"
#include "gen/tables/alliance_store_Store.h"
#include "gen/tables/base_appearance_base_appearance.h"
#include "gen/tables/building_data_building_data.h"
#include "gen/tables/building_data_building_index.h"
#include "gen/tables/building_data_building_order.h"
#include "gen/tables/chapter_Sheet1.h"
#include "gen/tables/commander_lv_Sheet1.h"
#include "gen/tables/dailymission_dailymission.h"
#include "gen/tables/dailymission_points.h"
#include "gen/tables/dungeon_dungeon.h"
#include "gen/tables/items_Item.h"
#include "gen/tables/map_monster_map_monster.h"
#include "gen/tables/map_monster_map_monster_appearence.h"
#include "gen/tables/map_resource_data.h"
#include "gen/tables/monster_monster.h"
#include "gen/tables/nation_flags.h"
#include "gen/tables/para_client_client.h"
#include "gen/tables/rescuemission_rescuemission.h"
#include "gen/tables/reward_reward.h"
#include "gen/tables/ship_ship.h"
#include "gen/tables/task_task.h"
#include "gen/tables/technology_data.h"
#include "gen/tables/technology_index.h"
#include "src/framework/audio.h"

// Neither pointer is tested, so globalManager and its player store must exist before the first
// call.
PlayerStore& store() { return *globalManager->playerinfoMgr; }

namespace {
// Tables load in this order, one per step. The step counts are taken from the array's size, so an
// entry added or removed here needs no other change.
tables::AnyTable* const preloadedTables[] = {&tables::dungeon_dungeon,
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
                                             &tables::technology_index};

/// Read ahead is what the base shows at once. The others take a step too, and are read when they are first seen.
struct Picture {
  const char* file;
  // False unless an entry says otherwise, so a picture that is merely listed costs a step but no
  // loading.
  bool atOnce = false;
};
// These steps follow the tables. Of the 16 entries the five marked true are loaded.
constexpr Picture preloadedPictures[] = {{"ui/Texture/world_map.png"},
                                         {"ui/Texture/main_city.png", true},
                                         {"ui/Texture/citymap1.png"},
                                         {"ui/Texture/citymap2.png", true},
                                         {"ui/Texture/citymap3.png"},
                                         {"ui/Texture/citymap4.png"},
                                         {"ui/Texture/citymap5.png", true},
                                         {"ui/Texture/citymap6.png"},
                                         {"ui/Texture/citymap789.png"},
                                         {"ui/UI_anim/zhuchengjianzhudonghua0.png"},
                                         {"ui/Texture/national_flag.png", true},
                                         {"ui/Texture/common2.png", true},
                                         {"map/png/starmap.png"},
                                         {"map/png/starmap_bg.png"},
                                         {"ui/Texture/ship_big.png"},
                                         {"map/png/map_ship0.png"}};

// 26 tables and 16 pictures make 42 steps: 1 to 26 are tables, 27 to 42 pictures.
constexpr int tableCount = std::size(preloadedTables), total = tableCount + std::size(preloadedPictures);
}  // namespace

GlobalMgr::Progress GlobalMgr::appPreload() {
  // The counter starts at 1 while the arrays start at 0, hence the subtraction in both branches.
  // Step 26 loads the last table.
  if (_loadingCount <= tableCount) {
    preloadedTables[_loadingCount - 1]->load();
  } else if (_loadingCount <= total) {
    // Step 27 gives index 0, the first picture, and step 42 gives index 15, the last.
    auto& [file, atOnce] = preloadedPictures[_loadingCount - 1 - tableCount];
    if (atOnce) pictures::load(file);
  }
  // Stops at 43, one past the total. Further calls load nothing and return the same progress, so
  // calling once too often does no harm.
  if (_loadingCount <= total) _loadingCount++;
  // The step returned is the one that comes next: the first call returns 2 of 42, the last needed
  // one 43 of 42, which is what the caller takes as done.
  return {_loadingCount, total};
}

void GlobalMgr::globalUpdate(float seconds) {
  // Must remain the opposite of the caller's test for done. Time that passes during the preload is
  // dropped, not saved up for the store's first update.
  if (_loadingCount <= total) return;
  audio::clearTable();
  playerinfoMgr->update(seconds);
}
