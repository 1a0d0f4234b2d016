#include "common/battle/Battle.h"
#include "gen/tables/dungeon_dungeon.h"
#include "gen/tables/items_Item.h"
#include "gen/texts/battle.h"
#include "src/app/data/AnalyticsMgr.h"
#include "src/app/data/Fleets.h"
#include "src/app/data/LevelMgr.h"
#include "src/app/HandOver.h"
#include "src/app/layers/battle/Screens.h"
#include "src/app/MyApp.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Format.h"
#include "src/framework/audio.h"

using fleets::count;

static std::string inWords(int64_t fallen, int64_t damaged) {
  if (!fallen) return texts::battle::noShipFell();
  if (!damaged) return texts::battle::allPatchedUp(fallen);
  return texts::battle::someNeedRepair(fallen, fallen - damaged, damaged);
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
    showFleets(outcome, losses);
    int64_t fallen = count(losses.fallen);
    ui<Text>("Panel_result/Panel_info/Image_circle/Text_loss_num").setText(utils::toDiamondChar(fallen));
    ui<Text>("Panel_result/Panel_info/Text_losses").setText(inWords(fallen, count(losses.damaged)));
    ui("Panel_result/Panel_advice").visible = !outcome.nSrvWin;
    for (auto* part : {"Panel_next", "Panel_blackbg"}) onRelease(part, [this] { leave(); });
    tell("dungeon_Result");
    audio::playMusic("sound/battle_win.mp3", false);
    widget().play("level_result", [this] {
      _canTouch = true;
      widget().loop("loop");
    });
  }

private:
  void showEnd(bool won) {
    auto* level = tables::dungeon_dungeon.find(_level);
    std::string end = won ? "win" : "lose", kind = level && level->Starshow ? "star" : "nostar";
    for (auto* panel : {"win_star", "win_nostar", "lose_star", "lose_nostar"})
      ui(std::string("Panel_result/Panel_") + panel).visible = panel == end + "_" + kind;
    if (kind == "star") ui<Image>("Panel_result/Panel_" + end + "_star/Image_planet").setFrame(level->lv_icon + ".png");
  }

  void showRewards(const std::vector<SReward>& rewards) {
    auto& bar = ui("Panel_result/Image_res/Panel_property_bar");
    constexpr std::pair<const char*, int> resources[] = {{"crystal", GAME_RESOURCE_TYPE_CRYSTAL},
                                                         {"elec", GAME_RESOURCE_TYPE_ELEC},
                                                         {"gas", GAME_RESOURCE_TYPE_GAS},
                                                         {"antimatter", GAME_RESOURCE_TYPE_ANTIMASTER}};
    float gap = 0;  // what was not received leaves none
    for (auto [name, type] : resources) {
      auto& number = ui<Text>(bar, std::string("num_") + name);
      auto& icon = ui(bar, std::string("Image_") + name);
      auto reward = std::ranges::find(rewards, type, &SReward::nRewardType);
      number.visible = icon.visible = reward != rewards.end() && reward->nRewardCnt > 0;
      if (number.visible) countUp(number, reward->nRewardCnt);
      else gap += bar.size.x / std::size(resources);
      number.pos.x -= gap, icon.pos.x -= gap;
    }
    ui("Panel_result/Image_res").visible = gap < bar.size.x;
    ui("Panel_result/Panel_receive").visible = !rewards.empty();
    int slot = 0;
    constexpr int slots = 4;
    for (auto& [item, count] : rewards)
      if (item > GAME_RESOURCE_TYPE_GAS && tables::items_Item.find(item) && slot < slots)
        utils::doItemIconWidget(ui("Panel_result/Panel_getitems/FileNode_" + std::to_string(++slot)), item, count);
    ui("Panel_result/Panel_getitems").visible = slot > 0;
    while (slot < slots) ui("Panel_result/Panel_getitems/FileNode_" + std::to_string(++slot)).visible = false;
  }

  /// When its row has come into view.
  void countUp(Text& number, int to) {
    static constexpr float begins = .95f, seconds = .4f;
    number.setText("0");
    number.run(seq({delay(begins), eachFrame([&number, to, time = 0.f](float dt) mutable {
                      time = std::min(time + dt, seconds);
                      number.setText(utils::formatnumberCharE(int64_t(double(to) * double(time / seconds))));
                      return time < seconds;
                    })}));
  }

  void showFleets(const DunResultInfo& outcome, const battle::Losses& losses) {
    auto& info = ui("Panel_result/Panel_info");
    Ships sent;
    for (auto& part : std::exchange(levelMgr->run.stFM, {}).vTroop) sent[part.nExlID] += part.nCount;
    ui<Text>(info, "Image_self_fleet/fleet_num").setText(utils::toDiamondChar(count(sent)));
    ui<Text>(info, "Image_enemy_fleet/fleet_num").setText(utils::toDiamondChar(outcome.nEnemyNum));
    auto* level = tables::dungeon_dungeon.find(_level);
    auto& advice = ui("Panel_result/Panel_advice");
    ui<Text>(advice, "Text_power").setText(utils::toDiamondChar(level ? LevelMgr::powerAt(*level, sent) : 0));
    ui<Text>(advice, "Text_needed").setText(utils::toDiamondChar(level ? level->level_cp : 0));
    if (!outcome.nSrvWin && level) advise(ui<Text>(advice, "Text_advice"), *level, sent, losses.damaged);
    auto enemies = level ? LevelMgr::enemiesOf(*level) : std::vector<std::string>{};
    if (!enemies.empty()) ui<Image>(info, "Image_enemy_fleet/Image_ship").setFrame(enemies.front());
  }

  /// What is nearer than larger ships, which the layout speaks of.
  static void advise(Text& text, const LevelMgr::Level& level, const Ships& sent, const Ships& damaged) {
    auto before = ownFleets().getForceTotalData();
    for (auto& [id, count] : damaged) before.hurt[id] -= count, before.free[id] += count;  // they were sent
    switch (LevelMgr::whatHelps(level, sent, before.hurt, before.free)) {
      case LevelMgr::Help::none: break;
      case LevelMgr::Help::fewer: text.setText(texts::battle::aPartWouldHaveWon()); break;
      case LevelMgr::Help::repair: text.setText(texts::battle::repairedWouldHaveWon()); break;
      case LevelMgr::Help::more: text.setText(texts::battle::thoseAtHomeWouldHaveWon()); break;
    }
  }

  void leave() {
    if (!std::exchange(_canTouch, false)) return;
    handOver.isBattleBack = true;
    tell("dungeon_Result_Return");
    gApp->PopScene();
  }
  void tell(const char* step) const { analyticsMgr->onEvent("guide", {{step, std::to_string(_level)}}); }

  const int _level;
  bool _canTouch = false;  // it has been seen
};
OPENS(BattleResultLayer);
