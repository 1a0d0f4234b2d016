/*
 * Fills a dialog from one row of the dungeon table and leads from there to the battle. The
 * constructor looks the row up and show fills the panel from it once, while the owned energy is
 * written again on entry and at intervals. The attack button ends the guide and opens the choice
 * of a fleet, handing over a callback that knows the level's id. When that callback gets the
 * fleet, open turns it into ship counts, clears the views and starts the level.
 */
#include "gen/protocol/player.h"
#include "gen/tables/dungeon_dungeon.h"
#include "gen/tables/items_Item.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/data/Player.h"
#include "src/app/layers/battle/Screens.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/guide/GuidedLayer.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"

/// Who waits at a level and what can be won there, before the fleet is chosen.
class LevelInfoLayer : public GuidedLayer {
public:
  explicit LevelInfoLayer(int level) : GuidedLayer(guideConfig::levelInfoArray) {
    initUI("res/ui/Layer/level_info.xml");
    callback = [this] { close(true); };
    onRelease("Panel_info/Panel_top/Button_close", [this] { close(true); });
    // Without a row the panel keeps the layout's contents and the attack button gets no handler,
    // but closing and the energy count still work.
    if (auto* row = tables::dungeon_dungeon.find(level)) show(*row);  // else a newer server's
    every(1, [this] { showEnergy(); });
  }

private:
  void onEnter() override {
    showEnergy();
    guide();
  }
  void showEnergy() { ui<Text>("Panel_info/Panel_cp/Panel_energy/Text_owned").setText(std::to_string(player().nTili)); }
  void show(const LevelMgr::Level& level) {
    auto& info = ui("Panel_info");
    ui<Text>(info, "Panel_top/text_title").setText(utils::capitals(level.LevelName));
    ui<Text>(info, "Panel_des/text_des").setText(level.Des);
    ui<Text>(info, "Panel_cp/Text_num_enegry").setText("-" + std::to_string(level.Energy_cost));
    ui<Text>(info, "Panel_cp/Text_num_cp").setText(utils::toDiamondChar(level.level_cp));

    auto& boss = ui<Image>(info, "Panel_image/Image_boss");
    boss.visible = level.Starshow;
    if (boss.visible) boss.setFrame(level.lv_icon + ".png");
    auto& ships = ui(info, "Panel_image/Image_battle_normal");
    ships.visible = !boss.visible;
    auto enemies = LevelMgr::enemiesOf(level);
    // With fewer than three kinds the pictures repeat: enemies A and B give A, B, A. The test for
    // an empty list also keeps the modulo from dividing by zero.
    for (size_t i = 0; i < 3 && !enemies.empty(); i++)
      ui<Image>(ships, "Image_ship" + std::to_string(i + 1)).setFrame(enemies[i % enemies.size()]);

    auto& gains = ui(info, "Panel_reward/Image_res/Panel_property_bar");
    for (auto [name, amount] : {std::pair<std::string, int>{"crystal", level._drop_crystal},
                                {"elec", level._drop_elec},
                                {"gas", level._drop_gas},
                                {"antimatter", level._drop_antimatter}})
      ui<Text>(gains, "num_" + name).setText(utils::toDiamondChar(amount));

    int place = 0;
    // place counts on for an id without a row, so cells keep their numbers: if DupDrop2 has none,
    // Panel_item2 is hidden and DupDrop3 still goes to Panel_item3.
    for (int item : {level.DupDrop1, level.DupDrop2, level.DupDrop3, level.DupDrop4}) {
      auto& cell = ui(info, "Panel_loot/Panel_item" + std::to_string(++place));
      cell.visible = tables::items_Item.find(item);
      if (cell.visible) utils::doItemIconWidget(cell, item);
    }

    auto &attack = ui(info, "Button_attack"), &sweep = ui(info, "Button_sweep");
    sweep.visible = level.Starshow;
    sweep.grey = true;
    onRelease(sweep, [] { utils::createView<MerchantLock>(Locked::comingSoon); });
    // Alone, the attack button moves to half the panel's width: 300 in a panel 600 wide.
    if (!sweep.visible) attack.pos.x = info.size.x / 2;
    onRelease(attack, [this, id = level.id] {
      guideManager->endGuideManager(guideConfig::levelInfoEnd);
      // The callback holds the id by value and calls a static method, so running it reads nothing
      // of this layer.
      auto start = own([id](int, const Formation& fleet, bool) { open(id, fleet); });
      utils::createView<BattlePrepareLayer>(start, 0, March::other, MapTile{}, 0, id);
    });
  }
  static void open(int level, const Formation& fleet) {
    std::map<int, int> ships;
    // Parts with the same nExlID are added up: 10 and 5 of id 7 become 15. The map is complete
    // before clearViews, so fleet is not read once the views are cleared.
    for (auto& part : fleet.vTroop) ships[part.nExlID] += part.nCount;
    utils::clearViews();
    levelMgr->openDun(level, ships);
  }
};
OPENS(LevelInfoLayer);
