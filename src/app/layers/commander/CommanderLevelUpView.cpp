/*
 * Celebrates a level that the commander has reached, with its rewards, a pulsing glow and repeated
 * fireworks. celebrateLevel() opens the view for the first level waiting in handOver, and the
 * constructor takes that level off the list. Every way out goes through leave(), which stops the
 * show, sends the reward panels to the bag one after another and closes the view when the last has
 * landed. On exit the guide is told to go on.
 */
#include "gen/tables/commander_lv_Sheet1.h"
#include "gen/tables/items_Item.h"
#include "src/app/config/guideConfig.h"
#include "src/app/config/paramsConfig.h"
#include "src/app/config/uiCommander.h"
#include "src/app/data/ItemMgr.h"
#include "src/app/HandOver.h"
#include "src/app/layers/commander/Commander.h"
#include "src/app/layers/commander/Screens.h"
#include "src/app/util/Fireworks.h"
#include "src/app/util/Format.h"
#include "src/app/util/Navigation.h"
#include "src/framework/audio.h"

using namespace uiConfig;

/// The commander has reached a new level: what it brings, under fireworks. Closed, the rewards fly into the bag.
class CommanderLevelUpView : public BasicLayer {
public:
  explicit CommanderLevelUpView(int level) {
    // Takes the level off the waiting list, so that the next celebrateLevel() comes to another
    // one. The parameter is a copy and outlives the erased element.
    std::erase(handOver.curCommanderLevelUpValue, level);
    initUI("res/ui/Layer/commander_lvup.xml");
    // May be null for a level without a row: then the growth reads "+0" and no reward is shown.
    auto* row = tables::commander_lv_Sheet1.find(level);
    ui<Text>("Panel_lvup/Image_top_c/Text_lv").setText(std::to_string(level));
    ui<Text>("Panel_lvup/Panel_growth/num_power").setText("+" + utils::toDiamondChar(row ? row->commanderlv_pow : 0));
    showRewards(row);
    for (auto* button : {"Panel_lvup/Button_close", "Image_bg"}) onRelease(button, [this] { leave(); });
    callback = [this] { leave(); };

    auto& night = ui("Image_bg");  // falls when the window has grown: before, its edges would be seen
    night.opacity = 0;
    night.run(seq({delay(.15f), fadeIn(.2f)}));
    audio::playSound("sound/city_taskcomplete.mp3");
    pop("Image_top_c", commanderLvUp_show_lv);
    pop("Image_lvup", commanderLvUp_show_lvup);
    pop("Panel_growth", commanderLvUp_show_growth);
    float beat = commanderLvUp_show_eff_fadetime;
    ui("Panel_lvup/Image_eff").run(forever(seq({fadeTo(beat, commanderLvUp_show_eff_Opacity), fadeTo(beat, 255)})));
    celebrate();
  }

private:
  void onExit() override { eventMgr->sendMessage(GUIDE_START, guideConfig::LevelUpLayerArray); }

  void showRewards(const tables::commander_lv_Sheet1Row* row) {
    using Row = tables::commander_lv_Sheet1Row;
    // Pairs each item column with its amount column, so that one loop can serve all six slots. The
    // panels count from 1, the slots from 0.
    constexpr std::pair<int Row::*, int Row::*> slots[] = {
        {&Row::lvup_bonus1, &Row::lvup_num1}, {&Row::lvup_bonus2, &Row::lvup_num2},
        {&Row::lvup_bonus3, &Row::lvup_num3}, {&Row::lvup_bonus4, &Row::lvup_num4},
        {&Row::lvup_bonus5, &Row::lvup_num5}, {&Row::lvup_bonus6, &Row::lvup_num6}};
    for (size_t i = 0; i < std::size(slots); ++i) {
      auto& panel = ui("Panel_item" + std::to_string(i + 1));
      auto* item = row ? tables::items_Item.find(row->*slots[i].first) : nullptr;
      panel.visible = item;
      if (!item) continue;
      ui<Image>(panel, "Image_icon").setFrame(item->item_icon + ".png");
      ui<Image>(panel, "icon_bg_color").setFrame(ItemMgr::colorFrame(item->quality_color));
      ui<Text>(panel, "Text_name").setText(item->name);
      ui<Text>(panel, "Text_num").setText("x" + std::to_string(row->*slots[i].second));
      // Only panels with a known item get here, so leave() moves just these, in slot order.
      _items.push_back(&panel);
    }
  }

  // Waits, swells to the given scale and settles at 1. Each of the two steps takes scaletime, so
  // the whole lasts starttime plus twice that.
  void pop(const char* part, const Pop& how) {
    ui("Panel_lvup/" + std::string(part))
        .run(seq({delay(how.starttime), ::scaleTo(how.scaletime, how.scale), ::scaleTo(how.scaletime, 1)}));
  }

  // Sets off one round of sparks, each after its own delay, and begins again when the latest is
  // due. Sparks and repeat both run on _sky, the node that leave() takes away.
  void celebrate() {
    float last = 0;
    for (auto& spark : paramsConfig::fireWorksArray) {
      last = std::max(last, spark.time);
      _sky.run(seq({delay(spark.time), call([this, &spark] { utils::firework(_sky, {spark.posx, spark.posy}); })}));
    }
    _sky.run(seq({delay(last), call([this] { celebrate(); })}));
  }

  void leave() {
    // The button, the background and the callback all end here; a second call would start the
    // flights over again.
    if (std::exchange(_leaves, true)) return;
    _sky.remove();
    ui("Panel_lvup").remove();
    mask.opacity = 0;
    // Without rewards no flight would ever close the view, so it closes at once.
    if (_items.empty()) return close();
    // The time each panel spends rising and bouncing before its wait begins. The background counts
    // from the same moment, which keeps its fading in step with the flights.
    float bounce = commanderLvUp_p1_movetime;
    for (auto& beat : commanderLvUp_ScaleArray) bounce += beat.seconds;
    ui("Image_bg")
        .run(seq({delay(bounce + commanderLvUpDelayTime + commanderLvUp_p3_bgfadestart),
                  fadeOut(commanderLvUp_p3_bgfadetime)}));
    for (size_t i = 0; i < _items.size(); ++i) {
      auto& item = *_items[i];
      ui(item, "Text_name").visible = false;
      std::vector<Action> flight{together({moveBy(commanderLvUp_p1_movetime, {0, commanderLvUp_p1_offsety}),
                                           ::scaleTo(commanderLvUp_p1_movetime, commanderLvUp_p1_endscale)})};
      for (auto& beat : commanderLvUp_ScaleArray) flight.push_back(::scaleTo(beat.seconds, beat.scale));
      // Each panel waits one gap longer than the one before: with a gap of 0.1 seconds the third
      // leaves 0.2 seconds after the first.
      flight.push_back(delay(commanderLvUpDelayTime + float(i) * commanderLvUp_p3_timegap));
      flight.push_back(together({moveTo(commanderLvUpMoveToTime, handOver.PackagePos),
                                 ::scaleTo(commanderLvUpMoveToTime, commanderLvUp_p3_endscale)}));
      // The last panel has the longest wait and so lands last; closing any earlier would cut off
      // flights still under way.
      flight.push_back(call([this, &item, last = i + 1 == _items.size()] {
        pulseBag();
        item.visible = false;
        if (last) close();
      }));
      item.run(seq(flight));
    }
  }
  static void pulseBag() {
    auto* layer = utils::screens().layer();
    auto* bag = layer ? findByPath(layer->widget(), "Panel_bottom/Button_item") : nullptr;
    if (!bag) return;
    // The next reward may land while the bag still pulses, so the old pulse is dropped and the
    // scale reset before a new one starts.
    bag->stopActions();
    bag->scale = {1, 1};
    bag->run(seq({::scaleTo(btnBagScaleTime, btnBagScale), ::scaleTo(btnBagScaleTime, 1)}));
  }

  Node& _sky = make<Node>(20);  // with the fireworks
  std::vector<Widget*> _items;
  bool _leaves = false;
};
OPENS(CommanderLevelUpView);

void commander::celebrateLevel() {
  // Nothing is removed here; the view does that itself when it is built.
  auto& waiting = handOver.curCommanderLevelUpValue;
  if (!waiting.empty()) utils::createView<CommanderLevelUpView>(waiting[0]);
}
