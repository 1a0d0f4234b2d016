/*
 * Fills two pop-ups about an event and closes each on a tap on its panel: the first shows its
 * layout as it is, the second builds its text once, in the constructor, from two monster tables.
 */
#include "gen/tables/map_monster_map_monster.h"
#include "gen/tables/map_monster_map_monster_appearence.h"
#include "gen/Texts.h"
#include "src/app/layers/task/Screens.h"
#include "src/app/util/Format.h"

/// The rules of the siege.
class ActivityCenterHelpInfoLayer : public BasicLayer {
public:
  ActivityCenterHelpInfoLayer() {
    initUI("res/ui/Layer/activity_info_box_alien_siege.xml");
    onRelease("Panel_info", [this] { close(); });
  }
};
OPENS(ActivityCenterHelpInfoLayer);

/// What each wave of the siege counts.
class ActivityRewardHelpInfoLayer : public BasicLayer {
public:
  ActivityRewardHelpInfoLayer() {
    initUI("res/ui/Layer/activity_info_box_alien_siege_score.xml");
    onRelease("Panel_info", [this] { close(); });
    auto text = texts::ActDamageCount();
    for (int wave = 20001; wave <= 20025; wave++) {
      auto* look = tables::map_monster_map_monster_appearence.find(wave);
      auto* row = tables::map_monster_map_monster.find(wave);
      // A wave needs a row in both tables; without one of them its line is left out and the loop
      // goes on.
      if (look && row) text += look->map_monstername + "-- " + utils::toDiamondChar(row->map_monsterNum) + "\n";
    }
    ui<Text>("Panel_info/Panel_info/Text_info").setText(text + texts::ActkillsDamageCount());
  }
};
OPENS(ActivityRewardHelpInfoLayer);
