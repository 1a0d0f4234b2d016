/*
 * Shows who the monsters at one position are and what they carry, and lets the player attack them.
 * Leaving closes the screen and calls the closed callback at once. Attacking closes it too, but
 * goes on to the choice of a fleet, and both callbacks run only when that fleet is there.
 */
#include "gen/protocol/map.h"
#include "gen/protocol/player.h"
#include "gen/tables/items_Item.h"
#include "gen/tables/map_monster_map_monster.h"
#include "gen/tables/map_monster_map_monster_appearence.h"
#include "gen/Texts.h"
#include "src/app/layers/map/Dispatch.h"
#include "src/app/layers/map/Screens.h"
#include "src/app/modules/map/MapRegion.h"
#include "src/app/util/Cells.h"

/// Aliens on the star map: who they are, what they carry, and the way to fight them.
class MonsterInfoLayer : public BasicLayer {
public:
  MonsterInfoLayer(const RMap_Monster& monster, Callback<const Formation&> attack, Callback<> closed, int position)
      : _attack(std::move(attack)), _closed(std::move(closed)), _aliens(monster.nID), _position(position) {
    mask.opacity = 150;
    initUI("ui/Layer/map_monster_selection.xml");
    callback = [this] { leave(); };
    onRelease("Panel_monster/Button_close", [this] { leave(); });
    onRelease("Panel_monster/Button_attack", [this] { attackIt(); });
    // From another zone the monsters can be looked at but not attacked.
    ui("Panel_monster/Button_attack").visible = isOwnZone();
    show();
  }

private:
  void show() {
    auto* look = tables::map_monster_map_monster_appearence.find(_aliens);
    auto* row = tables::map_monster_map_monster.find(_aliens);
    // Both rows are needed; without them the panel stays as its layout has it.
    if (!look || !row) return;
    auto& panel = ui("Panel_monster/Panel_show");
    ui<Text>(panel, "Text_id").setText(look->map_monstername);
    ui<Text>(panel, "Text_lv").setText(texts::AttkLevelTips() + std::to_string(row->map_monsterlv));
    ui<Text>(panel, "Text_des").setText(look->map_monster_dialogue);
    utils::loadMonsterBigIcon(ui<Image>(panel, "Panel_portrait/Image_monstericon"), _aliens);
    int drops[] = {look->map_monster_drop1, look->map_monster_drop2, look->map_monster_drop3, look->map_monster_drop4};
    for (int i = 0; i < 4; i++) {
      auto& cell = ui("Panel_monster/Panel_loot/Panel_item" + std::to_string(i + 1));
      // A drop that is not in the item table hides its cell, so a monster may show fewer than
      // four.
      cell.visible = tables::items_Item.find(drops[i]);
      if (cell.visible) utils::doItemIconWidget(cell, drops[i]);
    }
  }

  void leave() {
    close(true);
    _closed();
  }

  void attackIt() {
    // Stops before closing, so the player is still on this screen when no fleet can go.
    if (dispatch::allOut()) return;
    close(true);
    // The screen is already closed by now, so the callback hangs on everyone() and carries copies
    // of both functions instead of this.
    dispatch::choose(
        _position, March::battle, {.resType = MapTile::Kind::monster, .nPos = _position, .localData = _aliens},
        Callback<const Formation&>(&everyone(), [attack = _attack, closed = _closed](const Formation& fleet) {
          // The fleet is handed over first, and only then does the opener hear that the screen is
          // done.
          attack(fleet);
          closed();
        }));
  }

  const Callback<const Formation&> _attack;
  const Callback<> _closed;
  const int _aliens, _position;
};
OPENS(MonsterInfoLayer);
