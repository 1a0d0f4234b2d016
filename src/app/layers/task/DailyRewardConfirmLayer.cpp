/*
 * Shows the online reward that the store holds at the moment and asks the server for it. The tap
 * on the button just sends the request; the server's answer starts the animation, and the end of
 * the animation closes the layer. A tap on the background closes it too, without a request.
 */
#include "gen/protocol/player.h"
#include "gen/protocol/tasks.h"
#include "gen/tables/items_Item.h"
#include "src/app/config/uiConfig.h"
#include "src/app/data/PlayerStore.h"
#include "src/app/layers/task/Screens.h"
#include "src/app/net/NetworkManager.h"
#include "src/app/util/Cells.h"
#include "src/app/util/Effects.h"
#include "src/app/util/Format.h"
#include "src/app/util/Navigation.h"
#include "src/framework/audio.h"
#include "src/framework/DoubleTap.h"

/// What the cargo ship brings to those who stay in the game.
class DailyRewardConfirmLayer : public BasicLayer {
public:
  DailyRewardConfirmLayer() {
    noScaleAnim = true;
    mask.opacity = 0;
    initUI("res/ui/Layer/online_reward_confirm.xml");
    onRelease("panel_bg", [this] { close(); });
    onRelease(ui(panel(), "Button_buy"),
              [] { networkManager->send2Socket(CSOnlineRewardGetReq{.nCount = reward().nCounts}); });
    listen(onSCOnlineRewardGetResp, [this](const SCOnlineRewardGetResp& r) {
      // The panel is hidden once the item flies, so another answer can't start a second flight
      // with an item that has left the panel.
      if (r.nOk == 1 && panel().visible) celebrate();
    });
    auto& cell = ui(panel(), "FileNode_item/Panel_item");
    auto& item = reward().rewardDes;
    utils::fillItemWidgets(cell, item.nExlID, &ui<Text>(panel(), "Text_itemid"));
    ui<Text>(cell, "item_num").setText(utils::toDiamondChar(item.nCnt));
    ui<Text>(panel(), "Text_itemdes").setText(tables::items_Item[item.nExlID].Desc);
  }

private:
  Widget& panel() { return ui("Panel_buyconfirm"); }
  static const OnlineRewardInfo& reward() { return store()._playerData.stOnlineRI; }

  /// The item comes to the middle, shines, and is gone.
  void celebrate() {
    audio::playSound("sound/common_buyitem.wav");
    shield(*this);  // with the panel gone a tap on COLLECT would close it all
    // hold() keeps the item alive between its two parents, and its place has to be measured while
    // it still hangs in the panel.
    auto item = ui(panel(), "FileNode_item").hold();
    Vec2 from = item->toWorld(item->size * .5f);
    item->remove();
    add(item, 2).pos = from;
    panel().visible = false;
    ui("panel_bg").run(fadeOut(uiConfig::buyItemFadeOutTime));
    constexpr float fade = uiConfig::buyItemFadeOutTime;
    // close() stands last because the item is a child of this layer and would go with it.
    item->run(
        seq({utils::flyTo(display::centre, uiConfig::buyItemMoveTo1),
             call([this] { utils::shine(*this, display::centre, 1); }), delay(uiConfig::dailyItemRwardStopTime),
             together({fadeOut(fade), scaleTo(fade, uiConfig::buyItemFadeOutScale)}), call([this] { close(); })}));
  }
};
OPENS(DailyRewardConfirmLayer);
