/*
 * Checks that the game's tables agree with one another and with the pictures, movements and sounds
 * they name. checkTables loads the typed tables first and goes on only if no fault stands; then it
 * builds Tables, which reads the same CSV files again as text. The text gives the keys, the
 * columns and the place of each cell for a report, while the typed rows give the values that a
 * rule needs. The five passes share these sheets and one Findings, which collects what they see.
 * Each pass only reads the sheets, so their order decides no more than the order of the findings.
 */
#include <algorithm>
#include <array>
#include <functional>
#include <utility>

#include "common/Buildings.h"
#include "common/Csv.h"
#include "common/Deeds.h"
#include "common/Items.h"
#include "common/QuestPlaces.h"
#include "common/Quests.h"
#include "common/Texts.h"
#include "engine/core/Core.h"
#include "engine/core/Files.h"
#include "gen/Tables.h"
#include "gen/tables/building_data_building_data.h"
#include "src/app/check/Check.h"
#include "src/framework/GlobalTools.h"

namespace {

/// Cells that hold keys of another table, also as a list. -1 is none. "id/100" is a key whose last two digits are a
/// level.
struct Reference {
  // The columns are parted by spaces. Both table names must be among tables::all(), because the
  // sheets are looked up with at(), which throws on an unknown name.
  const char *table, *columns, *to;
};
constexpr Reference references[] = {
    {"SM_Shop_data", "ID1", "items_Item"},
    {"SM_specialitem_Sheet1", "ItemID", "items_Item"},
    {"alliance_store_Store", "store_item_id", "items_Item"},
    {"alliance_technology_data", "id/100", "alliance_technology_index"},
    {"alliance_technology_data", "BffType", "Enhance_data"},
    {"alliance_technology_index", "Group", "alliance_technology_group"},
    {"building_data_building_data", "building_type upgrade_requestbuilding", "building_data_building_index"},
    {"building_data_building_order", "building_type unlock_requestbuilding", "building_data_building_index"},
    {"commander_lv_Sheet1", "lvup_bonus1 lvup_bonus2 lvup_bonus3 lvup_bonus4 lvup_bonus5 lvup_bonus6", "items_Item"},
    {"cumulative_purchase_reward_sheet", "item1 item2 item3 item4", "items_Item"},
    {"dailymission_dailymission", "Unlock_needbuilding", "building_data_building_index"},
    {"dailymission_dailymission", "goto_para", "building_data_building_order"},
    {"drop_data", "items", "items_Item"},
    {"dungeon_dungeon", "Monster_type1 Monster_type2 Monster_type3 Monster_type4 Monster_type5 Monster_type6",
     "monster_monster"},
    {"dungeon_dungeon", "DupDrop1 DupDrop2 DupDrop3 DupDrop4", "items_Item"},
    {"dungeon_dungeon", "LogicDropID", "drop_data"},
    {"mail_data_rights_display", "dropid", "reward_reward"},
    {"map_monster_map_monster", "map_monster1 map_monster2 map_monster3 map_monster4 map_monster5 map_monster6",
     "monster_monster"},
    {"map_monster_map_monster", "id", "map_monster_map_monster_appearence"},
    {"map_monster_map_monster", "map_firstkillaward", "reward_reward"},
    {"map_monster_map_monster_appearence", "map_monster_drop1 map_monster_drop2 map_monster_drop3 map_monster_drop4",
     "items_Item"},
    {"monster_monster", "Attack", "actor_battle_skill"},
    {"productid_data", "idis", "items_Item"},
    {"rescuemission_rescuemission", "rewardid", "reward_reward"},
    {"reward_reward", "dis", "items_Item"},
    {"sevendayreward_Sheet1", "itemid", "items_Item"},
    {"ship_ship", "attackskillid", "actor_battle_skill"},
    {"store_Store", "store_item_id", "items_Item"},
    {"task_task", "UnlockTask1 UnlockTask2", "task_task"},
    {"task_task", "RewardType1 RewardType2 RewardType3 RewardType4 RewardType5", "items_Item"},
    {"technology_data", "id/100", "technology_index"},
    {"technology_data", "BffType", "Enhance_data"},
    {"technology_index", "Group", "technology_group"},
    {"technology_index", "former1 former2 former3 former4", "technology_index"},
    {"text_cn", "id", "text_en"},
};

/// Cells that name pictures, by frame or by what stands before and behind the name in a path; or whole files and
/// movements.
struct Art {
  const char *room, *table, *columns, *before = "", *behind = "";
};
// One cell can stand for two files, hence the two lines for Scene_bg: "x" asks for
// "battle/scene/x_near.png" and "battle/scene/x_far.png".
constexpr Art arts[] = {
    {"alliance", "alliance_badges_badges", "icon_name"},
    {"alliance", "alliance_technology_index", "icon"},
    {"base", "city_buff_sheet", "icon_name"},
    {"battle", "actor_battle_skill", "SkillEffect AttackEffect TargetHit Skill_atk_sfx Hurt_sfx"},
    {"battle", "dungeon_dungeon", "Monster_icon lv_icon"},
    {"battle", "dungeon_dungeon", "Scene_bg", "battle/scene/", "_near"},
    {"battle", "dungeon_dungeon", "Scene_bg", "battle/scene/", "_far"},
    {"battle", "chapter_Sheet1", "UI_icon"},
    {"building", "ship_ship", "img_resource"},
    {"building", "technology_group", "Tech_class_icon"},
    {"building", "technology_index", "icon"},
    {"commander", "player_protrait_potrait", "player_protrait player_headicon"},
    {"common", "items_Item", "item_icon"},
    {"common", "nation_flags", "res"},
    {"map", "map_monster_map_monster_appearence", "map_monsterappearance map_monster_bighead map_monster_smallhead"},
    {"map", "map_resource_data", "mapres_appearance"},
    {"shop", "productid_data", "main_layer_icon product_list_image popup_image"},
};

/// The table that the X of a quest names; null for none.
const char* tableAbout(const tables::task_taskRow& quest) {
  using enum quests::About;
  // There is no default, so a compiler that warns about unhandled enumerators can point here when
  // a new one is added.
  switch (quests::kindOf(quest.Type).about) {
    case building: return "building_data_building_index";
    // The two kinds of key share one column and are told apart by size: 100 is still looked up
    // among the buildings, 101 among the ships.
    case ship: return quest.X <= 100 ? "building_data_building_index" : "ship_ship";  // or the dock of any
    case study: return "technology_index";
    case level: return "dungeon_dungeon";
    case aliens:
    case nothing: return nullptr;
  }
  // Reached only with a value that is none of the enumerators.
  return nullptr;
}

/// A table as it stands in its file.
struct Sheet {
  // For reports only; the file itself is read from "bin/", without the leading "res/".
  std::string path;
  std::vector<std::string> columns;
  std::vector<std::vector<Csv::Cell>> rows;
  // The first cell of each row, kept as text and so sorted as text: "10" comes before "9". A key
  // that occurs twice stands here once.
  std::set<std::string> keys;

  explicit Sheet(const std::string& name) : path("res/bin/" + name + ".csv") {
    // A file that can't be read counts as empty text.
    auto text = files().read("bin/" + name + ".csv").value_or("");
    Csv csv(text);
    csv.next();
    // A heading is cut at its colon, so "id:int" becomes "id"; without a colon, find gives npos
    // and substr keeps it whole.
    for (auto& cell : csv.row()) columns.push_back(cell.text.substr(0, cell.text.find(':')));
    while (csv.next()) {
      rows.push_back(csv.row());
      keys.insert(csv.row()[0].text);
    }
  }
  // An unknown name gives columns.size(), one past the last column. The callers go through at(),
  // which then throws for a row no longer than the heading instead of reading some other cell.
  size_t column(std::string_view name) const { return size_t(std::ranges::find(columns, name) - columns.begin()); }
};

class Tables {
public:
  explicit Tables(Findings& findings) : _findings(findings) {
    // The second name is the argument of Sheet's constructor, so every file is read here, once,
    // before the first pass.
    for (auto* table : tables::all()) _sheets.emplace(table->name, table->name);
  }

  void references() {
    // The "::" is needed because this method has the same name as the array and hides it.
    for (auto& [table, columns, to] : ::references)
      each(table, columns, [&, what = "row of " + std::string(to)](const Place& at, const std::string& key) {
        _findings.mustBe(at, key, _sheets.at(to).keys, what);
      });
  }
  void art() {
    for (auto& art : arts)
      each(art.table, art.columns, [&](const Place&, std::string name) {
        // This must come before the cut at '#' below, which would otherwise find the leading one
        // and leave an empty name.
        if (name[0] == '#') name.erase(0, 1);                // "#frame.png"
        // Without a '#', find gives npos and min keeps the full length. "#a.png#b" has become
        // "a.png" after both steps.
        name.resize(std::min(name.find('#'), name.size()));  // "frame#sheet"
        // A dot marks a name that has its ending already, a '^' a movement written as
        // "figure^movement"; neither gets ".png".
        bool whole = name.find_first_of(".^") != name.npos;
        _findings.needsArt(art.room, art.before + name + art.behind + (whole ? "" : ".png"));
      });
  }

  /// What the meaning of a row decides.
  void meanings() {
    // Only docks and the defence centre hold a ship in building_para1, and 0 there means none, so
    // other rows are not looked up.
    for (auto& row : tables::building_data_building_data)
      if ((buildings::isDock(row.building_type) || row.building_type == buildings::DefenseCenter) &&
          row.building_para1 != 0)
        refers("building_data_building_data", row.id, "building_para1", row.building_para1, "ship_ship");
    for (auto& row : tables::task_task) {
      if (quests::isRecommended(row.id) && quests::groundOf(row.Type) == quests::Ground::none)
        _findings.fault(placeOf("task_task", row.id, "Type"), "is recommended, and GO leads nowhere");
      if (auto* table = tableAbout(row)) refers("task_task", row.id, "X", row.X, table);
    }
    // Both ends belong to the range, so this relies on the order of the enumerators in Deed: one
    // put before HelpedAlly or after BuiltTraps falls outside.
    for (auto& row : tables::dailymission_dailymission)
      if (row.DailyTaskType < int(Deed::HelpedAlly) || row.DailyTaskType > int(Deed::BuiltTraps))
        _findings.fault(placeOf("dailymission_dailymission", row.id, "DailyTaskType"),
                        "nobody counts what it asks for");
    for (auto& row : tables::items_Item)
      if (row.item_paratype == items::Crate)
        refers("items_Item", row.id, "para_changenum", row.para_changenum, "drop_data");
    for (auto& row : tables::map_monster_map_monster)
      if (row.map_monsterlv > 0)
        refers("map_monster_map_monster", row.id, "map_monsteraward", row.map_monsteraward, "reward_reward");
    for (auto& row : tables::monster_monster) fights(row.Job, row.Animation, row.dead_sfx);
    // Ships may go without a figure, written "-1"; monsters are all checked.
    for (auto& row : tables::ship_ship)
      if (row.Animation != "-1") fights(row.Job, row.Animation, row.dead_sfx);
    for (auto& row : tables::city_buff_sheet)
      if (std::ranges::find(tables::items_Item, row.item_type, &tables::items_ItemRow::item_paratype) ==
          tables::items_Item.end())
        _findings.fault(placeOf("city_buff_sheet", row.id, "item_type"), "no item gives " + row.buff_name);
    for (auto& row : tables::technology_index) {
      // The way back from "id/100" in the references: there each level needs its unit, here each
      // unit needs all its levels. Unit 12 with MaxLevel 3 asks for the rows 1201, 1202 and 1203.
      for (int level = 1; level <= row.MaxLevel; ++level)
        refers("technology_index", row.id, "MaxLevel", row.id * 100 + level, "technology_data");
      // A unit's group is its id without the last two digits, so 305 belongs to group 3. The
      // report points at former1 whichever of the four is meant.
      for (int former : {row.former1, row.former2, row.former3, row.former4})
        if (former != -1 && former / 100 != row.Group)
          _findings.fault(placeOf("technology_index", row.id, "former1"), "needs a unit of another group");
    }
  }

  /// What needs itself, by way of others, can never be had.
  void circles() {
    // noCircles calls these functions only with keys that stand in the sheet, so they use the
    // found row without a test for null.
    noCircles("technology_index", [](int unit) {
      auto* row = tables::technology_index.find(unit);
      return std::vector{row->former1, row->former2, row->former3, row->former4};
    });
    noCircles("task_task", [](int quest) {
      auto* row = tables::task_task.find(quest);
      return std::vector{row->UnlockTask1, row->UnlockTask2};
    });
    noCircles("building_data_building_data", [](int level) {
      auto* row = tables::building_data_building_data.find(level);
      // The key of a building's level is type * 1000 + level: type 12 at level 3 is 12003. A type
      // of -1 must stay -1, which noCircles skips as "no need"; the sum would turn it into a key
      // that doesn't exist.
      auto needed = [](int type, int level) { return type == -1 ? -1 : type * 1000 + level; };
      std::vector needs{needed(row->upgrade_requestbuilding, row->upgrade_requestbuildinglv)};
      // A higher level needs the one before it, 12003 needs 12002. Level 1 has none before it and
      // needs what unlocks its first place instead.
      if (row->building_lv > 1) needs.push_back(level - 1);
      else
        for (auto& slot : tables::building_data_building_order)
          if (slot.building_type == row->building_type) {  // the first of several opens first
            needs.push_back(needed(slot.unlock_requestbuilding, slot.unlock_requestbuilding_lv));
            break;
          }
      return needs;
    });
  }

  /// A text in another language must ask for the same values.
  void translations() {
    for (auto& row : _sheets.at("text_cn").rows)
      if (auto& text = row[1];
          text.text != "-1" && texts::placeholders(text.text) != texts::placeholders(getText(row[0].text)))
        _findings.fault({"res/bin/text_cn.csv", text.line, text.column},
                        row[0].text + " has other placeholders than in English");
  }

private:
  /// Every name in those columns.
  void each(const char* table, const char* columns,
            const std::function<void(const Place&, const std::string&)>& visit) {
    auto& sheet = _sheets.at(table);
    for (auto& column : split(columns, " ")) {
      auto slash = column.find('/');
      // For "id/100" this is 6 - 2 - 2 = 2: what follows the slash, less its leading 1. The key
      // "1203" is then visited as "12".
      size_t levels = slash == column.npos ? 0 : column.size() - slash - 2;  // digits to leave out: "/100" two
      for (auto& row : sheet.rows) {
        auto& cell = row.at(sheet.column(column.substr(0, slash)));
        // A cell may be a list: "5,-1,7" visits 5 and 7, both with the place of the whole cell.
        for (auto& name : split(cell.text, ","))
          if (name != "-1") visit({sheet.path, cell.line, cell.column}, name.substr(0, name.size() - levels));
      }
    }
  }
  void fights(int job, const std::string& figure, const std::string& sound) {
    // Jobs outside 0 to 4 are clamped, so they share the folder of the nearest job and never index
    // past the array.
    constexpr std::array folders{"", "self_gun", "self_tropedo", "self_missile", "self_laser"};  // by job
    _findings.needsArt("battle", figure + "^" + figure + "_attack");
    _findings.needsArt("battle", std::string("sound/") + folders[size_t(std::clamp(job, 0, 4))] + "/" + sound);
  }
  void refers(const std::string& table, int key, std::string_view column, int to, const std::string& other) {
    auto& keys = _sheets.at(other).keys;
    auto name = std::to_string(to);
    // Looks first and calls placeOf only for a missing key, since placeOf reads the whole file
    // anew. Unlike in each, -1 is no exception here; callers leave out rows without a reference.
    if (!keys.contains(name)) _findings.mustBe(placeOf(table, key, column), name, keys, "row of " + other);
  }

  // Follows the needs depth first. If 1 needs 2 and 2 needs 1, follow(1, 0) marks 1, follow(2, 1)
  // marks 2, and follow(1, 2) meets 1 still marked false, so row 2 is reported.
  void noCircles(const std::string& table, const std::function<std::vector<int>(int)>& needs) {
    std::map<int, bool> done;  // false while its needs are being followed
    std::function<void(int, int)> follow = [&](int key, int from) {
      // An entry that exists is left as it is, so its value tells a key on the current path
      // (false) from one that is finished (true).
      auto [seen, isNew] = done.try_emplace(key, false);
      if (!isNew && !seen->second)
        _findings.fault(placeOf(table, from, "id"), "needs " + std::to_string(key) + ", which needs it");
      // Ends the recursion at every key met before. Without it a circle would be followed forever.
      if (!isNew) return;
      for (int need : needs(key)) {
        // Only keys of the table are followed, because needs relies on finding its row. Others are
        // reported as missing, except -1.
        if (_sheets.at(table).keys.contains(std::to_string(need))) follow(need, key);
        else if (need != -1) refers(table, key, "id", need, table);
      }
      // Only after all needs are done; set earlier, a circle through this key would go unseen.
      done[key] = true;
    };
    // Keys must be numbers here, as stoi throws on others. The 0 never reaches a report: between
    // these outer calls no key is left at false.
    for (auto& key : _sheets.at(table).keys) follow(std::stoi(key), 0);
  }

  Findings& _findings;
  std::map<std::string, Sheet> _sheets;
};
}  // namespace

// Reads the file again on every call, so it is meant for faults, not for each row. The key must
// stand in the table, since the found row is used without a test.
Place placeOf(const std::string& table, int key, std::string_view column) {
  Sheet sheet(table);
  auto row = std::ranges::find(
      sheet.rows, std::to_string(key), [](auto& row) -> auto& { return row[0].text; });
  auto& cell = row->at(sheet.column(column));
  return {sheet.path, cell.line, cell.column};
}

void checkTables(Findings& findings) {
  // While the tables load, every logged line counts as a fault, whatever its flag. The sink holds
  // a reference to findings, so it must not outlive this function.
  auto log = std::exchange(logSink, [&](bool, const std::string& line) { findings.faults.push_back(line); });
  tables::unload();
  for (auto* table : tables::all()) table->load();  // one that is refused says why
  // Put back before the return below, so that both ways out leave the old sink in place.
  logSink = log;
  // The passes read typed rows and need every table loaded. Faults that the caller brought along
  // stop them too.
  if (!findings.faults.empty()) return;
  Tables tables(findings);
  tables.references();
  tables.art();
  tables.meanings();
  tables.circles();
  tables.translations();
}
