/*
 * Shows the outcome of a campaign battle: the end, the rewards, both fleets, the losses in words
 * and, after a defeat, a reason. The constructor fills the whole layout once from the outcome, the
 * losses and the run kept by levelMgr. Then the entrance plays, and only when it is over does a
 * tap report the return and pop the scene.
 */
#include "common/battle/Battle.h"
#include "gen/tables/dungeon_dungeon.h"
#include "gen/tables/items_Item.h"
#include "gen/texts/battle.h"
#include "src/app/data/AnalyticsMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/data/Player.h"
#include "src/app/data/PlayerDataMgr.h"
#include "src/app/HandOver.h"
#include "src/app/layers/battle/Screens.h"
#include "src/app/MyApp.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Format.h"
#include "src/framework/audio.h"

static std::string inWords(const battle::Losses& losses) {
  int64_t fallen = fleets::count(losses.fallen), damaged = fleets::count(losses.damaged);
  if (!fallen) return texts::battle::noShipFell();
  if (!damaged) return texts::battle::allPatchedUp(fallen);
  // The damaged are taken as part of the fallen: of 10 fallen with 3 damaged, the text gets 10, 7
  // and 3.
  return texts::battle::someNeedRepair(fallen, fallen - damaged, damaged);
}

/// Of classes, given as the bits of a number.
static std::string namesOf(int classes) {
  // In the order of the bits, the lowest first.
  const std::string names[] = {texts::battle::interceptors(), texts::battle::frigates(), texts::battle::cruisers(),
                               texts::battle::destroyers()};
  std::string all;
  for (int i = 0; i < 4; i++) {
    if (!(classes >> i & 1)) continue;
    // Nothing but 1 is left after the shift when no higher bit is set. For 11, bits 0, 1 and 3,
    // the first name stands alone, the second follows a comma, and the destroyers at 11 >> 3 == 1
    // are joined by lastOfList.
    bool isLast = classes >> i == 1;
    all = all.empty() ? names[i] : isLast ? texts::battle::lastOfList(all, names[i]) : all + ", " + names[i];
  }
  return all;
}

/// How a battle of the campaign has ended, and what it has brought. A tap leads home.
class BattleResultLayer : public BasicLayer {
public:
  BattleResultLayer(const DunResultInfo& outcome, const battle::Losses& losses) : _level(handOver.curDunID) {
    initUI("res/ui/Layer/ingame_menu.xml");
    noScaleAnim = true;
    mask.opacity = 0;  // the layout has its own
    showEnd(outcome.nSrvWin);
    showRewards(outcome.stReword.vReward);
    // Has to come before showFleets, which empties the run's fleet that the reason is worked out
    // from.
    if (!outcome.nSrvWin) tellWhy(losses.enemiesLeft);
    showFleets(outcome);
    ui<Text>("Panel_result/Panel_info/Text_losses").setText(inWords(losses));
    for (auto* part : {"Panel_next", "Panel_blackbg"}) onRelease(part, [this] { leave(); });
    tell("dungeon_Result");
    audio::playMusic("sound/battle_win.mp3", false);
    // The entrance must end before leave does anything; then the idle loop takes over.
    widget().play("level_result", [this] {
      _canTouch = true;
      widget().loop("loop");
    });
  }

private:
  void showEnd(bool won) {
    auto* level = tables::dungeon_dungeon.find(_level);
    // A level that is not in the table counts as one without stars. So kind is star only if level
    // is there, and the picture below may use it unchecked.
    std::string end = won ? "win" : "lose", kind = level && level->Starshow ? "star" : "nostar";
    for (auto* panel : {"win_star", "win_nostar", "lose_star", "lose_nostar"})
      ui(std::string("Panel_result/Panel_") + panel).visible = panel == end + "_" + kind;
    if (kind == "star") ui<Image>("Panel_result/Panel_" + end + "_star/Image_planet").setFrame(level->lv_icon + ".png");
  }

  void tellWhy(int enemiesLeft) {
    // Gives the classes as bits. Zero means that the mix was not to blame, and the text then
    // speaks of strength.
    int inTheWay = battle::classesInTheWay(player().pid, levelMgr->run.stFM, _level, player().nFMUnitLimit);
    auto& why = ui<Text>("Panel_result/Text_why");
    auto left = enemiesLeft ? texts::battle::enemiesLeft(enemiesLeft) + " " : "";
    why.setText(left + (inTheWay ? texts::battle::wrongMix(namesOf(inTheWay)) : texts::battle::tooWeak()));
    why.visible = true;
  }

  void showRewards(const std::vector<SReward>& rewards) {
    auto& bar = ui("Panel_result/Image_res/Panel_property_bar");
    auto unlocked = playerDataMgr->getResUnlockList();
    for (auto [name, type] : {std::pair<std::string, int>{"crystal", GAME_RESOURCE_TYPE_CRYSTAL},
                              {"elec", GAME_RESOURCE_TYPE_ELEC},
                              {"gas", GAME_RESOURCE_TYPE_GAS},
                              {"antimatter", GAME_RESOURCE_TYPE_ANTIMASTER}}) {
      // A resource that was not won shows 0; one that is not unlocked yet is hidden below, number
      // and picture alike.
      auto reward = std::ranges::find(rewards, type, &SReward::nRewardType);
      ui<Text>(bar, "num_" + name).setText(utils::formatnumberCharE(reward == rewards.end() ? 0 : reward->nRewardCnt));
      for (auto* part : {"num_", "Image_"}) ui(bar, part + name).visible = unlocked.contains(type);
    }
    ui("Panel_result/Panel_receive").visible = !rewards.empty();
    int slot = 0;
    constexpr int slots = 4;
    // Only what the item table knows gets an icon, and what comes after the fourth is left out.
    // The slot goes up before use, as the layout counts its nodes from 1.
    for (auto& [item, count] : rewards)
      if (item > GAME_RESOURCE_TYPE_GAS && tables::items_Item.find(item) && slot < slots)
        utils::doItemIconWidget(ui("Panel_result/Panel_getitems/FileNode_" + std::to_string(++slot)), item, count);
    // Read before the loop below, which runs slot up to four: after two items the panel stays, and
    // nodes 3 and 4 are hidden.
    ui("Panel_result/Panel_getitems").visible = slot > 0;
    while (slot < slots) ui("Panel_result/Panel_getitems/FileNode_" + std::to_string(++slot)).visible = false;
  }

  void showFleets(const DunResultInfo& outcome) {
    auto& info = ui("Panel_result/Panel_info");
    int64_t sent = 0;
    // Takes the fleet out of the run while counting its ships, so a second call would count none.
    for (auto& part : std::exchange(levelMgr->run.stFM, {}).vTroop) sent += part.nCount;
    ui<Text>(info, "Image_self_fleet/fleet_num").setText(utils::toDiamondChar(sent));
    ui<Text>(info, "Image_enemy_fleet/fleet_num").setText(utils::toDiamondChar(outcome.nEnemyNum));
    ui<Text>(info, "Image_circle/Text_loss_num").setText("-" + std::to_string(outcome.nLoss) + "%");
    auto* level = tables::dungeon_dungeon.find(_level);
    auto enemies = level ? LevelMgr::enemiesOf(*level) : std::vector<std::string>{};
    if (!enemies.empty()) ui<Image>(info, "Image_enemy_fleet/Image_ship").setFrame(enemies.front());
  }

  void leave() {
    // The first tap that counts also clears the flag, so a quick second one cannot pop another
    // scene.
    if (!std::exchange(_canTouch, false)) return;
    handOver.isBattleBack = true;
    tell("dungeon_Result_Return");
    gApp->PopScene();
  }
  void tell(const char* step) const { analyticsMgr->onEvent("guide", {{step, std::to_string(_level)}}); }

  // A copy, so that all texts and reports speak of the same level even if handOver moves on.
  const int _level;
  bool _canTouch = false;  // it has been seen
};
OPENS(BattleResultLayer);
