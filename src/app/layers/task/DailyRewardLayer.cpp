/*
 * Shows up to seven days of rewards from the store and lets the player fetch the one that is
 * ready. The button sends that day's id; the server's answer then hands a copy of the item to the
 * animation layer and closes this one. On entering and on a refresh the days are drawn again from
 * the store, and on the way the item of the ready day is remembered for the button, the light and
 * the animation.
 */
#include "gen/protocol/items.h"
#include "gen/protocol/player.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/sevendayreward_Sheet1.h"
#include "gen/Texts.h"
#include "src/app/config/uiConfig.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/Events.h"
#include "src/app/layers/common/Screens.h"
#include "src/app/layers/task/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Format.h"
#include "src/app/util/Labels.h"
#include "src/app/util/Navigation.h"

/// A reward for each day of a week on which the player comes back.
class DailyRewardLayer : public BasicLayer {
public:
  DailyRewardLayer() {
    initUI("res/ui/Layer/daily_reward.xml");
    for (auto* path : {"Panel_bg", "Panel_reward/Button_close"}) onRelease(path, [this] { close(); });
    onRelease("Panel_reward/Button_info", [] { utils::createView<DailyRewardInfoLayer>(); });
    onRelease("Panel_reward/Button_get", [] {
      // The first day that is ready counts; when there is none, nothing is sent.
      auto day = std::ranges::find(days(), int(ready), &SevenDayRewardItem::nState);
      if (day != days().end()) networkManager->send2Socket(CSSevenDayRewardReq{.nId = day->nId});
    });
    listen(REFRESH_DAILY_REWARD, [this] { show(); });
    listen(onSCUseItemResp, [this](const SCUseItemResp& r) {
      if (r.nType == REWARD_TYPE_SEVENDAY) arrived();
    });
  }

private:
  enum { waiting, ready, claimed };  // states of a day
  static const std::vector<SevenDayRewardItem>& days() { return store()._playerData.stSevenDR.vRewards; }
  void onEnter() override { show(); }

  void show() {
    // Forgotten first, since the loop sets it again for a ready day; the button and the light
    // below depend on it, so they come after the loop.
    _ready = nullptr;
    auto& dialog = ui("Panel_reward");
    for (size_t i = 0; i < std::min<size_t>(days().size(), 7); i++)
      show(ui(dialog, "Panel_day" + std::to_string(i + 1)), days()[i]);
    // There is one mark fewer than days: mark 1 goes with day 1, and the seventh day has none.
    // With the first three days claimed, marks 1 to 3 show.
    for (size_t i = 0; i < 6; i++)
      ui(dialog, "Image_" + std::to_string(i + 1)).visible = i < days().size() && days()[i].nState == claimed;
    ui<Text>(dialog, "Text_count")
        .setText(texts::CntinuousLoginsTips() +
                 std::to_string(std::ranges::count(days(), int(claimed), &SevenDayRewardItem::nState)));
    auto& button = ui<Button>(dialog, "Button_get");
    button.setText(utils::capitals(_ready ? texts::ReceiveRewardTips() : texts::CollectedTips()));
    button.enable(_ready);
    auto& light = ui(dialog, "Image_light");
    light.visible = _ready;
    utils::pulse(light, uiConfig::itemChoiceEffect);
  }
  void show(Widget& panel, const SevenDayRewardItem& day) {
    auto& item = ui(panel, "FileNode_item");
    // A day without a row in the table keeps the item of the layout but still shows its state.
    if (auto* reward = tables::sevendayreward_Sheet1.find(day.nId)) {
      utils::fillItemWidgets(ui(item, "Panel_item"), reward->itemid, &ui<Text>(panel, "Text_name"));
      ui<Text>(item, "Panel_item/item_num").setText(utils::toDiamondChar(reward->quantity));
    }
    item.grey = day.nState == claimed;
    ui(panel, "Image_done").visible = day.nState == claimed;
    auto& light = ui(panel, "Image_current");
    light.visible = day.nState == ready;
    if (!light.visible) return;
    utils::pulse(light, uiConfig::itemChoiceEffect);
    _ready = &item;
  }

  void arrived() {
    if (!_ready) return;
    // A copy flies, because the original goes when this layer closes.
    auto item = _ready->clone();
    utils::createView<GetRewardAnimationLayer>(item, _ready->toWorld(_ready->size * .5f));
    close();
  }
  Widget* _ready = nullptr;  // the item that can be had today
};
OPENS(DailyRewardLayer);
